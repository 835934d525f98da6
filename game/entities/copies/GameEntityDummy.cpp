/*
 * Keeps one inert copy of the target and replaces it when the target changes. UpdateInstance drops
 * the old copy, makes a new one from the merchandise or from the prop itself, then cleans,
 * positions and dresses it, and activates it last. Positioning relies on the rotation being
 * settled, and the layer override on the cleaning being done.
 */
#include "game/entities/copies/GameEntityDummy.h"
#include "engine/physics/Joint.h"
#include "engine/rendering/DebugLines.h"
#include "engine/rendering/Renderer.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "framework/wiring/switches/Switch.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/hashtags/HashtagFunction.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

namespace {

/// They stop at once, though they go only when the frame ends.
template<class T>
void RemoveAll(const GameEntity& copy)
{
    for (T* component : copy.GetAllBelow<T>(true)) {
        component->Enabled(false);
        Destroy(component);
    }
}

}

TemplateSpawner* GameEntityDummy::Spawner() const { return Get<TemplateSpawner>(); }

void GameEntityDummy::Initialize()
{
    // Set before any work, so a second call neither builds another copy nor adds the handler
    // twice.
    if (std::exchange(hasInitialized, true))
        return;
    if (!target.IsEmpty())
        UpdateInstance();
    // Added even when the target is empty, so that one set later still gets its copy.
    target.Changed.Add(this, &GameEntityDummy::OnTargetChanged);
}

void GameEntityDummy::OnTargetChanged(MerchandiseOrGameEntity*) { UpdateInstance(); }

void GameEntityDummy::OnDrawGuides(bool isPicked)
{
    if (isPicked && dummyGameEntity)
        DebugLines::Box(dummyGameEntity->RendererBoundsInfo().GetBounds(), Color::Yellow);
}

void GameEntityDummy::UpdateInstance()
{
    // The field is emptied first, so a return further down leaves no reference to the old copy.
    // Switching the object off hides it at once, as destruction waits for the end of the frame.
    if (const Ref<GameEntity> previous = std::exchange(dummyGameEntity, nullptr)) {
        previous->object->Active(false);
        Destroy(previous->object);
    }
    if (target.IsEmpty() || !Spawner())
        return;
    Merchandise* merchandise = target.Merchandise();
    dummyGameEntity =
        merchandise ? merchandise->InstantiateTemplate(Spawner()) : CopyEntity(*target.GameEntity());
    if (!dummyGameEntity)
        return;

    GameEntity& copy = *dummyGameEntity;
    if (merchandise)
        copy.Initialize();
    else
        copy.SetPositionAndRotationByChildRigidbody();
    // Must come before AutoPosition, whose bounds depend on how the copy is turned.
    if (setIdentityLocalRotation)
        copy.transform->LocalRotation(Quat::Identity);
    Clean(copy);
    if (!merchandise)
        for (GameEntity* entity : copy.GetAllBelow<GameEntity>(true))
            entity->Enabled(false);
    AutoPosition(copy);
    Dress(copy);
    // A copied prop has been inactive since CopyEntity, so what wakes here finds kinematic bodies
    // and no enabled switches.
    copy.object->Active(true);
}

// The copy of an inactive object stays asleep until it has been cleaned.
GameEntity* GameEntityDummy::CopyEntity(GameEntity& original) const
{
    const Ref<SceneObject> source = original.object;
    // Remembered so that an original that was already inactive is not switched on by being copied.
    const bool wasActive = source->Active();
    source->Active(false);
    const SceneObject* instance = Spawner()->SpawnTemplate(source);
    // Checked again, as the original may have gone during the spawn.
    if (source)
        source->Active(wasActive);
    return instance ? instance->Get<GameEntity>().Get() : nullptr;
}

void GameEntityDummy::Clean(GameEntity& copy) const
{
    // These go first, as some set the bodies free when they stop.
    for (const Ref<HashtagFunction>& function : std::vector(copy.HashtagFunctions()))
        if (function)
            function->object->Active(false);
    copy.object->EachBelow<Transform>([](Transform& part) { part.object->Tag("Untagged"); }, true);
    // Kinematic bodies ignore gravity and forces, so the copy stays where it is put even if its
    // colliders are kept.
    copy.object->EachBelow<Rigidbody>([](Rigidbody& body) { body.Kinematic(true); }, true);
    if (colliderCleanMethod == ComponentCleanMethod::Destroy)
        RemoveAll<Collider>(copy);
    else if (colliderCleanMethod == ComponentCleanMethod::Disable)
        copy.object->EachBelow<Collider>([](Collider& collider) { collider.Enabled(false); }, true);
    RemoveAll<Joint>(copy);
    copy.PhysicsInfo().Refresh();
    // Those that wait for their start won't see it: a window would show noon at night.
    for (Switch* each : copy.GetAllBelow<Switch>(true))
        if (each->initialSwitchOn == Switch::InitialSwitchTiming::Start)
            each->SwitchTargetsOnCondition();
    // Whatever state the switches have set is now frozen, as none is left to change it.
    RemoveAll<Switch>(copy);
    // It puts the layers back now, and not after they have been overridden.
    SeeThroughEffect* seeThrough = copy.SeeThroughEffect();
    seeThrough->ForceApplyCurrentEffect();
    seeThrough->Enabled(false);
    Destroy(seeThrough);
}

void GameEntityDummy::AutoPosition(GameEntity& copy) const
{
    if (autoPositionMethod == AutoPositionMethod::None)
        return;
    // Measured while tilted, it would stand askew once the dummy is turned upright again.
    const Quat tilt = transform->Rotation();
    transform->Rotation(Quat::Identity);
    const Bounds bounds = copy.RendererBoundsInfo().GetBounds();
    const Vec3 anchor = autoPositionMethod == AutoPositionMethod::Center
        ? bounds.center
        : BoundsUtility::GetBottomCenter(bounds);
    // With the dummy at height 1 and bounds from 2 to 4, Center moves the copy down by 2 and
    // BottomCenter by 1.
    Vec3 shift = transform->Position() - anchor;
    if (const Merchandise* merchandise = copy.Merchandise(); merchandise && merchandise->HasTemplate()) {
        const Vec3 centre = merchandise->TemplateMeshRendererBounds().center;
        // Adds the template's sideways offset back. If its centre lies 0.3 along x and the copy's
        // bounds agree, the copy's own origin, not its middle, ends up over the dummy. The height
        // is left as the anchor set it.
        shift += copy.transform->VectorToWorld({centre.x, 0, centre.z});
    }
    copy.transform->Position(copy.transform->Position() + shift);
    // Turned back only after the move, so that the copy tilts together with the dummy about the
    // anchored point.
    transform->Rotation(tilt);
}

void GameEntityDummy::Dress(GameEntity& copy) const
{
    for (MeshRenderer* renderer : copy.GetAllBelow<MeshRenderer>(true)) {
        // Appended at the end, so the copy's own materials keep their indices. They don't pile up
        // over updates, since each update dresses a new copy.
        renderer->materials.insert(renderer->materials.end(), bonusMaterials.begin(), bonusMaterials.end());
        // Only objects that carry a mesh renderer change layer; a collider kept on another object
        // stays on its own.
        if (overrideRendererLayer)
            renderer->object->Layer(overrideRendererLayerIndex);
    }
}

}
