// Conditions on numbers.
#include "framework/values/StoredNumbers.h"
#include "framework/values/watchers/NumberListener.h"
#include "framework/wiring/switches/SwitchConditionBases.h"

namespace framework {

/// Base of both: their answer may change with the number.
template<class Base>
class NumberCondition : public NumberListener<Base>
{
protected:
    // The start, a replaced number and a changed value all end in the same call. `this->` is
    // required, since the method comes from a base that depends on the template parameter.
    void OnBegin() override { this->OnConditionChanged(); }
    void OnNewNumber() override { this->OnConditionChanged(); }
    void HandleValueChanged(NumberBehaviour*, float) override { this->OnConditionChanged(); }

    DESCRIBE(NumberCondition, NumberListener<Base>, ())
};

/// Whether a number, or its progress, compares with a value.
class SwitchConditionNumberBehaviour : public NumberCondition<SwitchConditionFloatBase>
{
public:
    enum class ValueSource
    {
        Value,
        Progress
    };
    ValueSource valueSource = ValueSource::Value;

    void SetCompareValueAsInt(int value) { CompareValue(static_cast<float>(value)); }
    void SetCompareValue(float value) { CompareValue(value); }
    // Takes the value as it is at the time of the call. Nothing here listens to that number, so
    // its later changes don't move the compare value.
    void SetCompareValue(const Ref<NumberBehaviour>& number)
    {
        CompareValue(NumberBehaviour::Get(number, 0));
    }

    void OnAuthored() override
    {
        // A number that is already set is kept together with its compare method. Only one that is
        // found here, and is a BoolBehaviour, switches the method to IsTrue.
        if (numberBehaviour)
            return;
        numberBehaviour = GetBelow<NumberBehaviour>();
        if (numberBehaviour && numberBehaviour->As<BoolBehaviour>())
            compareMethod = CompareMethod::IsTrue;
    }

protected:
    // A missing number is read as 0, whereas the range condition below can't be met without one.
    float Value() const override
    {
        const NumberBehaviour* number = numberBehaviour;
        return !number                             ? 0
            : valueSource == ValueSource::Progress ? number->Progress()
                                                   : number->ValueAsFloat();
    }
    std::string ValueName() const override
    {
        if (!numberBehaviour)
            return "Null";
        return numberBehaviour->Name() + (valueSource == ValueSource::Progress ? ".Progress" : "");
    }

private:
    DESCRIBE(SwitchConditionNumberBehaviour, NumberCondition<SwitchConditionFloatBase>, (valueSource),
        (SetCompareValueAsInt, (void(float))SetCompareValue,
            (void(const Ref<NumberBehaviour>&))SetCompareValue))
};
DESCRIBE_ENUM(SwitchConditionNumberBehaviour::ValueSource, Value, Progress)

/// Whether a number lies in a range, whose upper end doesn't belong to it.
class SwitchConditionNumberBehaviourRange : public NumberCondition<SwitchCondition>
{
public:
    float min = 0;
    float max = 1;
    bool switchOnValueChange = true;

    bool HasMetCondition() const override
    {
        // Each comparison with NAN is false, so a missing number lies in no range, not even in one
        // that contains 0.
        const float value = NumberBehaviour::Get(numberBehaviour, NAN);
        // Adjoining ranges don't overlap: of 0 to 1 and 1 to 2, a value of 1 meets only the
        // second. With equal bounds nothing is met.
        return min <= value && value < max;
    }
    std::string ConditionDescription() const override
    {
        if (!numberBehaviour)
            return {};
        return Strings::Format("{0} 大于等于 {1}，小于 {2}", numberBehaviour->Name(), min, max);
    }

    // Replaces a number that was set before, unlike the condition above.
    void OnAuthored() override { numberBehaviour = GetBelow<NumberBehaviour>(); }

protected:
    // Without switchOnValueChange a new value is not announced, but the start and a replaced
    // number still are, through the base. HasMetCondition reads the present value whenever it is
    // asked.
    void HandleValueChanged(NumberBehaviour*, float) override
    {
        if (switchOnValueChange)
            OnConditionChanged();
    }

private:
    DESCRIBE(SwitchConditionNumberBehaviourRange, NumberCondition<SwitchCondition>,
        (min, max, switchOnValueChange))
};

}
