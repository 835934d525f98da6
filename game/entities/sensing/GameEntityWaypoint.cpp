/*
 * Places the waypoint at a pivot taken from a rigidbody or from the actor's bounds. If asked to,
 * it then moves to the point closest to that pivot on one of the actor's colliders. Without an
 * actor it stays where it is.
 */
#include "game/entities/sensing/GameEntityWaypoint.h"
#include "engine/rendering/Camera.h"
#include "framework/wiring/maths/BoundsUtility.h"

namespace game {

void GameEntityWaypoint::UpdatePosition()
{
    if (!actor)
        return;
    const Vec3 pivot = Pivot(*actor);
    const Collider* nearest = useColliderClosestPoint ? ColliderNearestTo(pivot, *actor) : nullptr;
    transform->Position(nearest ? nearest->ClosestPoint(pivot) : pivot);
}

Vec3 GameEntityWaypoint::Pivot(GameEntity& entity) const
{
    if (pivotRigidbody)
        return pivotRigidbody->WorldCentreOfMass();
    // The height scales all three axes: with a centre of (0, 1, 0), extents.y of 1 and a factor of
    // (0.5, 0, 0), the pivot is (0.5, 1, 0).
    const auto pivotIn = [&](const Bounds& box) { return box.center + pivotByBoundsExtends * box.extents.y; };
    const Bounds bounds =
        entity.object->ActiveInHierarchy() ? entity.GetCachedBoundsSafely() : entity.GetBoundsSafely();
    if (const Camera* camera = convertBoundsToCameraSpace ? Camera::Main() : nullptr)
        return camera->transform->PointToWorld(
            pivotIn(BoundsUtility::WorldToLocal(bounds, camera->transform)));
    return pivotIn(bounds);
}

Collider* GameEntityWaypoint::ColliderNearestTo(Vec3 pivot, GameEntity& entity) const
{
    // A later collider must be clearly nearer to win: against a best of 1, a square of 0.95 gives
    // 1.045 and loses, while 0.9 gives 0.99 and wins.
    constexpr float hysteresis = 1.1f; // Or the waypoint would flit between two that are about as near.
    Collider* nearest = nullptr;
    float best = Unlimited;
    for (const Ref<Collider>& collider : entity.PhysicsInfo().Colliders()) {
        const MeshCollider* mesh = collider ? collider->As<MeshCollider>() : nullptr;
        // An actor with nothing but concave meshes yields no collider, and the waypoint then takes
        // the bare pivot.
        if (!collider || (mesh && !mesh->Convex()))
            continue;
        if (const float squared = (collider->Bounds().center - pivot).LengthSquared();
            squared * hysteresis < best) {
            nearest = collider;
            best = squared;
        }
    }
    if (logInfo)
        Log::Info(
            this, "Nearest collider = {0}, sqrDist = {1:f5}, pivotPos = {2:f3}", Ref(nearest), best, pivot);
    return nearest;
}

}
