/*
 * Turns pointer and submit input into the clicks and presses of GenericButton, and lets a
 * component demand a second click. Listeners of the raw event hear it first, and the general
 * OnClicked or OnPressed follows if the button was usable.
 */
#include "framework/ui/buttons/ButtonExtended.h"

namespace framework {

void ButtonExtended::OnPointerClick(const Pointer& pointer)
{
    // OnClicked tests the button again, so a listener that makes it unusable here stops the click.
    if (Tell(PointerClicked, pointer))
        OnClicked();
}

void ButtonExtended::OnPointerDown(const Pointer& pointer)
{
    if (Tell(PointerDown, pointer))
        OnPressed();
}

void ButtonExtended::OnSubmit()
{
    if (Tell(Submitted))
        OnClicked();
}

/// Toolbox: Makes the button beside it one that must be clicked twice within a short time.
class GenericButtonClickConfirmer : public Component
{
public:
    float timeOutDelay = 1;
    BoundEvent<> onConfirmStart, onConfirmStop, onConfirmedClick;

    bool IsConfirming() const { return isConfirming; }
    // Restarts the clock even if the state stays the same, but raises an event only on a change.
    void IsConfirming(bool value)
    {
        confirmTimeElapsed = 0;
        if (std::exchange(isConfirming, value) != value)
            (value ? onConfirmStart : onConfirmStop).Raise();
    }

    void OnEnable() override
    {
        if (const Ref<GenericButton> button = Get<GenericButton>())
            button->Clicked.Add(this, &GenericButtonClickConfirmer::OnClicked);
        IsConfirming(false);
    }
    void OnDisable() override
    {
        if (const Ref<GenericButton> button = Get<GenericButton>())
            button->Clicked.Remove(this, &GenericButtonClickConfirmer::OnClicked);
        IsConfirming(false);
    }
    void OnFrame() override
    {
        if (!isConfirming)
            return;
        // Unscaled time lets the wait run out while the game is paused.
        confirmTimeElapsed += Time::UnscaledDelta();
        if (confirmTimeElapsed >= timeOutDelay)
            IsConfirming(false);
    }

private:
    void OnClicked(GenericButton*)
    {
        // Remembered before the event, because a listener may disable this component and reset the
        // state; the second click must not then start a new round.
        const bool isSecond = isConfirming;
        if (isSecond)
            onConfirmedClick.Raise();
        IsConfirming(!isSecond);
    }

    float confirmTimeElapsed = 0;
    bool isConfirming = false;

    DESCRIBE(GenericButtonClickConfirmer, Component,
        (timeOutDelay, onConfirmStart, onConfirmStop, onConfirmedClick), ((void(bool))IsConfirming))
};

}
