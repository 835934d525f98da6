/*
 * Stands a spawned object at a random point on the surface of the actor prop, its up axis pointing
 * away from that surface. A random direction gives a point just outside the collider bounds, and
 * the closest point on the prop's colliders becomes the spot. Draws repeat, up to a limit, while a
 * sphere over the spot touches something.
 */
#include "game/entities/TemplateSpawnerPlacerAroundGameEntity.h"
#include "engine/core/Constraint.h"
#include "engine/rendering/DebugLines.h"
#include "framework/wiring/maths/BoundsUtility.h"

namespace game {

void TemplateSpawnerPlacerAroundGameEntity::OnSpawned(TemplateSpawner*, SceneObject* instance)
{
    if (instance)
        PlaceRandomly(instance->transform);
}

void TemplateSpawnerPlacerAroundGameEntity::PlaceRandomly(Transform* target)
{
    if (!target || !actor)
        return;
    Spot spot = FindSpot(*actor);
    // A normal straight up makes the look below point straight down, parallel to the vertical,
    // which leaves its heading undefined.
    if (spot.normal == Vec3::Up)
        spot.normal = Quat::Euler(static_cast<float>(Random::Range(-2, 2)), 0, 0) * spot.normal;
    // The pitch of -90 turns up into back, and the look turns back into the normal, so the
    // target's up axis ends along the normal.
    target->PositionAndRotation(
        spot.point + spot.normal * offsetAlongNormal, Quat::Look(-spot.normal) * Quat::Euler(-90, 0, 0));
    if (!constraintToMyEntity)
        return;
    auto* constraint = target->object->Add<ParentConstraint>();
    constraint->sources.emplace_back().transform = spot.follow;
    constraint->SwitchOnInPlace();
}

/// As if the prop were a box of one metre: the room that a copy needs on top of it, and from which pitches it
/// is approached.
void TemplateSpawnerPlacerAroundGameEntity::OnDrawGuides(bool isPicked)
{
    if (!isPicked)
        return;
    constexpr int steps = 20;
    const DebugLines::In own(transform->ToWorld());
    const Bounds box = Bounds::FromSize({}, Vec3::One);
    const Vec3 top = BoundsUtility::GetTopCenter(box), end = top + Vec3::Up * checkSphereOffsetAlongNormal;
    DebugLines::Box(box, Color::Black);
    DebugLines::Line(top, end, Color::Yellow);
    DebugLines::Sphere(end, checkSphereRadius, Color::Yellow);
    for (int i = 0; i <= steps; ++i) {
        // A pitch of -90 gives a ring of no radius about 0.87 above the centre; 0 gives one of
        // radius 0.87 at mid height.
        const float pitch = randomBoundsPointPitchRange.LerpUnclamped(float(i) / steps) * Radians;
        const float distance = box.extents.Length();
        DebugLines::Ring(Vec3::Down * (std::sin(pitch) * distance), std::cos(pitch) * distance);
    }
}

TemplateSpawnerPlacerAroundGameEntity::Spot TemplateSpawnerPlacerAroundGameEntity::FindSpot(
    GameEntity& entity) const
{
    const Bounds bounds = entity.PhysicsInfo().GetColliderBounds(true);
    // Stays the answer if no draw finds a usable collider. If all checks fail, the last spot found
    // is returned even though it is crowded.
    Spot spot{BoundsUtility::GetTopCenter(bounds), Vec3::Up, entity.transform};
    for (int attempt = 1; attempt <= maxCheckSphereTimes; ++attempt) {
        const std::optional<Spot> found = RandomSpot(entity, bounds);
        if (!found)
            continue;
        spot = *found;
        if (checkSphereRadius <= 0)
            break;
        // With an offset of 0.2, a radius of 0.3 reaches back to the prop itself, which counts as
        // a hit if its layer is in the mask.
        const Vec3 centre = spot.point + spot.normal * checkSphereOffsetAlongNormal;
        if (!Physics::AnyInSphere(centre, checkSphereRadius, {.mask = checkSphereLayerMask})) {
            if (logInfo)
                Log::Info(this, "Has found a valid place point after {0} checks", attempt);
            break;
        }
        if (logInfo && attempt == maxCheckSphereTimes)
            Log::Warning(this, "Failed to find a valid place point after {0} checks", attempt);
    }
    return spot;
}

std::optional<TemplateSpawnerPlacerAroundGameEntity::Spot> TemplateSpawnerPlacerAroundGameEntity::RandomSpot(
    GameEntity& entity, const Bounds& bounds) const
{
    constexpr float clearance = 0.1f;
    const float pitch = randomBoundsPointPitchRange.RandomValue();
    const Vec3 direction =
        Quat::Euler(pitch, static_cast<float>(Random::Range(-180, 180)), 0) * Vec3::Forward;
    // Half the diagonal reaches the box's surface in any direction, and the closest point brings
    // it back onto the box. For extents of 0.5 and a direction straight forward: 0.87, then 0.5,
    // then 0.6 with the clearance. The gap gives the normal a length to be normalized from.
    const Vec3 outside =
        bounds.ClosestPoint(bounds.center + direction * bounds.extents.Length()) + direction * clearance;

    std::optional<Spot> nearest;
    for (const Ref<Collider>& collider : entity.PhysicsInfo().CollidersExcludingTriggers()) {
        const MeshCollider* mesh = collider ? collider->As<MeshCollider>() : nullptr;
        if (!collider || !collider->Enabled() || (mesh && !mesh->Convex()))
            continue;
        const Vec3 point = collider->ClosestPoint(outside);
        // The normal runs from the surface to the outside point, so at an edge or corner it slants
        // between the faces.
        if (!nearest || Distance(point, outside) < Distance(nearest->point, outside))
            nearest = {point, (outside - point).Normalized(), collider->transform};
    }
    return nearest;
}

}
