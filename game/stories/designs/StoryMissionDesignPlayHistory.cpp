/*
 * Ties each record's name to its place in the history, naming the records anew after loading and
 * whenever the history itself is renamed.
 */
#include "game/stories/designs/StoryMissionDesignPlayHistory.h"
#include "game/stories/designs/StoryMissionDesignPlayRecord.h"

namespace game {

void StoryMissionDesignPlayHistory::Identifier(std::string value)
{
    if (value == identifier)
        return;
    identifier = std::move(value);
    OnAfterDeserialize();
}

std::string StoryMissionDesignPlayHistory::GetRecordIdentifier(int recordIndex) const
{
    return Strings::Format("{0}_{1}", identifier, recordIndex);
}

StoryMissionDesignPlayHistory::Record StoryMissionDesignPlayHistory::AddNewRecord()
{
    // Count() is read before the record is added, so the new one is named by its own place: a
    // third play of "card" becomes "card_2".
    return records.emplace_back(std::make_shared<StoryMissionDesignPlayRecord>(GetRecordIdentifier(Count())));
}

void StoryMissionDesignPlayHistory::OnAfterDeserialize()
{
    for (int i = 0; i < Count(); ++i) {
        // Bookmarks count places, so a gap in a damaged save keeps its own.
        if (!records[i])
            records[i] = std::make_shared<StoryMissionDesignPlayRecord>();
        records[i]->Identifier(GetRecordIdentifier(i));
    }
}

}
