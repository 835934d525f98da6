/*
 * Turns the state of the button into calls on the dash. OnFrame asks ShouldCancelAndStop first,
 * then the milder ShouldCancel, and goes on to Charge when both say no. The milder one ends just a
 * charge, the stronger one also a dash under way.
 */
#include "game/player/actions/PlayerActionDashInput.h"
#include "framework/input/Vinput.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/Player.h"

namespace game {

void PlayerActionDashInput::OnStart() { player = GetAbove<Player>(); }

void PlayerActionDashInput::OnFrame()
{
    if (!dash || !player || !player->Walker())
        return;
    // Stays set until Charge sees the button up, so a button held since before he could be steered
    // starts no charge when control returns.
    isFromBefore = isFromBefore || !player->Controllable();
    const float sideward = player->Walker()->SidewardStrength();
    const bool cancelAndStop = ShouldCancelAndStop();
    if (!cancelAndStop && !ShouldCancel(sideward))
        Charge();
    else if (dash->IsCharging())
        dash->ChargeCancel();
    // With the default flags, a sideward strength of 0.05 calls off a charge but leaves a running
    // dash alone; above 0.1 the dash stops too.
    if ((cancelAndStop || (stopActionBySideward && std::abs(sideward) > 0.1f)) && dash->IsDoingAction())
        dash->StopAtion();
}

bool PlayerActionDashInput::ShouldCancel(float sideward) const
{
    return (!cancelAxisInputName.empty() && Vinput::GetAxis(player->Id(), cancelAxisInputName) != 0) ||
        (cancelChargeBySideward && sideward != 0) || (cancelChargeByEnergyExhausted && player->IsExhausted());
}

bool PlayerActionDashInput::ShouldCancelAndStop() const
{
    return std::any_of(actionResponses.begin(), actionResponses.end(),
               [](const ActionResponse& response) { return response.Cancels(); }) ||
        player->InState(PlayerStateTypes::Fainted) || !player->Controllable() ||
        (cancelByGrounDetector && cancelByGrounDetector->GroundStrength() <= groundStrengthToCancel);
}

void PlayerActionDashInput::Charge()
{
    const bool isHeld = Vinput::GetButton(player->Id(), buttonName);
    isFromBefore = isFromBefore && isHeld;
    if (isHeld && !isFromBefore && !dash->IsCharging())
        dash->ChargeStart();
    else if (!isHeld && dash->IsCharging() && dash->ChargeTimeElapsed() >= MinChargeInputTimeScaled())
        dash->Action();
}

void PlayerActionDashInput::OnDisable()
{
    if (dash)
        dash->CancelAndStop();
}

}
