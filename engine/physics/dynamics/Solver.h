#pragma once
#include "engine/physics/dynamics/Lanes.h"
#include "engine/physics/dynamics/Matrix.h"

class btManifoldPoint;

namespace engine {

struct Body;

/// A body while the solver works on it. Number 0 stands for all that never moves.
struct SolverBody
{
    Vec3 velocity, angularVelocity;
    Vec3 way, turn;   ///< What it has moved beyond the pose in which contacts were looked for.
    Vec3 inverseMass; ///< By axis, as some may be frozen.
    Symmetric inverseInertia;
    Vec3 position; ///< Of the centre of mass.
    Quat rotation;
    Vec3 push, twist; ///< Linear and angular acceleration.
    Body* body = nullptr;
};

/// A point at which two bodies touch or, as a speculative contact, may touch within the step.
struct ManifoldPoint
{
    Vec3 armA, armB; ///< From the centres of mass.
    Vec3 normal;     ///< Toward the first.
    Vec3 side1, side2;
    float gap; ///< In the pose in which it was found.
    float impulse = 0, side1Impulse = 0, side2Impulse = 0;
    float most = 0;     ///< The largest impulse of the step.
    float total = 0;    ///< All it gave in the step.
    float approach = 0; ///< Normal speed before the step, negative when coming closer.
    btManifoldPoint* source;

    /// What is left between the two now.
    float Gap(const SolverBody& a, const SolverBody& b) const
    {
        return gap + Dot(normal, a.way + Cross(a.turn, armA) - b.way - Cross(b.turn, armB));
    }
};

/// All points between two colliders.
struct ContactManifold
{
    int a, b;
    int first, count;
    float friction, bounciness;
};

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
        float approach = 0; ///< How fast it changed before the step.
        bool atHigh = false;
    };

    int a, b;                     ///< The joint's own body and the connected one.
    Vec3 anchorA, anchorB;        ///< From the centres of mass, in the bodies' own axes.
    Quat frameA, frameB;          ///< X is the axis of twist, Y that of swing 1.
    float scaleA = 1, scaleB = 1; ///< Of the inverse masses.
    std::array<Angle, 3> angles;
    float friction = 0,
          damping = 0; ///< Loss of angular velocity between the two in a second, and how much of it.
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
    struct Step;

    /// The hot data of a solver body, in SIMD form.
    struct Motion
    {
        Lanes velocity, angularVelocity, way, turn, inverseMass;
    };
    /// A Jacobian row with its effective mass: one direction at a point, worked out once for the step.
    struct Row
    {
        Lanes direction, turnA, turnB, answerA, answerB;
        float mass, impulse;

        Row(Vec3 direction, float impulse, const ManifoldPoint& point, const SolverBody& a,
            const SolverBody& b);
        float Speed(const Motion& a, const Motion& b) const;
        float Way(const Motion& a, const Motion& b) const;
        void Push(Motion& a, Motion& b, float impulse) const;
    };

    void Begin(float stepLength);
    void Prepare(JointConstraint& constraint, const Step& step);
    void SolveJoint(JointConstraint& constraint, const Step& step, bool withBias);
    void SolveContact(const ContactManifold& contact, const Step& step, bool withBias);
    void Bounce(const ContactManifold& contact);
    void Bounce(JointConstraint& constraint, JointConstraint::Angle& angle);
    void End();

    float lastLength = 0;
    std::vector<Motion> motions; ///< One for each solver body.
    std::vector<Row> rows;       ///< Three for each point: the normal and two friction tangents.
};

}
