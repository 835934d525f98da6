#include "engine/physics/Collider.h"
#include "game/entities/GameEntity.h"
#include "game/locomotion/walker/StickyWalkerScreenDirTurner.h"
#include "game/props/ChangeRoomTrigger.h"
#include "game/stories/play/CardNeeds.h"

namespace game {

/// Who points somewhere means a way, and not each thing on it: he passes posts and furniture, unless he is
/// steered up onto that, and doesn't miss a doorway by a shoulder.
class PlayerSidesteps : public Component
{
public:
    LayerMask exits;         ///< Where the triggers are that lead out of the room.
    float sight = 1.2f;      ///< So far ahead he looks.
    float clearance = 0.45f; ///< From his middle to a post that he passes.
    float shoulder = 0.3f;   ///< So much of him may miss an opening, and he still goes in.
    float detour = 1.3f;     ///< So far aside he goes to get past a thing on the floor.

    void OnStart() override
    {
        Get<StickyWalkerScreenDirTurner>()->Pointed.Add(this, &PlayerSidesteps::Sidestep);
    }

private:
    static constexpr float height = 0.3f; ///< Of his middle.

    void Sidestep(Vec3& way)
    {
        const Crawler& ground = *Get<Crawler>();
        if (!ground.IsGrounded())
            return;
        const Vec3 up = ground.GroundNormal(), here = ground.GroundPoint() + up * height;
        std::optional<Vec3> better = IntoDoorway(here, way, up);
        if (!better)
            better = PastPost(ground, here, way, up);
        if (!better)
            better = PastThing(ground, here, way, up);
        way = better.value_or(way);
    }

    std::span<Collider*> Within(const Shape& area, QueryOptions options)
    {
        return std::span(found).first(Physics::OverlapInto(found, area, options));
    }

    /// The eight ways that keys can point follow the screen, which the camera may have turned a little. Who
    /// looks at the room means its walls.
    Vec3 AlongWalls(Vec3 way) const
    {
        constexpr float exact = 0.01f, square = 90;
        const Vec2 push = Get<StickyWalkerScreenDirTurner>()->ScreenDirInput().Normalized();
        const float x = std::abs(push.x), y = std::abs(push.y);
        const bool isKey = std::min(x, y) < exact || std::abs(x - y) < exact;
        const Camera* camera = Camera::Main();
        if (!isKey || !camera)
            return way;
        const Vec3 eye = camera->transform->Forward();
        const float yaw = std::atan2(eye.x, eye.z) * Degrees;
        return Quat::Euler(0, std::round(yaw / square) * square, 0) * Vec3{push.x, 0, push.y};
    }

    std::optional<Vec3> IntoDoorway(Vec3 here, Vec3 way, Vec3 up)
    {
        constexpr float upright = 0.9f;
        if (up.y < upright)
            return {};
        const Vec3 alongWalls = AlongWalls(way);
        for (const Collider* exit : Within(Shape::Sphere(here + way * sight, sight), {exits, true})) {
            if (const auto trigger = exit->Get<ChangeRoomTrigger>(); !trigger || !trigger->IsWorking())
                continue;
            for (const Vec3 meant : {way, alongWalls})
                if (const auto better = Into(*exit, here, meant))
                    return *better == way ? std::nullopt : better;
        }
        return {};
    }
    std::optional<Vec3> Into(const Collider& exit, Vec3 here, Vec3 way) const
    {
        constexpr float steep = 0.5f, frame = 0.45f, early = 0.3f;
        const Transform& door = *exit.transform;
        const Vec3 extents = exit.WorldShape().size;
        if (extents.z >= extents.x || extents.y <= extents.x) // It is no doorway.
            return {};
        const Vec3 across = door.Right(), through = -door.Forward(), offset = exit.Bounds().center - here;
        const float pitch = Dot(way, through), distance = Dot(offset, through) - extents.z;
        if (pitch < steep || distance < 0)
            return {};
        const float aside = -Dot(offset, across), meets = aside + Dot(way, across) / pitch * distance;
        if (std::abs(meets) > extents.x + shoulder)
            return {};
        // He is clear of the frame before he gets there.
        const float clear = extents.x - frame, aim = Clamp(meets, -clear, clear);
        return std::abs(meets) <= clear ? way
                                        : through * std::max(distance - early, 0.2f) + across * (aim - aside);
    }

    static bool IsThin(const Shape& shape, Vec3 up)
    {
        constexpr float thin = 0.1f, upright = 0.8f;
        return shape.kind == Shape::Kind::Capsule && shape.radius < thin &&
            std::abs(Dot(shape.rotation * Vec3::Up, up)) > upright;
    }
    /// Table legs lead to a top that he can lie on.
    static bool IsHigh(Vec3 foot, Vec3 up, LayerMask mask)
    {
        const float high = up.y < 0 ? 0.6f : 0.86f, slack = 0.2f;
        return Physics::AnyInSphere(foot + up * high, slack, {mask});
    }

