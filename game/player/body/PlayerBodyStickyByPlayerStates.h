#pragma once
#include "game/player/body/PlayerBody.h"

namespace game {

/// Lets the man slide off walls when he is exhausted, slowly at first, and cling again when he has woken.
class PlayerBodyStickyByPlayerStates : public Component
{
public:
    bool stickyOnTouchingTreasure = true;
    bool unstickyOnExhausted = true;
    Ref<PlayerBody> body;
    float maxStickyScale = 1;
    // Per second, by the seconds since the change.
    Curve stickyGainSpeedByTime{{0, 10}};
    Curve stickyLossSpeedByTime{{0, 0}, {1, 0.5f}};

    bool IsSticky() const { return isSticky; }
    void IsSticky(bool value);
    float TimeSinceIsStickyChange() const { return Time::Now() - lastIsStickyChangeTime; }
    float MaxStickyScale() const { return maxStickyScale; }
    void MaxStickyScale(float value) { maxStickyScale = Clamp01(value); }
    Player* MyPlayer() const { return player.GetComponentInParent(this); }

    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    bool ShouldStick() const;

    bool isSticky = false;
    float lastIsStickyChangeTime = 0;
    mutable ComponentGetter<Player> player;
    NumberStack::Number scaleByPlayerStates = NumberStack::MakeNumber("player states", 1);

    DESCRIBE(PlayerBodyStickyByPlayerStates, Component,
        (stickyOnTouchingTreasure, unstickyOnExhausted, body, maxStickyScale, stickyGainSpeedByTime,
            stickyLossSpeedByTime),
        ((void(bool))IsSticky, (void(float))MaxStickyScale, TimeSinceIsStickyChange))
};

}
