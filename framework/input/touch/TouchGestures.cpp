// The other gestures: short and long taps, drags, and two fingers that zoom.
#include "framework/RunOrder.h"
#include "framework/input/Vinput.h"
#include "framework/input/touch/TouchGesture.h"
#include "framework/values/NumberBehaviour.h"
#include "framework/values/Ranges.h"
#include "framework/values/ScreenNumberSync.h"
#include "framework/wiring/Events.h"

namespace framework {

/// A finger that comes and goes at once.
class TapGesture : public SingleFingerTouchGesture
{
public:
    float maxTouchDuration = 0.1f;
    float maxMoveDistance = 4; ///< Pixels.
    Vector2Event onTapRecognizedAtScreenPoint;

    void OnAfterFrame() override
    {
        // The base drops a finished finger here, which is how the lines below notice that the
        // touch has just ended.
        SingleFingerTouchGesture::OnAfterFrame();
        if (!isTrackingTap)
            return;
        if (IsTracking()) {
            // The frame in which the finger lifts adds nothing. With frames of 0.04 seconds, a
            // touch that ends in its third frame has lasted 0.08 and is within 0.1.
            touchTimeElapsed += Time::UnscaledDelta();
            return;
        }
        isTrackingTap = false;
        // Judged once, at the end. Only the distance between landing and lifting counts, so a
        // finger that wandered off and came back still passes. A failed tap also ends an earlier
        // recognition that is still cooling down.
        IsRecognized(
            touchTimeElapsed <= maxTouchDuration && TouchDeltaPositionToBegin().Length() <= maxMoveDistance);
    }
    void OnDisable() override
    {
        SingleFingerTouchGesture::OnDisable();
        // Otherwise the interrupted touch would be judged as if it had ended once the component is
        // enabled again.
        isTrackingTap = false;
    }
    void OnGui() override
    {
        DrawDebugBox(100, 60, "Touch time = {0:0.00}\nmv dist = {1:0.0}", touchTimeElapsed,
            TouchDeltaPositionToBegin().Length());
    }

protected:
    void OnStartTrackingFinger() override
    {
        touchTimeElapsed = 0;
        isTrackingTap = true;
    }
    // Reports where the finger landed, not where it was lifted.
    void OnRecognized() override { onTapRecognizedAtScreenPoint.Raise(TrackingFingerBeginPos()); }

private:
    float touchTimeElapsed = 0;
    bool isTrackingTap = false;

    DESCRIBE(TapGesture, SingleFingerTouchGesture,
        (maxTouchDuration, maxMoveDistance, onTapRecognizedAtScreenPoint))
};

/// Toolbox: A finger that rests.
class StationaryTouchGesture : public SingleFingerTouchGesture
{
public:
    float stationaryTime = 0.1f;
    float stationaryMoveDistance = 4;  ///< Pixels, of which it stays below.
    bool moveDistanceToLastPos = true; ///< In a frame; else from where the finger landed.
    float stationaryMoveSpeed = 999999;
    bool useHistorySpeed = false;
    Ref<SingleFingerTouchGesture> breakerGesture; ///< Ends it when it is recognised.
    bool breakUntilNextTouch = true;

    void OnEnable() override
    {
        // Paired with the removal in OnDisable. Both use the breakerGesture of that moment, so
        // exchanging it while enabled leaves the subscription with the former one.
        if (breakerGesture)
            breakerGesture->Recognized.Add(this, &StationaryTouchGesture::OnBroken);
    }
    void OnDisable() override
    {
        SingleFingerTouchGesture::OnDisable();
        if (breakerGesture)
            breakerGesture->Recognized.Remove(this, &StationaryTouchGesture::OnBroken);
    }
    void OnFrame() override
    {
        SingleFingerTouchGesture::OnFrame();
        // With breakUntilNextTouch a broken touch stays out until another finger lands; without
        // it, a break merely makes the resting time start over.
        if (!IsTracking() || (breakUntilNextTouch && hasBeenBrokenInCurrentTouch))
            return IsRecognized(false);
        const float distance =
            (moveDistanceToLastPos ? TouchDeltaPosition() : TouchDeltaPositionToBegin()).Length();
        const float speed = (useHistorySpeed ? HistoryMoveSpeed() : TouchMoveSpeed()).Length();
        // Both limits are exclusive and both must hold: with a distance limit of 4, a move of
        // exactly 4 pixels breaks the rest.
        if (speed < stationaryMoveSpeed && distance < stationaryMoveDistance) {
            stationaryTimeElapsed += Time::UnscaledDelta();
            // Called in every resting frame. Once the cool-down has cleared the state, a finger
            // that still rests is therefore recognised anew and the event comes again.
            IsRecognized(stationaryTimeElapsed >= stationaryTime);
        } else {
            // Kept for the debug box only.
            lastBreakMoveDistance = distance;
            lastBreakMoveSpeed = speed;
            Restart();
        }
    }
    void OnGui() override
    {
        DrawDebugBox(100, 60, "Stationary: time = {0:0.00}\nmv dist = {1:0.0}, mv speed = {2:0.0}",
            stationaryTimeElapsed, lastBreakMoveDistance, lastBreakMoveSpeed);
    }

protected:
    void OnStartTrackingFinger() override
    {
        stationaryTimeElapsed = 0;
        hasBeenBrokenInCurrentTouch = false;
    }

private:
    void OnBroken(TouchGesture*)
    {
        hasBeenBrokenInCurrentTouch = true;
        Restart();
    }
    void Restart()
    {
        IsRecognized(false);
        stationaryTimeElapsed = 0;
    }

