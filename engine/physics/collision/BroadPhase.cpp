#include "engine/physics/collision/BroadPhase.h"
#include <cassert>

namespace engine {

void BroadPhase::RemoveDiscarded()
{
    std::erase_if(proxies, [](const Proxy& proxy) { return !proxy.solid->collider; });
}

// Insertion sort, as the order hardly changes from one step to the next.
void BroadPhase::Sort()
{
    for (size_t i = 1; i < proxies.size(); ++i) {
        if (!(proxies[i].min.v[0] < proxies[i - 1].min.v[0]))
            continue;
        const Proxy proxy = proxies[i];
        size_t place = i;
        for (; place > 0 && proxy.min.v[0] < proxies[place - 1].min.v[0]; --place)
            proxies[place] = proxies[place - 1];
        proxies[place] = proxy;
    }
}

void BroadPhase::Sweep(const Proxy& proxy, std::span<const Proxy> later)
{
    const Lanes min = proxy.min, max = proxy.max;
    for (const Proxy& other : later) {
        if (other.min.v[0] > max.v[0])
            return;
        if (!IsAny((other.min.v > max.v) | (other.max.v < min.v)) && other.body != proxy.body &&
            other.role != Role::None)
            pairs.emplace_back(proxy.solid, other.solid);
    }
}

std::span<const BroadPhase::Pair> BroadPhase::FindPairs(Role (*roleOf)(const Solid&))
{
    for (Proxy& proxy : proxies) {
        const Solid& solid = *proxy.solid;
        // A box that is no number could not be sorted, and would stand in the way of the others.
        if (IsFinite(solid.bounds.center + solid.bounds.extents))
            proxy = {solid.bounds.Min(), solid.bounds.Max(), proxy.solid, solid.body, roleOf(solid)};
        else
            proxy.role = Role::None;
    }
    Sort();
    // The sweep stops at the first that begins too far along, so one out of order would hide others.
    assert(std::ranges::is_sorted(proxies, {}, [](const Proxy& proxy) { return proxy.min.v[0]; }));
    seekers.clear();
    std::copy_if(proxies.begin(), proxies.end(), std::back_inserter(seekers),
        [](const Proxy& proxy) { return proxy.role == Role::Seeks; });

    pairs.clear();
    size_t passed = 0;
    for (size_t i = 0; passed < seekers.size(); ++i)
        if (proxies[i].role == Role::Seeks) {
            ++passed;
            Sweep(proxies[i], std::span(proxies).subspan(i + 1));
        } else if (proxies[i].role == Role::Waits) {
            Sweep(proxies[i], std::span(seekers).subspan(passed));
        }
    return pairs;
}

}
