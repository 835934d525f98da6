#pragma once
#include "framework/wiring/TransitionManager.h"
#include "game/Game.h"

namespace game {

/// Asks yes or no. Whoever wants to know listens to `Confirmed` and shows it; its buttons call `Confirm`.
class ConfirmPanel : public Component
{
public:
    Event<ConfirmPanel*, bool> Confirmed;

    /// The one beside it, which is added if need be.
    TransitionManager* Transition() const;
    void Confirm(bool yes);

    DESCRIBE(ConfirmPanel, Component, (), (Confirm, Transition))
};

}
