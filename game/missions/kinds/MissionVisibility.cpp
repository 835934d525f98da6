#include "engine/physics/Physics.h"
#include "engine/rendering/DebugLines.h"
#include "framework/values/Ranges.h"
#include "game/entities/GameEntity.h"
#include "game/missions/Wording.h"
#include "game/missions/kinds/MissionKindDesign.h"

namespace game {

/// Asks to hide a prop or to show it off, by the share of short rays from its centre that meet nothing.
class MissionVisibility : public Mission
{
public:
    /// A ray from the middle of the prop.
    struct DetectLine
    {
        Vec3 origin, direction;
        float length;
        bool visible; ///< It met nothing else.

        Vec3 End() const { return origin + direction * length; }
    };

    std::shared_ptr<GameEntityObjective> objective = NewObjective();
    bool checkVisible = false;
    /// Off: while the prop is gone, or in a room that he has left, the progress stays as it was.
    bool missingTargetCompletes = true;
    LocalizedText invisibleDescriptionFormat, visibleDescriptionFormat;
    // Shares of free rays.
    float minVisibilityAsVisible = 0.7f;
    float maxVisibilityAsInvisible = 0.3f;
    float minVisibilityAsOpen = 0.7f; ///< From there on, nothing of a prop that is to be hidden is.
    float propRadiusToDetectLength = 1.25f;
    // How far rays may reach beyond the prop.
    ClampRangeFloat bonusPropRadiusRangeForDetection{{0.3f, 1}}, bonusPropRadiusRangeForHiding{{0.3f, 1}};
    LayerMask hitMask{~0u};
    int ringDetectPointsCount = 8; ///< So many pitches for each of so many yaws.
    int castCountPerFixedUpdate = 8;
    int hitBufferSize = 10;
    float maxProgressPerSecond = Unlimited; ///< A whole ring of rays meets a wall at once.
    bool logInfo = false;

    const LocalizedText& DescriptionFormat(bool visible) const
    {
        return visible ? visibleDescriptionFormat : invisibleDescriptionFormat;
    }

    bool IsAccumulativeProgress() const override { return false; }
    std::string Description() const override
    {
        return Filled(DescriptionFormat(checkVisible), TitleOf(objective));
    }
    std::vector<LocalizedText> GetAllLocalizedTexts() const override
    {
        return {invisibleDescriptionFormat, visibleDescriptionFormat};
    }

    void OnEnable() override { RestartRoutine("DetectVisibility", DetectVisibility()); }
    void OnDisable() override { StopRoutine("DetectVisibility"); }

protected:
    float CalculateMissionCompleteProgress() override
    {
        return MoveToward(Progress(), lastProgress, maxProgressPerSecond * Time::Delta());
    }
    GameEntityObjectives GetObjectives() const override { return {objective}; }
    bool CheckConfliction(const List& prevMissions) override;

private:
    void BuildDetectLines();
    Routine DetectVisibility();
    Routine Detect(Ref<GameEntity> target);
    bool IsFree(GameEntity& target, const DetectLine& line);

    std::vector<DetectLine> detectLines;
    std::vector<Hit> hitBuffer;
    float lastProgress = 0;

