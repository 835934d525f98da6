#include "game/player/limbs/HandCarry.h"
#include "game/entities/GameEntity.h"

namespace game {

static Transform& BodyOf(GameEntity& thing)
{
    Rigidbody* body = thing.PhysicsInfo().GetRigidbodyWithMaxMass();
    return body ? *body->transform : *thing.transform;
}

void HandCarry::PutAt(Place value)
{
    constexpr float patience = 2;
    place = value;
    putEnd = Time::Now() + patience;
}

void HandCarry::HoldAt(Place value)
{
    place = value;
    reachTime = Time::Now();
    if (Top())
        placeOnTop = BodyOf(*Top()).PointToLocal(value.point);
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

void HandCarry::SteerBy(
    const TopFinder& tops, const TopFinder::Push& push, const RigidbodyAttractToDir& hand, GameEntity& held)
{
    constexpr float turn = 30, patience = 0.3f, leaving = 0.6f, ahead = 0.3f;
    const bool isSame = pushedTo != Vec2() && Angle(push.onScreen, pushedTo) < turn;
    if (isSame)
        pushTime = Time::Now();
    const float turnedFor = Top() ? Time::Now() - pushTime : Unlimited;
    if (turnedFor > patience) {
        const std::optional<TopFinder::Top> found = tops.Find(held, push);
        if (!found && turnedFor < leaving)
            return;
        if (!found || found->thing != Top()) {
            Forget();
            reachTime = Time::Now();
        }
        GoTo(found);
        pushTime = Time::Now();
        pushedTo = push.onScreen;
    } else if (isSame) {
        const auto next = tops.PlaceOn(*Top(), held, push.onGround * ahead);
        const Vec3 shoulder = hand.maxDistanceTarget ? hand.maxDistanceTarget->Position() : place->point;
        if (next && Distance(next->point, shoulder) < std::max(longest, Distance(place->point, shoulder)))
            GoTo(next);
    }
}

void HandCarry::Settle(const TopFinder& tops, GameEntity& held)
{
    pushTime = Time::Now();
    if (std::exchange(pushedTo, {}) != Vec2() && Top())
        GoTo(tops.PlaceOn(*Top(), held, {}));
}

void HandCarry::Forget()
{
    place.reset();
    putEnd = -Unlimited;
    isOutOfReach = false;
    armsLength = longest;
}

std::optional<Vec3> HandCarry::PlaceOutOfReach() const
{
    return isOutOfReach && place ? std::optional(place->point) : std::nullopt;
}

void HandCarry::MeasureReach(const RigidbodyAttractToDir& hand, GameEntity& held)
{
    constexpr float far = 0.4f, there = 0.2f, patience = 0.7f, step = 0.12f;
    FollowTop();
    if (!place->top || !hand.maxDistanceTarget) {
        const Vec3 way = place->point - held.GetBoundsSafely().ClosestPoint(place->point);
        isOutOfReach = isOutOfReach || way.Length() > far;
        return;
    }
    // He stops while he just reaches it, or he would push the stool over. Where his arm doesn't get there
    // after all, he comes nearer.
    isOutOfReach = Distance(hand.maxDistanceTarget->Position(), place->point) > armsLength;
    if (isOutOfReach || ProjectOnPlane(WayDown(hand, held), place->up).Length() < there) {
        reachTime = Time::Now();
    } else if (Time::Now() - reachTime > patience) {
        armsLength -= step;
        reachTime = Time::Now();
    }
}

void HandCarry::Lead(RigidbodyAttractToDir& hand, GameEntity& held) const
{
    constexpr float there = 0.08f;
    if (place->top)
        return LeadOntoTop(hand, held);
    const Vec3 way = ProjectOnPlane(place->point - held.GetBoundsSafely().center, place->up);
    hand.ScreenDirInput({});
    hand.WorldDirInput(way.Length() > there ? way.Normalized() : Vec3());
}

void HandCarry::LeadOntoTop(RigidbodyAttractToDir& hand, GameEntity& held) const
{
    constexpr float above = 0.25f, edge = 0.12f, over = 0.12f, there = 0.03f;
    const Vec3 palm = hand.Attractor()->AttractPoint(), up = place->up, way = WayDown(hand, held),
               aside = ProjectOnPlane(way, up);
    const float down = Dot(way, up);
    Vec3 next = way;
    if (aside.Length() > over) {
        // Below the edge it would catch the thing from underneath, so it rises near to him.
        const Vec3 back =
            hand.maxDistanceTarget ? ProjectOnPlane(hand.maxDistanceTarget->Position() - palm, up) : Vec3();
        next = Lerp(back / 2, aside, Clamp01(1 - down / edge)) + up * (down + above);
    }
    hand.BringTo(palm + (next.Length() > there ? next : Vec3()));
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

bool HandCarry::IsUnderWay(const RigidbodyAttractToDir& hand, GameEntity& held) const
{
    constexpr float there = 0.08f, askew = 10;
    if (!Top())
        return false;
    const Rigidbody* body = held.PhysicsInfo().GetRigidbodyWithMaxMass();
    const float tilt = body ? Angle(body->Rotation() * Vec3::Up, place->up) : 0;
    return WayDown(hand, held).Length() > there || (tilt > askew && tilt < turnedOver);
}

Vec3 HandCarry::WayDown(const RigidbodyAttractToDir& hand, GameEntity& held) const
{
    const Vec3 up = place->up;
    const Bounds box = held.GetBoundsSafely();
    const float height = std::max(Dot(box.extents, {std::abs(up.x), std::abs(up.y), std::abs(up.z)}),
        Dot(box.center - hand.Attractor()->AttractPoint(), up));
    return place->point - (box.center - up * height);
}

}
