/*
 * Rolls a ball along each direction and lets the nearest hit that isn't ignored speak for it. Its
 * normal is weighed by how near the touched point lies to the detector, and the Sum joins all
 * directions into one detection. The result is ready on return, with no batch in between.
 */
#include "engine/rendering/DebugLines.h"
#include "game/locomotion/ground/GroundDetector.h"

namespace game {

/// Toolbox: Feels for ground with balls that it rolls out in all directions, which miss nothing small.
class GroundDetectorBySphereCast : public GroundDetector
{
public:
    float radius = 0.5f;
    int hitBuffSize = 30;

    Detection DetectGround() override
    {
        hitBuffer.resize(static_cast<std::size_t>(std::max(hitBuffSize, 1)));
        const Vec3 centre = transform->Position();
        Sum sum;
        for (Vec3 direction : CastDirections()) {
            // The ball starts one radius back, so that its front, not its middle, begins at the
            // detector.
            const int count = Physics::SphereCastInto(
                hitBuffer, centre - direction * radius, radius, direction, distanceRange.max, {layerMask});
            const Hit* nearest = nullptr;
            for (const Hit& hit : std::span(hitBuffer).first(static_cast<std::size_t>(count))) {
                if (IsIgnored(hit))
                    continue;
                // Counts hits, not directions, and also those that turn out to weigh nothing.
                ++sum.validHits;
                if (!nearest || hit.distance < nearest->distance)
                    nearest = &hit;
            }
            if (!nearest)
                continue;
            // Measured anew from the detector, as the hit's own distance belongs to the ball,
            // which started farther back.
            const float distance = Distance(centre, nearest->point);
            const float weight = 1 - distanceRange.InverseLerp(distance);
            if (weight <= 0)
                continue;
            sum.Add(nearest->normal, weight);
            sum.AddClosest(*nearest, distance);
            if (logInfo)
                DebugLines::Line(centre, nearest->point, Color::Green);
            // Best and closest are the same here, whereas the ray detector picks the best by
            // weight.
            sum.detection.bestGroundNormal = sum.detection.closestGroundNormal;
        }
        if (logInfo)
            Log::Info(this, "ValidHits = {0}", sum.validHits);
        return sum.Result();
    }

private:
    std::vector<Hit> hitBuffer;

    DESCRIBE(GroundDetectorBySphereCast, GroundDetector, (radius, hitBuffSize))
};

}
