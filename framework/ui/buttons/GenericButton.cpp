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
    Clicked.Raise(this);
}

}
