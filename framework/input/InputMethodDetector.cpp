#include "framework/input/InputMethodDetector.h"
#include "engine/input/InputPlayers.h"

namespace framework {

InputMethod InputMethodDetector::CurrentInputMethod() const
{
    if (overrideInputMethod != InputMethod::Unkown)
        return overrideInputMethod;
    const Controller* controller = InputPlayer().LastActive();
    if (!controller || controller->type != ControllerType::Joystick)
        return InputMethod::KeyboardMouse;
    constexpr std::pair<std::string_view, InputMethod> makes[] = {
        {"Xbox", InputMethod::JoystickXbox},
        {"DualSense Wireless Controller", InputMethod::JoystickPS5},
        {"Wireless Controller", InputMethod::JoystickPS4},
        {"Joy-Con", InputMethod::JoystickSwitch},
    };
    for (const auto& [name, method] : makes)
        if (controller->hardwareName.find(name) != std::string::npos)
            return method;
    return InputMethod::Joystick;
}

}
