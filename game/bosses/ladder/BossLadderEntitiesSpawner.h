#pragma once
#include "framework/wiring/Events.h"
#include "game/entities/GameEntity.h"

namespace framework {
class BoolBehaviour;
}

namespace game {

class BossLadder;
class Hashtag;
class ResizeHashtag;

/// Makes the copies that he piles up in the ladder boss, none too small to stand on.
class BossLadderEntitiesSpawner : public Component
{
public:
    // Copies of entities lie in a ring; those of merchandise are where the template spawner puts them.
    float radius = 2.5f;
    float radiusThickness = 0.4f; ///< As a share of the radius.
    Ref<Transform> entityParent;
    Ref<BoolBehaviour> hasFinished;
    std::vector<Ref<Merchandise>> targetMerchandises; ///< Count only where there are no entities.
    std::vector<Ref<GameEntity>> targetEntities;
    std::vector<Ref<Hashtag>> hashtagTypesToRemove; ///< Each stands for all of its class.
    Ref<BossLadder> bossLadder;
    Ref<TemplateSpawner> templateSpawner;
    int spawnTimes = 2; ///< Copies of each.
    GameEntityEvent onEntitySpawned;
    TransformEvent onEntityTransformSpawned;

    void CopySapwnFromTargets() { RestartRoutine("CopySpawn", CopySpawn()); }
    void AddPlaceableCopyTarget(GameEntity* entity);
    void AddSpawnedEntity(GameEntity* entity);
    const std::vector<Ref<GameEntity>>& EntitiesSpawned() const { return entitiesSpawned; }
    void RemoveHashtagByTypes(GameEntity* entity) const;
    ResizeHashtag* ClampPropSizeHashtag();

private:
    Routine CopySpawn();
    void CopyEntities();
    void CopyMerchandises();
    void Prepare(GameEntity& copy);
    void PlaceOnRing(GameEntity& copy) const;

    std::vector<Ref<GameEntity>> entitiesSpawned;
    Ref<ResizeHashtag> clampPropSizeHashtag;

    DESCRIBE(BossLadderEntitiesSpawner, Component,
        (radius, radiusThickness, entityParent, hasFinished, targetMerchandises, targetEntities,
            hashtagTypesToRemove, bossLadder, templateSpawner, spawnTimes, onEntitySpawned,
            onEntityTransformSpawned),
        (CopySapwnFromTargets, AddPlaceableCopyTarget, AddSpawnedEntity, RemoveHashtagByTypes))
};

}
