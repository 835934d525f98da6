// What scenes bind to the changes of any number.
#include "framework/values/watchers/NumberTrigger.h"

namespace framework {

/// Hands on each new value.
class NumberBehaviourChangeEventTrigger : public NumberTrigger
{
public:
    // Carries the current value, not the amount of the change.
    FloatEvent onChange;

    // Raises onChange even when nothing has changed, since scenes can also bind this as an action;
    // without a number it does nothing.
    void InvokeEvent()
    {
        if (numberBehaviour)
            onChange.Raise(numberBehaviour->ValueAsFloat());
    }
    // Replaces the base's search, which looks only upwards.
    void OnAuthored() override { FindNumber(); }

protected:
    void HandleValueChanged(NumberBehaviour*, float) override { InvokeEvent(); }

private:
    DESCRIBE(NumberBehaviourChangeEventTrigger, NumberTrigger, (onChange), (InvokeEvent))
};

/// Also tells when a change ends at a bound.
class NumberBehaviourEventTrigger : public NumberBehaviourChangeEventTrigger
{
public:
    BoundEvent<> onMax;
    BoundEvent<> onMin;

protected:
    // Does not call the base's version. It also runs from OnNewNumber with an amount of 0, so with
    // invokeOnAwake a number that is already at its maximum raises onMax on enabling.
    void HandleValueChanged(NumberBehaviour* number, float) override
    {
        onChange.Raise(number->ValueAsFloat());
        if (number->ValueReachedMax())
            onMax.Raise();
        // No else: where both bounds are reached at once, both events are raised.
        if (number->ValueReachedMin())
            onMin.Raise();
    }

private:
    DESCRIBE(NumberBehaviourEventTrigger, NumberBehaviourChangeEventTrigger, (onMax, onMin))
};

/// By how much a number rose or fell, in both cases above 0.
class NumberBehaviourAdvanceEventTrigger : public NumberListener<>
{
public:
    FloatEvent onIncrease;
    FloatEvent onDecrease;

protected:
    // A newly given number arrives with an amount of 0 and raises neither event. An amount of -2.5
    // raises onDecrease with 2.5.
    void HandleValueChanged(NumberBehaviour*, float amount) override
    {
        if (amount > 0)
            onIncrease.Raise(amount);
        else if (amount < 0)
            onDecrease.Raise(-amount);
    }

private:
    DESCRIBE(NumberBehaviourAdvanceEventTrigger, NumberListener<>, (onIncrease, onDecrease))
};

/// The changes of a number in whole numbers.
class NumberBehaviourIntEventTrigger : public NumberTrigger
{
public:
    IntEvent onChange;
    IntEvent onChangeBy;
    IntEvent onIncrease; ///< Above 0, as in `onDecrease`.
    IntEvent onDecrease;

protected:
    void HandleValueChanged(NumberBehaviour* number, float amount) override
    {
        // Rounds the amount by itself: from 1.4 to 1.6 it is 0.2, which counts as 0, so just
        // onChange is raised, with 2. An amount of -3 raises onDecrease with 3, then onChangeBy
        // with -3, then onChange.
        if (const int change = RoundToInt(amount); change != 0) {
            (change > 0 ? onIncrease : onDecrease).Raise(std::abs(change));
            onChangeBy.Raise(change);
        }
        onChange.Raise(RoundToInt(number->ValueAsFloat()));
    }

private:
    DESCRIBE(NumberBehaviourIntEventTrigger, NumberTrigger, (onChange, onChangeBy, onIncrease, onDecrease))
};

/// Tells when a number passes or meets another one.
class NumberBehaviourRefValueEventTrigger : public NumberTrigger
{
public:
    float reference = 0;
    BoundEvent<> onAboveOrEqual;
    BoundEvent<> onBelow;
    BoundEvent<> onAbove;
    BoundEvent<> onEqual;

    float Reference() const { return reference; }
    // Raises nothing by itself; the new reference counts from the next change on.
    void Reference(float value) { reference = value; }

protected:
    // Gives no earlier value, so whatever holds now is told. The base would pass an amount of 0,
    // which makes the earlier value equal to the present one, and then only onEqual could be
    // raised.
    void OnNewNumber() override
    {
        if (numberBehaviour)
            Tell(numberBehaviour->ValueAsFloat(), {});
    }
    void HandleValueChanged(NumberBehaviour* number, float amount) override
    {
        const float value = number->ValueAsFloat();
        // The number has already changed, so its earlier value is worked out from the amount.
        Tell(value, value - amount);
    }

private:
    void Tell(float value, std::optional<float> before)
    {
        // With a reference of 5, going from 4 to 7 raises onAboveOrEqual and onAbove, but going
        // from 5 to 7 raises onAbove alone.
        if (value >= reference && (!before || *before < reference))
            onAboveOrEqual.Raise();
        if (value < reference && (!before || *before >= reference))
            onBelow.Raise();
        if (value > reference && (!before || *before <= reference))
            onAbove.Raise();
        // Compares exactly and ignores the earlier value.
        if (value == reference)
            onEqual.Raise();
    }

    DESCRIBE(NumberBehaviourRefValueEventTrigger, NumberTrigger,
        (reference, onAboveOrEqual, onBelow, onAbove, onEqual), ((void(float))Reference))
};

/// Hands on how far a number is between its bounds, as smoothly as one likes.
class NumberBehaviourProgressEventTrigger : public ProgressTrigger
{
public:
    void UpdateInstantly()
    {
        if (!numberBehaviour)
            return;
        // Moves the smoothed value as well, or OnFrame would go on gliding from the old progress.
        smoothProgress.Value(numberBehaviour->Progress());
        onProgressChange.Raise(numberBehaviour->Progress());
    }
    void OnAuthored() override { FindNumber(); }

protected:
    void OnNewNumber() override { UpdateInstantly(); }
    // Empty because OnFrame reads the progress anew in each frame.
    void HandleValueChanged(NumberBehaviour*, float) override {}

private:
    DESCRIBE(NumberBehaviourProgressEventTrigger, ProgressTrigger, (), (UpdateInstantly))
};

}
