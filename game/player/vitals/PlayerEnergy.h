#pragma once
#include "framework/values/NumberStack.h"
#include "framework/values/StoredNumbers.h"
#include "game/player/Player.h"
#include "game/player/vitals/PlayerScore.h"

namespace game {

class Life;
class LifeDamager;

/// What is left of the player's strength. Straining costs it and rest brings it back; at nothing he is
/// exhausted, until something wakes him.
class PlayerEnergy : public Component
{
public:
    /// What counts as rest.
    enum class IdleType
    {
        NoPlayerMovement = 0,
        NoEnergyLost = 1
    };

    Ref<FloatBehaviour> energy;
    NumberScaler energyScale; ///< Of its maximum.
    Ref<BoolBehaviour> isExhausted;
    Ref<BoolBehaviour> isDeeplyExhausted; ///< Below nothing, where the energy may go so far.
    Ref<BoolBehaviour> isIdleCharging;
    Ref<FloatBehaviour> idleChargeStrength;
    IdleType idleType = IdleType::NoPlayerMovement;
    float idleChargeMaxPps = 0.1f; ///< Points per second, here and below.
    float idleChargeFadeInTime = 2;
    float noTurningDashChargeScale = 0.1f; ///< Going straight is so much of a rest.
    float energyLostDelayToIdle = 0.1f;
    bool energyChargeWhenFainted = true;
    float idleChargeDelay = 1;
    float exhaustedIdleChargeDelay = 5; ///< In its place while nothing at all is left.
    float energyChargePerHappy = 0.2f;
    float energyChargePerWealth = 0.2f;
    std::vector<Ref<LifeDamager>> energyChargeLifeDamagers;
    float energyChargePerLifeDamage = 0.2f;
    float defaultEnergyChargeAmount = 0.2f;
    float rollEnergyPps = 0.05f;
    float dashTurningPps = 0.05f;
    std::vector<std::string> cancelRechargeInputAxises, cancelRechargeInputButtons;

    bool IsExhausted() const { return BoolBehaviour::Get(isExhausted, false); }
    bool IsDeeplyExhausted() const { return BoolBehaviour::Get(isDeeplyExhausted, false); }
    /// Only so tired that he sleeps where he is.
    bool IsNapExhausted() const { return IsExhausted() && !IsDeeplyExhausted(); }
    float CurrentIdleChargeDelay() const;
    float IdleChargeFadeInTime() const { return idleChargeFadeInTime; }
    void IdleChargeFadeInTime(float value) { idleChargeFadeInTime = value; }

    /// An invincible player loses nothing, unless that is to be ignored.
    void ChangeEnergyBy(float amount, bool ignoreInvincible = false);
    void RechargeEnergy() { ChangeEnergyBy(defaultEnergyChargeAmount); }
    void RechargeEnergy(float amount) { ChangeEnergyBy(amount); }
    void LoseEnergy(float amountLoss) { ChangeEnergyBy(-amountLoss); }
    void RecoverFromExhausted();
    void UpdateIsExhausted();

    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    template<class Change>
    void Listen(const Change& change);
    void ScaleMaximum();
    void PayForMoving();
    bool HasCancelInput() const;
    float RestFactor() const;
    void Rest(float factor);
    void OnEnergyChanged(NumberBehaviour*, float amount);
    void OnScoreChanged(PlayerScore*, PlayerScore::ScoreType type, int change);
    void OnDamageApplied(LifeDamager*, Life*, float amount, bool success);

    Ref<Player> player;
    float defaultMaxEnergy = 2;
    bool isResting = false;
    float lastIdleChargeStartTime = 0, lastEnergyLostTime = 0;

    DESCRIBE(PlayerEnergy, Component,
        (energy, energyScale, isExhausted, isDeeplyExhausted, isIdleCharging, idleChargeStrength, idleType,
            idleChargeMaxPps, idleChargeFadeInTime, noTurningDashChargeScale, energyLostDelayToIdle,
            energyChargeWhenFainted, idleChargeDelay, exhaustedIdleChargeDelay, energyChargePerHappy,
            energyChargePerWealth, energyChargeLifeDamagers, energyChargePerLifeDamage,
            defaultEnergyChargeAmount, rollEnergyPps, dashTurningPps, cancelRechargeInputAxises,
            cancelRechargeInputButtons),
        ((void())RechargeEnergy, (void(float))RechargeEnergy, LoseEnergy, RecoverFromExhausted,
            UpdateIsExhausted, (void(float))IdleChargeFadeInTime, IsNapExhausted, CurrentIdleChargeDelay))
};
DESCRIBE_ENUM(PlayerEnergy::IdleType, NoPlayerMovement, NoEnergyLost)

}
