#include "game/house/rooms/RoomWaypoints.h"

#include "framework/Logging.h"
#include "game/player/Player.h"

namespace game {

void RoomWaypointPlayerHistory::OnFrame()
{
    const Player* player = Player::Instance();
    if (!player || !player->Controllable() || !player->IsVisible())
        return;
    if (!lastPlayerWaypoint)
        lastPlayerWaypoint = SceneObject::Make("Last Player Waypoint", object)->transform;
    lastPlayerWaypoint->PositionAndRotation(player->Position(), player->Rotation());
}

Transform* RoomWaypoints::GetWaypointByName(const std::string& waypointName) const
{
    if (waypointName.empty())
        return DefaultWaypoint();
    for (const SceneObject* waypoint : Scenes::WithTag(WaypointTag))
        if (waypoint->Name() == waypointName)
            return waypoint->transform;
    LogWarning(this, "Cannot find waypoint with name: {0}", waypointName);
    return DefaultWaypoint();
}

}
