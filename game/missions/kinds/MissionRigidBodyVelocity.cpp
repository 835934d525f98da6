/*
 * Rates how fast the player's body or a prop moves, and makes progress of either motion or
 * stillness. Each physics step takes the mean rating of the target's rigidbodies, and a smoothed
 * value follows it, or its complement where stillness is asked for. Progress reads only that
 * smoothed value, so a single jerk counts for little and the state has to last. The design class
 * passes on target and ranges, and brings in objectives only if the target is a prop.
 */
#include "framework/values/Ranges.h"
#include "framework/values/SmoothValues.h"
#include "game/entities/GameEntity.h"
#include "game/missions/Wording.h"
#include "game/missions/kinds/MissionKindDesign.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"

namespace game {

/// Asks to keep his body or a prop moving for a while, or still.
class MissionRigidBodyVelocity : public Mission
{
public:
    enum class TargetType
    {
        PlayerBody = 0,
        SpecficObjective = 1
    };

    TargetType targetObjectType = TargetType::PlayerBody;
    std::shared_ptr<GameEntityObjective> objective = NewObjective();
    bool isCheckRelax = false;
    LocalizedText localizedDescription; ///< Names the target where no prop does.
    // From still to fast; a body is as fast as the greater of the two says.
    ClampRangeFloat compareAngularVelocityRange{{1, 5}};
    ClampRangeFloat compareMoveVelocityRange{{0.1f, 1}};
    float maxTotalProgress = 0.99f; ///< The smoothed value never quite arrives.
    SmoothFloat smoothMissionProgress{0.3f, 0.3f, 0, 1, 0};
    bool logInfo = false;
    LocalizedText descriptionFormat;

    /// The mean over the bodies.
    float CalculateMaxVelocityProgressFromRigidbodys(const std::vector<Ref<Rigidbody>>& rigidbodies) const;

    bool IsAccumulativeProgress() const override { return false; }
    std::string Description() const override
    {
        return Filled(
            descriptionFormat, AchieverOf(objective) ? TitleOf(objective) : localizedDescription.ToString());
    }
    std::vector<LocalizedText> GetAllLocalizedTexts() const override
    {
        return {descriptionFormat, localizedDescription};
    }

    void OnPhysicsStep() override
    {
        // For stillness the rating is turned round: a speed of 0.2 makes the smoothed value head
        // for 0.8.
        smoothMissionProgress.FollowToTargetValue(isCheckRelax ? 1 - Speed() : Speed());
    }

protected:
    float CalculateMissionCompleteProgress() override
    {
        // Dividing by slightly less than 1 lets the mission finish: at 0.99 the progress is
        // already full.
        return InverseLerp(0, maxTotalProgress, smoothMissionProgress.Value());
    }
    GameEntityObjectives GetObjectives() const override { return {objective}; }

private:
    float Speed() const;

