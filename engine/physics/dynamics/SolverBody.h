// What contacts and joints share while they are solved.
#pragma once
#include "engine/physics/dynamics/Lanes.h"
#include "engine/physics/dynamics/Matrix.h"

namespace engine {

struct Body;

/// A body while the solver works on it. Number 0 stands for all that never moves.
struct SolverBody
{
    Vec3 velocity, angularVelocity;
    Vec3 way, turn;             ///< What it has moved beyond the pose in which contacts were looked for.
    Vec3 probedWay, probedTurn; ///< From its pose before the step to that one.
    Vec3 inverseMass;           ///< By axis, as some may be frozen.
    Symmetric inverseInertia;
    Vec3 position; ///< Of the centre of mass.
    Quat rotation;
    Vec3 push, twist; ///< Linear and angular acceleration.
    Body* body = nullptr;
    bool isHeadingForLevel = false; ///< It is so fast that it was probed where it meets the level.

    bool Yields() const
    {
        return inverseMass.LengthSquared() + inverseInertia.xx + inverseInertia.yy + inverseInertia.zz > 0;
    }
};

/// The hot data of a solver body, in SIMD form.
struct SolverMotion
{
    Lanes velocity, angularVelocity, way, turn;
};

/// A soft constraint: an error is corrected like a damped spring, stable at any stiffness.
struct Softness
{
    float errorRate, massScale, impulseScale;

    Softness(float hertz, float damping, float seconds)
    {
        const float omega = 2 * Pi * hertz;
        const float a = 2 * damping + seconds * omega, b = seconds * omega * a, c = 1 / (1 + b);
        errorRate = omega / a;
        massScale = b * c;
        impulseScale = c;
    }
};

/// One of the parts into which the solver cuts a step.
struct SubStep
{
    float seconds, inverse;
    Softness contact, joint;
    bool isFirst = true;

    explicit SubStep(float seconds)
        : seconds(seconds),
          inverse(1 / seconds),
          contact(std::min(60.0f, 0.25f / seconds), 10, seconds),
          joint(0.25f / seconds, 1, seconds)
    {}
};

}
