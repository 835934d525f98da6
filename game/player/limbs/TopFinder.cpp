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

static float AngleOff(const TopFinder::Push& push, Vec3 from, Vec3 to)
{
    const float onGround = Angle(ProjectOnPlane(to - from, push.groundUp), push.onGround);
    const Camera* camera = Camera::Main();
    return camera ? std::min(onGround,
                        Angle((camera->WorldToScreen(to) - camera->WorldToScreen(from)).XY(), push.onScreen))
                  : onGround;
}

std::optional<TopFinder::Top> TopFinder::Find(GameEntity& held, const Push& push) const
{
    constexpr float reach = 1.2f, there = 0.12f, ahead = 0.3f, straight = 0.5f;
    const Vec3 foot = FootOf(held);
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
        if (!top || Distance(top->point, foot) < there)
            continue;
        const float angle = AngleOff(push, foot, top->point);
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
    constexpr float margin = 0.22f, smallest = 0.15f, lowest = 0.2f, level = 0.95f, aside = 0.1f;
    Bounds box = thing.GetBoundsSafely();
    const Vec3 bottom = box.Min();
    if (std::min(box.extents.x, box.extents.z) < smallest)
        return std::nullopt;
    const float top = box.Max().y + 0.05f;
    box.extents = Max(box.extents - Vec3{margin, 0, margin}, Vec3::Zero);
    const Vec3 middle = box.ClosestPoint(FootOf(held) + ahead);
    const auto isFlat = [&](const Hit& hit) {
        return hit && hit.normal.y > level && hit.point.y > bottom.y + lowest;
    };
    const auto below = [&](Vec3 offset) {
        const Vec3 from = Vec3{middle.x, top, middle.z} + offset;
        for (const Hit& hit : Physics::RaycastAll(from, Vec3::Down, top - bottom.y, {mask}))
            if (GameEntity::GetFrom(hit.collider) != &held)
                return hit;
        return Hit();
    };
    const Hit ground = below({});
    if (!isFlat(ground))
        return std::nullopt;
    // A ball or a bear is no seat.
    for (const Vec3 side : {Vec3::Left, Vec3::Right, Vec3::Forward, Vec3::Back})
        if (!isFlat(below(side * aside)))
            return std::nullopt;
    return Top{&thing, ground.point, ground.normal};
}

}
