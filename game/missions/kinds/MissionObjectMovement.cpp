#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/missions/Wording.h"
#include "game/missions/kinds/MissionKindDesign.h"
#include "game/player/Players.h"
#include "game/player/hands/PlayerObjectsPicker.h"

namespace game {

namespace {

/// The first player whose hands pass the test, or none.
template<class Test>
Player* FindByHands(const Test& test)
{
    for (Player* player : Players::Instances())
        if (player && player->ObjectsPicker() && test(*player->ObjectsPicker()))
            return player;
    return nullptr;
}

}

/// Asks to move a prop so far in a certain way: carried, dragged, kicked, or while he sleeps.
class MissionObjectMovement : public Mission
{
public:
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
    float updateInterval = 0.1f;
    bool logInfo = false;

    bool CheckHasMetCondition(GameEntity* gameEntity) const;
    const ConditionConfig* GetConditionConfig(ConditionType type) const
    {
        const auto found = std::ranges::find(conditionConfigs, type, &ConditionConfig::condition);
        return found == conditionConfigs.end() ? nullptr : &*found;
    }
    static PlayerObjectPicker* FindPlayerObjectPickerByHandEntity(const GameEntity* hand)
    {
        const Player* player = FindByHands(
            [&](const PlayerObjectsPicker& hands) { return hands.FindPickerByHandGameEntity(hand); });
        return player ? player->ObjectsPicker()->FindPickerByHandGameEntity(hand) : nullptr;
    }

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
    size_t DigestOfDetails() const override { return Digest(ShownValue()); }

private:
    /// The last sample of a way that still counts.
    struct ObjectMovementInfoCache
    {
        float lastMetConditionTime = -999;
        Vec3 lastPosition;
    };

    float ShownValue() const { return floorCurrentValueInDescription ? Floor(currentValue) : currentValue; }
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

bool MissionObjectMovement::CheckHasMetCondition(GameEntity* gameEntity) const
{
    if (!gameEntity)
        return false;
    switch (condition) {
    case ConditionType::None:
        return true;
    case ConditionType::Picked:
        return gameEntity->PlayerInteractions().HasPicked();
    case ConditionType::DragByHand: {
        const Player* player =
            FindByHands([&](const PlayerObjectsPicker& hands) { return hands.HasPicked(gameEntity); });
        // Whoever crawls about with it drags it too.
        return player &&
            (player->ObjectsPicker()->IsDragging(gameEntity) || player->InState(PlayerStateTypes::Dashing));
    }
    case ConditionType::KickByFoot:
        return gameEntity->PlayerInteractions().IsBeingKicked();
    case ConditionType::PlayerExhausted: {
        const Player* player = Players::FindPlayerEntityOwner(gameEntity);
        if (!player)
            player =
                FindByHands([&](const PlayerObjectsPicker& hands) { return hands.HasPicked(gameEntity); });
        return player && player->IsExhausted();
    }
    case ConditionType::DragEmptyHand:
        if (const PlayerObjectPicker* hand = FindPlayerObjectPickerByHandEntity(gameEntity))
            return hand->HasDirAction() && !hand->PickedRigidbody();
        if (!std::exchange(hasWarned, true))
            Log::Warning(this,
                "{0} is not Player's hand! {1} won't work. Give it player/parts/hand_right, or take another "
                "condition.",
                gameEntity, condition);
    }
    return false;
}

Routine MissionObjectMovement::UpdateMovement()
{
    std::optional<ObjectMovementInfoCache> last;
    while (currentValue < targetValue) {
        co_await Seconds(updateInterval);
        if (GameEntity* target = AchieverOf(objective))
            Sample(*target, last);
    }
}

void MissionObjectMovement::Sample(GameEntity& target, std::optional<ObjectMovementInfoCache>& last)
{
    const ConditionConfig* config = GetConditionConfig(condition);
    const bool isMet = CheckHasMetCondition(&target);
    const bool counts =
        isMet || (last && Time::Now() - last->lastMetConditionTime <= (config ? config->notMetDelay : 0));
    if (logInfo)
        Log::Info(this, "{0} isValid = {1}, hasMetConditionNow = {2}", target, counts, isMet);
    if (!counts)
        return last.reset();
    const Rigidbody* heaviest = target.PhysicsInfo().GetRigidbodyWithMaxMass();
    const Vec3 position = heaviest ? heaviest->Position() : target.transform->Position();
    if (const float way = last ? Distance(position, last->lastPosition) : 0; way < maxValidDeltaDistance)
        currentValue = std::min(currentValue + way, targetValue);
    last = {isMet ? Time::Now() : last->lastMetConditionTime, position};
}

class MissionObjectMovementDesign : public MissionKindDesign<MissionObjectMovement>
{
public:
    std::shared_ptr<GameEntityObjectiveDesign> objectiveDesign = NewObjectiveDesign();
    MissionObjectMovement::ConditionType condition = MissionObjectMovement::ConditionType::None;
    float targetValue = 5;
    LocalizedText descriptionFormat;
    bool floorCurrentValueInDescription = false;

    MissionObjectMovementDesign() : MissionKindDesign(&descriptionFormat, {&objectiveDesign}) {}

    std::vector<std::string> GetBonusToStringForStoryTextParams() const override
    {
        return {ToText(targetValue), "__"};
    }

protected:
    void SetupMissionByDesignChoice(
        MissionObjectMovement& mission, const MissionDesignChoice& choice, bool) override
    {
        const auto objective = ChosenObjective(mission, choice);
        if (!objective)
            return;
        mission.objective = objective;
        mission.condition = condition;
        mission.targetValue = targetValue;
        mission.descriptionFormat = descriptionFormat;
        mission.floorCurrentValueInDescription = floorCurrentValueInDescription;
    }

    DESCRIBE(MissionObjectMovementDesign, MissionKindDesign,
        (objectiveDesign, condition, targetValue, descriptionFormat, floorCurrentValueInDescription))
};

}
