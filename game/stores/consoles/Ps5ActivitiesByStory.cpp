/*
 * Maps a group of stories onto two console activities: one for progress in stories not yet
 * completed, one for free play in completed ones. Locked stories count for neither when
 * availability is worked out or a launch is matched to a story. Progress is posted from the story
 * played last, as a start of the activity followed by its tasks, or as an end. Nothing here
 * remembers what was posted; each call works it out anew from the stories.
 */
#include "game/stores/consoles/Ps5ActivitiesByStory.h"
#include "game/stores/consoles/PS5NetworkProxy.h"
#include "game/stories/Story.h"

namespace game {

using Outcome = PS5NetworkProxy::ActivityEndOutcome;

static PS5NetworkProxy& Console() { return *PS5NetworkProxy::Instance(); }

// Works on a copy, so sameStories keeps its entries. Empty references, locked stories and those in
// the other state of completion drop out, and the rest keep their order.
std::vector<Ref<Story>> Ps5ActivitiesByStory::UnlockedStories(bool areCompleted) const
{
    std::vector<Ref<Story>> stories = sameStories;
    std::erase_if(stories,
        [&](Story* story) { return !story || !story->IsUnlocked() || story->IsCompleted() != areCompleted; });
    return stories;
}

Story* Ps5ActivitiesByStory::FindStoryCanLaunchActivity(const std::string& activityId) const
{
    if (logInfo)
        Log::Info(this, "FindStoryCanLaunchActivity {0}", activityId);
    if (activityId != progressActivityName && activityId != freeModeActivityName)
        return nullptr;
    // The free mode id asks for completed stories, the progress id for uncompleted ones; other ids
    // have already been turned away.
    std::vector<Ref<Story>> stories = UnlockedStories(activityId == freeModeActivityName);
    if (logInfo)
        Log::Info(this, "{0} valid stories: {1}", activityId, stories);
    // Sorts from oldest to newest, so the story wanted is at the back. As the sort is stable, a
    // tie goes to the later entry of sameStories: with ticks 5, 9 and 9 the third is found.
    std::ranges::stable_sort(stories, {}, [](Story* story) { return story->LastPlayDateTime().Ticks(); });
    if (logInfo && !stories.empty())
        Log::Info(this, "After sorting by last play: {0}", stories);
    const Ref<Story> found = stories.empty() ? nullptr : stories.back();
    if (logInfo)
        Log::Info(this, "Story found for acitivity {0} is {1}", activityId, found);
    return found;
}

// Appends to both lists without clearing them, so the caller passes empty ones. Each activity name
// lands in exactly one list: with one unlocked, uncompleted story and no completed one, progress
// is available and free mode is not.
void Ps5ActivitiesByStory::FillAvailabilityChangeLists(Ids& available, Ids& unavailable) const
{
    const bool hasProgress = !UnlockedStories(false).empty(), hasFreeMode = !UnlockedStories(true).empty();
    (hasProgress ? available : unavailable).push_back(progressActivityName);
    (hasFreeMode ? available : unavailable).push_back(freeModeActivityName);
    if (logInfo)
        Log::Info(this, "{0} {1}: Progress activity available = {2}, free activity available = {3}", Name(),
            "FillAvailabilityChangeLists", hasProgress, hasFreeMode);
}

void Ps5ActivitiesByStory::DeltaChangeActivitiesAvailability() const
{
    Ids available, unavailable;
    FillAvailabilityChangeLists(available, unavailable);
    if (logInfo)
        Log::Info(this, "DeltaChangeActivitiesAvailability: available = {0}, unavailable = {1}", available,
            unavailable);
    Console().PostStandardEventActivityAvailabilityChange(
        PS5NetworkProxy::ActivityAvailabilityChangeMode::Delta, available, unavailable);
}

void Ps5ActivitiesByStory::UpdateProgressActivityByLastStory(bool setInProgressTimeTask) const
{
    // Tuples compare from left to right: the last play decides, then the time points, then the
    // priority. Of two stories played at the same tick, one with 5 points beats one with 3,
    // whatever their priorities.
    const auto rank = [](Story& story) {
        return std::tuple(
            story.LastPlayDateTime().Ticks(), story.Points().Time(), story.Settings().Priority());
    };
    Story* last = nullptr;
    // If the whole rank is equal, the smaller name wins, so the choice doesn't hang on the order
    // of the list. Empty references are skipped.
    for (Story* story : sameStories)
        if (story &&
            (!last || rank(*story) > rank(*last) ||
                (rank(*story) == rank(*last) && story->Name() < last->Name())))
            last = story;
    // If the last story is locked, no other is tried and nothing is posted. That differs from
    // calling UpdateProgressActivity directly, which ends the activity as abandoned for a locked
    // story.
    if (!last)
        Log::Warning(this, "Has no stories in sameStories");
    else if (last->IsUnlocked())
        UpdateProgressActivity(last, setInProgressTimeTask);
    else if (logInfo)
        Log::Info(this, "Last story {0} is not unlocked. Skip {1}", *last, "UpdateProgressActivity");
}

void Ps5ActivitiesByStory::UpdateProgressActivity(Story* story, bool setInProgressTimeTask) const
{
    if (!story) {
        Log::Warning(this, "story is null! Cannot UpdateProgressActivity");
    } else if (!story->IsUnlocked()) {
        if (logInfo)
            Log::Info(
                this, "{0} for {1}: Not Unlocked, end with abandoned", "UpdateProgressActivity", *story);
        Console().PostStandardEventActivityEnd(progressActivityName, Outcome::Abandoned);
    } else if (story->IsCompleted()) {
        if (logInfo)
            Log::Info(this, "{0} for {1}: IsCompleted, end with completed", "UpdateProgressActivity", *story);
        // Reached only by unlocked stories, since the locked ones were handled first.
        Console().PostStandardEventActivityEnd(progressActivityName, Outcome::Completed);
    } else {
        PostTasksOf(*story, setInProgressTimeTask);
    }
}

void Ps5ActivitiesByStory::PostTasksOf(Story& story, bool setInProgressTimeTask) const
{
    // Time points beyond the story's maximum earn no further tasks: 7 points with a maximum of 5
    // complete tasks 1 to 5. With 0 points the list stays empty.
    const int spent = std::min(story.Points().Time(), story.Settings().MaxTimePoints());
    Ids completed, inProgress;
    for (int task = 1; task <= spent; ++task)
        completed.push_back(Strings::Format(timePointTaskNameFormat, task));
    if (setInProgressTimeTask && story.Settings().maxTimePoints >= spent)
        inProgress.push_back(Strings::Format(timePointTaskNameFormat, spent + 1));
    if (logInfo)
        Log::Info(this, "{0} for {1}: NotCompleted, tasks completed = {2}, in progress = {3}",
            "UpdateProgressActivity", story, completed, inProgress);
    // The activity is started before its tasks are reported. Each call sends the start and all
    // tasks completed so far again, not just those added since the last call.
    Console().PostStandardEventActivityStart(progressActivityName);
    for (const std::string& task : completed)
        Console().PostStandardEventActivityEnd(task, Outcome::Completed);
    for (const std::string& task : inProgress)
        Console().PostStandardEventActivityStart(task);
}

void Ps5ActivitiesByStory::StartFreeModeActivity() const
{
    if (logInfo)
        Log::Info(this, "StartFreeModeActivity");
    Console().PostStandardEventActivityStart(freeModeActivityName);
}

void Ps5ActivitiesByStory::EndFreeModeActivity() const
{
    if (logInfo)
        Log::Info(this, "EndFreeModeActivity");
    // The outcome is fixed: the method takes no result, so leaving free mode is reported as
    // abandoned each time.
    Console().PostStandardEventActivityEnd(freeModeActivityName, Outcome::Abandoned);
}

}
