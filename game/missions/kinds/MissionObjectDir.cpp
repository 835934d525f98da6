/*
 * Scores how closely an axis of a prop comes to a wanted angle from a reference direction, and
 * sets up such missions from a design. The angle is taken from the prop's heaviest rigidbody, so a
 * prop without one makes no progress.
 */
#include "game/missions/kinds/MissionObjectDir.h"
#include "game/entities/GameEntity.h"
#include "game/missions/Wording.h"

namespace game {

float MissionObjectDir::CalculatePlaceProgressFor(GameEntity* gameEntity) const
{
    const Rigidbody* body = gameEntity ? gameEntity->PhysicsInfo().GetRigidbodyWithMaxMass() : nullptr;
    if (!body)
        return 0;
    const float angle =
        Angle(fromUp ? Vec3::Up : dirAxis.AxisVector(), dirAxis.GetAxisVectorFrom(body->transform));
    // With a target of 180 and a range of 5 to 90, an angle of 132.5 is 47.5 off and gives 1 -
    // 42.5 / 85 = 0.5. Nothing is clamped: less than 5 off gives more than 1, and more than 90 off
    // gives less than 0.
    const float reached = 1 - angleProgressRange.InverseLerpUnclamped(std::abs(targetDirDeltaAngle - angle));
    if (logInfo)
        Log::Info(this, "{0} deltaAngle = {1:f1}, progress = {2}", body, angle, reached);
    return reached;
}

std::string MissionObjectDir::Description() const { return Filled(descriptionFormat, TitleOf(objective)); }

float MissionObjectDir::CalculateMissionCompleteProgress()
{
    // No objective counts as complete, but an objective without an achiever gives 0.
    return objective ? CalculatePlaceProgressFor(objective->AchieverEntity()) : 1;
}

bool MissionObjectDir::CheckConfliction(const List& prevMissions)
{
    const auto* rival = FindMission<MissionObjectDir>(prevMissions, [&](const MissionObjectDir& prev) {
        // The wanted angles are not compared, so two missions for the same axis of one prop
        // conflict even if they agree.
        return prev.dirAxis.axis == dirAxis.axis && NameOneProp(objective, prev.objective);
    });
    if (logInfo && rival)
        Log::Info(
            this, "{0} conflict with prev mission {1} for same axis type {2}.", *this, rival, dirAxis.axis);
    return rival;
}

class MissionObjectDirDesign : public MissionKindDesign<MissionObjectDir>
{
public:
    std::shared_ptr<GameEntityObjectiveDesign> objectiveDesign = NewObjectiveDesign();
    Vector3Axis dirAxis{Vector3Axis::AxisTypes::Y};
    bool fromUp = false;
    float targetDirDeltaAngle = 0;
    ClampRangeFloat angleProgressRange{{5, 90}};
    LocalizedText descriptionFormat;

    MissionObjectDirDesign() : MissionKindDesign(&descriptionFormat, {&objectiveDesign}) {}
    std::string Description() const override { return {}; }

protected:
    void SetupMissionByDesignChoice(
        MissionObjectDir& mission, const MissionDesignChoice& choice, bool) override
    {
        const auto objective = ChosenObjective(mission, choice);
        // Leaving before the first assignment keeps the mission unchanged when the choice doesn't
        // fit.
        if (!objective)
            return;
        mission.objective = objective;
        mission.dirAxis = dirAxis;
        mission.fromUp = fromUp;
        mission.targetDirDeltaAngle = targetDirDeltaAngle;
        mission.angleProgressRange = angleProgressRange;
        mission.descriptionFormat = descriptionFormat;
    }

    DESCRIBE(MissionObjectDirDesign, MissionKindDesign,
        (objectiveDesign, dirAxis, fromUp, targetDirDeltaAngle, angleProgressRange, descriptionFormat))
};

}
