/*
 * Spawns objects in rounds around a randomly drawn prop. Each round weighs the active entities,
 * draws one as `targetEntity`, hands it to the placer and lets the `TemplateSpawner` make the
 * instances. The draw has to come before the spawn, which does nothing without a target. The
 * instances are remembered until the switch goes off, when `Despawn` deals with them as set.
 */
#include "game/house/SpawnerForRoom.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/DebugLines.h"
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
#include "game/player/Player.h"
#include "game/player/Players.h"
#include "game/player/body/PlayerBody.h"
#include "game/props/MessageSender.h"

namespace game {

static std::vector<Vec3> HeadsOfPlayers()
{
    std::vector<Vec3> heads;
    for (const Player* player : Players::Instances())
        if (const Rigidbody* head = player && player->Body() ? player->Body()->headRigidbody.Get() : nullptr)
            heads.push_back(head->WorldCentreOfMass());
    return heads;
}

static float DistanceToNearestHead(const Bounds& bounds)
{
    float nearest = Unlimited;
    for (const Vec3 head : HeadsOfPlayers())
        nearest = std::min(nearest, std::sqrt(bounds.DistanceSquared(head)));
    return nearest;
}

float SpawnerForRoom::RandomTargetEntitySettings::GetRandomizerWeight(GameEntity* entity) const
{
    // A player's own entity is ruled out only while it isn't placeable. A weight of 0 keeps an
    // entity out of the draw, as the caller adds only weights above 0.
    if (!entity || (!entity->isPlaceable && Players::IsPlayerEntity(entity)))
        return 0;
    for (Hashtag* hashtag : ignoredHashtags)
        if (entity->HashtagContainer()->GetTagAmount(hashtag) > 0)
            return 0;
    const float distance = DistanceToNearestHead(entity->PhysicsInfo().GetColliderBounds(true));
    // With the default fall-off, a placeable prop 1.5 from a head weighs 1 * 0.65; one that isn't,
    // with `weightForNotPlaceable` at 0.5, gets 0.325.
    return (entity->isPlaceable ? 1 : weightForNotPlaceable) *
        weightScaleByDistanceToPlayerHead.Evaluate(distance);
}

void SpawnerForRoom::Active(bool value)
{
    // `active` has its new value before `OnEnable` reads it. Switched on while the component is
    // disabled, only the flag changes, and the loop waits for the next `OnEnable`.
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
    // The list is emptied before the walk, so nothing that the walk sets off can alter it. With
    // `autoDestructOnInactive` off, the instances live on but are no longer tracked.
    for (const Ref<SceneObject>& instance : std::exchange(instanceSceneObjects, {})) {
        if (instance && autoDestructOnInactive)
            Destroy(instance);
        if (instance && messageSenderForInstancesOnInactive &&
            !messageSenderForInstancesOnInactive->methodName.empty())
            messageSenderForInstancesOnInactive->SendTo(instance->transform);
    }
}

void SpawnerForRoom::RandomizeTargetEntity()
{
    WeightedRandomizer<Ref<GameEntity>> candidates;
    for (const Ref<GameEntity>& entity : GameEntityStorage::ActiveAll())
        if (const float weight = randomTargetEntitySettings.GetRandomizerWeight(entity); weight > 0) {
            candidates.Add(entity, weight);
            if (logInfo)
                Log::Info(this, "{0} weight = {1:p1}", entity->Name(), weight);
        }
    targetEntity = candidates.GetRandomElement();
    if (targetEntity && syncTargetEntityUnitSize)
        syncTargetEntityUnitSize->ValueAsFloat(
            BoundsUtility::GetUnitSize(targetEntity->PhysicsInfo().GetColliderBounds(true)));
    if (logInfo)
        Log::Info(this, "Randomize target = {0}, unit size = {1}", targetEntity,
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
    // Instances destroyed elsewhere leave null references; dropping them keeps the list from
    // growing through a long run.
    std::erase(instanceSceneObjects, nullptr);
    instanceSceneObjects.push_back(instance);
    if (logInfo)
        Log::Info(this, "Spawn object: {0}", instance);
}

/// Around each player what is likely to be chosen, and where that ends.
void SpawnerForRoom::OnDrawGuides(bool isPicked)
{
    if (!isPicked)
        return;
    const auto& [range, farWeight] = randomTargetEntitySettings.weightScaleByDistanceToPlayerHead;
    std::vector<Vec3> centres = HeadsOfPlayers();
    if (centres.empty())
        centres.emplace_back();
    for (const Vec3 centre : centres) {
        DebugLines::Sphere(centre, range.min, Color::Green);
        DebugLines::Sphere(centre, range.max, Color::Green.WithAlpha(std::max(farWeight, 0.1f)));
    }
}

Routine SpawnerForRoom::LoopSpawnObjects()
{
    // A random head start: with a delay of 1 and a start of 0.4, the first round comes after about
    // 0.6 seconds.
    float elapsed = Random::Range(0.0f, spawnDelay);
    for (int spawns = 0; spawns < spawnTimes;) {
        elapsed += Time::Delta();
        if (elapsed >= spawnDelay) {
            RandomizeTargetEntity();
            for (int i = 0; i < countPerSpawn; ++i)
                SpawnObject();
            // Back to 0 rather than less the delay, so late frames aren't made up for. A round
            // counts even if it spawned nothing; 3 rounds of 2 give at most 6 objects.
            elapsed = 0;
            ++spawns;
        }
        co_await NextFrame();
    }
}

}
