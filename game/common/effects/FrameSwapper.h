#pragma once
#include "framework/values/NumberStack.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Base of what animates a thing by showing prepared variations of it in turn.
class FrameSwapper : public Component
{
public:
    int startOffset = 0;   ///< The variation at time 0.
    float interval = 0.5f; ///< Seconds for each.
    NumberScaler intervalScaler;

    int StartOffset() const { return startOffset; }
    void StartOffset(int value) { startOffset = value; }
    float StartOffsetAsFloat() const { return static_cast<float>(startOffset); }
    void StartOffsetAsFloat(float value) { startOffset = TruncateToInt(value); }
    float Interval() const { return interval; }
    void Interval(float value) { interval = value; }
    float ScaledInterval() const { return interval * intervalScaler.Value(); }

protected:
    /// Needs an interval and a variation.
    int IndexAt(float time, int count) const
    {
        const int64_t frame = int64_t(startOffset) + FloorToInt(time / ScaledInterval());
        return static_cast<int>((frame % count + count) % count);
    }

    DESCRIBE(FrameSwapper, Component, (startOffset, interval, intervalScaler),
        ((void(int))StartOffset, (void(float))StartOffsetAsFloat, (void(float))Interval))
};

}
