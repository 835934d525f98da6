#pragma once
#include "engine/physics/Rigidbody.h"

namespace engine {

struct JointConstraint;

/// Ties the body of its object to another body, or to a place in the world when there is none.
/// Anchors are points in the local space of their body's transform, so they follow every change of size.
class Joint : public Component
{
public:
    static constexpr bool isBehaviour = false;
    using Requires = Classes<Rigidbody>;

    Joint();
    ~Joint() override;

    Rigidbody* Body() const;
    Rigidbody* ConnectedBody() const { return connectedBody; }
    void ConnectedBody(Rigidbody* value);

    Vec3 Anchor() const { return anchor; }
    void Anchor(Vec3 value);
    /// Without a connected body a point in the world.
    Vec3 ConnectedAnchor() const;
    void ConnectedAnchor(Vec3 value);
    /// The connected anchor is put where the anchor lies when the joint is made or gets another body.
    bool AutoConnectedAnchor() const { return autoConnectedAnchor; }
    void AutoConnectedAnchor(bool value);
    Vec3 AnchorWorld() const;
    Vec3 ConnectedAnchorWorld() const;

    /// Inside this joint the own body counts as if it were so many times lighter.
    float MassScale() const { return massScale; }
    void MassScale(float value);
    float ConnectedMassScale() const { return connectedMassScale; }
    void ConnectedMassScale(float value);
    /// Whether the two bodies also touch each other.
    bool CollideConnected() const { return collideConnected; }
    void CollideConnected(bool value);
    bool Preprocessing() const { return preprocessing; }
    void Preprocessing(bool value) { preprocessing = value; }

    void OnEnable() override;
    void OnDisable() override;
    void OnCopied(const Component& source) override;
    void OnAuthored() override;

    // For physics itself.
    /// Whether it ties a body to that one.
    bool Holds(const engine::Body& body) const { return own == &body || other == &body; }
    /// What the solver needs, or none if it doesn't act. It is given once, though both bodies ask.
    JointConstraint* ForStep(const engine::Body& asking);
    /// What it holds moves along with that body.
    void WakeOther(const engine::Body& body) const;
    /// After each step.
    virtual void KeepTogether() const {}
    /// One of the bodies goes.
    void Leave();

protected:
    /// A limit, axis or spring is another from now on.
    void Changed();
    virtual void Fill(JointConstraint& constraint) const = 0;
    /// A rotation whose X is the axis of twist and whose Y is as near as can be to the other one.
    static Quat FrameOf(Vec3 axis, Vec3 swingAxis);

private:
    /// How the own body stood to the connected one, or in the world, when the joint was made.
    struct Rest
    {
        Vec3 position; ///< In the local space of the connected body.
        Quat rotation;
        bool isKnown = false;
    };
    void Enter();
    void TakeRest();
    void PlaceConnectedAnchor();
    void RenewPairs() const;

    Ref<Rigidbody> connectedBody;
    Vec3 anchor, connectedAnchor;
    bool autoConnectedAnchor = true;
    float massScale = 1, connectedMassScale = 1;
    bool collideConnected = false;
    bool preprocessing = true;

    std::unique_ptr<JointConstraint> constraint;
    engine::Body *own = nullptr, *other = nullptr; ///< While it is active.
    Rest rest;
    bool isAnchorWritten = false;

    DESCRIBE(Joint, Component,
        (connectedBody, anchor, connectedAnchor, autoConnectedAnchor, massScale, connectedMassScale,
            collideConnected, preprocessing),
        ((void(Rigidbody*))ConnectedBody, (void(Vec3))Anchor, (void(Vec3))ConnectedAnchor,
            (void(float))MassScale, (void(float))ConnectedMassScale))
};

/// Makes two bodies one, as long as it lasts.
class FixedJoint : public Joint
{
    void Fill(JointConstraint& constraint) const override;

    DESCRIBE(FixedJoint, Joint, ())
};

/// Lets a body turn about one axis: doors and lids.
class HingeJoint : public Joint
{
public:
    /// Local.
    Vec3 Axis() const { return axis; }
    void Axis(Vec3 value);

    // Degrees from the pose in which the joint was authored or made.
    bool UseLimits() const { return useLimits; }
    void UseLimits(bool value);
    float Min() const { return min; }
    void Min(float value);
    float Max() const { return max; }
    void Max(float value);

    /// Pulls the body toward an angle.
    bool UseSpring() const { return useSpring; }
    void UseSpring(bool value);
    float Stiffness() const { return stiffness; }
    void Stiffness(float value);
    float Damping() const { return damping; }
    void Damping(float value);
    float TargetAngle() const { return targetAngle; }
    void TargetAngle(float value);

private:
    void Fill(JointConstraint& constraint) const override;

    Vec3 axis = Vec3::Right;
    bool useLimits = false;
    float min = 0, max = 0;
    bool useSpring = false;
    float stiffness = 0, damping = 0, targetAngle = 0;

    DESCRIBE(HingeJoint, Joint, (axis, useLimits, min, max, useSpring, stiffness, damping, targetAngle),
        ((void(Vec3))Axis, (void(bool))UseLimits, (void(float))Min, (void(float))Max, (void(bool))UseSpring,
            (void(float))Stiffness, (void(float))Damping, (void(float))TargetAngle))
};

/// How far a joint turns one way: 0 is locked, 180 and more is free.
struct JointLimit
{
    float limit = 0; ///< Degrees.
    float bounciness = 0;
    float contactDistance = 0; ///< Stored only.

    bool operator==(const JointLimit&) const = default;
    DESCRIBE(JointLimit, void, (limit, bounciness, contactDistance))
};

/// Holds a limb: it twists about one axis and swings about two others.
class CharacterJoint : public Joint
{
public:
    /// Local, along the limb.
    Vec3 Axis() const { return axis; }
    void Axis(Vec3 value);
    /// Local; swing 1 is about this axis, swing 2 about the one across both.
    Vec3 SwingAxis() const { return swingAxis; }
    void SwingAxis(Vec3 value);

    JointLimit LowTwist() const { return lowTwist; }
    void LowTwist(JointLimit value);
    JointLimit HighTwist() const { return highTwist; }
    void HighTwist(JointLimit value);
    /// To both sides.
    JointLimit Swing1() const { return swing1; }
    void Swing1(JointLimit value);
    JointLimit Swing2() const { return swing2; }
    void Swing2(JointLimit value);

    /// How much angular velocity the limb loses in a second.
    float Friction() const { return friction; }
    void Friction(float value);

    /// Puts the limb back when its anchors have come more than 10 cm apart.
    bool Projection() const { return projection; }
    void Projection(bool value) { projection = value; }

    void KeepTogether() const override;

private:
    void Fill(JointConstraint& constraint) const override;

    Vec3 axis = Vec3::Right, swingAxis = Vec3::Up;
    JointLimit lowTwist{-30}, highTwist{30}, swing1{30}, swing2{30};
    float friction = 0.5f;
    bool projection = false;

    DESCRIBE(CharacterJoint, Joint,
        (axis, swingAxis, lowTwist, highTwist, swing1, swing2, projection, friction),
        ((void(Vec3))Axis, (void(Vec3))SwingAxis, (void(JointLimit))LowTwist, (void(JointLimit))HighTwist,
            (void(JointLimit))Swing1, (void(JointLimit))Swing2, (void(bool))Projection,
            (void(float))Friction))
};

}
