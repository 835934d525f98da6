/*
 * Applies one kind of change at a time to a shared list of props. OnCreate fills in the modifiers
 * that were left unset, and GetEntitiesInChildren or RegistEntity fills gameEntities, which has to
 * happen before a Modify or Clear call can have an effect. Each of those calls hands a member
 * function to one of the two Apply templates, which run it for the entries of the list. A missing
 * modifier makes the call do nothing.
 */
#include "game/entities/modifiers/GameEntityModifiersManager.h"

namespace game {

void GameEntityModifiersManager::OnCreate()
{
    // T comes from the type of the reference passed in, so each field looks for its own kind of
    // component. A field that is already set is left alone.
    const auto findBelow = [&]<class T>(Ref<T>& modifier) {
        if (!modifier)
            modifier = GetBelow<T>();
    };
    findBelow(rigidbodyModifier);
    findBelow(rigidConstraintModifier);
    findBelow(scaleModifier);
    findBelow(addonModifier);
    findBelow(hashtagModifier);
    findBelow(clearModifier);
    if (!colliderModifier)
        colliderModifier = Get<GameEntityColliderModifer>();
}

void GameEntityModifiersManager::OnFrame()
{
    // Counts entries, not different props: one that was registered twice counts as two.
    if (entityCountSync && !gameEntities.empty())
        entityCountSync->Value(static_cast<int>(gameEntities.size()));
}

void GameEntityModifiersManager::GetEntitiesInChildren()
{
    const std::vector<GameEntity*> found =
        (targetRoot ? targetRoot.Get() : transform)->GetAllBelow<GameEntity>();
    // Replaces the whole list, so props added earlier by RegistEntity are lost unless they lie
    // below the root too.
    gameEntities.assign(found.begin(), found.end());
}

void GameEntityModifiersManager::RegistEntity(Transform* root)
{
    // Takes one prop per call, the one that GetBelow returns. A null root or one without a prop
    // adds nothing. Duplicates aren't looked for, so a prop registered twice is also changed
    // twice.
    if (GameEntity* entity = root ? root->GetBelow<GameEntity>().Get() : nullptr)
        gameEntities.push_back(entity);
}

template<class Modifier>
void GameEntityModifiersManager::Apply(const Ref<Modifier>& modifier, void (Modifier::*change)(GameEntity*))
{
    // Walks a copy, so that a change which leads back to RegistEntity or GetEntitiesInChildren
    // can't upset the loop. Modifier and prop are tested on each round, as an earlier change may
    // have destroyed them.
    for (const Ref<GameEntity>& entity : std::vector(gameEntities))
        if (modifier && entity)
            (*modifier.*change)(entity);
}

// Value is deduced from the member function and from the argument, so both must have exactly the
// same type.
template<class Value>
void GameEntityModifiersManager::Apply(
    void (GameEntityRigidbodyModifier::*change)(GameEntity*, Value), Value value)
{
    for (const Ref<GameEntity>& entity : gameEntities)
        if (rigidbodyModifier)
            (*rigidbodyModifier.*change)(entity, value);
}

void GameEntityModifiersManager::ModifyClearScripts()
{
    Apply(clearModifier, &GameEntityClearModifier::ClearTargetScripts);
}

void GameEntityModifiersManager::ModifyJoints()
{
    Apply(clearModifier, &GameEntityClearModifier::ClearTargetJoints);
}

void GameEntityModifiersManager::ClearAll()
{
    Apply(clearModifier, &GameEntityClearModifier::ClearTargetObject);
}

void GameEntityModifiersManager::ModifyRigidBasicParameter()
{
    Apply(rigidbodyModifier, &GameEntityRigidbodyModifier::ModifyRigidBasicParameter);
}

void GameEntityModifiersManager::ModifyRigidConstraint()
{
    // Two passes: the positions of all props come first, then their rotations.
    Apply(rigidConstraintModifier, &GameEntityRigidbodyConstraintModifier::FreezeTargetConstraintPosition);
    Apply(rigidConstraintModifier, &GameEntityRigidbodyConstraintModifier::FreezeTargetConstraintRotaiton);
}

void GameEntityModifiersManager::ModifyCollider()
{
    Apply(colliderModifier, &GameEntityColliderModifer::ModifyPhysicMaterial);
}

void GameEntityModifiersManager::ModifyAsSingleRigidBody()
{
    Apply(rigidbodyModifier, &GameEntityRigidbodyModifier::ModifyAsSingleRigidBody);
}

void GameEntityModifiersManager::ModifyScale()
{
    Apply(scaleModifier, &GameEntityScaleModifier::ModifyTarget);
}

void GameEntityModifiersManager::ModifyBonusAddon()
{
    Apply(addonModifier, &GameEntitySetAddonModifier::SetAddonsToEntity);
}

void GameEntityModifiersManager::ModifyHashtags()
{
    Apply(hashtagModifier, &GameEntityHashtagModifier::ModifyTargetHashtag);
}

void GameEntityModifiersManager::ModifyTargetsGravityByParam(bool value)
{
    Apply(&GameEntityRigidbodyModifier::ModifyTargetGravityByParam, value);
}

void GameEntityModifiersManager::ModifyTargetsKinematicByParam(bool value)
{
    Apply(&GameEntityRigidbodyModifier::ModifyTargetKinematicByParam, value);
}

void GameEntityModifiersManager::ModifyTargetsDragByParam(float value)
{
    Apply(&GameEntityRigidbodyModifier::ModifyTargetDragByParam, value);
}

}
