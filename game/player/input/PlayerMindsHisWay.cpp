#include "engine/physics/Collider.h"
#include "framework/RunOrder.h"
#include "game/entities/GameEntity.h"
#include "game/locomotion/walker/StickyWalkerScreenDirTurner.h"
#include "game/props/ChangeRoomTrigger.h"
#include "game/stories/play/CardNeeds.h"

namespace game {

/// Who points somewhere means a way, and not each thing on it. He keeps his angle over the edges of the room,
/// comes down a wall as he went up, passes what is too thin to climb, and doesn't miss a doorway by a
/// shoulder. Works on the walker beside it, after its turner.
class PlayerMindsHisWay : public Component
{
public:
    static constexpr int runOrder = RunOrder::beforeWalkers + 1;

    LayerMask exits;         ///< Where the triggers are that lead out of the room.
    float sight = 1.2f;      ///< So far ahead he looks.
    float clearance = 0.45f; ///< From his middle to a post that he passes.
    float shoulder = 0.3f;   ///< That much of him beside an opening is too much of him to climb the wall.

    void OnStart() override
    {
        turner = Get<StickyWalkerScreenDirTurner>();
        turner->Walker()->Crawler()->Teleported.Add(this, &PlayerMindsHisWay::OnTeleported);
    }
    void OnPhysicsStep() override
    {
        const Crawler& ground = *turner->Walker()->Crawler();
        const bool isSent = turner->TargetForwardInput() != Vec3::Zero;
        if (isSent)
            course.reset();
        if (course)
            course->GoOnTo(ground);
        stick = isSent ? Vec2() : turner->ScreenDirInput();
        if (stick == Vec2::Zero || !turner->EnabledAndActive()) {
            keepsCourse = false;
            return;
        }
        const Camera* const camera = Camera::Main();
        view = camera ? camera->transform->Rotation() : Quat();
        Vec3 way = Meant(ground);
        if (ground.IsGrounded()) {
            const Vec3 up = ground.GroundNormal(), here = ground.GroundPoint() + up * height;
            std::optional<Vec3> better = IntoDoorway(here, way, up);
            if (!better)
                better = PastPost(ground, here, way, up);
            way = better.value_or(way);
        }
        turner->Walker()->TurnToTargetForward(way, turner->inputToTurnStrength.Evaluate(stick.Length()));
    }

private:
    static constexpr float height = 0.3f; ///< Of his middle.

    /// The way that the player means, whatever the ground. It goes along over each edge.
    struct Course
    {
        Vec2 stick;
        Vec3 view;        ///< Of the camera at that time.
        Vec3 forward, up; ///< On what the room itself is made of.

        void GoOnTo(const Crawler& ground)
        {
            if (!ground.GroundCollider() || ground.GroundCollider()->Body())
                return;
            forward = Quat::FromTo(up, ground.GroundNormal()) * forward;
            up = ground.GroundNormal();
        }
        /// 1 for the way itself, -1 for the way back, 0 for any other.
        float LikenessTo(Vec2 other) const
        {
            constexpr float alike = 0.87f;
            const float likeness = Dot(stick.Normalized(), other.Normalized());
            return std::abs(likeness) > alike ? Sign(likeness) : 0;
        }
        /// What stands in the way turns it only for as long as that takes: over furniture it goes straight.
        Vec3 On(const Crawler& ground) const
        {
            const Vec3 normal = ground.GroundNormal(), round = Cross(normal, Cross(forward, up));
            // Along its sides it goes on as it is.
            return round.Length() > 0.3f ? round.Normalized() : ground.DirForward();
        }
    };

    void OnTeleported(Crawler*, Vec3, Quat) { course.reset(); }

    /// Once he faces where the player points, he keeps his course for as long as that doesn't change.
    Vec3 Meant(const Crawler& ground)
    {
        constexpr float facing = 1;
        const float likeness = course ? course->LikenessTo(stick) : 0;
        if (!turner->dirLock.steadyDirInput.IsSteady() || likeness <= 0)
            keepsCourse = false;
        if (keepsCourse)
            return course->On(ground);
        const Vec3 pointed = Pointed(ground);
        keepsCourse = turner->IsDirLocked() ||
            (turner->dirLock.steadyDirInput.IsSteady() && Angle(pointed, ground.DirForward()) <= facing);
        if (!keepsCourse)
            return pointed;
        // Who turns the stick little by little means another way in the end.
        const Vec2 since = likeness != 0 ? course->stick * likeness : stick;
        course = Course{since, view * Vec3::Forward, ground.DirForward(), ground.GroundNormal()};
        return course->On(ground);
    }

    // On a wall the screen could mean many ways. What led him up leads him down again, until he steers
    // otherwise.
    Vec3 Pointed(const Crawler& ground)
    {
        constexpr float steep = 0.7f, otherwise = 0.15f, otherView = 25;
        const Vec3 facing = turner->GroundIsFront() ? ground.GroundNormal() : -ground.GroundNormal();
        const Vec3 mapped = Quat::FromTo(view * Vec3::Back, facing) * view * Vec3{stick.x, stick.y, 0};
        if (course && Angle(view * Vec3::Forward, course->view) > otherView)
            course.reset();
        if (!course)
            return mapped;
        const float likeness = course->LikenessTo(stick);
        if (likeness != 0)
            otherwiseTime = 0;
        else if ((otherwiseTime += Time::Delta()) > otherwise)
            course.reset();
        const bool isOnWall = std::abs(ground.GroundNormal().y) < steep;
        return likeness != 0 && isOnWall ? course->On(ground) * likeness : mapped;
    }

    std::span<Collider*> Within(const Shape& area, QueryOptions options)
    {
        return std::span(found).first(Physics::OverlapInto(found, area, options));
    }

    std::optional<Vec3> IntoDoorway(Vec3 here, Vec3 way, Vec3 up)
    {
        constexpr float upright = 0.9f, steep = 0.5f, frame = 0.45f;
        if (up.y < upright)
            return {};
        for (const Collider* exit : Within(Shape::Sphere(here + way * sight, sight), {exits, true})) {
            if (const auto trigger = exit->Get<ChangeRoomTrigger>(); !trigger || !trigger->IsWorking())
                continue;
            const Transform& door = *exit->transform;
            const Vec3 extents = exit->WorldShape().size;
            if (extents.z >= extents.x || extents.y <= extents.x) // It is no doorway.
                continue;
            const Vec3 across = door.Right(), through = -door.Forward(),
                       offset = exit->Bounds().center - here;
            const float pitch = Dot(way, through), distance = Dot(offset, through) - extents.z;
            if (pitch < steep || distance < 0)
                continue;
            const float aside = -Dot(offset, across), meets = aside + Dot(way, across) / pitch * distance;
            if (std::abs(meets) > extents.x + shoulder || std::abs(meets) <= extents.x - frame)
                continue;
            const float aim = std::copysign(extents.x - frame, meets);
            return through * std::max(distance, 0.2f) + across * (aim - aside);
        }
        return {};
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

    Ref<StickyWalkerScreenDirTurner> turner;
    Vec2 stick;
    Quat view;
    std::optional<Course> course;
    bool keepsCourse = false;
    float otherwiseTime = 0; ///< Since when he points neither along his course nor back.
    std::array<Collider*, 48> found;
    Ref<Rigidbody> post; ///< That he is passing.
    float side = 1, lastPassing = -Unlimited;

    DESCRIBE(PlayerMindsHisWay, Component, (exits, sight, clearance, shoulder))
};

}
