/*
 * Measures progress as the share of wanted coins that the spawner counts as collected.
 * Description, digest and progress all use the same clamped number, so they agree when the house
 * holds fewer coins than asked for.
 */
#pragma once
#include "game/house/HouseTreasureSpawner.h"
#include "game/missions/Wording.h"
#include "game/missions/kinds/MissionKindDesign.h"

namespace game {

/// Asks to collect some of the dream coins that are hidden in props.
class MissionTreasure : public Mission
{
public:
    int treasureCount = 1;
    LocalizedText descriptionFormat; ///< {0} is the number.

    /// No more than there are.
    int ValidTreasureCount() const
    {
        return Spawner() ? Clamp(treasureCount, 0, Spawner()->TotalTreasuresCount()) : 0;
    }
    int CollectedTreasureCount() const { return Spawner() ? Spawner()->CollectedTreasuresCount() : 0; }

    bool IsAccumulativeProgress() const override { return true; }
    bool CanConflictWithOtherMissions() const override { return false; }
    std::string Description() const override { return Filled(descriptionFormat, ValidTreasureCount()); }
    std::vector<LocalizedText> GetAllLocalizedTexts() const override { return {descriptionFormat}; }

    void OnStart() override
    {
        // Only raises the minimum: after missions that want 3 and then 2 it is still at least 3.
        if (HouseTreasureSpawner* spawner = Spawner())
            spawner->minTreasureCount = std::max(spawner->minTreasureCount, treasureCount);
    }

protected:
    float CalculateMissionCompleteProgress() override
    {
        // Comes first, because an inactive spawner must not let a target of 0 complete the mission
        // below.
        if (Spawner() && !Spawner()->object->ActiveInHierarchy())
            return 0;
        const int wanted = ValidTreasureCount();
        // With 5 wanted and 2 collected this is 0.4. With nothing to collect, or no spawner, it is
        // complete.
        return wanted > 0 ? InverseLerp(0, wanted, CollectedTreasureCount()) : 1;
    }
    GameEntityObjectives GetObjectives() const override { return {}; }
    size_t DigestOfDetails() const override { return ValidTreasureCount(); }

private:
    static HouseTreasureSpawner* Spawner() { return HouseTreasureSpawner::Instance(); }

    DESCRIBE(MissionTreasure, Mission, (treasureCount, descriptionFormat),
        (ValidTreasureCount, CollectedTreasureCount))
};

}
