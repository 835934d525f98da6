#pragma once
#include "framework/values/NumberStack.h"
#include "framework/values/StoredNumbers.h"
#include "game/Game.h"

namespace game {

class Player;

enum class PlayerActionTypes
{
    Dash = 0,
    Shock = 1
};
DESCRIBE_ENUM(PlayerActionTypes, Dash, Shock)

/// A special move: it is charged first, and the longer, the stronger it gets when it is let go.
class PlayerAction : public Component
{
public:
    float chargeTime = 1;             ///< Seconds to a full charge; without any it is always full.
    float actionMinChargeTime = 0.1f; ///< What is let go before comes to nothing.
    NumberScaler chargeTimeScale;     ///< Of both times.
    NumberScaler maxChargeProgressScale;
    Curve energyToStrength{{0, 0}, {1, 1}};
    bool canInterrupt = false; ///< A new charge may cut short what still runs or cools down.
    Ref<FloatBehaviour> coolDownTime;

    Event<PlayerAction*, float> Started; ///< With the progress of the charge.
    Event<PlayerAction*> Ended;
    Event<PlayerAction*> ChargeStarted, ChargeCanceled;
    Event<PlayerAction*, float> ChargeProgressUpdated;

    void ChargeStart();
    void ChargeCancel();
    /// Lets the charge go.
    void Action();
    virtual void StopAtion();
    void CancelAndStop();

    Player* MyPlayer() const;
    static PlayerAction* FindAction(PlayerActionTypes actionType, const Transform* transform);

    bool IsCharging() const { return isCharging; }
    void IsCharging(bool value);
    bool IsDoingAction() const { return isDoingAction; }
    void IsDoingAction(bool value) { isDoingAction = value; }
    /// How far the running action is, 0 to 1.
    virtual float Progress() const = 0;
    /// Whether the charge goes backwards for those who show it.
    virtual bool InverseChargeProgress() const { return false; }

    float ChargeTime() const { return chargeTime * chargeTimeScale.Value(); }
    void ChargeTime(float value) { chargeTime = value; }
    float ActionMinChargeTime() const { return actionMinChargeTime * chargeTimeScale.Value(); }
    void ActionMinChargeTime(float value) { actionMinChargeTime = value; }
    float ChargeTimeElapsed() const { return chargeTimeElapsed; }
    void ChargeTimeElapsed(float value);
    /// 1 for a full charge; more only if the scale of its maximum allows it.
    float ChargeProgress() const;
    void ChargeProgress(float value);
    /// What the charge is worth, 0 to 1. It stays after the charge was let go, for as long as the action
    /// runs.
    float Energy() const;
    float Strength() const { return energyToStrength.Evaluate(Energy()); }
    bool IsCoolingDown() const { return coolDownTime && coolDownTime->Value() > 0; }
    float CoolDownProgress() const { return coolDownTime ? 1 - coolDownTime->Progress() : 1; }

    void OnFrame() override;
    void OnDisable() override { CancelAndStop(); }

protected:
    virtual void OnChargeStarted() { ChargeStarted.Raise(this); }
    /// The work itself, which calls `OnActionEnded` at its end.
    virtual Routine DoAction() = 0;
    virtual void OnActionEnded();

private:
    mutable Ref<Player> myPlayer;
    bool isCharging = false, isDoingAction = false;
    float chargeTimeElapsed = 0;

    DESCRIBE(PlayerAction, Component,
        (chargeTime, actionMinChargeTime, chargeTimeScale, maxChargeProgressScale, energyToStrength,
            canInterrupt, coolDownTime),
        (ChargeStart, ChargeCancel, Action, StopAtion, CancelAndStop, (void(float))ChargeTime,
            (void(float))ActionMinChargeTime, (void(float))ChargeProgress, (void(float))ChargeTimeElapsed,
            Energy, Strength, IsCoolingDown, CoolDownProgress, (bool() const)IsCharging,
            (bool() const)IsDoingAction, Progress, InverseChargeProgress))
};

}
