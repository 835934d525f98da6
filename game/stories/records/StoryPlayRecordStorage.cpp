/*
 * Keeps the list of a story's past plays in step with the bookmarks in its save. Records rebuilds
 * the list when it is out of date, and RecordPlay adds a bookmark and then rebuilds. The list
 * records and bookmarkIndexes run in parallel, the latter giving each record's place among the
 * bookmarks, since a bookmark may have no record at present. Once the ending's count is saved,
 * later plays are free mode, and only a limited number of them is kept.
 */
#include "game/stories/records/StoryPlayRecordStorage.h"
#include "framework/wiring/Messenger.h"
#include "game/stories/Story.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignPlayRecord.h"
#include "game/stories/designs/StoryMissionDesignPlayRecordBookmark.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"

namespace game {

StoryPlayRecordStorage::StoryPlayRecordStorage(Story* story) : story(story) {}

std::shared_ptr<StoryMissionDesignPlayRecordBookmarks> StoryPlayRecordStorage::MissionPlayBookmarks()
{
    return story->Saver()
        .GetChildJsonObject<StoryMissionDesignPlayRecordBookmarks>("mission_plays")
        ->ValueNotNull();
}

// A different number of bookmarks, another bookmarks object or another design storage makes the
// list stale. With no bookmarks on either side there is nothing to read, so the objects needn't be
// compared.
bool StoryPlayRecordStorage::IsUpToDate()
{
    const auto saved = MissionPlayBookmarks();
    if (saved->bookmarks.size() != readBookmarksCount)
        return false;
    return readBookmarksCount == 0 ||
        (saved == readBookmarks.lock() && story->MissionDesignStorage() == readDesigns);
}

const StoryPlayRecordStorage::List& StoryPlayRecordStorage::Records()
{
    if (!IsUpToDate())
        UpdateRecords();
    return records;
}

std::shared_ptr<StoryPlayRecord> StoryPlayRecordStorage::LastRecord()
{
    // The call to Records comes first and may rebuild the list, so back() reads the fresh one.
    return Records().empty() ? nullptr : records.back();
}

// Bookmarks are added at the end, so for a card played more than once this finds the earliest
// listed play.
std::shared_ptr<StoryPlayRecord> StoryPlayRecordStorage::FindRecordByMissionDesign(
    const StoryMissionDesign* design)
{
    for (const auto& record : Records())
        if (record->MissionDesign() == design)
            return record;
    return nullptr;
}

// The default of -1 means that no ending has been noted yet, which EndingRecordsCount passes on as
// it is.
std::shared_ptr<SavableInt> StoryPlayRecordStorage::EndingRecordsCountSaver()
{
    return story->Saver().GetChildInt("ending_records_c", -1);
}

int StoryPlayRecordStorage::EndingRecordsCount()
{
    // What is saved counts bookmarks, also those that are left out at present.
    const int saved = EndingRecordsCountSaver()->Value();
    if (saved < 0 || Records().size() == readBookmarksCount)
        return saved;
    // With a saved count of 4 and the second of six bookmarks left out, the indexes are 0, 2, 3,
    // 4, 5. Three of them lie below 4, so three records belong to the time up to the ending.
    return static_cast<int>(std::ranges::count_if(bookmarkIndexes, [&](int index) { return index < saved; }));
}

int StoryPlayRecordStorage::FreeModeRecordsCount()
{
    const int ending = EndingRecordsCount();
    return ending < 1 ? 0 : std::max(static_cast<int>(Records().size()) - ending, 0);
}

bool StoryPlayRecordStorage::CheckIsFreeModeRecord(const StoryPlayRecord* record)
{
    // Counting comes before the iterators are taken, because it may rebuild the list. A count of 0
    // gives an empty range.
    const int count = FreeModeRecordsCount();
    return std::any_of(
        records.end() - count, records.end(), [&](const auto& free) { return free.get() == record; });
}

void StoryPlayRecordStorage::UpdateRecords()
{
    const auto saved = MissionPlayBookmarks();
    records.clear();
    bookmarkIndexes.clear();
    std::vector<StoryMissionDesignPlayRecordBookmark> kept, invalid;
    for (const auto& bookmark : saved->bookmarks) {
        StoryMissionDesign* design = nullptr;
        std::shared_ptr<StoryMissionDesignPlayRecord> record;
        if (bookmark.TryGetInfo(story, design, record)) {
            records.push_back(std::make_shared<StoryPlayRecord>(story, design, record));
            // The size before the push below is the bookmark's place in the cleaned list. If the
            // second of three is invalid, the third gets index 1.
            bookmarkIndexes.push_back(static_cast<int>(kept.size()));
        }
        // A card that is missing may come back with added content; a play that its card lacks never does.
        (design && !record ? invalid : kept).push_back(bookmark);
    }
    if (!invalid.empty())
        Log::Info(story, "Removed {0} invalid bookmarks: {1}", invalid.size(), ToText(invalid));
    saved->bookmarks = std::move(kept);
    // These marks are set before the broadcast, so a listener that calls Records finds the list up
    // to date and doesn't set off another rebuild.
    readBookmarks = saved;
    readBookmarksCount = saved->bookmarks.size();
    readDesigns = story->MissionDesignStorage();
    // Because of shared_from_this the storage must be owned by a shared_ptr, so this can't run
    // from the constructor.
    Messenger::Broadcast(
        MessageStoryPlayRecordsUpdated, shared_from_this(), MessengerMode::DONT_REQUIRE_LISTENER);
    Log::Info({}, "{0} updated: {1} {2}", "StoryPlayRecordStorage", records.size(), "records");
}

void StoryPlayRecordStorage::RecordPlay(StoryMissionDesign* completedMissionDesign)
{
    if (auto bookmark =
            StoryMissionDesignPlayRecordBookmark::CreateForLastPlayRecord(completedMissionDesign, story))
        MissionPlayBookmarks()->bookmarks.push_back(*bookmark);
    else
        Log::Warning(story, "Faild to add bookmark for mission design {0}!", completedMissionDesign);
    UpdateRecords();
    // The play that brings the story to its ending still counts as part of it: the number is saved
    // with its bookmark included. Trimming starts with the next play.
    if (EndingRecordsCount() >= 0) {
        TrimFreeModeRecords();
    } else if (story->NeedToPlayEnding() || story->IsCompleted()) {
        EndingRecordsCountSaver()->Value(static_cast<int>(readBookmarksCount));
        Log::Info({}, "{0} set to {1}", "EndingRecordsCountSaver", readBookmarksCount);
    }
}

// Expects an ending count of 0 or more and a fresh list. With 10 records up to the ending, 5 after
// it and a limit of 3, it removes index 10 twice, as the next oldest moves into that place.
void StoryPlayRecordStorage::TrimFreeModeRecords()
{
    const int oldest = EndingRecordsCount();
    const int count = static_cast<int>(records.size()) - oldest;
    const int most = StoryGlobalSettings::Instance()->freeModeMaxRecordsCount;
    if (count <= most)
        return;
    Log::Info({}, "Free-mode records count ({0}) exceeds {1} ({2}). Remove {3} free-mode records.", count,
        "FreeModeMaxRecordsCount", most, count - most);
    for (int i = most; i < count; ++i) {
        // The last save still shows its photos.
        SaveFileStorage::Active().OnceSaved(
            [record = records[oldest]->MissionPlayRecord()] { record->Clear(); });
        ForgetRecordAt(oldest);
        Log::Info({}, "Remove free-mode record at {0}. Records count after: {1}", oldest, records.size());
    }
}

// Empties the play's data but leaves the record and its bookmark in place. An index out of range
// is ignored.
void StoryPlayRecordStorage::ClearRecordAt(int index)
{
    if (index >= 0 && index < std::ssize(Records()))
        records[index]->MissionPlayRecord()->Clear();
}

void StoryPlayRecordStorage::RemoveRecordAt(int index)
{
    if (index < 0 || index >= std::ssize(Records()))
        return;
    // Clearing has to come first, as afterwards the index would mean the next record.
    ClearRecordAt(index);
    ForgetRecordAt(index);
}

// Takes out the bookmark and the record together and lowers the known count, so the list stays up
// to date without a rebuild or broadcast. From indexes 0, 2, 3, forgetting record 1 erases
// bookmark 2 and leaves 0, 2. The index must be valid.
void StoryPlayRecordStorage::ForgetRecordAt(int index)
{
    auto& bookmarks = MissionPlayBookmarks()->bookmarks;
    bookmarks.erase(bookmarks.begin() + bookmarkIndexes[index]);
    --readBookmarksCount;
    records.erase(records.begin() + index);
    for (auto later = bookmarkIndexes.erase(bookmarkIndexes.begin() + index); later != bookmarkIndexes.end();
         ++later)
        --*later;
}

}
