#pragma once
#include "game/Game.h"

namespace game {

class Story;
class StoryMissionDesign;
class StoryMissionDesignPlayRecord;

/// Names one play: its card, and its place in that card's history.
struct StoryMissionDesignPlayRecordBookmark
{
    std::string missionDesignName;
    int recordIndex = 0;

    static std::optional<StoryMissionDesignPlayRecordBookmark> CreateForLastPlayRecord(
        StoryMissionDesign* design, Story* story);

    /// False with a warning where either is not there; the design is given also when only its record lacks.
    bool TryGetInfo(Story* story, StoryMissionDesign*& design,
        std::shared_ptr<StoryMissionDesignPlayRecord>& record) const;

    std::string ToString() const { return Strings::Format("{0}[{1}]", missionDesignName, recordIndex); }

    DESCRIBE(StoryMissionDesignPlayRecordBookmark, void, (missionDesignName, recordIndex))
};

/// The plays of a story in their order.
struct StoryMissionDesignPlayRecordBookmarks
{
    std::vector<StoryMissionDesignPlayRecordBookmark> bookmarks;

    DESCRIBE(StoryMissionDesignPlayRecordBookmarks, void, (bookmarks))
};

}
