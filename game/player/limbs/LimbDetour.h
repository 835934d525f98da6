#pragma once
#include "game/props/sensing/SenseGameEntity.h"

namespace game {

/// Leads a reaching hand round what lies between it and a prop, such as the shelf that the prop stands on.
/// Grabbed through the shelf, the prop would tie him to it.
class LimbDetour
{
public:
    LayerMask obstacleMask{0};
    float followThrough =
        0.25f;                  ///< Seconds that it goes on once the prop is in sight, as a hand is no point.
    float fingerLength = 0.12f; ///< So far it feels round a corner.

    void Update(Vec3 limb, const SenseGameEntity::DistanceInfo& target);
    void Forget();

    /// None where the way is free, or where there is no way round.
    std::optional<Vec3> Waypoint() const;
    /// The prop is beyond the fingers, with something between them.
    bool IsBlocked() const { return isBlocked; }
    /// Whether the limb would get there, if need be by a way round.
    bool IsWithinReach(Vec3 limb, const SenseGameEntity::DistanceInfo& target) const;

    DESCRIBE(LimbDetour, void, (obstacleMask, followThrough, fingerLength))

private:
    bool IsFree(Vec3 from, Vec3 to, const GameEntity* target) const;
    bool IsInTheOpen(Vec3 limb, const SenseGameEntity::DistanceInfo& target) const;
    std::optional<Vec3> FindWaypoint(Vec3 limb, Vec3 goal, const GameEntity* target) const;

    Vec3 waypoint;
    float lastBlockedTime = -Unlimited;
    bool isBlocked = false;
};

}
