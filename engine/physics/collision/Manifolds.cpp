/*
 * Keeps the contact points found in a step and hands them the impulses that the same spots had
 * before. The calls must come as BeginStep, a Find for each pair, then WarmStart, which sorts the
 * new manifolds by key so that old ones can be looked up. Old ones without an awake body wait in a
 * list of their own until one wakes.
 */
#include "engine/physics/collision/Manifolds.h"
#include "engine/physics/collision/NarrowPhase.h"
#include "engine/physics/dynamics/Body.h"

namespace engine {

namespace {

bool IsAwake(const Manifold& manifold)
{
    return (manifold.a->body && manifold.a->body->isAwake) || (manifold.b->body && manifold.b->body->isAwake);
}

void TakeImpulses(Manifold::Point& point, const Manifold& old)
{
    constexpr float sameSpot = 0.03f;
    float nearest = sameSpot * sameSpot;
    for (const Manifold::Point& other : std::span(old.points).first(old.count)) {
        // The spot stays the same on what slides, but not on what it slides over.
        const float distance = std::min((point.inFirst - other.inFirst).LengthSquared(),
            (point.inSecond - other.inSecond).LengthSquared());
        // The nearest old point wins, as the limit shrinks with each hit; with none closer than
        // 0.03, the new point keeps its zero impulses.
        if (distance < nearest) {
            nearest = distance;
            point.impulses = other.impulses;
        }
    }
}

}

void Manifold::Add(Vec3 normal, Vec3 onSecond, float gap)
{
    if (count < static_cast<int>(points.size()))
        points[count++] = {normal, onSecond, gap,
            a->shape.rotation.Inverse() * (onSecond + normal * gap - a->shape.position),
            b->shape.rotation.Inverse() * (onSecond - b->shape.position), {}};
}

void Manifolds::BeginStep()
{
    former.swap(found);
    found.clear();
    order.clear();
}

std::span<const Manifold> Manifolds::Find(Solid& a, Solid& b)
{
    const size_t before = found.size();
    // The solid with a body goes first, or else the one with the larger id, so that the key is the
    // same whoever asks: 3 and 7, both with bodies, give 7 first either way.
    const bool isTurned = bool(a.body) == bool(b.body) ? a.id < b.id : !a.body;
    FindManifolds(isTurned ? b : a, isTurned ? a : b, found);
    return std::span(found).subspan(before);
}

void Manifolds::Carry(const Manifold& old)
{
    const auto place = std::ranges::lower_bound(order, old.Key(), {}, &Place::key);
    if (place == order.end() || place->key != old.Key())
        return;
    Manifold& manifold = found[place->index];
    manifold.lightness = old.lightness;
    for (int i = 0; i < manifold.count; ++i)
        TakeImpulses(manifold.points[i], old);
}

void Manifolds::WarmStart()
{
    for (size_t i = 0; i < found.size(); ++i)
        order.push_back({found[i].Key(), i});
    std::ranges::sort(order, {}, &Place::key);

    for (const Manifold& old : dormant)
        if (IsAwake(old))
            Carry(old);
    // Not earlier, as those just woken had to pass on their impulses first.
    std::erase_if(dormant, IsAwake);
    for (const Manifold& old : former)
        if (IsAwake(old))
            Carry(old);
        else
            dormant.push_back(old);
}

void Manifolds::RemoveDiscarded()
{
    for (auto* list : {&found, &dormant})
        std::erase_if(
            *list, [](const Manifold& manifold) { return !manifold.a->collider || !manifold.b->collider; });
    // Its indices no longer fit after the erasing.
    order.clear();
}

}
