// Small components that tell scenes of one button or key.
#include "engine/input/Input.h"
#include "framework/input/Vinput.h"
#include "framework/ui/menus/Selection.h"
#include "framework/wiring/Events.h"

namespace framework {

/// Toolbox: Tells scenes when a named button is pressed and let go.
class InputButtonEventTrigger : public Component
{
public:
    std::string buttonName = "Jump";
    bool activeByInputModule = true; ///< Only while devices reach the user interface.
    bool useVinput = false;
    BoundEvent<> onButtonDown, onButtonUp;

    void OnFrame() override
    {
        if (activeByInputModule && !HasUiInput())
            return;
        if (useVinput ? Vinput::GetButtonDown(buttonName) : Input::ButtonDown(buttonName))
            onButtonDown.Raise();
        if (useVinput ? Vinput::GetButtonUp(buttonName) : Input::ButtonUp(buttonName))
            onButtonUp.Raise();
    }

private:
    DESCRIBE(InputButtonEventTrigger, Component,
        (buttonName, activeByInputModule, useVinput, onButtonDown, onButtonUp))
};

/// Tells scenes when a key is pressed and let go.
class KeyboardEventTrigger : public Component
{
public:
    bool anyKey = false; ///< Also buttons of the mouse. Nobody is told when they are let go.
    KeyCode key = KeyCode::Space;
    BoundEvent<> onKeyDown, onKeyUp;

    void OnFrame() override
    {
        if (anyKey ? Input::AnyDown() : Input::Down(key))
            onKeyDown.Raise();
        if (!anyKey && Input::Up(key))
            onKeyUp.Raise();
    }

    DESCRIBE(KeyboardEventTrigger, Component, (anyKey, key, onKeyDown, onKeyUp))
};

}