    std::optional<Vec3> PastPost(const Crawler& ground, Vec3 here, Vec3 way, Vec3 up)
    {
        const LayerMask mask = ground.groundHitMask;
        const Vec3 right = Cross(up, way);
        Collider* nearest = nullptr;
        Vec3 offset;
        for (Collider* thing : Within(Shape::Capsule(here, here + way * sight, clearance), {mask})) {
            const Shape shape = thing->WorldShape();
            // Below a table its own legs may be climbed down.
            const bool isPartOfGround = thing->Body() && thing->Body() == ground.GroundCollider()->Body();
            if (isPartOfGround || !IsThin(shape, up) || IsNamedByCard(GameEntity::GetFrom(thing)))
                continue; // The card may well want him to touch it.
            const Vec3 toIt = ProjectOnPlane(shape.position - here, up);
            const bool isNext = Dot(toIt, way) > 0 && (!nearest || toIt.Length() < offset.Length());
            if (isNext &&
                (!ground.Crawler::CanClimbOn(thing, {}, up, ground.unclimbableTags) ||
                    IsHigh(here + toIt, up, mask)))
            {
                nearest = thing;
                offset = toIt;
            }
        }
        if (!nearest)
            return {};
        const float distance = offset.Length();
        // Once he has chosen a side he keeps to it.
        if (nearest->Body() != post || Time::Now() - lastPassing > 0.5f)
            side = Dot(offset, right) > 0 ? -1 : 1;
        post = nearest->Body();
        lastPassing = Time::Now();
        const auto isFree = [&](float to) {
            return !Physics::AnyInSphere(here + offset + right * (to * (clearance + 0.1f)), 0.2f, {mask});
        };
        if (!isFree(side)) {
            if (!isFree(-side))
                return {};
            side = -side;
        }
        const Vec3 toIt = offset / distance, aside = Cross(up, toIt) * side;
        const float sine = std::min(clearance / distance, 1.0f);
        return toIt * std::sqrt(1 - sine * sine) + aside * sine;
    }

    /// The next thing in his way along the floor, if it isn't one that the card may want him on.
    GameEntity* ThingAhead(const Crawler& ground, Vec3 here, Vec3 way)
    {
        constexpr float low = 0.2f;
        GameEntity* next = nullptr;
        float least = Unlimited;
        for (Collider* solid :
            Within(Shape::Capsule(here, here + way * sight, breadth), {ground.groundHitMask})) {
            GameEntity* thing = solid->Body() ? GameEntity::GetFrom(solid) : nullptr;
            const bool isAbove = solid->Bounds().Min().y > here.y;
            if (!thing || isAbove || IsThin(solid->WorldShape(), Vec3::Up) ||
                thing->GetBoundsSafely().Max().y < low)
                continue;
            const Vec3 toIt = solid->ClosestPoint(here) - here;
            if (Dot(toIt, way) > 0 && toIt.Length() < least) {
                least = toIt.Length();
                next = thing;
            }
        }
        return IsNamedByCard(next) ? nullptr : next;
    }

    /// How far aside he gets past it; none if there is no room for him.
    std::optional<float> LanePast(GameEntity& thing, Vec3 here, Vec3 way, float to, LayerMask mask)
    {
        constexpr float step = 0.1f, close = 0.1f;
        const Vec3 right = Cross(Vec3::Up, way) * to;
        const Bounds box = thing.GetBoundsSafely();
        const float end =
            Dot(box.center - here, way) + std::abs(way.x) * box.extents.x + std::abs(way.z) * box.extents.z;
        const Hit wall = Physics::Raycast(here, right, detour + breadth, {mask});
        const float room = wall ? wall.distance - breadth : detour;
        for (float aside = step; aside <= room; aside += step) {
            const Vec3 lane = here + right * aside;
            const auto solids = Within(Shape::Capsule(lane + way * close, lane + way * end, breadth), {mask});
            if (std::ranges::none_of(solids, [](const Collider* solid) { return solid->Body(); }))
                return aside;
        }
        return std::nullopt;
    }

    // Whoever turns toward it meanwhile means the thing itself.
    std::optional<Vec3> PastThing(const Crawler& ground, Vec3 here, Vec3 way, Vec3 up)
    {
        constexpr float upright = 0.9f, floor = 0.15f, forget = 0.5f, turned = 35, least = 0.2f;
        if (up.y < upright || here.y > height + floor)
            return {};
        GameEntity* thing = ThingAhead(ground, here, way);
        if (!thing)
            return {};
        if (thing != passed || Time::Now() - lastPassing > forget) {
            passed = thing;
            passedWay = way;
            passedSide = 0;
        }
        lastPassing = Time::Now();
        if (Angle(way, passedWay) > turned)
            return {};
        std::optional<float> aside;
        for (const float to : {-1.0f, 1.0f})
            if (passedSide == 0 || passedSide == to)
                if (const auto lane = LanePast(*thing, here, way, to, ground.groundHitMask);
                    lane && (!aside || *lane < std::abs(*aside)))
                    aside = *lane * to;
        if (!aside)
            return {};
        passedSide = Sign(*aside);
        const Hit front = Physics::SphereCast(here, breadth, way, sight, {ground.groundHitMask});
        return (way * std::max(front ? front.distance : 0, least) + Cross(up, way) * *aside).Normalized();
    }

    static constexpr float breadth = 0.32f; ///< Of half of him, and a little air.

    std::array<Collider*, 48> found;
    Ref<GameEntity> passed;
    Vec3 passedWay;
    float passedSide = 0;
    Ref<Rigidbody> post; ///< That he is passing.
    float side = 1, lastPassing = -Unlimited;

    DESCRIBE(PlayerSidesteps, Component, (exits, sight, clearance, shoulder, detour))
};

}
