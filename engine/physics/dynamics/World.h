#pragma once
#include "engine/physics/dynamics/Solver.h"
#include "engine/physics/shapes/Solid.h"

class btPersistentManifold;

namespace engine {

/// All that moves and all that is solid, and one step of their time. The library is the broad phase;
/// what follows from it is worked out here.
class World
{
public:
    static void Add(Body& body);
    static void Remove(Body& body);
    static const std::vector<Body*>& Bodies() { return bodies; }

    static void Add(Solid& solid);
    /// Takes over a solid that is not in the world any more; what rested on it wakes up.
    static void Discard(std::unique_ptr<Solid> solid);
    static void Place(Solid& solid, const Shape& shape);
    /// What touches it wakes up before the next step.
    static void Disturb(Solid& solid);
    /// Its pairs are looked for anew: it has another layer, or may touch others than before.
    static void Renew(Solid& solid);

    static void EachSolid(void (*visit)(const Solid&));

    static void Step(float seconds);

    /// As it was at program start.
    static void Forget();

    static inline Vec3 gravity{0, -9.81f, 0};

    /// Two solid colliders that are together, as the last step left them.
    struct Pair
    {
        Solid *a, *b;
        Vec3 velocity; ///< Of a beyond that of b, before the step.
        std::span<const ManifoldPoint> points;
        const SolverBody &solverBodyA, &solverBodyB;

        float Gap() const;
    };
    /// Calls `visit(const Pair&)` for those of which one has moved.
    template<class Visit>
    static void EachPair(const Visit& visit)
    {
        for (const Found& found : pairs) {
            const ContactManifold& touch = solver.manifolds[found.touch];
            visit(Pair{found.a, found.b, found.velocity, {&solver.points[touch.first], size_t(touch.count)},
                solver.solverBodies[touch.a], solver.solverBodies[touch.b]});
        }
    }

private:
    struct Found
    {
        Solid *a, *b;
        int touch;
        Vec3 velocity;
    };

    static void WakeDisturbed();
    static void TakePushes(Body& body, float seconds);
    static void AddSolverBody(Body& body);
    static void Probe(Body& body, float seconds);
    static float FreePart(const Body& body, Vec3 centre, Vec3 way);
    static void FindContacts();
    static void AddContact(
        btPersistentManifold& manifold, Solid& a, Solid& b, int solverBodyA, int solverBodyB);
    static void FindJointConstraints();
    static void KeepResults(float seconds);
    static void LetRest(float seconds);

    static std::vector<Body*> bodies;
    static std::vector<Found> pairs;
    static Solver solver;
};

}
