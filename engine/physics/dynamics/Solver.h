#pragma once
#include "engine/physics/dynamics/ContactSolver.h"

namespace engine {

/// What holds two bodies together: their anchors, and the angles between them.
struct JointConstraint
{
    /// One of the three angles of a joint: twist, swing 1, swing 2.
    struct Angle
    {
        float low = -Unlimited, high = Unlimited; ///< Equal: locked.
        float bounciness = 0;
        float stiffness = 0, damping = 0, target = 0;
        float impulse = 0, springImpulse = 0;
        // During a step:
        Vec3 axis;
        float value = 0, mass = 0;
        float hold = 1;     ///< The share of an error that is corrected.
        float approach = 0; ///< How fast it changed before the step.
        bool atHigh = false;

        bool IsLimited() const { return low > -Unlimited || high < Unlimited; }
    };

    int a, b;                     ///< The joint's own body and the connected one.
    Vec3 anchorA, anchorB;        ///< From the centres of mass, in the bodies' own axes.
    Quat frameA, frameB;          ///< X is the axis of twist, Y that of swing 1.
    float scaleA = 1, scaleB = 1; ///< Of the inverse masses.
    std::array<Angle, 3> angles;
    float friction = 0; ///< Angular velocity between the two that is lost in a second,
    float damping = 0;  ///< and the share of it that is lost besides.
    Vec3 impulse, frictionImpulse;

    // During a step:
    Vec3 massA, massB;
    Symmetric inertiaA, inertiaB;
    Vec3 armA, armB, gap;
    Symmetric mass, turnMass;
    float mostFriction = 0;
};

/// Finds the velocities at which nothing penetrates and all joints hold: sequential impulses with sub-steps,
/// soft constraints, warm start and relaxation (Erin Catto's "soft step").
class Solver
{
public:
    std::vector<SolverBody> solverBodies;
    std::vector<ManifoldPoint> points;
    std::vector<ContactManifold> manifolds;
    std::vector<JointConstraint*> constraints;

    void Solve(float seconds, int steps);

private:
    void Begin(float stepLength);
    void Prepare(JointConstraint& constraint, const SubStep& step);
    void SolveJoint(JointConstraint& constraint, const SubStep& step, bool withBias);
    void Move(float seconds);
    void Bounce(JointConstraint& constraint, JointConstraint::Angle& angle);
    void End();

    float lastLength = 0;
    std::vector<SolverMotion> motions; ///< One for each solver body.
    ContactSolver contacts;
};

}
