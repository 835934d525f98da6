#pragma once
#include "engine/physics/Rigidbody.h"
#include "framework/values/SmoothValues.h"

namespace framework {

/// Keeps its object where another one is, softly if it should; a body is taken along within physics.
class CopyTransformValues : public Component
{
public:
    Ref<Transform> target;
    bool copyPosition = true;
    SmoothVector3 smoothPosition{0, 0, Vec3::Zero, 99999, 0};
    bool copyRotation = true;
    SmoothRotation smoothRotation{0, 0, Vec3::Zero, 99999, 0};
    bool copyLocalValues = false; ///< Of position and rotation; the scale is always the local one.
    bool copyScale = false;
    SmoothVector3 smoothScale{0, 0, Vec3::One, 99999, 0};

    Transform* Target() const { return target; }
    void Target(Transform* value) { target = value; }
    /// The transform of an object or of its component; none for anything else.
    void SetTarget(EngineObject* thing);
    /// Without easing, now and in the next frames.
    void CopyInstantly();

    void OnEnable() override;
    void OnPhysicsStep() override;
    void OnAfterFrame() override;

private:
    Ref<Rigidbody> body;

    DESCRIBE(CopyTransformValues, Component,
        (target, copyPosition, smoothPosition, copyRotation, smoothRotation, copyLocalValues, copyScale,
            smoothScale),
        ((void(Transform*))Target, SetTarget, CopyInstantly))
};

}
