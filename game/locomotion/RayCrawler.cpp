#include "game/locomotion/RayCrawler.h"
#include "engine/physics/Shape.h"

namespace game {

/// One step of a walk while it feels its way.
class RayCrawler::Step
{
public:
    Step(const RayCrawler& crawler, Vec3 origin, Quat rotation, float length, const Tags& tags)
        : crawler(crawler),
          tags(tags),
          origin(origin),
          up(rotation * Vec3::Up),
          forward(rotation * Vec3::Forward),
          offset(up * crawler.stepOffset),
          length(length)
    {}

    bool Find() { return FindAhead() || FindBelowEnd() || FindOverEdge(); }

    WalkResult result;

private:
    bool FindAhead()
    {
        const Ray ahead{origin + offset, forward};
        if (Land(ahead, length, ahead.Point(length), Side::Wall))
            return true;
        // A wall that leans over is met on the way up. What is met before the ground is the back of something
        // thin.
        return Land({origin, up}, crawler.stepOffset, ahead.Point(length), Side::Wall);
    }
    bool FindBelowEnd() { return Probe({origin + offset + forward * length, -up}, 2 * crawler.stepOffset); }
    bool FindOverEdge()
    {
        // From a little farther, or a short step would start on the surface that it looks for.
        constexpr float spare = 0.001f;
        const Vec3 end = origin + forward * length - offset;
        return Land({end + forward * spare, -forward}, length + spare, end, Side::Edge) ||
            Land({origin + offset, -up}, 2 * crawler.stepOffset, end, Side::Edge);
    }

    enum class Side
    {
        Wall,
        Edge
    };

    /// Goes onto the first thing that the ray meets and that can be climbed, or as far along it as it can
    /// otherwise.
    bool Land(const Ray& ray, float distance, Vec3 end, Side side)
    {
        for (const Hit& hit : Hits(ray, distance, crawler.groundHitMask)) {
            if (IsLevel(hit.normal))
                continue;
            if (crawler.CanClimbOn(hit, tags)) {
                result.hasHitGround = true;
                result.groundHit = hit;
                result.lengthLeft = length - Distance(origin, hit.point);
                return true;
            }
            result.stoppedByWall = true;
            result.wallHit = hit;
            if (StayBefore(hit, end, side))
                return true;
        }
        return false;
    }

    /// Slides along what can't be climbed, a little away from it.
    bool StayBefore(const Hit& wall, Vec3 end, Side side)
    {
        const float reach = crawler.stepOffset;
        const Vec3 slide = ProjectOnPlane(end - wall.point, wall.normal);
        const Vec3 away = ProjectOnPlane(wall.normal, crawler.transform->Up()).Normalized();
        const Vec3 down = ProjectOnPlane(-up, wall.normal).Normalized();
        Vec3 start = wall.point + slide;
        if (side == Side::Wall)
            start += away * crawler.borderPushBack;
        else
            start -= away * crawler.borderPushBack + down * (2 * reach);
        return Probe({start, down}, ProjectOnPlane(offset, wall.normal).Length() + reach);
    }

    bool Probe(const Ray& ray, float distance)
    {
        result.hasHitGround =
            crawler.GroundRaycast(ray, result.groundHit, distance, crawler.groundHitMask, tags);
        result.lengthLeft = 0;
        return result.hasHitGround;
    }

    /// Whether a surface lies like the one it stands on, but for the noise of arithmetic.
    bool IsLevel(Vec3 normal) const
    {
        return Dot(normal, up) > 0 && Cross(normal, up).LengthSquared() < 1e-7f;
    }

    const RayCrawler& crawler;
    const Tags& tags;
    const Vec3 origin, up, forward, offset;
    const float length;
};

RayCrawler::WalkResult RayCrawler::StickyWalk(
    Vec3 origin, Quat rotation, float length, const Tags& tags) const
{
    Step step(*this, origin, rotation, length, tags);
    WalkResult& result = step.result;
    if (step.Find()) {
        result.position = result.groundHit.point;
        result.rotation = Quat::FromTo(rotation * Vec3::Up, result.groundHit.normal) * rotation;
    } else {
        result.position = origin + rotation * Vec3::Forward * length;
        result.rotation = rotation;
    }
    return result;
}

void RayCrawler::Move(Vec3 motion)
{
    if (motion == Vec3::Zero)
        return;
    transform->Rotation(DirRotation());
    const Vec3 heading = Quat::Look(transform->VectorToLocal(motion)).Eulers();

    constexpr int manySteps = 16, mostSteps = 20;
    int steps = 0;
    WalkResult walk;
    walk.lengthLeft = motion.Length();
    walk.position = transform->Position();
    walk.rotation = Quat::Look(motion, transform->Up());
    do {
        walk = StickyWalk(walk.position, walk.rotation, walk.lengthLeft, unclimbableTags);
        ++steps;
        if (!walk.hasHitGround) {
            ClearGroundInfo();
            break;
        }
        transform->PositionAndRotation(walk.position, walk.rotation);
        transform->Rotate(-heading);
        UpdateGroundInfo(walk.groundHit.collider, walk.groundHit.point, walk.groundHit.normal);
        DirForward(transform->Forward());
        Rigidbody* const body = walk.groundHit.body;
        lastHitRigidMover = body ? body->Get<RigidbodyMover>() : nullptr;
    } while (walk.lengthLeft > 0 && steps < mostSteps);

    if (steps >= manySteps)
        Log::Warning(Strings::Format("Walk time {0}", steps), object);
}

bool RayCrawler::CanClimbOn(Collider* collider, Vec3 point, Vec3 normal, const Tags& tags) const
{
    return Crawler::CanClimbOn(collider, point, normal, tags) && HasRoomAbove(point, normal);
}

bool RayCrawler::HasRoomAbove(Vec3 point, Vec3 normal) const
{
    const QueryOptions options{groundHitMask};
    constexpr float near = Shape::touch;
    // From below the surface, to notice also what stands on the very point.
    const Hit above =
        Physics::Raycast(point - normal * stepOffset, normal, stepOffset + groundUpMinSpace, options);
    if (!above || above.distance >= stepOffset - near)
        return !above;
    // Something thin was met from behind, perhaps the surface itself; look from its front.
    return !Physics::Raycast(point + normal * near, normal, groundUpMinSpace - near, options) &&
        !Physics::AnyInSphere(point + normal * (groundUpMinSpace / 2), near, options);
}

void RayCrawler::OnTeleportStarted(Vec3 position, Quat rotation)
{
    transform->PositionAndRotation(position, rotation);
    lastHitRigidMover = nullptr;
}

void RayCrawler::OnAfterFrame()
{
    if (!lastHitRigidMover)
        return;
    const Vec3 way = lastHitRigidMover->GetLastMovePointVelocity(GroundPoint()) * Time::Delta();
    transform->Position(transform->Position() + way);
    UpdateGroundInfo(GroundCollider(), transform->Position(), GroundNormal());
}

}
