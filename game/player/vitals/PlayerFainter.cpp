/*
 * Gathers strain into whole faint points, knocks the man out when they are full and counts the
 * player's input until he comes round. Strain, hurt and direct calls to Faint all end in full
 * points, and the listener on their change takes control away and announces the faint. After each
 * frame of play he either gathers points or works on recovering, depending on whether he has
 * fainted. Recovery has two stages, a delay and then input, both emptied when a faint starts.
 */
#include "game/player/vitals/PlayerFainter.h"
#include "framework/input/Vinput.h"
#include "game/flow/GameDirector.h"
#include "game/flow/GameSceneController.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/Player.h"
#include "game/player/actions/PlayerAction.h"

namespace game {

void PlayerFainter::Faint()
{
    if (faintPoints)
        faintPoints->SetValueToMax();
}

// The points go to 0 first, because while they are full he counts as fainted and OnAfterFrame
// would take control away again.
void PlayerFainter::RecoverFromFaint()
{
    IntBehaviour::Set(faintPoints, 0);
    // The mission may have ended while he was out.
    if (player && GameDirector::InstanceCurrentStateType() == GameDirectorStateType::DoMission)
        player->Controllable(true);
    if (delayRecoverTimer)
        delayRecoverTimer->SetValueToMin();
    reason = Reasons::Inside;
    FaintEnded.Raise(this);
    onRecover.Raise();
}

void PlayerFainter::OnAuthored()
{
    if (faintPoints)
        return;
    faintPoints = object->Add<IntBehaviour>();
    faintPoints->maxValue = 10;
}

void PlayerFainter::OnEnable()
{
    player = GetAbove<Player>();
    if (player && player->Sleeper())
        player->Sleeper()->SleepnessAsIntChanged.Add(this, &PlayerFainter::OnSleepnessAsIntChanged);
    if (faintPoints)
        faintPoints->ValueChanged.Add(this, &PlayerFainter::OnFaintPointsChanged);
}

void PlayerFainter::OnDisable()
{
    if (player && player->Sleeper())
        player->Sleeper()->SleepnessAsIntChanged.Remove(this, &PlayerFainter::OnSleepnessAsIntChanged);
    if (faintPoints)
        faintPoints->ValueChanged.Remove(this, &PlayerFainter::OnFaintPointsChanged);
}

void PlayerFainter::OnSleepnessAsIntChanged(
    PlayerSleeper*, const PlayerSleeper::SleepnessChangeEventData& data)
{
    // While he is out, further hits change neither the reason nor the recovery under way.
    if (!data.success || data.amount <= 0 || IsFainted())
        return;
    // Set before Faint, so that whoever hears FaintStarted can already read it.
    reason = data.reason;
    Faint();
}

void PlayerFainter::OnFaintPointsChanged(IntBehaviour*, int)
{
    if (!IsFainted())
        return;
    if (player)
        player->Controllable(false);
    for (FloatBehaviour* count : {delayRecoverTimer.Get(), recoverInputTimes.Get()})
        if (count)
            count->SetValueToMin();
    FaintStarted.Raise(this);
}

void PlayerFainter::OnAfterFrame()
{
    // The end of a pause or the start of a mission hands him to the player without asking how he is.
    if (player && IsFainted() && player->Controllable())
        player->Controllable(false);
    const bool isPlayed =
        GameSceneController::InstanceCurrentStateType() == GameSceneController::StateTypes::Game;
    if (isPlayed && player && !player->IsDead() && faintPoints) {
        if (!IsFainted())
            GatherPoints();
        else if (canRecoverFromFaint)
            WaitForRecovery();
    }
    // Cleared on every frame, played or not, so a lasting outside strain has to be set anew each
    // time.
    externalFaintPps = 0;
}

// Strains add up, so a charging action and a hard sideways walk make 2 points a second at the
// defaults. Refreshing can silence these two but not the outside rate. A sum of 0 means recovery,
// given as a negative rate. The caller has checked `player`.
float PlayerFainter::CurrentFaintPps() const
{
    float rate = externalFaintPps;
    if (!player->IsRefreshing() || !stopFaintChargeOnRefreshing) {
        if (std::ranges::any_of(
                faintChargeActions, [](const auto& action) { return action && action->IsCharging(); }))
            rate += actionChargeFaintPps;
        if (player->Walker() && std::abs(player->Walker()->SidewardStrength()) > 0.5f)
            rate += sideWalkFaintPps;
    }
    return rate != 0 ? rate : -faintRecoverPps;
}

// The points are whole numbers, so fractions wait in faintPointProgress. At 1 point a second and
// frames of 0.02 seconds, about 50 frames make a point, and what exceeds it is carried over.
void PlayerFainter::GatherPoints()
{
    const float rate = CurrentFaintPps();
    // Turning from strain to recovery, or back, drops the fraction gathered the other way.
    if (faintPointProgress * rate < 0)
        faintPointProgress = 0;
    faintPointProgress += rate * Time::Delta();
    if (std::abs(faintPointProgress) < 1)
        return;
    const float point = Sign(faintPointProgress);
    faintPointProgress -= point;
    faintPoints->Add(point);
}

void PlayerFainter::WaitForRecovery()
{
    if (delayRecoverTimer && !delayRecoverTimer->ValueReachedMax()) {
        delayRecoverTimer->Add(Time::Delta());
        if (!delayRecoverTimer->ValueReachedMax())
            return;
        // Reached only in the frame that fills the timer, so it is raised once per faint, and
        // input counts from this same frame on.
        FaintRecoverReady.Raise(this);
    }
    const int id = player->Id();
    const bool isPushed = std::ranges::any_of(
        recoverAxisNames, [id](const auto& name) { return Vinput::GetAxis(id, name) != 0; });
    const bool wasPushed = std::exchange(hasRecoverAxisInputLastFrame, isPushed);
    const bool isPressed = std::ranges::any_of(
        recoverButtonNames, [id](const auto& name) { return Vinput::GetButtonDown(id, name); });
    // Holding an axis counts once, and he has to let go and push again for the next nudge. Buttons
    // count on the press.
    const bool isNudged = isPressed || (isPushed && !wasPushed);
    if (recoverInputTimes)
        recoverInputTimes->Add(isNudged + recoverPps * Time::Delta());
    // Without a counter he comes round as soon as the delay is over.
    if (!recoverInputTimes || recoverInputTimes->ValueReachedMax())
        RecoverFromFaint();
}

}
