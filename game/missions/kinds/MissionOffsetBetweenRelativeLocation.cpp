/*
 * Judges whether one prop lies above, below or beside another, from their collider boxes and
 * centres of mass, and whether such a location contradicts a demanded height.
 * CheckRelativeLocation passes the pair to FaultOfBeside or FaultOfStacking. Each returns null if
 * the location holds, else a message pattern that goes to the log as it stands.
 */
#include "game/missions/kinds/MissionOffsetBetweenRelativeLocation.h"
#include "game/entities/GameEntity.h"

namespace game {

namespace {

const Bounds& BoxOf(GameEntity& entity) { return entity.PhysicsInfo().GetCachedColliderBounds(true); }

Vec3 CentreOf(GameEntity& entity)
{
    const Rigidbody* heaviest = entity.PhysicsInfo().GetRigidbodyWithMaxMass();
    // A prop without rigidbodies has no centre of mass, so the centre of its box stands in.
    return heaviest ? heaviest->WorldCentreOfMass() : BoxOf(entity).center;
}

Vec3 SizeOfUnion(Bounds a, const Bounds& b)
{
    a.Unite(b);
    return a.Size();
}

}

bool MissionOffsetBetweenRelativeLocation::CheckRelativeLocation(GameEntity* a, GameEntity* b) const
{
    // A missing entity or the type None passes, as no fault is looked for.
    const char* fault = nullptr;
    if (a && b && locationType != LocationType::None)
        fault = locationType == LocationType::Beside ? FaultOfBeside(*a, *b) : FaultOfStacking(*a, *b);
    if (logInfo)
        Log::Info({}, fault ? fault : "{0} check success.", locationType, locationType);
    return !fault;
}

const char* MissionOffsetBetweenRelativeLocation::FaultOfStacking(GameEntity& a, GameEntity& b) const
{
    const float height = CentreOf(a).y - CentreOf(b).y;
    if (locationType == LocationType::Above ? height < 0 : height > 0)
        return "{0} check failed: A.centerOfMass is not {1} B.";
    const Vec3 aSize = BoxOf(a).Size(), bSize = BoxOf(b).Size(), together = SizeOfUnion(BoxOf(a), BoxOf(b));
    // Tells how far the joint box outgrows the larger one, as a share of the smaller. Sizes 1 and
    // 2 with a joint size of 2.25 give 0.25, so a quarter of the smaller sticks out; one wholly
    // inside gives 0.
    const auto growth = [&](int axis) {
        const auto [smaller, larger] = std::minmax({aSize[axis], bSize[axis]});
        return smaller > 0 ? (together[axis] - larger) / smaller : 0;
    };
    const float xGrowth = growth(0), zGrowth = growth(2);
    if (logInfo)
        Log::Info({}, "{0} = {1:p0}, {2} = {3:p0}", "xGrowPercent", xGrowth, "zGrowPercent", zGrowth);
    return std::max(xGrowth, zGrowth) > horizontalSizeGrowMaxPercentForInside
        ? "{0} check failed: A is not inside B by bounds check."
        : nullptr;
}

const char* MissionOffsetBetweenRelativeLocation::FaultOfBeside(GameEntity& a, GameEntity& b) const
{
    const float taller = std::max(BoxOf(a).Size().y, BoxOf(b).Size().y);
    const float height = SizeOfUnion(BoxOf(a), BoxOf(b)).y;
    if (logInfo)
        Log::Info({}, "{0} = {1:p0}", "sumSizeYPercent", height / taller);
    if (height > taller * (1 + ySizeGrowMaxPercentForBeside))
        return "{0} check failed: A/B bounds have too much Y offset.";
    const Vec3 offset = CentreOf(a) - CentreOf(b), reach = BoxOf(a).extents + BoxOf(b).extents;
    // The offset as a share of the two half sizes together: half sizes of 0.5 each and centres 0.8
    // apart give 0.8.
    const float x = std::abs(offset.x) / reach.x, z = std::abs(offset.z) / reach.z;
    if (logInfo)
        Log::Info({}, "Horizontal offset percent X = {0:p0}, Z = {1:p0}", x, z);
    // Being far enough on one axis will do.
    if (x < horizontalOffsetPercentForBeside && z < horizontalOffsetPercentForBeside)
        return "{0} check failed: centerOfMass horizontal offset not large enough.";
    return nullptr;
}

MissionOffsetBetweenRelativeLocation::LocationType MissionOffsetBetweenRelativeLocation::InvertLocationType(
    LocationType type)
{
    return type == LocationType::Above ? LocationType::Below
        : type == LocationType::Below  ? LocationType::Above
                                       : type;
}

bool MissionOffsetBetweenRelativeLocation::CheckConflictBetweenLocationAndOffsetType(
    LocationType location, MissionOffsetType offsetType, SimpleNumberCompareMethod compareMethod)
{
    if (location == LocationType::None || offsetType != MissionOffsetType::XTopToYTop)
        return false;
    if (compareMethod == SimpleNumberCompareMethod::Equal)
        return true;
    // A least height goes only with Above and a greatest height only with Below, so Beside
    // conflicts with both.
    return location !=
        (compareMethod == SimpleNumberCompareMethod::GreaterOrEqual ? LocationType::Above
                                                                    : LocationType::Below);
}

}
