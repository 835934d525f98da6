/*
 * Works out what the player uses by keeping the time of last use for keyboard, mouse, touch and
 * joystick. In each frame OnFrame has these times moved, mostly by the updater, NewestInput
 * compares them, and Detected stores the outcome and raises InputMethodChanged if it differs. An
 * override takes precedence over the detected method and freezes it until cleared. Before the
 * first detection the platform decides, and the matching time is set along with it. The static
 * functions rely on a single instance, which OnCreate registers.
 */
#include "framework/input/InputMethodDetector.h"
#include "engine/input/Input.h"
#include "framework/input/InputMethodResponder.h"
#include "framework/wiring/MachineNames.h"

namespace framework {

bool HasFeature(InputMethod method, InputMethodFeature feature)
{
    switch (feature) {
    case InputMethodFeature::UseMouse:
        return method == InputMethod::KeyboardMouse || method == InputMethod::Mouse;
    case InputMethodFeature::UseKeyboard:
        return method == InputMethod::KeyboardMouse || method == InputMethod::Keyboard;
    case InputMethodFeature::IsJoystick:
        // Goes by the numbers of the enum: JoystickPS5 with 14 is inside, Touch with 20 is not. A
        // new kind of gamepad must get a free number below Touch to count here.
        return method >= InputMethod::Joystick && method < InputMethod::Touch;
    case InputMethodFeature::UsePointer:
        // Both a finger and a mouse can point, so KeyboardMouse has this feature and Keyboard
        // alone has not.
        return method == InputMethod::Touch || HasFeature(method, InputMethodFeature::UseMouse);
    }
    return false;
}

InputMethod InputMethodDetectorUpdater::GetCurrentJoystickInputMethod()
{
    // On a console the platform settles the kind, and no names are needed.
    switch (Device::RunningPlatform()) {
    case Platform::Xbox:
        return InputMethod::JoystickXbox;
    case Platform::PS4:
        return InputMethod::JoystickPS4;
    case Platform::PS5:
        return InputMethod::JoystickPS5;
    case Platform::Switch:
        return InputMethod::JoystickSwitch;
    default:
        break;
    }
    // The order of the list matters, as a name can contain several entries: "DualSense Wireless
    // Controller" also contains "Wireless Controller", so the PS5 entry must come first or its pad
    // would pass for a PS4 one.
    if (const std::string* name = joystickTypeByNames.empty() ? nullptr : GetCurrentJoystickName())
        for (const JoystickTypeByName& type : joystickTypeByNames)
            if (type.IsJoystickNameValid(*name))
                return type.joystickInputMethod;
    // Without a list, a name or a match, only the general kind is known.
    return InputMethod::Joystick;
}

/// Looks at the devices themselves.
class InputMethodDetectorBuiltinInputUpdater : public InputMethodDetectorUpdater
{
public:
    static constexpr const char* JoystickHorizontalInputName = "Joystick Horizontal";
    static constexpr const char* JoystickVerticalInputName = "Joystick Vertical";

    bool detectJoystickAxisMovement = true;
    bool ignoreMouse = false;
    bool logInfo = false;

    void UpdateKeyboardTimestamp(float& timeStamp) override
    {
        const std::string& text = Input::Text();
        // AnyDown also reacts to buttons of mice and gamepads. Without text, a press is therefore
        // the keyboard's only if no such button is down: a click alone is ruled out, while a click
        // together with a typed letter counts.
        if (!HasKeyboardAndMouse() || !Input::AnyDown() ||
            (text.empty() && (AnyJoystickButtonDown() || AnyMouseButtonDown())))
            return;
        timeStamp = Time::RealTime();
        if (logInfo)
            Log::Info(this, "Detect keyboard key down [{0}] isNullOrEmpty = {1}", text, text.empty());
    }
    void UpdateMouseTimestamp(float& timeStamp) override
    {
        if (ignoreMouse || !HasKeyboardAndMouse())
            return;
        const Vec2 movement{Input::Axis("Mouse X"), Input::Axis("Mouse Y")};
        const float wheel = Input::Axis("Mouse ScrollWheel");
        // Small movements don't count, so a nudged mouse doesn't take over: (0.3, 0.3) has a
        // length of about 0.42 and is ignored, (0.4, 0.4) has about 0.57 and counts. The wheel has
        // no such threshold.
        const bool isButtonDown = AnyMouseButtonDown(), isMoving = movement.Length() > movementThreshold;
        if (!isButtonDown && !isMoving && wheel == 0)
            return;
        timeStamp = Time::RealTime();
        if (!logInfo)
            return;
        if (isButtonDown)
            Log::Info(this, "Detect mouse button down");
        else if (isMoving)
            Log::Info(this, "Detect mouse movement ({0})", movement);
        else
            Log::Info(this, "Detect mouse scroll wheel ({0}:f2)", wheel);
    }
    void UpdateJoystickTimestamp(float& timeStamp) override
    {
        // The stick is looked at only if no button is down and its detection is switched on.
        if (!AnyJoystickButtonDown() && !(detectJoystickAxisMovement && IsStickMoved()))
            return;
        timeStamp = Time::RealTime();
    }
    const std::string* GetCurrentJoystickName() override
    {
        const std::vector<std::string>& names = Input::Joysticks();
        // The first gamepad of the list stands for all of them, whichever was used.
        return names.empty() ? nullptr : &names.front();
    }

private:
    static constexpr float movementThreshold = 0.5f;

