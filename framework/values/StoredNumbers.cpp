/*
 * Wraps a whole number around within its bounds, and stores and announces flips of a yes-or-no
 * value.
 */
#include "framework/values/StoredNumbers.h"

namespace framework {

void IntBehaviour::LoopAdd(int amount)
{
    const int64_t count = int64_t(maxValue) - minValue + 1;
    int64_t place = int64_t(currentValue) - minValue + amount;
    // With bounds 1 to 3, adding -2 to 1 gives place -2, which wraps to 1 and so to value 2.
    if (count > 0)
        place = (place % count + count) % count;
    Value(static_cast<int>(minValue + place));
}

void BoolBehaviour::Value(bool value)
{
    if (value == currentValue)
        return;
    currentValue = value;
    OnValueAsFloatChanged(value ? 1 : -1);
    ValueChanged.Raise(this);
}

}
