#include "game/player/hands/RigidbodyAttacherInput.h"
#include "framework/input/Vinput.h"
#include "game/player/actions/PlayerFocusStrength.h"

namespace game {

using ActionType = RigidbodyAttacherAttachTrigger::ActionType;

void RigidbodyAttacherInput::OnFrame()
{
    const Player* player = MyPlayer();
    if (!player || player->IsExhausted() || !player->Controllable())
        return OnDisable();
    const int id = player->Id();
    if (RigidbodyAttacherAttachTrigger* trigger = AttachTrigger())
        trigger->CurrentAction(WantedAction(id));
    if (Vinput::GetButtonDown(id, ButtonName()))
        lastButtonDownTime = Time::UnscaledNow();
    if (attacher && attacher->AttachedRigidbody() && WantsToDetach(id)) {
        attacher->Detach();
        DetachedByInput.Raise(this);
    }
}

ActionType RigidbodyAttacherInput::WantedAction(int playerId) const
{
    if (!Vinput::GetButton(playerId, ButtonName()) || (focusStrength && !focusStrength->HasGainedFocus()))
        return ActionType::Idle;
    const bool steers = std::ranges::any_of(
        cancelAttachAxisNames, [playerId](const auto& name) { return Vinput::GetAxis(playerId, name) != 0; });
    return steers ? ActionType::Detect : ActionType::Attach;
}

bool RigidbodyAttacherInput::WantsToDetach(int playerId) const
{
    if (!detachButtonName.empty() && Vinput::GetButtonDown(playerId, detachButtonName))
        return true;
    return detachByTap && Vinput::GetButtonUp(playerId, ButtonName()) &&
        Time::UnscaledNow() - lastButtonDownTime <= detachTapMaxDelay;
}

void RigidbodyAttacherInput::OnDisable()
{
    if (RigidbodyAttacherAttachTrigger* trigger = AttachTrigger())
        trigger->CurrentAction(ActionType::Idle);
}

}
