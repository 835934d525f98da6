/*
 * Moves the player on the same object to another place and tells everybody. The waypoint methods
 * fall back on one another, from the last waypoint to the spawn waypoint and then to the zero
 * point, and end in the overload that takes a point and a rotation. That one finds a place with
 * enough room, stops what the player is doing, and only then moves him.
 */
#include "game/player/PlayerTeleporter.h"
#include "framework/wiring/Messenger.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/house/rooms/RoomWaypoints.h"
#include "game/player/PlayerBounds.h"
#include "game/player/PlayerMessage.h"
#include "game/player/actions/PlayerActionDash.h"
#include "game/player/rig/PlayerCaterpillarRig.h"

namespace game {

static RoomWaypoints* WaypointsOfRoom()
{
    const Room* room = RoomStorage::CurrentRoomInScene();
    return room ? room->Waypoints() : nullptr;
}

Player* PlayerTeleporter::MyPlayer() const { return Get<Player>(); }

Vec3 PlayerTeleporter::GetSafeTeleportPosition(Vec3 targetPosition, Quat targetRotation) const
{
    // The box is measured from the top of the head. With the default sizes it reaches from -2 to 0
    // in z, from 0 to 0.3 in y and 0.3 to either side. It needs a player, which TeleportTo makes
    // sure of first.
    return GameEntityTeleporter::Instance()->GetSafeTeleportPosition(
        MyPlayer()->Bounds()->StandardPoseLocalBounds(), safeCheckMask, targetPosition, targetRotation);
}

void PlayerTeleporter::TeleportTo(Vec3 headTopGroundPoint, Quat headRotation)
{
    const Player* player = MyPlayer();
    if (!player || !player->Walker())
        return;
    Vec3 position = GetSafeTeleportPosition(headTopGroundPoint, headRotation);
    for (const Ref<PlayerAction>& action : player->Actions()) {
        if (!action || !action->IsDoingAction())
            continue;
        if (PlayerActionDash* dash = action->As<PlayerActionDash>())
            dash->StopActionWithoutSpeedFadeOut();
        else
            action->StopAtion();
    }
    // Converted only after the search for room, which reckons from the top of the head, while the
    // crawler is given the walker's position. Without a rig the point is used as it is.
    if (const PlayerCaterpillarRig* rig = player->CaterpillarRig())
        position = rig->PlayerPositionToWalkerPosition(position, headRotation, PlayerStateTypes::Idle);
    player->Walker()->Crawler()->TeleportTo(position, headRotation, true);
    Messenger::Broadcast(PlayerMessage::Teleported, this, MessengerMode::DONT_REQUIRE_LISTENER);
}

void PlayerTeleporter::TeleportTo(Transform* headTopWaypoint)
{
    if (headTopWaypoint)
        TeleportTo(headTopWaypoint->Position(), headTopWaypoint->Rotation());
}

void PlayerTeleporter::TeleportToSpawnWaypoint()
{
    // The zero point serves both when there is no current room and when the room has no active
    // spawn waypoint.
    if (Transform* waypoint = WaypointsOfRoom() ? WaypointsOfRoom()->ActiveSpawnWaypoint() : nullptr)
        TeleportTo(waypoint);
    else
        TeleportTo(Vec3::Zero, {});
}

void PlayerTeleporter::TeleportToLastPlayerWaypoint()
{
    if (Transform* waypoint = WaypointsOfRoom() ? WaypointsOfRoom()->LastPlayerWaypoint() : nullptr)
        TeleportTo(waypoint);
    else
        TeleportToSpawnWaypoint();
}

}
