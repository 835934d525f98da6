/*
 * Refers to a play by card name and index instead of by pointer, and finds it again through the
 * story's design storage and the card's play history. A bookmark no longer resolves once its card
 * is renamed or the history has become too short.
 */
#include "game/stories/designs/StoryMissionDesignPlayRecordBookmark.h"
#include "game/stories/Story.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"

namespace game {

std::optional<StoryMissionDesignPlayRecordBookmark>
StoryMissionDesignPlayRecordBookmark::CreateForLastPlayRecord(StoryMissionDesign* design, Story* story)
{
    // No design counts as no plays and ends in the warning, like a card that was never won. With
    // three plays the index is 2.
    if (const int count = design ? design->GetPlayHistoryOfStory(story)->Count() : 0; count > 0)
        return StoryMissionDesignPlayRecordBookmark{design->Name(), count - 1};
    Log::Warning({}, "Invalid params for storyMissionDesign: {0}, {1}.", design, story);
    return std::nullopt;
}

bool StoryMissionDesignPlayRecordBookmark::TryGetInfo(
    Story* story, StoryMissionDesign*& design, std::shared_ptr<StoryMissionDesignPlayRecord>& record) const
{
    // Cleared first, so that no early return leaves the caller with an old value.
    design = nullptr;
    record = nullptr;
    if (!story) {
        Log::Warning("GameLevelInfo is null, cannot get StoryMissionDesign.");
        return false;
    }
    StoryMissionDesignStorage* storage = story->MissionDesignStorage();
    design = storage ? storage->FindStoryMissionDesignByDesignName(missionDesignName) : nullptr;
    if (!design) {
        Log::Warning({}, "Failed to find {0} with designName ({1}) in design storage {2} of game level {3}.",
            "StoryMissionDesign", missionDesignName, storage, story);
        return false;
    }
    const auto history = design->GetPlayHistoryOfStory(story);
    if (recordIndex < 0 || recordIndex >= history->Count()) {
        Log::Warning(design, "{0} out bounds! History records count = {1}.", "recordIndex", history->Count());
        return false;
    }
    record = history->records[recordIndex];
    return true;
}

}
