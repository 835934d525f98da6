#pragma once
#include "framework/values/StoredNumbers.h"
#include "game/player/Player.h"

namespace game {

/// What is left of the player's strength. At nothing he is exhausted, until something wakes him.
class PlayerEnergy : public Component
{
public:
    Ref<FloatBehaviour> energy;
    Ref<BoolBehaviour> isExhausted;
    Ref<BoolBehaviour> isDeeplyExhausted; ///< Below nothing, where the energy may go so far.

    bool IsExhausted() const { return BoolBehaviour::Get(isExhausted, false); }
    /// Only so tired that he sleeps where he is.
    bool IsNapExhausted() const { return IsExhausted() && !BoolBehaviour::Get(isDeeplyExhausted, false); }

    /// An invincible player loses nothing, unless that is to be ignored.
    void ChangeEnergyBy(float amount, bool ignoreInvincible = false);
    void RechargeEnergy(float amount) { ChangeEnergyBy(amount); }
    void LoseEnergy(float amountLoss) { ChangeEnergyBy(-amountLoss); }
    void RecoverFromExhausted();

    void OnEnable() override { player = GetAbove<Player>(); }
    void OnFrame() override;

private:
    Ref<Player> player;

    DESCRIBE(PlayerEnergy, Component, (energy, isExhausted, isDeeplyExhausted),
        (RechargeEnergy, LoseEnergy, RecoverFromExhausted))
};

}
