/*
 * Estimates the nearest points of two objects by measuring pairs of their colliders. Search keeps
 * its place between calls, so GetDistanceInfoTo can run through it at once while SearchSlowly
 * pauses between pairs. Both end in Complete, which stores the nearest pair in the caches, and the
 * next Search for the same object starts there. A near pair at the start lets the boxes rule out
 * more of the others.
 */
#include "framework/wiring/objects/ObjectPhysicsInfoDistanceCalculator.h"
#include "engine/rendering/DebugLines.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"

namespace framework {

/// Walks over all pairs of two objects' colliders, those first that were nearest the last time.
class ObjectPhysicsInfoDistanceCalculator::Search
{
public:
    // Keeps references to the lists, so they must outlive the search; the caches are only read
    // here.
    Search(const Caches& caches, const ObjectPhysicsInfo* other, const Colliders& selfColliders,
        const Colliders& otherColliders)
        : selfColliders(selfColliders), otherColliders(otherColliders)
    {
        for (const DistanceInfoCache& cache : caches)
            if (cache.otherPhysicsInfo == other && cache.closestSelfCollider && cache.closestOtherCollider) {
                selfStart = PlaceOf(cache.closestSelfCollider, selfColliders);
                otherStart = PlaceOf(cache.closestOtherCollider, otherColliders);
            }
    }

    /// Goes on to the next pair that may be nearer than the nearest so far, and measures it. False at the
    /// end.
    bool Next()
    {
        // Both counters outlive the call, so the next one resumes after the last pair. With three
        // colliders and a start at 2 the order is 2, 0, 1; an empty list never reaches the modulo.
        for (; selfDone < selfColliders.size(); ++selfDone, otherDone = 0) {
            Collider* self = selfColliders[(selfStart + selfDone) % selfColliders.size()];
            if (!Acts(self))
                continue;
            if (otherDone == 0)
                selfBounds = self->Bounds();
            while (otherDone < otherColliders.size()) {
                Collider* other = otherColliders[(otherStart + otherDone++) % otherColliders.size()];
                if (Acts(other) && Measure(*self, *other))
                    return true;
            }
        }
        return false;
    }

    ObjectDistance nearest;

private:
    // A collider that has left the list gives 0, so the search starts at the front.
    static size_t PlaceOf(const Collider* collider, const Colliders& colliders)
    {
        const auto found = std::find(colliders.begin(), colliders.end(), collider);
        return found == colliders.end() ? 0 : found - colliders.begin();
    }
    static bool Acts(const Collider* collider) { return collider && collider->EnabledAndActive(); }
    static bool IsHollow(const Collider& collider)
    {
        const auto* mesh = collider.As<MeshCollider>();
        return mesh && !mesh->Convex();
    }

    /// False if the boxes alone tell that the pair is no nearer.
    bool Measure(Collider& self, Collider& other)
    {
        if (IsHollow(self) || IsHollow(other)) {
            LogWarningAboutNonConvexMesh(&self, &other);
            return false;
        }
        const Bounds otherBounds = other.Bounds();
        // The gap between the boxes is never more than that between the colliders. With a nearest
        // square of 4, boxes 3 apart give 9 and are skipped; once the nearest is 0, nothing more
        // is measured.
        const Vec3 nearOther = otherBounds.ClosestPoint(selfBounds.center);
        if (selfBounds.DistanceSquared(nearOther) >= nearest.sqrDistance)
            return false;
        const Vec3 selfPoint = self.ClosestPoint(otherBounds.center);
        const Vec3 otherPoint = other.ClosestPoint(selfPoint);
        const float sqrDistance = (selfPoint - otherPoint).LengthSquared();
        if (sqrDistance < nearest.sqrDistance)
            nearest = {sqrDistance, &self, selfPoint, &other, otherPoint};
        // True even if the pair wasn't nearer, as the measuring is what SearchSlowly spreads over
        // frames.
        return true;
    }

    const Colliders &selfColliders, &otherColliders;
    size_t selfStart = 0, otherStart = 0, selfDone = 0, otherDone = 0;
    Bounds selfBounds;
};

ObjectDistance ObjectPhysicsInfoDistanceCalculator::GetDistanceInfoTo(ObjectPhysicsInfo* other, bool logInfo)
{
    // No object at all counts as endlessly far away and the object itself as 0; neither answer has
    // colliders.
    if (!other || other == &myPhysicsInfo) {
        ObjectDistance known;
        if (other)
            known.sqrDistance = 0;
        return known;
    }
    Search search(*distanceInfoCaches, other, myPhysicsInfo.CollidersExcludingTriggers(),
        other->CollidersExcludingTriggers());
    while (search.Next()) {
    }
    Complete(*distanceInfoCaches, other, search.nearest, logInfo);
    return search.nearest;
}

Routine ObjectPhysicsInfoDistanceCalculator::DelayGetDistanceInfoTo(
    ObjectPhysicsInfo* other, CompletedHandler completed, float maxTime, bool logInfo)
{
    if (!other || other == &myPhysicsInfo)
        return Answer(GetDistanceInfoTo(other), std::move(completed));
    // The coroutine gets its own copies of the lists and a share in the caches, so it needs
    // neither object later on.
    return SearchSlowly(distanceInfoCaches, other, myPhysicsInfo.CollidersExcludingTriggers(),
        other->CollidersExcludingTriggers(), std::move(completed), maxTime, logInfo);
}

Routine ObjectPhysicsInfoDistanceCalculator::Answer(ObjectDistance found, CompletedHandler completed)
{
    if (completed)
        completed(found);
    co_return;
}

Routine ObjectPhysicsInfoDistanceCalculator::SearchSlowly(std::shared_ptr<Caches> caches,
    const ObjectPhysicsInfo* other, Colliders selfColliders, Colliders otherColliders,
    CompletedHandler completed, float maxTime, bool logInfo)
{
    Search search(*caches, other, selfColliders, otherColliders);
    float waited = 0;
    while (search.Next())
        if (waited < maxTime) {
            // With maxTime 0.05 and frames of 0.02 seconds it waits three times, then finishes
            // without a pause. Pairs ruled out by their boxes cost no frame.
            co_await NextFrame();
            waited += Time::Delta();
        }
    Complete(*caches, other, search.nearest, logInfo);
    if (completed)
        completed(search.nearest);
}

void ObjectPhysicsInfoDistanceCalculator::Complete(
    Caches& caches, const ObjectPhysicsInfo* other, const ObjectDistance& found, bool logInfo)
{
    // The old entry for this object goes before the new one comes, so each object has one at most;
    // outdated entries for others go too.
    std::erase_if(caches, [other](const DistanceInfoCache& cache) {
        return cache.otherPhysicsInfo == other || cache.ReadyToRemove();
    });
    // A search that found nothing is stored as well, with empty colliders that the next Search
    // passes over.
    caches.push_back({other, found.selfCollider, found.otherCollider, Time::Now()});
    if (logInfo)
        DebugLines::Line(found.selfPoint, found.otherPoint);
}

void ObjectPhysicsInfoDistanceCalculator::LogWarningAboutNonConvexMesh(
    const Collider* self, const Collider* other)
{
    Log::Warning(self ? self->object : nullptr,
        "{0} or {1} is a mesh collider that isn't convex, so the distance may be wrong", self, other);
}

}
