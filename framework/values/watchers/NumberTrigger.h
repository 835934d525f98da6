#pragma once
#include "framework/values/SmoothValues.h"
#include "framework/values/watchers/NumberListener.h"
#include "framework/wiring/Events.h"

namespace framework {

/// Base of those that tell of changes, and of how things stand when they are enabled.
class NumberTrigger : public NumberListener<>
{
public:
    bool invokeOnAwake = true;

protected:
    void OnBegin() override
    {
        if (invokeOnAwake)
            OnNewNumber();
    }

private:
    DESCRIBE(NumberTrigger, NumberListener<>, (invokeOnAwake))
};

/// Base of those that also follow the number's progress from frame to frame.
class ProgressTrigger : public NumberTrigger
{
public:
    SmoothFloat smoothProgress{0, 0, 0, 999, 0};
    bool ignoreTimeScale = false;
    FloatEvent onProgressChange;

    void OnFrame() override
    {
        const NumberBehaviour* number = numberBehaviour;
        const float old = smoothProgress.Value();
        smoothProgress.FollowToTargetValue(
            number ? number->Progress() : 0, ignoreTimeScale ? Time::UnscaledDelta() : Time::Delta());
        if (smoothProgress.Value() != old)
            onProgressChange.Raise(smoothProgress.Value());
    }

private:
    DESCRIBE(ProgressTrigger, NumberTrigger, (smoothProgress, ignoreTimeScale, onProgressChange))
};

}
