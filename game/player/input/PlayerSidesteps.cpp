#include "engine/physics/Collider.h"
#include "game/entities/GameEntity.h"
#include "game/locomotion/walker/StickyWalkerScreenDirTurner.h"
#include "game/player/Player.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/props/ChangeRoomTrigger.h"
#include "game/stories/play/CardNeeds.h"

namespace game {

/// Who points somewhere means a way, and not each thing on it: he passes posts and furniture, unless he is
/// steered up onto that, and doesn't miss a doorway by a shoulder.
class PlayerSidesteps : public Component
{
public:
    LayerMask exits;         ///< Where the triggers are that lead out of the room.
    LayerMask loose;         ///< What he would push along.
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
            better = OffThing(ground, here, way, up);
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
        constexpr float steep = 0.5f, frame = 0.45f, early = 0.6f;
        const Transform& door = *exit.transform;
        const Vec3 extents = exit.WorldShape().size;
        if (extents.z >= extents.x || extents.y <= extents.x) // It is no doorway.
            return {};
        const Vec3 across = door.Right(), through = -door.Forward(), offset = exit.Bounds().center - here;
        const float pitch = Dot(way, through), distance = Dot(offset, through) - extents.z;
        if (pitch < steep || distance < 0)
            return {};
        // He must be clear of the frame before he gets there.
        const float aside = -Dot(offset, across), slant = Dot(way, across) / pitch,
                    before = std::max(distance - early, 0.2f), passes = aside + slant * before,
                    meets = aside + slant * distance, clear = extents.x - frame;
        if (std::min(std::abs(passes), std::abs(meets)) > extents.x + shoulder)
            return {};
        if (std::max(std::abs(passes), std::abs(meets)) <= clear)
            return way;
        return through * before + across * (Clamp(meets, -clear, clear) - aside);
    }

