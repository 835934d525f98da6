/*
 * Finds what a ray, a moved shape or a resting shape meets among the colliders in `ColliderTree`.
 * Rays and casts run through `First` or `Each`: a `Way` checks and limits the input, the tree
 * offers candidates, and a `RayTest` or `ShapeTest` measures the hit. Overlaps run through
 * `EachInside`, and `SweepBody` casts the colliders of a body. Each path calls `SyncTransforms`
 * before it reads the tree. Sorted hits lie in memory that all `Nearest` objects share, so a
 * result must be copied out before the next one is made.
 */
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/physics/collision/ColliderTree.h"
#include "engine/system/Log.h"

namespace engine {

namespace {

using Among = ColliderTree::Among;
using Entry = ColliderTree::Entry;
using Options = const QueryOptions&;

/// Nothing in the world is farther away.
constexpr float farthest = 10000;

Among AmongOf(Options options) { return options.triggers ? Among::All : Among::Solid; }
// Triggers are sorted out by the tree through `AmongOf`, but the layer mask is not, so each
// visitor has to ask here.
bool IsAsked(const Entry& entry, Options options) { return options.mask.Has(entry.object->Layer()); }

/// A way that a query goes; without a direction or any length it meets nothing.
struct Way
{
    Vec3 direction;
    float length;

    /// The place is all that the query starts from, its size included.
    Way(Vec3 place, Vec3 given, float wanted)
        : direction(given.Normalized()),
          // What ends right at a surface still reaches it.
          length(std::min(wanted, farthest) + Shape::touch)
    {
        // An infinite `wanted` is allowed, because it is cut to `farthest`; `wanted == wanted`
        // fails for NaN alone.
        const bool isUsable = IsFinite(place) && IsFinite(given) && wanted == wanted;
        if (!isUsable)
            Log::Warning("a physics query has a place, direction or length that is not finite");
        // Tests `wanted` and not `length`, which already has the touch distance added. A length of
        // zero stays valid and finds what the start touches. The -1 is the sign by which callers
        // give up before they walk the tree.
        if (!isUsable || wanted < 0 || direction.LengthSquared() == 0)
            length = -1;
    }
};

/// What was met of a collider.
struct Met
{
    ShapeHit hit;
    // Stays -1 as long as nothing was met, which turns into an empty `Hit`.
    int place = -1;

    bool operator<(const Met& other) const
    {
        // Equal distances are settled by id, so the result doesn't depend on the order in which
        // the tree offers its colliders.
        return hit.distance != other.hit.distance
            ? hit.distance < other.hit.distance
            : ColliderTree::At(place).id < ColliderTree::At(other.place).id;
    }
    operator Hit() const
    {
        if (place < 0)
            return {};
        const Entry& entry = ColliderTree::At(place);
        return {entry.collider, entry.body, hit.point, hit.normal, hit.distance};
    }
};

/// The nearest things met so far, sorted.
class Nearest
{
public:
    // Clears the list that all objects of this class share, so making a second one wipes the hits
    // of the first. `most` must not be 0 when `Add` is called, as a full list is expected to have
    // a last element.
    explicit Nearest(std::size_t most) : most(most) { all.clear(); }

    /// Gives how far it is still worth to look.
    float Add(const Met& met, float length)
    {
        // With room for 2 and hits at 3 and 5, a hit at 7 is turned away and the answer stays 5. A
        // hit at 4 pushes out the 5, and the answer becomes 4. Until the list is full, the given
        // length comes back unchanged, because farther hits still count.
        if (all.size() == most && !(met < all.back()))
            return all.back().hit.distance;
        if (all.size() == most)
            all.pop_back();
        all.insert(std::upper_bound(all.begin(), all.end(), met), met);
        return all.size() == most ? all.back().hit.distance : length;
    }
    int GiveTo(std::span<Hit> hits) const
    {
        // The span needs room for all hits kept, which holds when its size was given as `most`.
        std::copy(all.begin(), all.end(), hits.begin());
        return static_cast<int>(all.size());
    }
    operator std::vector<Hit>() const { return {all.begin(), all.end()}; }

private:
    std::size_t most;
    // Queries never run inside one another, so the memory is kept.
    static inline std::vector<Met> all;
};

// The two tests share one form, which `First` and `Each` build on: where the way starts, how far
// the thing reaches around that point, and a call that measures the hit with one collider. A ray
// has no margin.
struct RayTest
{
    Vec3 origin;
    Options options;

    Vec3 Start() const { return origin; }
    Vec3 Margin() const { return {}; }
    bool operator()(const Shape& shape, const Way& way, float length, ShapeHit& hit) const
    {
        return shape.Raycast(origin, way.direction, length, hit, options.bothSides);
    }
};

struct ShapeTest
{
    // Held by reference, so the shape has to outlive the test. It also has to stand before
    // `bounds`, which is computed from it.
    const Shape& moved;
    Options options;
    Bounds bounds = moved.Bounds();

