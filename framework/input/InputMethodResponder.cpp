/*
 * Adapts the cursor, pictures, texts and switch conditions to the input method that the player
 * uses. The responders get HandleInputMethodChanged from their base: once in OnEnable if there is
 * a detector, then at each InputMethodChanged. The two switch conditions subscribe by themselves
 * and pass a change on as OnConditionChanged. The picture and text assets are tables from method
 * to entry, which the display components ask with the current input. A responder that overrides
 * OnEnable or OnDisable has to call the base as well, or its subscription is missing or left
 * behind.
 */
#include "framework/input/InputMethodResponder.h"
#include "engine/input/Input.h"
#include "framework/languages/LocalizedText.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/values/SpriteDisplayer.h"
#include "framework/wiring/GetOrAdd.h"
#include "framework/wiring/SerializableDictionary.h"
#include "framework/wiring/switches/SwitchConditionBases.h"

namespace framework {

// Also runs when the component is enabled, so the cursor is right before the first change. A
// method without the UsePointer feature hides it.
void HideCursorByInputMethod::HandleInputMethodChanged(InputMethod newInputMethod, InputMethod)
{
    Input::CursorVisible(HasFeature(newInputMethod, InputMethodFeature::UsePointer));
}

void HideCursorByInputMethod::OnDisable()
{
    InputMethodResponder::OnDisable();
    // The visibility belongs to the whole program, so it is given back here. The base has
    // unsubscribed by now, so no later change of method can hide the cursor again while this is
    // disabled.
    Input::CursorVisible(true);
}

/// Toolbox: A picture for each input method.
class SpriteByInputMethods : public DataAsset
{
public:
    struct SpriteDictionary : SerializableEnumKeyDictionary<InputMethod, Ref<Sprite>>
    {
        DESCRIBE(SpriteDictionary, SerializableDictionary, ())
    };
    SpriteDictionary sprites;

    // No other method's picture is tried here, so a pad of one make needs its own entry. Callers
    // have to be ready for null, as DisplaySpriteByInputMethod is.
    Sprite* GetSpriteForInputMethod(InputMethod inputMethod) const { return sprites.Get(inputMethod); }
    Sprite* Current() const { return GetSpriteForInputMethod(InputMethodDetector::CurrentInput()); }

    DESCRIBE(SpriteByInputMethods, DataAsset, (sprites), (Current))
};

/// Toolbox: A text for each input method.
class TextByInputMethods : public DataAsset
{
public:
    struct TextDictionary : SerializableEnumKeyDictionary<InputMethod, Ref<LocalizationTextAsset>>
    {
        DESCRIBE(TextDictionary, SerializableDictionary, ())
    };
    TextDictionary texts;

    std::string GetTextForInputMethod(InputMethod inputMethod) const
    {
        const Ref<LocalizationTextAsset> text = texts.Get(inputMethod);
        // A missing text becomes an empty string, so showing it replaces the text of the method
        // before, unlike a missing sprite, which isn't shown at all.
        return text ? text->ToString() : std::string();
    }
    std::string Current() const { return GetTextForInputMethod(InputMethodDetector::CurrentInput()); }
    // Worked out at the moment of the call: a string taken from here doesn't follow a later change
    // of method.
    std::string ToString() const override { return Current(); }

    DESCRIBE(TextByInputMethods, DataAsset, (texts), (Current))
};

/// Toolbox: Shows the picture that goes with what the player uses; the last one stays where there is none.
class DisplaySpriteByInputMethod : public InputMethodResponder
{
public:
    Ref<SpriteByInputMethods> spriteByInputMethod;

    void HandleInputMethodChanged(InputMethod, InputMethod) override
    {
        // Made at the first call, which can come from the base's OnEnable, and kept for the later
        // ones. The false means that the image's own sprite is replaced instead of overridden.
        if (!spriteDisplayer)
            spriteDisplayer.emplace(object, false);
        if (Sprite* sprite = spriteByInputMethod->Current())
            spriteDisplayer->Sprite(sprite);
    }

private:
    std::optional<SpriteDisplayer> spriteDisplayer;

    DESCRIBE(DisplaySpriteByInputMethod, InputMethodResponder, (spriteByInputMethod))
};

/// Toolbox: Shows the text that goes with what the player uses.
class DisplayTextByInputMethod : public InputMethodResponder
{
public:
    Ref<TextByInputMethods> textByInputMethods;
    Ref<TextDisplayer> displayer; ///< None: the one on its object, which gets one if need be.

