/*
 * Holds what gestures share: the recognised state with its cool-down, the test of whether a touch
 * may be used, and the following of one finger. A finger is taken up in OnFrame, recorded there in
 * each frame, and dropped in OnAfterFrame, so derived classes still see its last movement. Its
 * data outlive the tracking until the next finger lands or the component is disabled.
 */
#include "framework/input/touch/TouchGesture.h"
#include "engine/ui/Gui.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/events/EventSystem.h"
#include "framework/wiring/GizmosExtended.h"

namespace framework {

void TouchGesture::IsRecognized(bool value)
{
    // Setting the same value again does nothing, so a gesture may report itself each frame without
    // repeating the event or prolonging the cool-down.
    if (std::exchange(isRecognized, value) == value)
        return;
    if (!value) {
        // Otherwise the old countdown could cut short a later recognition.
        StopRoutine("CoolDown");
        return;
    }
    OnRecognized();
    Recognized.Raise(this);
    if (logInfo)
        Log::Info(this, "{0} recognized", Type().name);
    // Checked after the listeners have run, as one of them may have disabled this component.
    if (coolDownTime <= 0 || !EnabledAndActive())
        return;
    if (logInfo)
        Log::Info(this, "Start {0} with time {1}", "CoolDown", coolDownTime);
    RestartRoutine("CoolDown", CoolDown());
}

Routine TouchGesture::CoolDown()
{
    // Unscaled time lets it run out during a pause. With 0.3 seconds and frames of 0.125, it takes
    // three waits: 0.125, 0.25, 0.375.
    for (float elapsed = 0; elapsed < coolDownTime; elapsed += Time::UnscaledDelta())
        co_await NextFrame();
    // Set directly, because IsRecognized(false) would stop the very routine that is running here.
    isRecognized = false;
}

void TouchGesture::OnDrawGuides(bool isPicked)
{
    if (isPicked)
        GizmosExtended::DrawViewportArea(
            Canvas::Above(*object), inputViewportArea, Color::Green.WithAlpha(0.1f));
}

bool TouchGesture::IsTouchValid(const Touch& touch) const
{
    if (!IsInViewportArea(inputViewportArea, touch.position))
        return false;
    const EventSystem* events = ignoreTouchOverSceneObjectInEventSystem ? EventSystem::Current() : nullptr;
    return !(events && events->IsPointerOver(touch.finger)) && !IsClaimed(touch);
}

bool TouchGesture::IsClaimed(const Touch& touch) const
{
    for (const Ref<Component>& input : highPriorityViewportAreaInputs) {
        // Inputs that are missing or switched off claim nothing, which frees their area for this
        // gesture.
        if (!input || !input->EnabledAndActive())
            continue;
        const auto* area = dynamic_cast<const IViewportAreaInput*>(input.Get());
        if (!area)
            Log::Info(this, "{0} is not {1}. It cannot be used in {2}", input, "IViewportAreaInput",
                "highPriorityViewportAreaInputs");
        else if (IsInViewportArea(area->InputViewportArea(), touch.position))
            return true;
    }
    return false;
}

void SingleFingerTouchGesture::OnFrame()
{
    // Remembered before the loop, so a finger taken up in this frame is not recorded a second
    // time, and one already followed is not displaced by a newcomer.
    const bool wasTracking = IsTracking();
    for (const Touch& touch : Input::Touches()) {
        // Of several that begin together, the last one counts.
        if (!wasTracking && touch.phase == TouchPhase::Began && IsTouchValid(touch))
            StartTracking(touch);
        else if (wasTracking && touch.finger == trackingFingerId)
            Record(touch);
    }
}

void SingleFingerTouchGesture::OnAfterFrame()
{
    // Only the id is dropped; the recorded movement stays for whoever judges the finished touch.
    for (const Touch& touch : Input::Touches())
        if (touch.finger == trackingFingerId && touch.IsOver())
            trackingFingerId = -1;
}

void SingleFingerTouchGesture::OnDisable()
{
    TouchGesture::OnDisable();
    trackingFingerId = -1;
    ClearTrackingData();
}

void SingleFingerTouchGesture::StartTracking(const Touch& touch)
{
    trackingFingerBeginPos = touch.position;
    trackingFingerId = touch.finger;
    // Old data must go before the hook and the first record, and the start position must be set
    // before Record measures from it.
    ClearTrackingData();
    OnStartTrackingFinger();
    Record(touch);
}

void SingleFingerTouchGesture::Record(const Touch& touch)
{
    touchStationaryFrames += touch.phase == TouchPhase::Stationary;
    touchMovedFrames += touch.phase == TouchPhase::Moved;
    touchDeltaPosition = touch.movement;
    touchDeltaPositionToBegin = touch.position - trackingFingerBeginPos;
    // A touch without a duration keeps the previous speed instead of dividing by zero.
    if (touch.seconds > 0)
        touchMoveSpeed = touch.movement / touch.seconds;
    historyTouches.push_back({touch.movement, touch.seconds});
    // Keeps the newest entries: with a limit of 3, a fourth one makes the surplus 1 and the oldest
    // goes. A limit of 0 or less keeps none, and the history speed is then zero.
    const int surplus = static_cast<int>(historyTouches.size()) - std::max(historyMoveSpeedFrameCount, 0);
    if (surplus > 0)
        historyTouches.erase(historyTouches.begin(), historyTouches.begin() + surplus);
}

void SingleFingerTouchGesture::ClearTrackingData()
{
    touchDeltaPosition = touchDeltaPositionToBegin = touchMoveSpeed = {};
    touchStationaryFrames = touchMovedFrames = 0;
    historyTouches.clear();
}

Vec2 SingleFingerTouchGesture::HistoryMoveSpeed() const
{
    // Divides the whole way by the whole time, so long frames weigh more: 10 pixels in 0.1 seconds
    // and 2 in 0.3 make 12 / 0.4 = 30 a second, not the mean of both speeds.
    Movement all{};
    for (const Movement& movement : historyTouches) {
        all.way += movement.way;
        all.seconds += movement.seconds;
    }
    return all.seconds > 0 ? all.way / all.seconds : Vec2();
}

void SingleFingerTouchGesture::DrawDebugBox(float top, float height, const std::string& text) const
{
    constexpr float width = 300;
    if (IsRecognized())
        Gui::Color(Color{0, 1, 0});
    Gui::Box({float(Screen::Width()) - width, top, width, height}, text);
}

}
