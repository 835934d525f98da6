#include "game/player/limbs/HandCarry.h"
#include "game/entities/GameEntity.h"

namespace game {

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
    constexpr float far = 0.4f, there = 0.2f, patience = 1.2f, step = 0.12f;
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

Vec3 HandCarry::WayDown(const RigidbodyAttractToDir& hand, GameEntity& held) const
{
    constexpr float thickness = 0.09f; // The hand may be below what it holds.
    const Vec3 up = place->up;
    const Bounds box = held.GetBoundsSafely();
    const float height = std::max(Dot(box.extents, {std::abs(up.x), std::abs(up.y), std::abs(up.z)}),
        Dot(box.center - hand.Attractor()->AttractPoint(), up) + thickness);
    return place->point - (box.center - up * height);
}

}
