// Conditions on what others put into them.
#include "engine/input/Input.h"
#include "framework/input/Vinput.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/wiring/switches/SwitchConditionBases.h"

namespace framework {

// Holds a number pushed in from outside through `CurrentValue` or `CurrentIntValue`. Both setters
// end in the same place, so the notice to listeners has a single source; writing the field
// directly sends none.
class SwitchConditionFloat : public SwitchConditionFloatBase
{
public:
    float currentValue = 0;

    float CurrentValue() const { return currentValue; }
    void CurrentValue(float value)
    {
        // The new number is stored before the comparison, so listeners called from here already
        // read it. Setting the same number again tells nobody.
        if (std::exchange(currentValue, value) != value)
            OnConditionChanged();
    }
    // Only this reading is rounded: 2.6 is returned as 3, while `Value` still hands 2.6 to the
    // base.
    int CurrentIntValue() const { return RoundToInt(currentValue); }
    void CurrentIntValue(int value) { CurrentValue(static_cast<float>(value)); }

private:
    float Value() const override { return currentValue; }
    std::string ValueName() const override { return "当前数值"; }

    DESCRIBE(SwitchConditionFloat, SwitchConditionFloatBase, (currentValue),
        ((void(float))CurrentValue, (void(int))CurrentIntValue))
};

/// On what a text displayer shows.
class SwitchConditionText : public SwitchConditionStringBase
{
public:
    Ref<TextDisplayer> textDisplayer;

    void OnAuthored() override { textDisplayer = Get<TextDisplayer>(); }
    // Adding and removing are a pair on the same displayer, so `textDisplayer` should be swapped
    // only while this is disabled. Changes made in the meantime are not announced, but
    // `StringValue` reads the live text.
    void OnEnable() override
    {
        if (textDisplayer)
            textDisplayer->TextChanged.Add(this, &SwitchConditionText::OnTextChanged);
    }
    void OnDisable() override
    {
        if (textDisplayer)
            textDisplayer->TextChanged.Remove(this, &SwitchConditionText::OnTextChanged);
    }

private:
    std::string StringValue() const override { return textDisplayer ? textDisplayer->Text() : std::string(); }
    std::string ValueName() const override { return textDisplayer ? textDisplayer->Name() : "None"; }
    void OnTextChanged(TextDisplayer*) { OnConditionChanged(); }

    DESCRIBE(SwitchConditionText, SwitchConditionStringBase, (textDisplayer))
};

/// A condition on the thing that scenes gave it last.
template<class Base>
class ObjectCondition : public Base
{
public:
    EngineObject* CurrentObject() const { return currentObject; }
    void CurrentObject(EngineObject* value)
    {
        // Giving the same object again is no change and sends no notice.
        if (CurrentObject() == value)
            return;
        currentObject = value;
        // `this->` is needed because `Base` is a template parameter, and its members are not found
        // by plain name.
        this->OnConditionChanged();
    }

private:
    Ref<EngineObject> currentObject;

    DESCRIBE(ObjectCondition, Base, (), ((void(EngineObject*))CurrentObject))
};

/// Whether nothing is set, or something when negated.
class SwitchConditionIsNull : public ObjectCondition<SwitchCondition>
{
public:
    std::string targetName;
    bool negateResult = false;

    // The comparison acts as an exclusive or. With nothing set, `!CurrentObject()` is true, so the
    // result is true, or false when negated; with an object set, both turn round.
    bool HasMetCondition() const override { return !CurrentObject() != negateResult; }
    std::string ConditionDescription() const override
    {
        return (targetName.empty() ? "CurrentObject" : targetName) + (negateResult ? "非空" : "为空");
    }

    DESCRIBE(SwitchConditionIsNull, ObjectCondition, (targetName, negateResult))
};

/// Toolbox.
class SwitchConditionObjects : public ObjectCondition<SwitchConditionValueInList<Ref<EngineObject>>>
{
    Ref<EngineObject> CurrentValue() const override { return CurrentObject(); }
    std::string ValueTypeName() const override
    {
        // The first value that is set names the type for the whole list. Empty places are skipped,
        // and a list without any set value falls through to the general word.
        for (const Ref<EngineObject>& value : activeValues)
            if (value)
                return value->Type().name;
        return "Objects";
    }

    DESCRIBE(SwitchConditionObjects, ObjectCondition, ())
};

/// Toolbox: Whether a button is held, or released with `buttonPressed` off.
class SwitchConditionInputButton : public SwitchCondition
{
public:
    std::string buttonName = "Submit";
    bool buttonPressed = true;
    bool useVinput = true; ///< Else the button of the input map.

    // Compares the button's state with that of the last frame, so that listeners are called on a
    // change and not in every frame.
    void OnFrame() override
    {
        const bool isMet = HasMetCondition();
        if (std::exchange(lastHasMetCondition, isMet) != isMet)
            OnConditionChanged();
    }
    bool HasMetCondition() const override
    {
        // Comparing with `buttonPressed` covers both wishes: a button that is up gives false,
        // which equals `buttonPressed` when that is off, and so the condition is met.
        return (useVinput ? Vinput::GetButton(buttonName) : Input::Button(buttonName)) == buttonPressed;
    }
    std::string ConditionDescription() const override
    {
        return Strings::Format("{0}输入按键[{1}]处于{2}状态", useVinput ? "Vinput" : "Input", buttonName,
            buttonPressed ? "按下" : "抬起");
    }

private:
    // Starts as unmet, so a condition already met in the first frame is announced, and an unmet
    // one is not.
    bool lastHasMetCondition = false;

    DESCRIBE(SwitchConditionInputButton, SwitchCondition, (buttonName, buttonPressed, useVinput))
};

}
