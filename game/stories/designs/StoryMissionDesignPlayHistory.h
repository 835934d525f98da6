#pragma once
#include "game/Game.h"

namespace game {

class StoryMissionDesignPlayRecord;

/// All won plays of one card in one story, as they are saved.
class StoryMissionDesignPlayHistory
{
public:
    using Record = std::shared_ptr<StoryMissionDesignPlayRecord>;

    std::string identifier;
    std::vector<Record> records; ///< Oldest first.

    /// Also names the records anew. Photo files go by these names, so what a save says of them never counts.
    void Identifier(std::string value);
    std::string GetRecordIdentifier(int recordIndex) const;

    int Count() const { return static_cast<int>(records.size()); }
    Record LastRecord() const { return records.empty() ? nullptr : records.back(); }
    Record AddNewRecord();

    void OnAfterDeserialize();

    DESCRIBE(StoryMissionDesignPlayHistory, void, (identifier, records))
};

}
