/*
 * Turns time points into a share of the story's clock span, and that into an hour of the day, with
 * start, length and scale read from the settings on each call.
 */
#include "game/stories/StoryClock.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"

namespace game {

StoryClock::StoryClock(Story* story) : story(story)
{
    if (story)
        return;
    // Chosen once here, so the clock stays with this story when the current one changes.
    this->story = TempGameData::CurrentStory();
    Log::Warning("StoryClock.story is null. Auto set to TempGameData.CurrentStory");
}

float StoryClock::StartHour() const { return story->Settings().clockStartHour; }
float StoryClock::DurationHours() const { return story->Settings().clockDurationHours; }
float StoryClock::Progress() const { return TimePointsToProgress(story->Points().Time()); }

float StoryClock::TimePointsToProgress(float timePoints) const
{
    return InverseLerp(0, story->Settings().maxClockTimePoints, timePoints);
}

std::string StoryClock::TimePointsToTimeString(float timePoints) const
{
    // Starting at 22 for 4 hours over 8 points, 5 points give hour 24.5, told as 00:30.
    const float hour = TimePointsToHourTime(timePoints);
    return Strings::Format("{0:00}:{1:00}", WholeHour(hour), WholeMinute(hour));
}

}
