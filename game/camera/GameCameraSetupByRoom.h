#pragma once
#include "game/Game.h"

namespace game {

class GameCamera;
class Room;

/// Gives the camera beside it the settings of each room that the player enters.
class GameCameraSetupByRoom : public Component
{
public:
    /// What a room wants of the camera; it replaces what the room before wanted.
    struct Settings
    {
        static constexpr const char* OffsetNumberName = "GameCameraSetupByRoom";

        bool yawHasAngleRange = true;
        // Metres, added to what the camera has by itself.
        float defaultDistanceOffset = 0;
        float zoomNearLimitOffset = 0;
        float zoomFarLimitOffset = 0;

        void Setup(GameCamera* gameCamera) const;

        DESCRIBE(Settings, void,
            (yawHasAngleRange, defaultDistanceOffset, zoomNearLimitOffset, zoomFarLimitOffset))
    };

    GameCamera* MyGameCamera() const;
    void SetupGameCameraByRoom(Room* room);

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnRoomIn(const AnyValue& room);

    DESCRIBE(GameCameraSetupByRoom, Component, (), (SetupGameCameraByRoom))
};

}
