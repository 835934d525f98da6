// What uses a ray crawler's way of walking without moving a crawler of its own.
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/rendering/DebugLines.h"
#include "framework/values/SmoothValues.h"
#include "game/locomotion/crawlers/RayCrawler.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/Player.h"

namespace game {

// Null when there is no walker, no crawler or one of another kind, so callers test the result
// before they walk.
static const RayCrawler* RayCrawlerOf(const StickyWalker* walker)
{
    return walker && walker->Crawler() ? walker->Crawler()->As<RayCrawler>() : nullptr;
}

/// Toolbox: Keeps its object on the surface, some way of walking behind a point of the player or ahead of it.
class RayCrawlerFollower : public Component
{
public:
    Crawler::Tags unclimbableTags{"Unclimbable"};
    Ref<Transform> refWaypoint;
    SmoothRotation smoothRotation{0, 0, Vec3::Zero, 9999, 0}; ///< Of the direction in which it sets off.
    float distance = 0.5f;                                    ///< Below 0 it runs ahead.
    Ref<StickyWalker> stickyWalker;                           ///< That of the player above, if there is one.

    // A positive distance looks back along the waypoint's forward axis, a negative one along it.
    // The sign is spent here, so the walk itself takes only the absolute length.
    Quat WalkDirRotation() const
    {
        return Quat::Look(refWaypoint->Forward() * (distance < 0 ? 1.0f : -1.0f), refWaypoint->Up());
    }

    // The walker of a player above replaces one that was set before. The smoothing starts at the
    // present direction, else the first frames could turn in from its initial value.
    void OnStart() override
    {
        if (const Ref<Player> player = GetAbove<Player>())
            stickyWalker = player->Walker();
        if (refWaypoint)
            smoothRotation.ValueAsQuaternion(WalkDirRotation());
    }

    // Walks anew from the waypoint each time, so errors don't add up; of its own state only the
    // smoothed direction carries over.
    void OnAfterFrame() override
    {
        const RayCrawler* crawler = RayCrawlerOf(stickyWalker);
        if (!crawler || !refWaypoint)
            return;
        smoothRotation.FollowToTargetValue(WalkDirRotation());
        // From the fifth step on each one is logged, the tenth is the last, and six or more also
        // end in a warning.
        constexpr int manySteps = 5, mostSteps = 10;
        RayCrawler::WalkResult walk;
        walk.lengthLeft = std::abs(distance);
        walk.position = refWaypoint->Position();
        walk.rotation = smoothRotation.ValueAsQuaternion();
        int steps = 0;
        // Each step sets off where the one before ended, with the length left over. The first is
        // taken even at distance 0, as only a step can tell whether there is ground.
        do {
            walk = crawler->StickyWalk(walk.position, walk.rotation, walk.lengthLeft, unclimbableTags);
            if (++steps >= manySteps)
                Log::Info(this, "{0} walk time {1}, length left = {2}, ground = {3}", Name(), steps,
                    walk.lengthLeft, walk.groundHit.collider);
        } while (IsUnderWay(walk) && walk.lengthLeft > 0 && steps < mostSteps);

        // A walk cut off by the step limit still counts. With a positive distance it looked
        // backward, so a half turn about its own up makes the object face the waypoint's way
        // again. Without ground, or at a wall, the straight line serves instead: 0.5 gives half a
        // unit behind in the waypoint's own space, -0.5 half a unit ahead.
        if (IsUnderWay(walk))
            transform->PositionAndRotation(
                walk.position, walk.rotation * Quat::Euler(0, distance > 0 ? 180 : 0, 0));
        else
            transform->PositionAndRotation(
                refWaypoint->PointToWorld(Vec3::Back * distance), refWaypoint->Rotation());
        if (steps > manySteps)
            Log::Warning(this, "{0} follow sticker walk times = {1}", Name(), steps);
    }

private:
    static bool IsUnderWay(const RayCrawler::WalkResult& walk)
    {
        return walk.hasHitGround && !walk.stoppedByWall;
    }

    DESCRIBE(RayCrawlerFollower, Component,
        (unclimbableTags, refWaypoint, smoothRotation, distance, stickyWalker), (WalkDirRotation))
};

/// Toolbox: Puts a walker onto whatever climbable thing the ball beside this touches most in front of it.
class RayCrawlerPositionByRigidbody : public Component
{
public:
    Ref<StickyWalker> stickyWalker;
    Ref<Transform> ignoreCollidersRoot; ///< The ball passes through all below it.
    Ref<SphereCollider> sphereCollider;

    // Pairs are set up once: colliders that come below the root later are not among them.
    void OnStart() override
    {
        if (const Ref<Collider> own = Get<Collider>(); own && ignoreCollidersRoot)
            for (Collider* other : ignoreCollidersRoot->GetAllBelow<Collider>(true))
                Physics::IgnorePair(own, other);
    }

