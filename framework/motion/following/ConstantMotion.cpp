// Motion that never changes, and poses that are held.
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Sight.h"
#include "framework/motion/following/ConstantAccelerationBase.h"

namespace framework {

/// Toolbox: Pushes the body beside it all the time, whatever its mass.
class ConstantAcceleration : public ConstantAccelerationBase
{
public:
    using Requires = Classes<Rigidbody>;

    void OnPhysicsStep() override
    {
        Rigidbody& body = *Get<Rigidbody>();
        const auto push = [&body](Vec3 value, void (Rigidbody::*add)(Vec3, PushMode)) {
            // A zero vector makes no call at all, so the body is left alone where nothing is set.
            if (!(value == Vec3::Zero))
                (body.*add)(value, PushMode::Acceleration);
        };
        push(acceleration, &Rigidbody::AddForce);
        push(relativeAcceleration, &Rigidbody::AddLocalForce);
        push(torque, &Rigidbody::AddTorque);
        push(relativeTorque, &Rigidbody::AddLocalTorque);
    }

    DESCRIBE(ConstantAcceleration, ConstantAccelerationBase, ())
};

// Turns its object about one axis at a steady rate: 30 degrees per second make 0.6 degrees in a
// frame of 0.02 seconds.
class ConstantRotation : public Component
{
public:
    float rotationSpeed = 30; ///< Degrees per second.
    bool isRandomRotateDirection = false;
    Vec3 axis = Vec3::Up; ///< Its own.
    bool randomInitialRotation = false;
    bool ignoreTimeScale = false;

    float RotationSpeed() const { return rotationSpeed; }
    void RotationSpeed(float value) { rotationSpeed = value; }

    void OnStart() override
    {
        // Turns the sign of the field itself, so RotationSpeed() may return -30 for 30 from here
        // on, and a speed set later brings its own direction.
        if (isRandomRotateDirection && Random::Range(0.0f, 1.0f) >= 0.5f)
            rotationSpeed = -rotationSpeed;
        // About the same axis, so it only chooses where in the turn to begin.
        if (randomInitialRotation)
            transform->Rotate(axis, Random::Range(0.0f, 360.0f));
    }
    void OnFrame() override
    {
        transform->Rotate(axis, rotationSpeed * (ignoreTimeScale ? Time::UnscaledDelta() : Time::Delta()));
    }

    DESCRIBE(ConstantRotation, Component,
        (rotationSpeed, isRandomRotateDirection, axis, randomInitialRotation, ignoreTimeScale),
        ((void(float))RotationSpeed))
};

// Moves its target at a steady velocity. A target with a Rigidbody is moved through the body in
// the physics step, one without through its transform in the frame. The two tests are opposites
// and are made anew each time, so a body added later changes the way it is moved.
class ConstantVelocity : public Component
{
public:
    Ref<Transform> target; ///< Its own object if there is none.
    Vec3 velocity = Vec3::Forward;
    bool inverse = false;
    bool isLocal = true; ///< Along the own axes, and faster the larger the own scale.

    Transform* Target()
    {
        // Filled at first use, so setting null later brings back its own object.
        if (!target)
            target = transform;
        return target;
    }
    void Target(Transform* value) { target = value; }
    Vec3 Velocity() const { return velocity; }
    void Velocity(Vec3 value) { velocity = value; }
    bool Inverse() const { return inverse; }
    void Inverse(bool value) { inverse = value; }

    void OnPhysicsStep() override
    {
        if (const Ref<Rigidbody> body = Target()->Get<Rigidbody>())
            body->MovePosition(body->Position() + WorldVelocity() * Time::PhysicsStep());
    }
    void OnFrame() override
    {
        // Here target can be used directly, as Target() has just filled it.
        if (!Target()->Get<Rigidbody>())
            target->Position(target->Position() + WorldVelocity() * Time::Delta());
    }

private:
    Vec3 WorldVelocity() const
    {
        // The axes and the scale are those of this component's object, even where the target is
        // another.
        const Vec3 world = isLocal ? transform->VectorToWorld(velocity) : velocity;
        return inverse ? -world : world;
    }

    DESCRIBE(ConstantVelocity, Component, (target, velocity, inverse, isLocal),
        ((void(Transform*))Target, (void(Vec3))Velocity, (void(bool))Inverse))
};

/// Toolbox: Keeps its size in the world, whatever the scale of its parents.
class KeepLossyScale : public Component
{
public:
    Vec3 targetLossyScale{1, 1, 1};

    void OnAfterFrame() override
    {
        const Vec3 world = transform->WorldScale();
        Vec3 local = transform->LocalScale();
        // Under a parent of scale 2 a local 1 is 2 in the world; a target of 1 makes it 0.5, and
        // after that the factor is 1. A world scale of 0 cannot be divided by, so that axis stays
        // as it is.
        for (int axis = 0; axis < 3; ++axis)
            if (world[axis] != 0)
                local[axis] *= targetLossyScale[axis] / world[axis];
        transform->LocalScale(local);
    }

    DESCRIBE(KeepLossyScale, Component, (targetLossyScale))
};

/// Also in a picture for which its parents are turned.
class KeepRotation : public Component, public SightHandler
{
public:
    bool getRotationOnAwake = true;
    Vec3 targetEulerAngles;
    bool isLocal = false;

    float TargetEulerAnglesX() const { return targetEulerAngles.x; }
    // Changes only the angle to be held; the transform takes it at the next Keep.
    void TargetEulerAnglesX(float value) { targetEulerAngles.x = value; }
    float TargetEulerAnglesY() const { return targetEulerAngles.y; }
    void TargetEulerAnglesY(float value) { targetEulerAngles.y = value; }
    float TargetEulerAnglesZ() const { return targetEulerAngles.z; }
    void TargetEulerAnglesZ(float value) { targetEulerAngles.z = value; }

    void OnCreate() override
    {
        // The angles it has at creation replace those set in targetEulerAngles, which count only
        // with the flag off.
        if (getRotationOnAwake)
            targetEulerAngles = isLocal ? transform->LocalEulers() : transform->Eulers();
    }
    void OnAfterFrame() override { Keep(); }
    void OnBeforeDrawn(Camera*) override { Keep(); }

private:
    void Keep()
    {
        // World angles undo the turns of its parents as well; local ones let it turn with them and
        // undo only its own.
        isLocal ? transform->LocalEulers(targetEulerAngles) : transform->Eulers(targetEulerAngles);
    }

    DESCRIBE(KeepRotation, Component, (getRotationOnAwake, targetEulerAngles, isLocal),
        ((void(float))TargetEulerAnglesX, (void(float))TargetEulerAnglesY, (void(float))TargetEulerAnglesZ))
};

}
