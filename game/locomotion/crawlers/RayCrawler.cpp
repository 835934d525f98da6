#include "game/locomotion/crawlers/RayCrawler.h"
#include "engine/physics/shapes/Shape.h"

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
          above(Along({origin, up}, crawler.stepOffset))
    {}

    WalkResult Find()
    {
        // In a narrow gap it feels its way in the middle.
        float gap = Unlimited;
        for (const Hit& hit : above)
            if (IsOpposite(hit.normal))
                gap = std::min(gap, hit.distance);
        const float most = std::min(crawler.stepOffset, gap / 2);
        // Who has no other way squeezes through anything.
        for (float wanted : {crawler.groundUpMinSpace, 0.004f}) {
            space = wanted;
            // Thin plates and narrow ledges are only felt from nearer.
            for (float near : {1.0f, 0.5f, 0.25f})
                if (!result.hasHitGround)
                    FindFrom(most * near);
        }
        if (!result.hasHitGround)
            TurnBack();
        if (!result.hasHitGround || isStoppedByEdge)
            ReachAcross();
        return result;
    }

private:
    void FindFrom(float wantedHeight)
    {
        Raise(wantedHeight);
        if (!FindAhead() && !Probe({End(), -up}, 2 * height))
            FindOverEdge();
    }
    void Raise(float wantedHeight)
    {
        // Furniture stands at round distances, and a ray right along a surface would see neither side of it.
        constexpr float odd = 0.0002f;
        height = wantedHeight - odd;
        offset = up * height;
        result = {};
        isStoppedByEdge = false;
    }

    /// Where it would be at its height if nothing were in the way.
    Vec3 End() const { return origin + offset + forward * length; }

    bool FindAhead()
    {
        // A wall that leans over is met on the way up.
        return Land(Along({origin + offset, forward}, length), End(), Side::Wall) ||
            Land(above, End(), Side::Wall);
    }
    bool FindOverEdge()
    {
        // From a little farther, or a short step would start on the surface that it looks for.
        constexpr float spare = 0.001f;
        const Vec3 below = End() - offset * 2;
        return Land(Along({below + forward * spare, -forward}, length + spare), below, Side::Edge) ||
            Land(Along({origin + offset, -up}, 2 * height), below, Side::Edge);
    }

    enum class Side
    {
        Wall,
        Edge
    };

    /// Goes onto the first thing that can be climbed, or as far along another one as it can.
    bool Land(const Hits& hits, Vec3 end, Side side)
    {
        for (const Hit& hit : hits) {
            if (IsLevel(hit.normal) || (&hits == &above && IsOpposite(hit.normal)))
                continue;
            if (CanClimbOn(hit))
                return LandOn(hit);
            result.stoppedByWall = true;
            result.wallHit = hit;
            if (StayBefore(hit, end, side))
                return true;
        }
        return false;
    }
    bool LandOn(const Hit& hit)
    {
        result.hasHitGround = true;
        result.groundHit = hit;
        result.lengthLeft = length - Distance(origin, hit.point);
        return true;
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
        isStoppedByEdge = side == Side::Edge;
        return Probe({start, down}, ProjectOnPlane(offset, wall.normal).Length() + height);
    }

    /// Takes the ground that a ray finds as the end of the step.
    bool Probe(const Ray& ray, float distance)
    {
        for (const Hit& hit : Along(ray, distance))
            if (CanClimbOn(hit)) {
                LandOn(hit);
                result.lengthLeft = 0;
                return true;
            }
        return false;
    }

    /// Where a gap becomes too narrow it comes out again along the other side.
    void TurnBack()
    {
        for (const Hit& hit : above)
            if (IsOpposite(hit.normal) && CanClimbOn(hit)) {
                LandOn(hit);
                return;
            }
    }

    /// Over a gap that it can't climb down into, to what lies close behind.
    void ReachAcross()
    {
        const float reach = std::max(crawler.groundUpMinSpace, crawler.stepOffset) + crawler.stepOffset;
        for (const Hit& hit : Along({origin + offset, forward}, length + reach))
            if (!IsLevel(hit.normal) && CanClimbOn(hit)) {
                LandOn(hit);
                return;
            }
        for (float way = crawler.stepOffset; way <= reach * 1.001f; way += crawler.stepOffset)
            if (Probe({End() + forward * way, -up}, 2 * height))
                return;
    }

    Hits Along(const Ray& ray, float distance) const { return {ray, distance, crawler.groundHitMask}; }
    bool CanClimbOn(const Hit& hit) const
    {
        return crawler.Crawler::CanClimbOn(hit.collider, hit.point, hit.normal, tags) &&
            crawler.HasRoomAbove(hit.point, hit.normal, space);
    }
    /// Whether a surface lies like the one it stands on, but for the noise of arithmetic.
    bool IsLevel(Vec3 normal) const { return Angle(normal, up) < 0.05f; }
    /// The other side of a gap.
    bool IsOpposite(Vec3 normal) const { return Dot(normal, up) < -0.7f; }

    const RayCrawler& crawler;
    const Tags& tags;
    const Vec3 origin, up, forward;
    const float length;
    const Hits above;
    float space = 0;  ///< That it wants above a surface.
    float height = 0; ///< At which it feels ahead.
    Vec3 offset;
    bool isStoppedByEdge = false;
    WalkResult result;
};

RayCrawler::WalkResult RayCrawler::StickyWalk(
    Vec3 origin, Quat rotation, float length, const Tags& tags) const
{
    WalkResult result;
    // Right in a corner no side is felt, so it tries again from a little beside.
    for (Vec3 beside : {Vec3::Zero, Vec3::Back, Vec3::Left, Vec3::Right}) {
        constexpr float little = 0.002f;
        if (!result.hasHitGround)
            result = Step(*this, origin + rotation * beside * little, rotation, length, tags).Find();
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
        RideOn(walk.groundHit.body);
    } while (walk.lengthLeft > 0 && steps < mostSteps);

    if (steps >= manySteps)
        Log::Warning(object, "Walk time {0}", steps);
}

bool RayCrawler::CanClimbOn(Collider* collider, Vec3 point, Vec3 normal, const Tags& tags) const
{
    return Crawler::CanClimbOn(collider, point, normal, tags) &&
        HasRoomAbove(point, normal, groundUpMinSpace);
}

bool RayCrawler::HasRoomAbove(Vec3 point, Vec3 normal, float space) const
{
    // A thread that starts just off the surface, so that this one doesn't count and all that stands on it
    // does.
    constexpr float thin = Shape::touch;
    return !Physics::AnyInCapsule(point + normal * (2 * thin), point + normal * space, thin, {groundHitMask});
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
