#pragma once
#include "engine/ui/widgets/Selectable.h"

namespace engine {

/// Does something when it is clicked, or submitted by key or pad.
class Button : public Selectable, public ClickHandler, public SubmitHandler
{
public:
    BoundEvent<> onClick;

    /// As if the player had clicked it; code that wants no looks raises the event itself.
    void Click();

    void OnPointerClick(const Pointer&) override;
    void OnSubmit() override;

    DESCRIBE(Button, Selectable, (onClick), (Click))
};

}
