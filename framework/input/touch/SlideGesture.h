#pragma once
#include "framework/input/touch/TouchGesture.h"

namespace framework {

/// Toolbox: A finger that moves in some direction.
class SlideGesture : public SingleFingerTouchGesture
{
public:
    float minTouchMoveSpeed = 3;  ///< Pixels a second.
    bool useHistorySpeed = false; ///< That of a few frames, which is steadier.
    float minTouchOffset = 0;     ///< Pixels in one frame.
    float dirAngle = 0;           ///< 0 is to the right, 90 up.
    float dirAngleRange = 360;    ///< Half of it to either side.

    /// Whether the finger moves that way now.
    bool IsMoveVelocityInDirAngle(float angle, float angleRange) const;

    // Of the finger that is followed, or was the last one.
    float LastTrackingMaxTouchMoveSpeed() const { return lastTrackingMaxTouchMoveSpeed; }
    float LastTrackingMaxHistoryTouchMoveSpeed() const { return lastTrackingMaxHistoryTouchMoveSpeed; }
    float LastTrackingMaxTouchOffset() const { return lastTrackingMaxTouchOffset; }
    float LastTrackingMoveDirAngle() const { return lastTrackingMoveDirAngle; }

    void OnFrame() override;
    void OnGui() override;

protected:
    void OnStartTrackingFinger() override;

private:
    Vec2 MoveVelocity() const { return useHistorySpeed ? HistoryMoveSpeed() : TouchMoveSpeed(); }

    float lastTrackingMaxTouchMoveSpeed = 0;
    float lastTrackingMaxHistoryTouchMoveSpeed = 0;
    float lastTrackingMaxTouchOffset = 0;
    float lastTrackingMoveDirAngle = 0;

    DESCRIBE(SlideGesture, SingleFingerTouchGesture,
        (minTouchMoveSpeed, useHistorySpeed, minTouchOffset, dirAngle, dirAngleRange),
        (LastTrackingMaxTouchMoveSpeed, LastTrackingMaxHistoryTouchMoveSpeed, LastTrackingMaxTouchOffset,
            LastTrackingMoveDirAngle))
};

}
