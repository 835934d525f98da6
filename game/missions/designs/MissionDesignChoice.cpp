/*
 * Combines the candidate objectives of several designs into complete mission choices, each with
 * one objective per design and a combined score. The builder takes the designs in order and hands
 * one growing list to the filling step, which seeds it from the first design and multiplies it by
 * the candidates of each later one. Position in a choice therefore matches position among the
 * designs, and reading by index relies on that.
 */
#include "game/missions/designs/MissionDesignChoice.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"

namespace game {

const MissionDesignChoices MissionDesignChoice::sharedSingleChoiceList{
    std::make_shared<MissionDesignChoice>()};
// Lookups return a reference, so the fallback has to be an object that outlives the call.
const std::shared_ptr<GameEntityObjective> MissionDesignChoiceOfObjectives::invalidObjective =
    std::make_shared<GameEntityObjective>();

MissionDesignChoices MissionDesignChoiceOfObjectives::CreateFromObjectiveDesigns(
    const GameEntityObjectiveDesigns& objectiveDesigns)
{
    MissionDesignChoices choices;
    for (const auto& design : objectiveDesigns)
        FillChoicesOfObjectives(choices, design.get());
    return choices;
}

void MissionDesignChoiceOfObjectives::FillChoicesOfObjectives(
    MissionDesignChoices& choices, const GameEntityObjectiveDesign* objectiveDesign)
{
    ScoredObjectives candidates =
        objectiveDesign ? objectiveDesign->CreateAllValidObjectives() : ScoredObjectives();
    // A design without candidates still contributes one default entry. Otherwise later objectives
    // would move up an index, or the list would stay empty.
    if (candidates.empty())
        candidates.emplace_back();
    if (choices.empty()) {
        for (const ScoredObjective& candidate : candidates)
            choices.push_back(std::make_shared<MissionDesignChoiceOfObjectives>(candidate));
        return;
    }
    // The count is taken before the loop, so clones appended here are not extended a second time.
    // Choices A, B with candidates x, y, z become Ax, Bx, Ay, Az, By, Bz, less the clones skipped
    // for repeating an objective.
    for (size_t i = 0, count = choices.size(); i < count; ++i) {
        auto* choice = dynamic_cast<MissionDesignChoiceOfObjectives*>(choices[i].get());
        if (!choice)
            continue;
        for (const ScoredObjective& candidate : std::span(candidates).subspan(1)) {
            if (choice->ExistsSameObjective(candidate.objective.get()))
                continue;
            auto extended = choice->Clone();
            extended->AddScoredObjective(candidate);
            choices.push_back(std::move(extended));
        }
        // This comes after the cloning, since clones must copy the choice before it holds an
        // objective of this design.
        choice->AddScoredObjective(candidates.front());
    }
}

void MissionDesignChoiceOfObjectives::AddScoredObjective(const ScoredObjective& scored)
{
    objectives.push_back(scored.objective);
    // Scores multiply from 1, so 0.5 and 0.8 give 0.4, and a single 0 makes the whole choice 0.
    score *= scored.score;
}

bool MissionDesignChoiceOfObjectives::ExistsSameObjective(const GameEntityObjective* objective) const
{
    return std::ranges::any_of(
        objectives, [&](const auto& held) { return held && held->IsSameAndNotNullAs(objective); });
}

std::shared_ptr<MissionDesignChoiceOfObjectives> MissionDesignChoiceOfObjectives::Clone() const
{
    return std::make_shared<MissionDesignChoiceOfObjectives>(*this);
}

const std::shared_ptr<GameEntityObjective>& MissionDesignChoiceOfObjectives::GetObjectiveAt(int index) const
{
    return index >= 0 && index < std::ssize(objectives) && objectives[index] ? objectives[index]
                                                                             : invalidObjective;
}

}
