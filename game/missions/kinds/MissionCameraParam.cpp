/*
 * Compares one number of the camera (yaw, pitch or distance) with a wanted value and turns the
 * result into progress. MissionFloatComparer does the comparing, both for the progress and for
 * finding an earlier mission that can't be met together with this one. Progress counts just in the
 * listed director states and is 0 elsewhere. The design class carries the same settings and copies
 * them into the mission at setup.
 */
#include "game/camera/GameCameraMovement.h"
#include "game/flow/GameDirector.h"
#include "game/missions/MissionFloatComparer.h"
#include "game/missions/Wording.h"
#include "game/missions/kinds/MissionKindDesign.h"

namespace game {

/// Asks to turn or zoom the camera.
class MissionCameraParam : public Mission
{
public:
    enum class CameraNumberType
    {
        Yaw = 0,
        Pitch = 1,
        Distance = 2
    };

    SimpleNumberCompareMethod compareMethod = SimpleNumberCompareMethod::Equal;
    CameraNumberType cameraNumberType = CameraNumberType::Distance;
    // The design class doesn't set these, so the mission keeps its own list.
    std::vector<GameDirectorStateType> activeDirectorStates{
        GameDirectorStateType::DoMission}; ///< Empty: always.
    float compareValue = 0;
    // Used for progress and for conflicts alike; progressRange goes into progress alone.
    float errorRange = 0.2f;
    float progressRange = 0.8f;
    LocalizedText descriptionFormat; ///< {0} is the compare value.
    // Changes the text and not the comparison: with a compare value of -30 the player reads 30,
    // while the camera is still measured against -30.
    bool absCompareValueInDescription = false;
    bool logInfo = false;

    float CameraNumberValueToMissionProgress(float cameraValue) const
    {
        return MissionFloatComparer::GetMissionProgress(
            compareMethod, cameraValue, compareValue, errorRange, progressRange);
    }

    // The camera is measured afresh each time, so progress may fall again when he turns away.
    bool IsAccumulativeProgress() const override { return false; }
    std::string Description() const override
    {
        return Filled(
            descriptionFormat, absCompareValueInDescription ? std::abs(compareValue) : compareValue);
    }
    std::vector<LocalizedText> GetAllLocalizedTexts() const override { return {descriptionFormat}; }

protected:
    float CalculateMissionCompleteProgress() override
    {
        const GameCameraMovement* camera = GameCameraMovement::Instance();
        // An empty list counts in every state. Otherwise the current state must be among those
        // listed, so by default a camera that already fits earns nothing before DoMission.
        const bool counts = activeDirectorStates.empty() ||
            std::ranges::count(activeDirectorStates, GameDirector::InstanceCurrentStateType()) > 0;
        if (!camera || !counts)
            return 0;
        // Whatever is neither yaw nor pitch is read as distance.
        const float value = cameraNumberType == CameraNumberType::Yaw ? camera->Yaw()
            : cameraNumberType == CameraNumberType::Pitch             ? camera->Pitch()
                                                                      : camera->Distance();
        const float reached = CameraNumberValueToMissionProgress(value);
        if (logInfo)
            Log::Info(this, "Target Yaw {0}; Current Yaw {1}; Progress {2}", compareValue, value, reached);
        return reached;
    }
    GameEntityObjectives GetObjectives() const override { return {}; }
    bool CheckConfliction(const List& prevMissions) override
    {
        const auto* rival =
            FindMission<MissionCameraParam>(prevMissions, [&](const MissionCameraParam& prev) {
                // Just missions about the same number can clash: a yaw and a pitch can be held
                // together whatever their values. For the same number the comparer gets both
                // methods, values and error ranges, with the earlier mission first.
                return prev.cameraNumberType == cameraNumberType &&
                    MissionFloatComparer::HasConflictBetweenCompares(prev.compareMethod, prev.compareValue,
                        prev.errorRange, compareMethod, compareValue, errorRange);
            });
        if (logInfo && rival)
            Log::Info(this, "{0} conflict with prev mission {1}.", *this, rival);
        return rival;
    }

    DESCRIBE(MissionCameraParam, Mission,
        (compareMethod, cameraNumberType, activeDirectorStates, compareValue, errorRange, progressRange,
            descriptionFormat, absCompareValueInDescription, logInfo))
};
DESCRIBE_ENUM(MissionCameraParam::CameraNumberType, Yaw, Pitch, Distance)

class MissionCameraParamDesign : public MissionKindDesign<MissionCameraParam>
{
public:
    MissionCameraParam::CameraNumberType numberType = MissionCameraParam::CameraNumberType::Distance;
    // Replaces the mission's own default of Equal, since setup copies it over.
    SimpleNumberCompareMethod compareMethod = SimpleNumberCompareMethod::LessOrEqual;
    float compareValue = 0;
    float errorRange = 0.2f;
    float progressRange = 0.8f;
    LocalizedText descriptionFormat;
    bool absCompareValueInDescription = false;

    MissionCameraParamDesign() : MissionKindDesign(&descriptionFormat) {}

    std::vector<std::string> GetBonusToStringForStoryTextParams() const override
    {
        // Follows the same rule as the mission's Description, so that a story text and the mission
        // name the same number, such as 30 for -30 with the flag set.
        return {ToText(absCompareValueInDescription ? std::abs(compareValue) : compareValue)};
    }

protected:
    // Nothing here depends on the choice or on a design test, so each mission of this design gets
    // the same settings.
    void SetupMissionByDesignChoice(MissionCameraParam& mission, const MissionDesignChoice&, bool) override
    {
        mission.cameraNumberType = numberType;
        mission.compareMethod = compareMethod;
        mission.compareValue = compareValue;
        mission.errorRange = errorRange;
        mission.progressRange = progressRange;
        mission.descriptionFormat = descriptionFormat;
        mission.absCompareValueInDescription = absCompareValueInDescription;
    }

    DESCRIBE(MissionCameraParamDesign, MissionKindDesign,
        (numberType, compareMethod, compareValue, errorRange, progressRange, descriptionFormat,
            absCompareValueInDescription))
};

}
