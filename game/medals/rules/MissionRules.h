// The rules for the cards that he wins, and the props that he casts in them.
#pragma once
#include "game/medals/rules/BaseMedalsUpdater.h"
#include "game/stories/designs/StoryMissionDesignSettings.h"
#include "game/stories/preparer/GameMissionPreparer.h"

namespace game {

class StoryPlayRecord;
class StoryPlayRecordStorage;

/// A rule for some kinds of card in some stories.
class MissionFilterMedalUpdater : public BaseMedalsUpdater
{
public:
    std::vector<std::string> storyNames;
    std::vector<StoryMissionDesignTriggerType> triggerTypes;
    std::vector<StoryMissionDesignEventType> eventTypes;

    DESCRIBE(MissionFilterMedalUpdater, BaseMedalsUpdater, (storyNames, triggerTypes, eventTypes))

protected:
    bool CheckKindOf(const StoryPlayRecord* record) const;
};

/// Judges the card that was just won.
class CompleteMissionMedalUpdater : public MissionFilterMedalUpdater
{
public:
    std::vector<std::string> storyMissionDesignNames;
    bool checkStartEnergy = true;
    ClampRangeInt startEnergyRange{{-2, 2}};
    NumberUsage energyChangeUsage = NumberUsage::Disabled;
    ClampRangeInt energyChangeRange{{-99, 99}};
    bool checkStartRoom = true;
    ClampRangeInt startRoomIndexRange{{0, 1}};
    bool checkEndRoom = true;
    ClampRangeInt endRoomIndexRange{{0, 1}};
    bool checkPlayTime = true;
    ClampRangeFloat playTimeRange{{0, 99999}}; ///< In seconds.

    void OnMissionWinResultShown(const StoryPlayRecord* playRecord);

    DESCRIBE(CompleteMissionMedalUpdater, MissionFilterMedalUpdater,
        (storyMissionDesignNames, checkStartEnergy, startEnergyRange, energyChangeUsage, energyChangeRange,
            checkStartRoom, startRoomIndexRange, checkEndRoom, endRoomIndexRange, checkPlayTime,
            playTimeRange))

private:
    bool CheckEnergyOf(const StoryPlayRecord& record);
    bool CheckRoomsAndTime() const;
};

/// Counts the latest cards that were of its kind in a row.
class MissionRecordsMedalUpdater : public MissionFilterMedalUpdater
{
public:
    void OnMissionWinResultShown(StoryPlayRecordStorage* playRecordStorage);

    DESCRIBE(MissionRecordsMedalUpdater, MissionFilterMedalUpdater, ())
};

/// Judges the props that are cast in the roles of a card; one preparation gives one point at most.
class MissionPropChoiceMedalUpdater : public BaseMedalsUpdater
{
public:
    enum class UpdateMedalTiming
    {
        PrepareChoiceChosen = 0,
        MissionWin = 1
    };

    FlagRequirement moreFreedomEnabled = FlagRequirement::NotRequired;
    FlagRequirement choiceIsStandardCandidate = FlagRequirement::NotRequired;
    NumberUsage uniqueNotesCountUsage = NumberUsage::Disabled; ///< Of the roles that the prop has had.
    ClampRangeInt uniqueNotesCountRange{{0, 1}};
    UpdateMedalTiming updateMedalTiming = UpdateMedalTiming::PrepareChoiceChosen;

    void OnMissionPrepareStarted();
    void OnMissionPrepareChoiceChosen(const GameMissionPreparer::StoryHashtagPrepareInfo* prepareInfo);
    void OnMissionWin();
    void UpdateMedals();

    DESCRIBE(MissionPropChoiceMedalUpdater, BaseMedalsUpdater,
        (moreFreedomEnabled, choiceIsStandardCandidate, uniqueNotesCountUsage, uniqueNotesCountRange,
            updateMedalTiming))

private:
    int CountUniqueNotes(GameEntity* entity) const;

    bool hasMetRequirement = false;
    int maxNumberUsedAsPoints = 0;
};
DESCRIBE_ENUM(MissionPropChoiceMedalUpdater::UpdateMedalTiming, PrepareChoiceChosen, MissionWin)

}