    /// A thing is left the short way: straight down its side, and away from the back of a seat.
    static std::optional<Vec3> OffThing(const Crawler& ground, Vec3 here, Vec3 way, Vec3 up)
    {
        constexpr float level = 0.7f, overhanging = -0.2f, depth = 2, away = 0.3f, shortness = 2;
        const GameEntity* prop = GameEntity::GetFrom(ground.GroundCollider());
        const Ref<Rigidbody> thing = prop && prop->IsPlaceable() ? ground.GroundCollider()->Body() : nullptr;
        if (!thing || up.y < overhanging)
            return {};
        if (up.y < level)
            return way.y < -away ? std::optional(ProjectOnPlane(Vec3::Down, up).Normalized()) : std::nullopt;
        const Vec3 flat = ProjectOnPlane(way, Vec3::Up).Normalized();
        const Hit back = Physics::Raycast(here, -flat, depth, {ground.groundHitMask});
        const Vec3 front = ProjectOnPlane(back.normal, Vec3::Up).Normalized();
        if (!back || back.body != thing || Dot(front, flat) < away)
            return {};
        return ProjectOnPlane(flat + front * shortness, up).Normalized();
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
    /// From there its legs only lead to its underside, and back again.
    static bool IsBelow(const Rigidbody* thing, Vec3 here, Vec3 up, LayerMask mask)
    {
        constexpr float highest = 1;
        return thing && Physics::Raycast(here, up, highest, {mask}).body == thing;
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
                    IsHigh(here + toIt, up, mask) ||
                    IsBelow(thing->Body(), here + toIt - way * height, up, mask)))
            {
                nearest = thing;
                offset = toIt;
            }
        }
        if (!nearest)
            return {};
        const float distance = offset.Length();
        // Once he has chosen a side he keeps to it.
        if (nearest != post || Time::Now() - lastPost > 0.5f)
            side = Dot(offset, right) > 0 ? -1 : 1;
        post = nearest;
        lastPost = Time::Now();
        const auto isFree = [&](float to) {
            return !Physics::AnyInSphere(here + offset + right * (to * (clearance + 0.05f)), 0.2f, {mask});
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

    /// The card wants something on it that he holds: it had better stay on its legs.
    static bool IsToBearWhatHeHolds(const GameEntity* thing)
    {
        const Player* man = Player::Instance();
        const PlayerObjectsPicker* hands = man ? man->ObjectsPicker() : nullptr;
        return hands && !CardSendsHimTo(thing) && !hands->HasPicked(thing) &&
            std::ranges::any_of(hands->PickedGameEntities(),
                [thing](const auto& held) { return CardWantsItAt(held, thing); });
    }

    /// Around all of the prop that it is part of, or around one of the room's own things.
    static Bounds BoxAround(const Rigidbody& thing)
    {
        if (GameEntity* prop = GameEntity::GetFrom(&thing))
            return prop->GetCachedBoundsSafely();
        Vec3 min{Unlimited, Unlimited, Unlimited}, max = -min;
        for (const Collider* part : thing.Colliders())
            if (!part->IsTrigger()) {
                min = Min(min, part->Bounds().Min());
                max = Max(max, part->Bounds().Max());
            }
        return Bounds::FromMinMax(min, max);
    }
    static bool IsInTheWay(const Collider& solid, Vec3 here, LayerMask ground)
    {
        constexpr float low = 0.6f; // What is no higher than a stool he just crawls over.
        const Rigidbody* thing = solid.Body();
        return thing && solid.Bounds().Min().y < here.y &&
            (IsToBearWhatHeHolds(GameEntity::GetFrom(thing)) ||
                (ground.Has(solid.object->Layer()) && BoxAround(*thing).Max().y > low));
    }
    static float BerthOf(const Rigidbody* thing)
    {
        return IsToBearWhatHeHolds(GameEntity::GetFrom(thing)) ? wideBerth : breadth;
    }
    /// Along the floor.
    std::span<Collider*> WithinLane(Vec3 from, Vec3 to, float breadth, LayerMask ground)
    {
        return Within(Shape::Capsule(from, to, breadth), {{ground.bits | loose.bits}});
    }

    /// The next thing in his way, if it isn't one that the card may want him on.
    Rigidbody* ThingAhead(Vec3 here, Vec3 way, LayerMask ground)
    {
        Rigidbody* next = nullptr;
        float least = Unlimited;
        for (const float berth : {breadth, wideBerth})
            for (const Collider* solid : WithinLane(here, here + way * sight, berth, ground)) {
                const Vec3 toIt = solid->ClosestPoint(here) - here;
                if (Dot(toIt, way) > 0 && toIt.Length() < least && IsInTheWay(*solid, here, ground) &&
                    !IsThin(solid->WorldShape(), Vec3::Up) && berth <= BerthOf(solid->Body()))
                {
                    least = toIt.Length();
                    next = solid->Body();
                }
            }
        const GameEntity* prop = GameEntity::GetFrom(next);
        return IsNamedByCard(prop) && !IsToBearWhatHeHolds(prop) ? nullptr : next;
    }

    /// How far aside he gets past it; none if there is no room for him.
    std::optional<float> LanePast(const Rigidbody& thing, Vec3 here, Vec3 way, float to, LayerMask ground)
    {
        constexpr float step = 0.1f, close = 0.1f;
        const float berth = BerthOf(&thing);
        const Vec3 right = Cross(Vec3::Up, way) * to;
        const Bounds box = BoxAround(thing);
        const float middle = Dot(box.center - here, way),
                    end = middle + std::abs(way.x) * box.extents.x + std::abs(way.z) * box.extents.z;
        const Hit wall = Physics::Raycast(here, right, detour + breadth, {ground});
        const float room = wall ? wall.distance - breadth : detour;
        for (float aside = step; aside <= room; aside += step) {
            const Vec3 lane = here + right * aside;
            const Hit next = Physics::Raycast(lane, way, middle, {ground});
            const bool endsAtWall = next && !next.body; // Such as beside a doorway.
            if (!endsAtWall &&
                std::ranges::none_of(WithinLane(lane + way * close, lane + way * end, berth, ground),
                    [&](const Collider* solid) { return IsInTheWay(*solid, here, ground); }))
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
        const LayerMask mask = ground.groundHitMask;
        Rigidbody* thing = ThingAhead(here, way, mask);
        if (!thing)
            return {};
        if (thing != passed || Time::Now() - lastPassing > forget) {
            passed = thing;
            passedWay = way;
            passedSide = 0;
        }
        lastPassing = Time::Now();
        if (Angle(way, passedWay) > turned && !IsToBearWhatHeHolds(GameEntity::GetFrom(thing)))
            return {};
        std::optional<float> aside;
        for (const float to : {-1.0f, 1.0f})
            if (passedSide == 0 || passedSide == to)
                if (const auto lane = LanePast(*thing, here, way, to, mask);
                    lane && (!aside || *lane < std::abs(*aside)))
                    aside = *lane * to;
        if (!aside)
            return {};
        passedSide = Sign(*aside);
        const Hit front = Physics::SphereCast(here, breadth, way, sight, {mask});
        return (way * std::max(front ? front.distance : 0, least) + Cross(up, way) * *aside).Normalized();
    }

    static constexpr float breadth = 0.32f; ///< Of half of him, and a little air.
    static constexpr float wideBerth = 0.8f;

    std::array<Collider*, 48> found;
    Ref<Rigidbody> passed;
    Vec3 passedWay;
    float passedSide = 0, lastPassing = -Unlimited;
    Ref<Collider> post; ///< That he is passing.
    float side = 1, lastPost = -Unlimited;

    DESCRIBE(PlayerSidesteps, Component, (exits, loose, sight, clearance, shoulder, detour))
};

}