    // Shows the text of the given method, whatever the player uses. This doesn't last: the next
    // change of input method or language brings back the text of the current input.
    void DisplayForInputMethod(InputMethod inputMethod)
    {
        // Without texts nothing is looked up or added, so the object doesn't get a displayer that
        // has nothing to show.
        if (textByInputMethods)
            GetOrAdd<GenericTextDisplayer>(displayer, *this)
                .Text(textByInputMethods->GetTextForInputMethod(inputMethod));
    }
    void DisplayForKeyboardMouse() { DisplayForInputMethod(InputMethod::KeyboardMouse); }
    void DisplayForJoystick() { DisplayForInputMethod(InputMethod::Joystick); }
    void DisplayForPs4() { DisplayForInputMethod(InputMethod::JoystickPS4); }
    void DisplayForTouch() { DisplayForInputMethod(InputMethod::Touch); }

    void OnEnable() override
    {
        // The base shows the first text and follows the input method. The language is followed in
        // addition, since a text can read differently after a change of language while the method
        // stays the same.
        InputMethodResponder::OnEnable();
        Localization::LanguageChanged.Add(this, &DisplayTextByInputMethod::OnLanguageChanged);
    }
    void OnDisable() override
    {
        InputMethodResponder::OnDisable();
        Localization::LanguageChanged.Remove(this, &DisplayTextByInputMethod::OnLanguageChanged);
    }
    void HandleInputMethodChanged(InputMethod, InputMethod) override
    {
        DisplayForInputMethod(InputMethodDetector::CurrentInput());
    }

private:
    void OnLanguageChanged(LocalizationLanguageTypes, LocalizationLanguageTypes)
    {
        DisplayForInputMethod(InputMethodDetector::CurrentInput());
    }

    DESCRIBE(DisplayTextByInputMethod, InputMethodResponder, (textByInputMethods, displayer),
        (DisplayForInputMethod, DisplayForKeyboardMouse, DisplayForJoystick, DisplayForPs4, DisplayForTouch))
};

/// Met while the player uses one of some input methods.
class SwitchConditionInputMethod : public SwitchConditionValueInList<InputMethod>
{
public:
    // When off, a change of method isn't reported through OnConditionChanged. CurrentValue still
    // gives the current input whenever it is asked.
    bool switchOnInputMethodChange = true;

    void OnEnable() override
    {
        InputMethodDetector::InputMethodChanged.Add(this, &SwitchConditionInputMethod::OnInputMethodChanged);
    }
    void OnDisable() override
    {
        InputMethodDetector::InputMethodChanged.Remove(
            this, &SwitchConditionInputMethod::OnInputMethodChanged);
    }

private:
    InputMethod CurrentValue() const override { return InputMethodDetector::CurrentInput(); }
    std::string ValueTypeName() const override { return "当前输入方式"; }
    void OnInputMethodChanged(InputMethod, InputMethod)
    {
        if (switchOnInputMethodChange)
            OnConditionChanged();
    }

    DESCRIBE(SwitchConditionInputMethod, SwitchConditionValueInList, (switchOnInputMethodChange))
};

/// Toolbox: Met while what the player uses has one of some features.
class SwitchConditionInputMethodFeature : public SwitchConditionByValueList<InputMethodFeature>
{
public:
    void OnEnable() override
    {
        InputMethodDetector::InputMethodChanged.Add(
            this, &SwitchConditionInputMethodFeature::OnInputMethodChanged);
    }
    void OnDisable() override
    {
        InputMethodDetector::InputMethodChanged.Remove(
            this, &SwitchConditionInputMethodFeature::OnInputMethodChanged);
    }

private:
    // One listed feature is enough. A method that has UsePointer meets a list of UsePointer and
    // something else, even if it lacks the other one. An empty list isn't met, since any_of over
    // nothing is false.
    bool HasMetConditionForValueList(const std::vector<InputMethodFeature>& valueList) const override
    {
        const InputMethod current = InputMethodDetector::CurrentInput();
        return std::any_of(valueList.begin(), valueList.end(),
            [&](InputMethodFeature feature) { return HasFeature(current, feature); });
    }
    std::string ValueTypeName() const override { return "输入方式特性"; }
    // The negated label says "does not contain". That holds when none of the listed features is
    // there, because a single one already meets the plain condition.
    std::string GetValueListOperationName(bool negateResult) const override
    {
        return negateResult ? "不含：" : "包含: ";
    }
    void OnInputMethodChanged(InputMethod, InputMethod) { OnConditionChanged(); }

    DESCRIBE(SwitchConditionInputMethodFeature, SwitchConditionByValueList<InputMethodFeature>, ())
};

}
