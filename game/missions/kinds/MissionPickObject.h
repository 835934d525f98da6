#pragma once
#include "game/missions/kinds/MissionKindDesign.h"

namespace game {

class PlayerObjectPicker;

/// Asks to hold a prop, or to pick it up so many times.
class MissionPickObject : public Mission
{
public:
    std::shared_ptr<GameEntityObjective> pickObjective = NewObjective();
    LocalizedText descriptionFormat; ///< {1} is how often it is to be picked up, {2} how often it was.
    bool countPickTimes = false;
    int targetPickTimes = 3;
    bool logInfo = false;

    bool IsAccumulativeProgress() const override { return countPickTimes; }
    bool CanConflictWithOtherMissions() const override
    {
        return Mission::CanConflictWithOtherMissions() && !countPickTimes;
    }
    std::string Description() const override;
    std::vector<LocalizedText> GetAllLocalizedTexts() const override { return {descriptionFormat}; }

    void OnEnable() override;
    void OnDisable() override;

protected:
    float CalculateMissionCompleteProgress() override;
    GameEntityObjectives GetObjectives() const override { return {pickObjective}; }
    size_t DigestOfDetails() const override { return pickTimes; }
    bool CheckConfliction(const List& prevMissions) override;

private:
    void HandleObjectPicked(PlayerObjectPicker*, GameEntity* gameEntity);

    int pickTimes = 0;

    DESCRIBE(MissionPickObject, Mission,
        (pickObjective, descriptionFormat, countPickTimes, targetPickTimes, logInfo))
};

}
