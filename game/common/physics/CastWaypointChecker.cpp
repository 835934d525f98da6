/*
 * TryToCast sends a ray or a ball from its object along a world direction, and on a hit moves
 * currentWaypoint to the point found and raises onCastHit with it. It casts only when called, and
 * the waypoint must be set first.
 */
#include "engine/physics/Physics.h"
#include "framework/wiring/Events.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Moves a waypoint to where a ray or a ball from its object lands.
class CastWaypointChecker : public Component
{
public:
    enum class CastTypes
    {
        ray = 0,
        sphere = 1
    };
    Vector3Event onCastHit;
    Vec3 direction = Vec3::Down; ///< In the world.
    CastTypes currentCastType = CastTypes::ray;
    float maxDistance = 5;
    float sphereRadius = 0;
    Ref<Transform> currentWaypoint;

    void TryToCast()
    {
        if (!currentWaypoint) {
            Log::Warning(this, "no waypoint to cast,Please set the currentWaypoint fot this script");
            return;
        }
        const Hit hit = currentCastType == CastTypes::ray
            ? Physics::Raycast(transform->Position(), direction, maxDistance)
            : Physics::SphereCast(transform->Position(), sphereRadius, direction, maxDistance);
        // After a miss the waypoint stays where it was, and nobody is told.
        if (!hit)
            return;
        // Moved before the event, so that listeners find the waypoint already in place.
        currentWaypoint->Position(hit.point);
        onCastHit.Raise(hit.point);
    }

    DESCRIBE(CastWaypointChecker, Component,
        (onCastHit, direction, currentCastType, maxDistance, sphereRadius, currentWaypoint), (TryToCast))
};
DESCRIBE_ENUM(CastWaypointChecker::CastTypes, ray, sphere)

}
