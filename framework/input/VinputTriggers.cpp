// What reads the virtual input and tells scenes of it.
#include "engine/input/Input.h"
#include "engine/ui/events/InputModule.h"
#include "framework/input/Vinput.h"
#include "framework/input/VinputAction.h"
#include "framework/input/VinputInteractableController.h"
#include "framework/values/NumberSync.h"

namespace framework {

/// Tells when a button goes down and up, and again and again while it is held.
class VinputButtonEventTrigger : public Component, public IVinputActionAssetSource
{
public:
    // Derives repetitions from the total time the button has been held, so no separate timer for
    // the next one has to be kept in step.
    struct ActionRepeater
    {
        float inputActionsPerSecond = 0;
        float repeatDelay = 0.5f; ///< Seconds before the first interval begins.

        bool Enabled() const { return inputActionsPerSecond > 0; }
        /// Whether a repetition is due; at most one a frame.
        bool Update(bool isHeld)
        {
            // The hold time stands still while repeating is off, because this returns before it is
            // advanced.
            if (!Enabled())
                return false;
            // A repetition is due when the number of completed intervals grows. With 4 actions a
            // second and a delay of 0.5, going from 0.7 to 0.8 seconds raises the count from
            // floor(0.8) = 0 to floor(1.2) = 1. A long frame that completes several intervals
            // still yields one, and a release drops the count to 0, which is never an increase.
            const float before = Count();
            holdDownTime = isHeld ? holdDownTime + Time::Delta() : 0;
            return Count() > before;
        }

        DESCRIBE(ActionRepeater, void, (inputActionsPerSecond, repeatDelay), (Enabled))

    private:
        float Count() const
        {
            // A negative delay counts as none, and the second max keeps the count at 0 until the
            // delay is over. The first repetition comes one interval after the delay: at 4 a
            // second, after 0.5 + 0.25 = 0.75 seconds.
            const float repeated = holdDownTime - std::max(0.0f, repeatDelay);
            return std::floor(inputActionsPerSecond * std::max(0.0f, repeated));
        }
        float holdDownTime = 0;
    };

    int playerId = 0;
    Ref<VinputActionAsset> buttonAction;
    std::string buttonName = "Jump";
    ActionRepeater actionRepeater;
    VinputInteractableController interactableController;
    BoundEvent<> onButtonDown;
    BoundEvent<> onButtonUp;
    BoolEvent onButtonChanged;

    int PlayerId() const { return playerId; }
    void PlayerId(int value) { playerId = value; }
    bool ButtonState() const { return buttonState; }
    VinputActionAsset* ActionAsset() const override { return buttonAction; }
    VinputActionAsset* ButtonAction() const { return buttonAction; }
    void ButtonAction(VinputActionAsset* value) { buttonAction = value; }
    void SetButtonAction(VinputActionAsset* action) { buttonAction = action; }
    const std::string& ButtonName() const { return VinputName(buttonAction, buttonName); }
    void ButtonName(const std::string& value)
    {
        // The asset has precedence over the plain name, so it has to go for the new name to count.
        // An empty name leaves the asset in place.
        if (buttonAction && !value.empty()) {
            buttonAction = nullptr;
            Log::Info(this, "Set buttonAction to null to make set ButtonName ({0}) take effect.", value);
        }
        buttonName = value;
    }
    void SetInputActionsPerSecond(float value) { actionRepeater.inputActionsPerSecond = value; }
    void UpdateButtonState(bool value)
    {
        // Raises the event on a change only, which lets OnFrame call this every frame. A value set
        // from outside lasts until the next OnFrame replaces it.
        if (std::exchange(buttonState, value) != value)
            onButtonChanged.Raise(value);
    }

    void OnStart() override { interactableController.Initialize(object); }
    void OnEnable() override
    {
        // Takes over the present state and announces it even if it is unchanged, so that listeners
        // start in step with the button. A button already held does not raise onButtonDown here.
        buttonState = Vinput::GetButton(playerId, ButtonName());
        onButtonChanged.Raise(buttonState);
    }
    void OnFrame() override
    {
        const bool isInteractable = interactableController.IsInteractable();
        if (isInteractable && Vinput::GetButtonDown(playerId, ButtonName()))
            onButtonDown.Raise();
        if (isInteractable && Vinput::GetButtonUp(playerId, ButtonName()))
            onButtonUp.Raise();
        // Losing interactability counts as letting go: the state turns false and onButtonChanged
        // tells of it, while onButtonDown and onButtonUp stay silent until it returns.
        UpdateButtonState(isInteractable && Vinput::GetButton(playerId, ButtonName()));
        // Runs on the filtered state, so the hold time also starts over when interaction is
        // barred. Each repetition is a complete pair of down and up, during which buttonState
        // stays true and onButtonChanged is not raised.
        if (actionRepeater.Update(buttonState)) {
            onButtonDown.Raise();
            onButtonUp.Raise();
        }
    }

private:
    bool buttonState = false;

    DESCRIBE(VinputButtonEventTrigger, Component,
        (playerId, buttonAction, buttonName, actionRepeater, interactableController, onButtonDown, onButtonUp,
            onButtonChanged),
        ((void(int))PlayerId, (void(VinputActionAsset*))ButtonAction, SetButtonAction,
            (void(const std::string&))ButtonName, SetInputActionsPerSecond, UpdateButtonState, ButtonState,
            ActionAsset))
};

/// Toolbox: Recognises a short press.
class VinputButtonTapGesture : public Component
{
public:
    int playerId = 0;
    std::string buttonName = "Jump";
    float maxTapDelay = 0.3f;
    BoundEvent<> recognized;

