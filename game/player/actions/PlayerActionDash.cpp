/*
 * Moves the walker ahead in physics steps for as long as a charge has earned. SetUpDash turns
 * strength into speed, turning and duration; StepDash then advances the clock, finds the phase,
 * applies the brake and moves him. Braking and recharging change the stored charge time and derive
 * the same values anew, so strength stays their source during the dash. The elapsed time and
 * charge of the last dash are kept after it ends, so that a charge begun on the way can continue
 * it.
 */
#include "game/player/actions/PlayerActionDash.h"
#include "engine/ui/Gui.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/Player.h"

namespace game {

void PlayerActionDash::DashPhase::UpdateTweenersTimeByTotalDashTime(float total)
{
    // With a share of 0.2 and a scale of 1, a dash of 4 seconds gives 0.8; one of 10 seconds would
    // give 2 but is cut to a maximum of 1.
    const float time = std::min(maxDurationTime, durationPercent * total * durationScaler.Value());
    speedStrengthTweener.time = turnSpeedScaleStrengthTweener.time = time;
}

StickyWalker* PlayerActionDash::Walker() const { return MyPlayer() ? MyPlayer()->Walker() : nullptr; }

void PlayerActionDash::MoveWalker(float seconds)
{
    if (StickyWalker* walker = Walker())
        walker->Move({0, 0, currentMoveSpeed * seconds});
}

void PlayerActionDash::SetDashParamsByCurrentStrength()
{
    // A full strength of 0 gives the share 0, which means the weakest dash, and avoids the
    // division. With strength 0.5 and the default ranges the share is 0.5: speed 0.55, turn scale
    // 2.5 and, at a time scale of 1, 2.25 seconds.
    const auto share = [strength = Strength()](
                           float full) { return full != 0 ? Clamp01(strength / full) : 0; };
    const float speedShare = share(strengthForMaxSpeedAndTurnSpeed);
    currentMaxTurnSpeedScale = turnSpeedScaleRange.Lerp(speedShare);
    // Kept above zero because StepDash divides by it.
    currentDashDefaultSpeed = std::max(0.001f, speedRange.Lerp(speedShare));
    dashProgressTweener.time = timeRange.Lerp(share(strengthForMaxTime)) * timeRangeScale.Value();
}

Routine PlayerActionDash::DoAction()
{
    SetUpDash();
    while (!dashProgressTweener.IsCompleted()) {
        co_await PhysicsStep();
        // This step may call StopAtion, which stops this very routine; the lines after the loop
        // serve a dash that runs its full time.
        StepDash(Time::PhysicsStep());
    }
    currentMoveSpeed = 0;
    OnActionEnded();
}

void PlayerActionDash::SetUpDash()
{
    // The duration given here is replaced in both branches below, through
    // SetDashParamsByCurrentStrength.
    dashProgressTweener = {0, 1, 1, EaseType::linear};
    if (inheritStrengthIfChargeOnDashing && IsLastChargeOnDashing())
        InheritLastDash();
    else
        SetDashParamsByCurrentStrength();
    // Kept so that a later InheritLastDash can compare it with the new charge.
    lastDashSetupChargeTimeElapsed = ChargeTimeElapsed();
    if (logInfo)
        Log::Info(this, "Dash start, strength = {0:0.00}, duration = {1:0.00}, default speed = {2:0.00}",
            Strength(), dashProgressTweener.time, currentDashDefaultSpeed);

    brakeInput = false;
    currentPhase = 1;
    speedScaleByBrake->value = 1;
    turnSpeedScale->value = currentMaxTurnSpeedScale;
    if (StickyWalker* walker = Walker())
        walker->turnSpeedScaler.AddNumber(turnSpeedScale);
    moveTimeElapsed = 0;
    distanceMoved = 0;
}

void PlayerActionDash::InheritLastDash()
{
    const float newCharge = ChargeTimeElapsed();
    // The larger charge counts, so a short new one can't weaken the dash it continues.
    ChargeTimeElapsed(std::max(lastDashSetupChargeTimeElapsed, newCharge));
    SetDashParamsByCurrentStrength();
    // Still gathering way, he goes on from the same moment, and no time is won back.
    if (lastDashTimeElapsed <= phaseStart.speedStrengthTweener.time) {
        dashProgressTweener.TimeElapsed(lastDashTimeElapsed);
        if (logInfo)
            Log::Info(this, "Last dash is in phase start, cannot recharge time");
        return;
    }
    // What was charged anew winds the dash back by its share of the longest one.
    const float longest = timeRange.max * timeRangeScale.Value();
    // With a charge time of 1 and a longest dash of 4, a new charge of 0.5 wins back 2 seconds: a
    // dash left at 3 goes on from 1.
    const float wonBack = ChargeTime() > 0 ? newCharge * longest / ChargeTime() : longest;
    dashProgressTweener.TimeElapsed(std::max(0.0f, lastDashTimeElapsed - wonBack));
    if (logInfo)
        Log::Info(this, "Inherit time elapsed: {0}, dashProgress = {1:0.00}",
            dashProgressTweener.TimeElapsed(), dashProgressTweener.Progress());
}

void PlayerActionDash::StepDash(float seconds)
{
    dashProgressTweener.TimeElapsed(dashProgressTweener.TimeElapsed() + seconds);
    moveTimeElapsed = dashProgressTweener.TimeElapsed();
    const float total = dashProgressTweener.time;
    // Repeated in each step, since a recharge or the brake may have changed the total.
    phaseStart.UpdateTweenersTimeByTotalDashTime(total);
    phaseStop.UpdateTweenersTimeByTotalDashTime(total);
    Tweener& startSpeed = phaseStart.speedStrengthTweener;
    Tweener& startTurn = phaseStart.turnSpeedScaleStrengthTweener;
    Tweener& stopSpeedTweener = phaseStop.speedStrengthTweener;
    Tweener& stopTurn = phaseStop.turnSpeedScaleStrengthTweener;
    // A total of 4 with 0.8 for each outer phase leaves 2.4 for the middle, which ends at 3.2. If
    // the outer phases fill the whole dash, the middle is 0.
    const float middle = std::max(0.0f, total - startSpeed.time - stopSpeedTweener.time);
    const float middleEnd = startSpeed.time + middle;
    if (freezeAtPhaseStop && moveTimeElapsed > middleEnd && !brakeInput) {
        moveTimeElapsed = middleEnd;
        // The clock is held back too; otherwise it would run out and end the loop in DoAction.
        dashProgressTweener.TimeElapsed(middleEnd);
    }

    float speed, turn;
    if (moveTimeElapsed < startSpeed.time) {
        startSpeed.TimeElapsed(moveTimeElapsed);
        startTurn.TimeElapsed(moveTimeElapsed);
        speed = startSpeed.Value();
        turn = startTurn.Value();
        currentPhase = 1 + startSpeed.Progress();
    } else if (moveTimeElapsed > total - stopSpeedTweener.time) {
        // The tweener works in shares of the default speed, so the stop speed is converted: 0.2 at
        // a default speed of 0.5 becomes 0.4.
        stopSpeedTweener.to = stopSpeed / currentDashDefaultSpeed;
        stopSpeedTweener.TimeElapsed(moveTimeElapsed - middleEnd);
        stopTurn.TimeElapsed(moveTimeElapsed - middleEnd);
        speed = stopSpeedTweener.Value();
        turn = stopTurn.Value();
        currentPhase = 3 + stopSpeedTweener.Progress();
    } else {
        // Blends from where the start phase ends to where the stop phase begins, so speed and
        // turning don't jump at the borders.
        const float way = middle > 0 ? (moveTimeElapsed - startSpeed.time) / middle : 0;
        speed = Lerp(startSpeed.to, stopSpeedTweener.from, way);
        turn = Lerp(startTurn.to, stopTurn.from, way);
        currentPhase = 2 + way;
    }

    // Comes before the speed is worked out, because braking may lower the default speed used in
    // the next line.
    Brake(seconds);
    currentMoveSpeed = speed * currentDashDefaultSpeed + dynamicSpeedOffsetter.Value();
    // The phase limit keeps a slow start from ending the dash; 2.5 is halfway through the middle.
    // The dynamic scale is applied afterwards, so slowing by that scale alone doesn't end it.
    if (currentPhase >= minPhaseToEnableStopSpeed && currentMoveSpeed < stopSpeed) {
        if (logInfo)
            Log::Info(this, "CurrentMoveSpeed = {0:f2} < stopSpeed {1:f2}, StopAction! CurrentPhase= {2:f1}",
                currentMoveSpeed, stopSpeed, currentPhase);
        brakeInput = false;
        // Zeroed before StopAtion, which would otherwise judge by this speed whether to fade out.
        currentMoveSpeed = 0;
        StopAtion();
    } else {
        currentMoveSpeed *= dynamicSpeedScale.Value();
        MoveWalker(seconds);
        distanceMoved += currentMoveSpeed * seconds;
        // Turn strength 0 gives a scale of 1 and strength 1 the full one: with a maximum of 2.5, a
        // strength of 0.5 gives 1.75.
        turnSpeedScale->value =
            (Clamp01(turn) * (currentMaxTurnSpeedScale - 1) + 1) * dynamicTurnSpeedScale.Value();
    }
    lastDashTimeElapsed = moveTimeElapsed;
}

void PlayerActionDash::Brake(float seconds)
{
    if (!brakeInput) {
        speedScaleByBrake->value = 1;
        return;
    }
    // At the default drain, one second of braking costs half a second of charge. The lower
    // strength can also shorten the dash, not just slow it.
    ChargeTimeElapsed(ChargeTimeElapsed() - chargeTimeDrainSpeedOnBrake * seconds);
    SetDashParamsByCurrentStrength();
    speedScaleByBrake->value =
        std::max(0.0f, speedScaleByBrake->value - speedScaleLossSpeedOnBrake * seconds);
}

void PlayerActionDash::RechargeDash(float chargeEnergy, float dashTime)
{
    if (!IsDoingAction())
        return;
    const auto report = [this](const char* when) {
        if (logInfo)
            Log::Info(this,
                "{0} recharge, energy = {1:0.00}, strength = {2:0.00}, progress = {3:0.00}, "
                "time = {4:0.00}",
                when, Energy(), Strength(), dashProgressTweener.Progress(), dashProgressTweener.time);
    };
    report("Before");
    // Energy is measured between the minimum and the full charge, so the gain is too: with times
    // 0.1 and 1, an energy of 0.2 adds 0.18 seconds.
    const float gain = (ChargeTime() - ActionMinChargeTime()) * chargeEnergy;
    ChargeTimeElapsed(Clamp(ChargeTimeElapsed() + gain, 0, ChargeTime()));
    SetDashParamsByCurrentStrength();
    // Winds the dash back, but not past the minimum progress. With a duration of 4 and a dashTime
    // of 2, 3 seconds become 1, while 2 seconds become 0.8 instead of 0. The duration must already
    // be the new one here.
    if (dashProgressTweener.Progress() > rechargeMinDashProgress)
        dashProgressTweener.TimeElapsed(std::max(dashProgressTweener.TimeElapsed() - dashTime,
            rechargeMinDashProgress * dashProgressTweener.time));
    report("After");
    if (chargeEnergy > 0) {
        onRechargeDash.Raise(chargeEnergy);
        OnRecharged(chargeEnergy);
    }
}

void PlayerActionDash::StopAtion()
{
    PlayerAction::StopAtion();
    // The base class leaves the speed as it was, so the fade can start from it. Disabling also
    // leads here through CancelAndStop, and on an inactive object no fade is started.
    if (currentMoveSpeed > stopSpeed && object->ActiveInHierarchy())
        RestartRoutine("FadeOutSpeed", FadeOutSpeed());
}

Routine PlayerActionDash::FadeOutSpeed()
{
    Tweener fade(currentMoveSpeed, stopSpeed, dashStopDuration, EaseType::linear);
    while (!fade.IsCompleted()) {
        co_await PhysicsStep();
        fade.TimeElapsed(fade.TimeElapsed() + Time::PhysicsStep());
        currentMoveSpeed = fade.Value();
        MoveWalker(Time::PhysicsStep());
    }
    currentMoveSpeed = 0;
}

void PlayerActionDash::OnChargeStarted()
{
    // A charge from rest forgets the last dash. One made during a dash keeps those values, which
    // is how IsLastChargeOnDashing tells the two apart.
    if (!IsDoingAction())
        lastDashSetupChargeTimeElapsed = lastDashTimeElapsed = 0;
    else if (!brakeInput)
        StopAtion();
    PlayerAction::OnChargeStarted();
}

void PlayerActionDash::OnActionEnded()
{
    // Done before the base class raises Ended, so listeners find the turning already back to
    // normal.
    RestTurning();
    PlayerAction::OnActionEnded();
}

void PlayerActionDash::OnDisable()
{
    RestTurning();
    PlayerAction::OnDisable();
}

void PlayerActionDash::RestTurning()
{
    currentPhase = 0;
    turnSpeedScale->value = 1;
}

void PlayerActionDash::OnAfterFrame()
{
    BoolBehaviour::Set(isBraking, IsDoingAction() && currentMoveSpeed > 0 && brakeInput);
    // Taken while he charges without a dash running, so the larger charge that InheritLastDash may
    // set doesn't show in it.
    if (!IsDoingAction() && IsCharging())
        chargeProgressWithoutInherit = ChargeProgress();
}

void PlayerActionDash::OnGui()
{
    if (logInfo)
        Gui::Label({0, 0, 400, 100},
            Strings::Format(
                "Dash start, energy = {0:0.00}, strength = {1:0.00}, time = {5:0.00}\n progress = "
                "{2:0.00}, speed = {3:0.00}, distance = {4:0.00}",
                Energy(), Strength(), Progress(), currentMoveSpeed, distanceMoved,
                IsDoingAction() ? dashProgressTweener.time : 0));
}

}
