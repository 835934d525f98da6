#pragma once
#include "engine/physics/Rigidbody.h"
#include "framework/wiring/Getters.h"
#include "framework/wiring/objects/ObjectPhysicsInfoDistanceCalculator.h"

namespace framework {

/// What physics knows of one whole object, however many bodies and colliders it has. The lists are gathered
/// when they are first needed; who adds or removes parts calls `Refresh`.
class ObjectPhysicsInfo
{
public:
    /// Bodies that hang together by joints, also with those of other objects.
    struct ConnectedRigidbodyGroup
    {
        std::vector<Ref<Rigidbody>> rigidbodies;

        bool Contains(const Rigidbody* body) const;
        std::string ToString() const { return "Connected [" + ToText(rigidbodies) + "]"; }
    };

    explicit ObjectPhysicsInfo(Transform* rootTransform) : rootTransform(rootTransform) {}
    ObjectPhysicsInfo(const ObjectPhysicsInfo&) = delete;

    /// Also those on inactive objects.
    const std::vector<Ref<Rigidbody>>& Rigidbodies()
    {
        return rigidbodiesGetter.GetComponentsInChildren(rootTransform, true);
    }
    /// Those on objects that were active when they were gathered.
    const std::vector<Ref<Collider>>& Colliders()
    {
        return collidersGetter.GetComponentsInChildren(rootTransform);
    }
    const std::vector<Ref<Collider>>& CollidersExcludingTriggers();
    const std::vector<ConnectedRigidbodyGroup>& ConnectedRigidbodyGroups();
    const ConnectedRigidbodyGroup* GetConnectedRigidbodyGroupFor(const Rigidbody* body);

    float TotalMass();
    Rigidbody* GetRigidbodyWithMaxMass();
    float RigidbodiesMaxSpeed();
    /// Radians per second.
    float RigidbodiesMaxAngularSpeed();
    bool IsMotionless(float maxSpeed, float maxAngularSpeed);
    /// How near it is to counting as moving: 0 up to a share of the allowed speeds, 1 where one is reached.
    float GetMotionlessProgress(float maxSpeed, float maxAngularSpeed, float errorScale);

    /// The box around all colliders that act now; without one an empty box at the root.
    Bounds GetColliderBounds(bool ignoreTrigger);
    /// The same, worked out once for each physics step.
    const Bounds& GetCachedColliderBounds(bool ignoreTrigger);

    /// On any of its colliders but triggers; without one the root.
    Vec3 ClosestPoint(Vec3 point);

    ObjectPhysicsInfoDistanceCalculator& DistanceCalculator() { return distanceCalculator; }
    void Refresh();

private:
    struct BoundsCache
    {
        Bounds bounds;
        int lastUpdateStep = -1;
    };

    Ref<Transform> rootTransform;
    std::optional<std::vector<ConnectedRigidbodyGroup>> connectedRigidbodyGroups;
    ComponentsGetter<Rigidbody> rigidbodiesGetter;
    ComponentsGetter<Collider> collidersGetter;
    std::optional<std::vector<Ref<Collider>>> collidersExcludingTriggers;
    BoundsCache colliderBoundsCache, ignoreTriggerColliderBoundsCache;
    ObjectPhysicsInfoDistanceCalculator distanceCalculator{*this};
};

}
