#include "engine/physics/dynamics/MassRatio.h"
#include "engine/physics/Rigidbody.h"
#include "engine/physics/dynamics/Body.h"
#include "engine/physics/dynamics/Solver.h"

namespace engine {

namespace {

constexpr float largestRatio = 3; // At ten, what is dropped rebounds.

/// Who touches whom in this step.
class ContactGraph
{
public:
    void Build(const Solver& solver)
    {
        firstEdge.assign(solver.solverBodies.size(), none);
        edges.clear();
        for (const ContactManifold& manifold : solver.manifolds) {
            const Vec3 normal = solver.points[manifold.first].normal;
            Add(manifold.a, manifold.b, -normal);
            Add(manifold.b, manifold.a, normal);
        }
    }

    /// Whether a body that one pushes in a direction meets what doesn't yield, maybe through a few others.
    bool IsBacked(const Solver& solver, int body, int pusher, Vec3 direction, int mostBetween = 3) const
    {
        for (int at = firstEdge[body]; at != none; at = edges[at].next) {
            const Edge& edge = edges[at];
            if (edge.other != pusher && Dot(edge.direction, direction) > inTheWay &&
                (!solver.solverBodies[edge.other].Yields() ||
                    (mostBetween > 0 && IsBacked(solver, edge.other, pusher, direction, mostBetween - 1))))
                return true;
        }
        return false;
    }

    /// Whether the pusher also touches it from another side. Lighter at only one of the two contacts, it
    /// would lift itself by what is caught in it.
    bool IsCaughtIn(int body, int pusher, Vec3 direction) const
    {
        for (int at = firstEdge[body]; at != none; at = edges[at].next)
            if (edges[at].other == pusher && Dot(edges[at].direction, direction) > -inTheWay)
                return true;
        return false;
    }

private:
    static constexpr int none = -1;
    static constexpr float inTheWay = 0.5f;

    struct Edge
    {
        int other, next;
        Vec3 direction; ///< Toward the other.
    };

    void Add(int body, int other, Vec3 direction)
    {
        edges.push_back({other, firstEdge[body], direction});
        firstEdge[body] = static_cast<int>(edges.size()) - 1;
    }

    std::vector<int> firstEdge;
    std::vector<Edge> edges;
};

}

void LimitMassRatios(Solver& solver)
{
    static ContactGraph graph;
    bool isBuilt = false;
    const auto scaleOf = [&](int heavy, int light, Vec3 direction) {
        const Rigidbody& crushing = solver.solverBodies[heavy].body->owner;
        const Body& crushed = *solver.solverBodies[light].body;
        // A limb, or what a hand holds, would lever anything away as if it were light.
        if (!crushed.joints.empty())
            return 1 / crushing.MassScaleForLimbs();
        const float scale = crushing.Mass() / (largestRatio * crushed.owner.Mass());
        if (scale <= 1)
            return 1.0f;
        if (!std::exchange(isBuilt, true))
            graph.Build(solver);
        return graph.IsBacked(solver, light, heavy, direction) && !graph.IsCaughtIn(light, heavy, direction)
            ? scale
            : 1;
    };
    for (ContactManifold& manifold : solver.manifolds)
        if (solver.solverBodies[manifold.b].Yields() && solver.solverBodies[manifold.a].Yields()) {
            const Vec3 normal = solver.points[manifold.first].normal;
            manifold.scaleA = scaleOf(manifold.a, manifold.b, -normal);
            manifold.scaleB = scaleOf(manifold.b, manifold.a, normal);
        }
}

void CarryJointScales(Solver& solver)
{
    static std::vector<float> lightness; // Of each solver body.
    const auto isScaled = [](const JointConstraint* joint) {
        return joint->scaleA != joint->scaleB && joint->scaleA > 0 && joint->scaleB > 0;
    };
    if (std::ranges::none_of(solver.constraints, isScaled))
        return;
    lightness.assign(solver.solverBodies.size(), 1);
    for (const JointConstraint* joint : solver.constraints)
        if (isScaled(joint))
            lightness[joint->a] = joint->scaleA / joint->scaleB;
    // A chest is held with its lid.
    for (bool isSpreading = true; std::exchange(isSpreading, false);)
        for (const JointConstraint* joint : solver.constraints)
            if (joint->a != 0 && joint->b != 0 && !isScaled(joint)) {
                float &a = lightness[joint->a], &b = lightness[joint->b];
                if ((a == 1) != (b == 1)) {
                    a = b = a * b;
                    isSpreading = true;
                }
            }
    for (ContactManifold& manifold : solver.manifolds)
        if (solver.solverBodies[manifold.b].Yields() && solver.solverBodies[manifold.a].Yields()) {
            manifold.scaleA *= lightness[manifold.a];
            manifold.scaleB *= lightness[manifold.b];
        }
}

}
