#include "game/locomotion/crawlers/RoundCrawler.h"
#include "engine/physics/Collider.h"

namespace game {

/// How far it is to the things about a place, gathered once for all steps of a move.
class RoundCrawler::Field
{
public:
    struct Sample
    {
        Collider* nearest = nullptr; ///< Of what can be climbed.
        float distance = Unlimited;  ///< The soft minimum.
        Vec3 gradient;               ///< Shorter than 1 between things, and nothing in the middle of a slot.
        Vec3 pushBack;               ///< Out of what can't be climbed.
    };

    Field(const RoundCrawler& crawler, Vec3 middle, float way) : crawler(crawler)
    {
        const Shape about = Shape::Sphere(middle, crawler.radius + crawler.grip + way);
        count = Physics::OverlapInto(colliders, about, {crawler.groundHitMask});
        const auto isPassable = [&](const Collider* found) { return crawler.IsPassable(*found); };
        count = static_cast<int>(
            std::remove_if(colliders.begin(), colliders.begin() + count, isPassable) - colliders.begin());
        for (int i = 0; i < count; ++i)
            shapes[i] = colliders[i]->WorldShape();
    }

    Sample At(Vec3 middle) const
    {
        const Shape ball = Shape::Sphere(middle, crawler.radius);
        Sample sample;
        float weights = 0, heaviest = 0;
        for (int i = 0; i < count; ++i) {
            const ShapeGap gap = ball.Gap(shapes[i], crawler.grip);
            if (gap.distance >= crawler.grip)
                continue;
            if (!crawler.Crawler::CanClimbOn(colliders[i], gap.point, gap.normal, crawler.unclimbableTags)) {
                sample.pushBack += gap.normal *
                    std::max(crawler.borderPushBack - gap.distance - Dot(sample.pushBack, gap.normal), 0.0f);
                continue;
            }
            const float weight = std::exp(std::min(-gap.distance / crawler.blending, 30.0f));
            weights += weight;
            sample.gradient += gap.normal * weight;
            if (weight > heaviest) {
                heaviest = weight;
                sample.nearest = colliders[i];
            }
        }
        if (sample.nearest) {
            sample.gradient /= weights;
            sample.distance = crawler.radius - crawler.blending * std::log(weights);
        }
        return sample;
    }

    /// Whether the underside there is so low that it can let itself down from it.
    bool IsLow(Vec3 underside, Vec3 middle) const
    {
        constexpr float low = 0.72f; // His legs stay hanging on anything higher.
        const Hit hit = Physics::Raycast(middle, Vec3::Down, low, {crawler.groundHitMask});
        return hit && hit.normal.y > 0.7f && underside.y - hit.point.y < low &&
            crawler.CanClimbOn(hit.collider, hit.point, hit.normal, crawler.unclimbableTags);
    }

private:
    const RoundCrawler& crawler;
    std::array<Collider*, 48> colliders;
    std::array<Shape, 48> shapes;
    int count;
};

bool RoundCrawler::IsPassable(const Collider& collider) const
{
    return collider.Body() && std::ranges::count(passable, collider.Body(), &Ref<Rigidbody>::Get) > 0;
}

bool RoundCrawler::CanClimbOn(Collider* collider, Vec3 point, Vec3 normal, const Tags& tags) const
{
    return collider && !IsPassable(*collider) && RayCrawler::CanClimbOn(collider, point, normal, tags);
}

/// On its way along the level.
struct RoundCrawler::Roll
{
    Vec3 middle, up;
    Vec3 heading, forward; ///< It may roll sideways.

    /// Gives the ground there; without any it stays where it was.
    Collider* Step(const Field& field, float radius, float length)
    {
        Vec3 next = middle + heading * length;
        const Field::Sample there = field.At(next);
        if (!there.nearest)
            return nullptr;
        // Where things on both sides are too near it squeezes on as it is.
        const float slope = there.gradient.Length();
        const Vec3 normal = slope > 0.25f ? there.gradient / slope : up;
        // Over the edge of a low board it goes straight down, as if that were a box. Else it would swing in
        // under it, and go round it for ever.
        constexpr float overhang = -0.3f;
        if (heading.y < 0 && up.y > overhang && normal.y <= overhang &&
            field.IsLow(next - normal * there.distance, next))
        {
            middle = next;
            Tilt(ProjectOnPlane(up, Vec3::Up).Normalized());
            return there.nearest;
        }
        next += there.gradient *
            Clamp((radius - there.distance) / std::max(slope * slope, 0.25f), -2 * length, 2 * length);
        middle = next + ClampLength(ProjectOnPlane(there.pushBack, normal), 2 * length);
        Tilt(normal);
        return there.nearest;
    }

private:
    void Tilt(Vec3 normal)
    {
        const Quat tilt = Quat::FromTo(std::exchange(up, normal), normal);
        heading = tilt * heading;
        forward = tilt * forward;
    }
};

void RoundCrawler::Move(Vec3 motion)
{
    constexpr float longestStep = 0.02f, longestWay = 1;
    const Vec3 along = ProjectOnPlane(motion, GroundNormal());
    const float way = std::min(along.Length(), longestWay);
    if (way < 1e-6f)
        return;
    Roll roll{CurrentHold().middle, GroundNormal(), along.Normalized(), DirForward()};
    const Field field(*this, roll.middle, way);
    const int steps = static_cast<int>(std::ceil(way / longestStep));
    Collider* ground = nullptr;
    for (int i = 0; i < steps; ++i) {
        ground = roll.Step(field, radius, way / static_cast<float>(steps));
        if (!ground)
            break;
    }
    UpdateGroundInfo(ground, roll.middle - roll.up * radius, roll.up);
    DirForward(roll.forward);
    transform->PositionAndRotation(GroundPoint(), DirRotation());
    RideOn(ground ? ground->Body() : nullptr);
}

std::vector<RoundCrawler::Hold> RoundCrawler::StridesFrom(const Hold& start, float length, Vec3 place) const
{
    constexpr int directions = 8, steps = 4;
    const Field field(*this, start.middle, length);
    const Vec3 toward = ProjectOnPlane(place - start.middle, start.up).Normalized();
    const Vec3 first = toward == Vec3::Zero ? Quat::FromTo(Vec3::Up, start.up) * Vec3::Forward : toward;
    std::vector<Hold> holds;
    for (int i = 0; i < directions; ++i) {
        const Vec3 heading = Quat::AngleAxis(360.0f / directions * static_cast<float>(i), start.up) * first;
        Roll roll{start.middle, start.up, heading, heading};
        int step = 0;
        while (step < steps && roll.Step(field, radius, length / steps))
            ++step;
        if (step == steps && Distance(roll.middle, start.middle) > length / 2)
            holds.push_back({roll.middle, roll.up});
    }
    return holds;
}

}
