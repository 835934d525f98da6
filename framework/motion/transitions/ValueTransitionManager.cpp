/*
 * Moves a progress between 0 and 1 over time and reports when it gets there. A transition either
 * starts a tween, which OnFrame carries on, or jumps to its end and completes in the same call.
 * Both ways go through ProgressValue, which stores the number before the derived kind shows it.
 */
#include "framework/motion/transitions/ValueTransitionManager.h"

namespace framework {

void ValueTransitionManager::ProgressValue(float value)
{
    progressValue = value;
    OnProgressValueUpdated(value);
}

void ValueTransitionManager::DurationIn(float value)
{
    LeaveStyle();
    durationIn = std::max(value, 0.0f);
}

void ValueTransitionManager::DurationOut(float value)
{
    LeaveStyle();
    durationOut = std::max(value, 0.0f);
}

void ValueTransitionManager::EaseIn(EaseType value)
{
    LeaveStyle();
    easeIn = value;
}

void ValueTransitionManager::EaseOut(EaseType value)
{
    LeaveStyle();
    easeOut = value;
}

void ValueTransitionManager::SetDurationIn(NumberBehaviour* number)
{
    if (number)
        DurationIn(number->ValueAsFloat());
}

void ValueTransitionManager::SetDurationOut(NumberBehaviour* number)
{
    if (number)
        DurationOut(number->ValueAsFloat());
}

// Others share the style, so it stays as it is.
void ValueTransitionManager::LeaveStyle()
{
    // All four values are copied before the style goes, so writing one of them leaves the other
    // three as they were in effect.
    if (!style)
        return;
    durationIn = style->durationIn;
    durationOut = style->durationOut;
    easeIn = style->easeIn;
    easeOut = style->easeOut;
    Log::Info(this, "Style {0} is copied to {1} and discarded, in order to set customized properties.", style,
        this);
    style = nullptr;
}

void ValueTransitionManager::DoTransitionIn(bool instant, StateTypes)
{
    if (!instant) {
        Begin(1, DurationIn(), EaseIn());
        return;
    }
    Jump(1);
    TransitionInComplete(true);
}

void ValueTransitionManager::DoTransitionOut(bool instant, StateTypes)
{
    if (!instant) {
        Begin(0, DurationOut(), EaseOut());
        return;
    }
    Jump(0);
    TransitionOutComplete(true);
}

void ValueTransitionManager::Begin(float target, float seconds, EaseType ease)
{
    // Duration and ease are fixed here; changing them later counts from the next transition.
    progressTweener = Tweener(progressValue, target, seconds, ease);
    isTweeningProgress = true;
}

void ValueTransitionManager::Jump(float target)
{
    isTweeningProgress = false;
    ProgressValue(target);
}

void ValueTransitionManager::OnFrame()
{
    if (!isTweeningProgress)
        return;
    const float seconds = ignoreTimeScale ? Time::UnscaledDelta() : Time::Delta();
    progressTweener.TimeElapsed(progressTweener.TimeElapsed() + seconds);
    const bool isOver = progressTweener.IsCompleted();
    // Begin is given only 0 or 1 as target, so the exact comparison holds. It is read before
    // ProgressValue, which may lead to a new tween.
    const bool isIn = progressTweener.to == 1;
    // Cleared before the last value is shown: if showing it starts another transition, clearing
    // afterwards would stop that one.
    if (isOver)
        isTweeningProgress = false;
    ProgressValue(progressTweener.Value());
    // Meanwhile the other direction may have been asked for, and still be waiting for its delay.
    if (isOver && isIn && State() == StateTypes::TransitionIn)
        TransitionInComplete(false);
    else if (isOver && !isIn && State() == StateTypes::TransitionOut)
        TransitionOutComplete(false);
}

}
