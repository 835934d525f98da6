/*
 * Declares the switch, the settings of the rounds and the weighing rule of a spawner. Plain fields
 * hold what is configured; the setters add clamping or, for `Active`, the start and stop of the
 * loop, so running code goes through them.
 */
#pragma once
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/saves/random/WeightedRandomizer.h"
#include "framework/values/NumberBehaviour.h"
#include "framework/values/Ranges.h"
#include "game/entities/GameEntity.h"
#include "game/entities/TemplateSpawnerPlacerAroundGameEntity.h"
#include "game/hashtags/Hashtag.h"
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
            // The fall-off runs between these distances: with 1 to 2 and a `minWeightScale` of
            // 0.3, a head 1.5 away gives Lerp(1, 0.3, 0.5) = 0.65.
            ClampRangeFloat distanceRange{{1, 2}};
            float minWeightScale = 0.3f;

            float Evaluate(float distanceToPlayer) const
            {
                return Lerp(1.0f, minWeightScale, distanceRange.InverseLerp(distanceToPlayer));
            }

            DESCRIBE(WeightFallOffByDistanceToPlayer, void, (distanceRange, minWeightScale))
        };

        // One of these on an entity is enough to take it out of the draw.
        std::vector<Ref<Hashtag>> ignoredHashtags;
        // At 0, only placeable entities can be drawn.
        float weightForNotPlaceable = 0;
        WeightFallOffByDistanceToPlayer weightScaleByDistanceToPlayerHead;

        float GetRandomizerWeight(GameEntity* entity) const;

        DESCRIBE(RandomTargetEntitySettings, void,
            (ignoredHashtags, weightForNotPlaceable, weightScaleByDistanceToPlayerHead))
    };

    // Changed through `Active(bool)` at run time: assigning the field neither stops the loop nor
    // clears the instances.
    bool active = false;
    // Counts rounds, not objects. The loop compares it anew on each pass, so lowering it can end a
    // running loop; raising it after the end starts nothing.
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
    // Holds until the next round, which draws anew.
    void TargetEntity(GameEntity* value) { targetEntity = value; }

    void RandomizeTargetEntity();
    void SpawnObject();

    void OnEnable() override
    {
        // Begins a fresh loop, so the rounds count from 0 again.
        if (active)
            RestartRoutine("LoopSpawnObjects", LoopSpawnObjects());
    }
    void OnDrawGuides(bool isPicked) override;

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

}
