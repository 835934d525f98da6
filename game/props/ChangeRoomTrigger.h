#pragma once
#include "game/flow/GameDirectorStateType.h"
#include "game/house/rooms/RoomBookmark.h"
#include "game/player/PlayerTrigger.h"

namespace framework {
class NumberBehaviour;
}

namespace game {

/// The way out of a room: asks the house for another one when the player has stayed in it long enough.
class ChangeRoomTrigger : public PlayerTrigger
{
public:
    static constexpr const char* MessageChangeRoom = "ChangeRoom"; ///< Carries the trigger.
    static constexpr FormerName formerNames[] = {{"nextWaveBookmark", "nextRoomBookmark"},
        {"nextWaveBookmarkWaypointNameByExit", "nextRoomBookmarkWaypointNameByExit"}};

    bool enableColliderOnAwake = true;
    std::vector<GameDirectorStateType> workingDirectorStates{GameDirectorStateType::DoMission};
    RoomBookmark nextRoomBookmark;
    /// He arrives at the waypoint that is named like the exit.
    bool nextRoomBookmarkWaypointNameByExit = true;
    Ref<Transform> exitWaypoint;
    Ref<NumberBehaviour> completeDelayTime; ///< Counts the seconds that he stays, up to its maximum.
    BoundEvent<> onFinish;

    bool IsWorking() const;
    int NextRoomBookmarkRoomIndex() const { return nextRoomBookmark.roomIndex; }
    void NextRoomBookmarkRoomIndex(int value) { nextRoomBookmark.roomIndex = value; }
    int NextWaveBookmarkWaveIndex() const { return NextRoomBookmarkRoomIndex(); }
    void NextWaveBookmarkWaveIndex(int value) { NextRoomBookmarkRoomIndex(value); }
    void Finish();

    void OnEnable() override;
    void OnFrame() override;

private:
    bool isChangingRoom = false;

    DESCRIBE(ChangeRoomTrigger, PlayerTrigger,
        (enableColliderOnAwake, workingDirectorStates, nextRoomBookmark, nextRoomBookmarkWaypointNameByExit,
            exitWaypoint, completeDelayTime, onFinish),
        (IsWorking, (void(int))NextRoomBookmarkRoomIndex, (void(int))NextWaveBookmarkWaveIndex, Finish))
};

}
