/*
 * Steers a body towards its target through two smoothed followers, one for position and one for
 * rotation. Each physics step gives both the body's present pose and speed, lets them advance by
 * one step, and turns the speed they ask for into an acceleration, or into a direct move while the
 * body is kinematic. A routine that starts on enabling adds a second push wherever the body's
 * speed differs from what was asked. The last asked speeds link the two, so FollowPosition and
 * FollowRotation have to set them before the supplement means anything.
 */
#include "framework/motion/bodies/RigidbodyFollow.h"
#include "framework/wiring/Bodies.h"

namespace framework {

void RigidbodyFollow::OnEnable()
{
    lastAngularVelocity = {};
    smoothPosition.Value(MyWorldOrigin());
    if (!body)
        body = Get<Rigidbody>();
    if (body)
        smoothRotation.ValueAsQuaternion(body->Rotation());
    RestartRoutine("ApplySupplementAcceleration", ApplySupplementAcceleration());
}

void RigidbodyFollow::OnDisable()
{
    StopRoutine("ApplySupplementAcceleration");
    // Undoes the raised limit, but only if this component was set to manage it.
    if (body && autoSetMaxAngularVelocity)
        body->MaxAngularSpeed(Physics::DefaultMaxAngularSpeed);
}

void RigidbodyFollow::OnPhysicsStep()
{
    if (!body && !(body = Get<Rigidbody>()))
        return;
    const float strength = strengthScale.Value();
    // Full strength moves the body directly, anything less pushes it. This comes first because
    // both follow methods choose their way by Kinematic(). It also overrides a kinematic setting
    // made elsewhere.
    if (autoKinematicOnFullStrength)
        body->Kinematic(strength >= 1);
    if (autoSetMaxAngularVelocity) {
        float limit = Physics::DefaultMaxAngularSpeed;
        // The limit has to leave room for the follow speed plus what one step of supplement torque
        // can add. With 180 degrees per second, a torque of 50 and a step of 0.02 s that is 3.14 +
        // 1 = 4.14, unless the default is higher.
        if (followRotation)
            limit = std::max(limit, rotationMaxSpeed * Radians + maxSupplementTorque * Time::PhysicsStep());
        if (logInfo && limit != body->MaxAngularSpeed())
            Log::Info(this, "Auto set max angular velocity to {0:0.0} by maxSpeed + supplement acceleration.",
                limit);
        body->MaxAngularSpeed(limit);
    }
    if (!target)
        return;
    FollowPosition(strength);
    FollowRotation(strength);
}

void RigidbodyFollow::FollowPosition(float strength)
{
    const Vec3 origin = MyWorldOrigin();
    // Done even at zero strength, so that following later resumes from where the body is and not
    // from an old place.
    smoothPosition.Value(origin);
    if (strength <= 0 || !followPosition)
        return;
    smoothPosition.followSmoothTime = positionSmoothTime;
    smoothPosition.maxSpeed = positionMaxSpeed;
    // A kinematic body isn't driven by pushes, so the speed asked for last time stands in for its
    // own.
    const Vec3 velocity = body->Kinematic() ? lastTargetVelocity : body->Velocity();
    smoothPosition.ValueChangeVelocity(velocity);
    smoothPosition.FollowToTargetValue(target->Position(), Time::PhysicsStep());
    lastTargetVelocity = smoothPosition.ValueChangeVelocity();

    // At strength 1 this closes the whole speed gap in one step, at 0.5 half of it: a gap of 1 and
    // a step of 0.02 give 1 * 0.5 / 0.02 = 25.
    const Vec3 acceleration = (lastTargetVelocity - velocity) * (Clamp01(strength) / Time::PhysicsStep());
    // The follower tracks the origin point, which may lie away from the body's position, so only
    // its displacement is added. Strength doesn't scale this move.
    if (body->Kinematic())
        body->MovePosition(body->Position() + smoothPosition.Value() - origin);
    else
        body->AddForce(acceleration, PushMode::Acceleration);
    if (logInfo)
        Log::Info(this, "Follow acceleration = {0:f2}, v = {1:f2}, vt = {2:f2}", acceleration.Length(),
            velocity.Length(), lastTargetVelocity.Length());
}

void RigidbodyFollow::FollowRotation(float strength)
{
    const Quat rotation = body->Rotation();
    smoothRotation.ValueAsQuaternion(rotation);
    if (strength <= 0 || !followRotation) {
        lastAngularVelocity = {};
        return;
    }
    if (!body->Kinematic())
        lastAngularVelocity = body->AngularVelocity();
    smoothRotation.followSmoothTime = rotationSmoothTime;
    smoothRotation.maxSpeed = rotationMaxSpeed;
    // The follower wants the angular velocity in the body's own axes; the result is turned back
    // into world axes below.
    smoothRotation.LocalAngularVelocity(rotation.Inverse() * lastAngularVelocity);
    smoothRotation.FollowToTargetValue(target->Rotation(), Time::PhysicsStep());
    lastTargetAngularVelocity = rotation * smoothRotation.LocalAngularVelocity();

    const Vec3 torque =
        (lastTargetAngularVelocity - lastAngularVelocity) * (Clamp01(strength) / Time::PhysicsStep());
    if (body->Kinematic())
        body->MoveRotation(smoothRotation.ValueAsQuaternion());
    else
        body->AddTorque(torque, PushMode::Acceleration);
    if (logInfo)
        Log::Info(this, "Follow torque = {0:f2}, (degrees) angularV = {1:f2}, angularVt = {2:f2}",
            torque.Length(), lastAngularVelocity.Length() * Degrees,
            lastTargetAngularVelocity.Length() * Degrees);
    // Kept for the next step of a kinematic body, and for LastAngularVelocity().
    lastAngularVelocity = lastTargetAngularVelocity;
}

Routine RigidbodyFollow::ApplySupplementAcceleration()
{
    while (true) {
        co_await PhysicsStep();
        // Waits instead of ending, so the supplement resumes by itself once these conditions
        // change.
        if (!body || !target || supplementStrength <= 0 || body->Kinematic())
            continue;
        const float strength = supplementStrength * strengthScale.Value();
        if (followPosition)
            SupplementPosition(strength);
        if (followRotation)
            SupplementRotation(strength);
    }
}

void RigidbodyFollow::SupplementPosition(float strength)
{
    Vec3 correction = (lastTargetVelocity - body->Velocity()) / Time::PhysicsStep();
    // The former supplement feeds into the new one, so a lasting hindrance meets a growing push.
    // With a steady gap of 25 and strength 0.5 it goes 12.5, 18.75 and nears 25; at strength 1 or
    // more it grows up to the maximum.
    correction = (correction + lastSupplementAcceleration) * strength;
    correction = IgnoreSupplementAcceleration(correction, ignoreSupplementAccelerationWorldAxisStrength);
    correction = IgnoreSupplementAcceleration(
        correction, transform->DirectionToWorld(ignoreSupplementAccelerationLocalAxisStrength));
    // The clamped value is what gets remembered, so the sum can't build up beyond the maximum
    // while the body is held.
    lastSupplementAcceleration = ClampLength(correction, maxSupplementAcceleration);
    body->AddForce(lastSupplementAcceleration, PushMode::Acceleration);
    if (logInfo)
        Log::Info(this, "Supplyment Acceleration = {0:f2}, magnitude = {1:f2}", lastSupplementAcceleration,
            lastSupplementAcceleration.Length());
}

void RigidbodyFollow::SupplementRotation(float strength)
{
    const Vec3 missing = (lastTargetAngularVelocity - body->AngularVelocity()) / Time::PhysicsStep();
    lastSupplementTorque = ClampLength((missing + lastSupplementTorque) * strength, maxSupplementTorque);
    body->AddTorque(lastSupplementTorque, PushMode::Acceleration);
    if (logInfo)
        Log::Info(this, "Supplyment Torque = {0:f2}, magnitude = {1:f2}", lastSupplementTorque,
            lastSupplementTorque.Length());
}

Vec3 RigidbodyFollow::IgnoreSupplementAcceleration(Vec3 correction, Vec3 axis) const
{
    const Vec3 along = Project(correction, axis);
    // Only the part that points the same way as the axis is dropped. For axis (0, 1, 0), a
    // correction of (3, 5, 0) becomes (3, 0, 0), while (3, -5, 0) stays whole. An axis of length
    // 0.5 would leave (3, 2.5, 0).
    if (axis == Vec3::Zero || along == Vec3::Zero || Dot(axis, along) < 0)
        return correction;
    const Vec3 ignored = along * std::min(axis.Length(), 1.0f);
    if (logInfo)
        Log::Info(this, "Ignore supplement acceleration along axis: {0:f2}, magnitude = {1:f2}", ignored,
            ignored.Length());
    return correction - ignored;
}

void RigidbodyFollow::FollowInstantly()
{
    if (!body || !target)
        return;
    const Vec3 velocity = body->Velocity(), angularVelocity = body->AngularVelocity();
    const Quat rotation = followRotation ? target->Rotation() : body->Rotation();
    // The way from the transform to the origin point, as it will lie after the turn. Taking it off
    // the target's position puts that point, not the transform, onto the target.
    const Vec3 arm = rotation * transform->DirectionToLocal(MyWorldOrigin() - transform->Position());
    TeleportPositionAndRotation(body, followPosition ? target->Position() - arm : body->Position(), rotation);
    // What isn't followed keeps the speed it had before the teleport.
    if (!followPosition && !body->Kinematic())
        body->Velocity(velocity);
    if (!followRotation && !body->Kinematic())
        body->AngularVelocity(angularVelocity);
    // Otherwise the next step would go on from speeds and supplements that belong to the old
    // place.
    lastTargetVelocity = lastTargetAngularVelocity = lastAngularVelocity = {};
    lastSupplementAcceleration = lastSupplementTorque = {};
}

}