    DESCRIBE(MissionRigidBodyVelocity, Mission,
        (targetObjectType, objective, isCheckRelax, localizedDescription, compareAngularVelocityRange,
            compareMoveVelocityRange, maxTotalProgress, smoothMissionProgress, logInfo, descriptionFormat))
};
DESCRIBE_ENUM(MissionRigidBodyVelocity::TargetType, PlayerBody, SpecficObjective)

float MissionRigidBodyVelocity::Speed() const
{
    if (targetObjectType == TargetType::SpecficObjective) {
        GameEntity* target = AchieverOf(objective);
        return target ? CalculateMaxVelocityProgressFromRigidbodys(target->PhysicsInfo().Rigidbodies()) : 0;
    }
    const Player* player = Player::Instance();
    // A player who is idle or has fainted counts as not moving, whatever his rigidbodies do. With
    // isCheckRelax set, that is full stillness.
    if (!player || !player->Body() || player->IsFainted() || player->InState(PlayerStateTypes::Idle))
        return 0;
    return CalculateMaxVelocityProgressFromRigidbodys(player->Body()->ChildRigidbodies());
}

// Each body counts by the better of its two ratings, and the result is the mean of these. By the
// default ranges, turning at 3 rates 0.5 and moving at 0.28 rates 0.2, so that body counts 0.5;
// together with one at full speed the result is 0.75.
float MissionRigidBodyVelocity::CalculateMaxVelocityProgressFromRigidbodys(
    const std::vector<Ref<Rigidbody>>& rigidbodies) const
{
    float sum = 0, count = 0;
    for (const Rigidbody* body : rigidbodies) {
        // Skipped before the count is raised, so a missing body does not pull the mean down.
        if (!body)
            continue;
        const float angularSpeed = body->AngularVelocity().Length(), moveSpeed = body->Velocity().Length();
        const float byTurning = compareAngularVelocityRange.InverseLerp(angularSpeed);
        const float byMoving = compareMoveVelocityRange.InverseLerp(moveSpeed);
        if (std::max(byTurning, byMoving) < 1 && logInfo)
            Log::Info(this,
                "{0} angularSpeed: {1:0.00}, angularProgress: {2:0.00}, moveSpeed: {3:0.00}, moveProgress: "
                "{4:0.00}",
                body->Name(), angularSpeed, byTurning, moveSpeed, byMoving);
        sum += std::max(byTurning, byMoving);
        ++count;
    }
    // Without any body there is nothing to divide by, and the target counts as still.
    return count > 0 ? sum / count : 0;
}

class MissionRigidBodyVelocityDesign : public MissionKindDesign<MissionRigidBodyVelocity>
{
public:
    using TargetType = MissionRigidBodyVelocity::TargetType;

    TargetType targetObjectType = TargetType::PlayerBody;
    std::shared_ptr<GameEntityObjectiveDesign> targetObjectiveDesign = NewObjectiveDesign();
    LocalizedText descriptionFormat;
    ClampRangeFloat compareAngularVelocityRange{{1, 5}};
    bool isCheckRelax = false;
    ClampRangeFloat compareMoveVelocityRange{{0.1f, 1}};

    MissionRigidBodyVelocityDesign() : MissionKindDesign(&descriptionFormat, {&targetObjectiveDesign}) {}

    // Both this and the basic requirement go through UsedDesigns, so that they agree on whether a
    // prop is needed. For the player's body the list is empty.
    MissionDesignChoices GetAllDesignChoices() const override { return ChoicesOf(UsedDesigns()); }

protected:
    std::shared_ptr<GameEntityRequirement> GetBasicRequirement() const override
    {
        return RequirementOf(UsedDesigns());
    }
    void SetupMissionByDesignChoice(
        MissionRigidBodyVelocity& mission, const MissionDesignChoice& choice, bool) override
    {
        const auto* single = dynamic_cast<const MissionDesignChoiceOfObjective*>(&choice);
        // A fresh objective replaces one left from an earlier setup, which would otherwise still
        // supply the title in the description.
        if (targetObjectType == TargetType::PlayerBody)
            mission.objective = NewObjective();
        else if (single && single->objective)
            mission.objective = single->objective;
        else
            Log::Warning(
                this, "{0} is not {1}, cannot set objective.", choice, "MissionDesignChoiceOfObjective");
        mission.targetObjectType = targetObjectType;
        mission.compareAngularVelocityRange = compareAngularVelocityRange;
        mission.compareMoveVelocityRange = compareMoveVelocityRange;
        mission.descriptionFormat = descriptionFormat;
        mission.isCheckRelax = isCheckRelax;
    }

private:
    GameEntityObjectiveDesigns UsedDesigns() const
    {
        return targetObjectType == TargetType::PlayerBody ? GameEntityObjectiveDesigns() : ObjectiveDesigns();
    }

    DESCRIBE(MissionRigidBodyVelocityDesign, MissionKindDesign,
        (targetObjectType, targetObjectiveDesign, descriptionFormat, compareAngularVelocityRange,
            isCheckRelax, compareMoveVelocityRange))
};

}
