/*
 * Keeps the last spot in a room where the player stood in control and in view, and finds arrival
 * places by name. The player's position is copied into a child object's transform every frame
 * unless it lies near a way out, so the record stays at the last spot that passed.
 */
#include "game/house/rooms/RoomWaypoints.h"

#include "engine/physics/Collider.h"
#include "game/player/Player.h"
#include "game/props/ChangeRoomTrigger.h"

namespace game {

void RoomWaypointPlayerHistory::OnEnable()
{
    waysOut.clear();
    for (const ChangeRoomTrigger* wayOut : GetAllBelow<ChangeRoomTrigger>(true))
        waysOut.push_back(wayOut->Get<Collider>());
}

bool RoomWaypointPlayerHistory::IsByWayOut(Vec3 place) const
{
    constexpr float lunge = 1.3f; // He may still press what hurried the delivery on.
    return std::ranges::any_of(waysOut, [place](const Collider* wayOut) {
        // A way out that is missing or switched off blocks nothing. Distances are compared
        // squared, so 1.3 becomes 1.69.
        return wayOut && wayOut->EnabledAndActive() &&
            wayOut->Bounds().DistanceSquared(place) < lunge * lunge;
    });
}

void RoomWaypointPlayerHistory::OnFrame()
{
    const Player* player = Player::Instance();
    if (!player || !player->Controllable() || !player->IsVisible() || IsByWayOut(player->Position()))
        return;
    if (!lastPlayerWaypoint)
        lastPlayerWaypoint = SceneObject::Make("Last Player Waypoint", object)->transform;
    lastPlayerWaypoint->PositionAndRotation(player->Position(), player->Rotation());
}

Transform* RoomWaypoints::GetWaypointByName(const std::string& waypointName) const
{
    if (waypointName.empty())
        return DefaultWaypoint();
    // Where two waypoints share a name, the first one found wins.
    for (const SceneObject* waypoint : Scenes::WithTag(WaypointTag))
        if (waypoint->Name() == waypointName)
            return waypoint->transform;
    Log::Warning(this, "Cannot find waypoint with name: {0}", waypointName);
    return DefaultWaypoint();
}

}
