/*
 * Gives access to the parts of a player, keeps track of his states and switches groups of his
 * objects on and off. Most parts are searched for on first use and then remembered, so code calls
 * the getter before it touches the field. OnFrame works out charging first and idleness second,
 * because the second reads the first. Being enabled puts him into Players, which gives him his
 * number. Changes of idleness and invincibility are announced through events.
 */
#include "game/player/Player.h"
#include "framework/wiring/Singletons.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/entities/sensing/SurfaceDetector.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/PlayerBounds.h"
#include "game/player/PlayerTeleporter.h"
#include "game/player/Players.h"
#include "game/player/actions/PlayerActionDash.h"
#include "game/player/actions/PlayerActionShock.h"
#include "game/player/actions/PlayerFocusStrength.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/body/PlayerWaypointStorage.h"
#include "game/player/face/PlayerFaceController.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/limbs/PlayerFeetController.h"
#include "game/player/rig/PlayerCaterpillarRig.h"
#include "game/player/vitals/PlayerBuffs.h"
#include "game/player/vitals/PlayerEnergy.h"
#include "game/player/vitals/PlayerFainter.h"

namespace game {

namespace {

ObjectInstanceFinder<Player> finder{"Player"};

// The first object speaks for the whole list, and without is the answer for an empty one. A null
// first object counts as off.
bool FirstIsActive(const Player::Objects& objects, bool without)
{
    return objects.empty() ? without : objects[0] && objects[0]->Active();
}

void SwitchObjects(const Player::Objects& objects, bool value)
{
    for (const Ref<SceneObject>& object : objects)
        if (object)
            object->Active(value);
}

}

Player* Player::Instance() { return finder.Instance(); }

// His index in Players::Instances() at the moment of the call, so it shouldn't be kept as a
// lasting name for him.
int Player::Id() const
{
    const auto& players = Players::Instances();
    const auto place = std::find(players.begin(), players.end(), this);
    return place == players.end() ? -1 : static_cast<int>(place - players.begin());
}

// Searches until the part is found and then keeps it. A missing part is searched for again at each
// call, which costs time in code that runs every frame.
template<class T>
T* Player::Part(Ref<T>& known) const
{
    if (!known)
        known = GetBelow<T>(true);
    return known;
}
StickyWalker* Player::Walker() const { return Part(walker); }
PlayerBody* Player::Body() const { return Part(body); }
PlayerCaterpillarRig* Player::CaterpillarRig() const { return Part(caterpillarRig); }
PlayerEnergy* Player::Energy() const { return Part(energy); }
PlayerActionDash* Player::DashAction() const { return Part(dashAction); }
PlayerFocusStrengthManager* Player::FocusStrengthManager() const { return Get<PlayerFocusStrengthManager>(); }
PlayerActionShock* Player::ShockAction() const { return Part(shockAction); }
PlayerFainter* Player::Fainter() const { return Part(fainter); }
PlayerFaceController* Player::Face() const { return Part(face); }
PlayerObjectsPicker* Player::ObjectsPicker() const { return Part(objectsPicker); }
PlayerFeetController* Player::FeetController() const { return Part(feetController); }
PlayerWaypointStorage* Player::WaypointStorage() const { return Part(waypointStorage); }
PlayerBuffs* Player::Buffs() const
{
    if (!buffs)
        buffs = GetBelow<PlayerBuffs>();
    return buffs;
}
SurfaceDetectorsGroup* Player::BodySurfaceDetector() const
{
    // The call to Body() fills the field body, which may then be used directly. The same pattern
    // returns below with the other parts.
    return Body() ? body->Get<SurfaceDetectorsGroup>().Get() : nullptr;
}
PlayerSleeper* Player::Sleeper() const { return Get<PlayerSleeper>(); }
PlayerScore* Player::Score() const { return Get<PlayerScore>(); }
// The class needs the namespace in front, since within Player the bare name means this method.
SeeThroughEffect* Player::SeeThroughEffect() const { return Get<game::SeeThroughEffect>(); }
// This getter and the next two may add a component to the object, although they are const.
PlayerBounds* Player::Bounds() const { return object->GetOrAdd<PlayerBounds>(); }
PlayerTeleporter* Player::Teleporter() const { return object->GetOrAdd<PlayerTeleporter>(); }
HashtagContainer* Player::HashtagRoot() const { return object->GetOrAdd<HashtagContainer>(); }

PlayerEntities& Player::Entities() const
{
    // Built at the first request, as it needs the player it belongs to. Later calls return the
    // same object.
    if (!entities)
        entities.emplace(*this);
    return *entities;
}

const std::vector<Ref<PlayerAction>>& Player::Actions() const
{
    return actions.GetComponentsInChildren(this, true);
}

Vec3 Player::Position() const
{
    // Without a rig, the position of his own transform stands in.
    return CaterpillarRig() ? caterpillarRig->PlayerTopGroundPoint() : transform->Position();
}

Quat Player::Rotation() const { return (Walker() ? walker->transform : transform)->Rotation(); }

bool Player::InState(PlayerStateTypes state) const
{
    switch (state) {
    case PlayerStateTypes::Idle:
        return isIdle;
    case PlayerStateTypes::Charging:
        return isCharging;
    case PlayerStateTypes::Dashing:
        return IsDashing();
    case PlayerStateTypes::Sideward:
        // The sign is the direction and doesn't matter here. Small strengths are ignored: 0.1 is
        // not sideward, -0.2 is. Turning has a higher limit, so 0.4 doesn't count but -0.6 does.
        return Walker() && std::abs(walker->SidewardStrength()) > 0.15f;
    case PlayerStateTypes::Turning:
        return Walker() && std::abs(walker->TurnStrength()) > 0.5f;
    case PlayerStateTypes::Invincible:
        return isInvincible;
    case PlayerStateTypes::Refreshing:
        return isRefreshing;
    case PlayerStateTypes::Fainted:
        return IsFainted();
    }
    // Reached only by a value that no case names.
    return false;
}

bool Player::IsUsingHandsOrFeet() const
{
    return (ObjectsPicker() && objectsPicker->HasAction()) ||
        (FeetController() && feetController->HasAction());
}
bool Player::IsHoldingStill() const
{
    // A nap counts only while no treasure is touched. Without an energy part, being relaxed is the
    // only way.
    return IsRelaxed() || (Energy() && energy->IsNapExhausted() && touchedTreasuresCounter.Count() == 0);
}
bool Player::IsDashing() const { return DashAction() && dashAction->IsDoingAction(); }
bool Player::IsDoingAction() const
{
    for (const Ref<PlayerAction>& action : Actions())
        if (action && action->IsDoingAction())
            return true;
    return false;
}
bool Player::IsExhausted() const { return Energy() && energy->IsExhausted(); }
bool Player::IsFainted() const { return Fainter() && fainter->IsFainted(); }

// Without inputs nobody can control him, so an empty list means false. The other switches take an
// empty list as on, so he counts as physical, visible and not muted.
bool Player::Controllable() const { return FirstIsActive(inputs, false); }
void Player::Controllable(bool value) { SwitchObjects(inputs, value); }
bool Player::IsPhysical() const { return FirstIsActive(physicsSceneObjects, true); }
void Player::IsPhysical(bool value) { SwitchObjects(physicsSceneObjects, value); }
bool Player::IsVisible() const { return FirstIsActive(rendererSceneObjects, true); }
void Player::IsVisible(bool value)
{
    // Gaps are only reported; SwitchObjects skips them and switches the rest.
    if (std::any_of(rendererSceneObjects.begin(), rendererSceneObjects.end(),
            [](const Ref<SceneObject>& object) { return !object; }))
        Log::Warning(this, "The list of renderer objects contains null elements.");
    SwitchObjects(rendererSceneObjects, value);
}
// Turned round in both directions: muted means that the voice objects are off.
bool Player::MuteVoice() const { return !FirstIsActive(voiceSceneObjects, true); }
void Player::MuteVoice(bool value) { SwitchObjects(voiceSceneObjects, !value); }

void Player::Kill()
{
    // onKill is raised only on the change from alive to dead. A second Kill does nothing until
    // IsDead(false) brings him back.
    if (!std::exchange(isDead, true))
        onKill.Raise();
}

void Player::IsInvincible(bool value)
{
    if (std::exchange(isInvincible, value) != value)
        InvincibleStateChanged.Raise(this);
}

void Player::InvincibleForTime(float seconds)
{
    IsInvincible(true);
    // Drops the stop still waiting from an earlier call, so the latest call decides. After 5
    // seconds, and then 2 more asked for one second later, it ends at second 3, not at second 5.
    CancelCalls("StopInvincible");
    CallLater("StopInvincible", seconds);
}

void Player::RefreshingForTime(float seconds)
{
    // Set directly, as refreshing has no event of its own. UpdateIdle reads it in the next frame
    // update.
    isRefreshing = true;
    CancelCalls("StopRefreshing");
    CallLater("StopRefreshing", seconds);
}

void Player::ClearMovement()
{
    if (Walker()) {
        walker->ForwardStrength(0);
        walker->TurnStrength(0);
        walker->SidewardStrength(0);
    }
    // Each action is told to cancel, including those that aren't running, so none that is still
    // charging is left over.
    for (const Ref<PlayerAction>& action : Actions())
        if (action)
            action->CancelAndStop();
}

void Player::Withdraw()
{
    Players::Remove(this);
    // The tag has to go before the finder is refreshed, or the finder could pick him again as the
    // player of the scene.
    object->Tag("Untagged");
    finder.Refresh();
}

void Player::OnEnable() { Players::Add(this); }
void Player::OnDisable() { Players::Remove(this); }

void Player::OnFrame()
{
    // Must come before UpdateIdle, which would otherwise judge by the charging state of the frame
    // before.
    UpdateCharge();
    UpdateIdle();
}

void Player::UpdateCharge()
{
    // Reset first, so that both values are right when no action is charging.
    isCharging = false;
    chargeProgress = 0;
    for (const Ref<PlayerAction>& action : Actions())
        if (action && action->IsCharging()) {
            isCharging = true;
            // The first charging action in the list wins. One that charges backwards and stands at
            // 0.3 gives -0.3.
            chargeProgress = action->ChargeProgress() * (action->InverseChargeProgress() ? -1.0f : 1.0f);
            return;
        }
}

void Player::UpdateIdle()
{
    // A player who can't be controlled counts as idle, whatever his actions do.
    bool value = true;
    if (Controllable()) {
        // Whoever refreshes is up and about, and those who wait for him to settle are told once it is over.
        if (isRefreshing) {
            // Set without raising the event. When refreshing is over and he is idle, the value
            // changes from false to true and the event is raised below.
            isIdle = false;
            return;
        }
        value = !InState(PlayerStateTypes::Sideward) && !InState(PlayerStateTypes::Turning) && !isCharging &&
            !IsDashing() && !(ShockAction() && shockAction->IsDoingAction()) && !IsExhausted();
    }
    // Raised only on a change. isIdle starts as false, so the first idle frame raises it too.
    if (std::exchange(isIdle, value) != value)
        PlayerStateIdleChanged.Raise(this);
}

}
