#pragma once
#include "game/player/actions/PlayerAction.h"

namespace game {

/// Knows one of the player's actions: the one that is set, else the one of that kind.
class PlayerActionLocator : public Component
{
public:
    Ref<PlayerAction> action;
    PlayerActionTypes actionType = PlayerActionTypes::Dash;

    PlayerAction* Action() const
    {
        if (!action && !found)
            found = PlayerAction::FindAction(actionType, transform);
        return action ? action : found;
    }

    void OnAuthored() override
    {
        if (!action)
            action = GetAbove<PlayerAction>();
    }

private:
    mutable Ref<PlayerAction> found;

    DESCRIBE(PlayerActionLocator, Component, (action, actionType))
};

}