    Vec3 Start() const { return bounds.center; }
    Vec3 Margin() const { return bounds.extents; }
    bool operator()(const Shape& shape, const Way& way, float length, ShapeHit& hit) const
    {
        return moved.Cast(way.direction, length, shape, hit, options.bothSides);
    }
};

template<class Test>
Met First(const Test& test, Vec3 direction, float wanted)
{
    // The sum stops being finite if either the start or the margin isn't, so one check covers both
    // place and size.
    const Way way(test.Start() + test.Margin(), direction, wanted);
    Met first;
    float length = way.length;
    if (length < 0)
        return first;
    ColliderTree::EachAlong(
        AmongOf(test.options), test.Start(), way.direction, length, test.Margin(), [&](int place) {
            const Entry& entry = ColliderTree::At(place);
            Met met{{}, place};
            // `length` is the shortened one here, not `way.length`, so a collider behind the best
            // hit so far needn't be met at all.
            if (!IsAsked(entry, test.options) || !test(entry.shape, way, length, met.hit))
                return;
            if (first.place < 0 || met < first)
                first = met;
            // Reached after a hit only, so `first` is filled. From here on nothing beyond that hit
            // is of interest.
            length = first.hit.distance;
        });
    return first;
}

template<class Test>
Nearest Each(const Test& test, Vec3 direction, float wanted, std::size_t most)
{
    const Way way(test.Start() + test.Margin(), direction, wanted);
    Nearest nearest(most);
    float length = way.length;
    // Leaves before `Add` could run with no room at all, as happens when the caller gives an empty
    // span.
    if (length < 0 || most == 0)
        return nearest;
    ColliderTree::EachAlong(
        AmongOf(test.options), test.Start(), way.direction, length, test.Margin(), [&](int place) {
            const Entry& entry = ColliderTree::At(place);
            Met met{{}, place};
            // The reach shrinks once the list is full; with `noLimit` it never does, and
            // everything on the way is gathered.
            if (IsAsked(entry, test.options) && test(entry.shape, way, length, met.hit))
                length = nearest.Add(met, length);
        });
    return nearest;
}

constexpr std::size_t noLimit = std::numeric_limits<std::size_t>::max();

bool IsUsable(const Bounds& bounds)
{
    if (IsFinite(bounds.center) && IsFinite(bounds.extents))
        return true;
    Log::Warning("a physics query has a place or size that is not finite");
    return false;
}

/// Calls `visit(collider)` for all that the shape overlaps, until it gives false.
template<class Visit>
void EachInside(const Shape& shape, Options options, const Visit& visit)
{
    const Bounds bounds = shape.Bounds();
    if (!IsUsable(bounds))
        return;
    ColliderTree::EachIn(AmongOf(options), bounds, [&](int place) {
        const Entry& entry = ColliderTree::At(place);
        // True means go on. Colliders that aren't asked for or don't overlap are passed over, and
        // for the others `visit` decides.
        return !IsAsked(entry, options) || !shape.Overlaps(entry.shape) || visit(*entry.collider);
    });
}

constexpr auto isOlder = [](const Collider* a, const Collider* b) { return a->Id() < b->Id(); };

// Sorts by id at the end, since the tree gives no order that a caller could count on.
std::vector<Collider*> AllInside(const Shape& shape, Options options)
{
    Physics::SyncTransforms();
    std::vector<Collider*> found;
    EachInside(shape, options, [&](Collider& collider) {
        found.push_back(&collider);
        return true;
    });
    std::sort(found.begin(), found.end(), isOlder);
    return found;
}

bool IsAnyInside(const Shape& shape, Options options)
{
    Physics::SyncTransforms();
    bool isAny = false;
    EachInside(shape, options, [&](Collider&) {
        isAny = true;
        // One collider is enough, so the walk ends here.
        return false;
    });
    return isAny;
}

// Keeps the colliders with the lowest ids, sorted, in the caller's memory without allocating.
// Transforms must be synchronised by the caller, which lets a batch do it once for all its
// spheres.
int InsideInto(std::span<Collider*> found, const Shape& shape, Options options)
{
    std::size_t count = 0;
    if (!found.empty())
        EachInside(shape, options, [&](Collider& collider) {
            const auto place = std::upper_bound(found.begin(), found.begin() + count, &collider, isOlder);
            // The span is full and this collider's id is higher than all those kept. The walk goes
            // on, because a lower one may still come.
            if (place == found.end())
                return true;
            // Makes room by moving the tail up by one. In a full span of three with ids 2, 5 and
            // 9, a new 4 moves the 5 onto the 9, which drops out, and leaves 2, 4, 5.
            count = std::min(count + 1, found.size());
            std::move_backward(place, found.begin() + count - 1, found.begin() + count);
            *place = &collider;
            return true;
        });
    return static_cast<int>(count);
}

} // namespace

Hit Physics::Raycast(Vec3 origin, Vec3 direction, float length, Options options)
{
    // The tree must know where transforms have moved since the last step or query, or the ray
    // would meet colliders at their old places.
    SyncTransforms();
    return First(RayTest{origin, options}, direction, length);
}
std::vector<Hit> Physics::RaycastAll(Vec3 origin, Vec3 direction, float length, Options options)
{
    SyncTransforms();
    return Each(RayTest{origin, options}, direction, length, noLimit);
}
int Physics::RaycastInto(std::span<Hit> hits, Vec3 origin, Vec3 direction, float length, Options options)
{
    SyncTransforms();
    // The size of the span is the limit, so the nearest hits are kept when there are more than
    // fit.
    return Each(RayTest{origin, options}, direction, length, hits.size()).GiveTo(hits);
}

Hit Physics::Cast(const Shape& shape, Vec3 direction, float length, Options options)
{
    SyncTransforms();
    return First(ShapeTest{shape, options}, direction, length);
}
std::vector<Hit> Physics::CastAll(const Shape& shape, Vec3 direction, float length, Options options)
{
    SyncTransforms();
    return Each(ShapeTest{shape, options}, direction, length, noLimit);
}
int Physics::CastInto(std::span<Hit> hits, const Shape& shape, Vec3 direction, float length, Options options)
{
    SyncTransforms();
    return Each(ShapeTest{shape, options}, direction, length, hits.size()).GiveTo(hits);
}

Hit Physics::SphereCast(Vec3 centre, float radius, Vec3 direction, float length, Options options)
{
    // The temporary shape lives until the whole call is over, which is long enough for the
    // reference in `ShapeTest`.
    return Cast(Shape::Sphere(centre, radius), direction, length, options);
}
Hit Physics::BoxCast(Vec3 centre, Vec3 size, Quat rotation, Vec3 direction, float length, Options options)
{
    return Cast(Shape::Box(centre, size, rotation), direction, length, options);
}
Hit Physics::CapsuleCast(Vec3 a, Vec3 b, float radius, Vec3 direction, float length, Options options)
{
    return Cast(Shape::Capsule(a, b, radius), direction, length, options);
}

std::vector<Hit> Physics::SphereCastAll(
    Vec3 centre, float radius, Vec3 direction, float length, Options options)
{
    return CastAll(Shape::Sphere(centre, radius), direction, length, options);
}
std::vector<Hit> Physics::BoxCastAll(
    Vec3 centre, Vec3 size, Quat rotation, Vec3 direction, float length, Options options)
{
    return CastAll(Shape::Box(centre, size, rotation), direction, length, options);
}
std::vector<Hit> Physics::CapsuleCastAll(
    Vec3 a, Vec3 b, float radius, Vec3 direction, float length, Options options)
{
    return CastAll(Shape::Capsule(a, b, radius), direction, length, options);
}

int Physics::SphereCastInto(
    std::span<Hit> hits, Vec3 centre, float radius, Vec3 direction, float length, Options options)
{
    return CastInto(hits, Shape::Sphere(centre, radius), direction, length, options);
}
int Physics::BoxCastInto(
    std::span<Hit> hits, Vec3 centre, Vec3 size, Quat rotation, Vec3 direction, float length, Options options)
{
    return CastInto(hits, Shape::Box(centre, size, rotation), direction, length, options);
}
int Physics::CapsuleCastInto(
    std::span<Hit> hits, Vec3 a, Vec3 b, float radius, Vec3 direction, float length, Options options)
{
    return CastInto(hits, Shape::Capsule(a, b, radius), direction, length, options);
}

std::vector<Collider*> Physics::OverlapSphere(Vec3 centre, float radius, Options options)
{
    return AllInside(Shape::Sphere(centre, radius), options);
}
std::vector<Collider*> Physics::OverlapBox(Vec3 centre, Vec3 size, Quat rotation, Options options)
{
    return AllInside(Shape::Box(centre, size, rotation), options);
}
std::vector<Collider*> Physics::OverlapCapsule(Vec3 a, Vec3 b, float radius, Options options)
{
    return AllInside(Shape::Capsule(a, b, radius), options);
}
int Physics::OverlapInto(std::span<Collider*> found, const Shape& shape, Options options)
{
    // Needed here because `InsideInto` doesn't do it, unlike `AllInside` and `IsAnyInside`.
    SyncTransforms();
    return InsideInto(found, shape, options);
}

bool Physics::AnyInSphere(Vec3 centre, float radius, Options options)
{
    return IsAnyInside(Shape::Sphere(centre, radius), options);
}
bool Physics::AnyInBox(Vec3 centre, Vec3 size, Quat rotation, Options options)
{
    return IsAnyInside(Shape::Box(centre, size, rotation), options);
}
bool Physics::AnyInCapsule(Vec3 a, Vec3 b, float radius, Options options)
{
    return IsAnyInside(Shape::Capsule(a, b, radius), options);
}

QueryBatch Physics::RaycastBatch(
    std::span<const RayCommand> commands, int hitsPerCommand, std::span<Hit> results, int)
{
    SyncTransforms();
    const std::size_t slots = std::max(hitsPerCommand, 0);
    // Each command owns a fixed block of `slots` results, and the loop ends at the first block
    // that doesn't fit. With 4 hits per command and 10 results, commands 0 and 1 fill places 0 to
    // 7; command 2 would need 12, so it isn't run and the last two places stay untouched.
    for (std::size_t i = 0; i < commands.size() && (i + 1) * slots <= results.size(); ++i) {
        const RayCommand& command = commands[i];
        const std::span<Hit> hits = results.subspan(i * slots, slots);
        const RayTest test{command.origin, command.options};
        std::size_t count = 0;
        // For a single hit `First` does without the shared list. It gives an empty hit on a miss,
        // so the slot is written either way.
        if (slots == 1)
            hits[count++] = First(test, command.direction, command.length);
        else
            count = Each(test, command.direction, command.length, slots).GiveTo(hits);
        // An empty hit marks the end of a block that isn't full. Slots after it keep what they
        // held, so readers must stop there.
        if (count < slots)
            hits[count] = {};
    }
    // The results are already written when the call returns, so there is nothing left to wait for.
    return {};
}

QueryBatch Physics::OverlapSphereBatch(
    std::span<const SphereCommand> commands, int hitsPerCommand, std::span<Collider*> results, int)
{
    SyncTransforms();
    const std::size_t slots = std::max(hitsPerCommand, 0);
    for (std::size_t i = 0; i < commands.size() && (i + 1) * slots <= results.size(); ++i) {
        const std::span<Collider*> found = results.subspan(i * slots, slots);
        const std::size_t count =
            InsideInto(found, Shape::Sphere(commands[i].centre, commands[i].radius), commands[i].options);
        // Null ends the list of a sphere that found fewer than `slots`; what lies behind it is
        // old.
        if (count < slots)
            found[count] = nullptr;
    }
    return {};
}

int Physics::WorkerCount() { return 0; }

namespace {

/// What the colliders of a body meet on a way: solid ones of others, by the layer table.
Nearest SweepBody(const Rigidbody& body, Vec3 direction, float wanted, std::size_t most)
{
    Physics::SyncTransforms();
    const Way way(body.Position(), direction, wanted);
    static std::vector<Met> met;
    met.clear();
    for (const Collider* collider : body.Colliders()) {
        // An unusable way or a collider that the tree doesn't hold is skipped, so a bad direction
        // ends in an empty result.
        const Entry* own = way.length < 0 ? nullptr : ColliderTree::Find(*collider);
        if (!own)
            continue;
        // Needs a name of its own, because `test` keeps a reference to it. The default options
        // made by the braces live as long as `test` does.
        const Shape shape = own->shape.Convex();
        const ShapeTest test{shape, {}};
        const int layer = own->object->Layer();
        float length = way.length;
        ColliderTree::EachAlong(
            Among::Solid, test.Start(), way.direction, length, test.Margin(), [&](int place) {
                const Entry& other = ColliderTree::At(place);
                Met found{{}, place};
                if (other.body == &body || !Physics::Touch(layer, other.object->Layer()) ||
                    !test(other.shape, way, length, found.hit))
                    return;
                // Several colliders of the body can meet the same thing, which must count once. If
                // one meets a wall at 3 and another at 2, the wall is kept with 2.
                const auto known =
                    std::find_if(met.begin(), met.end(), [&](const Met& m) { return m.place == place; });
                if (known == met.end())
                    met.push_back(found);
                else if (found < *known)
                    *known = found;
                // Shortening is right for a single hit only. When all are wanted, it would lose
                // whatever lies behind the first.
                if (most == 1)
                    length = found.hit.distance;
            });
    }
    Nearest nearest(most);
    // Sorts and limits at the end, when the distance of each thing met is final. The length that
    // `Add` gives back has no use here.
    for (const Met& one : met)
        nearest.Add(one, 0);
    return nearest;
}

} // namespace

Hit Rigidbody::Sweep(Vec3 direction, float length) const
{
    Hit hit;
    // If nothing is met, nothing is copied and `hit` stays empty.
    SweepBody(*this, direction, length, 1).GiveTo({&hit, 1});
    return hit;
}
std::vector<Hit> Rigidbody::SweepAll(Vec3 direction, float length) const
{
    return SweepBody(*this, direction, length, noLimit);
}

}
