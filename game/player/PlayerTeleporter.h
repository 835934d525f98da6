#pragma once
#include "game/Game.h"

namespace game {

class Player;

/// Puts the player beside it somewhere else in the house, where there is room for him.
class PlayerTeleporter : public Component
{
public:
    LayerMask safeCheckMask{~0u};

    Player* MyPlayer() const;
    /// The point is where the top of his head touches the ground.
    void TeleportTo(Vec3 headTopGroundPoint, Quat headRotation);
    void TeleportTo(Transform* headTopWaypoint);
    void TeleportToSpawnWaypoint();
    void TeleportToLastPlayerWaypoint();
    Vec3 GetSafeTeleportPosition(Vec3 targetPosition, Quat targetRotation) const;

private:
    DESCRIBE(PlayerTeleporter, Component, (safeCheckMask),
        ((void(Transform*))TeleportTo, TeleportToSpawnWaypoint, TeleportToLastPlayerWaypoint))
};

}
