#include "framework/Logging.h"
#include "framework/wiring/Messenger.h"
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

    void StartInitialRoom() { Get<RoomStorage>()->StartRoom(0); }

    void OnCreate() override
    {
        for (const Room* room : Get<RoomStorage>()->Rooms())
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
        while (waitForPlayerBeforeStartInitialRoom && !Player::Instance())
            co_await NextFrame();
        StartInitialRoom();
    }

    void OnChangeRoom(const AnyValue& data)
    {
        if (const ChangeRoomTrigger* trigger = data.As<ChangeRoomTrigger>())
            return trigger->nextRoomBookmark.Goto();
        LogWarning(
            object, "ChangeRoom message without ChangeRoomTrigger as data ({0}). Goto next room.", data);
        RoomBookmark::CreateWaveOffsetBookmark(1).Goto();
    }

    DESCRIBE(RoomsController, Component, (waitForPlayerBeforeStartInitialRoom), (StartInitialRoom))
};

}
