/*
 * Finds velocities at which joints hold and contacts do not penetrate, and moves the solver's
 * copies of the poses along. Each sub-step adds the accelerations, prepares and warm starts the
 * constraints, solves them with position bias, moves the bodies and solves again without bias.
 * Meanwhile the current velocities are in motions, which Begin fills from solverBodies and End
 * copies back; positions and rotations change in solverBodies itself. Joint impulses stay in the
 * constraints between steps, where the next warm start finds them.
 */
#include "engine/physics/dynamics/Solver.h"

namespace engine {

namespace {

// In metres per second. What is torn open, as a knee over the corner of a thing, would else be slung off it.
constexpr float fastestPull = 3;

// The effective mass at the ends of two arms, as a matrix.
void AddArm(Symmetric& k, const Symmetric& inertia, Vec3 arm)
{
    // Each vector is the angular impulse of a unit impulse along that axis at the arm's end, that
    // is arm cross axis. Symmetry leaves six products to add, in the order xx, yy, zz, xy, xz, yz.
    const Vec3 x{0, arm.z, -arm.y}, y{-arm.z, 0, arm.x}, z{arm.y, -arm.x, 0};
    const Vec3 ix = inertia * x, iy = inertia * y, iz = inertia * z;
    k = k + Symmetric{Dot(x, ix), Dot(y, iy), Dot(z, iz), Dot(x, iy), Dot(x, iz), Dot(y, iz)};
}

// How much a limb resists being turned about its joint, roughly.
float Weight(Vec3 inverseMass, const Symmetric& inverseInertia, Vec3 arm)
{
    // The mean inertia plus mass times the squared arm: inverse inertias of 2 about each axis give
    // 3 / 6 = 0.5. A body that cannot turn or cannot move counts as Unlimited, so that the minimum
    // in Prepare picks the other one.
    const float turns = inverseInertia.xx + inverseInertia.yy + inverseInertia.zz;
    const float moves = inverseMass.x + inverseMass.y + inverseMass.z;
    return turns > 0 && moves > 0 ? 3 / turns + 3 / moves * arm.LengthSquared() : Unlimited;
}

// Adds or takes whole turns until the angle is within half a turn of the middle: 350 degrees about
// a middle of 0 become -10.
float Wrap(float angle, float middle)
{
    const float turns = std::floor((angle - middle) / (2 * Pi) + 0.5f);
    return angle - turns * 2 * Pi;
}

/// How far two bodies are turned against each other, by swing-twist decomposition: twist is about the axis
/// half way between both; swing is the shortest turn from one to the other.
void MeasureAngles(std::array<JointConstraint::Angle, 3>& angles, Quat frameA, Quat frameB)
{
    Quat relative = frameB.Inverse() * frameA;
    // Both signs are the same rotation, but only with w at or above zero does the arctangent below
    // give a twist between -Pi and Pi.
    if (relative.w < 0)
        relative = -relative;
    const Vec3 twistA = frameA * Vec3::Right, twistB = frameB * Vec3::Right;
    const Vec3 both = twistA + twistB;
    const float together = 1 + Dot(twistA, twistB);
    // Nearly opposite, the least swing twists them half round: there the axis fades, and so must what is
    // corrected about it.
    constexpr float least = 0.05f;
    angles[0].axis = both / std::max(together, least);
    // The squared length of both is twice together, so hold falls evenly from 1 at the threshold
    // to 0 where the axes are opposite, without a jump.
    angles[0].hold = together > least ? 1 : both.LengthSquared() / (2 * least);
    angles[0].value = 2 * std::atan2(relative.x, relative.w);

    const Vec3 d = relative * Vec3::Right; // The own twist axis, as the connected body sees it.
    const float sine = std::sqrt(d.y * d.y + d.z * d.z);
    Vec3 axes[2] = {Vec3::Up, Vec3::Forward};
    float swings[2] = {0, 0};
    // Below this the direction of the swing is undefined and dividing by sine would blow up; the
    // plain axes serve instead.
    if (sine > 1e-4f) {
        const float angle = std::atan2(sine, d.x);
        // The swing turns about X cross d. With d = (0, 0, 1) that is (0, -1, 0) and the angle Pi
        // / 2, so swing 1 is -Pi / 2 and swing 2 is 0.
        const Vec3 about{0, -d.z / sine, d.y / sine}, across{0, -about.z, about.y}, off = Cross(d, about);
        // Turning about off moves the swing's direction rather than its size, and this converts it
        // into change of angle. It nears 1 for small swings; near half a turn sine goes to 0 while
        // the angle does not, hence the floor of 0.1.
        const float ratio = angle / (d.x > 0 ? sine : std::max(sine, 0.1f));
        swings[0] = angle * about.y;
        swings[1] = angle * about.z;
        axes[0] = about * about.y + off * (across.y * ratio);
        axes[1] = about * about.z + off * (across.z * ratio);
    } else if (d.x < 0) {
        swings[0] = Pi; // Any way back is as short as the others.
    }
    for (int i = 0; i < 2; ++i) {
        angles[i + 1].axis = frameB * axes[i];
        angles[i + 1].value = swings[i];
    }
}

/// Decides which limit an angle may run into. The last impulse only counts if it is the same one.
void ChooseLimit(JointConstraint::Angle& angle, bool isTwist)
{
    if (!angle.IsLimited()) {
        // Without limits the value only serves the spring, which thus takes the shorter way round
        // to its target.
        angle.value = Wrap(angle.value, angle.target);
        angle.impulse = 0;
        return;
    }
    const float middle = (angle.low + angle.high) / 2;
    // With limits of 100 and 260 degrees, a measured twist of -170 becomes 190 and so lies between
    // them, nearer the high one.
    if (isTwist)
        angle.value = Wrap(angle.value, middle);
    const bool atHigh = angle.value > middle;
    // The impulse is positive at the low limit and negative at the high one, so it would push the
    // wrong way after a change of side. A locked angle takes both signs and keeps its impulse.
    if (angle.low < angle.high && atHigh != angle.atHigh)
        angle.impulse = 0;
    angle.atHigh = atHigh;
}

}

void Solver::Begin(float stepLength)
{
    // In slow motion the same weight gives less in each step.
    const float part = lastLength > 0 ? stepLength / lastLength : 1;
    // This is the length of a sub-step: going from 4 to 2 milliseconds halves all kept impulses.
    lastLength = stepLength;
    for (JointConstraint* constraint : constraints) {
        constraint->impulse *= part;
        constraint->frictionImpulse *= part;
        for (JointConstraint::Angle& angle : constraint->angles) {
            angle.impulse *= part;
            angle.springImpulse *= part;
        }
    }
    // Must keep the order of solverBodies, as the same index is used for both.
    motions.clear();
    for (const SolverBody& solverBody : solverBodies)
        motions.push_back({solverBody.velocity, solverBody.angularVelocity, solverBody.way, solverBody.turn});
    contacts.Begin(solverBodies, manifolds, points, part);
}

void Solver::End()
{
    for (size_t i = 0; i < solverBodies.size(); ++i) {
        solverBodies[i].velocity = motions[i].velocity;
        solverBodies[i].angularVelocity = motions[i].angularVelocity;
        solverBodies[i].way = motions[i].way;
        solverBodies[i].turn = motions[i].turn;
    }
    contacts.End(manifolds, points);
}

void Solver::Move(float seconds)
{
    for (size_t m = 1; m < solverBodies.size(); ++m) {
        SolverMotion& motion = motions[m];
        const Lanes way = motion.velocity * seconds;
        motion.way += way;
        motion.turn += motion.angularVelocity * seconds;
        solverBodies[m].position += way;
        // Normalising keeps rounding errors from adding up over the sub-steps. The inverse inertia
        // is not turned along here.
        solverBodies[m].rotation =
            (Turn(motion.angularVelocity, seconds) * solverBodies[m].rotation).Normalized();
    }
}

// Both arguments must be above zero, since the length of a sub-step is inverted.
void Solver::Solve(float seconds, int steps)
{
    SubStep step(seconds / steps);
    Begin(step.seconds);
    for (int i = 0; i < steps; ++i) {
        step.isFirst = i == 0;
        for (size_t m = 1; m < solverBodies.size(); ++m) {
            motions[m].velocity += solverBodies[m].push * step.seconds;
            motions[m].angularVelocity += solverBodies[m].twist * step.seconds;
        }
        for (JointConstraint* constraint : constraints)
            Prepare(*constraint, step);
        contacts.WarmStart(motions);

        for (JointConstraint* constraint : constraints)
            SolveJoint(*constraint, step, true);
        contacts.Solve(motions, step, true);
        // The poses move between the two passes, so that the bias still acts on them before its
        // velocity is taken out again.
        Move(step.seconds);

        // Relaxation, a pass without position bias: what corrected the errors must not stay as velocity.
        for (JointConstraint* constraint : constraints)
            SolveJoint(*constraint, step, false);
        contacts.Solve(motions, step, false);
    }
    contacts.Bounce(motions);
    // Comes after the last pass, which would otherwise take the bounce away again. It changes
    // velocities only; the poses have already moved.
    for (JointConstraint* constraint : constraints)
        for (JointConstraint::Angle& angle : constraint->angles)
            if (angle.bounciness > 0)
                Bounce(*constraint, angle);
    End();
}

void Solver::Prepare(JointConstraint& constraint, const SubStep& step)
{
    const SolverBody &a = solverBodies[constraint.a], &b = solverBodies[constraint.b];
    SolverMotion &motionA = motions[constraint.a], &motionB = motions[constraint.b];
    constraint.armA = a.rotation * constraint.anchorA;
    constraint.armB = b.rotation * constraint.anchorB;
    // From the connected body's anchor to the own one, both in the world; zero while the joint
    // holds.
    constraint.gap = a.position + constraint.armA - b.position - constraint.armB;
    constraint.massA = a.inverseMass * constraint.scaleA;
    constraint.massB = b.inverseMass * constraint.scaleB;
    constraint.inertiaA = a.inverseInertia * constraint.scaleA;
    constraint.inertiaB = b.inverseInertia * constraint.scaleB;
    // What a unit impulse at the anchors changes in their relative velocity. The inverse turns a
    // velocity error into the impulse that removes it.
    Symmetric k = Symmetric::Diagonal(constraint.massA + constraint.massB);
    AddArm(k, constraint.inertiaA, constraint.armA);
    AddArm(k, constraint.inertiaB, constraint.armB);
    constraint.mass = k.Inverse();

    MeasureAngles(constraint.angles, a.rotation * constraint.frameA, b.rotation * constraint.frameB);
    const Vec3 turning = motionA.angularVelocity - motionB.angularVelocity;
    for (JointConstraint::Angle& angle : constraint.angles) {
        const float k = Dot(angle.axis, (constraint.inertiaA + constraint.inertiaB) * angle.axis);
        angle.mass = k > 0 ? angle.hold / k : 0;
        // Needs the value just measured, and must come before the warm start, so that an impulse
        // dropped here is not applied.
        ChooseLimit(angle, &angle == &constraint.angles[0]);
        if (angle.bounciness > 0 && step.isFirst)
            angle.approach = Dot(angle.axis, turning);
    }
    if (constraint.friction > 0 || constraint.damping > 0) {
        constraint.turnMass = (constraint.inertiaA + constraint.inertiaB).Inverse();
        // The lighter side decides. Friction 2 and damping 0.5 at a speed of 4 lose 4 per second;
        // with weight 0.5 and 5 milliseconds the impulse may reach 0.01.
        const float weight = std::min(Weight(constraint.massA, constraint.inertiaA, constraint.armA),
            Weight(constraint.massB, constraint.inertiaB, constraint.armB));
        constraint.mostFriction =
            (constraint.friction + constraint.damping * turning.Length()) * weight * step.seconds;
    }

    // Warm start with the impulses of the step before.
    Vec3 turn = constraint.frictionImpulse;
    for (const JointConstraint::Angle& angle : constraint.angles)
        turn += angle.axis * (angle.impulse + angle.springImpulse);
    motionA.velocity += Scale(constraint.massA, constraint.impulse);
    motionA.angularVelocity += constraint.inertiaA * (Cross(constraint.armA, constraint.impulse) + turn);
    motionB.velocity -= Scale(constraint.massB, constraint.impulse);
    motionB.angularVelocity -= constraint.inertiaB * (Cross(constraint.armB, constraint.impulse) + turn);
}

void Solver::SolveJoint(JointConstraint& constraint, const SubStep& step, bool withBias)
{
    SolverMotion &a = motions[constraint.a], &b = motions[constraint.b];
    Vec3 angularVelocityA = a.angularVelocity, angularVelocityB = b.angularVelocity;
    // For joints, errorRate times the sub-step is about 0.44 whatever its length, massScale about
    // 0.85 and impulseScale about 0.15. Without bias, the constraint is rigid and looks at
    // velocity alone.
    const Softness& soft = step.joint;
    const float errorRate = withBias ? soft.errorRate : 0;
    const float massScale = withBias ? soft.massScale : 1;
    const float impulseScale = withBias ? soft.impulseScale : 0;
    const auto turn = [&](Vec3 impulse) {
        angularVelocityA += constraint.inertiaA * impulse;
        angularVelocityB -= constraint.inertiaB * impulse;
    };

    if (constraint.mostFriction > 0) {
        const Vec3 old = constraint.frictionImpulse;
        // The limit holds for the sum, not for each change, so a later pass can take back what an
        // earlier one gave too much.
        constraint.frictionImpulse = ClampLength(
            old - constraint.turnMass * (angularVelocityA - angularVelocityB), constraint.mostFriction);
        turn(constraint.frictionImpulse - old);
    }

    for (JointConstraint::Angle& angle : constraint.angles) {
        if (angle.stiffness > 0 || angle.damping > 0) {
            const float h = step.seconds;
            // An implicit spring, stable however stiff: with stiffness 100, damping 10, h = 0.01,
            // mass 1 and an error of 0.5, a resting joint gets a speed of about -0.45. It works
            // alike in both passes.
            const float gamma = 1 / (h * (angle.damping + h * angle.stiffness));
            const float error = (angle.value - angle.target) * h * angle.stiffness * gamma;
            const float mass = 1 / ((angle.mass > 0 ? 1 / angle.mass : 0) + gamma);
            const float speed = Dot(angle.axis, angularVelocityA - angularVelocityB);
            const float change = -mass * (speed + error + gamma * angle.springImpulse);
            angle.springImpulse += change;
            turn(angle.axis * change);
        }
        if (!angle.IsLimited())
            continue;
        const float speed = Dot(angle.axis, angularVelocityA - angularVelocityB);
        const float old = angle.impulse;
        if (angle.low == angle.high) {
            const float error = (angle.value - angle.low) * errorRate;
            angle.impulse -= angle.mass * massScale * (speed + error) + impulseScale * old;
        } else {
            // Seen from the nearer limit: room is what is left, and the impulse may only push away from it.
            const float side = angle.atHigh ? -1 : 1;
            const float room = angle.atHigh ? angle.high - angle.value : angle.value - angle.low;
            float change;
            // Short of the limit, only speed that would use up more than the room is taken. With
            // room 0.02 and 5 milliseconds, 4 towards the limit is allowed; at 6, an impulse
            // removes 2.
            if (room > 0)
                change = -angle.mass * (side * speed + room * step.inverse);
            else
                change =
                    -angle.mass * massScale * (side * speed + room * errorRate) - impulseScale * side * old;
            angle.impulse = side * std::max(side * old + change, 0.0f);
        }
        turn(angle.axis * (angle.impulse - old));
    }

    const Vec3 speed = Vec3(a.velocity - b.velocity) + Cross(angularVelocityA, constraint.armA) -
        Cross(angularVelocityB, constraint.armB);
    // A gap of 0.1 metres at 5 milliseconds would ask for about 8.8 metres per second and gets 3.
    const Vec3 pull = ClampLength(constraint.gap * errorRate, fastestPull);
    const Vec3 change = -(constraint.mass * (speed + pull)) * massScale - constraint.impulse * impulseScale;
    constraint.impulse += change;
    a.velocity += Scale(constraint.massA, change);
    a.angularVelocity = angularVelocityA + constraint.inertiaA * Cross(constraint.armA, change);
    b.velocity -= Scale(constraint.massB, change);
    b.angularVelocity = angularVelocityB - constraint.inertiaB * Cross(constraint.armB, change);
}

// Restitution: a limb that swung into its limit swings back.
void Solver::Bounce(JointConstraint& constraint, JointConstraint::Angle& angle)
{
    constexpr float slowest = 1;
    const float side = angle.atHigh ? -1 : 1;
    // Only a limit that pushed, and was approached faster than 1 radian per second, throws back.
    if (angle.impulse * side <= 0 || angle.approach * side > -slowest)
        return;
    SolverMotion &a = motions[constraint.a], &b = motions[constraint.b];
    const float speed = Dot(angle.axis, Vec3(a.angularVelocity - b.angularVelocity));
    // Approached at -4 with bounciness 0.5 and now at rest, the angle leaves the low limit at 2.
    // If it already leaves faster, the check below stops this from braking it.
    const float change = -angle.mass * (speed + angle.bounciness * angle.approach);
    if (change * side <= 0)
        return;
    a.angularVelocity += constraint.inertiaA * (angle.axis * change);
    b.angularVelocity -= constraint.inertiaB * (angle.axis * change);
}

}
