// Pairs of numbers that designers write where a value may vary.
#pragma once
#include "framework/wiring/maths/MathAddons.h"

namespace framework {

/// A range to keep values in, to go through from one end to the other, and to draw from.
template<class Number>
struct ClampRange
{
    Number min = 0, max = 0;

    Number Clamp(Number value) const { return engine::Clamp(value, min, max); }
    bool Contains(Number value) const { return min <= value && value <= max; }
    /// Whole numbers lose what lies behind the point.
    Number LerpUnclamped(float t) const
    {
        return static_cast<Number>(engine::LerpUnclamped(Min(), Max(), t));
    }
    Number Lerp(float t) const { return LerpUnclamped(Clamp01(t)); }
    float InverseLerp(Number value) const
    {
        return engine::InverseLerp(Min(), Max(), static_cast<float>(value));
    }
    float InverseLerpUnclamped(Number value) const
    {
        return MathAddons::InverseLerpUnclamped(Min(), Max(), static_cast<float>(value));
    }
    /// Of whole numbers never the maximum.
    Number RandomValue() const { return Random::Range(min, max); }

    DESCRIBE(ClampRange, void, (min, max))

private:
    float Min() const { return static_cast<float>(min); }
    float Max() const { return static_cast<float>(max); }
};
struct ClampRangeFloat : ClampRange<float>
{
    DESCRIBE(ClampRangeFloat, ClampRange<float>, ())
};
struct ClampRangeInt : ClampRange<int>
{
    DESCRIBE(ClampRangeInt, ClampRange<int>, ())
};

/// A range to draw from, both ends included.
template<class Number>
struct RandomRange
{
    Number min = 0, max = 0;

    DESCRIBE(RandomRange, void, (min, max))
};
struct RandomRangeFloat : RandomRange<float>
{
    float RandomValue() const { return Random::Range(min, max); }

    DESCRIBE(RandomRangeFloat, RandomRange<float>, ())
};
struct RandomRangeInt : RandomRange<int>
{
    int RandomValue() const { return Random::Range(min, max < INT_MAX ? max + 1 : max); }

    DESCRIBE(RandomRangeInt, RandomRange<int>, ())
};

}
