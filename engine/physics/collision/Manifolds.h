#pragma once
#include "engine/physics/shapes/Solid.h"

namespace engine {

/// Where two solids touch on one side, or nearly do.
struct Manifold
{
    struct Point
    {
        Vec3 normal; ///< Toward the first.
        Vec3 onSecond;
        float gap;
        Vec3 inFirst, inSecond; ///< In the solids' own axes, to know it again in the next step.
        Vec3 impulses;          ///< Of the last sub-step: along the normal and the two tangents.
    };

    Solid *a, *b;
    int side;            ///< A hollow mesh can be touched on several.
    float lightness = 1; ///< So many times lighter than it is the heavier body was made here.
    int count = 0;
    std::array<Point, 4> points{};

    void Add(Vec3 normal, Vec3 onSecond, float gap);
    uint64_t Key() const { return uint64_t(a->id) << 34 | uint64_t(b->id) << 2 | uint64_t(side); }
};

/// The contact cache. Manifolds are built anew in every step, as old points would tremble once a thing slides
/// or rolls; only their impulses are carried over, for the warm start.
class Manifolds
{
public:
    /// Forgets the step before the last one.
    void BeginStep();
    /// The narrow phase for one pair. Gives what it has found, which is good until the next call.
    std::span<const Manifold> Find(Solid& a, Solid& b);
    /// Once all are found, and all who touch them are awake: gives them the impulses that they had before.
    void WarmStart();

    /// Those of this step, in an order that lasts from step to step.
    template<class Visit>
    void EachFound(const Visit& visit)
    {
        for (const Place& place : order)
            visit(found[place.index]);
    }
    /// Also those between sleepers.
    template<class Visit>
    void Each(const Visit& visit) const
    {
        for (const auto* list : {&found, &dormant})
            for (const Manifold& manifold : *list)
                visit(manifold);
    }
    /// Takes out those of solids that have lost their collider.
    void RemoveDiscarded();

private:
    struct Place
    {
        uint64_t key;
        size_t index;
    };

    void Carry(const Manifold& old);

    std::vector<Manifold> found, former, dormant;
    std::vector<Place> order;
};

}
