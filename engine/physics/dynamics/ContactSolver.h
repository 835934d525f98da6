#pragma once
#include "engine/physics/dynamics/SolverBody.h"
#include <span>
#include <vector>

namespace engine {

/// A point at which two bodies touch or, as a speculative contact, may touch within the step.
struct ManifoldPoint
{
    Vec3 armA, armB; ///< From the centres of mass.
    Vec3 normal;     ///< Toward the first.
    Vec3 impulses;   ///< Of a sub-step: along the normal and the two tangents.
    float gap;       ///< In the pose in which it was found.
    float approach;  ///< Normal speed before the step, negative when coming closer.
    float total = 0; ///< All it gave in the step.

    /// What is left between the two now.
    float Gap(const SolverBody& a, const SolverBody& b) const
    {
        return gap + Dot(normal, a.way + Cross(a.turn, armA) - b.way - Cross(b.turn, armB));
    }
};

/// Up to four points between two colliders.
struct ContactManifold
{
    int a, b;
    int first, count;
    float friction = 0, bounciness = 0;
    float scaleA = 1, scaleB = 1; ///< Of the inverse masses.
};

/// The solver's part for contacts. It works on four manifolds at once, one in each SIMD lane, which must not
/// share a body that yields (graph colouring).
class ContactSolver
{
public:
    /// The impulses of the step before count with `warmth`.
    void Begin(std::span<const SolverBody> bodies, std::span<const ContactManifold> manifolds,
        std::span<const ManifoldPoint> points, float warmth);
    void WarmStart(std::span<SolverMotion> motions) const;
    void Solve(std::span<SolverMotion> motions, const SubStep& step, bool withBias);
    /// Restitution, after the last sub-step.
    void Bounce(std::span<SolverMotion> motions);
    void End(std::span<const ContactManifold> manifolds, std::span<ManifoldPoint> points) const;

private:
    static constexpr int lanes = 4;

    /// Empty lanes have solver body 0 on both sides, and rows without mass.
    struct Batch
    {
        std::array<int, lanes> a{}, b{}, manifolds{};
        int size = 0;
        int first = 0, count = 0; ///< Its points; as many as its first manifold has.
        FourVectors inverseMassA, inverseMassB;
        Four friction{}, bounciness{};
    };
    /// Jacobian rows with their effective masses: one direction at a point, worked out once for the step.
    struct Row
    {
        FourVectors direction, turnA, turnB, answerA, answerB;
        Four mass, impulse;
    };
    struct Point
    {
        Row normal, side1, side2;
        Four gap, approach;
        Four most, total; ///< The largest impulse of the step, and all of them.
    };
    struct Velocities;

    void Colour(std::span<const SolverBody> bodies, std::span<const ContactManifold> manifolds);
    void Prepare(Batch& batch, std::span<const SolverBody> bodies, std::span<const ContactManifold> manifolds,
        std::span<const ManifoldPoint> found, float warmth);
    /// One pass. True if it changed the speed at some point by more than `limit`.
    bool SolveBatch(
        const Batch& batch, std::span<SolverMotion> motions, const SubStep& step, bool withBias, float limit);
    bool BounceBatch(const Batch& batch, std::span<SolverMotion> motions);
    int PointsInUse() const { return batches.empty() ? 0 : batches.back().first + batches.back().count; }

    std::vector<Batch> batches;
    std::vector<const Batch*> struck; ///< Those with an impact in this pass.
    std::vector<Point> points;        ///< Only grows; the batches know which are in use.
};

}
