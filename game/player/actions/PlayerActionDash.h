#pragma once
#include "framework/values/Ranges.h"
#include "framework/wiring/time/Tweener.h"
#include "game/player/actions/PlayerAction.h"

namespace game {

class StickyWalker;

/// The man's way to get on: he shoves himself ahead along the ground, gathers way, holds it and comes to
/// rest. The walker takes each bit of the way in the physics step that follows.
class PlayerActionDash : public PlayerAction
{
public:
    /// How he gathers way, or loses it.
    struct DashPhase
    {
        float durationPercent = 0.2f; ///< Of the whole dash.
        NumberScaler durationScaler;
        float maxDurationTime = 1;
        Tweener speedStrengthTweener{1, 1, 1, EaseType::linear};
        Tweener turnSpeedScaleStrengthTweener{1, 1, 1, EaseType::linear};

        void UpdateTweenersTimeByTotalDashTime(float total);

        DESCRIBE(DashPhase, void,
            (durationPercent, durationScaler, maxDurationTime, speedStrengthTweener,
                turnSpeedScaleStrengthTweener))
    };

    // Each from the weakest to the strongest dash.
    ClampRangeFloat timeRange{{0.5f, 4}};
    NumberScaler timeRangeScale;
    float strengthForMaxTime = 1;
    ClampRangeFloat speedRange{{0.4f, 0.7f}};
    NumberScaler dynamicSpeedScale;
    NumberOffsetter dynamicSpeedOffsetter;
    ClampRangeFloat turnSpeedScaleRange{{1.25f, 3.75f}};
    NumberScaler dynamicTurnSpeedScale;
    float strengthForMaxSpeedAndTurnSpeed = 1;
    DashPhase phaseStart, phaseStop;
    bool freezeAtPhaseStop = false; ///< Goes on at full speed until he brakes.
    float stopSpeed = 0.2f;         ///< Slower than this isn't worth it.
    float minPhaseToEnableStopSpeed = 2.5f;
    float defaultRechargeEnergy = 0.2f;
    float defaultRechargeTime = 2;
    float rechargeMinDashProgress = 0.2f;
    float dashStopDuration = 1;
    Ref<BoolBehaviour> isBraking;
    float chargeTimeDrainSpeedOnBrake = 0.5f;
    float speedScaleLossSpeedOnBrake = 0;
    bool inheritStrengthIfChargeOnDashing = false; ///< A charge made on the way goes on with the old dash.
    BoundEvent<float> onRechargeDash;
    bool logInfo = false;

    Event<PlayerActionDash*, float> Recharged;

    /// Makes speed, turning and duration those of the present strength, also on the way.
    void SetDashParamsByCurrentStrength();
    void RechargeDash() { RechargeDash(defaultRechargeEnergy); }
    void RechargeDash(float chargeEnergy) { RechargeDash(chargeEnergy, defaultRechargeTime); }
    void RechargeDash(float chargeEnergy, float dashTime);
    void OnRecharged(float chargeEnergy) { Recharged.Raise(this, chargeEnergy); }
    /// He comes to rest softly.
    void StopAtion() override;
    void StopActionWithoutSpeedFadeOut() { PlayerAction::StopAtion(); }

    float Progress() const override { return IsDoingAction() ? dashProgressTweener.Progress() : 0; }
    float CurrentMoveSpeed() const { return currentMoveSpeed; }
    float MoveTimeElapsed() const { return moveTimeElapsed; }
    /// From 1 in the start phase, 2 in the middle, 3 in the stop phase to 4 at the end; else 0.
    float CurrentPhase() const { return currentPhase; }
    bool BrakeInput() const { return brakeInput; }
    void BrakeInput(bool value) { brakeInput = value; }
    float ChargeProgressWithoutInherit() const { return chargeProgressWithoutInherit; }
    bool IsLastChargeOnDashing() const
    {
        return lastDashTimeElapsed > 0 || lastDashSetupChargeTimeElapsed > 0;
    }

    void OnStart() override { dynamicSpeedScale.AddNumber(speedScaleByBrake); }
    void OnAfterFrame() override;
    void OnDisable() override;
    void OnGui() override;

protected:
    void OnChargeStarted() override;
    Routine DoAction() override;
    void OnActionEnded() override;

private:
    StickyWalker* Walker() const;
    void MoveWalker(float seconds);
    void SetUpDash();
    void InheritLastDash();
    void StepDash(float seconds);
    void Brake(float seconds);
    Routine FadeOutSpeed();
    void RestTurning();

    Tweener dashProgressTweener;
    NumberStack::Number turnSpeedScale = NumberStack::MakeNumber("Dash Action", 1);
    NumberStack::Number speedScaleByBrake = NumberStack::MakeNumber("Brake", 1);
    float currentDashDefaultSpeed = 1.2f, currentMaxTurnSpeedScale = 1;
    float currentMoveSpeed = 0, moveTimeElapsed = 0, currentPhase = 0, distanceMoved = 0;
    float lastDashSetupChargeTimeElapsed = 0, lastDashTimeElapsed = 0, chargeProgressWithoutInherit = 0;
    bool brakeInput = false;

    DESCRIBE(PlayerActionDash, PlayerAction,
        (timeRange, timeRangeScale, strengthForMaxTime, speedRange, dynamicSpeedScale, dynamicSpeedOffsetter,
            turnSpeedScaleRange, dynamicTurnSpeedScale, strengthForMaxSpeedAndTurnSpeed, phaseStart,
            phaseStop, freezeAtPhaseStop, stopSpeed, minPhaseToEnableStopSpeed, defaultRechargeEnergy,
            defaultRechargeTime, rechargeMinDashProgress, dashStopDuration, isBraking,
            chargeTimeDrainSpeedOnBrake, speedScaleLossSpeedOnBrake, inheritStrengthIfChargeOnDashing,
            onRechargeDash, logInfo),
        ((void())RechargeDash, (void(float))RechargeDash, StopActionWithoutSpeedFadeOut,
            (void(bool))BrakeInput, CurrentMoveSpeed, CurrentPhase, MoveTimeElapsed,
            ChargeProgressWithoutInherit, IsLastChargeOnDashing))
};

}
