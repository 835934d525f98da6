/*
 * Resolves which prop an objective stands for. It holds a prop itself or points to an objective of
 * another mission, given directly or by a relative place in the scene tree; InitializeByMission
 * has to turn such a place into a mission before the link can be followed. Origin walks the links
 * to their end and AchieverEntity takes the prop from there, on which picking, comparison and
 * titles rely. The prop is looked up anew for each question, so a change at the origin shows at
 * once.
 */
#include "game/missions/objectives/GameEntityObjective.h"
#include "game/entities/GameEntity.h"
#include "game/missions/MissionComposite.h"
#include "game/missions/Wording.h"
#include "game/missions/objectives/GameEntityObjectiveTextFormater.h"
#include "game/player/Players.h"
#include "game/player/hands/PlayerObjectsPicker.h"

namespace game {

GameEntityObjective::GameEntityObjective(GameEntity* entity, LocalizedText hint)
    : hint(std::move(hint)), instance(entity)
{}

GameEntityObjective::GameEntityObjective(
    int depthAbove, int indexAhead, int indexInSource, LocalizedText hint)
    : hint(std::move(hint)),
      objectiveIndexInSource(indexInSource),
      sourceMissionDepthAbove(depthAbove),
      sourceMissionIndexAhead(indexAhead)
{}

GameEntityObjective::GameEntityObjective(Mission* sourceMission, int indexInSource, LocalizedText hint)
    : hint(std::move(hint)), sourceMission(sourceMission), objectiveIndexInSource(indexInSource)
{}

void GameEntityObjective::InitializeByMission(const Mission* mission)
{
    // Without a relative place there is nothing to find, and a source mission given directly
    // stays.
    if (!mission || (sourceMissionIndexAhead < 1 && sourceMissionDepthAbove < 1))
        return;
    SceneObject* source = mission->object;
    for (int step = 1; step <= sourceMissionDepthAbove; ++step) {
        // With too few parents the climb ends at the topmost object, and the search goes on from
        // there.
        if (!source->Parent()) {
            Log::Warning(mission, "No more parent above. current depth step = {0}, depthAbove = {1}", step,
                sourceMissionDepthAbove);
            break;
        }
        source = source->Parent();
    }
    // Counts back among the siblings of the object reached: from sibling index 4, 1 ahead is child
    // 3. If there is no such sibling, `source` stays, and the mission is looked for on that
    // object.
    if (sourceMissionIndexAhead > 0) {
        if (!source->Parent())
            Log::Warning(mission, "Parent is null. Cannot get source mission with IndexAhead {0}",
                sourceMissionIndexAhead);
        else if (const int index = source->SiblingIndex() - sourceMissionIndexAhead; index < 0)
            Log::Warning(mission, "Source mission sibling index ({0}) out of range. Initialize mission = {1}",
                index, mission);
        else
            source = source->Parent()->Child(index);
    }
    sourceMission = source->Get<Mission>();
    if (!sourceMission)
        Log::Warning(mission, "Failed to get source mission from transform {0}. Initialize mission = {1}",
            source, mission);
}

GameEntityObjective::Type GameEntityObjective::ObjectiveType() const
{
    // The relative place counts too, so that an objective whose source isn't found yet isn't taken
    // for one with its own prop.
    return sourceMission || sourceMissionDepthAbove > 0 || sourceMissionIndexAhead > 0
        ? Type::FromSourceMission
        : Type::Instance;
}

GameEntityObjective* GameEntityObjective::ObjectiveFromSourceMission() const
{
    // A missing source or an index out of range gives null quietly; only an empty entry in the
    // source's list is warned of.
    if (!sourceMission || objectiveIndexInSource < 0 ||
        objectiveIndexInSource >= std::ssize(sourceMission->Objectives()))
        return nullptr;
    GameEntityObjective* source = sourceMission->Objectives()[objectiveIndexInSource].get();
    if (!source) {
        const Ref<MissionComposite> card = sourceMission->GetAbove<MissionComposite>();
        Log::Warning(sourceMission,
            "ObjectiveFromSourceMission [{0}] from sourceMission {1} is not valid! "
            "SourceMissionParent = {2}, its children = {3}",
            "", sourceMission, card, card ? ToText(card->Missions()) : "");
    }
    return source;
}

const GameEntityObjective* GameEntityObjective::Origin() const
{
    // Floyd's cycle detection: in a circle the one that takes two steps catches up with the one that takes
    // one.
    const GameEntityObjective *fast = this, *slow = this;
    // `fast` moves in each pass and `slow` in every second one. For two objectives that point at
    // each other they meet in the third pass; one that points at itself is caught in the first.
    for (bool isSecondStep = false;; isSecondStep = !isSecondStep) {
        const GameEntityObjective* next = fast->ObjectiveFromSourceMission();
        // The end may be an objective with its own prop, or a link that can't be followed yet.
        if (!next)
            return fast;
        fast = next;
        if (isSecondStep)
            slow = slow->ObjectiveFromSourceMission();
        if (fast == slow)
            break;
    }
    // Warns once for each objective, since titles and checks may come here again and again.
    if (!std::exchange(hasWarnedOfCircle, true))
        Log::Warning(
            sourceMission, "The sources of objective {0} lead in a circle, so no prop achieves it.", *this);
    return nullptr;
}

GameEntity* GameEntityObjective::AchieverEntity() const
{
    const GameEntityObjective* origin = Origin();
    // A chain that ends at an unresolved link has no achiever, whatever its `instance` holds.
    return origin && origin->ObjectiveType() == Type::Instance ? origin->instance.Get() : nullptr;
}

bool GameEntityObjective::HasPicked() const
{
    const GameEntity* achiever = AchieverEntity();
    return achiever && std::ranges::any_of(Players::Instances(), [&](const Player* player) {
        return player && player->ObjectsPicker() && player->ObjectsPicker()->HasPicked(achiever);
    });
}

bool GameEntityObjective::IsSameAndNotNullAs(const GameEntityObjective* otherObjective) const
{
    const GameEntity* achiever = AchieverEntity();
    // Two objectives that both have no prop yet don't count as the same.
    return achiever && otherObjective && achiever == otherObjective->AchieverEntity();
}

bool GameEntityObjective::ObjectivesCanBeAchievedByUniqueEntities(
    const GameEntityObjectives& objectives, bool logInfo)
{
    std::vector<const GameEntity*> achievers;
    std::string list = logInfo ? "Check NotSourceMission objectives can be achieved by unique entities:" : "";
    for (const auto& objective : objectives) {
        if (!objective || objective->ObjectiveType() != Type::Instance)
            continue;
        achievers.push_back(objective->instance);
        if (logInfo)
            list += "\n" + objective->ToString();
    }
    if (logInfo && !achievers.empty())
        Log::Info(list);
    // Sorting puts equal pointers side by side, so that comparing neighbours is enough to find a
    // duplicate.
    std::ranges::sort(achievers);
    return std::ranges::adjacent_find(achievers) == achievers.end();
}

std::string GameEntityObjective::Title() const
{
    const GameEntityObjectiveTextFormater& formater = *GameEntityObjectiveTextFormater::Instance();
    if (instance)
        return formater.FormatInstanceTitle(FormatEntityTitle(instance->Title()));
    // Origin is asked first to rule out a circle, in which the call of source->Title() below would
    // never end.
    const GameEntityObjective* source = Origin() ? ObjectiveFromSourceMission() : nullptr;
    if (!source)
        return {};
    // A known prop is named in the wording of the nearest source's hint, not this objective's own.
    // Otherwise the source's title is used, which may in turn come from its own source.
    if (const GameEntity* achiever = AchieverEntity())
        return formater.FormatInstanceTitle(source->FormatEntityTitle(achiever->Title()));
    return formater.FormatUseAchieverEntityInSourceTitle(source->Title());
}

std::string GameEntityObjective::HintText() const
{
    return instance ? Filled(hint, instance->Title()) : hint.ToString();
}

std::string GameEntityObjective::FormatEntityTitle(const std::string& entityTitle) const
{
    return hint.ToString().empty() ? entityTitle : Filled(hint, entityTitle);
}

std::string GameEntityObjective::ToString() const
{
    // A depth of 1, 0 ahead and index 2 give "oSource_102".
    if (ObjectiveType() == Type::FromSourceMission)
        return Strings::Format(
            "oSource_{0}{1}{2}", sourceMissionDepthAbove, sourceMissionIndexAhead, objectiveIndexInSource);
    return instance ? Strings::Format("oInstance_{0}_{1}", instance->Title(), instance->PropId())
                    : "oInstance_null";
}

}
