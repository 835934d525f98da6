#pragma once
#include "game/entities/GameEntity.h"

namespace game {

/// What the prop placer tells a prop that it puts down.
class GameEntityPropPlacerInteractions
{
public:
    Event<GameEntity*, bool> Placed;         ///< With whether the player has yet to confirm it.
    Event<GameEntity*, bool> PlaceConfirmed; ///< With his answer.

    explicit GameEntityPropPlacerInteractions(GameEntity* myEntity) : myEntity(myEntity) {}

    void OnPlaced(bool needConfirm)
    {
        Placed.Raise(myEntity, needConfirm);
        lastPlacedTime = Time::UnscaledNow();
    }
    void OnPlaceConfirmed(bool result) { PlaceConfirmed.Raise(myEntity, result); }
    bool IsNewlyPlaced() const { return Time::UnscaledNow() - lastPlacedTime < newlyPlacedSeconds; }

private:
    static constexpr float newlyPlacedSeconds = 0.5f;

    const Ref<GameEntity> myEntity;
    float lastPlacedTime = -100;
};

}
