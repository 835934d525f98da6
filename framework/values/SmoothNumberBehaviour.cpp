/*
 * Separates the value shown from the target: writing the number only moves the target, and each
 * frame takes the shown value a damped step closer. Listeners hear of the steps, not of the new
 * target.
 */
#include "framework/values/SmoothNumberBehaviour.h"

namespace framework {

void SmoothNumberBehaviour::TargetValue(float value)
{
    if (!Accepts(value))
        return;
    // Clamped when written only; bounds that change later don't move a target already set.
    targetValue = Clamp(value, minValue, maxValue);
    // Until this is set the target reads as the current value, so a fresh number stays where it
    // was authored.
    targetValueSetBefore = true;
}

void SmoothNumberBehaviour::FollowInstantly()
{
    SetCurrentValue(TargetValue());
    // Leftover speed would otherwise carry the number past the target in the next frame.
    currentVelocity = 0;
}

void SmoothNumberBehaviour::SetCurrentValue(float value)
{
    if (value == currentValue || !Accepts(value))
        return;
    const float amount = value - currentValue;
    currentValue = value;
    OnValueAsFloatChanged(amount);
}

void SmoothNumberBehaviour::SetValueInstantly(float value)
{
    TargetValue(value);
    FollowInstantly();
}

void SmoothNumberBehaviour::OnFrame()
{
    const float target = TargetValue();
    // Damping also updates the velocity, which has to last from frame to frame.
    const float next = SmoothDamp(currentValue, target, currentVelocity, smoothTime, Time::Delta(), maxSpeed);
    // With 0.01 and a target of 1, a step to 0.995 lands on 1. A threshold of 0 never snaps, as
    // the comparison is strict.
    if (std::abs(next - target) < std::abs(snapThreshold))
        FollowInstantly();
    else
        SetCurrentValue(next);
}

}
