#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/stories/records/StoryPhotoRecord.h"

namespace game {

class GameEntity;
class Mission;
class Story;
class StoryMissionDesign;
class StoryMissionDesignPlayRecord;

/// A role of a past play, with the prop that was cast in it.
class StoryPlayObjectiveRecord
{
public:
    LocalizedText note; ///< {0} is the prop's title.
    Ref<GameEntity> achieverEntity;

    StoryPlayObjectiveRecord() = default;
    StoryPlayObjectiveRecord(GameEntity* achieverEntity, LocalizedText note);

    std::string Note() const;

    DESCRIBE(StoryPlayObjectiveRecord, void, (note, achieverEntity))
};

/// One card that was won in a story. Only the numbers before it are saved; those after it are worked out.
class StoryPlayRecord
{
public:
    StoryPlayRecord(Story* story, StoryMissionDesign* storyMissionDesign,
        std::shared_ptr<StoryMissionDesignPlayRecord> missionPlayRecord);

    StoryMissionDesign* MissionDesign() const { return storyMissionDesign; }
    const std::shared_ptr<StoryMissionDesignPlayRecord>& MissionPlayRecord() const
    {
        return missionPlayRecord;
    }

    int StartTimePoints() const;
    int StartEnergyPoints() const;
    int StartGoalPoints() const;
    int EndTimePoints() const;
    int EndEnergyPoints() const;
    int EndGoalPoints() const;
    /// The story's shadow copy, set to the time and energy before this play.
    Story* ShadowStoryOnStart() const;

    std::string StartTimeString() const;
    std::string EndTimeString() const;
    std::string FormatGoalChangeText(bool tintPoints) const;
    std::string FormatEnergyChangeText() const;
    /// The card's own words, with the props that played in it.
    std::string Tale() const;
    /// What was told last, once the props had changed.
    std::string PunchLine() const;
    /// What he was asked to do, and what came of it.
    std::string MissionStory() const;

    std::vector<std::shared_ptr<StoryPhotoRecord>> GetPhotoRecordsByCategory(PhotoCategory category) const;
    bool ContainsAchieverEntity(GameEntity* gameEntity) const;
    std::vector<std::shared_ptr<StoryPlayObjectiveRecord>> FindKeyObjectiveRecords(
        bool ignoreDefaultKeyObjectiveWithoutNote, bool onlyPlaceables, bool ignoreTailMission) const;

    /// What this play leaves to be done along with the next card, if anything.
    Mission* CreateTailMission() const;
    std::string FormatTailStory() const;
    std::string ToString() const;

    DESCRIBE(StoryPlayRecord, void, (),
        (MissionDesign, MissionPlayRecord, StartTimePoints, StartEnergyPoints, StartGoalPoints, EndTimePoints,
            EndEnergyPoints, EndGoalPoints, ShadowStoryOnStart, StartTimeString, EndTimeString,
            FormatEnergyChangeText, MissionStory, FormatTailStory))

private:
    /// With the titles of the props that played.
    std::string Told(const LocalizedText& text) const;

    Ref<Story> story;
    Ref<StoryMissionDesign> storyMissionDesign;
    std::shared_ptr<StoryMissionDesignPlayRecord> missionPlayRecord;
};

using PlayRecordEvent = BoundEvent<std::shared_ptr<StoryPlayRecord>>;

}
