/*
 * Counts how long the player stays in the trigger while the game director is in one of the listed
 * states. At the counter's maximum it raises its event and broadcasts itself as the way to the
 * next room.
 */
#include "game/props/ChangeRoomTrigger.h"
#include "engine/physics/Collider.h"
#include "framework/values/NumberBehaviour.h"
#include "framework/wiring/Messenger.h"
#include "game/flow/GameDirector.h"
#include "game/house/rooms/RoomStorage.h"

namespace game {

bool ChangeRoomTrigger::IsWorking() const
{
    return std::ranges::count(workingDirectorStates, GameDirector::InstanceCurrentStateType()) > 0;
}

void ChangeRoomTrigger::Finish()
{
    isChangingRoom = true;
    onFinish.Raise();
    Messenger::Broadcast(MessageChangeRoom, this, MessengerMode::DONT_REQUIRE_LISTENER);
}

void ChangeRoomTrigger::OnEnable()
{
    if (Collider* volume = Get<Collider>(); volume && enableColliderOnAwake)
        volume->Enabled(true);
    if (nextRoomBookmarkWaypointNameByExit && exitWaypoint)
        nextRoomBookmark.waypointName = exitWaypoint->Name();
    NumberBehaviour::Set(completeDelayTime, 0);
    isChangingRoom = false;
}

void ChangeRoomTrigger::OnFrame()
{
    PlayerTrigger::OnFrame();
    // While the room fades his hands may leave the trigger and enter it again.
    if (const RoomStorage* house = RoomStorage::Instance(); house && house->IsChangingRoom())
        return;
    const bool isLeaving = HasPlayer() && IsWorking();
    // One stay asks only once: after Finish nothing is counted until he has left or the director's
    // state is no longer listed.
    if (isChangingRoom) {
        isChangingRoom = isLeaving;
        return;
    }
    // Leaving sets the count back to 0, so with a maximum of 2, two stays of 1.5 seconds don't add
    // up. Without a counter the first frame inside finishes.
    if (completeDelayTime)
        completeDelayTime->ValueAsFloat(isLeaving ? completeDelayTime->ValueAsFloat() + Time::Delta() : 0);
    if (isLeaving && (!completeDelayTime || completeDelayTime->ValueReachedMax()))
        Finish();
}

}
