#pragma once
#include "engine/physics/Collider.h"
#include "framework/Framework.h"

namespace framework {

class ObjectPhysicsInfo;

/// How near two objects are, and where.
struct ObjectDistance
{
    float sqrDistance = Unlimited; ///< That much where nothing was found.
    Ref<Collider> selfCollider;
    Vec3 selfPoint;
    Ref<Collider> otherCollider;
    Vec3 otherPoint;
};

/// Finds where an object is nearest to others. It estimates from centres and closest points, which is a
/// little more than the true gap; distances that designers have set count on that.
class ObjectPhysicsInfoDistanceCalculator
{
public:
    using CompletedHandler = std::function<void(const ObjectDistance&)>;

    explicit ObjectPhysicsInfoDistanceCalculator(ObjectPhysicsInfo& myPhysicsInfo)
        : myPhysicsInfo(myPhysicsInfo)
    {}

    /// With `logInfo` developers see a line between the two points.
    ObjectDistance GetDistanceInfoTo(ObjectPhysicsInfo* other, bool logInfo = false);
    float GetSqrDistanceTo(ObjectPhysicsInfo* other, bool logInfo = false)
    {
        return GetDistanceInfoTo(other, logInfo).sqrDistance;
    }
    /// The same one pair of colliders a frame for so many seconds, and then the rest at once. It may outlive
    /// both objects.
    Routine DelayGetDistanceInfoTo(
        ObjectPhysicsInfo* other, CompletedHandler completed, float maxTime, bool logInfo = false);

    static void LogWarningAboutNonConvexMesh(const Collider* self, const Collider* other);

private:
    /// The nearest colliders of the last search, with which the next one begins.
    struct DistanceInfoCache
    {
        static constexpr float TimeLimit = 1;

        const ObjectPhysicsInfo* otherPhysicsInfo; ///< Only compared, as it may be gone.
        Ref<Collider> closestSelfCollider, closestOtherCollider;
        float cacheTime;

        bool ReadyToRemove() const { return Time::Now() - cacheTime > TimeLimit; }
    };
    using Caches = std::vector<DistanceInfoCache>;
    using Colliders = std::vector<Ref<Collider>>;
    class Search;

    static Routine Answer(ObjectDistance found, CompletedHandler completed);
    static Routine SearchSlowly(std::shared_ptr<Caches> caches, const ObjectPhysicsInfo* other,
        Colliders selfColliders, Colliders otherColliders, CompletedHandler completed, float maxTime,
        bool logInfo);
    static void Complete(
        Caches& caches, const ObjectPhysicsInfo* other, const ObjectDistance& found, bool logInfo);

    ObjectPhysicsInfo& myPhysicsInfo;
    std::shared_ptr<Caches> distanceInfoCaches = std::make_shared<Caches>();
};

}
