#pragma once
#include "game/missions/kinds/MissionKindDesign.h"
#include "game/missions/kinds/MissionOffsetBetweenRelativeLocation.h"
#include "game/missions/kinds/SteadyPlace.h"

namespace game {

class MissionPickObject;

/// Asks to bring one prop near another, away from it or high above it, and perhaps to a certain side of it.
class MissionOffsetBetween : public Mission
{
public:
    using OffsetType = MissionOffsetType;
    using LocationType = MissionOffsetBetweenRelativeLocation::LocationType;
    /// Seconds over which the exact distance may be worked out.
    static constexpr float delayDistanceCalcMaxWaitTime = 0.3f;

    struct OffsetTarget
    {
        std::shared_ptr<GameEntityObjective> objective = NewObjective();

        DESCRIBE(OffsetTarget, void, (objective))
    };

    /// How a prop lay, to tell whether it has moved since.
    class GameEntityPhysicsSnapshot
    {
    public:
        static constexpr float MaxPositionAxisOffset = 0.001f;
        static constexpr float MaxRotationDeltaAngle = 0.01f;

        void Take(GameEntity* gameEntity);
        bool IsIdenticalTo(GameEntity* gameEntity, bool logInfo) const;
        static bool IsOffsetTooLarge(Vec3 offset);

    private:
        std::vector<Vec3> rigidbodyPositions;
        std::vector<Quat> rigidbodyRotations;
        Bounds colliderBounds;
        Ref<GameEntity> owner;
    };

    OffsetTarget xTarget, yTarget;
    OffsetType offsetType = OffsetType::Distance;
    SimpleNumberCompareMethod compareMethod = SimpleNumberCompareMethod::LessOrEqual;
    float compareValue = 0;
    float errorRange = 0.2f;
    float progressRange = 0.8f;
    MissionOffsetBetweenRelativeLocation relativeLocation;
    float relativeLocationWeight = 0.5f; ///< The share of the progress that the location earns.
    LocalizedText descriptionFormat;     ///< {2} is the compare value.
    bool logInfo = false;

    float OffsetValueToMissionProgress(float offsetValue) const
    {
        return MissionFloatComparer::GetMissionProgress(
            compareMethod, offsetValue, compareValue, errorRange, progressRange);
    }
    /// How far apart two props can get that are bound to be in one place; none for any others.
    static std::optional<float> CompareObjectives(const OffsetTarget& a, const OffsetTarget& b);
    /// Whether holding the prop keeps a part of his body too near it.
    static bool HasConflictBetweenOffsetAndPick(
        const MissionOffsetBetween& missionOffset, const MissionPickObject& missionPick);

    bool IsAccumulativeProgress() const override { return false; }
    std::string Description() const override;
    std::vector<LocalizedText> GetAllLocalizedTexts() const override { return {descriptionFormat}; }
    void ResetProgress() override;

    void OnEnable() override { RestartRoutine("Measure", LoopCalculateMissionCompleteProgress()); }
    void OnFrame() override;
    void OnDisable() override;

protected:
    float CalculateMissionCompleteProgress() override { return delayedProgress; }
    GameEntityObjectives GetObjectives() const override { return {xTarget.objective, yTarget.objective}; }
    bool CheckConfliction(const List& prevMissions) override;

private:
    /// The card has brought a chair for him, but any other of its kind does as well.
    void CountTwinBeside();
    Routine LoopCalculateMissionCompleteProgress();
    Routine Measure(Ref<GameEntity> x, Ref<GameEntity> y);
    /// None where only the colliders themselves can tell.
    std::optional<float> ProgressByBounds(const Bounds& x, const Bounds& y) const;
    bool ConflictsWith(const MissionOffsetBetween& prev) const;
    bool RangeConflictsWith(const MissionOffsetBetween& prev, bool isCrosswise, float slack) const;

    float delayedSqrDistance = 0;
    float delayedProgress = 0;
    GameEntityPhysicsSnapshot xPhysicsSnapshot, yPhysicsSnapshot;
    float snapshotProgress = 0;
    SteadyPlace steadyPlace{this};
    bool hasLeftTwins = false;

    DESCRIBE(MissionOffsetBetween, Mission,
        (xTarget, yTarget, offsetType, compareMethod, compareValue, errorRange, progressRange,
            relativeLocation, relativeLocationWeight, descriptionFormat, logInfo))
};

}
