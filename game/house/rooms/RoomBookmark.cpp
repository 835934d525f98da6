/*
 * Turns a stored destination into an actual move. The factories fill in a bookmark, each building
 * on a simpler one where it can, and Goto reads its type to decide who does the work. Another
 * scene is loaded through the preloader scene, and the other types become a request to the
 * RoomStorage, which runs the change as a routine after Goto has returned.
 */
#include "game/house/rooms/RoomBookmark.h"

#include "framework/scene/LoadSceneCommand.h"
#include "game/flow/PreloaderSceneController.h"
#include "game/house/rooms/RoomStorage.h"

namespace game {

// Loads the scene "Preloader" rather than the wanted one, whose name is left with
// PreloaderSceneController before the load is executed.
static void LoadByWayOfPreloader(const std::string& sceneName)
{
    constexpr float coverSeconds = 2;
    PreloaderSceneController::SceneName(sceneName);
    auto* load = SceneObject::Make("Load Scene by GameWaveBookmark")->Add<LoadSceneCommand>();
    load->sceneName = "Preloader";
    load->loadSceneMethod = LoadSceneCommand::LoadSceneMethod::AsyncOnExecute;
    load->allowSceneActivation = true;
    load->sceneTransition.enabled = load->sceneTransition.overrideDurationIn = true;
    load->sceneTransition.durationIn = coverSeconds;
    load->Execute();
}

RoomBookmark RoomBookmark::CreateSpecificWaveBookmark(std::string roomName, int roomIndex)
{
    RoomBookmark bookmark;
    bookmark.roomName = std::move(roomName);
    bookmark.roomIndex = roomIndex;
    return bookmark;
}

// An offset of -1 leads from room 3 to room 2. It doesn't wrap: from room 0 it ends in room 0
// again, as the storage clamps the index.
RoomBookmark RoomBookmark::CreateWaveOffsetBookmark(int roomOffset)
{
    RoomBookmark bookmark;
    bookmark.bookmarkType = BookmarkType::RoomOffset;
    bookmark.roomOffset = roomOffset;
    return bookmark;
}

RoomBookmark RoomBookmark::CreateNewSceneBookmark(std::string sceneName, std::string roomName, int roomIndex)
{
    RoomBookmark bookmark = CreateSpecificWaveBookmark(std::move(roomName), roomIndex);
    bookmark.bookmarkType = BookmarkType::NewScene;
    bookmark.sceneName = std::move(sceneName);
    return bookmark;
}

RoomBookmark RoomBookmark::CreateAdditiveWaveBookmark(
    std::string additiveSceneName, std::string roomName, int roomIndex)
{
    RoomBookmark bookmark =
        CreateNewSceneBookmark(std::move(additiveSceneName), std::move(roomName), roomIndex);
    // Replaces the type NewScene that the factory above has set.
    bookmark.bookmarkType = BookmarkType::AdditiveRoom;
    return bookmark;
}

void RoomBookmark::Goto() const
{
    // Comes first, because leaving a room already plays the chosen effect and waits for its
    // duration.
    RoomTransitionEffect::SetEffectType(transitionEffectType);
    // Is decided before the storage is looked up, so a new scene can be loaded where there is no
    // storage.
    if (bookmarkType == BookmarkType::NewScene)
        return LoadByWayOfPreloader(sceneName);
    RoomStorage* storage = RoomStorage::Instance();
    if (!storage)
        return;
    // A name is looked up before it is used, because StartRoom turns an unknown name into index
    // -1, which is clamped to the first room. With an unknown name and roomIndex 2, room 2 is
    // entered instead.
    if (bookmarkType == BookmarkType::AdditiveRoom)
        storage->StartAdditiveRoom(sceneName);
    else if (bookmarkType == BookmarkType::RoomOffset)
        storage->StartRoomWithOffset(roomOffset, waypointName);
    else if (!roomName.empty() && storage->FindRoom(roomName))
        storage->StartRoom(roomName, waypointName);
    else
        storage->StartRoom(roomIndex, waypointName);
}

}
