/*
 * Keeps a whole number within its bounds and raises events when it moves. Changes of value and of
 * range both end in the same setter, so narrowing the range can move the value and raise events
 * too.
 */
#include "framework/values/RangeInt.h"

namespace framework {

RangeInt::RangeInt(int min, int max, int value)
{
    // The later bound wins if they clash: with 5 and 5 the range is first 5 to 6, then 4 to 5.
    MinValue(min);
    MaxValue(max);
    Value(value);
}

void RangeInt::Value(int value)
{
    value = Clamp(value, minValue, maxValue);
    const int amount = value - currentValue;
    if (amount == 0)
        return;
    // Stored before the events are raised, so that listeners read the new value.
    currentValue = value;
    ValueChanged.Raise(this, amount);
    if (currentValue == maxValue && MaxValueReached)
        MaxValueReached.Raise(this);
    else if (currentValue == minValue)
        MinValueReached.Raise(this);
}

float RangeInt::Progress() const
{
    return InverseLerp(
        static_cast<float>(minValue), static_cast<float>(maxValue), static_cast<float>(currentValue));
}

void RangeInt::SetRange(int min, int max)
{
    minValue = min;
    maxValue = max;
    // Clamps the old value into the new range: 8 in a range cut to 0 to 5 becomes 5, and listeners
    // hear of -3.
    Value(currentValue);
}

}
