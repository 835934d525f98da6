#pragma once
#include "framework/values/StoredNumbers.h"
#include "game/entities/modifiers/GameEntityClearModifier.h"
#include "game/entities/modifiers/GameEntityModifiers.h"

namespace game {

/// Toolbox: Keeps a list of props, and lets scenes apply each kind of modifier to all of them. A modifier
/// that isn't named is looked for on and below its object.
class GameEntityModifiersManager : public Component
{
public:
    Ref<Transform> targetRoot; ///< None: its own.
    Ref<GameEntityClearModifier> clearModifier;
    Ref<GameEntityRigidbodyModifier> rigidbodyModifier;
    Ref<GameEntityRigidbodyConstraintModifier> rigidConstraintModifier;
    Ref<GameEntityColliderModifer> colliderModifier; ///< Looked for on its object only.
    Ref<GameEntityScaleModifier> scaleModifier;
    Ref<GameEntitySetAddonModifier> addonModifier;
    Ref<GameEntityHashtagModifier> hashtagModifier;
    Ref<IntBehaviour> entityCountSync; ///< An empty list leaves it as it is.
    std::vector<Ref<GameEntity>> gameEntities;

    /// Makes the list anew.
    void GetEntitiesInChildren();
    void RegistEntity(Transform* root);

    void ModifyClearScripts();
    void ModifyJoints();
    void ClearAll();
    void ModifyRigidBasicParameter();
    void ModifyRigidConstraint();
    void ModifyCollider();
    void ModifyAsSingleRigidBody();
    void ModifyScale();
    void ModifyBonusAddon();
    void ModifyHashtags();
    void ModifyTargetsGravityByParam(bool value);
    void ModifyTargetsKinematicByParam(bool value);
    void ModifyTargetsDragByParam(float value);

    void OnCreate() override;
    void OnFrame() override;

private:
    template<class Modifier>
    void Apply(const Ref<Modifier>& modifier, void (Modifier::*change)(GameEntity*));
    template<class Value>
    void Apply(void (GameEntityRigidbodyModifier::*change)(GameEntity*, Value), Value value);

    DESCRIBE(GameEntityModifiersManager, Component,
        (targetRoot, clearModifier, rigidbodyModifier, rigidConstraintModifier, colliderModifier,
            scaleModifier, addonModifier, hashtagModifier, entityCountSync, gameEntities),
        (GetEntitiesInChildren, RegistEntity, ModifyClearScripts, ModifyJoints, ClearAll,
            ModifyRigidBasicParameter, ModifyRigidConstraint, ModifyCollider, ModifyAsSingleRigidBody,
            ModifyScale, ModifyBonusAddon, ModifyHashtags, ModifyTargetsGravityByParam,
            ModifyTargetsKinematicByParam, ModifyTargetsDragByParam))
};

}