    static bool HasKeyboardAndMouse()
    {
        const Platform platform = Device::RunningPlatform();
        return platform == Platform::Linux || platform == Platform::Windows || platform == Platform::MacOS ||
            platform == Platform::Web;
    }
    bool AnyDown(KeyCode first, KeyCode last, std::string_view message) const
    {
        // Walks through the codes as numbers, so the buttons of a device must follow each other
        // without gaps. The message gets the distance from the first: the third mouse button is
        // logged as 2.
        for (int code = static_cast<int>(first); code <= static_cast<int>(last); ++code)
            if (Input::Down(KeyCode(code))) {
                if (logInfo)
                    Log::Info(this, message, code - static_cast<int>(first));
                return true;
            }
        return false;
    }
    bool AnyJoystickButtonDown() const
    {
        return AnyDown(KeyCode::Joystick0, KeyCode::Joystick19, "Detect Joystick Button {0} Down");
    }
    bool AnyMouseButtonDown() const
    {
        return AnyDown(KeyCode::Mouse0, KeyCode::Mouse6, "Detect Mouse Button {0} Down");
    }
    bool IsStickMoved() const
    {
        const Vec2 stick{Input::Axis(JoystickHorizontalInputName), Input::Axis(JoystickVerticalInputName)};
        // Both axes are judged together by their length, and exactly 0.5 still counts as rest.
        if (stick.Length() <= movementThreshold)
            return false;
        if (logInfo)
            Log::Info(this, "Detect Joystick Axis Movement {0:f2} ({1:f2})", stick, stick.Length());
        return true;
    }
    DESCRIBE(InputMethodDetectorBuiltinInputUpdater, InputMethodDetectorUpdater,
        (detectJoystickAxisMovement, ignoreMouse, logInfo))
};

bool InputMethodDetector::SupportTouchAsInputMethod() { return Device::IsMobile(); }

InputMethodDetectorUpdater& InputMethodDetector::Updater()
{
    if (!updater)
        updater = Get<InputMethodDetectorUpdater>();
    if (!updater) {
        Log::Warning(
            this, "No InputMethodDetectorUpdater is found. InputMethodDetectorBuiltinInputUpdater is added.");
        // Kept in the field, so later calls use this one without another warning.
        updater = object->Add<InputMethodDetectorBuiltinInputUpdater>();
    }
    return *updater;
}

InputMethod InputMethodDetector::CurrentInputMethod()
{
    if (overrideInputMethod != InputMethod::Unkown)
        return overrideInputMethod;
    // A mere query can thus raise InputMethodChanged, if it comes before the first detection. On
    // an unknown kind of device the method stays Unkown, and the next query tries again.
    if (currentInputMethod == InputMethod::Unkown)
        SetCurrentInputMethodByPlatform();
    return currentInputMethod;
}

void InputMethodDetector::Detected(InputMethod value)
{
    // During an override the times still move on, only their outcome is dropped. Once it is
    // cleared, the next frame catches up with the device used last.
    if (value == currentInputMethod || overrideInputMethod != InputMethod::Unkown)
        return;
    // Stored before raising, so a listener that asks for the current method already gets the new
    // one.
    const InputMethod old = std::exchange(currentInputMethod, value);
    InputMethodChanged.Raise(value, old);
    if (!logInfo)
        return;
    Log::Info(this, "<color=yellow>Input method changed to <b>{0}</b> from {1}</color>", value, old);
    if (CurrentInputMethod() == InputMethod::KeyboardMouse)
        Log::Info(this, "KeyboardMouse specific: {0} is the last input device",
            lastKeyboardInputTime > lastMouseInputTime ? "Keyboard" : "Mouse");
}

void InputMethodDetector::SetCurrentInputMethodByPlatform()
{
    // The time of the chosen device is set together with the method. NewestInput then comes to the
    // same result in the next frames, until another device is used.
    const float now = Time::RealTime();
    const DeviceKind kind = Device::Kind();
    InputMethod method = InputMethod::Unkown;
    switch (kind) {
    case DeviceKind::Unknown:
        break;
    case DeviceKind::Handheld:
        lastTouchInputTime = now;
        method = InputMethod::Touch;
        break;
    case DeviceKind::Console:
        lastJoystickInputTime = now;
        method = Updater().GetCurrentJoystickInputMethod();
        break;
    case DeviceKind::Desktop:
        lastKeyboardInputTime = now;
        // The mouse is put a second behind, which agrees with Keyboard as the method chosen below.
        lastMouseInputTime = distinguishKeyboardMouse ? now - 1 : now;
        method = distinguishKeyboardMouse ? InputMethod::Keyboard : InputMethod::KeyboardMouse;
        break;
    }
    Detected(method);
    if (logInfo)
        Log::Info(this, "CurrentInputMethod set to {0} by platform: {1}, deviceType: {2}", method,
            Device::RunningPlatform(), kind);
}

void InputMethodDetector::ForceChangeInputMethod(InputMethod inputMethod)
{
    const float now = Time::RealTime();
    // Pushes each time at least a second into the past, so the one set below is strictly the
    // newest. With now at 100, a time of 99.8 becomes 99, while 40 stays.
    for (float* time :
        {&lastKeyboardInputTime, &lastMouseInputTime, &lastTouchInputTime, &lastJoystickInputTime})
        *time = std::min(*time, now - 1);
    const bool usesKeyboard = HasFeature(inputMethod, InputMethodFeature::UseKeyboard);
    const bool usesMouse = HasFeature(inputMethod, InputMethodFeature::UseMouse);
    if (usesKeyboard)
        lastKeyboardInputTime = now;
    if (usesMouse)
        lastMouseInputTime = now;
    // Whatever is neither keyboard, mouse nor touch goes to the joystick time, so all kinds of
    // gamepads share it.
    if (!usesKeyboard && !usesMouse)
        (inputMethod == InputMethod::Touch ? lastTouchInputTime : lastJoystickInputTime) = now;
    Detected(inputMethod);
}

void InputMethodDetector::SetOverrideInputMethod(InputMethod newOverrideInputMethod)
{
    // Setting the same override again tells nobody. The field is changed first, because the event
    // below reads it.
    if (std::exchange(overrideInputMethod, newOverrideInputMethod) != newOverrideInputMethod)
        TriggerOverrideInputMethodEvent();
}

void InputMethodDetector::SetOverrideInputMethodByIndex(int inputMethodIndex)
{
    // The position here is the index that callers pass, so a list of choices must keep this order:
    // 7 is JoystickSwitch and 8 is JoystickPS5, unlike their order by name of platform.
    static constexpr InputMethod methods[] = {InputMethod::Unkown, InputMethod::KeyboardMouse,
        InputMethod::Keyboard, InputMethod::Mouse, InputMethod::Joystick, InputMethod::JoystickXbox,
        InputMethod::JoystickPS4, InputMethod::JoystickSwitch, InputMethod::JoystickPS5, InputMethod::Touch};
    // Must be signed: the unsigned result of std::size would turn a negative index into a huge
    // one. As it is, -1 gives (-1 + 10) % 10 = 9, which is Touch.
    constexpr int count = std::size(methods);
    // Beyond the end it begins anew with the first method, not with none.
    const int index = inputMethodIndex > count ? 1 : (inputMethodIndex % count + count) % count;
    SetOverrideInputMethod(methods[index]);
}

void InputMethodDetector::TriggerOverrideInputMethodEvent()
{
    // Leaving here also skips the choice by platform, which then waits until something is detected
    // or CurrentInputMethod is asked.
    if (!InputMethodChanged)
        return;
    // The old method passed on is the detected one, even when one override replaces another. When
    // an override is cleared, the detected method is the new one and Unkown the old.
    if (overrideInputMethod != InputMethod::Unkown)
        InputMethodChanged.Raise(overrideInputMethod, currentInputMethod);
    else if (currentInputMethod == InputMethod::Unkown)
        SetCurrentInputMethodByPlatform(); // Tells of it too.
    else
        InputMethodChanged.Raise(currentInputMethod, InputMethod::Unkown);
}

void InputMethodDetector::OverrideInputMethod(InputMethod inputMethod)
{
    if (!instance)
        return;
    instance->SetOverrideInputMethod(inputMethod);
    Log::Info(instance,
        inputMethod == InputMethod::Unkown ? "Clear override input method."
                                           : Strings::Format("Override input method to {0}.", inputMethod));
    const Ref<HideCursorByInputMethod> hider = instance->GetBelow<HideCursorByInputMethod>(true);
    if (!hider)
        return;
    // Asked after the override was set, so this is the method in force: the override, or after
    // clearing the detected one. The hider is enabled for methods with a pointer and for an
    // unknown one, and disabled for Keyboard or a gamepad.
    const InputMethod current = instance->CurrentInputMethod();
    const bool isEnabled =
        current == InputMethod::Unkown || HasFeature(current, InputMethodFeature::UsePointer);
    if (hider->Enabled() == isEnabled)
        return;
    hider->Enabled(isEnabled);
    Log::Info(instance, "Set {0} enabled to {1}.", "HideCursorByInputMethod", isEnabled);
}

void InputMethodDetector::OnCreate()
{
    if (instance && instance != this) {
        Log::Warning(object,
            "InputMethodDetector is singleton, doesn't support multi instances! "
            "Destroy {0}. Current = {1}",
            *this, instance);
        Destroy(this);
        // The surplus detector must stop here, or it would replace the registered instance, keep
        // its object across loads and raise the event a second time.
        return;
    }
    instance = this;
    if (dontDetroyOnLoad)
        KeepAcrossLoads(object);
    // Comes after the instance is set, so listeners can already reach the detector through
    // Instance. This tells them the method to start with.
    TriggerOverrideInputMethodEvent();
}

void InputMethodDetector::OnFrame()
{
    // The event is shared by all detectors, so one that is being destroyed must not report through
    // it any more.
    if (IsDying())
        return;
    // Touches are read here and not by the updater, so they work alike with each kind of updater.
    if (SupportTouchAsInputMethod() && !Input::Touches().empty()) {
        lastTouchInputTime = Time::RealTime();
        if (logInfo)
            Log::Info(this, "Detected touch input, count = {0}", Input::Touches().size());
    }
    InputMethodDetectorUpdater& updater = Updater();
    if (!ignoreKeyboard)
        updater.UpdateKeyboardTimestamp(lastKeyboardInputTime);
    // On handhelds the mouse is not asked at all, so its time can't compete with that of touch.
    if (!ignoreMouse && Device::Kind() != DeviceKind::Handheld)
        updater.UpdateMouseTimestamp(lastMouseInputTime);
    updater.UpdateJoystickTimestamp(lastJoystickInputTime);
    // Compared only now that each device had its turn, so the order of the updates above doesn't
    // decide.
    Detected(NewestInput());
}

InputMethod InputMethodDetector::NewestInput()
{
    const float lastDesktopTime = LastKeyboardMouseInputTime();
    // Touch must be strictly newer than both others. If touch and joystick are both at 12 and the
    // desktop at 5, the joystick wins; if all three are at 12, keyboard and mouse do.
    if (lastTouchInputTime > lastDesktopTime && lastTouchInputTime > lastJoystickInputTime)
        return InputMethod::Touch;
    if (lastJoystickInputTime > lastDesktopTime)
        return Updater().GetCurrentJoystickInputMethod();
    // The desktop times start at 0, so nothing has been used yet, and the method stays as it is.
    if (lastDesktopTime <= 0)
        return currentInputMethod;
    if (!distinguishKeyboardMouse)
        return InputMethod::KeyboardMouse;
    // With equal times the keyboard wins.
    return lastMouseInputTime > lastKeyboardInputTime ? InputMethod::Mouse : InputMethod::Keyboard;
}

}
