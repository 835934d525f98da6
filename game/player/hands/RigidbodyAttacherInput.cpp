/*
 * Turns the player's buttons into grabbing and letting go. Each frame it tells the attach trigger
 * whether to idle, detect or attach, notes when the button went down and when the hand was last
 * empty, and judges from these times whether a tap means letting go. A wish to let go is kept in
 * letsGoSince across frames, so that the hand can finish setting the thing down first.
 */
#include "game/player/hands/RigidbodyAttacherInput.h"
#include "framework/input/Vinput.h"
#include "game/entities/GameEntity.h"
#include "game/player/actions/PlayerFocusStrength.h"
#include "game/player/limbs/PlayerRigidbodyAttractToDirInput.h"

namespace game {

using ActionType = RigidbodyAttacherAttachTrigger::ActionType;

void RigidbodyAttacherInput::OnFrame()
{
    const Player* player = MyPlayer();
    // Only the trigger goes idle here, and what is held stays held.
    if (!player || player->IsExhausted() || !player->Controllable())
        return OnDisable();
    const int id = player->Id();
    if (RigidbodyAttacherAttachTrigger* trigger = AttachTrigger())
        trigger->CurrentAction(WantedAction(id));
    if (Vinput::GetButtonDown(id, ButtonName()))
        lastButtonDownTime = Time::UnscaledNow();
    const bool isFull = attacher && attacher->AttachedRigidbody(), isTold = isFull && WantsToDetach(id);
    if (!isFull)
        lastEmptyTime = Time::UnscaledNow();
    // Read before letsGoSince is set below, so it is true only for a second wish, which ends the
    // waiting at once.
    const bool isToldAgain = isTold && letsGoSince;
    if (!isFull)
        letsGoSince.reset();
    else if (isTold && !letsGoSince)
        letsGoSince = Time::Now();
    if (letsGoSince && (isToldAgain || !SetsDownFirst())) {
        letsGoSince.reset();
        LetGo();
        DetachedByInput.Raise(this);
    }
}

bool RigidbodyAttacherInput::SetsDownFirst() const
{
    constexpr float patience = 3;
    const Ref<PlayerRigidbodyAttractToDirInput> hand = Get<PlayerRigidbodyAttractToDirInput>();
    // Needs letsGoSince to be set, which OnFrame checks first. After 3 seconds the thing is let go
    // even if it isn't down yet.
    return hand && hand->IsSettingDown() && Time::Now() - *letsGoSince < patience;
}

// What was held still lies still, or it would roll off the table.
void RigidbodyAttacherInput::LetGo()
{
    constexpr float thrown = 0.6f;
    // Fetched before Detach, after which the attacher no longer knows it.
    Rigidbody* thing = attacher->AttachedRigidbody();
    const bool isStill = thing->Velocity().Length() < thrown;
    attacher->Detach();
    const Ref<PlayerRigidbodyAttractToDirInput> hand = Get<PlayerRigidbodyAttractToDirInput>();
    if (GameEntity* entity = GameEntity::GetFrom(thing); entity && hand)
        hand->NoticeLetGo(*entity);
    if (isStill) {
        thing->Velocity({});
        thing->AngularVelocity({});
    }
}

ActionType RigidbodyAttacherInput::WantedAction(int playerId) const
{
    const Ref<PlayerRigidbodyAttractToDirInput> hand = Get<PlayerRigidbodyAttractToDirInput>();
    const bool isPressed = Vinput::GetButton(playerId, ButtonName()) || (hand && hand->AttractButton());
    if (!isPressed || (focusStrength && !focusStrength->HasGainedFocus()))
        return ActionType::Idle;
    const bool steers = std::ranges::any_of(
        cancelAttachAxisNames, [playerId](const auto& name) { return Vinput::GetAxis(playerId, name) != 0; });
    // Detect keeps sensing what is near, but the trigger drops its target and the grab has to
    // start anew.
    return steers || (hand && !hand->IsSure()) ? ActionType::Detect : ActionType::Attach;
}

bool RigidbodyAttacherInput::WantsToDetach(int playerId) const
{
    if (!detachButtonName.empty() && Vinput::GetButtonDown(playerId, detachButtonName))
        return true;
    // Who taps again and again hasn't seen yet that he has it. Who sent the hand for it was on his way to the
    // button to have it taken.
    const Ref<PlayerRigidbodyAttractToDirInput> hand = Get<PlayerRigidbodyAttractToDirInput>();
    // With the hand last empty at 10.0, a press at 10.3 is ignored and one at 10.5 counts, unless
    // the thing was fetched. The press that did the grabbing came before the hand was full, so its
    // release doesn't let go.
    const float notice = hand && hand->HasFetched() ? 1 : 0.4f;
    // The button has come up at some time since the last frame.
    const float upTime = Time::UnscaledNow() - Time::UnscaledDelta();
    return detachByTap && Vinput::GetButtonUp(playerId, ButtonName()) &&
        upTime - lastButtonDownTime <= detachTapMaxDelay && lastButtonDownTime - lastEmptyTime > notice;
}

void RigidbodyAttacherInput::OnDisable()
{
    if (RigidbodyAttacherAttachTrigger* trigger = AttachTrigger())
        trigger->CurrentAction(ActionType::Idle);
}

}
