/*
 * Adjusts joints while they run. The scaler remembers the limits it finds at creation and derives
 * the current ones from them each frame. The stabilizer remembers where the joint's axis lay in
 * the connected body, and each physics step pushes the body back towards it with a bounded torque.
 */
#include "game/player/body/JointTuning.h"

namespace game {

void CharacterJointLimitsScaler::OnCreate()
{
    joint = Get<CharacterJoint>();
    if (!joint)
        return;
    defaultLowTwistLimit = joint->LowTwist().limit;
    defaultHighTwistLimit = joint->HighTwist().limit;
    defaultSwing1Limit = joint->Swing1().limit;
    defaultSwing2Limit = joint->Swing2().limit;
}

void CharacterJointLimitsScaler::OnFrame()
{
    // Scaled from the remembered limits, so the factors don't pile up over the frames. A twist
    // limit of 30 with both scales at 0.5 becomes 7.5.
    const float total = totalScale.Value(), twist = total * twistScale.Value();
    LowTwistLimit(defaultLowTwistLimit * twist);
    HighTwistLimit(defaultHighTwistLimit * twist);
    Swing1Limit(defaultSwing1Limit * total * swing1Scale.Value());
    Swing2Limit(defaultSwing2Limit * total * swing2Scale.Value());
}

void CharacterJointLimitsScaler::Scale(Limit limit, SetLimit setLimit, float degrees)
{
    if (!joint)
        return;
    if (std::abs(degrees) < SnapToZeroLimitValue)
        degrees = 0;
    // Changes a copy of the whole limit, so its other settings survive, and leaves the joint
    // untouched when the degrees are the same.
    JointLimit changed = (*joint.*limit)();
    if (changed.limit == degrees)
        return;
    changed.limit = degrees;
    (*joint.*setLimit)(changed);
}

void CharacterJointSwingStabilizer::OnCreate()
{
    body = Get<Rigidbody>();
    joint = Get<CharacterJoint>();
    if (joint && joint->ConnectedBody())
        axisInConnectedBody =
            joint->ConnectedBody()->transform->DirectionToLocal(transform->DirectionToWorld(joint->Axis()));
}

void CharacterJointSwingStabilizer::OnPhysicsStep()
{
    if (!joint || !joint->ConnectedBody())
        return;
    const Quat rotation = body->Rotation(), connected = joint->ConnectedBody()->Rotation();
    // The smallest turn that brings the axis back, keeping the body's own twist about it. A
    // strength of 1 in the blend below gives the neighbour's full rotation instead.
    const Quat alongAxis = Quat::FromTo(rotation * joint->Axis(), connected * axisInConnectedBody) * rotation;
    const Quat target = Slerp(alongAxis, connected, stabilizeAxisStrengthScale.Value());

    const float step = Time::PhysicsStep();
    const Vec3 current = body->AngularVelocity();
    // Loaded afresh from the body, so that collisions and other forces since the last step are
    // taken into account.
    smoothRotation.ValueAsQuaternion(rotation);
    smoothRotation.LocalAngularVelocity(rotation.Inverse() * current);
    smoothRotation.FollowToTargetValue(target, step);
    const Vec3 wanted = rotation * smoothRotation.LocalAngularVelocity();
    // At a strength of 1 and a step of 0.02 seconds, the angular velocity changes by at most 10
    // radians per second.
    const Vec3 applied = MoveToward(current, wanted, rotationMaxAcceleration * strengthScale.Value() * step);
    // Dividing by the step turns the change of velocity into an acceleration, which acts
    // regardless of the body's mass.
    body->AddTorque((applied - current) / step, PushMode::Acceleration);

    if (!logInfo)
        return;
    if (Distance(applied, wanted) > 0.1f)
        Log::Warning(this,
            "Angular velocity current = {0:0.0} target = {1:0.0}, applied = {2:0.0}, "
            "acceleration needed: {3:0.0}",
            current.Length(), wanted.Length(), applied.Length(), Distance(wanted, current) / step);
    else
        Log::Info(this, "Angular velocity applied = {0:0.0}, acceleration = {1:0.0}", applied.Length(),
            Distance(applied, current) / step);
}

}
