#pragma once
#include "game/missions/Mission.h"
#include "game/missions/Wording.h"

namespace game {

/// Only says something: a line with a fixed progress.
class MissionDummy : public Mission
{
public:
    LocalizedText description; ///< Its places take the objectives.
    GameEntityObjectives dummyObjectives;
    float dummyProgress = 1;
    std::string overrideDescription; ///< Wins unless it is empty.
    std::string wayTo;               ///< It tells how to get into that room, and goes once he has.

    void SetOverrideDescription(const std::string& text) { overrideDescription = text; }

    bool IsAccumulativeProgress() const override { return hasServed; }
    bool CanConflictWithOtherMissions() const override { return false; }
    std::string Description() const override;
    std::vector<LocalizedText> GetAllLocalizedTexts() const override { return {description}; }

protected:
    float CalculateMissionCompleteProgress() override;
    GameEntityObjectives GetObjectives() const override { return dummyObjectives; }
    size_t DigestOfDetails() const override { return Digest(overrideDescription); }

private:
    bool hasServed = false;

    DESCRIBE(MissionDummy, Mission, (description, dummyObjectives, dummyProgress, overrideDescription, wayTo),
        (SetOverrideDescription))
};

}
