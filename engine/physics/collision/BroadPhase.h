#pragma once
#include "engine/physics/dynamics/Lanes.h"
#include "engine/physics/shapes/Solid.h"

namespace engine {

/// Finds the solids whose boxes overlap, by sweep and prune along X, in which rooms are widest.
class BroadPhase
{
public:
    /// What a solid has to do with a search.
    enum class Role
    {
        Seeks,
        Waits, ///< Is found only by those who seek.
        None
    };

    void Add(Solid& solid) { proxies.push_back({.solid = &solid}); }
    /// Takes out all that have lost their collider.
    void RemoveDiscarded();

    template<class Visit>
    void Each(const Visit& visit) const
    {
        for (const Proxy& proxy : proxies)
            visit(*proxy.solid);
    }

    using Pair = std::pair<Solid*, Solid*>;
    /// The overlapping solids of different bodies, of which at least one seeks. Good until the next search.
    std::span<const Pair> FindPairs(Role (*roleOf)(const Solid&));

private:
    struct Proxy
    {
        Lanes min{}, max{};
        Solid* solid;
        const Body* body = nullptr;
        Role role = Role::None;
    };

    void Sort();
    void Sweep(const Proxy& proxy, std::span<const Proxy> later);

    std::vector<Proxy> proxies, seekers; // By where they begin.
    std::vector<Pair> pairs;
};

}
