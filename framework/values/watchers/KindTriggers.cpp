// Older triggers, each for one kind of number. New scenes take those for any number.
#include "framework/values/StoredNumbers.h"
#include "framework/values/watchers/NumberTrigger.h"

namespace framework {

// Splits the changes of a number into yes and no. It reads the number as a float, so it isn't tied
// to BoolBehaviour.
class BoolBehaviourEventTrigger : public NumberTrigger
{
public:
    static constexpr FormerName formerNames[] = {
        {"boolBehaviour", "numberBehaviour"}, {"invokeEventOnAwake", "invokeOnAwake"}};

    BoolEvent onChange;
    BoundEvent<> onTrue;
    BoundEvent<> onFalse;

    void OnAuthored() override { numberBehaviour = Get<BoolBehaviour>(); }

protected:
    void HandleValueChanged(NumberBehaviour* number, float) override
    {
        // The same threshold as in BoolBehaviour: 1 and above is true. Listeners of onChange hear
        // of it before those of onTrue or onFalse.
        const bool value = number->ValueAsFloat() >= 1;
        onChange.Raise(value);
        (value ? onTrue : onFalse).Raise();
    }

private:
    DESCRIBE(BoolBehaviourEventTrigger, NumberTrigger, (onChange, onTrue, onFalse))
};

/// What the triggers for whole and for broken numbers share: also a target that the number may pass.
template<class Kind, class T>
class KindTrigger : public ProgressTrigger
{
    // Chooses between rounding and plain floats, and between the two ways of treating the start
    // and an amount of 0.
    static constexpr bool isWhole = std::is_same_v<T, int>;

public:
    BoundEvent<T> onChange;
    BoundEvent<T> onDecrease; ///< By an amount below 0.
    BoundEvent<T> onIncrease;
    BoundEvent<> onMaxReached;
    BoundEvent<> onMinReached;
    T targetValue = 0;
    BoundEvent<> onAboveOrEqualTarget;
    BoundEvent<> onBelowTarget;

    void OnAuthored() override { numberBehaviour = Get<Kind>(); }
    void OnFrame() override
    {
        if (numberBehaviour)
            ProgressTrigger::OnFrame();
    }

protected:
    void OnBegin() override
    {
        if (!numberBehaviour)
            return;
        ProgressTrigger::OnBegin();
        // Without this the first change would be compared with 0, and could seem to cross the
        // target when it didn't.
        lastValue = As(numberBehaviour->ValueAsFloat());
        smoothProgress.Value(numberBehaviour->Progress());
        // A broken number tells its side of the target at the start in any case, a whole one only
        // with invokeOnAwake. With target 5, a start at 7 raises onAboveOrEqualTarget.
        if (invokeOnAwake || !isWhole)
            (lastValue >= targetValue ? onAboveOrEqualTarget : onBelowTarget).Raise();
    }
    void HandleValueChanged(NumberBehaviour* number, float change) override
    {
        const T value = As(number->ValueAsFloat()), amount = As(change);
        onChange.Raise(value);
        // For a whole number an amount of 0 goes to onDecrease, while a broken number raises
        // neither event for it.
        if (amount > 0)
            onIncrease.Raise(amount);
        else if (amount < 0 || isWhole)
            onDecrease.Raise(amount);
        // Asked apart from the minimum below, so one change can raise both events.
        if (number->ValueReachedMax())
            onMaxReached.Raise();
        if (number->ValueReachedMin())
            onMinReached.Raise();
        // Only a crossing counts. With target 5, going from 3 to 5 raises onAboveOrEqualTarget,
        // from 5 to 8 neither event, and from 8 to 4 onBelowTarget.
        if (value >= targetValue && lastValue < targetValue)
            onAboveOrEqualTarget.Raise();
        if (value < targetValue && lastValue >= targetValue)
            onBelowTarget.Raise();
        // Must stay behind both target tests, which need the value from before this change.
        lastValue = value;
    }

private:
    // Brings readings and amounts to the type of the target, so that a whole number is compared
    // and reported as an int.
    static T As(float value)
    {
        if constexpr (isWhole)
            return RoundToInt(value);
        else
            return value;
    }

    T lastValue = 0;

    DESCRIBE(KindTrigger, ProgressTrigger,
        (onChange, onDecrease, onIncrease, onMaxReached, onMinReached, targetValue, onAboveOrEqualTarget,
            onBelowTarget))
};

class FloatBehaviourEventTrigger : public KindTrigger<FloatBehaviour, float>
{
public:
    static constexpr FormerName formerNames[] = {
        {"floatBehaviour", "numberBehaviour"}, {"invokeEventOnAwake", "invokeOnAwake"}};

private:
    using Base = KindTrigger<FloatBehaviour, float>;
    // The alias is needed because the comma between the template arguments would split the macro's
    // argument in two.
    DESCRIBE(FloatBehaviourEventTrigger, Base, ())
};

/// Toolbox.
class IntBehaviourEventTrigger : public KindTrigger<IntBehaviour, int>
{
public:
    // The old name comes first, then the field that it stands for, which may belong to a base
    // class.
    static constexpr FormerName formerNames[] = {{"intBehaviour", "numberBehaviour"},
        {"invokeEventOnAwake", "invokeOnAwake"}, {"valueChange", "onChange"}, {"valueDecrease", "onDecrease"},
        {"valueIncrease", "onIncrease"}, {"progressChange", "onProgressChange"}};

private:
    using Base = KindTrigger<IntBehaviour, int>;
    DESCRIBE(IntBehaviourEventTrigger, Base, ())
};

}
