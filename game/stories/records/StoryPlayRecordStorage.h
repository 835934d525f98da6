#pragma once
#include "framework/saves/Savable.h"
#include "game/stories/records/StoryPlayRecord.h"

namespace game {

class StoryMissionDesignPlayRecordBookmarks;
class StoryMissionDesignStorage;

/// The plays of a story in their order. Those of cards that the story doesn't have at present are left out,
/// but stay in the save.
class StoryPlayRecordStorage : public std::enable_shared_from_this<StoryPlayRecordStorage>
{
public:
    static constexpr const char* MessageStoryPlayRecordsUpdated = "msg_story_play_records_updated";
    using List = std::vector<std::shared_ptr<StoryPlayRecord>>;

    explicit StoryPlayRecordStorage(Story* story);

    /// Oldest first.
    const List& Records();
    std::shared_ptr<StoryPlayRecord> LastRecord();
    std::shared_ptr<StoryPlayRecord> FindRecordByMissionDesign(const StoryMissionDesign* design);
    std::shared_ptr<StoryMissionDesignPlayRecordBookmarks> MissionPlayBookmarks();

    /// How many there are up to the ending, with it; -1 before it.
    int EndingRecordsCount();
    std::shared_ptr<SavableInt> EndingRecordsCountSaver();
    /// How many came after the ending.
    int FreeModeRecordsCount();
    bool CheckIsFreeModeRecord(const StoryPlayRecord* record);

    /// Notes the newest play in the design's history as the story's next one.
    void RecordPlay(StoryMissionDesign* completedMissionDesign);
    void UpdateRecords();
    void RemoveRecordAt(int index);
    /// Leaves the play, but without its props and photos.
    void ClearRecordAt(int index);

    DESCRIBE(StoryPlayRecordStorage, void, ())

private:
    bool IsUpToDate();
    void ForgetRecordAt(int index);
    void TrimFreeModeRecords();

    Ref<Story> story;
    List records;
    std::vector<int> bookmarkIndexes; ///< Of each record.
    // What the records were made from.
    std::weak_ptr<StoryMissionDesignPlayRecordBookmarks> readBookmarks;
    size_t readBookmarksCount = 0;
    Ref<StoryMissionDesignStorage> readDesigns;
};

}
