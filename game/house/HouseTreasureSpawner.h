#pragma once
#include "framework/saves/random/WeightedRandomizerMemory.h"
#include "game/Game.h"

namespace framework {
class IntBehaviour;
}

namespace game {

class GameEntity;
class Hashtag;
class TreasureHashtagFunc;

/// While it is enabled, treasures are hidden in a few props; it counts those found and collected.
class HouseTreasureSpawner : public Component
{
public:
    Ref<Hashtag> treasureHashtag;
    Curve treasureCountByItemCount{{0, 0}, {3, 1}, {9, 3}};
    bool treasureCountFloorToInt = true;
    int minTreasureCount = 0; ///< Counts from the next time that it is enabled.
    bool resetMinTreasureCountOnDisable = true;
    WeightedRandomizerMemorySettings randomizerMemorySettings;
    bool randomizerUseStorySaveData = true;
    bool includeInactiveEntites = false; ///< Also props of the rooms that he isn't in.
    Ref<IntBehaviour> syncFoundCount, syncCollectedCount;
    bool logInfo = false;

    static HouseTreasureSpawner* Instance();

    int TotalTreasuresCount() const;
    int FoundTreasuresCount() const;
    int CollectedTreasuresCount() const;

    /// None once it has come out.
    const TreasureHashtagFunc* TreasureIn(const GameEntity* thing) const;

    const std::vector<Ref<GameEntity>>& GetAllTargetEntities() const;
    void SpawnTreasures();
    void RemoveTreasures();
    void SyncTreasureCount();

    void OnEnable() override;
    void OnAfterFrame() override { SyncTreasureCount(); }
    void OnDisable() override;

private:
    void HideTreasures();
    bool StillHides(GameEntity& entity) const;
    void OnTreasureSpawned(const AnyValue& data);
    void OnTreasureCollected(const AnyValue& data);

    std::vector<Ref<GameEntity>> treasureEntities;
    std::vector<Ref<SceneObject>> treasuresToCollect;

    DESCRIBE(HouseTreasureSpawner, Component,
        (treasureHashtag, treasureCountByItemCount, treasureCountFloorToInt, minTreasureCount,
            resetMinTreasureCountOnDisable, randomizerMemorySettings, randomizerUseStorySaveData,
            includeInactiveEntites, syncFoundCount, syncCollectedCount, logInfo),
        (SpawnTreasures, RemoveTreasures, SyncTreasureCount, TotalTreasuresCount, FoundTreasuresCount,
            CollectedTreasuresCount, GetAllTargetEntities))
};

}
