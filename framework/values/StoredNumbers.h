// The numbers that hold their value themselves.
#pragma once
#include "framework/values/NumberBehaviour.h"

namespace framework {

/// A number that is kept between its bounds. What a scene says is taken as it is until the next write.
template<class Number>
class BoundedNumber : public NumberBehaviour
{
public:
    Number minValue = 0;
    // A whole number starts with both bounds at 0, so each write is clamped to 0 until the range
    // is widened.
    Number maxValue = std::is_same_v<Number, float> ? 1 : 0;
    Number currentValue = 0;

    Number MaxValue() const { return maxValue; }
    void MaxValue(Number value)
    {
        // The new bound pushes the other one along when they would cross: on a range of 5 to 10, a
        // maximum of 3 gives 3 to 3.
        if (value != maxValue && Accepts(static_cast<float>(value)))
            SetRange(std::min(minValue, value), value);
    }
    Number MinValue() const { return minValue; }
    void MinValue(Number value)
    {
        // Likewise upwards: on 5 to 10, a minimum of 12 gives 12 to 12.
        if (value != minValue && Accepts(static_cast<float>(value)))
            SetRange(value, std::max(maxValue, value));
    }
    Number Value() const { return currentValue; }
    void Value(Number value)
    {
        // Clamping comes before the comparison, so that a write beyond a bound that is already
        // reached counts as no change and reports nothing.
        value = Clamp(value, minValue, maxValue);
        if (value == currentValue || !Accepts(static_cast<float>(value)))
            return;
        // Taken before the old value is overwritten. Whole numbers are subtracted in 64 bits,
        // because two ints can lie further apart than an int can hold.
        const auto amount = static_cast<Difference>(value) - currentValue;
        currentValue = value;
        // Both calls come after the value is stored, so whatever they run reads the new one.
        OnValueAsFloatChanged(static_cast<float>(amount));
        OnValueChanged(static_cast<Number>(amount));
    }

    /// Fields that were written by hand keep to the range too.
    void OnEdited() { Value(currentValue); }

    float MaxValueAsFloat() const override { return static_cast<float>(maxValue); }
    float MinValueAsFloat() const override { return static_cast<float>(minValue); }
    float ValueAsFloat() const override { return static_cast<float>(currentValue); }

    using NumberBehaviour::Get;
    static Number Get(const BoundedNumber* number, Number fallback)
    {
        return number ? number->currentValue : fallback;
    }
    using NumberBehaviour::Set;
    static void Set(BoundedNumber* number, Number value)
    {
        if (number)
            number->Value(value);
    }

protected:
    // Runs after the change was reported as a float. IntBehaviour raises its typed event from
    // here.
    virtual void OnValueChanged(Number) {}

private:
    using Difference = std::conditional_t<std::is_same_v<Number, float>, float, int64_t>;

    // Stores both bounds before the value is clamped again, so that the clamp sees the finished
    // range. A value that still fits is left alone and reports nothing.
    void SetRange(Number min, Number max)
    {
        minValue = min;
        maxValue = max;
        Value(currentValue);
    }

    // The casts pick the writing overloads, since each of these names also stands for a getter.
    DESCRIBE(BoundedNumber, NumberBehaviour, (minValue, maxValue, currentValue),
        ((void(Number))MaxValue, (void(Number))MinValue, (void(Number))Value, OnEdited))
};

/// A whole number between two bounds.
class IntBehaviour : public BoundedNumber<int>
{
public:
    // The int is the signed amount of the change, not the new value.
    Event<IntBehaviour*, int> ValueChanged;

    /// Bounds are rounded, values lose what lies behind the point.
    void MaxValueAsFloat(float value) override { MaxValue(RoundToInt(value)); }
    void MinValueAsFloat(float value) override { MinValue(RoundToInt(value)); }
    // So 2.9 is stored as 2, while a bound of 2.9 becomes 3.
    void ValueAsFloat(float value) override { Value(TruncateToInt(value)); }
    using BoundedNumber::MaxValueAsFloat, BoundedNumber::MinValueAsFloat, BoundedNumber::ValueAsFloat;

    /// Never the maximum.
    void RandomInRange() { Value(Random::Range(minValue, maxValue)); }
    /// Goes on from the other end when it leaves the range.
    void LoopAdd(int amount);
    // The amount is rounded, unlike a value that is written as a float.
    void LoopAdd(const Ref<NumberBehaviour>& other) { LoopAdd(RoundToInt(Get(other, 0.0f))); }
    // Writes 1 for a value of 0 or less and 0 for a larger one. The range still applies: between 2
    // and 5 the result is 2 either way.
    void NegateAsBool() { Value(currentValue <= 0); }

private:
    void OnValueChanged(int amount) override { ValueChanged.Raise(this, amount); }

    DESCRIBE(IntBehaviour, BoundedNumber<int>, (),
        (RandomInRange, (void(int))LoopAdd, (void(const Ref<NumberBehaviour>&))LoopAdd, NegateAsBool))
};

/// A number between two bounds, at first 0 and 1.
class FloatBehaviour : public BoundedNumber<float>
{
public:
    void MaxValueAsFloat(float value) override { MaxValue(value); }
    void MinValueAsFloat(float value) override { MinValue(value); }
    void ValueAsFloat(float value) override { Value(value); }
    using BoundedNumber::MaxValueAsFloat, BoundedNumber::MinValueAsFloat, BoundedNumber::ValueAsFloat;

    int ValueAsInt() const { return RoundToInt(currentValue); }
    void ValueAsInt(int value) { Value(static_cast<float>(value)); }
    void RandomInRange() { Value(Random::Range(minValue, maxValue)); }

private:
    DESCRIBE(FloatBehaviour, BoundedNumber<float>, (), ((void(int))ValueAsInt, RandomInRange))
};

/// Yes or no, seen by others as 1 or 0.
class BoolBehaviour : public NumberBehaviour
{
public:
    bool currentValue = false;

    Event<BoolBehaviour*> ValueChanged;

    bool Value() const { return currentValue; }
    void Value(bool value);
    void Negate() { Value(!currentValue); }

    float ValueAsFloat() const override { return currentValue; }
    // Anything from 1 up is true, so 0.5 is false.
    void ValueAsFloat(float value) override { Value(value >= 1); }

    using NumberBehaviour::Get;
    static bool Get(const BoolBehaviour* flag, bool fallback) { return flag ? flag->currentValue : fallback; }
    using NumberBehaviour::Set;
    static void Set(BoolBehaviour* flag, bool value)
    {
        if (flag)
            flag->Value(value);
    }

private:
    DESCRIBE(BoolBehaviour, NumberBehaviour, (currentValue), ((void(bool))Value, Negate))
};

}
