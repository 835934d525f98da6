/*
 * Keeps a copy of the prop's meshes as colliders at an offset, each with the index of its render
 * part, and casts a short ray among them to find the part at a point. TargetEntity builds the set,
 * OnPhysicsStep moves it along with the prop, and DetectRenderPartAtPoint reads it.
 */
#include "game/entities/sensing/GameEntityRenderPartSelector.h"
#include "engine/data/ProjectSettings.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/DetailGroup.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"

namespace game {

namespace {

SceneObject* CollidersRoot()
{
    // Shared by all selectors, and made again if the object has been destroyed in the meantime.
    static Ref<SceneObject> root;
    if (!root)
        root = SceneObject::Make("GameEntityRenderPartSelector Colliders");
    return root;
}

// A layer outside the list, or one with an empty name, makes detection answer -1.
bool HasName(int layer)
{
    const std::vector<std::string>& names = ProjectSettings::Current().layers;
    return layer >= 0 && layer < std::ssize(names) && !names[layer].empty();
}

/// Those of all levels of detail but the plainest.
std::vector<Ref<Renderer>> DetailedRenderers(const Transform& root)
{
    std::vector<Ref<Renderer>> renderers;
    // With three levels, 0 and 1 are collected and 2 is left out; a single level gives nothing.
    // Adding to i, rather than subtracting from size(), keeps an empty group from wrapping around.
    for (const DetailGroup* group : root.GetAllBelow<DetailGroup>())
        for (size_t i = 0; i + 1 < group->levels.size(); ++i)
            renderers.insert(
                renderers.end(), group->levels[i].renderers.begin(), group->levels[i].renderers.end());
    return renderers;
}

}

void GameEntityRenderPartSelector::ColliderInfo::Sync(Vec3 colliderOffset) const
{
    if (!collider || !sourceRenderer)
        return;
    const Transform& source = *sourceRenderer->transform;
    collider->transform->PositionAndRotation(source.Position() + colliderOffset, source.Rotation());
    // World scale goes in as local scale, which fits as long as the shared root itself is
    // unscaled.
    collider->transform->LocalScale(source.WorldScale());
}

void GameEntityRenderPartSelector::ColliderInfo::DestroyCollider() const
{
    if (!collider)
        return;
    collider->Enabled(false); // Or it would hide those of the next prop until the frame ends.
    Destroy(collider->object);
}

std::string GameEntityRenderPartSelector::ColliderInfo::ToString() const
{
    return Strings::Format("{0} partIndex = {1}", collider, partIndex);
}

void GameEntityRenderPartSelector::TargetEntity(GameEntity* value)
{
    if (std::exchange(targetEntity, value) != value && value)
        UpdateMeshColliders();
}

void GameEntityRenderPartSelector::ClearResources()
{
    for (const ColliderInfo& info : std::exchange(colliderInfos, {}))
        info.DestroyCollider();
    // Otherwise the same prop, set again, would be taken as already built and get no colliders.
    colliderInfosSourceEntity = nullptr;
}

void GameEntityRenderPartSelector::UpdateMeshColliders()
{
    // True when a prop comes back after none was set: its colliders are still there.
    if (Same(targetEntity, colliderInfosSourceEntity))
        return;
    ClearResources();
    colliderInfosSourceEntity = targetEntity;
    if (logInfo)
        Log::Info(this, "Create colliders for {0}", targetEntity);

    // Keeps one level of each detail group, so that its levels don't lie on top of each other as
    // colliders.
    const std::vector<Ref<Renderer>> excluded = DetailedRenderers(*targetEntity->RenderersRoot());
    const auto& parts = targetEntity->RenderPartsInfo()->Parts();
    for (int i = 0; i < std::ssize(parts); ++i)
        for (const Ref<Renderer>& renderer : parts[i]->Renderers())
            if (renderer && std::find(excluded.begin(), excluded.end(), renderer) == excluded.end())
                AddCollider(*renderer, i);
    lastTargetEntityBounds = targetEntity->GetCachedBoundsSafely();
}

void GameEntityRenderPartSelector::AddCollider(Renderer& renderer, int partIndex)
{
    const MeshHolder* holder = renderer.Get<MeshHolder>();
    if (!holder)
        return;
    SceneObject* copy = SceneObject::Make(renderer.Name(), CollidersRoot());
    copy->Layer(colliderLayer);
    const ColliderInfo info{copy->Add<MeshCollider>(), &renderer, partIndex};
    info.collider->SharedMesh(holder->SharedMesh());
    // Needed at once, as the physics step syncs just when the bounds change.
    info.Sync(collidersOffset);
    colliderInfos.push_back(info);
}

void GameEntityRenderPartSelector::OnPhysicsStep()
{
    // Without a prop an empty box is remembered, so the colliders catch up on the first step after
    // the prop returns.
    const Bounds bounds = targetEntity ? targetEntity->GetCachedBoundsSafely() : Bounds();
    if (std::exchange(lastTargetEntityBounds, bounds) == bounds || !targetEntity)
        return;
    for (const ColliderInfo& info : colliderInfos)
        info.Sync(collidersOffset);
    if (logInfo)
        Log::Info(this, "Sync at {0}", Time::FrameCount());
}

int GameEntityRenderPartSelector::DetectRenderPartAtPoint(Vec3 point) const
{
    constexpr float castDistance = 0.5f;
    const Camera* camera = Camera::Main();
    if (!targetEntity || !camera || !HasName(colliderLayer))
        return -1;
    const Vec3 direction = camera->transform->Forward();
    // The ray runs along the camera's view from 0.25 before the shifted point to 0.25 behind it.
    // With the default offset, (1, 1, 2) is looked up at (1, -999, 1002).
    const Hit hit = Physics::Raycast(point + collidersOffset - direction * (castDistance / 2), direction,
        castDistance, {.mask = {1u << colliderLayer}});
    for (const ColliderInfo& info : colliderInfos) {
        // A hit on a collider that isn't in this list, such as another selector's, ends in -1.
        if (!hit || info.collider.Get() != hit.collider.Get())
            continue;
        if (logInfo)
            Log::Info(this, "Hit {0}", info.ToString());
        return info.partIndex;
    }
    return -1;
}

}
