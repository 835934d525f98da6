#pragma once
#include "framework/values/NumberBehaviour.h"
#include "framework/wiring/TransitionManager.h"
#include "framework/wiring/time/Tweener.h"

namespace framework {

/// How long and in what way things come and go, for many managers at once.
class ValueTransitionStyle : public DataAsset
{
public:
    float durationIn = 0.8f;
    float durationOut = 0.5f;
    EaseType easeIn = EaseType::easeOutCubic;
    EaseType easeOut = EaseType::easeOutCubic;

    DESCRIBE(ValueTransitionStyle, DataAsset, (durationIn, durationOut, easeIn, easeOut))
};

/// Comes and goes by a progress from 0 (out) to 1 (in). What shows it is up to the kinds. A transition that
/// is turned round goes back from where it was, and takes its full time.
class ValueTransitionManager : public TransitionManager
{
public:
    Ref<ValueTransitionStyle> style; ///< Wins over the four below, until one of them is written.
    float durationIn = 0.8f;
    float durationOut = 0.5f;
    EaseType easeIn = EaseType::easeOutCubic;
    EaseType easeOut = EaseType::easeOutCubic;

    float ProgressValue() const { return progressValue; }
    /// Shows it at once, whatever goes on.
    void ProgressValue(float value);
    void UpdateByCurrentProgress() { OnProgressValueUpdated(progressValue); }

    float DurationIn() const { return style ? style->durationIn : durationIn; }
    void DurationIn(float value);
    float DurationOut() const { return style ? style->durationOut : durationOut; }
    void DurationOut(float value);
    EaseType EaseIn() const { return style ? style->easeIn : easeIn; }
    void EaseIn(EaseType value);
    EaseType EaseOut() const { return style ? style->easeOut : easeOut; }
    void EaseOut(EaseType value);
    void SetDurationIn(NumberBehaviour* number);
    void SetDurationOut(NumberBehaviour* number);

    /// Take over how the object looks now.
    virtual void SetAsInState() {}
    virtual void SetAsOutState() {}

    void OnFrame() override;

protected:
    virtual void OnProgressValueUpdated(float progress) = 0;
    void DoTransitionIn(bool instant, StateTypes previous) override;
    void DoTransitionOut(bool instant, StateTypes previous) override;

private:
    void Begin(float target, float seconds, EaseType ease);
    void Jump(float target);
    void LeaveStyle();

    float progressValue = 0;
    Tweener progressTweener;
    bool isTweeningProgress = false;

    DESCRIBE(ValueTransitionManager, TransitionManager, (style, durationIn, durationOut, easeIn, easeOut),
        ((void(float))ProgressValue, UpdateByCurrentProgress, (void(float))DurationIn,
            (void(float))DurationOut, (void(EaseType))EaseIn, (void(EaseType))EaseOut, SetDurationIn,
            SetDurationOut, SetAsInState, SetAsOutState))
};

}
