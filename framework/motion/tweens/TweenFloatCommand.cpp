/*
 * Runs the tween frame by frame between two optional delays, raising valueUpdate after each step,
 * the one that completes it included.
 */
#include "framework/motion/tweens/TweenFloatCommand.h"

namespace framework {

Routine TweenFloatCommand::RoutineCommand()
{
    // Equal ends skip the delays too, and valueUpdate isn't raised.
    if (tweener.from == tweener.to)
        co_return;
    if (setTimeByNumberAbsOffset)
        TweenTime(timeByNumberAbsOffset.Evaluate(std::abs(tweener.to - tweener.from)));
    tweener.TimeElapsed(0);
    if (delayStart > 0)
        co_await Delay(delayStart);
    while (!tweener.IsCompleted()) {
        co_await NextFrame();
        tweener.TimeElapsed(
            tweener.TimeElapsed() + (ignoreTimeScale ? Time::UnscaledDelta() : Time::Delta()));
        valueUpdate.Raise(tweener.Value());
    }
    if (delayEnd > 0)
        co_await Delay(delayEnd);
}

}
