#pragma once
#include "engine/input/Input.h"
#include "framework/RunOrder.h"
#include "framework/input/touch/ViewportArea.h"

namespace framework {

/// Something that fingers do on the screen. Gestures run on while the game is paused.
class TouchGesture : public Component, public IViewportAreaInput
{
public:
    static constexpr int runOrder = RunOrder::touches;

    Event<TouchGesture*> Recognized;
    float coolDownTime = 0.3f; ///< Seconds until it is over by itself; 0: never.
    Rect inputViewportArea{0, 0, 0.5f, 1};
    bool ignoreTouchOverSceneObjectInEventSystem = true;
    std::vector<Ref<Component>> highPriorityViewportAreaInputs; ///< Touches in their areas are theirs.
    bool logInfo = false;

    bool IsRecognized() const { return isRecognized; }
    void IsRecognized(bool value);
    Rect InputViewportArea() const override { return inputViewportArea; }

    void OnDisable() override { IsRecognized(false); }
    void OnDrawGuides(bool isPicked) override;

protected:
    bool IsTouchValid(const Touch& touch) const;
    virtual void OnRecognized() {}

private:
    bool IsClaimed(const Touch& touch) const;
    Routine CoolDown();

    bool isRecognized = false;

    DESCRIBE(TouchGesture, Component,
        (coolDownTime, inputViewportArea, ignoreTouchOverSceneObjectInEventSystem,
            highPriorityViewportAreaInputs, logInfo),
        ((void(bool))IsRecognized))
};

/// Base of what a single finger does, wherever it goes once it has landed in the area.
class SingleFingerTouchGesture : public TouchGesture
{
public:
    int historyMoveSpeedFrameCount = 3;
    bool debugGui = false;

    int TrackingFingerId() const { return trackingFingerId; } ///< Below 0: none.

    void OnFrame() override;
    void OnAfterFrame() override;
    void OnDisable() override;

protected:
    virtual void OnStartTrackingFinger() = 0;
    bool IsTracking() const { return trackingFingerId >= 0; }

    // Of the finger, in pixels and pixels a second.
    Vec2 TrackingFingerBeginPos() const { return trackingFingerBeginPos; }
    Vec2 TouchDeltaPosition() const { return touchDeltaPosition; } ///< In this frame.
    Vec2 TouchDeltaPositionToBegin() const { return touchDeltaPositionToBegin; }
    Vec2 TouchMoveSpeed() const { return touchMoveSpeed; }
    int TouchStationaryFrames() const { return touchStationaryFrames; }
    int TouchMovedFrames() const { return touchMovedFrames; }
    Vec2 HistoryMoveSpeed() const; ///< Of the last few frames together.

    /// At the right border of the screen, if developers want it; green while the gesture is recognised.
    template<class... T>
    void DrawDebugBox(float top, float height, std::string_view pattern, const T&... values) const
    {
        if (debugGui)
            DrawDebugBox(top, height, Strings::Format(pattern, values...));
    }

private:
    struct Movement
    {
        Vec2 way;
        float seconds;
    };
    void StartTracking(const Touch& touch);
    void Record(const Touch& touch);
    void ClearTrackingData();
    void DrawDebugBox(float top, float height, const std::string& text) const;

    int trackingFingerId = -1;
    Vec2 trackingFingerBeginPos;
    Vec2 touchDeltaPosition;
    Vec2 touchDeltaPositionToBegin;
    Vec2 touchMoveSpeed;
    int touchStationaryFrames = 0, touchMovedFrames = 0;
    std::vector<Movement> historyTouches;

    DESCRIBE(
        SingleFingerTouchGesture, TouchGesture, (historyMoveSpeedFrameCount, debugGui), (TrackingFingerId))
};

}
