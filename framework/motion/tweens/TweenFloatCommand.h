/*
 * Holds the settings of a tween between two numbers, with setters for scenes. The setters keep the
 * tween's time and the delays from going below 0, while the fields take whatever is written to
 * them. Forms with a NumberBehaviour store its number as it is at the call, so a later change of
 * it doesn't reach the tween.
 */
#pragma once
#include "framework/values/NumberBehaviour.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "framework/wiring/time/Tweener.h"

namespace framework {

/// Leads a number from one value to another and tells scenes of it. Without a difference it is done at once.
class TweenFloatCommand : public RoutineCommandBehavior
{
public:
    Tweener tweener{0, 1, 3, EaseType::linear};
    bool setTimeByNumberAbsOffset = false;
    // Counts only with setTimeByNumberAbsOffset on. From 3 to 13, or from 13 to 3, is 10 far and
    // takes 5 seconds.
    Curve timeByNumberAbsOffset{
        {0, 0}, {10, 5}}; ///< From how far the number goes to the seconds that it takes.
    float delayStart = 0, delayEnd = 0;
    bool ignoreTimeScale = false;
    BoundEvent<float> valueUpdate;

    float TweenFrom() const { return tweener.from; }
    void TweenFrom(float value) { tweener.from = value; }
    float TweenTo() const { return tweener.to; }
    void TweenTo(float value) { tweener.to = value; }
    float TweenTime() const { return tweener.time; }
    void TweenTime(float value) { tweener.time = std::max(value, 0.0f); }
    float DelayStart() const { return delayStart; }
    void DelayStart(float value) { delayStart = std::max(value, 0.0f); }
    float DelayEnd() const { return delayEnd; }
    void DelayEnd(float value) { delayEnd = std::max(value, 0.0f); }
    // Delays of 1 and 2 around a tween of 3 seconds make 6. Equal ends make 0, as the routine then
    // leaves before the delays.
    float TotalTime() const { return tweener.from == tweener.to ? 0 : delayStart + tweener.time + delayEnd; }

    void SetTweenFrom(float value) { TweenFrom(value); }
    void SetTweenFrom(NumberBehaviour* number) { TweenFrom(NumberBehaviour::Get(number, 0)); }
    void SetTweenTo(float value) { TweenTo(value); }
    void SetTweenTo(NumberBehaviour* number) { TweenTo(NumberBehaviour::Get(number, 0)); }
    // Goes by the start as it is now: from 2, an offset of 3 sets the end to 5, and a later
    // TweenFrom leaves it there.
    void SetTweenToByOffset(float value) { TweenTo(tweener.from + value); }
    void SetTweenToByOffset(NumberBehaviour* number) { SetTweenToByOffset(NumberBehaviour::Get(number, 0)); }
    void SetTweenTime(float value) { TweenTime(value); }
    void SetTweenTime(NumberBehaviour* number) { TweenTime(NumberBehaviour::Get(number, 0)); }

protected:
    Routine RoutineCommand() override;

private:
    // Keeps the delays on the same clock as the steps of the tween.
    Wait Delay(float seconds) const { return ignoreTimeScale ? RealSeconds(seconds) : Seconds(seconds); }

    DESCRIBE(TweenFloatCommand, RoutineCommandBehavior,
        (tweener, setTimeByNumberAbsOffset, timeByNumberAbsOffset, delayStart, delayEnd, ignoreTimeScale,
            valueUpdate),
        ((void(float))TweenFrom, (void(float))TweenTo, (void(float))TweenTime, (void(float))DelayStart,
            (void(float))DelayEnd, TotalTime, (void(float))SetTweenFrom, (void(NumberBehaviour*))SetTweenFrom,
            (void(float))SetTweenTo, (void(NumberBehaviour*))SetTweenTo, (void(float))SetTweenToByOffset,
            (void(NumberBehaviour*))SetTweenToByOffset, (void(float))SetTweenTime,
            (void(NumberBehaviour*))SetTweenTime))
};

}
