// What most conditions are made of: a number compared with a value, a text compared with texts, a value
// looked up in a list.
#pragma once
#include "framework/wiring/switches/SwitchCondition.h"

namespace framework {

// Compares a number that the derived class supplies. The number is asked for anew at each
// evaluation and not kept here.
class SwitchConditionFloatBase : public SwitchCondition
{
public:
    // The order counts: `ConditionDescription` uses the numbers up to `Less` as an index into its
    // signs, and takes those from `IsTrue` on as having none.
    enum class CompareMethod
    {
        GreaterOrEqual,
        Equal,
        LessOrEqual,
        NotEqual,
        Greater,
        Less,
        IsTrue, ///< Above 0, whatever `compareValue` is.
        IsFalse
    };

    CompareMethod compareMethod = CompareMethod::GreaterOrEqual;
    float compareValue = 1;

    static bool CompareByMethod(float value, float targetValue, CompareMethod compareMethod);
    float CompareValue() const { return compareValue; }
    // Prefer this to writing the field while the game runs, since the field alone announces
    // nothing.
    void CompareValue(float value);

    bool HasMetCondition() const override { return CompareByMethod(Value(), compareValue, compareMethod); }
    std::string ConditionDescription() const override;

protected:
    // A derived class has to call `OnConditionChanged` when this number changes; the base
    // announces changes of `compareValue` alone.
    virtual float Value() const = 0;
    virtual std::string ValueName() const = 0;

    // The cast picks the setter from the two overloads of `CompareValue`.
    DESCRIBE(
        SwitchConditionFloatBase, SwitchCondition, (compareMethod, compareValue), ((void(float))CompareValue))
};
DESCRIBE_ENUM(SwitchConditionFloatBase::CompareMethod, GreaterOrEqual, Equal, LessOrEqual, NotEqual, Greater,
    Less, IsTrue, IsFalse)

/// On a text.
class SwitchConditionStringBase : public SwitchCondition
{
public:
    enum class CompareMethod
    {
        Equals,   ///< One of the texts. An empty one stands for none.
        Contains, ///< One of the texts that are not empty.
        IsNullOrEmpty = 10
    };

    CompareMethod compareMethod = CompareMethod::Equals;
    // Applies to each of the methods, `IsNullOrEmpty` included.
    bool negateResult = false;
    // One match is enough. `IsNullOrEmpty` does not look at these.
    std::vector<std::string> compareStrings{"some text"};

    void SetCompareStringAt(int index, const std::string& value);
    // Fixes the index, so that a caller with a single text to pass can set an entry.
    void SetCompareString0(const std::string& value) { SetCompareStringAt(0, value); }
    void SetCompareString1(const std::string& value) { SetCompareStringAt(1, value); }

    bool HasMetCondition() const override;
    std::string ConditionDescription() const override;

protected:
    virtual std::string StringValue() const = 0;
    virtual std::string ValueName() const = 0;

    DESCRIBE(SwitchConditionStringBase, SwitchCondition, (compareMethod, negateResult, compareStrings),
        (SetCompareString0, SetCompareString1))
};
DESCRIBE_ENUM(SwitchConditionStringBase::CompareMethod, Equals, Contains, IsNullOrEmpty)

template<class T>
class SwitchConditionByValueList : public SwitchCondition
{
public:
    bool negateResult = false;
    std::vector<T> activeValues;

    // Final, so that negation happens in this one place. Derived classes answer in
    // `HasMetConditionForValueList` as if nothing were negated; if they negated as well, the two
    // would cancel out.
    bool HasMetCondition() const final { return HasMetConditionForValueList(activeValues) != negateResult; }
    std::string ConditionDescription() const final
    {
        // The promise in this text rests on `HasMetConditionForValueList` being false for an empty
        // list: false != true makes the negated condition met for good, and false != false never
        // met.
        if (activeValues.empty())
            return "未指定任何" + ValueTypeName() + "，永远为" + (negateResult ? "true" : "false") + "！";
        std::string names;
        for (const T& value : activeValues)
            names += (names.empty() ? "" : ", ") + NameOf(value);
        return ValueTypeName() + GetValueListOperationName(negateResult) + names;
    }

protected:
    virtual bool HasMetConditionForValueList(const std::vector<T>& valueList) const = 0;
    // Receives the negation for the wording alone, and the result stands between the type name and
    // the listed values.
    virtual std::string GetValueListOperationName(bool negateResult) const = 0;
    virtual std::string ValueTypeName() const = 0;

private:
    // For references this overload is the more specialised and is chosen over the general one
    // below, so a list of objects shows their names and an empty entry shows "null".
    template<class Thing>
    static std::string NameOf(const Ref<Thing>& thing)
    {
        return thing ? thing->Name() : "null";
    }
    template<class Value>
    static std::string NameOf(const Value& value)
    {
        return ToText(value);
    }

    DESCRIBE(SwitchConditionByValueList, SwitchCondition, (negateResult, activeValues))
};

// Met when the current value equals one of those listed. A derived class supplies `CurrentValue`
// and announces its changes; `T` needs `==` for the search and, unless it is a reference, a
// `ToText` for the description.
template<class T>
class SwitchConditionValueInList : public SwitchConditionByValueList<T>
{
protected:
    virtual T CurrentValue() const = 0;

    bool HasMetConditionForValueList(const std::vector<T>& valueList) const override
    {
        // The current value is fetched once per evaluation, before the search. Without entries the
        // search ends at once and gives false, as the base's description of an empty list expects.
        return std::find(valueList.begin(), valueList.end(), CurrentValue()) != valueList.end();
    }
    std::string GetValueListOperationName(bool negateResult) const override
    {
        return negateResult ? "不为：" : "为: ";
    }

    DESCRIBE(SwitchConditionValueInList, SwitchConditionByValueList<T>, ())
};

}
