#pragma once
#include "framework/Framework.h"
#include "framework/RunOrder.h"

namespace framework {

/// What somebody plays with. The kinds of gamepads lie between 10 and 19.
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

enum class InputMethodFeature
{
    UseMouse = 0,
    UseKeyboard = 1,
    IsJoystick = 10,
    UsePointer = 20
};
DESCRIBE_ENUM(InputMethodFeature, UseMouse, UseKeyboard, IsJoystick, UsePointer)

bool HasFeature(InputMethod method, InputMethodFeature feature);

/// Notices when devices are used, and tells gamepads apart by their names.
class InputMethodDetectorUpdater : public Component
{
public:
    struct JoystickTypeByName
    {
        InputMethod joystickInputMethod = InputMethod::Unkown;
        std::string joystickName; ///< A part of the whole name.

        bool IsJoystickNameValid(std::string_view name) const { return name.find(joystickName) != name.npos; }

        DESCRIBE(JoystickTypeByName, void, (joystickInputMethod, joystickName))
    };
    /// The first that fits counts.
    std::vector<JoystickTypeByName> joystickTypeByNames{
        {InputMethod::JoystickXbox, "Xbox"},
        {InputMethod::JoystickPS5, "DualSense Wireless Controller"},
        {InputMethod::JoystickPS4, "Wireless Controller"},
        {InputMethod::JoystickSwitch, "Joy-Con"},
    };

    /// Sets the time to the present if its device is used in this frame.
    virtual void UpdateKeyboardTimestamp(float& timeStamp) = 0;
    virtual void UpdateMouseTimestamp(float& timeStamp) = 0;
    virtual void UpdateJoystickTimestamp(float& timeStamp) = 0;
    /// None without a gamepad.
    virtual const std::string* GetCurrentJoystickName() = 0;

    InputMethod GetCurrentJoystickInputMethod();
    void ClearJoystickTypeByNames() { joystickTypeByNames.clear(); }

    DESCRIBE(InputMethodDetectorUpdater, Component, (joystickTypeByNames), (ClearJoystickTypeByNames))
};

/// Knows what the player uses now: the device that was touched last, unless somebody decides otherwise.
class InputMethodDetector : public Component
{
public:
    static constexpr int runOrder = RunOrder::inputMethod;

    InputMethod currentInputMethod = InputMethod::Unkown; ///< As detected.
    bool dontDetroyOnLoad = true;                         ///< Its object stays when scenes go.
    bool ignoreKeyboard = false;
    bool ignoreMouse = false;
    bool distinguishKeyboardMouse = false;
    bool logInfo = false;
    InputMethod overrideInputMethod = InputMethod::Unkown; ///< While there is one, nothing is detected.
    Ref<InputMethodDetectorUpdater> updater;               ///< None: the one beside it.

    /// With the new and the old one.
    static inline Event<InputMethod, InputMethod> InputMethodChanged;

    static InputMethodDetector* Instance() { return instance; }
    /// Unknown without a detector.
    static InputMethod CurrentInput()
    {
        return instance ? instance->CurrentInputMethod() : InputMethod::Unkown;
    }
    static bool SupportTouchAsInputMethod();

    /// Before anything was detected, that which goes with the machine.
    InputMethod CurrentInputMethod();
    bool CurrentInputMethodHasFeature(InputMethodFeature feature)
    {
        return HasFeature(CurrentInputMethod(), feature);
    }
    bool CurrentInputMethodUsePointer()
    {
        return CurrentInputMethodHasFeature(InputMethodFeature::UsePointer);
    }
    bool CurrentInputMethodUseKeyboard()
    {
        return CurrentInputMethodHasFeature(InputMethodFeature::UseKeyboard);
    }
    bool CurrentInputMethodUseMouse() { return CurrentInputMethodHasFeature(InputMethodFeature::UseMouse); }
    bool CurrentInputMethodIsJoystick()
    {
        return CurrentInputMethodHasFeature(InputMethodFeature::IsJoystick);
    }
    float LastKeyboardMouseInputTime() const { return std::max(lastKeyboardInputTime, lastMouseInputTime); }
    bool IgnoreKeyboard() const { return ignoreKeyboard; }
    void IgnoreKeyboard(bool value) { ignoreKeyboard = value; }
    bool IgnoreMouse() const { return ignoreMouse; }
    void IgnoreMouse(bool value) { ignoreMouse = value; }
    InputMethodDetectorUpdater& Updater();

    void SetCurrentInputMethodByPlatform();
    /// As if that device had just been used.
    void ForceChangeInputMethod(InputMethod inputMethod);

    /// Unknown gives it back to the devices.
    void SetOverrideInputMethod(InputMethod newOverrideInputMethod);
    /// For lists to choose from: 0 is none, the others follow in the order of the methods.
    void SetOverrideInputMethodByIndex(int inputMethodIndex);
    void TriggerOverrideInputMethodEvent();
    void OnEdited() { TriggerOverrideInputMethodEvent(); }

    /// The same for the detector there is, for developers: also shows the mouse cursor where it is used.
    static void OverrideInputMethod(InputMethod inputMethod);
    static void OverrideInputKeyboardMouse() { OverrideInputMethod(InputMethod::KeyboardMouse); }
    static void OverrideInputKeyboard() { OverrideInputMethod(InputMethod::Keyboard); }
    static void OverrideInputMouse() { OverrideInputMethod(InputMethod::Mouse); }
    static void OverrideInputJoystick() { OverrideInputMethod(InputMethod::Joystick); }
    static void OverrideInputJoystickXbox() { OverrideInputMethod(InputMethod::JoystickXbox); }
    static void OverrideInputJoystickPS4() { OverrideInputMethod(InputMethod::JoystickPS4); }
    static void OverrideInputJoystickPS5() { OverrideInputMethod(InputMethod::JoystickPS5); }
    static void OverrideInputJoystickSwitch() { OverrideInputMethod(InputMethod::JoystickSwitch); }
    static void OverrideInputTouch() { OverrideInputMethod(InputMethod::Touch); }
    static void OverrideInputClear() { OverrideInputMethod(InputMethod::Unkown); }

    void OnCreate() override;
    void OnFrame() override;

private:
    void Detected(InputMethod value);
    InputMethod NewestInput();

    // In real time.
    float lastKeyboardInputTime = 0;
    float lastMouseInputTime = 0;
    float lastTouchInputTime = 0;
    float lastJoystickInputTime = -1;
    static inline Ref<InputMethodDetector> instance;

    DESCRIBE(InputMethodDetector, Component,
        (currentInputMethod, dontDetroyOnLoad, ignoreKeyboard, ignoreMouse, distinguishKeyboardMouse, logInfo,
            overrideInputMethod, updater),
        (CurrentInputMethod, (void(bool))IgnoreKeyboard, (void(bool))IgnoreMouse,
            SetCurrentInputMethodByPlatform, ForceChangeInputMethod, SetOverrideInputMethod,
            SetOverrideInputMethodByIndex, TriggerOverrideInputMethodEvent, OnEdited,
            LastKeyboardMouseInputTime))
};

}
