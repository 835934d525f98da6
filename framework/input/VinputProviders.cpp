// What writes the virtual input in every frame.
#include "engine/animation/Animator.h"
#include "engine/input/Input.h"
#include "engine/ui/widgets/Button.h"
#include "framework/RunOrder.h"
#include "framework/input/Vinput.h"
#include "framework/input/VinputAction.h"

namespace framework {

using Actions = std::vector<Ref<VinputActionAsset>>;

// Visits the names of the assets first and then the plain ones, skipping empty asset slots.
// Duplicates are not removed: a name that stands in both lists is visited, and so written, twice
// in a frame.
template<class Visit>
static void EachName(const Actions& actions, const std::vector<std::string>& names, const Visit& visit)
{
    for (const Ref<VinputActionAsset>& action : actions)
        if (action)
            visit(action->vinputName);
    for (const std::string& name : names)
        visit(name);
}

/// Toolbox: Buttons of the same names on keyboard, mouse and pads.
class VinputButtonByInput : public Component
{
public:
    static constexpr int runOrder = RunOrder::inputWriters;

    Actions buttonActions;
    std::vector<std::string> buttonNames{"Jump", "Fire"};
    bool overrideValue = false;

    void OnFrame() override
    {
        // The same name serves on both sides: it is looked up among the devices and written to the
        // virtual input. A button that is up is written as well, as false.
        EachName(buttonActions, buttonNames,
            [this](const std::string& name) { Vinput::SetButton(name, Input::Button(name), overrideValue); });
    }

    DESCRIBE(VinputButtonByInput, Component, (buttonActions, buttonNames, overrideValue))
};

/// Toolbox: Axes of the same names on keyboard, mouse and pads.
class VinputAxisByInput : public Component
{
public:
    static constexpr int runOrder = RunOrder::inputWriters;

    Actions axisActions;
    std::vector<std::string> axisNames{"Horizontal", "Vertical"};
    bool overrideValue = false;

    void OnFrame() override
    {
        // An axis at rest is written too, so with overrideValue set its 0 replaces what earlier
        // writers gave.
        EachName(axisActions, axisNames,
            [this](const std::string& name) { Vinput::SetAxis(name, Input::Axis(name), overrideValue); });
    }

    DESCRIBE(VinputAxisByInput, Component, (axisActions, axisNames, overrideValue))
};

/// Held while a finger or the mouse presses its object on the screen.
class VinputButtonByUiButton : public Component,
                               public IVinputActionAssetSource,
                               public PointerDownHandler,
                               public PointerUpHandler,
                               public PointerExitHandler
{
public:
    static constexpr int runOrder = RunOrder::inputWriters;

    Ref<VinputActionAsset> buttonAction;
    std::string buttonName = "Jump";
    bool overrideValue = false;
    bool inputDemoMode = false; ///< Only shows what others press.

    const std::string& ButtonName() const { return VinputName(buttonAction, buttonName); }
    VinputActionAsset* ActionAsset() const override { return buttonAction; }

    void OnPointerDown(const Pointer&) override { isButtonDown = true; }
    void OnPointerUp(const Pointer&) override { isButtonDown = false; }
    // Leaving the object ends the press although the finger may still be down. Sliding back does
    // not renew it, since only OnPointerDown sets the flag.
    void OnPointerExit(const Pointer&) override { isButtonDown = false; }
    void OnFrame() override
    {
        // The assignment inside the call is intended: in demo mode the flag mirrors the virtual
        // button and nothing is written, so pointer events last only until the next frame
        // overwrites them.
        if (inputDemoMode)
            Show(isButtonDown = Vinput::GetButton(ButtonName()));
        else
            Vinput::SetButton(ButtonName(), isButtonDown, overrideValue);
    }
    void OnDisable() override
    {
        // Its own press of this frame must not outlast it, as nobody would ever take it back.
        const bool isOwnPress = isButtonDown && !inputDemoMode;
        // In demo mode the flag holds the press of somebody else, which must not be forced off.
        // With overrideValue false, a press of its own gives (false, true) here, while a mirrored
        // one gives (false, false).
        Vinput::SetButton(ButtonName(), false, overrideValue || isOwnPress);
        isButtonDown = false;
    }

private:
    void Show(bool isHeld) const
    {
        // Without a Button beside it the Animator is not even looked for, as the two trigger names
        // are meant for a button's animations. In demo mode this runs in every frame, not just
        // when the state changes.
        if (const Ref<Animator> animator = Get<engine::Button>() ? Get<Animator>() : nullptr)
            animator->SetTrigger(isHeld ? "Pressed" : "Normal");
    }

    bool isButtonDown = false;

    DESCRIBE(VinputButtonByUiButton, Component, (buttonAction, buttonName, overrideValue, inputDemoMode),
        (ActionAsset))
};

/// Two virtual buttons make an axis.
class VinputAxisByVinputButtons : public Component, public IVinputActionAssetSource
{
public:
    static constexpr int runOrder = RunOrder::buttonAxes;

    Ref<VinputActionAsset> axisAction;
    std::string axisName = "Horizontal";
    Ref<VinputActionAsset> positiveButtonAction;
    std::string positiveVinputButtonName = "HorizontalPositive";
    Ref<VinputActionAsset> negativeButtonAction;
    std::string negativeVinputButtonName = "HorizontalNegative";
    // What one held button adds to or takes from the axis. A negative strength swaps the two
    // directions.
    float buttonStrength = 1;
    bool overrideValue = false;

    VinputActionAsset* ActionAsset() const override { return axisAction; }

    void OnFrame() override
    {
        // Both buttons count independently, so they cancel out when held together: with a strength
        // of 1 that is 0 + 1 - 1 = 0, and the negative one alone gives -1.
        float value = 0;
        if (Vinput::GetButton(VinputName(positiveButtonAction, positiveVinputButtonName)))
            value += buttonStrength;
        if (Vinput::GetButton(VinputName(negativeButtonAction, negativeVinputButtonName)))
            value -= buttonStrength;
        // Written even when neither button is held. With overrideValue the 0 then replaces the
        // values of earlier writers.
        Vinput::SetAxis(VinputName(axisAction, axisName), value, overrideValue);
    }

    DESCRIBE(VinputAxisByVinputButtons, Component,
        (axisAction, axisName, positiveButtonAction, positiveVinputButtonName, negativeButtonAction,
            negativeVinputButtonName, buttonStrength, overrideValue),
        (ActionAsset))
};

/// Toolbox: Lets scenes decide whether fingers also move the mouse.
class BuiltinInputAgent : public Component
{
public:
    // The switch belongs to Input and not to this component, and nothing here turns it back when
    // the component is disabled.
    void SetSimulateMouseWithTouches(bool value) { Input::TouchesActAsMouse(value); }

    DESCRIBE(BuiltinInputAgent, Component, (), (SetSimulateMouseWithTouches))
};

}
