/*
 * Turns a text into a condition that is checked against a list. The setters all end in Change,
 * which stores the text and reports only a real difference. No text at all is kept apart from an
 * empty one.
 */
#include "framework/wiring/switches/SwitchConditionBases.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Met while the text that scenes gave it is one of its list.
class SwitchConditionString : public SwitchConditionValueInList<std::string>
{
public:
    bool convertNullToEmptyString = false; ///< Else the name of nothing is in no list.
    std::string targetName;                ///< For its description.
    std::optional<std::string> currentString = "";

    std::string CurrentString() const { return currentString.value_or(""); }
    void CurrentString(const std::string& value) { Change(value); }
    void SetCurrentStringByObjectName(EngineObject* thing)
    {
        Change(thing ? std::optional(thing->Name()) : std::nullopt);
    }
    void SetCurrentStringByToString(EngineObject* thing)
    {
        Change(thing ? std::optional(thing->ToString()) : std::nullopt);
    }

protected:
    std::string CurrentValue() const override { return CurrentString(); }
    std::string ValueTypeName() const override { return targetName.empty() ? "String" : targetName; }
    bool HasMetConditionForValueList(const std::vector<std::string>& valueList) const override
    {
        // CurrentString gives "" for no text, so without the first test a list that holds "" could
        // be met by nothing.
        return currentString && SwitchConditionValueInList::HasMetConditionForValueList(valueList);
    }

private:
    void Change(std::optional<std::string> value)
    {
        // Has to come before the comparison: going from "" to null is then no change.
        if (!value && convertNullToEmptyString)
            value = "";
        // Stored before the report, so that whoever asks in reply gets the new text.
        if (std::exchange(currentString, value) != value)
            OnConditionChanged();
    }

    DESCRIBE(SwitchConditionString, SwitchConditionValueInList<std::string>,
        (convertNullToEmptyString, targetName, currentString),
        ((void(const std::string&))CurrentString, SetCurrentStringByObjectName, SetCurrentStringByToString))
};

}
