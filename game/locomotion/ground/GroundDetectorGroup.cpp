/*
 * Blends what several detectors feel into one answer for a point. Those whose reach covers the
 * point count by nearness; if none does, or their normals cancel out, the nearest detector answers
 * alone. With no detector at all, the defaults of Info remain.
 */
#include "game/locomotion/ground/GroundDetectorGroup.h"

namespace game {

GroundDetector* GroundDetectorGroup::GetNearestGroundDetectorAt(Vec3 position)
{
    GroundDetector* nearest = nullptr;
    float nearestDistance = Unlimited;
    for (GroundDetector* detector : GroundDetectors()) {
        const float distance = detector ? Distance(detector->transform->Position(), position) : Unlimited;
        if (distance < nearestDistance) {
            nearestDistance = distance;
            nearest = detector;
        }
    }
    return nearest;
}

GroundDetectorGroup::Info GroundDetectorGroup::GetGroundDetectorInfoAt(Vec3 position)
{
    Vec3 normals;
    float strengths = 0, weights = 0;
    for (GroundDetector* detector : GroundDetectors()) {
        const float reach = detector ? detector->DistanceRangeMax() : 0;
        const float distance = detector ? Distance(detector->transform->Position(), position) : 0;
        // An empty entry has 0 for both and drops out here, as does a detector without reach, so
        // the division below never meets a 0.
        if (distance >= reach)
            continue;
        // With a reach of 2, a detector 0.5 away weighs 0.75.
        const float weight = 1 - distance / reach;
        normals += detector->GroundNormal() * weight;
        strengths += detector->GroundStrength() * weight;
        weights += weight;
    }
    // The normal is an average, not made unit length: two at right angles with equal weight give a
    // length of about 0.71.
    if (weights > 0 && normals != Vec3::Zero)
        return {normals / weights, strengths / weights};
    const GroundDetector* const nearest = GetNearestGroundDetectorAt(position);
    return nearest ? Info{nearest->GroundNormal(), nearest->GroundStrength()} : Info{};
}

}
