/*
 * Applies the settings of the current room as soon as it is enabled, and after that those of
 * whichever room the room-in message carries. The offsets go to the camera under one fixed name
 * shared by all rooms.
 */
#include "game/camera/GameCameraSetupByRoom.h"
#include "framework/wiring/Messenger.h"
#include "game/camera/GameCamera.h"
#include "game/camera/GameCameraMovement.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"

namespace game {

void GameCameraSetupByRoom::Settings::Setup(GameCamera* gameCamera) const
{
    if (!gameCamera)
        return;
    // A missing movement skips only the yaw range; the three offsets are still set.
    if (GameCameraMovement* movement = gameCamera->Movement())
        movement->yawAxisSetting.hasAngleRange = yawHasAngleRange;
    gameCamera->SetDefaultDistanceOffset(defaultDistanceOffset, OffsetNumberName);
    gameCamera->SetZoomFarLimitOffset(zoomFarLimitOffset, OffsetNumberName);
    gameCamera->SetZoomNearLimitOffset(zoomNearLimitOffset, OffsetNumberName);
}

GameCamera* GameCameraSetupByRoom::MyGameCamera() const { return Get<GameCamera>(); }

void GameCameraSetupByRoom::SetupGameCameraByRoom(Room* room)
{
    // Without a room the settings applied last stay in force.
    if (room)
        room->gameCameraSettings.Setup(MyGameCamera());
}

void GameCameraSetupByRoom::OnEnable()
{
    // The message tells only of rooms entered from now on, so the present one is applied by hand.
    SetupGameCameraByRoom(RoomStorage::CurrentRoomInScene());
    Messenger::AddListener(RoomStorage::MessageRoomIn, {this, &GameCameraSetupByRoom::OnRoomIn});
}

void GameCameraSetupByRoom::OnDisable()
{
    Messenger::RemoveListener(RoomStorage::MessageRoomIn, {this, &GameCameraSetupByRoom::OnRoomIn});
}

void GameCameraSetupByRoom::OnRoomIn(const AnyValue& room) { SetupGameCameraByRoom(room.As<Room>()); }

}
