// What makes the joints of a soft body stiffer, calmer or heavier while the game runs.
#pragma once
#include "engine/physics/Joint.h"
#include "framework/RunOrder.h"
#include "framework/values/NumberStack.h"
#include "framework/values/SmoothValues.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Widens and narrows how far the joint beside it turns.
class CharacterJointLimitsScaler : public Component
{
public:
    /// Nearly locked joints tremble, so they are locked.
    static constexpr float SnapToZeroLimitValue = 0.1f;

    NumberScaler totalScale, twistScale, swing1Scale, swing2Scale;

    CharacterJoint* Joint() const { return joint; }
    void LowTwistLimit(float degrees)
    {
        Scale(&CharacterJoint::LowTwist, &CharacterJoint::LowTwist, degrees);
    }
    void HighTwistLimit(float degrees)
    {
        Scale(&CharacterJoint::HighTwist, &CharacterJoint::HighTwist, degrees);
    }
    void Swing1Limit(float degrees) { Scale(&CharacterJoint::Swing1, &CharacterJoint::Swing1, degrees); }
    void Swing2Limit(float degrees) { Scale(&CharacterJoint::Swing2, &CharacterJoint::Swing2, degrees); }

    void OnCreate() override;
    void OnFrame() override;

private:
    using Limit = JointLimit (CharacterJoint::*)() const;
    using SetLimit = void (CharacterJoint::*)(JointLimit);
    void Scale(Limit limit, SetLimit setLimit, float degrees);

    Ref<CharacterJoint> joint;
    float defaultLowTwistLimit = -30, defaultHighTwistLimit = 30;
    float defaultSwing1Limit = 30, defaultSwing2Limit = 30;

    DESCRIBE(
        CharacterJointLimitsScaler, Component, (totalScale, twistScale, swing1Scale, swing2Scale), (Joint))
};

/// Toolbox: Turns the bone beside it the way of its neighbour, so that it doesn't dangle.
class CharacterJointSwingStabilizer : public Component
{
public:
    static constexpr int runOrder = RunOrder::bodyForces;

    SmoothRotation smoothRotation{0.05f, 1, Vec3::Zero, 360, 0};
    float rotationMaxAcceleration = 500;     ///< Radians per second, each second.
    NumberScaler stabilizeAxisStrengthScale; ///< At 0 only its axis goes back to where it was.
    NumberScaler strengthScale;
    bool logInfo = false;

    Rigidbody* MyRigidbody() const { return body; }
    CharacterJoint* Joint() const { return joint; }

    void OnCreate() override;
    void OnPhysicsStep() override;

private:
    Ref<Rigidbody> body;
    Ref<CharacterJoint> joint;
    Vec3 axisInConnectedBody = Vec3::Right;

    DESCRIBE(CharacterJointSwingStabilizer, Component,
        (smoothRotation, rotationMaxAcceleration, stabilizeAxisStrengthScale, strengthScale, logInfo),
        (Joint))
};

/// Toolbox: Makes one side of the joint beside it count as lighter or heavier.
class JointMassScaler : public Component
{
public:
    NumberScaler massScale, connectedMassScale;

    void OnCreate() override { joint = Get<Joint>(); }
    void OnFrame() override
    {
        if (!joint)
            return;
        if (const float scale = massScale.Value(); scale != joint->MassScale())
            joint->MassScale(scale);
        if (const float scale = connectedMassScale.Value(); scale != joint->ConnectedMassScale())
            joint->ConnectedMassScale(scale);
    }

private:
    Ref<Joint> joint;

    DESCRIBE(JointMassScaler, Component, (massScale, connectedMassScale))
};

}
