#pragma once
#include "game/Game.h"

namespace game {

class Story;

/// How some stories show among the console's activities: one that is under way, with a task for each time
/// point and one for the ending, and one for visiting a completed story.
class Ps5ActivitiesByStory : public DataAsset
{
public:
    using Ids = std::vector<std::string>;

    std::vector<Ref<Story>> sameStories;
    std::string progressActivityName = "progress_";
    std::string freeModeActivityName = "open_";
    std::string timePointTaskNameFormat = "{0}"; ///< The tasks are numbered from 1.
    bool logInfo = false;

    const std::string& ProgressActivityName() const { return progressActivityName; }
    const std::string& FreeModeActivityName() const { return freeModeActivityName; }

    /// Of those that fit the activity, the one that was played last; or none.
    Story* FindStoryCanLaunchActivity(const std::string& activityId) const;
    void FillAvailabilityChangeLists(Ids& available, Ids& unavailable) const;
    void DeltaChangeActivitiesAvailability() const;
    void UpdateProgressActivityByLastStory(bool setInProgressTimeTask) const;
    void UpdateProgressActivity(Story* story, bool setInProgressTimeTask) const;
    void StartFreeModeActivity() const;
    void EndFreeModeActivity() const;

private:
    std::vector<Ref<Story>> UnlockedStories(bool areCompleted) const;
    void PostTasksOf(Story& story, bool setInProgressTimeTask) const;

    DESCRIBE(Ps5ActivitiesByStory, DataAsset,
        (sameStories, progressActivityName, freeModeActivityName, timePointTaskNameFormat, logInfo))
};

}
