#pragma once
#include "game/house/rooms/RoomTransitionEffect.h"

namespace game {

/// A place to go to: a room of the house, a room of another scene, or another scene altogether.
struct RoomBookmark
{
    enum class BookmarkType
    {
        SpecificRoom = 0,
        RoomOffset = 1,
        NewScene = 2,
        AdditiveRoom = 3
    };

    BookmarkType bookmarkType = BookmarkType::SpecificRoom;
    std::string sceneName;
    std::string roomName;
    int roomIndex = 0; ///< Counts where no room has the name.
    int roomOffset = 1;
    RoomTransitionEffectType transitionEffectType = RoomTransitionEffectType::BlackScreen;
    std::string waypointName;

    static RoomBookmark CreateSpecificWaveBookmark(std::string roomName, int roomIndex);
    static RoomBookmark CreateWaveOffsetBookmark(int roomOffset);
    static RoomBookmark CreateNewSceneBookmark(std::string sceneName, std::string roomName, int roomIndex);
    static RoomBookmark CreateAdditiveWaveBookmark(
        std::string additiveSceneName, std::string roomName, int roomIndex);

    void Goto() const;

    DESCRIBE(RoomBookmark, void,
        (bookmarkType, sceneName, roomName, roomIndex, roomOffset, transitionEffectType, waypointName))
};
DESCRIBE_ENUM(RoomBookmark::BookmarkType, SpecificRoom, RoomOffset, NewScene, AdditiveRoom)

}
