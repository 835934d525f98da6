// Hand the input of keys, pads and the mouse on to the virtual buttons and axes of the same names.
#include "engine/input/Input.h"
#include "framework/input/Vinput.h"

namespace framework {

class VinputButtonByInput : public Component
{
public:
    static constexpr int runOrder = -300;

    std::vector<std::string> buttonNames{"Jump", "Fire"};
    bool overrideValue = false;

    void OnFrame() override
    {
        for (const std::string& name : buttonNames)
            Vinput::SetButton(name, Input::Button(name), overrideValue);
    }

    DESCRIBE(VinputButtonByInput, Component, (buttonNames, overrideValue))
};

class VinputAxisByInput : public Component
{
public:
    static constexpr int runOrder = -300;

    std::vector<std::string> axisNames{"Horizontal", "Vertical"};
    bool overrideValue = false;

    void OnFrame() override
    {
        for (const std::string& name : axisNames)
            Vinput::SetAxis(name, Input::Axis(name), overrideValue);
    }

    DESCRIBE(VinputAxisByInput, Component, (axisNames, overrideValue))
};

}
