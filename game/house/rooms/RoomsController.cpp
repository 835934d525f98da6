/*
 * Notes which room is active when the scene is created, switches all rooms off, then starts one of
 * them, by default only once the player exists. After that it answers "ChangeRoom" messages, to
 * which it listens while enabled, by going to the bookmark of the trigger they carry. OnCreate has
 * to run before StartInitialRoom, which reads the index noted there.
 */
#include "engine/system/App.h"
#include "framework/wiring/Messenger.h"
#include "game/flow/developer/Trial.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomBookmark.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/Player.h"
#include "game/props/ChangeRoomTrigger.h"

namespace game {

/// Begins the scene in its first room, and takes him through the doors that he crawls into.
class RoomsController : public Component
{
public:
    using Requires = Classes<RoomStorage>;

    bool waitForPlayerBeforeStartInitialRoom = true;
    bool playActiveRoomInEditor = true; ///< There the room that its author sees is the first one.

    void StartInitialRoom()
    {
        RoomStorage& storage = *Get<RoomStorage>();
        // A room named by Trial goes before both the editor's choice and room 0. An unknown name
        // is warned about and falls through to them.
        if (Room* tried = storage.FindRoom(Trial::firstRoom))
            return storage.StartRoom(tried);
        if (!Trial::firstRoom.empty())
            Log::Warning(this, "There is no room {0}.", Trial::firstRoom);
        // The index is -1 when no room was active, and then room 0 starts even in the editor.
        const bool takesActive = App::IsEditor() && playActiveRoomInEditor && activeWaveIndexOnAwake >= 0;
        storage.StartRoom(takesActive ? activeWaveIndexOnAwake : 0);
    }

    void OnCreate() override
    {
        const RoomStorage::List& rooms = Get<RoomStorage>()->Rooms();
        const auto active =
            std::ranges::find_if(rooms, [](const Room* room) { return room->object->Active(); });
        if (active != rooms.end())
            activeWaveIndexOnAwake = static_cast<int>(active - rooms.begin());
        // This has to follow the search above, which would find no active room once these are off.
        for (const Room* room : rooms)
            room->object->Active(false);
    }
    void OnEnable() override { Messenger::AddListener(changeRoom, {this, &RoomsController::OnChangeRoom}); }
    void OnDisable() override
    {
        Messenger::RemoveListener(changeRoom, {this, &RoomsController::OnChangeRoom});
    }
    void OnStart() override { StartRoutine("Begin", Begin()); }

private:
    static constexpr const char* changeRoom = "ChangeRoom";

    Routine Begin()
    {
        // The flag is read again every frame, so clearing it also ends the wait.
        while (waitForPlayerBeforeStartInitialRoom && !Player::Instance())
            co_await NextFrame();
        StartInitialRoom();
    }

    void OnChangeRoom(const AnyValue& data)
    {
        if (const ChangeRoomTrigger* trigger = data.As<ChangeRoomTrigger>())
            return trigger->nextRoomBookmark.Goto();
        Log::Warning(
            object, "ChangeRoom message without ChangeRoomTrigger as data ({0}). Goto next room.", data);
        RoomBookmark::CreateWaveOffsetBookmark(1).Goto();
    }

    int activeWaveIndexOnAwake = -1;

    DESCRIBE(RoomsController, Component, (waitForPlayerBeforeStartInitialRoom, playActiveRoomInEditor),
        (StartInitialRoom))
};

}