    float stationaryTimeElapsed = 0;
    float lastBreakMoveDistance = 0;
    float lastBreakMoveSpeed = 0;
    // Remembers the break for the remainder of the touch; OnStartTrackingFinger clears it for the
    // next one.
    bool hasBeenBrokenInCurrentTouch = false;

    DESCRIBE(StationaryTouchGesture, SingleFingerTouchGesture,
        (stationaryTime, stationaryMoveDistance, moveDistanceToLastPos, stationaryMoveSpeed, useHistorySpeed,
            breakerGesture, breakUntilNextTouch))
};

/// Where a gesture writes how much it moves something: an axis of the virtual input, a number, or both.
struct TouchGestureAxisOutput
{
    ClampRangeFloat valueRange{{-10, 10}};
    std::string vinputAxisName;
    int vinputPlayerId = 0;
    bool overrideValue = false;
    Ref<NumberBehaviour> numberBehaviour;

    float AxisValue() const { return axisValue; }
    void AxisValue(float value) { Write(value, overrideValue); }
    /// For good: what it wrote in this very frame must not outlast it.
    void Stop() { Write(0, overrideValue || axisValue != 0); }

    DESCRIBE(TouchGestureAxisOutput, void,
        (valueRange, vinputAxisName, vinputPlayerId, overrideValue, numberBehaviour),
        ((float() const)AxisValue))

private:
    // Clamps once and hands the same result to both targets: with the range -10 to 10, a value of
    // 15 arrives as 10. AxisValue() returns this clamped value, not the raw one.
    void Write(float value, bool isOverriding)
    {
        axisValue = valueRange.Clamp(value);
        if (numberBehaviour) {
            // The limits go first, so that the number already has the right range when the value
            // arrives.
            numberBehaviour->MaxValueAsFloat(valueRange.max);
            numberBehaviour->MinValueAsFloat(valueRange.min);
            numberBehaviour->ValueAsFloat(axisValue);
        }
        // Without a name the virtual input is left alone and only the number is written.
        if (!vinputAxisName.empty())
            Vinput::SetAxis(vinputPlayerId, vinputAxisName, axisValue, isOverriding);
    }

    float axisValue = 0;
};

/// A finger that drags something along.
class DragGesture : public SingleFingerTouchGesture
{
public:
    Vec2 velocityToAxis{3, 3}; ///< At an inch a second.
    TouchGestureAxisOutput axisOutputX;
    TouchGestureAxisOutput axisOutputY;

    float VelocityToAxisX() const { return velocityToAxis.x; }
    void VelocityToAxisX(float value) { velocityToAxis.x = value; }
    float VelocityToAxisY() const { return velocityToAxis.y; }
    void VelocityToAxisY(float value) { velocityToAxis.y = value; }
    void SetVelocityToAxisXY(float value) { velocityToAxis = {value, value}; }

