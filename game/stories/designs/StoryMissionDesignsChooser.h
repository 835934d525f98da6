#pragma once
#include "game/Game.h"

namespace game {

class StoryMissionDesign;

/// Sorts the cards of one deal into chores and others, and leaves out those whose turn hasn't come.
class StoryMissionDesignsChooser
{
public:
    /// A card, with what the deal asks about it.
    struct PriorityDesign
    {
        Ref<StoryMissionDesign> design;
        int priority = 0; ///< Lower ones first.
        Id128 randomGuid;
        bool isPlayable = false, isUnlocked = false;
        int playTimes = 0;

        bool ComesBefore(const PriorityDesign& other) const;
    };

    bool excludeMissionsWithMorePlayTimes = true; ///< No card comes back until all have been played as often.
    bool logInfo = false;

    void AddDesign(StoryMissionDesign* storyDesign);
    /// After all have been added.
    void Prepare();
    bool IsPriorityDesignAvailable(const PriorityDesign& priorityDesign) const;

    // None when there is no such card left.
    StoryMissionDesign* PopGoalDesign() { return Pop(goalPriorityDesigns); }
    StoryMissionDesign* PopNotGoalDesign() { return Pop(notGoalPriorityDesigns); }
    int AvailableDesignsCount() const;
    float GoalDeisignsPercentage() const;

private:
    static StoryMissionDesign* Pop(std::vector<PriorityDesign>& designs);

    std::vector<PriorityDesign> goalPriorityDesigns, notGoalPriorityDesigns;
    int minMissionPlayTimes = INT_MAX;
    bool hasPlayableDesign = false, hasUnlockedDesign = false;
};

}
