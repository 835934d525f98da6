#pragma once
#include "framework/values/SmoothValues.h"
#include "framework/values/StoredNumbers.h"
#include "game/player/PlayerFinder.h"

namespace game {

/// Toolbox: A number that moves softly to what the player's state asks for, and to 0 while no state does.
class FloatValueByPlayerStates : public FloatBehaviour
{
public:
    struct ValueByPlayerState
    {
        PlayerStateTypes state = PlayerStateTypes::Idle;
        float value = 1;

        DESCRIBE(ValueByPlayerState, void, (state, value))
    };

    SmoothFloat smoothValue{0.1f, 0.2f, 0, 5, 0};
    std::vector<ValueByPlayerState> valueByStates; ///< The first one that holds counts.
    Ref<Player> targetPlayer;
    PlayerFinder playerFinder;

    Player* TargetPlayer() { return targetPlayer ? targetPlayer.Get() : playerFinder.Find(transform); }
    void TargetPlayer(Player* value) { targetPlayer = value; }

    void OnEnable() override { smoothValue.Value(Value()); }
    void OnFrame() override;

private:
    DESCRIBE(FloatValueByPlayerStates, FloatBehaviour,
        (smoothValue, valueByStates, targetPlayer, playerFinder), ((void(Player*))TargetPlayer))
};

}