    void OnFrame() override
    {
        SingleFingerTouchGesture::OnFrame();
        // Without a finger 0 is written in every frame, which brings the outputs back to rest. In
        // a frame that took no time the last values stay, since a velocity cannot be computed.
        if (!IsTracking())
            Write({});
        else if (Time::UnscaledDelta() > 0)
            Drag(TouchDeltaPosition() * ScreenNumberSync::PixelToInche());
        // The state follows the clamped outputs, so a finger that is held still ends the drag
        // while it remains tracked. If movement outlasts the cool-down, the next frame recognises
        // it again.
        IsRecognized(axisOutputX.AxisValue() != 0 || axisOutputY.AxisValue() != 0);
    }
    void OnDisable() override
    {
        SingleFingerTouchGesture::OnDisable();
        // Both axes are stopped separately, as each forces its zero only if it had written
        // something else.
        axisOutputX.Stop();
        axisOutputY.Stop();
    }

protected:
    void OnStartTrackingFinger() override {}

private:
    void Drag(Vec2 inches)
    {
        // Inches make the result independent of pixel density. Moving 0.05 inches in 0.025 seconds
        // is 2 a second, which a factor of 3 turns into 6; at 4 a second the 12 is clamped to 10
        // by the default range.
        const Vec2 velocity = inches / Time::UnscaledDelta();
        const Vec2 axis = Scale(velocity, velocityToAxis);
        Write(axis);
        if (logInfo)
            Log::Info(this,
                "Delta inches = {0:f3}, velocity = {1:f2}, axis raw = {2:f2}, axis "
                "output = ({3:f2}, {4:f2})",
                inches, velocity, axis, axisOutputX.AxisValue(), axisOutputY.AxisValue());
    }
    void Write(Vec2 axis)
    {
        axisOutputX.AxisValue(axis.x);
        axisOutputY.AxisValue(axis.y);
    }

    DESCRIBE(DragGesture, SingleFingerTouchGesture, (velocityToAxis, axisOutputX, axisOutputY),
        ((void(float))VelocityToAxisX, (void(float))VelocityToAxisY, SetVelocityToAxisXY))
};

/// Two fingers that move apart, or together.
class ZoomTouchGesture : public TouchGesture
{
public:
    float minZoomSpeed = 0.6f; ///< Inches a second.
    float zoomOutSpeedToAxis = 3;
    TouchGestureAxisOutput axisOutput;

    float ZoomOutSpeedToAxis() const { return zoomOutSpeedToAxis; }
    void ZoomOutSpeedToAxis(float value) { zoomOutSpeedToAxis = value; }

    void OnFrame() override
    {
        const Touch* first = nullptr;
        const Touch* second = nullptr;
        // Takes the first two valid touches in the order of the list and ignores further ones.
        // Validity is tested anew each frame, so a finger that leaves the area ends the zoom,
        // unlike one followed by a single-finger gesture.
        for (const Touch& touch : Input::Touches())
            if (!second && IsTouchValid(touch))
                (first ? second : first) = &touch;
        if (!second)
            axisOutput.AxisValue(0);
        else if (Time::UnscaledDelta() > 0)
            Zoom(*first, *second);
        // Zooming below minZoomSpeed writes 0 and thereby ends the recognition as well.
        IsRecognized(axisOutput.AxisValue() != 0);
    }
    void OnDisable() override
    {
        TouchGesture::OnDisable();
        axisOutput.Stop();
    }

private:
    void Zoom(const Touch& a, const Touch& b)
    {
        // The direction from b to a. Only movement along it counts: if a moves 5 pixels that way
        // and b 3 the other way, the spread is 5 + 3 = 8. Fingers that move in parallel cancel
        // out, and approaching ones give a negative value.
        const Vec2 apart = (a.position - b.position).Normalized();
        const float spread = Dot(a.movement, apart) - Dot(b.movement, apart);
        const float speed = spread * ScreenNumberSync::PixelToInche() / Time::UnscaledDelta();
        // The threshold is not subtracted, so the output jumps: with 0.6 and a factor of 3, a
        // speed of 0.5 gives 0, 0.6 gives 1.8 and -1 gives -3.
        axisOutput.AxisValue(std::abs(speed) >= minZoomSpeed ? speed * zoomOutSpeedToAxis : 0);
    }

    DESCRIBE(ZoomTouchGesture, TouchGesture, (minZoomSpeed, zoomOutSpeedToAxis, axisOutput),
        ((void(float))ZoomOutSpeedToAxis))
};

/// Toolbox: Holds a button of the virtual input while the gesture beside it is recognised.
class VinputButtonByTouchGesture : public Component
{
public:
    static constexpr int runOrder = RunOrder::inputWriters;

    std::string buttonName = "Jump";
    bool overrideValue = false;

    void OnFrame() override
    {
        const Ref<TouchGesture> gesture = Get<TouchGesture>();
        // Without a gesture beside it the button is written as released. Otherwise it is held as
        // long as the recognised state lasts, so for a tap the cool-down sets its length.
        Vinput::SetButton(buttonName, gesture && gesture->IsRecognized(), overrideValue);
    }

    DESCRIBE(VinputButtonByTouchGesture, Component, (buttonName, overrideValue))
};

}