    int PlayerId() const { return playerId; }
    void PlayerId(int value) { playerId = value; }

    void OnFrame() override
    {
        // Measured in unscaled time, so slow motion or a pause does not stretch the limit. Down at
        // 10.0 and up at 10.25 makes 0.25, which is within 0.3 and counts as a tap.
        if (Vinput::GetButtonDown(playerId, buttonName))
            buttonDownTime = Time::UnscaledNow();
        else if (Vinput::GetButtonUp(playerId, buttonName) &&
            Time::UnscaledNow() - buttonDownTime <= maxTapDelay)
            recognized.Raise();
    }

private:
    // Starts so far in the past that a release whose press was never seen exceeds any ordinary
    // maxTapDelay.
    float buttonDownTime = std::numeric_limits<float>::lowest();

    DESCRIBE(VinputButtonTapGesture, Component, (playerId, buttonName, maxTapDelay, recognized),
        ((void(int))PlayerId))
};

/// An axis of the virtual input as a number, from -1 to 1.
class VinputAxisNumberSync : public NumberBehaviourSyncBase, public IVinputActionAssetSource
{
public:
    Ref<VinputActionAsset> axisAction;
    std::string axisName = "Submit";
    int playerId = 0;
    VinputInteractableController interactableController;

    const std::string& AxisName() const { return VinputName(axisAction, axisName); }
    VinputActionAsset* ActionAsset() const override { return axisAction; }

    using NumberBehaviourSyncBase::MaxValueAsFloat, NumberBehaviourSyncBase::MinValueAsFloat;
    // Overriding this getter would hide the base's other overloads of the name, which the using
    // declaration above keeps reachable.
    float MinValueAsFloat() const override { return -1; }
    void OnStart() override { interactableController.Initialize(object); }

protected:
    float SyncValue() const override
    {
        // While interaction is barred the axis reads as resting at 0 instead of keeping its last
        // value.
        return interactableController.IsInteractable() ? Vinput::GetAxis(playerId, AxisName()) : 0;
    }

    DESCRIBE(VinputAxisNumberSync, NumberBehaviourSyncBase,
        (axisAction, axisName, playerId, interactableController), (ActionAsset))
};

/// Toolbox: Uses an axis as a button that repeats while it is held.
class InputAxisButton : public Component
{
public:
    std::string axisName = "Horizontal";
    // Stays positive for both directions, as invert negates it. With 0.5 and invert set, an axis
    // of -0.7 presses and one of 0.7 does not.
    float pressMinAxisValue = 1;
    bool invert = false;
    float repeatDelay = 0.5f;
    float repeatInterval = 0.2f;
    bool activeByInputModule = true; ///< Only while devices reach the user interface.
    bool useVinput = false;
    BoundEvent<> onPress;
    BoundEvent<> onRelease;
    bool logInfo = false;

    Event<InputAxisButton*> Clicked;

    bool IsPressed() const { return isPressed; }
    void IsPressed(bool value)
    {
        if (std::exchange(isPressed, value) != value)
            value ? OnPressed() : OnReleased();
    }
    // Serves the first press and every repetition alike, so several onPress may come before a
    // single onRelease.
    void OnPressed()
    {
        Clicked.Raise(this);
        onPress.Raise();
    }
    void OnReleased() { onRelease.Raise(); }
    float GetAxis(const std::string& name) const
    {
        return useVinput ? Vinput::GetAxis(name) : Input::Axis(name);
    }

    void OnFrame() override
    {
        const float axis = GetAxis(axisName);
        if (logInfo)
            Log::Info(this, "Input {0} value = {1}", axisName, axis);
        // Becoming inactive counts as a release too, and raises onRelease if the button was
        // pressed.
        IsPressed(IsActive() && (invert ? axis <= -pressMinAxisValue : axis >= pressMinAxisValue));
        if (!isPressed) {
            timeSinceLastClick = 0;
            repeatTimes = 0;
            return;
        }
        timeSinceLastClick += Time::Delta();
        // The first wait is repeatDelay, the later ones repeatInterval: with 0.5 and 0.2,
        // repetitions come at about 0.5, 0.7 and 0.9 seconds. The timer restarts from 0, so time
        // beyond the limit is dropped and a slow frame gives one repetition.
        if (timeSinceLastClick < (repeatTimes == 0 ? repeatDelay : repeatInterval))
            return;
        OnPressed();
        timeSinceLastClick = 0;
        ++repeatTimes;
    }

private:
    bool IsActive() const
    {
        // Without an event system, or with activeByInputModule off, nothing restrains the button.
        // If there is one, it needs a module that is enabled.
        const EventSystem* events = activeByInputModule ? EventSystem::Current() : nullptr;
        const InputModule* module = events ? events->Module() : nullptr;
        return !events || (module && module->Enabled());
    }

    bool isPressed = false;
    float timeSinceLastClick = 0;
    int repeatTimes = 0;

    DESCRIBE(InputAxisButton, Component,
        (axisName, pressMinAxisValue, invert, repeatDelay, repeatInterval, activeByInputModule, useVinput,
            onPress, onRelease, logInfo),
        ((void(bool))IsPressed, OnPressed, OnReleased, GetAxis))
};

}
