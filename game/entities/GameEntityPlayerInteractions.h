#pragma once
#include "game/entities/GameEntity.h"

namespace game {

class PlayerObjectPicker;

/// What players do to a prop: whether it is held, and whether it is being kicked.
class GameEntityPlayerInteractions
{
public:
    Event<GameEntity*, PlayerObjectPicker*> Picked, Dropped; ///< Once for each hand.
    Event<GameEntity*> PickStateChanged;                     ///< After the first hand and after the last.

    explicit GameEntityPlayerInteractions(GameEntity* myEntity) : myEntity(myEntity) {}

    bool HasPicked() const { return hasPicked; }
    void HasPicked(bool value);
    /// As it was at the first question of the frame.
    bool IsBeingKicked();

    // For a hand, once its player's list of held props is up to date.
    void OnPicked(PlayerObjectPicker* picker);
    void OnDropped(PlayerObjectPicker* picker);

private:
    void UpdateHasPicked();

    Ref<GameEntity> myEntity;
    int lastUpdateFrame = -1;
    bool hasPicked = false;
    bool isKicking = false;
};

}
