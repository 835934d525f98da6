/*
 * Gives the designs their common steps: from objective designs to a requirement and a list of
 * choices, and from a choice back to its objective.
 */
#include "game/missions/kinds/MissionKindDesign.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/missions/objectives/GameEntityObjectiveTextFormater.h"

namespace game {

std::shared_ptr<GameEntityObjectiveDesign> NewObjectiveDesign()
{
    return std::make_shared<GameEntityObjectiveDesign>();
}

std::string TitleOf(const std::shared_ptr<GameEntityObjective>& objective)
{
    return GameEntityObjectiveTextFormater::Instance()->ToStringForMissionDescription(objective.get());
}

std::shared_ptr<GameEntityRequirement> RequirementOf(const GameEntityObjectiveDesigns& designs)
{
    if (designs.empty())
        return nullptr;
    // Empty entries are skipped, so designs that are all null give an empty list and not null.
    auto every = std::make_shared<GameEntityRequirementList>();
    for (const auto& design : designs)
        if (design)
            every->Add(design->BasicRequirement());
    return every;
}

MissionDesignChoices ChoicesOf(const GameEntityObjectiveDesigns& designs)
{
    if (designs.empty())
        return MissionDesignChoice::sharedSingleChoiceList;
    if (designs.size() > 1)
        return MissionDesignChoiceOfObjectives::CreateFromObjectiveDesigns(designs);
    // A single design that is null offers no choice at all, unlike an empty list, which offers the
    // shared plain one.
    return designs[0] ? designs[0]->GetAllValidDesignChoiceOfObjectives() : MissionDesignChoices();
}

std::shared_ptr<GameEntityObjective> ChosenObjective(
    const Mission& mission, const MissionDesignChoice& choice)
{
    // The cast fails for a choice of several objectives, which therefore ends in the warning, as
    // does a choice whose objective is null.
    if (const auto* single = dynamic_cast<const MissionDesignChoiceOfObjective*>(&choice);
        single && single->objective)
        return single->objective;
    WarnOfFailedSetup(mission, choice);
    return nullptr;
}

void WarnOfFailedSetup(const Mission& mission, const MissionDesignChoice& choice)
{
    Log::Warning(&mission, "Setup failed: mission = {0}, designChoice = {1}", mission, choice);
}

}
