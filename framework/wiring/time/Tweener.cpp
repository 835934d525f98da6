/*
 * Works out progress from the elapsed time and raises events when that time is set. The component
 * forwards these events to scenes and drives its tweener from a routine, one frame's delta at a
 * time.
 */
#include "framework/wiring/time/Tweener.h"

namespace framework {

float Tweener::Progress() const
{
    if (time > 0 && !HavePassed(timeElapsed, time))
        return std::max(timeElapsed / time, 0.0f);
    // Without a duration, 0 elapsed is still the start and anything above is the end.
    return timeElapsed > 0 ? 1.0f : 0.0f;
}

void Tweener::TimeElapsed(float value)
{
    // Taken before the time changes, so Completed is raised only on crossing the end; going back
    // arms it again.
    const float oldProgress = Progress();
    const float oldValue = Value();
    timeElapsed = value;
    const float progress = Progress();
    const float newValue = Value();
    if (newValue != oldValue)
        ValueChanged.Raise(*this, newValue);
    if (progress >= 1 && oldProgress < 1)
        Completed.Raise(*this);
}

void TweenerBehavior::OnCreate()
{
    tweener.ValueChanged.Add(this, &TweenerBehavior::OnValueChanged);
    tweener.Completed.Add(this, &TweenerBehavior::OnCompleted);
}

void TweenerBehavior::OnStart()
{
    if (playOnAwake)
        Play();
}

void TweenerBehavior::Play() { RestartRoutine("Tween", Tween()); }

Routine TweenerBehavior::Tween()
{
    tweener.TimeElapsed(0);
    started.Raise();
    while (tweener.Progress() < 1) {
        co_await NextFrame();
        tweener.TimeElapsed(tweener.TimeElapsed() + Time::Delta());
    }
}

}
