#pragma once
#include "framework/values/ColorDisplayer.h"
#include "framework/wiring/time/Tweener.h"

namespace framework {

/// Shows how far something is, from 0 to 1.
class ProgressBar : public Component
{
public:
    float maxTweenTime = 0.5f; ///< Of the whole way; a part takes its share, but at least half of it.

    /// With the progress before and the one to come.
    Event<ProgressBar*, float, float> TweenStarted;
    Event<ProgressBar*> TweenCompleted;

    float CurrentProgress() const { return currentProgress; }
    /// At once; a running tween ends without a word.
    void CurrentProgress(float value);
    /// Bars that nobody sees show the target at once, without events.
    void TweenProgressTo(float targetProgress);
    void TweenProgressTo(float targetProgress, float time, EaseType easeType);

protected:
    virtual void UpdateProgressDisplay(float progress) = 0;

private:
    Routine TweenProgress();

    float currentProgress = 0;
    Tweener progressTweener{0, 1, 0.5f, EaseType::linear};

    DESCRIBE(
        ProgressBar, Component, (maxTweenTime), ((void(float))CurrentProgress, (void(float))TweenProgressTo))
};

/// Shows progress as a colour on the way through a gradient.
class GradientProgressBar : public ProgressBar
{
public:
    Gradient progressColor;
    float colorMultiplier = 1;
    bool inactiveOnEmptyProgress = false;
    Ref<ColorDisplayer> colorDisplayer; ///< None: the one on its object, which gets one if need be.

protected:
    void UpdateProgressDisplay(float progress) override;

    DESCRIBE(GradientProgressBar, ProgressBar,
        (progressColor, colorMultiplier, inactiveOnEmptyProgress, colorDisplayer))
};

}
