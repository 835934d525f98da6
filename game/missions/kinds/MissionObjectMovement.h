/*
 * Declares a mission whose progress is the length its target has travelled so far. OnEnable starts
 * the routine that raises currentValue, and OnDisable stops it and sets the value back to 0, so
 * the next enabling counts from nothing. Progress uses the exact value, while the text and the
 * digest use ShownValue.
 */
#pragma once
#include "game/missions/Wording.h"
#include "game/missions/kinds/MissionKindDesign.h"

namespace game {

class PlayerObjectPicker;

/// Asks to move a prop so far in a certain way: carried, dragged, kicked, or while he sleeps.
class MissionObjectMovement : public Mission
{
public:
    // CheckHasMetCondition has a case for each of these, and a value without one would never be
    // met. DESCRIBE_ENUM below lists them too.
    enum class ConditionType
    {
        None = 0,
        Picked = 1,
        DragByHand = 2,
        KickByFoot = 3,
        PlayerExhausted = 10,
        DragEmptyHand = 11
    };
    struct ConditionConfig
    {
        ConditionType condition = ConditionType::None;
        float notMetDelay = 0.1f; ///< Seconds for which movement still counts after the condition last held.

        DESCRIBE(ConditionConfig, void, (condition, notMetDelay))
    };

    std::shared_ptr<GameEntityObjective> objective = NewObjective();
    ConditionType condition = ConditionType::None;
    std::vector<ConditionConfig> conditionConfigs;
    float maxValidDeltaDistance = 1; ///< A longer way between two samples is a teleport.
    float targetValue = 5;
    LocalizedText descriptionFormat; ///< {1} is the way to go, {2} the way gone.
    bool floorCurrentValueInDescription = false;
    // Together with maxValidDeltaDistance this bounds the speed that counts: 1 in 0.1 seconds is
    // about 10 a second, and anything faster adds nothing.
    float updateInterval = 0.1f;
    bool logInfo = false;

    bool CheckHasMetCondition(GameEntity* gameEntity) const;
    const ConditionConfig* GetConditionConfig(ConditionType type) const
    {
        // The first entry wins if a type is listed twice. The pointer goes into the vector, so it
        // must not outlive a change of conditionConfigs. Sample takes null as no delay at all.
        const auto found = std::ranges::find(conditionConfigs, type, &ConditionConfig::condition);
        return found == conditionConfigs.end() ? nullptr : &*found;
    }
    static PlayerObjectPicker* FindPlayerObjectPickerByHandEntity(const GameEntity* hand);

    bool IsAccumulativeProgress() const override { return true; }
    bool CanConflictWithOtherMissions() const override { return false; }
    std::string Description() const override
    {
        return Filled(descriptionFormat, TitleOf(objective), targetValue, ShownValue());
    }
    std::vector<LocalizedText> GetAllLocalizedTexts() const override { return {descriptionFormat}; }

    void OnEnable() override { RestartRoutine("UpdateMovement", UpdateMovement()); }
    void OnDisable() override
    {
        StopRoutine("UpdateMovement");
        currentValue = 0;
    }

protected:
    float CalculateMissionCompleteProgress() override { return InverseLerp(0, targetValue, currentValue); }
    GameEntityObjectives GetObjectives() const override { return {objective}; }
    // With flooring, a step from 2.1 to 2.9 leaves the digest the same, as the text still says 2.
    size_t DigestOfDetails() const override { return Digest(ShownValue()); }

private:
    /// The last sample of a way that still counts.
    struct ObjectMovementInfoCache
    {
        Ref<GameEntity> target;
        // When the condition itself last held, not when movement last counted.
        float lastMetConditionTime = -999;
        Vec3 lastPosition;
    };

    float ShownValue() const { return floorCurrentValueInDescription ? Floor(currentValue) : currentValue; }
    GameEntity* WavingHand(GameEntity* last) const;
    Routine UpdateMovement();
    void Sample(GameEntity& target, std::optional<ObjectMovementInfoCache>& last);

    float currentValue = 0;
    mutable bool hasWarned = false;

    DESCRIBE(MissionObjectMovement, Mission,
        (objective, condition, conditionConfigs, maxValidDeltaDistance, targetValue, descriptionFormat,
            floorCurrentValueInDescription, updateInterval, logInfo))
};
DESCRIBE_ENUM(MissionObjectMovement::ConditionType, None, Picked, DragByHand, KickByFoot, PlayerExhausted,
    DragEmptyHand)

}
