// Sequences of presses that do something.
#include "engine/input/Input.h"
#include "framework/input/Vinput.h"
#include "framework/input/VinputAction.h"
#include "framework/input/VinputInteractableController.h"

namespace framework {

/// Toolbox: Base of all combos: a wrong press begins anew, and doesn't count as the first one.
class Combo : public Component
{
public:
    BoundEvent<> onComboComplete;

protected:
    /// Takes a press; `length` steps make the whole.
    void Press(bool isRight, int length, int step = 1)
    {
        // The index counts the steps already done. With a length of 3, right presses take it to 1,
        // 2 and 3, and the third completes the combo; a wrong press at 2 drops it to 0.
        currentInputIndex = isRight ? currentInputIndex + step : 0;
        if (!isRight || currentInputIndex < length)
            return;
        // Reset before raising, so listeners already find the combo at its beginning, and the next
        // lookup by index starts at the first step.
        currentInputIndex = 0;
        onComboComplete.Raise();
    }
    int currentInputIndex = 0;

    DESCRIBE(Combo, Component, (onComboComplete))
};

/// Toolbox: Of buttons of the virtual input.
class VinputButtonCombo : public Combo
{
public:
    int playerId = 0;
    std::vector<Ref<VinputActionAsset>> buttonActionSequence; ///< Counts if there are any.
    std::vector<std::string> buttonSequence;
    VinputInteractableController interactableController;

    int SequenceLength() const
    {
        return static_cast<int>(
            buttonActionSequence.empty() ? buttonSequence.size() : buttonActionSequence.size());
    }
    std::string_view GetButtonNameAt(int index) const
    {
        if (index < 0 || index >= SequenceLength())
            return {};
        if (buttonActionSequence.empty())
            return buttonSequence[index];
        const Ref<VinputActionAsset>& action = buttonActionSequence[index];
        // An unset asset gives an empty name, just as an index out of range does.
        return action ? std::string_view(action->vinputName) : std::string_view();
    }

    void OnStart() override { interactableController.Initialize(object); }
    void OnFrame() override
    {
        if (SequenceLength() < 1)
            return;
        // Losing interactability throws the progress away instead of pausing it.
        if (!interactableController.IsInteractable())
            currentInputIndex = 0;
        else if (Vinput::AnyButtonDown())
            Press(Vinput::GetButtonDown(playerId, GetButtonNameAt(currentInputIndex)), SequenceLength());
    }

    DESCRIBE(VinputButtonCombo, Combo,
        (playerId, buttonActionSequence, buttonSequence, interactableController), (SequenceLength))
};

/// Toolbox: Of keys and buttons of any device.
class ButtonCombo : public Combo
{
public:
    std::vector<KeyCode> buttonSequence;

    void OnFrame() override
    {
        // Press brings the index back to 0 at the size, so it is valid here as long as the list
        // doesn't shrink while a combo is under way.
        if (!buttonSequence.empty() && Input::AnyDown())
            Press(Input::Down(buttonSequence[currentInputIndex]), static_cast<int>(buttonSequence.size()));
    }

    DESCRIBE(ButtonCombo, Combo, (buttonSequence))
};

/// Toolbox: Of typed letters.
class KeyCharCombo : public Combo
{
public:
    std::string comboString = "combo";

    void OnFrame() override
    {
        if (comboString.empty() || !Input::AnyDown())
            return;
        // Here the index counts bytes, not letters, so it can cut the string directly.
        const std::string_view rest = std::string_view(comboString).substr(currentInputIndex);
        std::string_view after = rest;
        // This moves `after` past one code point; what it left behind is the expected letter.
        Strings::TakeCodePoint(after);
        const std::string_view letter = rest.substr(0, rest.size() - after.size());
        // The step is the letter's size in bytes: one of two bytes moves the index by 2, which
        // keeps it at the start of a letter. The whole text must equal the letter, so a key that
        // types nothing begins anew.
        Press(Input::Text() == letter, static_cast<int>(comboString.size()), static_cast<int>(letter.size()));
    }

    DESCRIBE(KeyCharCombo, Combo, (comboString))
};

}