    void OnContactStay(const Contact& contact) override
    {
        const Crawler* crawler = stickyWalker ? stickyWalker->Crawler().Get() : nullptr;
        if (!crawler || !sphereCollider || !crawler->groundHitMask.Has(contact.otherObject->Layer()))
            return;
        Transform& walker = *stickyWalker->transform;
        const Vec3 centre = sphereCollider->transform->PointToWorld(sphereCollider->Centre());
        const Contact::Point* best = nullptr;
        // Lets the first climbable point win whatever its angle. After that only a smaller angle
        // replaces it, so of two equal ones the earlier stays.
        float bestAngle = Unlimited;
        for (const Contact::Point& touch : contact.points) {
            if (!crawler->CanClimbOn(contact.other, touch.point, touch.normal, crawler->unclimbableTags))
                continue;
            Log::Info(this, "Contact collider {0}", contact.other->Name());
            const float angle = Angle(walker.Forward(), touch.point - centre);
            if (angle < bestAngle) {
                bestAngle = angle;
                best = &touch;
            }
        }
        if (!best)
            return;
        // The smallest turn that takes its up onto the normal, in world space and therefore on the
        // left. From a floor with forward (0, 0, 1) to a wall with normal (0, 0, -1), forward
        // becomes (0, 1, 0): it faces up the wall.
        walker.PositionAndRotation(best->point, Quat::FromTo(walker.Up(), best->normal) * walker.Rotation());
        stickyWalker->ForwardStrength(0);
        DebugLines::Ray(best->point, best->normal, Color::Yellow);
    }

    DESCRIBE(RayCrawlerPositionByRigidbody, Component, (stickyWalker, ignoreCollidersRoot, sphereCollider))
};

/// Toolbox: Draws what lies ahead of a walker and which way it would take, while debug lines are shown.
class RayCrawlerDebugger : public Component
{
public:
    Ref<StickyWalker> walker;
    Ref<RayCrawlerFollower> bodyFollowSticker;
    float walkDistance = 3;
    bool drawNormals = true;

    // Repeats the crawler's steps without moving anything. Unlike the follower it doesn't end at a
    // wall or where ground is missing, but goes on while length and steps last.
    void DrawWalkPath(
        const Transform& target, float length, const Crawler::Tags& unclimbableTags, Color color) const
    {
        // Should a step use up no length, this limit is what ends the loop.
        constexpr int mostSteps = 20;
        constexpr Vec3 markSize{0.05f, 0.05f, 0.05f};
        const RayCrawler* crawler = RayCrawlerOf(walker);
        Vec3 position = target.Position();
        Quat rotation = target.Rotation();
        for (int step = 0; crawler && length > 0 && step < mostSteps; ++step) {
            const RayCrawler::WalkResult walk =
                crawler->StickyWalk(position, rotation, length, unclimbableTags);
            DebugLines::Line(position, walk.position, color);
            if (drawNormals && walk.rotation != rotation) {
                DebugLines::Box({walk.groundHit.point, markSize}, Color::Yellow);
                DebugLines::Ray(walk.groundHit.point, walk.groundHit.normal, Color::Yellow);
            }
            if (walk.stoppedByWall) {
                DebugLines::Box({walk.wallHit.point, markSize}, Color::Red);
                DebugLines::Line(walk.wallHit.point, walk.position, Color::Red);
                DebugLines::Line(position, walk.wallHit.point, Color::Red);
            }
            position = walk.position;
            rotation = walk.rotation;
            length = walk.lengthLeft;
        }
    }

    void OnFrame() override
    {
        const RayCrawler* crawler = RayCrawlerOf(walker);
        if (!crawler || !DebugLines::areShown)
            return;
        DrawFan(*crawler);
        DrawWalkPath(*transform, walkDistance, crawler->unclimbableTags, Color::White);
        // Both paths start here with the same length, so where gray leaves white, the follower's
        // tags make the difference.
        if (bodyFollowSticker)
            DrawWalkPath(*transform, walkDistance, bodyFollowSticker->unclimbableTags, Color::Gray);
    }

private:
    // Eight rays, at pitches from -15 to -1 degrees in steps of 2, tilted in the walker's own
    // frame. Relies on the caller to have checked that there is a walker.
    void DrawFan(const Crawler& crawler) const
    {
        constexpr float reach = 10;
        const Vec3 origin = walker->transform->Position();
        for (float pitch = -15; pitch < 0; pitch += 2) {
            const Vec3 direction = walker->transform->Rotation() * Quat::Euler(pitch, 0, 0) * Vec3::Forward;
            if (const Hit hit = Physics::Raycast(origin, direction, reach, {crawler.groundHitMask})) {
                DebugLines::Ray(hit.point, hit.normal);
                DebugLines::Ray(origin, direction);
            }
        }
    }

    DESCRIBE(RayCrawlerDebugger, Component, (walker, bodyFollowSticker, walkDistance, drawNormals))
};

}
