/*
 * Turns stick, button and mouse into what one hand does. OnFrame() notes the press and the state
 * of a fetch, then Steer() lets the hand bump, put down, reach or carry, the first that applies;
 * where the player has no control, Rest() clears it. Reaching goes through Choose(), which settles
 * what is meant, and Reach(), which moves the hand there. RestrictGrab() comes last, since it
 * turns their results into what the hand may take. wantsSomething and fetched outlive the button,
 * and so keep a hand going after a tap or an order. A second component raises and lowers what is
 * held.
 */
#include "game/player/limbs/PlayerRigidbodyAttractToDirInput.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/system/Screen.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/input/Vinput.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/sensing/GameEntityScreenPointDetector.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/Player.h"
#include "game/player/Players.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/hands/RigidbodyAttacherAttachTrigger.h"
#include "game/player/input/MouseInputStates.h"
#include "game/stories/play/CardNeeds.h"

namespace game {

void PlayerRigidbodyAttractToDirInput::HasInput(bool value)
{
    BoolBehaviour::Set(hasInput, value);
    // Renewed by true only, so it keeps the time of the last input after that has ended.
    if (value)
        lastInputTime = Time::Now();
}

bool PlayerRigidbodyAttractToDirInput::IsButtonDown() const
{
    return player && Vinput::GetButton(player->Id(), AttractButtonName());
}

// The press as it takes effect, not the finger: it lasts for leastPressTime after a tap, through a
// fetch, and as long as the hand reaches on. Where the finger itself matters, IsButtonDown() is
// asked.
bool PlayerRigidbodyAttractToDirInput::AttractButton() const
{
    return IsButtonDown() ||
        (player && (Time::Now() - lastPressTime < leastPressTime || fetched || ReachesOn()));
}

void PlayerRigidbodyAttractToDirInput::NoticePress()
{
    if (player && Vinput::GetButtonDown(player->Id(), AttractButtonName())) {
        lastPressTime = Time::Now();
        pointerAtPress = Input::MousePosition();
        // A drag by mouse starts no wish that outlasts the button.
        wantsSomething = reachOnTime > 0 && !IsDraggedByMouse();
        hasSteered = false;
    }
    // Who has steered it saw what was marked: only after a mere tap does he still want that.
    constexpr float tap = 0.4f;
    // wasPressed is still that of the last frame, as NoticeRelease() comes later, so this is true
    // just as the button comes up. Steered and released after 0.5 s, he gives up; after 0.3 s it
    // was a tap, and he still wants it.
    const bool givesUp = !IsButtonDown() && wasPressed && hasSteered && Time::Now() - lastPressTime > tap;
    wantsSomething = wantsSomething && !HoldsSomething() && !givesUp;
}

bool PlayerRigidbodyAttractToDirInput::MayFetch(GameEntity& thing) const
{
    return !HoldsSomething() && WouldFetch(thing);
}

// Leaves out whether the hand is free, which MayFetch() adds. One loose part is enough: tagged,
// with a body, and not kinematic unless the thing is offered. A heavy thing passes only if the
// card needs it.
bool PlayerRigidbodyAttractToDirInput::WouldFetch(GameEntity& thing) const
{
    const auto isLoose = [isOffered = DreamOffers(thing)](const Collider* part) {
        return part && part->object->HasTag("Pickup") && part->Body() &&
            (isOffered || !part->Body()->Kinematic());
    };
    // Only the entity is filled in, so the card is asked about the thing as such, without distance
    // or collider.
    SenseGameEntity::DistanceInfo itself;
    itself.gameEntity = &thing;
    return playerObjectPicker && !Players::IsPlayerEntity(&thing) &&
        !thing.PlayerInteractions().HasPicked() && (!HandCarry::IsHeavy(thing) || IsNeededForCard(itself)) &&
        std::ranges::any_of(thing.PhysicsInfo().CollidersExcludingTriggers(), isLoose);
}

void PlayerRigidbodyAttractToDirInput::Fetch(GameEntity* thing)
{
    // Sending him for the same thing again leaves the clocks running, so repeated orders can't put
    // off the end. Null calls the fetch off.
    if (!Same(std::exchange(fetched, thing), thing))
        fetchStart = fetchProgressTime = Time::Now();
}

void PlayerRigidbodyAttractToDirInput::NoticeFetch()
{
    constexpr float patience = 2, longest = 20;
    if (!fetched)
        return;
    // The two patiences add up: IsGettingNearer() holds for 2 s after the last gain, and only then
    // does the wait of 2 s below begin. So without a dash he gives up some 4 s after he last came
    // nearer, and after 20 s at the latest.
    if (player->IsDashing() || reach.IsGettingNearer(patience))
        fetchProgressTime = Time::Now();
    const bool isSteered =
        Vinput::GetAxis2D(player->Id(), horizontalAxisName, verticalAxisName, true) != Vec2::Zero;
    // Noted before the fetch is cleared below, for afterwards nothing tells that he was sent for
    // what he holds.
    hasFetched = Same(Held(), fetched);
    // Who only presses the hand's button meanwhile wants the same.
    if (isSteered || (IsButtonDown() && MeansPointer()) || HoldsSomething() ||
        fetched->PlayerInteractions().HasPicked())
        return Fetch(nullptr);
    if (Time::Now() - fetchProgressTime > patience || Time::Now() - fetchStart > longest) {
        // Raised first, while fetched still names the thing.
        InVain.Raise(fetched);
        Fetch(nullptr);
    }
}

bool PlayerRigidbodyAttractToDirInput::ReachesOn() const
{
    constexpr float longest = 4, patience = 1.6f;
    const float elapsed = Time::Now() - lastPressTime;
    const bool isSteered = attractToDir && attractToDir->ScreenDirInput() != Vec2::Zero;
    // Up to reachOnTime the wish alone is enough. After that, until 4 s, the hand must be
    // unsteered and have come nearer within the last 1.6 s.
    return wantsSomething &&
        (elapsed < reachOnTime || (elapsed < longest && !isSteered && reach.IsGettingNearer(patience)));
}

// Who plays with the keys has his mouse lying somewhere, and touches it now and then.
bool PlayerRigidbodyAttractToDirInput::MeansPointer() const
{
    constexpr float moved = 0.06f; // Of the screen's height.
    // On a screen 1000 pixels high the pointer must be more than 60 pixels from where it was at
    // the press. A drag counts at once.
    return HasFeature(InputMethodDetector::CurrentInput(), InputMethodFeature::UseMouse) &&
        (IsDraggedByMouse() ||
            Distance(Input::MousePosition(), pointerAtPress) > moved * static_cast<float>(Screen::Height()));
}

bool PlayerRigidbodyAttractToDirInput::HoldsSomething() const
{
    return playerObjectPicker && playerObjectPicker->PickedRigidbody();
}

GameEntity* PlayerRigidbodyAttractToDirInput::Held() const
{
    return HoldsSomething() ? playerObjectPicker->PickedGameEntity() : nullptr;
}

float PlayerRigidbodyAttractToDirInput::DistanceTo(GameEntity& thing) const
{
    return std::sqrt(thing.GetBoundsSafely().DistanceSquared(attractToDir->Attractor()->AttractPoint()));
}

RigidbodyAttacherAttachTrigger* PlayerRigidbodyAttractToDirInput::AttachTrigger() const
{
    return playerObjectPicker ? playerObjectPicker->AttachTrigger() : nullptr;
}

void PlayerRigidbodyAttractToDirInput::OnFrame()
{
    // Looked up anew in each frame, so what follows must cope with there being no player.
    player = playerFinder.Find(transform);
    if (player && player->InState(PlayerStateTypes::Dashing))
        lastWalkTime = Time::Now();
    NoticePress();
    // The fetch is settled before Steer(), so that in this same frame the hand no longer follows
    // an order that has ended.
    if (player && player->Controllable())
        NoticeFetch();
    if (attractToDir && player && !player->IsExhausted() && player->Controllable())
        Steer();
    else
        Rest();
    RestrictGrab();
    BoolBehaviour::Set(syncSenseGameEntityEnabled, senseGameEntity && senseGameEntity->Enabled());
}

// No frame comes after this to take back the input and the pull.
void PlayerRigidbodyAttractToDirInput::OnDisable() { Rest(); }

bool PlayerRigidbodyAttractToDirInput::HoldsNeeded() const
{
    return IsNamedByCard(Held()) || IsDreamtOf(Held());
}

// Needs a walker with a crawler: the ground under him tells which way is up at that place.
void PlayerRigidbodyAttractToDirInput::PutAt(Vec3 place)
{
    carry.PutAt(place, player->Walker()->Crawler()->GroundNormal());
}

// Only for a light thing that the card wants there, and only if there is room on top. Otherwise
// any plan to put it somewhere is dropped, and the caller hears false.
bool PlayerRigidbodyAttractToDirInput::BringTo(GameEntity* place)
{
    const std::optional<HandCarry::Hand> hand = FullHand();
    const bool isWanted = hand && !HandCarry::IsHeavy(hand->held) && CardWantsItAt(&hand->held, place);
    const auto top = isWanted ? TopFinder{hand->mask}.RoomOn(*place, hand->held) : std::nullopt;
    if (top)
        carry.PutOnto(*top);
    else
        carry.Forget();
    return top.has_value();
}

// Made anew for each use, as it holds the button's state of the moment. That is AttractButton(),
// so a tap counts as held for its short while.
std::optional<HandCarry::Hand> PlayerRigidbodyAttractToDirInput::FullHand() const
{
    GameEntity* held = Held();
    if (!held)
        return std::nullopt;
    const GameEntityScreenPointDetector* detector = gameEntityScreenPointDetector;
    return HandCarry::Hand{
        *player, *attractToDir, *held, detector ? detector->layerMask : LayerMask{0}, AttractButton()};
}

void PlayerRigidbodyAttractToDirInput::CarryHeld(Vec2 direction, bool isSteeredOn)
{
    const std::optional<HandCarry::Hand> hand = FullHand();
    // An empty hand still tells carry so, or it would go on with the last thing's way.
    if (!hand)
        carry.Rest();
    else if (IsDraggedByMouse() ? carry.FollowPointer(*hand, pointer)
                                : carry.FollowStick(*hand, direction, isSteeredOn))
        lastInputTime = Time::Now();
    if (hand && hand->isButtonDown)
        HandCarry::ComeDown(*hand);
}

bool PlayerRigidbodyAttractToDirInput::IsSettingDown() const
{
    GameEntity* held = Held();
    return held && attractToDir && carry.IsUnderWay(*attractToDir, *held);
}

// His arms rest so far apart that the player could hardly make them meet.
void PlayerRigidbodyAttractToDirInput::BringHeldTogether()
{
    GameEntity* held = Held();
    const PlayerObjectsPicker* hands = player->ObjectsPicker();
    // A way already begun is kept, or the meeting place would shift with the hands.
    if (!held || !hands || carry.IsPutting())
        return;
    // The card is asked both ways round, so whichever of the two things this hand holds, it finds
    // the pair. With centres at 0 and 0.6 m, it goes to 0.3 m.
    for (GameEntity* other : hands->PickedGameEntities())
        if (other != held && (CardWantsItAt(held, other) || CardWantsItAt(other, held)))
            PutAt((held->GetBoundsSafely().center + other->GetBoundsSafely().center) / 2);
}

// The player steers him there, and not the thing: that hangs an arm's length before him.
void PlayerRigidbodyAttractToDirInput::BringHeldIntoRing()
{
    constexpr float armsLength = 1;
    const Transform* shoulder = attractToDir->maxDistanceTarget;
    // Only a hand that is left alone does it: the button, a dash, or a top chosen by BringTo()
    // comes first.
    const bool isFree = shoulder && !player->IsDashing() && !AttractButton() && !carry.Top();
    if (const std::optional<Vec3> ring = isFree ? RingFor(Held()) : std::nullopt;
        ring && Distance(shoulder->Position(), *ring) < armsLength)
        PutAt(*ring);
}

bool PlayerRigidbodyAttractToDirInput::Bumps()
{
    GameEntity* hitter = Held();
    // An empty hand bumps with itself.
    if (!hitter && playerObjectPicker)
        hitter = playerObjectPicker->HandGameEntity();
    GameEntity* target = ToBeBumpedBy(hitter);
    const bool isSteered =
        Vinput::GetAxis2D(player->Id(), horizontalAxisName, verticalAxisName, true) != Vec2::Zero;
    // Any steering ends the bumping at once and gives the hand back to the player.
    if (!target || isSteered || AttractButton()) {
        bumps.Forget();
        return false;
    }
    // Until the blow takes over the hand, the rest of Steer() still runs. Meanwhile
    // PlaceOutOfReach() can send him to the run-up.
    if (!bumps.GoOn({*player, *attractToDir, *hitter}, *target))
        return false;
    HasInput(true);
    return true;
}

// The order counts: each early return keeps the later steps from moving the hand as well.
// Attracts(), NoticeGrasp() and NoticeRelease() come before the choice between reaching and
// carrying, because that depends on the input, the grasp and staysEmpty of this very frame.
void PlayerRigidbodyAttractToDirInput::Steer()
{
    if (Bumps())
        return;
    BringHeldTogether();
    BringHeldIntoRing();
    if (carry.IsPutting() && !carry.Top() && HoldsNeeded() && !AttractButton() && !player->IsDashing()) {
        lastInputTime = Time::Now();
        return carry.PutDown(*FullHand());
    }
    const Vec2 stick = Vinput::GetAxis2D(player->Id(), horizontalAxisName, verticalAxisName, true);
    if (logInfo)
        Log::Info(this, "Raw {0} = {1:f2}", "dirInput", stick.Length());
    // Where the button is needed for steering, the stick alone is no push. Its raw value is kept,
    // for the focus and for CarryHeld().
    const Vec2 push = AttractButton() || !holdAttractButtonToInputDir ? stick : Vec2::Zero;
    const bool attracts = Attracts(push);
    NoticeGrasp();
    // With the finger off and no reaching on, what is left is the moment after a tap, or a fetch.
    // Both pull with 0.6 of the strength.
    const bool isTap = AttractButton() && !IsButtonDown() && !ReachesOn();
    attractToDir->AttractStrength(!attracts ? 0 : isTap ? 0.6f : 1);
    focusStrengthUpdater.Update(attracts, stick.Length());
    NoticeRelease();
    // Asked before the branch, so that its clock also restarts in frames in which the hand doesn't
    // reach.
    isPushedOn = IsPushedOn(push);
    // Being sent for a thing outweighs the card's wish for empty hands.
    if (senseGameEntity && attracts && (!staysEmpty || fetched) && !HoldsSomething())
        return ReachFor(push);
    StopReaching();
    // It gives way while the other hand reaches for something, or he couldn't stretch after that.
    if (HoldsSomething() && !AttractButton() && OtherHandReaches())
        attractToDir->OverrideIdleAttractorPosition(attractToDir->Attractor()->AttractPoint());
    CarryHeld(push, !AttractButton() && stick != Vec2::Zero);
}

bool PlayerRigidbodyAttractToDirInput::Attracts(Vec2 push)
{
    // While he crawls with what he holds, the stick belongs to the crawling, and the hand must get
    // neither input nor direction from it.
    const bool letsHimCrawl = HoldsSomething() && LetsHimCrawl();
    // On his way with it he carries it as if he were sent there.
    HasInput((AttractButton() || push != Vec2::Zero) && !IsCarryingOn() && !letsHimCrawl);
    attractToDir->ScreenDirInput(letsHimCrawl ? Vec2::Zero : push);
    // Either there is input, or the hand is full and he hasn't walked since the last input, so
    // that the thing doesn't drop as soon as the stick is let go.
    return (attractOnHasInput && HasInput()) ||
        (attractOnPickedHasInputAndNotWalking && !HasWalkedAfterHandInput() && HoldsSomething());
}

void PlayerRigidbodyAttractToDirInput::NoticeGrasp()
{
    // wasFull has the new state from here on.
    const bool hasChanged = std::exchange(wasFull, HoldsSomething()) != HoldsSomething();
    // The pointer's path to a thing must not be taken for the path along which to carry it.
    if (hasChanged || !AttractButton())
        pointer.Forget();
    if (hasChanged) {
        // As wasFull is already new, this keeps the mark when the hand has just closed, and clears
        // it when it has just opened.
        hasFetched = hasFetched && wasFull;
        takeTime = Time::Now();
        takePlace = attractToDir->Attractor()->AttractPoint();
        carry.Begin(*attractToDir);
    }
    if (const std::optional<HandCarry::Hand> hand = FullHand())
        carry.FeelWeight(*hand);
}

void PlayerRigidbodyAttractToDirInput::NoticeRelease()
{
    // True in the frame in which the button goes down: the exchange yields the old state, and the
    // second operand reads the new one. So staysEmpty is settled at the press and holds until the
    // next, even if the card's wish changes meanwhile.
    if (!std::exchange(wasPressed, IsButtonDown()) && wasPressed)
        staysEmpty = playerObjectPicker && CardWantsEmptyHands();
    wantsSomething = wantsSomething && !staysEmpty;
}

void PlayerRigidbodyAttractToDirInput::ReachFor(Vec2 push)
{
    const LimbAim* aim = senseGameEntityScreenDirSelector;
    // Must come before the sensing is enabled: finding it still disabled is how OverruleFinder()
    // knows that a new search begins.
    OverruleFinder(push != Vec2::Zero || (aim && aim->PointsBeside()));
    senseGameEntity->Enabled(true);
    Choose(push);
    Reach();
}

bool PlayerRigidbodyAttractToDirInput::IsPushedOn(Vec2 push)
{
    constexpr float patience = 0.4f, step = 0.1f;
    const Vec3 palm = attractToDir->Attractor()->AttractPoint();
    const bool reaches = push != Vec2::Zero && senseGameEntity && senseGameEntity->Enabled(),
               follows = !isPushedOn && Distance(palm, stuckAt) > step;
    // Before the verdict, a hand that gets more than 0.1 m away restarts the clock, so only one
    // that is stuck counts. Once he is pushed on, the hand moves along with him, and that no
    // longer ends it. Finding a thing or ceasing to push does.
    if (!reaches || senseGameEntity->NearestEntity() || follows) {
        stuckAt = palm;
        stuckSince = Time::Now();
    }
    return Time::Now() - stuckSince > patience;
}

bool PlayerRigidbodyAttractToDirInput::OtherHandReaches() const
{
    const PlayerObjectsPicker* hands = player->ObjectsPicker();
    return hands && std::ranges::any_of(hands->ObjectPickers(), [this](const PlayerObjectPicker* hand) {
        // The hands know nothing of each other but what the picker lists, so the other is found
        // through it.
        const auto input = hand ? hand->Get<PlayerRigidbodyAttractToDirInput>() : nullptr;
        return input && input != this && input->HasInput() && !input->HoldsSomething();
    });
}

// Who lets go at once, where he has taken it, meant another thing, with either hand, unless he had named it.
void PlayerRigidbodyAttractToDirInput::NoticeLetGo(GameEntity& thing)
{
    constexpr float atOnce = 4, moved = 0.5f;
    // Let go after 2 s and 0.2 m from where it was taken, it was a mistake, and both hands hear of
    // it. After 6 s only this hand does, as of an ordinary letting go. What he was sent for is
    // never a mistake.
    const bool isAtOnce = !hasFetched && Time::Now() - takeTime < atOnce &&
        Distance(attractToDir->Attractor()->AttractPoint(), takePlace) < moved;
    if (IsDraggedByMouse() || !player->ObjectsPicker())
        return;
    for (const PlayerObjectPicker* hand : player->ObjectsPicker()->ObjectPickers())
        if (const auto input = hand ? hand->Get<PlayerRigidbodyAttractToDirInput>() : nullptr;
            input && input->senseGameEntityScreenDirSelector && (isAtOnce || input == this))
            input->senseGameEntityScreenDirSelector->LetGo(thing, isAtOnce);
}

std::optional<Vec3> PlayerRigidbodyAttractToDirInput::PlaceOutOfReach() const
{
    // A stick moved without the button steers the crawling, so it beats the thing out of reach,
    // though not the places asked for below.
    const bool crawlsElsewhere = !IsButtonDown() && attractToDir->ScreenDirInput() != Vec2::Zero;
    if (const std::optional<Vec3> place = reach.PlaceOutOfReach(); place && !crawlsElsewhere)
        return place;
    if (bumps.RunUp())
        return bumps.RunUp();
    return IsCarryingOn() ? carry.PlaceOutOfReach() : std::nullopt;
}

void PlayerRigidbodyAttractToDirInput::OverruleFinder(bool isSteered)
{
    if (finderPatience <= 0)
        return;
    // The time runs only while the unsteered search finds nothing. A find leaves it as it stands;
    // steering or a new search sets it back to zero. Once it reaches finderPatience, the finder is
    // off until then.
    if (isSteered || !senseGameEntity->Enabled())
        timeInVain = 0;
    else if (!senseGameEntity->NearestEntity())
        timeInVain += Time::Delta();
    senseGameEntity->finderEnabled = timeInVain < finderPatience;
}

void PlayerRigidbodyAttractToDirInput::Choose(Vec2 direction)
{
    LimbAim* aim = senseGameEntityScreenDirSelector;
    if (!aim)
        return;
    const bool isPushed = direction != Vec2::Zero && !IsDraggedByMouse();
    // Stick, fetch and pointer exclude each other, so that a mouse lying about can't draw the hand
    // from what was ordered.
    const bool usesPointer = !isPushed && !fetched && gameEntityScreenPointDetector && MeansPointer();
    // Once the drag is over, the pointer may go elsewhere.
    const bool isDragOver = IsDraggedByMouse() && !Input::MouseHeld(0) && !Input::MouseHeld(1);
    const bool isPointerMoving = usesPointer && Input::MouseMovement() != Vec2::Zero && !isDragOver;
    // A pointer in use that merely rests is neither watched nor forgotten, so HasRested() can
    // become true.
    if (isPointerMoving)
        pointer.Watch(IsDraggedByMouse());
    else if (!usesPointer)
        pointer.Forget();
    const Crawler* ground = player->Walker() ? player->Walker()->Crawler() : nullptr;
    const bool isTap = wantsSomething && !IsButtonDown();
    // Remembered until the next press, for NoticePress() to tell a correction from a mere tap.
    hasSteered |= isPushed;
    aim->Update({isPushed ? direction : Vec2(), attractToDir->Attractor()->AttractPoint(),
        ground ? ground->GroundNormal() : Vec3::Up, ground ? ground->DirForward() : Vec3::Forward,
        usesPointer ? &pointer : nullptr, gameEntityScreenPointDetector, isPointerMoving, isTap, fetched,
        detour});
    // With the finger off, the wish ends as soon as nothing is meant.
    wantsSomething = wantsSomething && (IsButtonDown() || aim->Meant());
    BoolBehaviour::Set(syncIsSelectingTarget, isPushed || isPointerMoving);
    if (logInfo)
        Log::Info(
            this, "IsSelectingByMouse = {0}. Mouse movement = {1}", isPointerMoving, Input::MouseMovement());
}

void PlayerRigidbodyAttractToDirInput::Reach()
{
    constexpr float patience = 0.15f; // Where he crawls on to may be another way.
    const SenseGameEntity::DistanceInfo* goal = senseGameEntity->NearestDistanceInfo();
    const LimbAim* aim = senseGameEntityScreenDirSelector;
    const Vec3 limb = attractToDir->Attractor()->AttractPoint();
    const bool isSteered = attractToDir->ScreenDirInput() != Vec2::Zero,
               isLeftToHim = (wantsSomething || fetched) && goal && !IsToStayFixed(*goal) &&
        !PointedGameEntity() && !isSteered;
    // Comes first, and may ask the detour for a way round. That question changes nothing in it, so
    // the detour's own update can follow.
    reach.Update({*player, limb, senseGameEntity->Reach(), reachBeside, detour},
        {goal, PointedGameEntity(), !pointer.HasRested(), isLeftToHim});
    // After a tap the goal may be missing for 0.15 s before the tap is forgotten.
    if (IsButtonDown() || goal)
        meantTime = Time::Now();
    else if (Time::Now() - meantTime > patience)
        ForgetTap();
    if (goal)
        detour.Update(limb, *goal);
    const bool isPushed = isSteered && !IsDraggedByMouse();
    // Bends a push by stick or keys toward the goal, or toward the waypoint if something is
    // between. Without such a push it is taken back.
    attractToDir->SteerAt(goal && isPushed
            ? std::optional(detour.Waypoint().value_or(goal->closestPointOnTarget))
            : std::nullopt);
    // The pointer is on no thing, so the hand follows it alone, and stops within 0.15 m, or it
    // would tremble about the spot.
    if (aim && aim->PointsBeside() && !isSteered) {
        constexpr float there = 0.15f;
        const Vec3 way = PointerBeside(limb) - limb;
        return attractToDir->WorldDirInput(way.Length() > there ? way.Normalized() : Vec3());
    }
    // The push moves the hand already; a world direction left over would pull beside it.
    if (!goal || isSteered)
        return attractToDir->WorldDirInput({});
    if (const std::optional<Vec3> waypoint = detour.Waypoint())
        return attractToDir->WorldDirInput((*waypoint - limb).Normalized());
    const bool isThere = goal->Distance() <= stopMovingToPickingEntityDistance;
    const Rigidbody* candidate = AttachTrigger() ? AttachTrigger()->AttachingRigidbody() : nullptr;
    // The hand rests at the goal and is about to take it. Setting its idle place anew in each
    // frame would let it drift.
    if (isThere && candidate && GameEntity::GetFrom(candidate) == goal->gameEntity &&
        attractToDir->WorldDirInput() == Vec3::Zero)
        return;
    // From here, not from its usual resting place, the hand goes on, or waits once it is near
    // enough.
    attractToDir->OverrideIdleAttractorPosition(limb);
    attractToDir->WorldDirInput(isThere ? Vec3::Zero : goal->DirToTarget());
}

void PlayerRigidbodyAttractToDirInput::StopReaching()
{
    detour.Forget();
    reach.Forget();
    // Rest() also comes here when there is nothing to steer.
    if (attractToDir) {
        attractToDir->SteerAt({});
        attractToDir->WorldDirInput({});
    }
    if (senseGameEntityScreenDirSelector)
        senseGameEntityScreenDirSelector->Forget();
    if (senseGameEntity)
        senseGameEntity->Enabled(false);
    BoolBehaviour::Set(syncIsSelectingTarget, false);
}

// The hand takes what it reaches for, not what it brushes on the way, or the pointer passes over.
void PlayerRigidbodyAttractToDirInput::RestrictGrab()
{
    // Static because the trigger gets its address, which must stay valid after this call.
    static const RigidbodyAttacherAttachTrigger::Rigidbodies nothing;
    RigidbodyAttacherAttachTrigger* trigger = AttachTrigger();
    if (!trigger)
        return;
    const bool isReaching = senseGameEntity && senseGameEntity->Enabled();
    GameEntity* goal = isReaching ? senseGameEntity->NearestEntity() : nullptr;
    // Null lifts the limit, for a hand that isn't reaching and needn't stay empty. The empty list
    // forbids everything: no goal, one too far or behind something, or a pointer still moving.
    // Otherwise only the goal's own bodies may be taken.
    if (!isReaching && !staysEmpty)
        trigger->AllowedRigidbodies(nullptr);
    else if (!goal || reach.TooFar() || detour.IsBlocked() || !pointer.HasRested())
        trigger->AllowedRigidbodies(&nothing);
    else
        trigger->AllowedRigidbodies(&goal->PhysicsInfo().Rigidbodies());
}

void PlayerRigidbodyAttractToDirInput::Rest()
{
    // Ends the input and the reaching, but not fetched or carry: an order outlasts a moment
    // without control.
    HasInput(false);
    bumps.Forget();
    focusStrengthUpdater.Update(false, 0);
    pointer.Forget();
    StopReaching();
    if (!attractToDir)
        return;
    attractToDir->ScreenDirInput({});
    attractToDir->AttractStrength(0);
}

/// Lifts what a hand holds while the player steers it, and lowers it when he doesn't.
class PlayerRigidbodyAttractToDirHeightOffsetByPicked : public Component
{
public:
    float pickedHasInputHeightOffset = 0.3f;
    float pickedNoInputHeightOffset = -0.1f;
    float heightIncreaseSpeed = 0.2f;
    float heightDecreaseSpeed = 0.4f;
    // At a ground strength of 0.2 the offset is cancelled, at 0.5 it counts in full.
    Curve heightScaleByGroundStrength{{0.2f, 0}, {0.5f, 1}};
    Ref<PlayerObjectPicker> objectPicker;
    Ref<RigidbodyAttractToDir> attractToDir;
    Ref<PlayerRigidbodyAttractToDirInput> attractToDirInput;
    bool logInfo = false;

