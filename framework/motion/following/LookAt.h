#pragma once
#include "framework/values/Ranges.h"
#include "framework/values/SmoothValues.h"

namespace framework {

/// Turns toward a target softly, as far as its joints allow.
class LookAt : public Component
{
public:
    Ref<Transform> target;
    Vec3 localOffset; ///< From the target, in its own space.
    Vec3 bonusRotation;
    SmoothRotation smoothRotation{1, 1, Vec3::Zero, 999, 0};
    // Degrees, as the parent sees them.
    ClampRangeFloat yawAngleRange{{-180, 180}};
    ClampRangeFloat pitchAngleRange{{-90, 90}};
    ClampRangeFloat rollAngleRange{{-180, 180}};
    bool instantLookOnEnable = false;

    Transform* Target() const { return target; }
    void Target(Transform* value) { target = value; }

    void OnEnable() override { Look(instantLookOnEnable); }
    void OnAfterFrame() override { Look(false); }

private:
    void Look(bool isInstant);

    DESCRIBE(LookAt, Component,
        (target, localOffset, bonusRotation, smoothRotation, yawAngleRange, pitchAngleRange, rollAngleRange,
            instantLookOnEnable),
        ((void(Transform*))Target))
};

}
