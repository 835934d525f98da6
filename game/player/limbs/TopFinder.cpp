/*
 * Looks for level spots on top of things where a held thing could be put. Find collects the things
 * around the held one's foot, PlaceOn proposes a spot on each and rejects uneven ones, and the
 * cheapest spot in the pushed direction wins. The spots come from NearestOn, which keeps away from
 * the edges of the bounding box, and Below, which casts a ray down and lets At judge the hit.
 */
#include "game/player/limbs/TopFinder.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/Camera.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/player/Players.h"

namespace game {

static Vec3 FootOf(GameEntity& thing)
{
    const Bounds box = thing.GetBoundsSafely();
    return box.center - Vec3::Up * box.extents.y;
}

// Takes the smaller of the angles along the ground and on the screen, so a thing counts as in the
// way if either view agrees with the push. Without a camera the ground angle decides.
static float AngleOff(const TopFinder::Push& push, Vec3 from, Vec3 to)
{
    const float onGround = Angle(ProjectOnPlane(to - from, push.groundUp), push.onGround);
    const Camera* camera = Camera::Main();
    return camera ? std::min(onGround,
                        Angle((camera->WorldToScreen(to) - camera->WorldToScreen(from)).XY(), push.onScreen))
                  : onGround;
}

std::optional<TopFinder::Top> TopFinder::At(const Hit& hit)
{
    constexpr float level = 0.8f, lowest = 0.15f; // Who means the rug means the floor.
    // A normal with y above 0.8 is tilted by less than about 37 degrees.
    GameEntity* thing = hit && hit.normal.y > level ? GameEntity::GetFrom(hit.collider) : nullptr;
    return thing && hit.point.y > thing->GetBoundsSafely().Min().y + lowest
        ? std::optional(Top{thing, hit.point, hit.normal})
        : std::nullopt;
}

std::optional<TopFinder::Top> TopFinder::Below(GameEntity& thing, Vec3 place) const
{
    constexpr float above = 0.05f;
    const Bounds box = thing.GetBoundsSafely();
    // Starts just above the box, so that the ray meets the top surface from outside.
    const Vec3 from{place.x, box.Max().y + above, place.z};
    // Hits on other things are passed over, such as something lying on top. The first hit listed
    // for this thing decides, even if At then refuses it.
    for (const Hit& hit : Physics::RaycastAll(from, Vec3::Down, from.y - box.Min().y, {mask}))
        if (GameEntity::GetFrom(hit.collider) == &thing)
            return At(hit);
    return std::nullopt;
}

std::optional<TopFinder::Top> TopFinder::NearestOn(GameEntity& thing, Vec3 place, float margin) const
{
    Bounds box = thing.GetBoundsSafely();
    // A margin wider than the box collapses it to its middle. With a margin of 0.22, a half-width
    // of 0.3 leaves 0.08 to either side, while 0.2 leaves just the centre line.
    box.extents = Max(box.extents - Vec3{margin, 0, margin}, Vec3::Zero);
    return Below(thing, box.ClosestPoint(place));
}

std::optional<TopFinder::Top> TopFinder::RoomOn(GameEntity& thing, GameEntity& held) const
{
    constexpr float air = 0.05f;
    const Vec3 size = held.GetBoundsSafely().extents;
    // The larger half-width plus some air leaves room however the held thing is turned between the
    // two axes: 0.1 by 0.2 gives a margin of 0.25.
    return NearestOn(thing, FootOf(held), std::max(size.x, size.z) + air);
}

std::optional<TopFinder::Top> TopFinder::Find(GameEntity& held, const Push& push) const
{
    constexpr float reach = 1.2f, there = 0.12f, ahead = 0.3f, straight = 0.5f;
    const Vec3 foot = FootOf(held);
    // Starting with the held thing keeps it from being its own target. The list also stops a thing
    // with several colliders from being weighed more than once.
    std::vector<GameEntity*> seen{&held};
    std::optional<Top> best;
    float least = Unlimited;
    for (const Collider* solid : Physics::OverlapSphere(foot, reach, {mask})) {
        GameEntity* thing = GameEntity::GetFrom(solid);
        if (!thing || std::ranges::find(seen, thing) != seen.end())
            continue;
        seen.push_back(thing);
        if (Players::IsPlayerEntity(thing) || thing->PlayerInteractions().HasPicked())
            continue;
        const std::optional<Top> top = PlaceOn(*thing, held, push.onGround * ahead);
        // A spot this close to the foot is practically where the held thing is already.
        if (!top || Distance(top->point, foot) < there)
            continue;
        const float angle = AngleOff(push, foot, top->point);
        // Being off the direction makes a spot count as farther, by up to half. At 20 degrees with
        // a tolerance of 40 the factor is 1.25, so 0.8 m costs as much as 1 m straight ahead.
        const float cost = Distance(top->point, foot) * (1 + angle / push.tolerance * straight);
        if (angle < push.tolerance && cost < least) {
            least = cost;
            best = top;
        }
    }
    return best;
}

std::optional<TopFinder::Top> TopFinder::PlaceOn(GameEntity& thing, GameEntity& held, Vec3 ahead) const
{
    // Keep aside below smallest: even on the narrowest thing allowed, with the spot in its middle,
    // the probes at 0.1 stay within the half-width of 0.15.
    constexpr float margin = 0.22f, smallest = 0.15f, level = 0.95f, aside = 0.1f;
    const Bounds box = thing.GetBoundsSafely();
    if (std::min(box.extents.x, box.extents.z) < smallest)
        return std::nullopt;
    const std::optional<Top> top = NearestOn(thing, FootOf(held) + ahead, margin);
    if (!top || top->up.y < level)
        return std::nullopt;
    // A ball or a bear is no seat.
    for (const Vec3 side : {Vec3::Left, Vec3::Right, Vec3::Forward, Vec3::Back})
        if (const auto beside = Below(thing, top->point + side * aside); !beside || beside->up.y < level)
            return std::nullopt;
    return top;
}

}
