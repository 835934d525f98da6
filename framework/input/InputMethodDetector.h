#pragma once
#include "framework/Framework.h"

namespace framework {

/// What somebody plays with.
enum class InputMethod
{
    Unkown = -1,
    KeyboardMouse = 0,
    Keyboard = 1,
    Mouse = 2,
    Joystick = 10,
    JoystickXbox = 11,
    JoystickPS4 = 12,
    JoystickSwitch = 13,
    JoystickPS5 = 14,
    Touch = 20
};
DESCRIBE_ENUM(InputMethod, Unkown, KeyboardMouse, Keyboard, Mouse, Joystick, JoystickXbox, JoystickPS4,
    JoystickSwitch, JoystickPS5, Touch)

/// Knows what the player uses now: the device that was touched last, unless somebody decides otherwise.
class InputMethodDetector : public Component
{
public:
    InputMethod overrideInputMethod = InputMethod::Unkown;

    static InputMethodDetector* Instance() { return instance; }
    /// Unknown without a detector.
    static InputMethod CurrentInput()
    {
        return instance ? instance->CurrentInputMethod() : InputMethod::Unkown;
    }
    InputMethod CurrentInputMethod() const;
    void SetOverrideInputMethod(InputMethod value) { overrideInputMethod = value; }

    void OnCreate() override { instance = this; }

private:
    static inline Ref<InputMethodDetector> instance;

    DESCRIBE(
        InputMethodDetector, Component, (overrideInputMethod), (SetOverrideInputMethod, CurrentInputMethod))
};

}
