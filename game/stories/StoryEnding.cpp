/*
 * Decides when endings and timed cards are offered. An ending turns goal points, or time in one
 * case, into progress and is unlocked at 1; a timed card compares the current story's time with
 * its trigger and looks for earlier plays.
 */
#include "game/stories/StoryEnding.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignPlayHistory.h"
#include "game/stories/play/EndingShow.h"

namespace game {

bool StoryEventBase::MissionIsUnlockedAndPlayable() const
{
    return missionDesign && missionDesign->locker.GetIsUnlockedInStory(TempGameData::CurrentStory()) &&
        missionDesign->Playable();
}

StoryEnding::StoryEnding() : endingShow(std::make_shared<EndingShow>()) {}

std::string StoryEnding::Title() const { return missionDesign ? missionDesign->Description() : ""; }

float StoryEnding::GetUnlockProgressForStory(Story* story) const
{
    if (!story)
        return 0;
    const float goal = story->Points().Goal(), target = targetGoalPoints;
    switch (goalPointsCompareMethod) {
    case SimpleNumberCompareMethod::GreaterOrEqual:
        // With a target of 10, a goal of 5 gives 0.5; a goal of exactly `maxGoalPoints` still
        // counts, one more gives 0.
        return goal > maxGoalPoints ? 0 : InverseLerp(0, target, goal);
    case SimpleNumberCompareMethod::Equal:
        // Both sides count alike: for a target of 10, goals of 7 and 13 give 0.7. A target of 0 is
        // handled apart to avoid dividing by it.
        return target == 0 ? goal == 0 : Clamp01(1 - std::abs(target - goal) / target);
    case SimpleNumberCompareMethod::LessOrEqual:
        return goal <= target ? story->Points().TimeProgress() : 0;
    }
    return 0;
}

float StoryEnding::UnlockProgressForCurrentStory() const
{
    return GetUnlockProgressForStory(TempGameData::CurrentStory());
}

bool StoryEvent::IsUnlockedForCurrentStory() const
{
    return TempGameData::CurrentStory()->Points().Time() >= triggerTimePoints && IsStillToBePlayed();
}

bool StoryEvent::IsVisibleInTimeline() const { return IsStillToBePlayed() && MissionIsUnlockedAndPlayable(); }

bool StoryEvent::IsStillToBePlayed() const
{
    constexpr int furtherTimePoints = 2;
    // There is no lower bound here, so the timeline can show the card early;
    // `IsUnlockedForCurrentStory` adds it. A trigger of 3 unlocks at 3, 4 and 5.
    return TempGameData::CurrentStory()->Points().Time() <= triggerTimePoints + furtherTimePoints &&
        missionDesign && missionDesign->PlayHistoryOfCurrentStory()->records.empty();
}

}
