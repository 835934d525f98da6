/*
 * Raises onClick on a pointer click or a submit while usable; Click takes the submit path, so the
 * press is shown too.
 */
#include "engine/ui/widgets/Button.h"

namespace engine {

void Button::OnPointerClick(const Pointer&)
{
    if (EnabledAndActive() && IsInteractable())
        onClick.Raise();
}

void Button::Click()
{
    if (EnabledAndActive() && IsInteractable())
        Notifications::Send<SubmitHandler>(object);
}

void Button::OnSubmit()
{
    if (!EnabledAndActive() || !IsInteractable())
        return;
    ShowPress();
    onClick.Raise();
}

}