    void OnEnable() override
    {
        // The number is lent to the stack only while this is enabled, so no lift stays behind.
        // OnFrame() then needs to change only its value.
        if (attractToDir)
            attractToDir->heightOnGroundOffseter.AddNumber(heightOffset);
    }
    void OnDisable() override
    {
        if (attractToDir)
            attractToDir->heightOnGroundOffseter.RemoveNumber(heightOffset);
    }
    void OnFrame() override
    {
        const float target = TargetOffset();
        if (logInfo)
            Log::Info(this, "Target height offset = {0}", target);
        // Rising from 0 to 0.3 at 0.2 a second takes 1.5 s; sinking from 0.3 to -0.1 at 0.4 takes
        // 1 s.
        const float speed = target >= heightOffset->value ? heightIncreaseSpeed : heightDecreaseSpeed;
        heightOffset->value = MoveToward(heightOffset->value, target, speed * Time::Delta());
    }

private:
    float TargetOffset() const
    {
        // Once the hand is empty the offset goes back to zero at the same speeds, without a jump.
        if (!objectPicker || !attractToDir || !objectPicker->PickedRigidbody())
            return 0;
        const float offset = attractToDirInput && attractToDirInput->HasInput() ? pickedHasInputHeightOffset
                                                                                : pickedNoInputHeightOffset;
        // Without a detector the ground can't weaken it, and the offset counts in full.
        if (!attractToDir->groundDetector)
            return offset;
        const float ground = attractToDir->groundDetector->GroundStrength(),
                    scale = heightScaleByGroundStrength.Evaluate(ground);
        if (logInfo)
            Log::Info(this, "GroundStrength = {0:p0}, Height offset scale = {1:p0}", ground, scale);
        return offset * scale;
    }

    NumberStack::Number heightOffset =
        NumberStack::MakeNumber("PlayerRigidbodyAttractToDirHeightOffsetByPicked", 0);

    DESCRIBE(PlayerRigidbodyAttractToDirHeightOffsetByPicked, Component,
        (pickedHasInputHeightOffset, pickedNoInputHeightOffset, heightIncreaseSpeed, heightDecreaseSpeed,
            heightScaleByGroundStrength, objectPicker, attractToDir, attractToDirInput, logInfo))
};

}
