/*
 * Sets a bar's progress at once or by a tween, and shows each step through the subclass's
 * UpdateProgressDisplay. Both ways stop a running tween first, so two never write the progress in
 * turn.
 */
#include "framework/ui/displays/ProgressBar.h"
#include "framework/wiring/GetOrAdd.h"

namespace framework {

void ProgressBar::CurrentProgress(float value)
{
    StopRoutine("TweenProgress");
    currentProgress = value;
    UpdateProgressDisplay(value);
}

void ProgressBar::TweenProgressTo(float targetProgress)
{
    // With maxTweenTime at 0.5, a way of 0.8 takes 0.4 seconds, and one of 0.2 takes 0.25.
    const float way = std::abs(targetProgress - currentProgress);
    TweenProgressTo(targetProgress, maxTweenTime * std::max(0.5f, way), EaseType::easeInOutQuad);
}

void ProgressBar::TweenProgressTo(float targetProgress, float time, EaseType easeType)
{
    if (!object->ActiveInHierarchy()) {
        CurrentProgress(targetProgress);
        return;
    }
    StopRoutine("TweenProgress");
    TweenStarted.Raise(this, currentProgress, targetProgress);
    progressTweener = Tweener(currentProgress, targetProgress, time, easeType);
    RestartRoutine("TweenProgress", TweenProgress());
}

Routine ProgressBar::TweenProgress()
{
    while (!progressTweener.IsCompleted()) {
        co_await NextFrame();
        progressTweener.TimeElapsed(progressTweener.TimeElapsed() + Time::Delta());
        currentProgress = progressTweener.Value();
        UpdateProgressDisplay(currentProgress);
    }
    TweenCompleted.Raise(this);
}

void GradientProgressBar::UpdateProgressDisplay(float progress)
{
    const Color color = progressColor.Evaluate(progress) * colorMultiplier;
    GetOrAdd<GenericColorDisplayer>(colorDisplayer, *this).Color(color);
    // Once switched off here, the bar takes the at-once path in TweenProgressTo, and a target
    // above 0 switches it on again.
    if (inactiveOnEmptyProgress)
        object->Active(progress > 0);
}

}
