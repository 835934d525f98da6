/*
 * Runs a move that is charged and then let go. ChargeStart raises a flag, OnFrame adds up the
 * time, and Action either cancels a charge that is too short or starts the DoAction routine of the
 * subclass. The charge time outlives the release, so Energy and Strength can still be read while
 * the move runs. OnActionEnded closes a run and fills the cooldown, which OnFrame then counts
 * down.
 */
#include "game/player/actions/PlayerAction.h"
#include "game/player/PlayerFinder.h"
#include "game/player/actions/PlayerActionDash.h"
#include "game/player/actions/PlayerActionShock.h"

namespace game {

Player* PlayerAction::MyPlayer() const
{
    if (!myPlayer)
        myPlayer = GetAbove<Player>();
    return myPlayer;
}

PlayerAction* PlayerAction::FindAction(PlayerActionTypes actionType, const Transform* transform)
{
    const Player* player = PlayerFinder().Find(transform);
    if (!player)
        return nullptr;
    if (actionType == PlayerActionTypes::Shock)
        return player->ShockAction();
    return player->DashAction();
}

void PlayerAction::IsCharging(bool value)
{
    // Going from off to on resets the time; setting true again keeps what has been charged so far.
    if (std::exchange(isCharging, value) != value && value)
        chargeTimeElapsed = 0;
}

void PlayerAction::ChargeTimeElapsed(float value)
{
    chargeTimeElapsed = Clamp(value, 0, maxChargeProgressScale.Value() * ChargeTime());
}

float PlayerAction::ChargeProgress() const
{
    const float time = ChargeTime();
    return Clamp(time > 0 ? chargeTimeElapsed / time : 1, 0, maxChargeProgressScale.Value());
}

void PlayerAction::ChargeProgress(float value)
{
    ChargeTimeElapsed(Clamp(value, 0, maxChargeProgressScale.Value()) * ChargeTime());
}

float PlayerAction::Energy() const
{
    // With a minimum of 0.1 and a full charge of 1, 0.55 seconds give (0.55 - 0.1) / 0.9 = 0.5.
    return ChargeTime() > 0 ? InverseLerp(ActionMinChargeTime(), ChargeTime(), chargeTimeElapsed) : 1;
}

void PlayerAction::ChargeStart()
{
    if ((isDoingAction && !canInterrupt) || IsCoolingDown())
        return;
    IsCharging(true);
    OnChargeStarted();
}

void PlayerAction::ChargeCancel()
{
    isCharging = false;
    chargeTimeElapsed = 0;
    ChargeCanceled.Raise(this);
}

void PlayerAction::Action()
{
    if (isDoingAction || IsCoolingDown()) {
        if (!canInterrupt)
            return;
        // The old run is closed first, so listeners hear its Ended before the Started of the new
        // one.
        StopRoutine("DoAction");
        OnActionEnded();
    }
    if (ChargeTime() > 0 && chargeTimeElapsed < ActionMinChargeTime())
        return ChargeCancel();
    isCharging = false;
    isDoingAction = true;
    Started.Raise(this, ChargeProgress());
    RestartRoutine("DoAction", DoAction());
}

void PlayerAction::StopAtion()
{
    isDoingAction = false;
    StopRoutine("DoAction");
    OnActionEnded();
}

void PlayerAction::CancelAndStop()
{
    // ChargeCancel and StopAtion raise their events unconditionally, so these checks keep an idle
    // action silent.
    if (isCharging)
        ChargeCancel();
    if (isDoingAction)
        StopAtion();
}

void PlayerAction::OnActionEnded()
{
    isDoingAction = false;
    Ended.Raise(this);
    if (coolDownTime)
        coolDownTime->SetValueToMax();
}

void PlayerAction::OnFrame()
{
    if (isCharging) {
        const float before = ChargeProgress();
        ChargeTimeElapsed(chargeTimeElapsed + Time::Delta());
        // Once the charge rests at its maximum the progress no longer changes, and the event stays
        // quiet.
        if (const float now = ChargeProgress(); now != before)
            ChargeProgressUpdated.Raise(this, now);
    }
    if (IsCoolingDown())
        coolDownTime->Subtract(Time::Delta());
}

}
