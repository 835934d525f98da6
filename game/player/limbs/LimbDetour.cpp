/*
 * Tests by raycasts whether a limb sees what it goes for, and if not, looks for a point from which
 * both can be seen. Update() keeps the point and the time at which it was found, and Waypoint()
 * hands it out until followThrough has run out, so the two work as writer and reader over several
 * frames. IsWithinReach() puts the same questions for any place of the limb without touching that
 * state.
 */
#include "game/player/limbs/LimbDetour.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/entities/GameEntity.h"

namespace game {

void LimbDetour::Update(Vec3 limb, const SenseGameEntity::DistanceInfo& target)
{
    isBlocked = !IsInTheOpen(limb, target);
    // An old waypoint isn't cleared here: it lasts until its time is up.
    if (!isBlocked)
        return;
    // The collider exists here, since IsInTheOpen() says yes where there is none.
    const Vec3 goal = target.closestCollider->Bounds().center;
    if (const std::optional<Vec3> found = FindWaypoint(limb, goal, target.gameEntity)) {
        waypoint = *found;
        lastBlockedTime = Time::Now();
        // Blocked or not is judged from a point up to fingerLength on the way to the waypoint, so
        // the limb is free a little before it has rounded the corner. Without any waypoint it
        // stays blocked.
        isBlocked = !IsFree(MoveToward(limb, waypoint, fingerLength), goal, target.gameEntity);
    }
}

bool LimbDetour::IsWithinReach(Vec3 limb, const SenseGameEntity::DistanceInfo& target) const
{
    return IsInTheOpen(limb, target) ||
        FindWaypoint(limb, target.closestCollider->Bounds().center, target.gameEntity);
}

bool LimbDetour::IsInTheOpen(Vec3 limb, const SenseGameEntity::DistanceInfo& target) const
{
    // One free line is enough, to the middle or to the nearest point. With an empty mask nothing
    // is an obstacle.
    return !target.closestCollider || obstacleMask.bits == 0 ||
        IsFree(limb, target.closestCollider->Bounds().center, target.gameEntity) ||
        IsFree(limb, target.closestPointOnTarget, target.gameEntity);
}

void LimbDetour::Forget()
{
    lastBlockedTime = -Unlimited;
    isBlocked = false;
}

std::optional<Vec3> LimbDetour::Waypoint() const
{
    return Time::Now() - lastBlockedTime <= followThrough ? std::optional(waypoint) : std::nullopt;
}

bool LimbDetour::IsFree(Vec3 from, Vec3 to, const GameEntity* target) const
{
    const Hit hit = Physics::Raycast(from, to - from, Distance(from, to), {obstacleMask});
    // A ray that ends on the target itself was not obstructed.
    return !hit || GameEntity::GetFrom(hit.collider) == target;
}

// On rings about the straight way: a point that is seen from both ends, as near to the goal as can be.
std::optional<Vec3> LimbDetour::FindWaypoint(Vec3 limb, Vec3 goal, const GameEntity* target) const
{
    // Turns the rings so that they stand across the straight way.
    const Quat way = Quat::FromTo(Vec3::Forward, goal - limb);
    for (const float radius : {0.35f, 0.7f})
        for (const Vec3 centre : {goal, limb})
            for (float angle = 0; angle < 360; angle += 45) {
                // Steps of 45 degrees give 8 points a ring, so at most 32 are tried: the narrow
                // ring about the goal, the narrow one about the limb, then the wide ones. The
                // first that fits wins.
                const Vec3 point = centre + way * Quat::Euler(0, 0, angle) * Vec3::Up * radius;
                if (IsFree(limb, point, target) && IsFree(point, goal, target))
                    return point;
            }
    return {};
}

}
