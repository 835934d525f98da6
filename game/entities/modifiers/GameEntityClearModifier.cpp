/*
 * Takes parts of props away, or whole props. For scripts, Keeps decides what stays, and the rest
 * is first gathered, then switched off, then destroyed, with dependent components in front.
 * Joints, colliders and bodies go through one shared helper, and after colliders or bodies the
 * physics info is refreshed. Whole props leave an effect where they stood.
 */
#include "game/entities/modifiers/GameEntityClearModifier.h"
#include "engine/physics/Joint.h"
#include "framework/ui/displays/TextureDisplayer.h"
#include "framework/values/ColorDisplayer.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/HashtagFunction.h"

namespace game {

namespace {

// Destroys the components alone; the objects that carried them stay.
template<class T>
void DestroyAll(const Component* root)
{
    if (root)
        for (T* component : root->GetAllBelow<T>())
            Destroy(component);
}

}

void GameEntityClearModifier::ClearTargetScripts(GameEntity* target)
{
    if (!target)
        return;
    // Held as refs and tested again later, since switching one component off can run code that
    // destroys another.
    std::vector<Ref<Component>> unwanted;
    for (Component* component : target->GetAllBelow<Component>(true))
        if (!Keeps(*component, *target))
            unwanted.push_back(component);
    // All are switched off before the first is destroyed, so that none works on while others it
    // may use are vanishing.
    for (const Ref<Component>& component : unwanted)
        if (component)
            component->Enabled(false);
    // What needs another component goes before that one.
    std::ranges::stable_partition(unwanted, [](const Ref<Component>& component) {
        // Components that require another one move to the front, and within both groups the order
        // stays as found. Layout elements and refs that have become null go to the back.
        return component && !component->Type().required.empty() && !component->Type().isLayoutElement;
    });
    for (const Ref<Component>& component : unwanted)
        Destroy(component);
}

bool GameEntityClearModifier::Keeps(const Component& component, const GameEntity& entity) const
{
    if (!component.Type().isBehaviour || component.As<GameEntity>() || component.As<TextureDisplayer>() ||
        component.As<ColorDisplayer>())
        return true;
    if (!isExcludeHashtagContainer)
        return false;
    // The function found may sit above the prop and belong to something else, so it counts only if
    // its object is below the prop's. Any behaviour under such a function stays with it.
    const HashtagFunction* function = component.GetAbove<HashtagFunction>();
    return component.As<HashtagContainer>() || (function && function->object->IsBelow(entity.object));
}

void GameEntityClearModifier::ClearTargetScripts(Transform* target)
{
    if (target)
        ClearTargetScripts(target->GetBelow<GameEntity>().Get());
}

void GameEntityClearModifier::ClearTargetJoints(GameEntity* target) { DestroyAll<Joint>(target); }

void GameEntityClearModifier::ClearTargetJoints(Transform* target)
{
    if (target)
        ClearTargetJoints(target->GetBelow<GameEntity>().Get());
}

void GameEntityClearModifier::ClearTargetColliders(Transform* target)
{
    DestroyAll<Collider>(target);
    RefreshTargetPhysicsInfo(target);
}

void GameEntityClearModifier::ClearTargetRigidbodys(Transform* target)
{
    DestroyAll<Rigidbody>(target);
    RefreshTargetPhysicsInfo(target);
}

void GameEntityClearModifier::RefreshTargetPhysicsInfo(Transform* target)
{
    // Looks for the prop on this very transform, while the script and joint methods search below
    // it too.
    if (GameEntity* entity = target ? target->Get<GameEntity>().Get() : nullptr)
        entity->PhysicsInfo().Refresh();
}

void GameEntityClearModifier::ClearTargetObject(GameEntity* target)
{
    if (!target)
        return;
    BuildClearEffectOnPosition(target->transform->Position());
    Destroy(target->object);
}

void GameEntityClearModifier::ClearEntitiesOnRoot(Transform* root)
{
    if (root)
        for (GameEntity* entity : root->GetAllBelow<GameEntity>())
            ClearTargetObject(entity);
}

void GameEntityClearModifier::BuildClearEffectOnPosition(Vec3 position)
{
    // Uses the template's rotation rather than the prop's, so the effect looks the same above a
    // toppled prop.
    if (clearFXTemplate)
        Instantiate(clearFXTemplate, position, clearFXTemplate->transform->Rotation());
}

void GameEntityClearModifier::DeepClearTransformTag(Transform* targetTransform)
{
    if (targetTransform)
        targetTransform->object->EachBelow<Transform>(
            [](Transform& part) { part.object->Tag("Untagged"); }, true);
}

}
