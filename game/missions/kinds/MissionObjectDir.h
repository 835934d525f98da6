#pragma once
#include "framework/values/Ranges.h"
#include "framework/wiring/Vector3Axis.h"
#include "game/missions/kinds/MissionKindDesign.h"

namespace game {

/// Asks to turn a prop: upright, on its side or upside down.
class MissionObjectDir : public Mission
{
public:
    std::shared_ptr<GameEntityObjective> objective = NewObjective();
    Vector3Axis dirAxis{Vector3Axis::AxisTypes::Y};
    bool fromUp = false;                         ///< Rather than from the same axis of the world.
    float targetDirDeltaAngle = 0;               ///< Between that and the prop's own.
    ClampRangeFloat angleProgressRange{{5, 90}}; ///< Degrees off it for full progress, and for none.
    LocalizedText descriptionFormat;
    bool logInfo = false;

    float CalculatePlaceProgressFor(GameEntity* gameEntity) const;

    bool IsAccumulativeProgress() const override { return false; }
    std::string Description() const override;
    std::vector<LocalizedText> GetAllLocalizedTexts() const override { return {descriptionFormat}; }

protected:
    float CalculateMissionCompleteProgress() override;
    GameEntityObjectives GetObjectives() const override { return {objective}; }
    bool CheckConfliction(const List& prevMissions) override;

    DESCRIBE(MissionObjectDir, Mission,
        (objective, dirAxis, fromUp, targetDirDeltaAngle, angleProgressRange, descriptionFormat, logInfo))
};

}
