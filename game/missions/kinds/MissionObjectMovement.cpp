/*
 * Adds up how far a prop, or a player's hand, travels while a condition holds, until the target
 * length is reached. UpdateMovement wakes after each interval, looks up the target anew and hands
 * it to Sample, which measures from the sample before. That sample lives in the routine itself, so
 * a restarted routine begins without one. CheckHasMetCondition judges the condition, and
 * WavingHand uses the same check to choose which hand to follow. The design class at the end
 * copies its settings into a mission.
 */
#include "game/missions/kinds/MissionObjectMovement.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/player/Players.h"
#include "game/player/hands/PlayerObjectsPicker.h"

namespace game {

namespace {

/// The first player whose hands pass the test, or none.
template<class Test>
Player* FindByHands(const Test& test)
{
    // Players without a picker are passed over, so callers may use ObjectsPicker() of the result
    // unchecked.
    for (Player* player : Players::Instances())
        if (player && player->ObjectsPicker() && test(*player->ObjectsPicker()))
            return player;
    return nullptr;
}

}

PlayerObjectPicker* MissionObjectMovement::FindPlayerObjectPickerByHandEntity(const GameEntity* hand)
{
    // FindByHands gives back only the player, so the same lookup runs again on his hands to get
    // the picker.
    const Player* player =
        FindByHands([&](const PlayerObjectsPicker& hands) { return hands.FindPickerByHandGameEntity(hand); });
    return player ? player->ObjectsPicker()->FindPickerByHandGameEntity(hand) : nullptr;
}

bool MissionObjectMovement::CheckHasMetCondition(GameEntity* gameEntity) const
{
    // Without an entity even None is not met.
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
        // The target may be a part of a player's body or a prop he holds, so the owner is asked
        // for first and the holder second.
        const Player* player = Players::FindPlayerEntityOwner(gameEntity);
        if (!player)
            player =
                FindByHands([&](const PlayerObjectsPicker& hands) { return hands.HasPicked(gameEntity); });
        return player && player->IsExhausted();
    }
    case ConditionType::DragEmptyHand:
        if (const PlayerObjectPicker* hand = FindPlayerObjectPickerByHandEntity(gameEntity))
            return hand->HasDirAction() && !hand->PickedRigidbody();
        // The flag is set with the first warning, else this would be logged again at each sample.
        if (!std::exchange(hasWarned, true))
            Log::Warning(this,
                "{0} is not Player's hand! {1} won't work. Give it player/parts/hand_right, or take another "
                "condition.",
                gameEntity, condition);
    }
    return false;
}

// Nobody sees which is the right one, and the way of a hand goes on a little after the player has let go.
GameEntity* MissionObjectMovement::WavingHand(GameEntity* last) const
{
    // The hand followed so far goes first, since Sample drops its last position whenever the
    // target changes.
    if (CheckHasMetCondition(last))
        return last;
    GameEntity* named = AchieverOf(objective);
    const Player* player = FindByHands(
        [&](const PlayerObjectsPicker& hands) { return hands.FindPickerByHandGameEntity(named); });
    if (player)
        for (const PlayerObjectPicker* hand : player->ObjectsPicker()->ObjectPickers())
            if (hand && CheckHasMetCondition(hand->HandGameEntity()))
                return hand->HandGameEntity();
    // No hand waves now. Staying with the last one lets Sample go on counting it for notMetDelay.
    return last ? last : named;
}

Routine MissionObjectMovement::UpdateMovement()
{
    std::optional<ObjectMovementInfoCache> last;
    while (currentValue < targetValue) {
        co_await Seconds(updateInterval);
        if (GameEntity* target = condition == ConditionType::DragEmptyHand
                ? WavingHand(last ? last->target.Get() : nullptr)
                : AchieverOf(objective))
            Sample(*target, last);
    }
}

void MissionObjectMovement::Sample(GameEntity& target, std::optional<ObjectMovementInfoCache>& last)
{
    if (last && last->target != &target)
        last.reset();
    const ConditionConfig* config = GetConditionConfig(condition);
    const bool isMet = CheckHasMetCondition(&target);
    // With notMetDelay 0.1 and the condition last met at 10.00, a sample at 10.08 still counts and
    // one at 10.12 does not. Without a sample before, the condition must hold now.
    const bool counts =
        isMet || (last && Time::Now() - last->lastMetConditionTime <= (config ? config->notMetDelay : 0));
    if (logInfo)
        Log::Info(this, "{0} isValid = {1}, hasMetConditionNow = {2}", target, counts, isMet);
    // Dropping the sample keeps the way gone meanwhile from being added once the condition holds
    // again.
    if (!counts)
        return last.reset();
    const Rigidbody* heaviest = target.PhysicsInfo().GetRigidbodyWithMaxMass();
    const Vec3 position = heaviest ? heaviest->Position() : target.transform->Position();
    // The first sample adds 0 and only marks the start. A jump of maxValidDeltaDistance or more
    // adds nothing, yet its end is stored below, so counting goes on from there.
    if (const float way = last ? Distance(position, last->lastPosition) : 0; way < maxValidDeltaDistance)
        currentValue = std::min(currentValue + way, targetValue);
    // The old time is carried over while the condition is not met, so the delay cannot renew
    // itself. The last sample exists in that case, since counts would be false without it.
    last = {&target, isMet ? Time::Now() : last->lastMetConditionTime, position};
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
