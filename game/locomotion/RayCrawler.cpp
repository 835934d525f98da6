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
          length(length),
          above({origin, up}, crawler.stepOffset, crawler.groundHitMask)
    {}

    WalkResult Find()
    {
        float room = crawler.stepOffset;
        for (const Hit& hit : above)
            if (IsOpposite(hit.normal))
                room = std::min(room, hit.distance / 2);
        // Thin plates and narrow ledges are only felt from nearer.
        for (int tries = 0; tries < 3 && !result.hasHitGround; ++tries)
            FindFrom(room / static_cast<float>(1 << tries));
        if (!result.hasHitGround)
            TurnBack();
        return result;
    }

private:
    void FindFrom(float newHeight)
    {
        // Furniture stands at round distances, and a ray right along a surface would see neither side of it.
        constexpr float odd = 0.0002f;
        result = {};
        height = newHeight - odd;
        offset = up * height;
        if (!FindAhead() && !FindBelowEnd())
            FindOverEdge();
    }
    bool FindAhead()
    {
        const Ray ahead{origin + offset, forward};
        if (Land(Along(ahead, length), ahead.Point(length), Side::Wall))
            return true;
        // A wall that leans over is met on the way up.
        return Land(above, ahead.Point(length), Side::Wall);
    }
    bool FindBelowEnd() { return Probe({origin + offset + forward * length, -up}, 2 * height); }
    bool FindOverEdge()
    {
        // From a little farther, or a short step would start on the surface that it looks for.
        constexpr float spare = 0.001f;
        const Vec3 end = origin + forward * length - offset;
        return Land(Along({end + forward * spare, -forward}, length + spare), end, Side::Edge) ||
            Land(Along({origin + offset, -up}, 2 * height), end, Side::Edge);
    }

    enum class Side
    {
        Wall,
        Edge
    };

    /// Where a gap becomes too narrow it comes out again along the other side.
    void TurnBack()
    {
        for (const Hit& hit : above)
            if (IsOpposite(hit.normal) && crawler.CanClimbOn(hit, tags)) {
                LandOn(hit);
                return;
            }
    }

    void LandOn(const Hit& hit)
    {
        result.hasHitGround = true;
        result.groundHit = hit;
        result.lengthLeft = length - Distance(origin, hit.point);
    }

    Hits Along(const Ray& ray, float distance) const { return {ray, distance, crawler.groundHitMask}; }

    /// Goes onto the first thing that can be climbed, or as far along one as it can otherwise.
    bool Land(const Hits& hits, Vec3 end, Side side)
    {
        for (const Hit& hit : hits) {
            if (IsLevel(hit.normal) || IsOpposite(hit.normal))
                continue;
            if (crawler.CanClimbOn(hit, tags)) {
                LandOn(hit);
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
        const Vec3 slide = ProjectOnPlane(end - wall.point, wall.normal);
        const Vec3 away = ProjectOnPlane(wall.normal, crawler.transform->Up()).Normalized();
        const Vec3 down = ProjectOnPlane(-up, wall.normal).Normalized();
        Vec3 start = wall.point + slide;
        if (side == Side::Wall)
            start += away * crawler.borderPushBack;
        else
            start -= away * crawler.borderPushBack + down * (2 * height);
        return Probe({start, down}, ProjectOnPlane(offset, wall.normal).Length() + height);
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

    /// The other side of a narrow gap.
    bool IsOpposite(Vec3 normal) const { return Dot(normal, up) < -0.7f; }

    const RayCrawler& crawler;
    const Tags& tags;
    const Vec3 origin, up, forward;
    const float length;
    const Hits above;
    float height = 0; ///< At which it feels ahead.
    Vec3 offset;
    WalkResult result;
};

RayCrawler::WalkResult RayCrawler::StickyWalk(
    Vec3 origin, Quat rotation, float length, const Tags& tags) const
{
    WalkResult result;
    // Right in a corner no side is felt, so it tries again from a little beside.
    for (Vec3 beside : {Vec3::Zero, Vec3::Back, Vec3::Left, Vec3::Right}) {
        constexpr float little = 0.002f;
        result = Step(*this, origin + rotation * beside * little, rotation, length, tags).Find();
        if (result.hasHitGround)
            break;
    }
    if (result.hasHitGround) {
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
    // A thread that starts just off the surface, so that this one doesn't count and all that stands on it
    // does.
    constexpr float thin = Shape::touch;
    return !Physics::AnyInCapsule(
        point + normal * (2 * thin), point + normal * groundUpMinSpace, thin, {groundHitMask});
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
