/*
 * Holds the comparisons behind conditions on a number or a text, and their descriptions for
 * designers. Derived classes supply the tested value and its name, and the code here compares it
 * with the configured values. Changing a configured value through the setters announces that the
 * answer may differ, while setting an equal one stays silent.
 */
#include "framework/wiring/switches/SwitchConditionBases.h"

namespace framework {

bool SwitchConditionFloatBase::CompareByMethod(float value, float targetValue, CompareMethod compareMethod)
{
    switch (compareMethod) {
    case CompareMethod::GreaterOrEqual:
        return value >= targetValue;
    case CompareMethod::Equal:
        // Exact, without tolerance: a sum such as 0.1f + 0.2f need not equal the number one
        // expects.
        return value == targetValue;
    case CompareMethod::LessOrEqual:
        return value <= targetValue;
    case CompareMethod::NotEqual:
        return value != targetValue;
    case CompareMethod::Greater:
        return value > targetValue;
    case CompareMethod::Less:
        return value < targetValue;
    case CompareMethod::IsTrue:
        // The target value plays no part here or in the next case: 0.5 is true, 0 and −1 are
        // false.
        return value > 0;
    case CompareMethod::IsFalse:
        return value <= 0;
    }
    return false;
}

void SwitchConditionFloatBase::CompareValue(float value)
{
    if (compareValue == value)
        return;
    compareValue = value;
    // A disabled condition still takes the new value, but does not announce it.
    if (Enabled())
        OnConditionChanged();
}

std::string SwitchConditionFloatBase::ConditionDescription() const
{
    // Indexed by the number of the method, so the signs must keep the order of `CompareMethod`.
    // `IsTrue` and `IsFalse` have no sign here and have to be handled before the lookup.
    static constexpr std::string_view signs[] = {"≥", "=", "≤", "≠", "＞", "＜"};
    if (compareMethod >= CompareMethod::IsTrue)
        return ValueName() + (compareMethod == CompareMethod::IsTrue ? " = true" : " = false");
    return Strings::Format("{0} {1} {2}", ValueName(), signs[static_cast<int>(compareMethod)], compareValue);
}

void SwitchConditionStringBase::SetCompareStringAt(int index, const std::string& value)
{
    if (index < 0)
        return;
    // Grows the list up to the index and fills the gap with empty texts: index 2 on a list of one
    // gives three entries.
    if (index >= static_cast<int>(compareStrings.size()))
        compareStrings.resize(index + 1);
    if (compareStrings[index] == value)
        return;
    compareStrings[index] = value;
    OnConditionChanged();
}

bool SwitchConditionStringBase::HasMetCondition() const
{
    const std::string tested = StringValue();
    const bool isMatch = compareMethod == CompareMethod::IsNullOrEmpty
        ? tested.empty()
        : std::any_of(compareStrings.begin(), compareStrings.end(), [&](const std::string& text) {
              // Every text contains the empty one, so without the test for empty a blank entry
              // would make `Contains` match anything.
              return compareMethod == CompareMethod::Equals
                  ? tested == text
                  : !text.empty() && tested.find(text) != std::string::npos;
          });
    // Unequal to `negateResult` means flipped when it is set: a match gives true != true, which is
    // false. An empty list matches nothing, so negated it is met.
    return isMatch != negateResult;
}

std::string SwitchConditionStringBase::ConditionDescription() const
{
    if (compareMethod == CompareMethod::IsNullOrEmpty)
        return ValueName() + " " + (negateResult ? "非" : "为") + "空";
    return ValueName() + " " + (negateResult ? "不" : "") +
        (compareMethod == CompareMethod::Equals ? "等于: " : "包含: ") +
        Strings::Join(compareStrings, " 或 ");
}

}
