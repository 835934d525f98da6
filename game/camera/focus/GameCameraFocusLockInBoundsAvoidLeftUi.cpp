/*
 * Works out in each frame which part of the screen's width the panel covers and passes it to the
 * lock on the same object, or 0 while the panel doesn't count. Phase, room and screen shape are
 * read anew each time, so a change in them needs no event.
 */
#include "framework/values/ScreenNumberSync.h"
#include "game/camera/GameCameraFocus.h"
#include "game/flow/GameDirector.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"

namespace game {

/// Tells the lock beside it how much of the screen the mission's panel hides, in the phases in which it is
/// there.
class GameCameraFocusLockInBoundsAvoidLeftUi : public Component
{
public:
    float leftUiWidthInPixels = 430; ///< On a screen of 1920.
    std::vector<GameDirectorStateType> activeDirectorStates{
        GameDirectorStateType::PrepareMission, GameDirectorStateType::DoMission};
    bool activeInBossRoom = false;
    float defaultAspectRatio = 1.7777778f;

    GameCameraFocusLockInBounds* LockInBounds() const { return Get<GameCameraFocusLockInBounds>(); }
    // A share of the width, not pixels: 430 of 1920 is about 0.224.
    float ViewportBorderLeftOffsetInDefaultAspectRatio() const { return leftUiWidthInPixels / 1920; }
    bool IsActive() const
    {
        // An empty list of phases means it is never active.
        return std::ranges::count(activeDirectorStates, GameDirector::InstanceCurrentStateType()) > 0 &&
            (activeInBossRoom || !CurrentRoomIsBossRoom());
    }
    static bool CurrentRoomIsBossRoom()
    {
        const Room* room = RoomStorage::CurrentRoomInScene();
        // Having no current room counts as not being in a boss room.
        return room && room->IsAdditive();
    }

    void OnFrame() override
    {
        // On a wider screen the panel takes a smaller share: at an aspect of 2.333 the factor is
        // about 0.762, and 0.224 becomes 0.171. Narrower screens are held at 1.
        const float narrower = std::min(defaultAspectRatio / ScreenNumberSync::AspectRatio(), 1.0f);
        SetOffset(IsActive() ? narrower * ViewportBorderLeftOffsetInDefaultAspectRatio() : 0);
    }
    // The lock keeps the last value it was given, and no frame would reset it once this is off.
    void OnDisable() override { SetOffset(0); }

private:
    void SetOffset(float value) const
    {
        if (GameCameraFocusLockInBounds* lock = LockInBounds())
            lock->ViewportBorderLeftOffset(value);
    }

    DESCRIBE(GameCameraFocusLockInBoundsAvoidLeftUi, Component,
        (leftUiWidthInPixels, activeDirectorStates, activeInBossRoom, defaultAspectRatio),
        (LockInBounds, ViewportBorderLeftOffsetInDefaultAspectRatio, IsActive))
};

}
