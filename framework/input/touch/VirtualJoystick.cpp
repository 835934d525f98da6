#include "framework/input/touch/VirtualJoystick.h"
#include "engine/system/Device.h"
#include "engine/ui/Gui.h"
#include "engine/ui/canvas/Canvas.h"
#include "framework/wiring/GizmosExtended.h"
#include "framework/wiring/maths/MathAddons.h"

namespace framework {

static float AngleOf(Vec2 direction) { return std::atan2(direction.y, direction.x) * Degrees; }

/// The nearest multiple of a step.
static float Quantized(float angle, float step)
{
    return MathAddons::FormatAngleInDegree(step * Round(angle / step));
}

/// How far a length is from the noise, where it counts as 0, to its end.
static float StrengthBeyond(float noise, float length, float end)
{
    return noise < end ? Clamp01((length - noise) / (end - noise)) : 0;
}

/// Follows one finger from where it lands in the stick's area until it is gone.
template<class Stick, class Begin, class Follow>
static void FollowFinger(Stick& stick, int& finger, const Begin& begin, const Follow& follow)
{
    const bool wasPressed = stick.IsPressed();
    bool isHeld = false;
    for (const Touch& touch : Input::Touches()) {
        if (wasPressed && touch.finger == finger && !touch.IsOver()) {
            isHeld = true;
            follow(touch.position, touch.phase == TouchPhase::Stationary);
        } else if (!wasPressed && touch.phase == TouchPhase::Began &&
            IsInViewportArea(stick.InputViewportArea(), touch.position))
        {
            finger = touch.finger;
            stick.IsPressed(true);
            begin(touch.position);
        }
    }
    if (wasPressed && !isHeld)
        stick.IsPressed(false);
}

Vec2 VirtualJoystickBase::StrengthDirFixed() const
{
    const Vec2 strength = Strength();
    if (fixedDirectionsCount <= 0 || strength == Vec2())
        return strength;
    const float angle = AngleOf(strength);
    float fixed = Quantized(angle, 360 / float(fixedDirectionsCount));
    if (snapToDirStrength > 0) {
        const float snapped = Quantized(angle, snapToDirSplitAngle);
        const float reach = std::abs(DeltaAngle(fixed, snapped)) * 0.5f * (1 - snapToDirStrength);
        if (std::abs(DeltaAngle(angle, fixed)) >= reach)
            fixed = snapped;
    }
    return Vec2{std::cos(fixed * Radians), std::sin(fixed * Radians)} * strength.Length();
}

void VirtualJoystick::IsPressed(bool value)
{
    if (std::exchange(isPressed, value) == value)
        return;
    if (!value && resetStrengthOnTouch)
        strength = rawStrength = {};
    PressStateChange.Raise(value);
}

void VirtualJoystick::Strength(Vec2 value)
{
    IsPressed(value != Vec2());
    strength = rawStrength = value;
    strengthIsSetExternallyLastFrame = true;
}

void VirtualJoystick::ResetFingerPosition()
{
    fingerPosition = centerPosition;
    strength = rawStrength = {};
}

void VirtualJoystick::OnFrame()
{
    if (std::exchange(strengthIsSetExternallyLastFrame, false))
        return;
    if (Device::Kind() == DeviceKind::Handheld || !Input::Touches().empty())
        FollowTouches();
    else
        FollowMouse();
    if (logInfo)
        Log::Info(this, "DPI (safe) = {0}", ScreenNumberSync::Dpi());
}

void VirtualJoystick::FollowTouches()
{
    FollowFinger(
        *this, trackingFingerId, [this](Vec2 position) { Begin(position); },
        [this](Vec2 position, bool isResting) {
            Follow(position);
            FollowWithCenter(isResting);
        });
}

void VirtualJoystick::FollowMouse()
{
    const Vec2 position = Input::MousePosition();
    const bool isHeld = Input::MouseHeld(0);
    if (isPressed && isHeld) {
        Follow(position);
    } else if (isPressed) {
        IsPressed(false);
    } else if (isHeld && IsInViewportArea(inputViewportArea, position)) {
        IsPressed(true);
        Begin(position);
    }
}

void VirtualJoystick::Begin(Vec2 position)
{
    const Vec2 offset = resetStrengthOnTouch ? Vec2() : rawStrength * PixelsForMaxStrength();
    const Vec2 center = ScreenPixelToInches(position - offset);
    // The stick must have room to go all the way, in its half of the screen.
    const float room = borderSafeInches + inchesForMaxStrength;
    const float right = ScreenNumberSync::ScreenIncheWidth() / 2 - room;
    const float top = ScreenNumberSync::ScreenIncheHeight() - room;
    centerPosition = ScreenInchesToPixels(
        {std::max(std::min(center.x, right), room), std::max(std::min(center.y, top), room)});
    Follow(position);
}

void VirtualJoystick::Follow(Vec2 position)
{
    fingerPosition = position;
    UpdateStrength();
}

void VirtualJoystick::FollowWithCenter(bool isResting)
{
    if (rawStrength == Vec2())
        return;
    if (centerFollowMaxStrength)
        centerPosition = fingerPosition - rawStrength * PixelsForMaxStrength();
    if (fixedDirectionsCount > 0 && alignCenterToFixedDir && isResting)
        centerPosition = fingerPosition -
            StrengthDirFixed().Normalized() * (rawStrength.Length() * PixelsForMaxStrength());
}

void VirtualJoystick::UpdateStrength()
{
    const Vec2 way = ScreenPixelToInches(fingerPosition - centerPosition);
    rawStrength = way == Vec2() || inchesForMaxStrength == 0
        ? Vec2()
        : way.Normalized() * std::min(1.0f, way.Length() / inchesForMaxStrength);
    const float wanted = StrengthBeyond(
        noiseThresholdInches, rawStrength.Length() * inchesForMaxStrength, inchesForMaxStrength);
    strength = MoveToward(strength, rawStrength.Normalized() * wanted, maxStrengthSpeed * Time::Delta());
}

void VirtualJoystick::OnDrawGuides(bool isPicked)
{
    if (isPicked)
        GizmosExtended::DrawViewportArea(
            Canvas::Above(*object), inputViewportArea, Color::Green.WithAlpha(0.1f));
}

void SwipeVirtualJoystick::IsPressed(bool value)
{
    if (std::exchange(isPressed, value) != value)
        swipeHistoryInInches.Clear();
}

Vec2 SwipeVirtualJoystick::Strength() const
{
    const Vec2 way = swipeHistoryInInches.LatestPoint() - swipeHistoryInInches.OldestPoint();
    if (logInfo)
        Log::Info(this, "oldToNew = {0:0.00}, swipeLength = {1:0.00}, pointsCount = {2}", way.Length(),
            swipeHistoryInInches.Length(), swipeHistoryInInches.HistoryPoints().size());
    return way.Normalized() * StrengthBeyond(noiseInInches, way.Length(), maxStrengthSwipeLengthInInches);
}

void SwipeVirtualJoystick::Strength(Vec2)
{
    Log::Warning(this, "SwipeVirtualJoystick doesn't support setting Strength");
}

void SwipeVirtualJoystick::OnFrame()
{
    const auto add = [this](Vec2 position) { swipeHistoryInInches.AddPoint(ScreenPixelToInches(position)); };
    FollowFinger(*this, trackingFingerId, add, [&](Vec2 position, bool isResting) {
        add(position);
        if (isResting && fixedDirectionsCount > 0 && Strength() != Vec2())
            swipeHistoryInInches.AlignPointsToDir(StrengthDirFixed());
    });
}

void SwipeVirtualJoystick::OnGui()
{
    if (!logInfo)
        return;
    for (const Vec2 inches : swipeHistoryInInches.HistoryPoints()) {
        const Vec2 point = ScreenInchesToPixels(inches);
        Gui::DrawTexture({point.x - 3, float(Screen::Height()) - point.y - 3, 6, 6});
    }
}

void SwipeVirtualJoystick::SwipHistory::AddPoint(Vec2 point)
{
    if (!historyPoints.empty()) {
        const float step = Distance(LatestPoint(), point);
        if (step == 0)
            return;
        length += step;
    }
    historyPoints.push_back(point);
    KeepLengthToTargetValue();
}

void SwipeVirtualJoystick::SwipHistory::Clear()
{
    historyPoints.clear();
    length = 0;
}

void SwipeVirtualJoystick::SwipHistory::KeepLengthToTargetValue()
{
    while (historyPoints.size() > 1) {
        const float rest = length - Distance(historyPoints[0], historyPoints[1]);
        if (rest <= targetLength)
            return;
        historyPoints.erase(historyPoints.begin());
        length = rest;
    }
}

void SwipeVirtualJoystick::SwipHistory::AlignPointsToDir(Vec2 oldestToLatestDir)
{
    const Vec2 direction = oldestToLatestDir.Normalized();
    if (historyPoints.size() < 2 || direction == Vec2())
        return;
    length = Distance(OldestPoint(), LatestPoint());
    const Vec2 step = direction * (length / float(historyPoints.size() - 1));
    for (size_t i = historyPoints.size() - 1; i-- > 0;)
        historyPoints[i] = historyPoints[i + 1] - step;
}

}
