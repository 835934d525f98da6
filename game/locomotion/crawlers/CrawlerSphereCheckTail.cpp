/*
 * Places a tail segment on an arc around its target, at the first spot where a ball touches
 * nothing in the ground mask. Each physics step Follow has Choose sweep pitches for several yaws,
 * turns the winner into a target rotation, smooths that, and derives the position from the
 * smoothed rotation. Surroundings gathers the nearby shapes once per choice, and the batch path
 * can ask physics instead. A teleport of the crawler can make the segment jump rather than glide.
 */
#include "game/locomotion/crawlers/CrawlerSphereCheckTail.h"
#include "engine/physics/Collider.h"
#include "game/locomotion/ground/GroundDetectorByRayCast.h"

namespace game {

/// What lies around the target, gathered once for the many balls of a step.
class CrawlerSphereCheckTail::Surroundings
{
public:
    explicit Surroundings(const CrawlerSphereCheckTail& tail)
        : radius(tail.SphereCheckRadius()), options{tail.groundHitMask}
    {
        const Vec3 centre = tail.followTarget->PointToWorld(tail.sphereSweepCenter);
        // The balls differ only in direction from the centre, so the distance to one of them
        // serves for the rest. The slack below keeps colliders that barely touch the outermost
        // ball.
        const float reach = Distance(centre, tail.SphereAt(tail.defaultPitch, 0)) + radius;
        std::array<Collider*, 64> found;
        count = static_cast<std::size_t>(
            Physics::OverlapInto(found, Shape::Sphere(centre, reach * 1.01f + 0.01f), options));
        // A full array may have cut off further colliders, so IsFree then asks physics for each
        // ball instead of relying on an incomplete list.
        isFull = count == found.size();
        for (std::size_t i = 0; i < count; ++i)
            shapes[i] = found[i]->WorldShape();
    }
    bool IsFree(Vec3 centre) const
    {
        if (isFull)
            return !Physics::AnyInSphere(centre, radius, options);
        const Shape ball = Shape::Sphere(centre, radius);
        return std::none_of(
            shapes.begin(), shapes.begin() + count, [&](const Shape& s) { return ball.Overlaps(s); });
    }

private:
    const float radius;
    const QueryOptions options;
    std::array<Shape, 64> shapes;
    std::size_t count;
    bool isFull;
};

Vec3 CrawlerSphereCheckTail::SphereAt(float pitch, float yaw) const
{
    // The sign of the distance is dropped here, so a negative one puts the ball in the same place
    // and only RotationAt turns the segment round.
    const Vec3 way = Quat::Euler(-pitch, yaw, 0) * Vec3::Forward * std::abs(followDistance);
    return followTarget->PointToWorld(sphereSweepCenter + way);
}

Quat CrawlerSphereCheckTail::RotationAt(float pitch, float yaw) const
{
    const Vec3 toTarget = followTarget->DirectionToWorld(Quat::Euler(-pitch, yaw, 0) * Vec3::Back);
    return Quat::Look(followDistance < 0 ? -toTarget : toTarget, followTarget->Up());
}

Quat CrawlerSphereCheckTail::DefaultFollowRotation() const
{
    return followTarget ? RotationAt(defaultPitch, 0) : transform->Rotation();
}

Vec3 CrawlerSphereCheckTail::CalculateFollowPositionByRotation(Quat followRotation) const
{
    const Vec3 centre = followTarget ? followTarget->PointToWorld(sphereSweepCenter) : transform->Position();
    // Undoes the turn of RotationAt: at -0.5 the segment looks away from the target and the two
    // signs cancel, so it still lands on the chosen side. Subtracting sphereCenter puts the ball
    // there, not the pivot.
    return centre - followRotation * (Vec3::Forward * followDistance + sphereCenter);
}

/// Asks physics for all balls at once; gives their number where none fits.
template<class CentreAt>
int CrawlerSphereCheckTail::FirstFree(int count, const CentreAt& centreAt) const
{
    // These buffers outlive the call to spare allocations and are shared between tails, so two
    // calls must not overlap.
    static std::vector<SphereCommand> commands;
    static std::vector<Collider*> found;
    const auto slots = static_cast<std::size_t>(std::max(overlapSphereMaxHits, 1));
    commands.clear();
    for (int i = 0; i < count; ++i)
        commands.push_back({centreAt(i), SphereCheckRadius(), {groundHitMask}});
    found.assign(commands.size() * slots, nullptr);
    const int perJob = CommandsPerJob(count, minCommandsPerJob);
    if (logInfo)
        Log::Info(
            this, "Commands: total = {0}, perJob = {1}. Results count = {2}", count, perJob, found.size());
    Physics::OverlapSphereBatch(commands, static_cast<int>(slots), found, perJob).Wait();
    int free = 0;
    // Each ball owns a run of slots, and an empty first slot means it met nothing. With 50 slots,
    // ball 3 starts at 150.
    while (free < count && found[static_cast<std::size_t>(free) * slots])
        ++free;
    return free;
}

/// The first ball that fits, from below the target backward and up.
CrawlerSphereCheckTail::SphereCheckResult CrawlerSphereCheckTail::SweepPitches(
    const Surroundings& around, float yaw) const
{
    // Without a step there is only the one straight behind.
    const int count = pitchStep > 0 ? static_cast<int>(2 * pitchExtents / pitchStep) : 1;
    // The defaults give 20 balls, from 330 degrees down to 45. The first free one wins, even if a
    // later one lies nearer to the default pitch.
    const float first = pitchStep > 0 ? defaultPitch + pitchExtents : defaultPitch;
    const auto pitchAt = [&](int i) { return first - pitchStep * static_cast<float>(i); };
    const int free =
        useOverlapSphereCommand ? FirstFree(count, [&](int i) { return SphereAt(pitchAt(i), yaw); }) : 0;
    // In batch mode the search is already done: this returns at once with the free ball, or never
    // enters the loop when free equals count.
    for (int i = free; i < count; ++i) {
        if (!useOverlapSphereCommand && !around.IsFree(SphereAt(pitchAt(i), yaw)))
            continue;
        if (logInfo)
            Log::Info(this, "{0} success at hits {1}/{2}", "SphereCheck", i + 1, count);
        return {true, pitchAt(i), yaw};
    }
    return {false, defaultPitch, yaw};
}

CrawlerSphereCheckTail::SphereCheckResult CrawlerSphereCheckTail::Choose() const
{
    const Surroundings around(*this);
    if (preferDefaultPitchIfCrawlerInAir && crawler && !crawler->IsGrounded() &&
        around.IsFree(SphereAt(defaultPitch, 0)))
        return {true, defaultPitch, 0};
    if (yawExtents < 0)
        return {};

    SphereCheckResult best{false, defaultPitch, 0};
    const auto look = [&](float yaw) {
        const SphereCheckResult found = SweepPitches(around, yaw);
        // Between yaws the pitch nearest to the default wins: 210 beats 240 when the default is
        // 180. A tie keeps the earlier one, hence the smaller yaw.
        const bool isBetter = std::abs(found.pitch - defaultPitch) < std::abs(best.pitch - defaultPitch);
        if (found.success && (!best.success || isBetter))
            best = found;
    };
    look(0);
    // The test of yawStep is what ends the loop when the step is zero, leaving only the straight
    // sweep.
    for (float yaw = yawStep; yawStep > 0 && yaw <= yawExtents; yaw += yawStep) {
        look(yaw);
        look(-yaw);
    }
    return best;
}

void CrawlerSphereCheckTail::Follow(bool instantly)
{
    if (!followTarget)
        return;
    const SphereCheckResult choice = Choose();
    lastSelectedPitch = choice.pitch;
    targetRotation = RotationAt(choice.pitch, choice.yaw);
    // TargetPosition reads targetRotation, so that has to be set first.
    if (instantly || Distance(TargetPosition(), transform->Position()) > distanceToInstantFollow)
        smoothRotation.ValueAsQuaternion(targetRotation);
    else if (choice.success)
        smoothRotation.FollowToTargetValue(targetRotation, Time::PhysicsStep());
    else
        smoothRotation.InertiaToValue(targetRotation.Eulers(), Time::PhysicsStep());
    const Quat rotation = smoothRotation.ValueAsQuaternion();
    // Only the rotation is smoothed. The position follows from it, so the segment keeps its
    // distance to the target even in the middle of a turn.
    transform->PositionAndRotation(CalculateFollowPositionByRotation(rotation), rotation);
}

void CrawlerSphereCheckTail::FollowInstantly()
{
    if (EnabledAndActive())
        Follow(true);
}

void CrawlerSphereCheckTail::OnEnable()
{
    lastSelectedPitch = defaultPitch;
    // Smoothing starts from the present rotation, so enabling causes no jump.
    smoothRotation.ValueAsQuaternion(transform->Rotation());
    if (crawler)
        crawler->Teleported.Add(this, &CrawlerSphereCheckTail::OnCrawlerTeleported);
}

void CrawlerSphereCheckTail::OnDisable()
{
    // The handler is taken from the crawler held now, so exchange the crawler only while this is
    // disabled.
    if (crawler)
        crawler->Teleported.Remove(this, &CrawlerSphereCheckTail::OnCrawlerTeleported);
}

void CrawlerSphereCheckTail::OnCrawlerTeleported(Crawler*, Vec3, Quat)
{
    // Teleports made without the event, like those of CrawlerKeepUpWith, don't come through here;
    // then only distanceToInstantFollow can cause a jump.
    if (followInstantlyOnCrawlerTeleport)
        FollowInstantly();
}

}
