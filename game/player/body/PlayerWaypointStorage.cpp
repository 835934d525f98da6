/*
 * Finds points of the man's body by their type, and lets other objects copy one of them after each
 * frame. The copying object asks the player's storage anew each time, so a changed entry takes
 * effect at once.
 */
#include "game/player/body/PlayerWaypointStorage.h"
#include "game/player/Player.h"

namespace game {

Transform* PlayerWaypointStorage::GetWaypoint(PlayerWaypointType type) const
{
    if (Transform* waypoint = transformByWaypoint.Get(type))
        return waypoint;
    // A PlayerWaypointSync set to a missing type warns every frame, and follows the storage's own
    // transform meanwhile.
    Log::Warning(object, "Failed to get waypoint {0}!", type);
    return transform;
}

/// Keeps its object on a point of the player's body.
class PlayerWaypointSync : public Component
{
public:
    PlayerWaypointType waypointType = PlayerWaypointType::Head;
    bool position = true, rotation = true, localScale = true;

    void OnAfterFrame() override
    {
        const Player* player = Player::Instance();
        if (!player || !player->WaypointStorage())
            return;
        const Transform* waypoint = player->WaypointStorage()->GetWaypoint(waypointType);
        if (position)
            transform->Position(waypoint->Position());
        if (rotation)
            transform->Rotation(waypoint->Rotation());
        // Unlike the two above, this is relative to the parent.
        if (localScale)
            transform->LocalScale(waypoint->LocalScale());
    }

private:
    DESCRIBE(PlayerWaypointSync, Component, (waypointType, position, rotation, localScale))
};

}
