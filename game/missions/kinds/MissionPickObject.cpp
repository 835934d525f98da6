/*
 * Turns pickups of a prop into mission progress: either how often it was picked up, or simply
 * whether it has been picked now. While enabled, the mission listens to the players' pickers, and
 * the handler raises a counter that progress and description read. The conflict check walks the
 * earlier missions and stops at the first demand that cannot be met together with this one. The
 * design class at the end copies its settings into a mission once an objective has been chosen.
 */
#include "game/missions/kinds/MissionPickObject.h"
#include "game/missions/Wording.h"
#include "game/missions/kinds/MissionOffsetBetween.h"
#include "game/player/Players.h"
#include "game/player/hands/PlayerObjectsPicker.h"

namespace game {

std::string MissionPickObject::Description() const
{
    // The count shown is capped: with a target of 3 and 5 pickups it reads 3, while pickTimes
    // itself goes on rising.
    return Filled(
        descriptionFormat, TitleOf(pickObjective), targetPickTimes, std::min(pickTimes, targetPickTimes));
}

void MissionPickObject::OnEnable()
{
    for (const Player* player : Players::Instances())
        if (player && player->ObjectsPicker())
            player->ObjectsPicker()->Picked.Add(this, &MissionPickObject::HandleObjectPicked);
}

void MissionPickObject::OnDisable()
{
    for (const Player* player : Players::Instances())
        if (player && player->ObjectsPicker())
            player->ObjectsPicker()->Picked.Remove(this, &MissionPickObject::HandleObjectPicked);
}

void MissionPickObject::HandleObjectPicked(PlayerObjectPicker*, GameEntity* gameEntity)
{
    // The null check matters: without it, a pickup reported with no entity would match an
    // objective that has no achiever.
    if (gameEntity && gameEntity == AchieverOf(pickObjective))
        ++pickTimes;
}

float MissionPickObject::CalculateMissionCompleteProgress()
{
    // When counting, 1 pickup of 3 gives a third. Otherwise the bool becomes 0 or 1, so the
    // progress drops again once HasPicked turns false.
    return countPickTimes ? InverseLerp(0, targetPickTimes, pickTimes)
                          : pickObjective && pickObjective->HasPicked();
}

bool MissionPickObject::CheckConfliction(const List& prevMissions)
{
    constexpr size_t hands = 2;
    if (countPickTimes)
        return false;
    // Starts with this mission's own prop and gains only props not yet in it. Cup, cup and book
    // make two entries and fit two hands; a lamp after them makes three, a conflict.
    GameEntityObjectives held{pickObjective};
    for (const Mission* prev : prevMissions) {
        if (const auto* offset = prev->As<MissionOffsetBetween>();
            offset && MissionOffsetBetween::HasConflictBetweenOffsetAndPick(*offset, *this))
        {
            if (logInfo)
                Log::Info(this, "{0} conflict with prev offset mission {1}.", *this, offset);
            return true;
        }
        const auto* pick = prev->As<MissionPickObject>();
        if (pick && std::ranges::none_of(held, [&](const auto& other) {
                return NameOneProp(other, pick->pickObjective);
            }))
            held.push_back(pick->pickObjective);
        if (held.size() > hands) {
            Log::Info(
                this, "{0} conflict with prev pick missions. Unique pick objectives = {1}.", *this, held);
            return true;
        }
    }
    return false;
}

class MissionPickObjectDesign : public MissionKindDesign<MissionPickObject>
{
public:
    std::shared_ptr<GameEntityObjectiveDesign> pickObjectiveDesign = NewObjectiveDesign();
    LocalizedText descriptionFormat;
    bool countPickTimes = false;
    int targetPickTimes = 3;

    MissionPickObjectDesign() : MissionKindDesign(&descriptionFormat, {&pickObjectiveDesign}) {}

    std::string Description() const override { return {}; }
    std::vector<std::string> GetBonusToStringForStoryTextParams() const override
    {
        return {ToText(targetPickTimes), "__"};
    }

protected:
    void SetupMissionByDesignChoice(
        MissionPickObject& mission, const MissionDesignChoice& choice, bool) override
    {
        const auto objective = ChosenObjective(mission, choice);
        if (!objective)
            return;
        mission.pickObjective = objective;
        mission.descriptionFormat = descriptionFormat;
        mission.countPickTimes = countPickTimes;
        mission.targetPickTimes = targetPickTimes;
    }

    DESCRIBE(MissionPickObjectDesign, MissionKindDesign,
        (pickObjectiveDesign, descriptionFormat, countPickTimes, targetPickTimes))
};

}
