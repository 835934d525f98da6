#pragma once
#include "engine/physics/collision/Manifolds.h"
#include "engine/physics/dynamics/Solver.h"

namespace engine {

/// All that moves and all that is solid, and one step of their time.
class World
{
public:
    static void Add(Body& body);
    static void Remove(Body& body);
    static const std::vector<Body*>& Bodies() { return bodies; }

    static void Add(Solid& solid);
    /// Takes over a solid that is not in the world any more; what rested on it wakes up.
    static void Discard(std::unique_ptr<Solid> solid);
    /// What touches it wakes up before the next step.
    static void Disturb(Solid& solid);

    static void EachSolid(void (*visit)(const Solid&));

    static void Step(float seconds);

    /// As it was at program start.
    static void Reset();

    static inline Vec3 gravity{0, -9.81f, 0};

    /// Two solid colliders that are together, as the last step left them.
    struct Pair
    {
        Solid *a, *b;
        Vec3 velocity; ///< Of a beyond that of b, before the step.
        std::span<const ManifoldPoint> points;
        const SolverBody &solverBodyA, &solverBodyB;
        float lightness; ///< The impulses that the heavier one felt were so many times larger.

        float Gap() const;
    };
    /// Calls `visit(const Pair&)` for those of which one has moved.
    template<class Visit>
    static void EachPair(const Visit& visit)
    {
        for (size_t i = 0; i < pairs.size(); ++i) {
            const Manifold& manifold = *pairs[i].manifold;
            const ContactManifold& touch = solver.manifolds[i];
            visit(Pair{manifold.a, manifold.b, pairs[i].velocity,
                {&solver.points[touch.first], size_t(touch.count)}, solver.solverBodies[touch.a],
                solver.solverBodies[touch.b], manifold.lightness});
        }
    }

private:
    struct Found
    {
        Manifold* manifold;
        Vec3 velocity;
    };

    static void WakeDisturbed();
    static void TakePushes(Body& body, float seconds);
    static void AddSolverBody(Body& body);
    static void Probe(float seconds);
    static void FindContacts();
    static void AddContact(Manifold& manifold);
    static void LightenWhatCrushes();
    static void FindJointConstraints();
    static void KeepResults(float seconds);
    static void LetRest(float seconds);

    static std::vector<Body*> bodies;
    static std::vector<Found> pairs; ///< One for each of the solver's manifolds.
    static Solver solver;
};

}
