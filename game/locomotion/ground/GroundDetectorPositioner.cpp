/*
 * Places an object after each frame from the last reading of a detector, which may change less
 * often than frames are drawn. The chosen normal and the way to the target give the rotation; the
 * position hangs on the ground point, or on the detector itself while that feels no ground.
 * Between readings the ground point can be carried along with the detector, so that the object
 * doesn't lag and then jump.
 */
#include "game/locomotion/ground/GroundDetector.h"

namespace game {

/// Toolbox: Puts its object onto the ground that a detector feels, turned toward something.
class GroundDetectorPositioner : public Component
{
public:
    enum class GroundNormalType
    {
        Average = 0,
        Best = 1,
        Closest = 2
    };

    Ref<GroundDetector> groundDetector;
    GroundNormalType groundNormalType = GroundNormalType::Average;
    Ref<Transform> lookUpTarget;
    Vec3 groundedOffsetToGroundPoint, notGroundedOffsetToDetector;
    bool smoothGroundPoint = true; ///< Goes along with the detector until that feels for ground again.
    Vec3 deltaEulerAngles;

    void OnAfterFrame() override
    {
        if (!groundDetector || !lookUpTarget)
            return;
        const Vec3 detector = groundDetector->transform->Position();
        Vec3 point = groundDetector->ClosestGroundPoint();
        // The normal is given as ahead, so the object's Z axis stands off the ground and its up
        // leans toward the target.
        const Quat rotation = Quat::Look(Normal(), (lookUpTarget->Position() - point).Normalized());
        // The extra angles turn only the object; both offsets below are laid out in the rotation
        // without them.
        transform->Rotation(rotation * Quat::Euler(deltaEulerAngles));
        if (groundDetector->GroundStrength() <= 0) {
            transform->Position(detector + rotation * notGroundedOffsetToDetector);
            return;
        }
        // A changed point is taken for a new reading. Found at (0, 0, 0) under a detector at (0,
        // 1, 0), it is kept as (0, -1, 0); when the detector moves on to (2, 1, 0) and the point
        // stays the same, (2, 0, 0) is used.
        if (point != lastGroundPoint) {
            lastGroundPoint = point;
            lastGroundPointOffsetToDetector = point - detector;
        } else if (smoothGroundPoint)
            point = detector + lastGroundPointOffsetToDetector;
        transform->Position(point + rotation * groundedOffsetToGroundPoint);
    }

private:
    Vec3 Normal() const
    {
        switch (groundNormalType) {
        case GroundNormalType::Average:
            return groundDetector->GroundNormal();
        case GroundNormalType::Best:
            return groundDetector->BestGroundNormal();
        case GroundNormalType::Closest:
            return groundDetector->ClosestGroundNormal();
        }
        // Reached only if the field holds a number outside the enum.
        return Vec3::Up;
    }

    Vec3 lastGroundPoint, lastGroundPointOffsetToDetector;

    DESCRIBE(GroundDetectorPositioner, Component,
        (groundDetector, groundNormalType, lookUpTarget, groundedOffsetToGroundPoint,
            notGroundedOffsetToDetector, smoothGroundPoint, deltaEulerAngles))
};
DESCRIBE_ENUM(GroundDetectorPositioner::GroundNormalType, Average, Best, Closest)

}
