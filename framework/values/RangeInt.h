#pragma once
#include "framework/Framework.h"

namespace framework {

/// A whole number for code, between two bounds that always differ. It tells when it changes and when it
/// reaches them.
class RangeInt
{
public:
    Event<RangeInt*, int> ValueChanged;
    Event<RangeInt*> MinValueReached, MaxValueReached;

    RangeInt(int min, int max, int value);

    int MaxValue() const { return maxValue; }
    void MaxValue(int value) { SetRange(std::min(minValue, value - 1), value); }
    int MinValue() const { return minValue; }
    void MinValue(int value) { SetRange(value, std::max(maxValue, value + 1)); }
    int Value() const { return currentValue; }
    void Value(int value);
    float Progress() const;

private:
    void SetRange(int min, int max);

    int minValue = 0, maxValue = 0, currentValue = 0;
};

}
