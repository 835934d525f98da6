#include "game/player/limbs/HandCarry.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/Camera.h"
#include "framework/input/InputMethodDetector.h"
#include "game/entities/GameEntity.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/Player.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/input/MouseInputStates.h"
#include "game/player/limbs/PointerWatch.h"
#include "game/stories/play/CardNeeds.h"

namespace game {

static Transform& BodyOf(GameEntity& thing)
{
    Rigidbody* body = thing.PhysicsInfo().GetRigidbodyWithMaxMass();
    return body ? *body->transform : *thing.transform;
}

bool HandCarry::IsHeavy(GameEntity& thing)
{
    constexpr float heavy = 15; // As a toy, which is some 535 in a template.
    return thing.PhysicsInfo().TotalMass() > heavy;
}

static Vec3 GroundUp(const Player& man) { return man.Walker()->Crawler()->GroundNormal(); }

void HandCarry::PutAt(Vec3 point, Vec3 up)
{
    constexpr float patience = 2;
    place = {point, up, {}};
    putEnd = Time::Now() + patience;
}

void HandCarry::PutOnto(const TopFinder::Top& top)
{
    constexpr float patience = 20;
    if (Top() != top.thing || !IsPutting()) {
        Forget();
        GoTo(top);
        isOutOfReach = true;
        armsLength = longestToTop;
        putStart = reachTime = Time::Now();
    }
    putEnd = Time::Now() + patience;
}

void HandCarry::Begin(const RigidbodyAttractToDir& pull)
{
    Forget();
    followsPush = false;
    steadySince = Time::Now();
    graspHeight = pull.Attractor()->AttractPoint().y;
    beginTime = Time::Now();
    isStillLedThere = true;
}

void HandCarry::FeelWeight(const Hand& hand)
{
    const bool isTooHeavy = IsHeavy(hand.held) && hand.man.Walker() && GroundUp(hand.man).y > 0.5f &&
        hand.man.ObjectsPicker()->GetPickedPickersAmountFor(&hand.held) < 2;
    hand.pull.HighestPlace(isTooHeavy ? std::optional(graspHeight) : std::nullopt);
}

/// How far the held thing is from another that it hides from the player.
static std::optional<float> GapInSight(GameEntity& held, GameEntity& other, Vec3 sight)
{
    constexpr float far = 1;
    std::optional<float> least;
    for (const Collider* part : held.PhysicsInfo().CollidersExcludingTriggers())
        for (const Collider* hidden : other.PhysicsInfo().CollidersExcludingTriggers())
            if (ShapeHit hit;
                part->WorldShape().Cast(sight, far, hidden->WorldShape(), hit) || hit.startsInside)
                least = std::min(least.value_or(far), hit.distance);
    return least;
}

void HandCarry::ComeDown(const Hand& hand)
{
    constexpr float press = 0.15f;
    GameEntity* victim = VictimOf(&hand.held);
    const Camera* camera = Camera::Main();
    if (!victim || !camera)
        return;
    const Vec3 sight = (victim->GetBoundsSafely().center - camera->transform->Position()).Normalized();
    if (const std::optional<float> gap = GapInSight(hand.held, *victim, sight))
        hand.pull.ReachOn(sight * (*gap + press));
}

// He pushes a full hand to where its thing is to be. Once that stands there, or his arm is stretched, and he
// still pushes that way, he wants to get on himself.
void HandCarry::FeelPush(const Hand& hand, Vec2 direction)
{
    constexpr float turn = 60, pause = 0.2f, stretching = 0.5f, standing = 0.8f, patience = 3;
    const float now = Time::Now();
    const bool pushes = direction != Vec2();
    if (!hand.isButtonDown || (!pushes && now - lastPushTime > pause)) {
        followsPush = false;
        passedTop = nullptr;
        steadySince = now;
        return;
    }
    if (!pushes)
        return;
    lastPushTime = now;
    if (steadyPush == Vec2() || Angle(direction, steadyPush) > turn) {
        steadyPush = direction;
        passedTop = nullptr;
        if (!followsPush)
            steadySince = now;
    }
    if (!Top()) {
        topSince = now;
        followsPush = followsPush || now - steadySince > stretching;
        return;
    }
    const bool isOnItsWay = isOutOfReach || IsUnderWay(hand.pull, hand.held);
    if (isOnItsWay && now - topSince < patience)
        steadySince = now;
    followsPush = now - steadySince > standing;
    if (followsPush) {
        passedTop = Top();
        Forget();
    }
}

bool HandCarry::FollowStick(const Hand& hand, Vec2 direction, bool isSteeredOn)
{
    FeelPush(hand, direction);
    constexpr float keys = 50, stick = 40, braking = 1, habit = 0.7f;
    if (hand.isButtonDown)
        buttonTime = Time::Now();
    if (TakesHimAlong())
        onHisWayTime = Time::Now();
    constexpr float finger = 0.3f; // The tap that sent him may have pushed the stick as well.
    if (isSteeredOn && Time::Now() - putStart > finger)
        putEnd = -Unlimited;
    const bool crawlsOn =
        isSteeredOn || (!hand.isButtonDown && hand.man.IsDashing() && Time::Now() - onHisWayTime > braking);
    if (IsHeavy(hand.held) || crawlsOn) {
        Rest();
        return false;
    }
    // The push that led the hand to the thing goes on for a moment, and doesn't say yet where to take it.
    isStillLedThere = isStillLedThere && direction != Vec2::Zero && Time::Now() - beginTime < habit;
    const TopFinder tops{hand.mask};
    if (isStillLedThere) {
        Rest();
    } else if (direction != Vec2::Zero) {
        const bool usesKeys =
            HasFeature(InputMethodDetector::CurrentInput(), InputMethodFeature::UseKeyboard);
        RigidbodyAttractToDir::ScreenDirGroundMapper mapper = hand.pull.screenDirGroundMapper;
        mapper.canLeaveGroundPlane = false;
        const Vec3 up = GroundUp(hand.man),
                   way = mapper.GetWorldDir(direction, hand.pull.Attractor()->AttractPoint(), up);
        SteerBy(tops, {direction, way, up, usesKeys ? keys : stick}, hand);
    } else {
        Settle(tops, hand.held);
    }
    return place && GoOn(hand);
}

void HandCarry::SteerBy(const TopFinder& tops, const TopFinder::Push& push, const Hand& hand)
{
    constexpr float turn = 30, patience = 0.3f, leaving = 0.6f, ahead = 0.3f;
    const bool isSame = pushedTo != Vec2() && Angle(push.onScreen, pushedTo) < turn;
    if (isSame)
        pushTime = Time::Now();
    const float turnedFor = Top() ? Time::Now() - pushTime : Unlimited;
    if (turnedFor > patience) {
        std::optional<TopFinder::Top> found = tops.Find(hand.held, push);
        if (found && found->thing == passedTop)
            found.reset();
        if (!found && turnedFor < leaving)
            return;
        if (!found || found->thing != Top()) {
            Forget();
            reachTime = topSince = Time::Now();
        }
        GoTo(found);
        pushTime = Time::Now();
        pushedTo = push.onScreen;
    } else if (isSame) {
        const auto next = tops.PlaceOn(*Top(), hand.held, push.onGround * ahead);
        const Transform* shoulder = hand.pull.maxDistanceTarget;
        const Vec3 from = shoulder ? shoulder->Position() : place->point;
        if (next && Distance(next->point, from) < std::max(longest, Distance(place->point, from)))
            GoTo(next);
    }
}

void HandCarry::Settle(const TopFinder& tops, GameEntity& held)
{
    pushTime = Time::Now();
    if (std::exchange(pushedTo, {}) != Vec2() && Top())
        GoTo(tops.PlaceOn(*Top(), held, {}));
}

bool HandCarry::FollowPointer(const Hand& hand, PointerWatch& pointer)
{
    constexpr float patience = 0.5f; // The arm may get there by itself.
    if (hand.isButtonDown)
        buttonTime = Time::Now();
    const bool isDragged = Input::MouseHeld(0);
    if (Input::MouseHeld(1)) // The pointer turns what he holds, and leads nowhere until it is dragged on.
        pointer.Forget();
    else if (isDragged)
        pointer.Watch(true);
    if (Input::MouseMovement() != Vec2::Zero && Camera::Main()) {
        sight = Camera::Main()->ScreenRay(Input::MousePosition());
        pointedAt = FindUnderPointer(hand.mask);
        leastOff = Unlimited;
    }
    // The pointer may still be where it led him to what he has got.
    if (isDragged && !pointer.HasDragged())
        hand.pull.ScreenDirInput({});
    // Let go of or only clicked on, it stays where he has brought it.
    if (!isDragged || !pointer.HasDragged())
        return false;
    if (!pointer.HasRested(patience)) {
        Forget();
        return false;
    }
    // The picture moves with him, but the place that the player means doesn't.
    if (!place)
        ChoosePlaceUnderPointer(hand);
    return place && GoOn(hand);
}

// Held up before a wall, a thing is to stay there, though the pointer be a little out of reach. But over a
// table it is to lie on that, not only to hide it.
void HandCarry::ChoosePlaceUnderPointer(const Hand& hand)
{
    constexpr float level = 0.7f, step = 0.05f, patience = 0.5f;
    const Hit hit = pointedAt;
    if (!hit)
        return;
    if (GameEntity* victim = VictimOf(&hand.held); victim && GameEntity::GetFrom(hit.collider) == victim)
        return GoTo(TopFinder{hand.mask}.RoomOn(*victim, hand.held));
    std::optional<TopFinder::Top> top = TopFinder::At(hit);
    // Whoever holds it over a seat, as he sees it, means the seat and not what is behind.
    const Bounds box = hand.held.GetBoundsSafely();
    if (const Camera* camera = Camera::Main(); camera && !top) {
        const Vec3 foot = box.center - Vec3::Up * box.extents.y;
        const Vec2 down = (camera->WorldToScreen(foot) - camera->WorldToScreen(box.center)).XY();
        top = TopFinder::At(FindUnderPointer(hand.mask, {0, down.y}));
    }
    const bool isLevel = hit.normal.y > level, isFloor = isLevel && !top;
    // A ball is no seat, and would roll away with him after it.
    if (top && !CardWantsItAt(&hand.held, top->thing) &&
        !TopFinder{hand.mask}.PlaceOn(*top->thing, hand.held, {}))
        top.reset();
    // On the floor it is to lie, and not only to look so from here.
    const float far = isFloor ? 0.1f
        : isLevel             ? 0.32f
                              : 1,
                off = isFloor ? ProjectOnPlane(box.center - hit.point, Vec3::Up).Length()
                              : Cross(box.center - sight.origin, sight.direction).Length();
    if (off < leastOff - step || off <= far) {
        leastOff = std::min(off, leastOff);
        nearerTime = Time::Now();
    }
    const bool isOnItsWay = Time::Now() - nearerTime < patience; // Lifted up, it takes a second.
    // Nothing can lie on a wall, unless he does: he holds it up that way, and stays where he is.
    const Vec3 up = GroundUp(hand.man);
    const bool isGround = isLevel || Dot(hit.normal, up) > level;
    if (!top && (!isGround || leastOff <= far || isOnItsWay))
        return;
    reachTime = Time::Now();
    if (top)
        GoTo(top);
    else
        place = {hit.point, up, {}};
}

void HandCarry::GoTo(const std::optional<TopFinder::Top>& top)
{
    if (!top)
        return;
    place = {top->point, top->up, top->thing};
    placeOnTop = BodyOf(*top->thing).PointToLocal(top->point);
}

void HandCarry::FollowTop()
{
    if (Top())
        place->point = BodyOf(*Top()).PointToWorld(placeOnTop);
}

bool HandCarry::GoOn(const Hand& hand)
{
    hand.pull.ScreenDirInput({});
    MeasureReach(hand);
    if (hand.man.IsDashing())
        return false;
    PutDown(hand);
    return true;
}

void HandCarry::PutDown(const Hand& hand)
{
    hand.pull.AttractStrength(1);
    Lead(hand);
    if (Top() || IsPutting())
        TurnTowardPlace(hand);
    if (Top() && !hand.isButtonDown)
        SetUpright(hand.held);
}

void HandCarry::Rest()
{
    if (!IsPutting())
        Forget();
}

void HandCarry::Forget()
{
    place.reset();
    runUp.reset();
    putEnd = -Unlimited;
    isOutOfReach = false;
    armsLength = longest;
}

std::optional<Vec3> HandCarry::PlaceOutOfReach() const
{
    return isOutOfReach && place ? std::optional(runUp.value_or(place->point)) : std::nullopt;
}

bool HandCarry::TakesHimAlong() const
{
    constexpr float patience = 3;
    return PlaceOutOfReach() && (Time::Now() - buttonTime < patience || IsPutting());
}

void HandCarry::MeasureReach(const Hand& hand)
{
    constexpr float far = 0.2f, there = 0.2f, patience = 0.7f, step = 0.12f, swaying = 0.15f, shortest = 0.5f,
                    longestRunUp = 2.5f;
    FollowTop();
    const Transform* shoulder = hand.pull.maxDistanceTarget;
    if (!place->top || !shoulder) {
        const Vec3 way = place->point - hand.held.GetBoundsSafely().ClosestPoint(place->point);
        isOutOfReach = isOutOfReach || way.Length() > far;
        return;
    }
    if (IsLeftAsItIs(hand.held)) {
        runUp.reset();
        isOutOfReach = false;
        reachTime = Time::Now();
        return;
    }
    if (runUp) {
        isOutOfReach =
            Distance(shoulder->Position(), *runUp) > there && Time::Now() - reachTime < longestRunUp;
        if (isOutOfReach)
            return;
        runUp.reset();
        reachTime = Time::Now();
    }
    // He stops while he just reaches it, or he would push the stool over. Where his arm doesn't get there
    // after all, he comes nearer.
    const bool isThere = ProjectOnPlane(WayDown(hand.pull, hand.held), place->up).Length() < there;
    const float slack = isOutOfReach ? 0 : swaying;
    isOutOfReach = !isThere && Distance(shoulder->Position(), place->point) > armsLength + slack;
    if (isOutOfReach || isThere) {
        reachTime = Time::Now();
    } else if (Time::Now() - reachTime > patience) {
        armsLength -= step;
        reachTime = Time::Now();
        if (armsLength < shortest && IsPutting())
            StepBack(shoulder->Position());
    }
}

// He lies so near, or so askew, that his arm is caught.
void HandCarry::StepBack(Vec3 shoulder)
{
    constexpr float far = 1.2f;
    const Vec3 away = ProjectOnPlane(shoulder - place->point, Vec3::Up).Normalized();
    runUp = shoulder + away * far;
    armsLength = longestToTop;
    isOutOfReach = true;
}

void HandCarry::Lead(const Hand& hand) const
{
    constexpr float there = 0.08f;
    if (place->top)
        return LeadOntoTop(hand);
    const Vec3 way = ProjectOnPlane(place->point - hand.held.GetBoundsSafely().center, place->up);
    hand.pull.ScreenDirInput({});
    hand.pull.WorldDirInput(way.Length() > there ? way.Normalized() : Vec3());
    if (way.Length() <= there) // And not where the hand was last pulled, which is beyond.
        hand.pull.OverrideIdleAttractorPosition(hand.pull.Attractor()->AttractPoint() + way);
}

void HandCarry::LeadOntoTop(const Hand& hand) const
{
    constexpr float above = 0.25f, edge = 0.12f, over = 0.12f, there = 0.03f;
    const Vec3 palm = hand.pull.Attractor()->AttractPoint(), up = place->up,
               way = WayDown(hand.pull, hand.held), aside = ProjectOnPlane(way, up);
    const float down = Dot(way, up);
    Vec3 next = way;
    if (aside.Length() > over) {
        // Below the edge it would catch the thing from underneath, so it rises near to him.
        const Transform* shoulder = hand.pull.maxDistanceTarget;
        const Vec3 back = shoulder ? ProjectOnPlane(shoulder->Position() - palm, up) : Vec3();
        next = Lerp(back / 2, aside, Clamp01(1 - down / edge)) + up * (down + above);
    }
    hand.pull.BringTo(palm + (next.Length() > there ? next : Vec3()));
}

// What he has by its end may hang behind his hand, and his arm is only so long.
void HandCarry::TurnTowardPlace(const Hand& hand) const
{
    constexpr float speed = 150, near = 0.1f, there = 0.12f;
    Rigidbody* body = hand.held.PhysicsInfo().GetRigidbodyWithMaxMass();
    const Vec3 palm = hand.pull.Attractor()->AttractPoint(), middle = hand.held.GetBoundsSafely().center;
    const Vec3 now = ProjectOnPlane(middle - palm, place->up),
               wanted = ProjectOnPlane(place->point - palm, place->up);
    const bool isThere = ProjectOnPlane(place->point - middle, place->up).Length() < there;
    if (body && !isThere && now.Length() > near && wanted.Length() > near)
        body->MoveRotation(RotateToward(
            body->Rotation(), Quat::FromTo(now, wanted) * body->Rotation(), speed * Time::Delta()));
}

void HandCarry::SetUpright(GameEntity& held) const
{
    constexpr float speed = 90;
    Rigidbody* body = held.PhysicsInfo().GetRigidbodyWithMaxMass();
    if (!body)
        return;
    const Vec3 up = body->Rotation() * Vec3::Up;
    if (Angle(up, place->up) < turnedOver)
        body->MoveRotation(RotateToward(
            body->Rotation(), Quat::FromTo(up, place->up) * body->Rotation(), speed * Time::Delta()));
}

bool HandCarry::IsUnderWay(const RigidbodyAttractToDir& pull, GameEntity& held) const
{
    constexpr float there = 0.08f, askew = 10, still = 0.03f;
    if (!Top())
        return false;
    const Rigidbody* body = held.PhysicsInfo().GetRigidbodyWithMaxMass();
    const float tilt = body ? Angle(body->Rotation() * Vec3::Up, place->up) : 0;
    const bool hangsBeside =
        IsLeftAsItIs(held) && !CardCountsDownFor(&held) && body && body->Velocity().Length() < still;
    return (!hangsBeside && WayDown(pull, held).Length() > there) || (tilt > askew && tilt < turnedOver);
}

bool HandCarry::IsLeftAsItIs(GameEntity& held) const { return IsPutting() && !CardWantsItAt(&held, Top()); }

Vec3 HandCarry::WayDown(const RigidbodyAttractToDir& pull, GameEntity& held) const
{
    const Vec3 up = place->up;
    const Bounds box = held.GetBoundsSafely();
    const float height = std::max(Dot(box.extents, {std::abs(up.x), std::abs(up.y), std::abs(up.z)}),
        Dot(box.center - pull.Attractor()->AttractPoint(), up));
    return place->point - (box.center - up * height);
}

}
