/*
 * Keeps a state for the prop and makes its bodies kinematic to match. Hands, kicks, teleports and
 * changes of the hashtag ask for a new state, and UpdateFixedState chooses it from the hands and
 * from whether the prop must come down first. TemporaryFree is shared by countdowns, by waiting
 * for the player and by coming to rest, so other fields tell which of them is going on. OnFrame
 * looks at the ground first, lets a prop come to rest before anything else, and only then handles
 * countdowns and kicks.
 */
#include "game/hashtags/holding/FixedHashtagFunc.h"
#include "engine/physics/Collider.h"
#include "engine/physics/shapes/Shape.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/GameEntityPropPlacerInteractions.h"
#include "game/entities/PropMount.h"
#include "game/player/Players.h"
#include "game/player/hands/PlayerObjectsPicker.h"

namespace game {

// Adds up over all players, so two players with one hand each count as two.
static int HandsOn(const GameEntity* entity)
{
    int hands = 0;
    for (const Player* player : Players::Instances())
        if (player && player->ObjectsPicker())
            hands += player->ObjectsPicker()->GetPickedPickersAmountFor(entity);
    return hands;
}

// Every change of state goes through here, so the bodies, the synced number and the events stay in
// step.
void FixedHashtagFunc::CurrentFixState(FixState value)
{
    if (value == currentFixState)
        return;
    const FixState previous = std::exchange(currentFixState, value);
    // When it is destroyed because it is replaced, the bodies keep their kinematic flag, though
    // the rest below still runs.
    if (MyEntity() && !(IsDestroying() && IsReplaced())) {
        ObjectPhysicsInfo& physics = MyEntity()->PhysicsInfo();
        // IsFixed already sees the new state here. With MaxMass, all bodies but the heaviest
        // become non-kinematic even when the prop is fixed.
        const Rigidbody* heaviest = physics.GetRigidbodyWithMaxMass();
        for (Rigidbody* body : physics.Rigidbodies())
            if (body)
                body->Kinematic(
                    IsFixed() && (fixedRigidbodyType == FixedRigidbodyType::All || body == heaviest));
    }
    if (logInfo)
        Log::Info(this, "{0} {1} = {2}", Ref(MyEntity()), "currentFixState", value);
    NumberBehaviour::Set(syncFixState.Get(), float(value));
    // Only a direct change between Fixed and Free raises an event; a way through TemporaryFree, or
    // out of Unkown, raises none.
    if (previous == FixState::Fixed && value == FixState::Free)
        onFreeFromFixed.Raise();
    else if (previous == FixState::Free && value == FixState::Fixed)
        onFixedFromFree.Raise();
    // Clears each reason for being temporarily free, so that an old one can't prolong the next
    // time.
    if (currentFixState != FixState::TemporaryFree) {
        temporaryFreeUntilPlayerInteraction = false;
        temporaryFreeFrames = 0;
        temporaryFreeTime = 0;
    }
}

void FixedHashtagFunc::DisableFixedForOneFrame()
{
    // The next countdown takes 1 to 0 and reports the end, so the prop is free until then.
    temporaryFreeFrames = 1;
    CurrentFixState(FixState::TemporaryFree);
}

bool FixedHashtagFunc::IsInHand() const
{
    const int amount = TagAmount(), hands = HandsOn(MyEntity());
    const int needed = freeOnPickHandsCountByTagAmount ? amount : 1;
    if (logInfo)
        Log::Info(this,
            "Update Fixed State: tagAmount = {0}, pickersCountToSetFree = {1}, pickedPickersCount = {2}",
            amount, needed, hands);
    // With two hashtags and one hand it stays fixed, unless one hand is enough. Without any
    // hashtag it counts as held, and so becomes free.
    return amount < 1 || hands >= needed;
}

void FixedHashtagFunc::UpdateFixedState()
{
    const bool isFree = IsInHand(),
               isLetGo = currentFixState == FixState::Free || currentFixState == FixState::TemporaryFree;
    // Only what was free before has to come down. From Unkown it is fixed right where it is, so
    // props placed in the air at the start stay there.
    isComingToRest = !isFree && isLetGo && !IsHeldInPlace();
    if (!isComingToRest)
        CurrentFixState(isFree ? FixState::Free : FixState::Fixed);
    else
        CurrentFixState(FixState::TemporaryFree);
}

bool FixedHashtagFunc::IsHeldInPlace() const
{
    GameEntity* entity = MyEntity();
    if (!comesToRest || !entity)
        return true;
    // More of this hashtag than the prop has by default means that someone stuck one on: 2 against
    // a default of 1 holds it in the air.
    const bool isStuckOn =
        TagAmount() > std::ranges::count(entity->HashtagContainer()->defaultHashtags, hashtag);
    const PropMount* mount = entity->Get<PropMount>();
    return isStuckOn || (mount && IsTouching(entity->transform->DirectionToWorld(mount->side)));
}

constexpr float reach = 0.04f;

/// How often it would touch something there that counts, moved by so much, and not only with another side.
static int CountTouched(GameEntity& entity, Vec3 direction, LayerMask mask,
    const std::function<bool(const Collider&)>& counts, float by = reach)
{
    // The gap's normal must point against the direction, within about 72 degrees, which leaves out
    // what touches only from the side.
    constexpr float facing = 0.3f;
    int touched = 0;
    for (const Collider* part : entity.PhysicsInfo().CollidersExcludingTriggers()) {
        Shape shape = part->WorldShape();
        shape.position += direction * by;
        // At most 16 colliders are looked at for each part. The sum counts pairs, so a neighbour
        // under two parts counts twice.
        std::array<Collider*, 16> found;
        const int count = Physics::OverlapInto(found, shape, {.mask = mask});
        touched += static_cast<int>(std::count_if(found.begin(), found.begin() + count, [&](auto* other) {
            return GameEntity::GetFrom(other) != &entity && counts(*other) &&
                Dot(part->WorldShape().Gap(other->WorldShape()).normal, direction) < -facing;
        }));
    }
    return touched;
}

/// Neither he nor a toy holds it up.
bool FixedHashtagFunc::IsTouching(Vec3 direction) const
{
    return CountTouched(*MyEntity(), direction, LayerMask{1}, [](const Collider&) { return true; }) > 0;
}

/// It lies in a floor, where something has pressed it down.
bool FixedHashtagFunc::IsSunk() const
{
    const auto isLevel = [](const Collider& other) { return !other.Body(); };
    // The negative distance lifts the shape by 0.04 before the test, so merely standing on the
    // floor isn't enough: it must still overlap after that.
    return CountTouched(*MyEntity(), Vec3::Down, LayerMask{1}, isLevel, -reach) > 0;
}

/// He or toys may hold up one end of it while the other stands.
int FixedHashtagFunc::CountProps() const
{
    return CountTouched(*MyEntity(), Vec3::Down, LayerMask{~1u},
        [](const Collider& other) { return other.Body() && !other.Body()->Kinematic(); });
}

void FixedHashtagFunc::ComeToRest()
{
    constexpr float slow = 0.05f, restTime = 0.3f;
    const Rigidbody* body = MyEntity() ? MyEntity()->PhysicsInfo().GetRigidbodyWithMaxMass() : nullptr;
    // Turning counts as moving too. A prop without a body counts as still.
    const bool isMoving =
        body && (body->Velocity().Length() > slow || body->AngularVelocity().Length() > slow);
    // Any movement starts the 0.3 seconds anew, so the top of a bounce isn't taken for rest.
    timeAtRest = isMoving ? 0 : timeAtRest + Time::Delta();
    if (timeAtRest < restTime)
        return;
    timeAtRest = 0;
    // It stays loose while it is sunk, and is tested again after another 0.3 seconds of stillness.
    if (IsSunk())
        return;
    isComingToRest = false;
    // If on a toy, it comes down again until that is out of the way. What floats may stay where it is.
    hasStood = body && body->UseGravity();
    // Remembered so that a later look notices when fewer props hold it up than now.
    props = CountProps();
    // It may have been picked up meanwhile, so the hands are asked again.
    CurrentFixState(IsInHand() ? FixState::Free : FixState::Fixed);
}

// Checks a fixed prop four times a second and lets it loose when its support is gone.
void FixedHashtagFunc::LookWhatItStandsOn()
{
    constexpr float interval = 0.25f;
    if (!comesToRest || !IsFixed() || !MyEntity() || Time::Now() < nextLook)
        return;
    nextLook = Time::Now() + interval;
    const bool isHeld = IsHeldInPlace(), stands = isHeld || IsTouching(Vec3::Down);
    // This must read hasStood before it is replaced below. If it stood at the last look and
    // doesn't now, the ground is lost; before the first look there is nothing to lose.
    const bool hasLostGround = (!stands && hasStood.value_or(false)) || CountProps() < props;
    // The optional itself is tested here, not its value: this holds only while no look or rest has
    // filled it.
    const bool mustComeUp = !isHeld && !hasStood && IsSunk();
    hasStood = stands;
    isComingToRest =
        mustComeUp || (!isHeld && (hasLostGround || MyEntity()->PropPlacerInteractions().IsNewlyPlaced()));
    if (isComingToRest)
        CurrentFixState(FixState::TemporaryFree);
}

void FixedHashtagFunc::OnEnable()
{
    HashtagFuncForSingle::OnEnable();
    if (GameEntity* entity = MyEntity()) {
        entity->PlayerInteractions().Picked.Add(this, &FixedHashtagFunc::HandlePickedOrDropped);
        entity->PlayerInteractions().Dropped.Add(this, &FixedHashtagFunc::HandlePickedOrDropped);
        entity->Teleported.Add(this, &FixedHashtagFunc::HandleTeleported);
    }
}

void FixedHashtagFunc::OnFrame()
{
    LookWhatItStandsOn();
    // Until it lies still, countdowns and kicks are not handled.
    if (isComingToRest)
        return ComeToRest();
    const auto isKicked = [this] { return MyEntity() && MyEntity()->PlayerInteractions().IsBeingKicked(); };
    if (CountDownTemporaryFree())
        CurrentFixState(FixState::TemporaryFree);
    else if (currentFixState == FixState::TemporaryFree && !temporaryFreeUntilPlayerInteraction)
        Leave("for temp free frames & time zero");
    else if (currentFixState == FixState::TemporaryFree && isKicked())
        Leave("for being kicked");

    // Asked separately, so a prop that has just become fixed above can be freed again in the same
    // frame if the kick still goes on.
    if (freeOnKick && IsFixed() && isKicked()) {
        temporaryFreeTime = kickFreeTime;
        CurrentFixState(FixState::TemporaryFree);
        if (logInfo)
            Log::Info(this, "Free for {0} seconds by kicking.", kickFreeTime);
    }
}

void FixedHashtagFunc::OnDisable()
{
    HashtagFuncForSingle::OnDisable();
    if (GameEntity* entity = MyEntity()) {
        entity->PlayerInteractions().Picked.Remove(this, &FixedHashtagFunc::HandlePickedOrDropped);
        entity->PlayerInteractions().Dropped.Remove(this, &FixedHashtagFunc::HandlePickedOrDropped);
        entity->Teleported.Remove(this, &FixedHashtagFunc::HandleTeleported);
    }
    // No frames come while it is disabled, so nothing would end the countdown. One that is coming
    // to rest keeps its state.
    if (currentFixState == FixState::TemporaryFree && !isComingToRest)
        Leave("on disable");
}

void FixedHashtagFunc::OnDestroy()
{
    // Unkown means that no state was ever applied, so there is nothing to undo.
    if (currentFixState != FixState::Unkown)
        CurrentFixState(FixState::Free);
}

void FixedHashtagFunc::OnFunctionInfoChanged()
{
    // A temporary freedom isn't cut short; the new number of hashtags is taken into account when
    // it ends.
    if (currentFixState != FixState::TemporaryFree)
        UpdateFixedState();
}

void FixedHashtagFunc::HandlePickedOrDropped(GameEntity*, PlayerObjectPicker*)
{
    if (currentFixState != FixState::TemporaryFree)
        UpdateFixedState();
    else if (PlayerInteractionWillEndTemporaryFree())
        Leave("for being picked or dropped");
}

void FixedHashtagFunc::HandleTeleported(GameEntity*, TeleportReason reason)
{
    // What fell out of the room would hang in the air where it is brought back.
    if (reason != TeleportReason::OutOfBounds)
        return;
    // No time is set, so it stays free until it is picked up, dropped or kicked.
    temporaryFreeUntilPlayerInteraction = true;
    CurrentFixState(FixState::TemporaryFree);
    if (logInfo)
        Log::Info(this, "Enter {0} for being teleported with reason {1}.", currentFixState, reason);
}

/// Tells whether it is to stay free.
bool FixedHashtagFunc::CountDownTemporaryFree()
{
    temporaryFreeTime = std::max(temporaryFreeTime - Time::Delta(), 0.0f);
    // The time runs down either way, but a frame count above 0 decides alone.
    return temporaryFreeFrames > 0 ? --temporaryFreeFrames > 0 : temporaryFreeTime > 0;
}

void FixedHashtagFunc::Leave(std::string_view why)
{
    if (logInfo)
        Log::Info(this, "Leave {0} {1}.", currentFixState, why);
    // This may lead back to TemporaryFree, if the prop must come down first.
    UpdateFixedState();
}

}
