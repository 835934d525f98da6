#pragma once
#include "engine/maths/Bounds.h"
#include "engine/types/Value.h"
#include <span>

namespace engine {

class Collider;
class Rigidbody;
struct Shape;

/// What a ray or a moved shape met first on a collider.
struct Hit
{
    Ref<Collider> collider;
    Ref<Rigidbody> body; ///< None for level geometry.
    Vec3 point, normal;  ///< The normal points outward, with length 1.
    float distance = 0;  ///< Along the way.

    explicit operator bool() const { return collider.Identity() != 0; }
};

/// What a query looks at.
struct QueryOptions
{
    static constexpr LayerMask allButIgnored{~(1u << 2)};

    LayerMask mask = allButIgnored;
    bool triggers = false;
    bool bothSides = false; ///< Triangles of meshes are also hit from behind.
};

/// Queries that run side by side; the results are there after `Wait`.
class QueryBatch
{
public:
    void Wait() {}
};

struct RayCommand
{
    Vec3 origin, direction;
    float length = Unlimited;
    QueryOptions options;
};
struct SphereCommand
{
    Vec3 centre;
    float radius = 0;
    QueryOptions options;
};

/// The physics of the whole world: what holds for all bodies, and questions about who is where.
/// Queries see everything that was made, moved or switched before, also in the same call.
class Physics
{
public:
    using Options = const QueryOptions&;

    static Vec3 Gravity();
    /// Wakes all bodies when it differs.
    static void Gravity(Vec3 value);
    static constexpr float DefaultMaxAngularSpeed = 7;

    /// Whether things on two layers touch each other.
    static bool Touch(int layerA, int layerB);
    /// No contacts and no trigger events between two colliders, until switched off again or one is destroyed.
    static void IgnorePair(Collider* a, Collider* b, bool ignore = true);
    static bool IsIgnored(const Collider* a, const Collider* b);
    /// Brings bodies and colliders to where their transforms have been put since. Queries do it by
    /// themselves.
    static void SyncTransforms();

    // The nearest hit. Directions may have any length.
    static Hit Raycast(Vec3 origin, Vec3 direction, float length = Unlimited, Options options = {});
    static Hit SphereCast(
        Vec3 centre, float radius, Vec3 direction, float length = Unlimited, Options options = {});
    static Hit BoxCast(Vec3 centre, Vec3 size, Quat rotation, Vec3 direction, float length = Unlimited,
        Options options = {});
    /// Between the centres of the capsule's ends.
    static Hit CapsuleCast(
        Vec3 a, Vec3 b, float radius, Vec3 direction, float length = Unlimited, Options options = {});
    static Hit Cast(const Shape& shape, Vec3 direction, float length = Unlimited, Options options = {});

    // One hit per collider, the nearest collider first.
    static std::vector<Hit> RaycastAll(
        Vec3 origin, Vec3 direction, float length = Unlimited, Options options = {});
    static std::vector<Hit> SphereCastAll(
        Vec3 centre, float radius, Vec3 direction, float length = Unlimited, Options options = {});
    static std::vector<Hit> BoxCastAll(Vec3 centre, Vec3 size, Quat rotation, Vec3 direction,
        float length = Unlimited, Options options = {});
    static std::vector<Hit> CapsuleCastAll(
        Vec3 a, Vec3 b, float radius, Vec3 direction, float length = Unlimited, Options options = {});

    static std::vector<Hit> CastAll(
        const Shape& shape, Vec3 direction, float length = Unlimited, Options options = {});

    // The same into a buffer, which keeps the nearest ones; gives how many.
    static int RaycastInto(
        std::span<Hit> hits, Vec3 origin, Vec3 direction, float length = Unlimited, Options options = {});
    static int SphereCastInto(std::span<Hit> hits, Vec3 centre, float radius, Vec3 direction,
        float length = Unlimited, Options options = {});
    static int BoxCastInto(std::span<Hit> hits, Vec3 centre, Vec3 size, Quat rotation, Vec3 direction,
        float length = Unlimited, Options options = {});
    static int CapsuleCastInto(std::span<Hit> hits, Vec3 a, Vec3 b, float radius, Vec3 direction,
        float length = Unlimited, Options options = {});
    static int CastInto(std::span<Hit> hits, const Shape& shape, Vec3 direction, float length = Unlimited,
        Options options = {});

    // The colliders inside a shape, oldest first; mere touching doesn't count.
    static std::vector<Collider*> OverlapSphere(Vec3 centre, float radius, Options options = {});
    static std::vector<Collider*> OverlapBox(
        Vec3 centre, Vec3 size, Quat rotation = {}, Options options = {});
    static std::vector<Collider*> OverlapCapsule(Vec3 a, Vec3 b, float radius, Options options = {});
    static int OverlapInto(std::span<Collider*> found, const Shape& shape, Options options = {});
    static bool AnyInSphere(Vec3 centre, float radius, Options options = {});
    static bool AnyInBox(Vec3 centre, Vec3 size, Quat rotation = {}, Options options = {});
    static bool AnyInCapsule(Vec3 a, Vec3 b, float radius, Options options = {});

    /// Each command has so many slots of the results; the first one without a collider ends them.
    static QueryBatch RaycastBatch(std::span<const RayCommand> commands, int hitsPerCommand,
        std::span<Hit> results, int commandsPerJob = 1);
    static QueryBatch OverlapSphereBatch(std::span<const SphereCommand> commands, int hitsPerCommand,
        std::span<Collider*> results, int commandsPerJob = 1);
    /// How many threads help with batches; 0 when the caller does it all.
    static int WorkerCount();
};

}
