/*
 * Recognises a slide from the velocity, the offset and the direction of one followed finger, and
 * turns its direction into a held virtual button. The gesture lets its base update the touch data
 * first, then tests them and keeps peak values for the debug box. The component beside it polls
 * the recognised state each frame, picks one setting by direction and keeps that button down until
 * the gesture ends or the breaker is recognised.
 */
#include "framework/input/touch/SlideGesture.h"
#include "framework/RunOrder.h"
#include "framework/input/Vinput.h"

namespace framework {

static float SlideAngle(Vec2 direction) { return std::atan2(direction.y, direction.x) * Degrees; }

bool SlideGesture::IsMoveVelocityInDirAngle(float angle, float angleRange) const
{
    // The range lies half to either side: 90 around 0 accepts a direction of (1, 0.5), about 27
    // degrees, but not (0, 1), which is 90. A velocity of zero has the angle 0.
    return std::abs(DeltaAngle(SlideAngle(MoveVelocity()), angle)) <= angleRange / 2;
}

void SlideGesture::OnStartTrackingFinger()
{
    // The direction needs no reset, as OnFrame overwrites it in the same frame in which tracking
    // starts.
    lastTrackingMaxTouchMoveSpeed = lastTrackingMaxHistoryTouchMoveSpeed = lastTrackingMaxTouchOffset = 0;
}

void SlideGesture::OnFrame()
{
    // Must come first, since it starts tracking and records the movement that everything below
    // reads.
    SingleFingerTouchGesture::OnFrame();
    if (!IsTracking())
        return;
    const Vec2 velocity = MoveVelocity();
    const float offset = TouchDeltaPosition().Length();
    // There is no opposite branch: a finger that slows down does not end the slide. The cool-down,
    // disabling or a caller does.
    if (velocity.Length() >= minTouchMoveSpeed && offset >= minTouchOffset &&
        IsMoveVelocityInDirAngle(dirAngle, dirAngleRange))
        IsRecognized(true);
    lastTrackingMaxTouchMoveSpeed = std::max(lastTrackingMaxTouchMoveSpeed, TouchMoveSpeed().Length());
    lastTrackingMaxHistoryTouchMoveSpeed =
        std::max(lastTrackingMaxHistoryTouchMoveSpeed, HistoryMoveSpeed().Length());
    lastTrackingMaxTouchOffset = std::max(lastTrackingMaxTouchOffset, offset);
    lastTrackingMoveDirAngle = SlideAngle(velocity);
}

void SlideGesture::OnGui()
{
    DrawDebugBox(160, 90,
        "MaxTouchMoveSpeed: {0:0.00}\nMaxHistroyTouchSpeed: {1:0.00}\nMaxTouchOffset: {2:0.00}\nDirAngle: "
        "{3:0.0}\nDeltaDirAngle: {4:0.0}",
        lastTrackingMaxTouchMoveSpeed, lastTrackingMaxHistoryTouchMoveSpeed, lastTrackingMaxTouchOffset,
        lastTrackingMoveDirAngle, std::abs(DeltaAngle(lastTrackingMoveDirAngle, dirAngle)));
}

/// Toolbox: Presses a button of the virtual input for each direction in which the finger beside it slides.
class VinputButtonsBySlideGesture : public Component
{
public:
    static constexpr int runOrder = RunOrder::inputWriters;
    using Requires = Classes<SlideGesture>;

    struct ButtonSlideSetting
    {
        std::string buttonName = "Submit";
        float dirAngle = 0;
        float dirAngleRange = 90;

        DESCRIBE(ButtonSlideSetting, void, (buttonName, dirAngle, dirAngleRange))
    };
    // Order matters where ranges overlap: with directions 0 and 45, both 90 wide, a slide at 30
    // degrees fits both and takes the first.
    std::vector<ButtonSlideSetting> buttonSlideSettings;
    Ref<TouchGesture> breakerGesture; ///< Lets go of them.
    bool overrideValue = false;

    void OnFrame() override
    {
        const Ref<SlideGesture> slide = Get<SlideGesture>();
        if ((breakerGesture && breakerGesture->IsRecognized()) || !slide || !slide->IsRecognized())
            return Release();
        // The button stays, wherever the finger turns.
        for (int i = 0; selected < 0 && i < static_cast<int>(buttonSlideSettings.size()); ++i)
            if (slide->IsMoveVelocityInDirAngle(
                    buttonSlideSettings[i].dirAngle, buttonSlideSettings[i].dirAngleRange))
                selected = i;
        // Repeated in every frame of the slide, not just when the choice is made.
        if (selected >= 0)
            Vinput::SetButton(buttonSlideSettings[selected].buttonName, true, overrideValue);
    }
    void OnDisable() override
    {
        // What it pressed in this very frame must not outlast it.
        if (selected >= 0)
            Vinput::SetButton(buttonSlideSettings[selected].buttonName, false, true);
        // Comes after the forced release, because it forgets which button was selected.
        Release();
    }

private:
    void Release()
    {
        selected = -1;
        for (const ButtonSlideSetting& setting : buttonSlideSettings)
            Vinput::SetButton(setting.buttonName, false, overrideValue);
    }

    // Index into buttonSlideSettings; below 0, no direction has been chosen in this slide.
    int selected = -1;

    DESCRIBE(VinputButtonsBySlideGesture, Component, (buttonSlideSettings, breakerGesture, overrideValue))
};

}
