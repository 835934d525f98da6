/*
 * Runs a list of cards through the story's number rules without playing them, and gives the course
 * as text. SimulatePlay carries time, goal, energy and props from card to card, while the helpers
 * work out the energy limit and word the lines. The asset itself is only read, so each run begins
 * from the same start values.
 */
#include "game/flow/developer/TestGameLevelNumDesign.h"
#include "game/stories/StorySettings.h"
#include "game/stories/StoryTextFormatter.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignSettings.h"

namespace game {

static int MaxEnergyAt(int time, int maxTime)
{
    // Time goes in as a share from 0 to 1: 3 of 10 gives 0.3, and 12 of 10 counts as 1. Without
    // the casts 3 / 10 would be 0.
    return StoryGlobalSettings::Instance()->GetMaxEnergyPoints(
        maxTime == 0 ? 0 : Clamp01(static_cast<float>(time) / static_cast<float>(maxTime)));
}

static std::string Deed(const StoryMissionDesign& design, int energy, int gained)
{
    std::string text = StoryTextFormatter::Format(
                           design.Description(), StoryTextFormatter::CharacterNameKeyword(), energy, true) +
        " ";
    if (design.baseGoalPoints != 0) {
        text += Strings::Format("目标{0:+0;-0}", gained);
        // Shows what energy added or took: a base of 3 with 2 gained gives (-1).
        if (gained != design.baseGoalPoints)
            text += Strings::Format("({0})", gained - design.baseGoalPoints);
        text += ", ";
    }
    return design.energyPoints != 0 ? text + Strings::Format("精力{0:+0;-0}", design.energyPoints) : text;
}

std::vector<std::string> TestGameLevelNumDesign::SimulatePlay(const PlayThrough& playThrough) const
{
    std::vector<std::string> lines;
    // The limit of 2 is seen only in the closing line of a run without cards, since each card
    // works it out afresh.
    int time = 0, goal = 0, energy = startEnergyPoints, props = startPropsCount, maxEnergy = 2;
    for (const StoryMissionDesign* design : playThrough.playedMissionDesigns) {
        if (!design)
            continue;
        maxEnergy = MaxEnergyAt(time, maxClockTimePoints);
        energy = ClampEnergyPoints(energy, maxEnergy);
        const int gained = StoryMissionDesignSettings::Instance().GetGoalPointsModifiedByEnergyPoints(
            design->baseGoalPoints, energy);
        // Worded before the totals change, so that it shows the state in which the card is played.
        const std::string before = Strings::Format("[{0}/{1}] {2}\n-- Do: {3}", time + 1, maxTimePoints,
            FormatGoalEnergyPoints(goal, energy, maxEnergy), Deed(*design, energy, gained));

        // Giving energy costs as much time as taking it: +2 and -2 both move time on by 2, and 0
        // leaves it where it is.
        const int effort = std::abs(design->energyPoints);
        time += effort;
        goal = Clamp(goal + gained, 0, maxGoalPoints);
        maxEnergy = MaxEnergyAt(time, maxTimePoints);
        energy = ClampEnergyPoints(energy + design->energyPoints, maxEnergy);
        props += constantPropsReward + effort * propsRewardByDifficulty;
        lines.push_back(before +
            Strings::Format(
                "\n-- After: {0}, 物品({1})\n", FormatGoalEnergyPoints(goal, energy, maxEnergy), props));
    }
    lines.push_back("------\n" + FormatGoalEnergyPoints(goal, energy, maxEnergy));
    return lines;
}

int TestGameLevelNumDesign::ClampEnergyPoints(int energy, int maxEnergy)
{
    const int minEnergy = StoryGlobalSettings::Instance()->MinEnergyPoints();
    return energy < minEnergy ? minEnergy : std::min(energy, maxEnergy);
}

std::string TestGameLevelNumDesign::FormatGoalEnergyPoints(int goal, int energy, int maxEnergy) const
{
    return Strings::Format("目标({0}/{1}), 精力({2}/{3})", goal, maxGoalPoints, energy, maxEnergy);
}

}