    DESCRIBE(MissionVisibility, Mission,
        (objective, checkVisible, missingTargetCompletes, invisibleDescriptionFormat,
            visibleDescriptionFormat, minVisibilityAsVisible, maxVisibilityAsInvisible, minVisibilityAsOpen,
            propRadiusToDetectLength, bonusPropRadiusRangeForDetection, bonusPropRadiusRangeForHiding,
            hitMask, ringDetectPointsCount, castCountPerFixedUpdate, hitBufferSize, maxProgressPerSecond,
            logInfo))
};

void MissionVisibility::BuildDetectLines()
{
    ringDetectPointsCount = std::max(ringDetectPointsCount, 4);
    const float step = 360.0f / ringDetectPointsCount;
    detectLines.clear();
    for (int yaw = 0; yaw < ringDetectPointsCount; ++yaw)
        for (int pitch = 0; pitch < ringDetectPointsCount; ++pitch)
            detectLines.push_back({transform->Position(),
                Quat::Euler({pitch * step, yaw * step, 0}) * Vec3::Forward, 0.5f, !checkVisible});
    hitBuffer.resize(std::max(hitBufferSize, 1));
}

Routine MissionVisibility::DetectVisibility()
{
    lastProgress = 0;
    co_await FrameEnd();
    BuildDetectLines();
    while (true) {
        const int firstStep = Time::StepCount();
        GameEntity* target = AchieverOf(objective);
        if (target && target->object->ActiveInHierarchy())
            co_await Detect(target);
        else if (missingTargetCompletes)
            lastProgress = 1;
        if (Time::StepCount() == firstStep)
            co_await PhysicsStep();
    }
}

Routine MissionVisibility::Detect(Ref<GameEntity> target)
{
    const Bounds box = target->PhysicsInfo().GetCachedColliderBounds(true);
    const float radius = box.extents.Length();
    const ClampRangeFloat& bonus =
        checkVisible ? bonusPropRadiusRangeForDetection : bonusPropRadiusRangeForHiding;
    const float length = radius + bonus.Clamp(radius * (propRadiusToDetectLength - 1));
    int free = 0, castsInStep = 0;
    for (DetectLine& line : detectLines) {
        if (!target || !target->object->ActiveInHierarchy())
            co_return;
        line.origin = box.center;
        line.length = length;
        line.visible = IsFree(*target, line);
        free += line.visible;
        if (logInfo)
            DebugLines::Line(line.origin, line.End(), line.visible ? Color::White : Color::Gray);
        if (++castsInStep >= castCountPerFixedUpdate) {
            castsInStep = 0;
            co_await PhysicsStep();
        }
    }
    const float share = static_cast<float>(free) / static_cast<float>(detectLines.size());
    const float visibility = InverseLerp(
        maxVisibilityAsInvisible, checkVisible ? minVisibilityAsVisible : minVisibilityAsOpen, share);
    if (logInfo)
        Log::Info(this, "Lines hit = {0:p1}, Visibility = {1:p1}", share, visibility);
    lastProgress = checkVisible ? visibility : 1 - visibility;
}

bool MissionVisibility::IsFree(GameEntity& target, const DetectLine& line)
{
    const auto& own = target.PhysicsInfo().CollidersExcludingTriggers();
    const QueryOptions options{.mask = hitMask, .bothSides = true}; // What is hollow hides a prop too.
    const int count = Physics::RaycastInto(hitBuffer, line.origin, line.direction, line.length, options);
    return std::all_of(hitBuffer.begin(), hitBuffer.begin() + count,
        [&](const Hit& hit) { return std::find(own.begin(), own.end(), hit.collider) != own.end(); });
}

bool MissionVisibility::CheckConfliction(const List& prevMissions)
{
    const auto* rival = FindMission<MissionVisibility>(prevMissions, [&](const MissionVisibility& prev) {
        return prev.checkVisible != checkVisible && NameOneProp(objective, prev.objective);
    });
    if (logInfo && rival)
        Log::Info(this, "Conflict with prev {0} {1}. Same objective but different check", "MissionVisibility",
            rival);
    return rival;
}

/// Its texts are those of the mission's template.
class MissionVisibilityDesign : public MissionKindDesign<MissionVisibility>
{
public:
    std::shared_ptr<GameEntityObjectiveDesign> objectiveDesign = NewObjectiveDesign();
    bool checkVisible = false;

    MissionVisibilityDesign() : MissionKindDesign(&noText, {&objectiveDesign}) {}

    using MissionKindDesign::DescriptionFormat;
    void DescriptionFormat(const LocalizedText& value) override
    {
        if (value.IsValid())
            Log::Info(this, "MissionVisibilityDesign doesn't support override description!");
    }

protected:
    const LocalizedText& DefaultFormat(const MissionVisibility& kind) const override
    {
        return kind.DescriptionFormat(checkVisible);
    }
    void SetupMissionByDesignChoice(
        MissionVisibility& mission, const MissionDesignChoice& choice, bool) override
    {
        if (const auto objective = ChosenObjective(mission, choice)) {
            mission.objective = objective;
            mission.checkVisible = checkVisible;
        }
    }

private:
    LocalizedText noText;

    DESCRIBE(MissionVisibilityDesign, MissionKindDesign, (objectiveDesign, checkVisible))
};

}
