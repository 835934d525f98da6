#include "engine/physics/Rigidbody.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/saves/random/WeightedRandomizer.h"
#include "framework/values/NumberBehaviour.h"
#include "framework/values/Ranges.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/entities/GameEntity.h"
#include "game/entities/TemplateSpawnerPlacerAroundGameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/hashtags/Hashtag.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/house/Logging.h"
#include "game/player/Player.h"
#include "game/player/Players.h"
#include "game/player/body/PlayerBody.h"
#include "game/props/MessageSender.h"

namespace game {

/// While it is active, lets things appear around props of the room, rather near him than far off.
class SpawnerForRoom : public Component
{
public:
    struct RandomTargetEntitySettings
    {
        struct WeightFallOffByDistanceToPlayer
        {
            ClampRangeFloat distanceRange{{1, 2}};
            float minWeightScale = 0.3f;

            float Evaluate(float distanceToPlayer) const
            {
                return Lerp(1.0f, minWeightScale, distanceRange.InverseLerp(distanceToPlayer));
            }

            DESCRIBE(WeightFallOffByDistanceToPlayer, void, (distanceRange, minWeightScale))
        };

        std::vector<Ref<Hashtag>> ignoredHashtags;
        float weightForNotPlaceable = 0;
        WeightFallOffByDistanceToPlayer weightScaleByDistanceToPlayerHead;

        float GetRandomizerWeight(GameEntity* entity) const;

        DESCRIBE(RandomTargetEntitySettings, void,
            (ignoredHashtags, weightForNotPlaceable, weightScaleByDistanceToPlayerHead))
    };

    bool active = false;
    int spawnTimes = 999999;
    float spawnDelay = 1;
    int countPerSpawn = 1;
    RandomTargetEntitySettings randomTargetEntitySettings;
    Ref<TemplateSpawnerPlacerAroundGameEntity> aroundEntityPlacer;
    bool autoDestructOnInactive = true;
    Ref<MessageSender> messageSenderForInstancesOnInactive;
    Ref<NumberBehaviour> syncTargetEntityUnitSize;
    bool logInfo = false;

    bool Active() const { return active; }
    void Active(bool value);
    int SpawnTimes() const { return spawnTimes; }
    void SpawnTimes(int value) { spawnTimes = std::max(value, 0); }
    float SpawnDelay() const { return spawnDelay; }
    void SpawnDelay(float value) { spawnDelay = std::max(value, 0.0f); }
    int CountPerSpawn() const { return countPerSpawn; }
    void CountPerSpawn(int value) { countPerSpawn = std::max(value, 1); }
    GameEntity* TargetEntity() const { return targetEntity; }
    void TargetEntity(GameEntity* value) { targetEntity = value; }

    void RandomizeTargetEntity();
    void SpawnObject();

    void OnEnable() override
    {
        if (active)
            RestartRoutine("LoopSpawnObjects", LoopSpawnObjects());
    }

private:
    Routine LoopSpawnObjects();
    void Despawn();

    Ref<GameEntity> targetEntity;
    std::vector<Ref<SceneObject>> instanceSceneObjects;

    DESCRIBE(SpawnerForRoom, Component,
        (active, spawnTimes, spawnDelay, countPerSpawn, randomTargetEntitySettings, aroundEntityPlacer,
            autoDestructOnInactive, messageSenderForInstancesOnInactive, syncTargetEntityUnitSize, logInfo),
        ((void(bool))Active, (void(int))SpawnTimes, (void(float))SpawnDelay, (void(int))CountPerSpawn,
            (void(GameEntity*))TargetEntity, RandomizeTargetEntity, SpawnObject))
};

static float DistanceToNearestHead(const Bounds& bounds)
{
    float nearest = Unlimited;
    for (const Player* player : Players::Instances())
        if (const Rigidbody* head = player && player->Body() ? player->Body()->headRigidbody.Get() : nullptr)
            nearest = std::min(nearest, std::sqrt(bounds.DistanceSquared(head->WorldCentreOfMass())));
    return nearest;
}

float SpawnerForRoom::RandomTargetEntitySettings::GetRandomizerWeight(GameEntity* entity) const
{
    if (!entity || (!entity->isPlaceable && Players::IsPlayerEntity(entity)))
        return 0;
    for (Hashtag* hashtag : ignoredHashtags)
        if (entity->HashtagContainer()->GetTagAmount(hashtag) > 0)
            return 0;
    const float distance = DistanceToNearestHead(entity->PhysicsInfo().GetColliderBounds(true));
    return (entity->isPlaceable ? 1 : weightForNotPlaceable) *
        weightScaleByDistanceToPlayerHead.Evaluate(distance);
}

void SpawnerForRoom::Active(bool value)
{
    if (std::exchange(active, value) == value)
        return;
    StopRoutine("LoopSpawnObjects");
    if (!active)
        Despawn();
    else if (EnabledAndActive())
        OnEnable();
}

void SpawnerForRoom::Despawn()
{
    for (const Ref<SceneObject>& instance : std::exchange(instanceSceneObjects, {})) {
        if (instance && autoDestructOnInactive)
            Destroy(instance);
        if (instance && messageSenderForInstancesOnInactive)
            messageSenderForInstancesOnInactive->SendTo(instance->transform);
    }
}

void SpawnerForRoom::RandomizeTargetEntity()
{
    WeightedRandomizer<Ref<GameEntity>> candidates;
    for (const Ref<GameEntity>& entity : GameEntityStorage::ActiveAll())
        if (const float weight = randomTargetEntitySettings.GetRandomizerWeight(entity); weight > 0) {
            candidates.Add(entity, weight);
            LogDetail(this, "{0} weight = {1:p1}", entity->Name(), weight);
        }
    targetEntity = candidates.GetRandomElement();
    if (targetEntity && syncTargetEntityUnitSize)
        syncTargetEntityUnitSize->ValueAsFloat(
            BoundsUtility::GetUnitSize(targetEntity->PhysicsInfo().GetColliderBounds(true)));
    LogDetail(this, "Randomize target = {0}, unit size = {1}", targetEntity,
        NumberBehaviour::Get(syncTargetEntityUnitSize, 0));
}

void SpawnerForRoom::SpawnObject()
{
    if (aroundEntityPlacer)
        aroundEntityPlacer->Actor(targetEntity);
    TemplateSpawner* spawner = Get<TemplateSpawner>();
    SceneObject* instance = spawner && targetEntity ? spawner->Spawn() : nullptr;
    if (!instance)
        return;
    std::erase(instanceSceneObjects, nullptr);
    instanceSceneObjects.push_back(instance);
    LogDetail(this, "Spawn object: {0}", instance);
}

Routine SpawnerForRoom::LoopSpawnObjects()
{
    float elapsed = Random::Range(0.0f, spawnDelay);
    for (int spawns = 0; spawns < spawnTimes;) {
        elapsed += Time::Delta();
        if (elapsed >= spawnDelay) {
            RandomizeTargetEntity();
            for (int i = 0; i < countPerSpawn; ++i)
                SpawnObject();
            elapsed = 0;
            ++spawns;
        }
        co_await NextFrame();
    }
}

}
