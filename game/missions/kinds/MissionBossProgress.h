#pragma once
#include "game/missions/Mission.h"

namespace game {

/// Mirrors the progress of the boss that is being played.
class MissionBossProgress : public Mission
{
public:
    LocalizedText descriptionFormat; ///< The boss fills its places.

    bool IsAccumulativeProgress() const override { return false; }
    bool CanConflictWithOtherMissions() const override { return false; }
    std::string Description() const override;
    std::vector<LocalizedText> GetAllLocalizedTexts() const override { return {descriptionFormat}; }

protected:
    float CalculateMissionCompleteProgress() override;
    GameEntityObjectives GetObjectives() const override { return {}; }
    size_t DigestOfDetails() const override;

    DESCRIBE(MissionBossProgress, Mission, (descriptionFormat))
};

}
