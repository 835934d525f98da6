/*
 * Links a GenericButton to its surroundings: virtual input can click it, and its events are passed
 * on to scenes and sounds. Input enters through the OnClicked message, so the button's own test of
 * Interactable still applies and its listeners hear it like any other click. The other two
 * components subscribe to Pressed and Clicked and merely react.
 */
#include "framework/input/Vinput.h"
#include "framework/motion/sounds/GlobalAudioPlayer.h"
#include "framework/ui/buttons/GenericButton.h"
#include "framework/ui/menus/Selection.h"

namespace framework {

/// Toolbox: Clicks the button beside it when the player presses a button of the virtual input.
class GenericButtonClickByVinput : public Component
{
public:
    std::string buttonName = "Submit";
    bool activeByUiInput = true; ///< Only while devices reach the user interface.
    bool triggerOnce = true;     ///< Until it is enabled again.

    void OnEnable() override { clickTimes = 0; }
    void OnFrame() override
    {
        // The virtual input is asked last, after the limit of one click and the test for user
        // interface input.
        if ((triggerOnce && clickTimes > 0) || (activeByUiInput && !HasUiInput()) ||
            !Vinput::GetButtonDown(buttonName))
            return;
        Send(object, "OnClicked", Reach::Object, true);
        // Counts messages sent, so one that the button ignored while unusable also uses up
        // triggerOnce.
        ++clickTimes;
    }

private:
    int clickTimes = 0;

    DESCRIBE(GenericButtonClickByVinput, Component, (buttonName, activeByUiInput, triggerOnce))
};

/// Toolbox: Tells scenes when a button is pressed and clicked.
class GenericButtonEventTrigger : public Component
{
public:
    Ref<GenericButton> button;
    BoundEvent<> pressed;
    BoundEvent<> clicked;

    void OnEnable() override
    {
        // Without a button it logs and subscribes to nothing, and OnDisable makes the same test.
        if (!button) {
            Log::Info(this, "{0}.button is null!", *this);
            return;
        }
        button->Pressed.Add(this, &GenericButtonEventTrigger::OnPressed);
        button->Clicked.Add(this, &GenericButtonEventTrigger::OnClicked);
    }
    void OnDisable() override
    {
        if (!button)
            return;
        // Undoes what OnEnable added, so enabling it again does not make each event arrive twice.
        button->Pressed.Remove(this, &GenericButtonEventTrigger::OnPressed);
        button->Clicked.Remove(this, &GenericButtonEventTrigger::OnClicked);
    }
    void OnAuthored() override
    {
        // A button found below takes precedence over one found above.
        button = GetBelow<GenericButton>();
        if (!button)
            button = GetAbove<GenericButton>();
    }

private:
    void OnPressed(GenericButton*) { pressed.Raise(); }
    void OnClicked(GenericButton*) { clicked.Raise(); }

    DESCRIBE(GenericButtonEventTrigger, Component, (button, pressed, clicked))
};

/// Toolbox: The sounds of the button beside it.
class GenericButtonSound : public Component
{
public:
    AudioClipSetting press;
    AudioClipSetting click;

    void OnCreate() override
    {
        const Ref<GenericButton> button = Get<GenericButton>();
        button->Pressed.Add(this, &GenericButtonSound::OnPressed);
        button->Clicked.Add(this, &GenericButtonSound::OnClicked);
    }

private:
    void OnPressed(GenericButton*) { PlaySound(press); }
    void OnClicked(GenericButton*) { PlaySound(click); }
    void PlaySound(const AudioClipSetting& sound) const
    {
        // Looked up at each sound, so an audio source added later is used. Without one the global
        // player takes over.
        const Ref<AudioSource> own = Get<AudioSource>();
        PlayOneShot(own ? own.Get() : GlobalSoundPlayer::Audio(), sound);
    }

    DESCRIBE(GenericButtonSound, Component, (press, click))
};

}
