#pragma once
#include "engine/physics/Rigidbody.h"
#include "framework/RunOrder.h"
#include "framework/values/NumberStack.h"
#include "framework/values/SmoothValues.h"

namespace framework {

/// Makes the body beside it chase a target by pushes, as strongly as others allow, so that it still bumps
/// into things and gives way. Without a body it does nothing.
class RigidbodyFollow : public Component
{
public:
    static constexpr int runOrder = RunOrder::bodyForces;

    Ref<Transform> target;
    Vec3 myOrigin; ///< The local point that is brought onto the target.
    bool followPosition = true;
    float positionSmoothTime = 0.1f;
    float positionMaxSpeed = 1;
    bool followRotation = true;
    float rotationSmoothTime = 0.1f;
    float rotationMaxSpeed = 180; ///< Degrees per second.
    NumberScaler strengthScale;

    /// After each step it can make up for the speed that the world took from the body: how eagerly, and at
    /// most how strongly.
    float supplementStrength = 0;
    float maxSupplementAcceleration = 0;
    /// Making up for it leaves out pushes along these directions, wholly at length 1.
    Vec3 ignoreSupplementAccelerationLocalAxisStrength;
    Vec3 ignoreSupplementAccelerationWorldAxisStrength;
    float maxSupplementTorque = 0; ///< Radians per second, each second.

    bool autoKinematicOnFullStrength = true;
    bool autoSetMaxAngularVelocity = true;
    bool logInfo = false;

    Ref<Rigidbody> MyRigidbody() const { return body; }
    Vec3 MyWorldOrigin() const { return transform->PointToWorld(myOrigin); }
    /// In radians per second: how it was last told to turn.
    Vec3 LastAngularVelocity() const { return lastAngularVelocity; }
    /// Puts the body onto the target, at rest in whatever it follows.
    void FollowInstantly();

    void OnCreate() override { body = Get<Rigidbody>(); }
    void OnEnable() override;
    void OnPhysicsStep() override;
    void OnDisable() override;

private:
    void FollowPosition(float strength);
    void FollowRotation(float strength);
    Routine ApplySupplementAcceleration();
    void SupplementPosition(float strength);
    void SupplementRotation(float strength);
    Vec3 IgnoreSupplementAcceleration(Vec3 correction, Vec3 axis) const;

    Ref<Rigidbody> body;
    SmoothVector3 smoothPosition{0.1f, 1, Vec3::Zero, 1, 0};
    SmoothRotation smoothRotation{0.1f, 1, Vec3::Zero, 180, 0};
    Vec3 lastTargetVelocity, lastTargetAngularVelocity, lastAngularVelocity;
    Vec3 lastSupplementAcceleration, lastSupplementTorque;

    DESCRIBE(RigidbodyFollow, Component,
        (target, myOrigin, followPosition, positionSmoothTime, positionMaxSpeed, followRotation,
            rotationSmoothTime, rotationMaxSpeed, strengthScale, supplementStrength,
            maxSupplementAcceleration, ignoreSupplementAccelerationLocalAxisStrength,
            ignoreSupplementAccelerationWorldAxisStrength, maxSupplementTorque, autoKinematicOnFullStrength,
            autoSetMaxAngularVelocity, logInfo),
        (FollowInstantly, LastAngularVelocity))
};

}
