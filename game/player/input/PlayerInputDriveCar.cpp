/*
 * Each frame one source, be it a place a hand can't reach, a stick, keys, the pointer or a set
 * destination, becomes a direction to face and an input length, from which Crawl charges his dash.
 * A destination comes in by SetMouseTargetPosition, PlanWay begins a route to it, and
 * GoToMouseTarget follows it until he has arrived or gets no nearer. finishedPosition then
 * remembers the end, so that a button still held doesn't send him off again. Fetching a thing with
 * a hand and walking to a destination replace each other.
 */
#include "game/player/input/PlayerInputDriveCar.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/DebugLines.h"
#include "framework/input/Vinput.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/limbs/PlayerRigidbodyAttractToDirInput.h"
#include "game/props/ChangeRoomTrigger.h"
#include "game/stories/play/CardNeeds.h"

namespace game {

PlayerInputDriveCar::TurnMethod PlayerInputDriveCar::CurrentTurnMethod() const
{
    switch (InputMethodDetector::CurrentInput()) {
    case InputMethod::Touch:
        return touchTurnMethod;
    case InputMethod::Keyboard:
        return keyboardTurnMethod;
    default:
        return defaultTurnMethod;
    }
}

void PlayerInputDriveCar::IsStaticTurning(bool value)
{
    if (std::exchange(isStaticTurning, value) == value)
        return;
    if (value)
        lastStaticTurnStartTime = Time::Now();
    else if (logInfo)
        Log::Info(this, "Last static turn input time = {0:0.00}", Time::Now() - lastStaticTurnStartTime);
}

void PlayerInputDriveCar::TurnStrength(float value)
{
    if (walker)
        walker->TurnStrength(value);
}

void PlayerInputDriveCar::SetMouseTargetPosition(Vec3 position)
{
    StopFetching();
    for (PlayerRigidbodyAttractToDirInput* hand : hands)
        if (hand)
            hand->ForgetPlace();
    constexpr float tremor = 0.25f;
    const bool isStillHeld = Input::MouseHeld(0) && !Input::MouseDown(0);
    const bool hasStoppedThere = finishedPosition && Distance(*finishedPosition, position) < tremor;
    // A button still held over the place where he stopped would otherwise start him anew each
    // frame.
    if (hasStoppedThere && isStillHeld)
        return;
    finishedPosition.reset();
    mouseTargetPosition = position;
    // The position changes at once, but a new route waits for a shift of more than 0.25 from the
    // planned place. Planned at 2.0, a pointer at 2.2 keeps the route and one at 2.3 replaces it.
    if (!std::exchange(mouseTargetPositionEnabled, true) || Distance(position, plannedPosition) > tremor) {
        // A second press on the spot where he stopped, at the ring for what he holds, asks him to
        // go closer than he did.
        isToComeNearer = hasStoppedThere && !IsNamedByCard(mouseTargetThing) && IsAtRingForHeld(position);
        PlanWay();
    }
}

// SetMouseTargetPosition reads the thing, so it has to be set before the position.
void PlayerInputDriveCar::MouseTargetThing(GameEntity* thing) { mouseTargetThing = thing; }

bool PlayerInputDriveCar::BringTo(GameEntity* place)
{
    StopFetching();
    bool isBrought = false;
    for (PlayerRigidbodyAttractToDirInput* hand : hands)
        isBrought |= hand && hand->BringTo(place);
    // With isFollowingHand off, FollowHand plans the way anew when it next runs, and his patience
    // starts over.
    if (isBrought && !player->IsDashing())
        isFollowingHand = false; // He tries again, though he may have come no nearer.
    return isBrought;
}

bool PlayerInputDriveCar::Fetch(GameEntity* thing)
{
    // A hand already fetching this very thing goes on undisturbed; StopFetching below would make
    // it start over.
    if (thing &&
        std::ranges::any_of(hands, [=](const auto& hand) { return hand && hand->Fetched() == thing; }))
        return true;
    StopFetching();
    wantedInVain = nullptr;
    // He walks there instead if the card wants what he holds at this thing, or if both have the
    // same ring and the thing isn't in an open line. The ring is tested first because two missing
    // rings would compare equal.
    const auto isToGoThere = [thing](const auto& hand) {
        const GameEntity* held = hand ? hand->Held() : nullptr;
        const std::optional<Vec3> ring = RingFor(held);
        return CardWantsItAt(held, thing) || (ring && ring == RingFor(thing) && !IsInOpenLine(thing));
    };
    if (!thing || CardWantsItLeft(thing) || std::ranges::any_of(hands, isToGoThere))
        return false;
    PlayerRigidbodyAttractToDirInput* nearest = FreeHandFor(*thing);
    if (!nearest) {
        wantedInVain = thing;
        TellWhatIsInVain();
        return false;
    }
    ClearMouseTargetPosition();
    nearest->Fetch(thing);
    return true;
}

PlayerRigidbodyAttractToDirInput* PlayerInputDriveCar::FreeHandFor(GameEntity& thing) const
{
    // A finger has a button for the first hand only, and couldn't let go with the others.
    const bool isByFinger = InputMethodDetector::CurrentInput() == InputMethod::Touch;
    PlayerRigidbodyAttractToDirInput* nearest = nullptr;
    for (PlayerRigidbodyAttractToDirInput* hand : hands)
        if (hand && hand->MayFetch(thing) && !(isByFinger && hand != hands.front()) &&
            (!nearest || hand->DistanceTo(thing) < nearest->DistanceTo(thing)))
            nearest = hand;
    return nearest;
}

void PlayerInputDriveCar::TellWhatIsInVain() const
{
    // Needs wantedInVain to be set. It is told only if some hand would fetch the thing and yet
    // none is free to, not if no hand would have it at all.
    const auto full = std::ranges::find_if(
        hands, [&thing = *wantedInVain](const auto& hand) { return hand && hand->WouldFetch(thing); });
    if (full != hands.end() && !FreeHandFor(*wantedInVain))
        (*full)->InVain.Raise(wantedInVain);
}

bool PlayerInputDriveCar::IsSent() const
{
    return mouseTargetPositionEnabled || std::ranges::any_of(hands, [](const auto& hand) {
        return hand && (hand->Fetched() || hand->IsCarryingOn());
    });
}

void PlayerInputDriveCar::StartAfresh()
{
    StopFetching();
    ClearMouseTargetPosition();
    finishedPosition.reset();
    for (PlayerRigidbodyAttractToDirInput* hand : hands)
        if (hand)
            hand->ForgetPlace();
}

bool PlayerInputDriveCar::StopFetching()
{
    bool wasFetching = false;
    for (PlayerRigidbodyAttractToDirInput* hand : hands)
        if (hand && hand->Fetched()) {
            wasFetching = true;
            hand->Fetch(nullptr);
        }
    return wasFetching;
}

void PlayerInputDriveCar::PlanWay()
{
    plannedPosition = mouseTargetPosition;
    // With nothing measured yet, the first length found counts as progress and gives him his full
    // patience.
    leastLeft = Unlimited;
    lastProgressTime = Time::Now();
    const auto crawler = walker ? walker->Get<RoundCrawler>() : nullptr;
    // Without a RoundCrawler there is no route, and WayToMouseTarget heads straight for the place.
    if (!crawler)
        return;
    // He must not leave the room on his way through it, and rather not blunder the light off.
    std::vector<CrawlRoute::Area> avoided;
    isSentOut = false;
    // An exit is avoided unless the place lies in it or within about 0.32 of it, the root of 0.1;
    // the route could not end there otherwise. If a working exit contains the place, isSentOut
    // keeps GoToMouseTarget from taking him as arrived before he is out.
    for (const ChangeRoomTrigger* exit : Scenes::FindAll<ChangeRoomTrigger>()) {
        const auto area = exit->Get<Collider>();
        if (area && area->Bounds().DistanceSquared(plannedPosition) > 0.1f)
            avoided.push_back({area->Bounds()});
        isSentOut |= area && exit->IsWorking() && area->Bounds().Contains(plannedPosition);
    }
    for (const ButtonHashtagFunc* button : Scenes::FindAll<ButtonHashtagFunc>())
        if (GameEntity* thing = GameEntity::GetFrom(button))
            for (const float aroundHim : {1.0f, 1.3f}) { // He may already be near it.
                // The boxes grown by 1.0 and 1.3 overlap, so if he starts inside the outer one,
                // the inner still counts against going closer to the button. Unlike the exits,
                // they carry a worth.
                constexpr float worth = 1;
                avoided.push_back({thing->GetBoundsSafely(), worth});
                avoided.back().bounds.Grow(aroundHim);
            }
    route.Begin(*crawler, plannedPosition, std::move(avoided));
}

void PlayerInputDriveCar::OnFrame()
{
    if (player && player->IsUsingHandsOrFeet())
        lastHandFootActionTime = Time::Now();
    const bool isExhausted = player && player->IsExhausted();
    if (!std::exchange(wasExhausted, isExhausted) && isExhausted)
        StartAfresh();
    const TurnMethod method = CurrentTurnMethod();
    NumberBehaviour::Set(currentTurnMethodSync, static_cast<float>(method));
    if (!walker)
        return;
    const std::optional<Vec3> beyond = PlaceOutOfHandsReach();
    if (isFollowingHand && !beyond && PutsOntoTop())
        ClearMouseTargetPosition(); // From here his arm is long enough.
    const float inputLength = beyond      ? FollowHand(*beyond)
        : method == TurnMethod::ScreenDir ? SteerByScreenDir()
                                          : SteerLikeCar();
    // Set only after FollowHand, which needs last frame's value to see whether the walk has just
    // begun.
    isFollowingHand = beyond.has_value();
    if (isStaticTurning && staticTurnSidewardMoveRadius != 0)
        SwingAside();
    walker->SidewardStrength(0);
    if (dashInput)
        dashInput->Enabled(false);
    Crawl(inputLength);
}

bool PlayerInputDriveCar::IsFollowingHand() const { return isFollowingHand && player->IsDashing(); }

std::optional<Vec3> PlayerInputDriveCar::PlaceOutOfHandsReach() const
{
    for (const PlayerRigidbodyAttractToDirInput* hand : hands)
        if (const auto place = hand ? hand->PlaceOutOfReach() : std::nullopt; place && !player->IsExhausted())
            return place;
    return std::nullopt;
}

float PlayerInputDriveCar::FollowHand(Vec3 place)
{
    constexpr float moved = 0.25f;
    ClearMouseTargetPosition();
    mouseTargetPosition = place;
    // A new route is planned when the walk begins or the place has moved by more than 0.25. A
    // smaller shift only changes mouseTargetPosition.
    if (!isFollowingHand || Distance(mouseTargetPosition, plannedPosition) > moved) {
        finishedPosition.reset();
        isToComeNearer = false;
        PlanWay();
    }
    const Vec3 head = player->Body()->headRigidbody->WorldCentreOfMass();
    // With a full hand he goes as if he were sent there.
    if (std::ranges::any_of(hands, [](const auto& hand) { return hand && hand->IsCarryingOn(); })) {
        mouseTargetThing = nullptr;
        // On until finishedPosition is set, so that GoToMouseTarget can end this walk as it does
        // one he was sent on. After that he stays.
        mouseTargetPositionEnabled = !finishedPosition;
        return finishedPosition ? 0 : GoToMouseTarget(head);
    }
    const bool isStuck = IsGettingNowhere(head);
    screenDirTurner->Enabled(true);
    screenDirTurner->TargetForwardInput(isStuck ? Vec3() : WayToMouseTarget(head));
    return isStuck ? 0 : InputLengthFor(Distance(head, mouseTargetPosition));
}

bool PlayerInputDriveCar::IsWalkingCancelled() const
{
    // A button that cancels walking may also be the one for a hand. If that hand lets him crawl,
    // the button doesn't count as a cancel.
    const auto letsHimCrawl = [&](const std::string& name) {
        return std::ranges::any_of(hands, [&](const auto& hand) {
            return hand && hand->AttractButtonName() == name && hand->LetsHimCrawl();
        });
    };
    return player->IsExhausted() || std::ranges::any_of(cancelMoveButtonNames, [&](const std::string& name) {
        return Vinput::GetButton(player->Id(), name) && !letsHimCrawl(name);
    });
}

bool PlayerInputDriveCar::IsToldOtherwise() const
{
    return Vinput::GetAxis2D(player->Id(), "Horizontal", "Vertical", true) != Vec2() ||
        player->IsCharging() || IsWalkingCancelled();
}

float PlayerInputDriveCar::SteerLikeCar()
{
    ClearMouseTargetPosition();
    // Car steering turns the walker itself, so the turner for screen directions must not work
    // against it.
    screenDirTurner->Enabled(false);
    const bool isCancelled = IsWalkingCancelled();
    const float turn = isCancelled ? 0 : Vinput::GetAxis(player->Id(), "Horizontal");
    IsStaticTurning(!player->IsDoingAction() && turn != 0);
    TurnStrength(turn);
    BoolBehaviour::Set(hasTurnInput, turn != 0);
    return isCancelled ? 0 : std::max(Vinput::GetAxis(player->Id(), "Vertical"), 0.0f);
}

float PlayerInputDriveCar::SteerByScreenDir()
{
    screenDirTurner->Enabled(true);
    const InputMethod method = InputMethodDetector::CurrentInput();
    const bool isSteered = Vinput::GetAxis2D(player->Id(), "Horizontal", "Vertical", true) != Vec2();
    // Who looks around with the mouse while he holds a key still goes where the key says.
    const bool usesMouse =
        (method == InputMethod::KeyboardMouse || method == InputMethod::Mouse) && !isSteered;
    // The finger that has sent him there is up by now, and a key may have been pressed that isn't for him.
    const bool isSent = (method == InputMethod::Touch || !disableMouseScreenDirTurn) &&
        mouseTargetPositionEnabled && !isSteered;
    // A stick or key in use rules out both other sources, and PointWithStick then clears the
    // destination, so steering by hand ends the walk he was sent on.
    const float inputLength = usesMouse ? PointWithMouse()
        : isSent                        ? GoToMouseTarget(player->Body()->headRigidbody->WorldCentreOfMass())
                                        : PointWithStick();
    IsStaticTurning(!player->IsDoingAction() && walker->TurnStrength() != 0);
    BoolBehaviour::Set(hasTurnInput, screenDirTurner->HasTurnInput());
    return inputLength;
}

float PlayerInputDriveCar::PointWithStick()
{
    ClearMouseTargetPosition();
    Vec2 direction;
    if (!IsWalkingCancelled())
        direction = Vinput::GetAxis2D(player->Id(), "Horizontal", "Vertical", true);
    const float length = direction.Length();
    screenDirTurner->TargetForwardInput({});
    // Turning begins at screenDirTurnMinInput and is full at 1. With a minimum of 0.2, a
    // deflection of 0.6 turns him with 0.5, while the length returned for walking stays 0.6.
    screenDirTurner->ScreenDirInput(direction.Normalized() * InverseLerp(screenDirTurnMinInput, 1, length));
    return length;
}

bool PlayerInputDriveCar::MouseSteers() const
{
    if (disableMouseScreenDirTurn)
        return false;
    const bool isUnderWay = player->IsDoingAction() || player->IsCharging() || mouseTargetPositionEnabled;
    return isUnderWay || !holdMouseButtonToStaticTurn || Input::MouseHeld(0);
}

float PlayerInputDriveCar::PointWithMouse()
{
    const Camera* camera = Camera::Main();
    const Rigidbody* head = player->Body() ? player->Body()->headRigidbody.Get() : nullptr;
    if (!MouseSteers() || !camera || !head) {
        ClearMouseTargetPosition();
        screenDirTurner->TargetForwardInput({});
        screenDirTurner->ScreenDirInput({});
        return 0;
    }
    const Vec3 headPosition = head->WorldCentreOfMass();
    if (mouseTargetPositionEnabled)
        return GoToMouseTarget(headPosition);
    if (Input::MouseDown(0))
        finishedPosition.reset();
    // After he has arrived, the held button steers no more until a new press clears
    // finishedPosition above.
    if (!Input::MouseHeld(0) || finishedPosition) {
        screenDirTurner->ScreenDirInput({});
        return 0;
    }
    const Vec3 headOnScreen = camera->WorldToViewport(headPosition);
    const Vec2 mouse = Input::MousePosition();
    Vec3 mouseOnScreen = camera->ScreenToViewport({mouse.x, mouse.y, 0});
    // The pointer has no depth of its own. At the head's depth it can be turned into a point in
    // the world, so the distance is one in the world rather than on the screen.
    mouseOnScreen.z = headOnScreen.z;
    const float distance = Distance(headPosition, camera->ViewportToWorld(mouseOnScreen));
    const float inputLength = InputLengthFor(distance);
    const Vec2 way{mouseOnScreen.x - headOnScreen.x, mouseOnScreen.y - headOnScreen.y};
    screenDirTurner->ScreenDirInput(inputLength > 0 ? way.Normalized() : Vec2());
    if (logInfo)
        Log::Info(this,
            "Mouse Viewport Dir Angle = {0:f1}, mouseHeadDistance = {1:f2}, walkInputLength = {2:p0}",
            std::atan2(way.x, way.y) * Degrees, distance, inputLength);
    return inputLength;
}

float PlayerInputDriveCar::InputLengthFor(float distance) const
{
    const float inputLength = mouseTargetInputSettings.distanceToDirInput.Evaluate(distance);
    if (mouseTargetInputSettings.logInfo)
        Log::Info(this, "Walk input length = {0:f2}, mouse-head dist = {1:f2}", inputLength, distance);
    return inputLength;
}

// He may have pushed it off the table.
void PlayerInputDriveCar::FollowMouseTarget()
{
    constexpr float moved = 0.25f;
    // Needs mouseTargetThing. The place stays while it is within 0.25 of the thing's box, compared
    // as squares (0.0625); beyond that it moves to the centre of the box.
    const Bounds box = mouseTargetThing->GetBoundsSafely();
    if (box.DistanceSquared(mouseTargetPosition) > moved * moved)
        SetMouseTargetPosition(box.center);
}

float PlayerInputDriveCar::GoToMouseTarget(Vec3 headPosition)
{
    constexpr float longestPullUp = 1.5f; // There may be no room for all of him.
    constexpr float lagging = 1.5f;       // Down from a wall the rig is there before he is.
    // He holds his head high, so the ground below it counts too. Once he rests, it takes more to stir him.
    const float slack = player->IsDashing() ? 1 : 1.6f;
    const float distance = Distance(headPosition, mouseTargetPosition);
    // What he brings is to lie there, not he, unless his arm alone hasn't got it there.
    constexpr float armsLength = 0.2f, closeBy = 0.17f;
    PlayerRigidbodyAttractToDirInput* bringingHand = BringingHand();
    // With a stopMovingDistance of 0.5, he is near within 0.5 on the move, 0.8 at rest, and 1.0 at
    // rest with something to put down. Asked to come nearer, he has to be within 0.17.
    const float nearness = isToComeNearer
        ? closeBy
        : mouseTargetInputSettings.stopMovingDistance * slack + (bringingHand ? armsLength : 0);
    // Either the head or the rig may be near, but the head must be within one and a half times the
    // nearness. At 0.5, a rig at 0.3 with the head at 0.7 will do, and with the head at 0.8 it
    // won't.
    const bool isNear = std::min(distance, Distance(player->Position(), mouseTargetPosition)) <= nearness &&
        distance <= lagging * nearness;
    // This is the last moment he was not there, so timeThere is 0 in such a frame and grows only
    // while he stays near with the target open.
    if (!isNear || !IsMouseTargetOpen())
        lastApartTime = Time::Now();
    const float timeThere = Time::Now() - lastApartTime;
    const bool isWanted = CardSendsHimTo(mouseTargetThing);
    if (isWanted)
        FollowMouseTarget();
    // He has arrived when he lies there, or after 1.5 seconds near it without that. A thing the
    // card sends him to, an exit or a load for a top keeps him going until he makes no headway.
    const bool isThere = timeThere > 0 && !isWanted && !isSentOut && !PutsOntoTop() &&
        (timeThere > longestPullUp || LiesAtMouseTarget());
    if (isThere || IsGettingNowhere(headPosition)) {
        finishedPosition = mouseTargetPosition;
        ClearMouseTargetPosition();
        if (bringingHand && !PutsOntoTop())
            bringingHand->PutAt(*finishedPosition);
        if (wantedInVain && wantedInVain == mouseTargetThing) // It may not have been in the picture before.
            TellWhatIsInVain();
        screenDirTurner->TargetForwardInput({});
        if (mouseTargetInputSettings.logInfo)
            Log::Info(this, "Disable mouse target position (stop moving) for mouse-head dist = {0:f2} < {1}",
                distance, mouseTargetInputSettings.stopMovingDistance);
        return 0;
    }
    // Over the edge of a table he pulls himself up first, or he would slip off again.
    screenDirTurner->TargetForwardInput(
        timeThere > 0 && !isWanted ? walker->Crawler()->DirForward() : WayToMouseTarget(headPosition));
    const auto crawler = walker->Get<RoundCrawler>();
    // While the route is being searched he waits, unless he is still at its start. The direction
    // is set all the same; only the length is 0.
    const bool isWaiting = crawler && route.IsSearching() && !route.IsAtStart(crawler->CurrentHold().middle);
    return isWaiting ? 0 : InputLengthFor(distance);
}

PlayerRigidbodyAttractToDirInput* PlayerInputDriveCar::BringingHand() const
{
    const auto found =
        std::ranges::find_if(hands, [](const auto& hand) { return hand && hand->HoldsNeeded(); });
    return found == hands.end() ? nullptr : found->Get();
}

bool PlayerInputDriveCar::IsAtRingForHeld(Vec3 position) const
{
    constexpr float size = 1;
    return std::ranges::any_of(hands, [=](const auto& hand) {
        const std::optional<Vec3> ring = hand ? RingFor(hand->Held()) : std::nullopt;
        return ring && Distance(*ring, position) < size;
    });
}

bool PlayerInputDriveCar::PutsOntoTop() const
{
    return std::ranges::any_of(hands, [](const auto& hand) { return hand && hand->Carry().Top(); });
}

bool PlayerInputDriveCar::IsMouseTargetOpen() const
{
    const auto crawler = walker->Get<RoundCrawler>();
    return !crawler || CrawlRoute::IsOpen(*crawler, crawler->CurrentHold().middle, mouseTargetPosition);
}

bool PlayerInputDriveCar::LiesAtMouseTarget() const
{
    constexpr float behindChest = 0.3f;
    const auto crawler = walker->Get<RoundCrawler>();
    if (!crawler)
        return true;
    const RoundCrawler::Hold hold = crawler->CurrentHold();
    // The ray tells which surface the target lies on. A side, steeper than about 53 degrees,
    // passes below, and so does a surface that faces much as his own does. On a wall with up (1,
    // 0, 0) and a target on a top with normal (0, 1, 0), the dot product is 0, and he isn't lying
    // there yet.
    const Hit ground =
        Physics::Raycast(hold.middle, mouseTargetPosition - hold.middle, Unlimited, {crawler->groundHitMask});
    // Trying to lie on the side of a thing, he would only push it away.
    const bool isLevelOrSide =
        !ground || std::abs(ground.normal.y) < 0.6f || Dot(ground.normal, hold.up) > 0.6f;
    const Vec3 belly =
        player->Body()->chestRigidbody->WorldCentreOfMass() - crawler->DirForward() * behindChest;
    // Half over the edge of a top he would slip off again.
    const Vec3 up = ground && ground.normal.y > 0.6f ? ground.normal : hold.up;
    return isLevelOrSide && Physics::Raycast(belly, -up, 2 * crawler->radius, {crawler->groundHitMask});
}

Vec3 PlayerInputDriveCar::WayToMouseTarget(Vec3 headPosition)
{
    constexpr float farOff = 1.2f; // Something has thrown him off his way.
    if (const auto crawler = walker->Get<RoundCrawler>()) {
        route.Search(*crawler);
        const RoundCrawler::Hold hold = crawler->CurrentHold();
        const Vec3 middle = hold.middle;
        const std::optional<RoundCrawler::Hold> next = route.Ahead(hold);
        if (next && Distance(next->middle, middle) > farOff) {
            PlanWay();
        } else if (next) {
            // Up a wall leads into it, and down over an edge away from it.
            const Vec3 way = next->middle - middle;
            // The part of the way along his own up becomes a push against the next surface's
            // normal. On a floor before a wall, next up (-1, 0, 0) and way (0.2, 0.5, 0) give
            // (0.7, 0.5, 0), into the wall. Over an edge, next up (1, 0, 0) and way (0.2, -0.5, 0)
            // give (0.7, -0.5, 0), away from the side. Both are then normalized.
            return (way - ProjectOnPlane(next->up, hold.up) * Dot(way, hold.up)).Normalized();
        }
    }
    return dirByMouseCalculator.CalculateTargetForwardInput(
        headPosition, mouseTargetPosition, walker->Crawler()->GroundNormal());
}

bool PlayerInputDriveCar::IsGettingNowhere(Vec3 headPosition)
{
    constexpr float progress = 0.1f;
    // Until the way is known, so is not its length.
    const float left = route.IsSearching() ? Unlimited
                                           : route.LengthLeft(walker->transform->Position())
                                                 .value_or(Distance(headPosition, mouseTargetPosition));
    // Only a gain of more than 0.1 over the best so far counts: from 3.0, 2.95 doesn't restart his
    // patience and 2.85 does. Going to and fro thus runs it out, while searching and exhaustion
    // hold the clock back.
    if (left < leastLeft - progress || route.IsSearching() || player->IsExhausted()) {
        leastLeft = left;
        lastProgressTime = Time::Now();
    }
    return Time::Now() - lastProgressTime > mouseTargetInputSettings.patience;
}

void PlayerInputDriveCar::SwingAside()
{
    // The sideways speed is the turn in radians times the radius. At 90 degrees a second, about
    // 1.57 radians, and a radius of 0.5, that makes 0.785 a second.
    const float turn =
        walker->TurnStrength() * walker->TurnSpeed() * walker->turnSpeedScaler.Value() * Radians;
    walker->Move({staticTurnSidewardMoveRadius * turn * Time::Delta(), 0, 0});
}

void PlayerInputDriveCar::Crawl(float inputLength)
{
    PlayerActionDash* dash = player->DashAction();
    if (!dash)
        return;
    float input = inputLength *
        dirInputScaleByTimeSinceLastHandFootAction.Evaluate(Time::Now() - lastHandFootActionTime);
    // A stick on its way through the middle points nowhere, so he loses sight of where he was going.
    focusStrengthUpdater.Update(inputLength != 0 && inputLength >= screenDirTurnMinInput, inputLength);
    // Without focus or a destination he only turns at first, until he faces nearly the way asked
    // for.
    if (!focusStrengthUpdater.HasGainedFocus() && !mouseTargetPositionEnabled &&
        screenDirTurner->WalkerDirAngleToScreenDir() > slightTurnSettings.thresholdWalkerDirAngleToScreenDir)
        input = 0;
    if (logInfo)
        Log::Info(this, "Focused = {0}, WalkerDirAngle = {1:f1}, scaled input = {2:f2}",
            focusStrengthUpdater.HasGainedFocus(), screenDirTurner->WalkerDirAngleToScreenDir(), input);

    if (input != 0) {
        // A light push would be too short a charge to begin with.
        if (!dash->IsDoingAction()) {
            // The dash starts with full charge, and within the same frame the charge is set to
            // what the input asks for.
            dash->ChargeProgress(1);
            dash->Action();
        }
        dash->ChargeProgress(dirInputToWalkEnergy.Evaluate(input));
        dash->SetDashParamsByCurrentStrength();
        if (logInfo)
            Log::Info(this, "Dash charge progress = {0:p1}, speed = {1:f3}", dash->ChargeProgress(),
                dash->CurrentMoveSpeed());
    }
    if (dash->IsDoingAction())
        dash->BrakeInput(input == 0);
}

void PlayerInputDriveCar::OnDrawGuides(bool isPicked)
{
    const PlayerBody* body = isPicked && player ? player->Body() : nullptr;
    if (body && body->headRigidbody)
        DebugLines::Sphere(body->headRigidbody->WorldCentreOfMass(),
            mouseTargetInputSettings.stopMovingDistance, Color::Red);
}

void PlayerInputDriveCar::OnDisable()
{
    if (player)
        player->ClearMovement();
    if (screenDirTurner)
        screenDirTurner->ScreenDirInput({});
    IsStaticTurning(false);
    lastHandFootActionTime = Time::Now();
}

Vec3 PlayerInputDriveCar::DirByMouseTargetPositionCalculator::CalculateTargetForwardInput(
    Vec3 headPosition, Vec3 targetPosition, Vec3 groundUp) const
{
    const Vec3 line = targetPosition - headPosition;
    if (line == Vec3::Zero)
        return {};
    if (logInfo)
        DebugLines::Line(headPosition, targetPosition);
    // For a target nearly along the ground's up, the line hardly says which way to face. With a
    // minimum of 20, one at 10 degrees from up gives no direction, and he doesn't turn.
    const float angle = Angle(line, groundUp);
    if (angle >= targetLineToGroundUpMinAngle)
        return line.Normalized();
    if (logInfo)
        Log::Info({}, "{0} = {1:f2}, too small, don't turn (fwd = 0)", "targetLineToGroundUpAngle", angle);
    return {};
}

}
