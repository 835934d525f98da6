#pragma once
#include "engine/physics/Rigidbody.h"
#include "framework/values/Ranges.h"
#include "game/props/sensing/SenseGameEntity.h"

namespace framework {
class TemplateSpawner;
}

namespace game {

/// Pushes what a sensor senses, the harder the nearer it is: a kick, a magnet, a draught.
class AddForceToSenseGameEntity : public Component
{
public:
    Ref<SenseGameEntity> senseGameEntity;
    PushMode forceMode = PushMode::Acceleration;
    ClampRangeFloat forceRange{{1, 5}}; ///< From far to near.
    NumberScaler forceScaler;
    ClampRangeFloat forceDistanceRange{{0.1f, 0.5f}};
    NumberScaler forceDistanceScaler;
    Ref<Transform> forceCenterWaypoint; ///< Pushes away from here, in place of the sensor's nearest point.
    bool logInfo = false;

    // Of the last physics step.
    const std::vector<Ref<GameEntity>>& ForceTargetEntities() const { return forceTargetEntities; }
    const std::vector<SenseGameEntity::DistanceInfo>& ForceTargetDistanceInfos() const
    {
        return forceTargetDistanceInfos;
    }

    void OnPhysicsStep() override;
    void OnDisable() override { ForgetTargets(); }

private:
    Vec3 ForceOn(const SenseGameEntity::DistanceInfo& info) const;
    void ForgetTargets();

    std::vector<SenseGameEntity::DistanceInfo> forceTargetDistanceInfos;
    std::vector<Ref<GameEntity>> forceTargetEntities;

    DESCRIBE(AddForceToSenseGameEntity, Component,
        (senseGameEntity, forceMode, forceRange, forceScaler, forceDistanceRange, forceDistanceScaler,
            forceCenterWaypoint, logInfo),
        (ForceTargetEntities))
};

/// Tells scenes when the body beside it is pushed by a sensor.
class AddForceToSenseGameEntityEventTrigger : public Component
{
public:
    BoundEvent<> onForceAdded;

    void OnForceAdded() { onForceAdded.Raise(); }

private:
    DESCRIBE(AddForceToSenseGameEntityEventTrigger, Component, (onForceAdded), (OnForceAdded))
};

/// Has the spawner beside it show hits now and then, for as long as something is pushed.
class AddForceToSenseGameEntityHitFxs : public Component
{
public:
    /// With all that is being pushed; who keeps the list copies it.
    using HitEntityFxSpawnedEventHandler =
        Event<AddForceToSenseGameEntityHitFxs*, const std::vector<Ref<GameEntity>>&>;

    Ref<AddForceToSenseGameEntity> forceAdder;
    RandomRangeFloat interval{{0.2f, 0.3f}};
    bool spawnAtHitPoint = true;
    Vec3 defaultSpawnLocalPosition;

    HitEntityFxSpawnedEventHandler HitEntityFxSpawned;

    TemplateSpawner* FxSpawner() const;

    void OnEnable() override { currentInterval = interval.RandomValue(); }
    void OnPhysicsStep() override;

private:
    void SpawnFx();

    float currentInterval = 0.1f, lastFxTime = -Unlimited;

    DESCRIBE(AddForceToSenseGameEntityHitFxs, Component,
        (forceAdder, interval, spawnAtHitPoint, defaultSpawnLocalPosition), (FxSpawner))
};

}
