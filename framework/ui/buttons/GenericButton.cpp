/*
 * Passes presses and clicks on while the button is usable, and keeps a click visible to IsClicked
 * into the next frame.
 */
#include "framework/ui/buttons/GenericButton.h"

namespace framework {

void GenericButton::OnPressed()
{
    if (Interactable())
        Pressed.Raise(this);
}

void GenericButton::OnClicked()
{
    if (!Interactable())
        return;
    clickedFrame = Time::FrameCount();
    if (EnabledAndActive())
        RestartRoutine("ClearIsClicked", ClearIsClicked());
    Clicked.Raise(this);
}

Routine GenericButton::ClearIsClicked() { co_await NextFrame(); }

}
