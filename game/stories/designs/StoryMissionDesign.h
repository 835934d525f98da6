#pragma once
#include "game/missions/designs/MissionCompositeDesign.h"
#include "game/stories/StorySettings.h"
#include "game/stories/actings/StoryMissionActing.h"
#include "game/stories/designs/EnumIdEmojiDict.h"
#include "game/stories/designs/StoryMissionDesignPlayHistory.h"
#include "game/stories/designs/StoryMissionDesignSettings.h"
#include "game/stories/designs/StoryMissionDesignTail.h"
#include "game/stories/play/EndingShow.h"

namespace game {

class BossPlay;
class StoryPlayRecord;

/// Keeps a card back until others have been played.
class StoryMissionDesignLocker
{
public:
    std::vector<Ref<StoryMissionDesign>> lockDesigns;

    /// Until all of them are unlocked themselves and were won. Cards that wait for each other stay locked.
    bool GetIsLockedInStory(Story* story) const;
    bool GetIsUnlockedInStory(Story* story) const { return !GetIsLockedInStory(story); }
    bool CanHelpToUnlock(const StoryMissionDesign* design) const;

    DESCRIBE(StoryMissionDesignLocker, void, (lockDesigns))

private:
    mutable bool isBeingAsked = false;
};

/// An acting of a card, and the energy at which it is played.
class StoryMissionActingDesign
{
public:
    std::string name;
    StoryNumberLocker storyNumberLocker;
    std::shared_ptr<StoryMissionActing> acting = std::make_shared<StoryMissionActing>();

    /// It knows its design from now on.
    const std::shared_ptr<StoryMissionActing>& Acting() const;

    DESCRIBE(StoryMissionActingDesign, void, (name, storyNumberLocker, acting))
};

/// One card of a story: its children, what it costs and pays, and the story told before and after it.
class StoryMissionDesign : public MissionCompositeDesign
{
public:
    using ActingDesign = StoryMissionActingDesign;
    using ActingDesigns = std::vector<ActingDesign>;
    using Actings = std::vector<std::shared_ptr<StoryMissionActing>>;
    using Records = GameEntityObjectiveDesignRecords;

    struct EndingShowDesign
    {
        std::string name;
        StoryNumberLocker storyNumberLocker;
        EndingShow endingShow;

        DESCRIBE(EndingShowDesign, void, (name, storyNumberLocker, endingShow))
    };

    struct SpriteByLanguageDict : ObjectByLanguageDictionary<Sprite>
    {
        DESCRIBE(SpriteByLanguageDict, ObjectByLanguageDictionary, ())
    };

    Ref<Sprite> icon; ///< None: that of `iconId`.
    EnumIdEmojiDict::Id iconId{};
    SpriteByLanguageDict iconByLanguageDict; ///< Wins over both.
    StoryMissionDesignLocker locker;
    int difficulty = 1; ///< The time that it takes.
    int baseGoalPoints = 0;
    int energyPoints = 0;
    LocalizedText storyFormat; ///< Its places are the key objectives.
    ActingDesigns startActingDesigns;
    std::vector<std::shared_ptr<BossPlay>> bossPlays;
    ActingDesigns endActingDesigns;
    std::vector<EndingShowDesign> winEndingShowDesigns{1}; ///< The first that is unlocked is shown.
    StoryMissionDesignTail tail;

    /// What it would win now, with his energy.
    int FinalGoalPoints() const;
    int GoalPointsOffset() const { return FinalGoalPoints() - baseGoalPoints; }
    int PropPoints() const;
    StoryMissionDesignEventType EventType() const;
    /// In the current story.
    StoryMissionDesignTriggerType TriggerType() const;
    Sprite* Icon() const;
    const LocalizedText& StoryFormat() const { return storyFormat; }

    /// Part of the save: ask each time.
    std::shared_ptr<StoryMissionDesignPlayHistory> GetPlayHistoryOfStory(Story* story) const;
    std::shared_ptr<StoryMissionDesignPlayHistory> PlayHistoryOfCurrentStory() const;

    const ActingDesigns& StartActingDesigns() const { return startActingDesigns; }
    const ActingDesigns& EndActingDesigns() const { return endActingDesigns; }
    /// Those of the start first.
    std::vector<const ActingDesign*> GetAllActingDesigns() const;
    Actings CreateStartActingsFor(Story* story) const;
    Actings CreateEndActingsFor(Story* story) const;

    // The props that its actings make follow the static key objectives. A record stands for the story as it
    // was before that play, and none for the current story.
    GameEntityObjectiveDesigns GetDynamicKeyObjectiveDesigns(Story* story) const;
    GameEntityObjectiveDesigns GetDynamicKeyObjectiveDesigns(
        const StoryMissionDesignPlayRecord* record) const;
    GameEntityObjectiveDesigns GetDynamicKeyObjectiveDesigns(const StoryPlayRecord* storyPlayRecord) const;
    std::shared_ptr<GameEntityObjectiveDesign> GetStaticAndDynamicKeyObjectiveDesignAt(
        int index, const StoryMissionDesignPlayRecord* record) const;

    // What can come into a house by this card, whatever the energy.
    std::vector<Ref<Hashtag>> GetAllHashtagsToAdd() const;
    std::vector<Ref<Merchandise>> GetAllMerchandisesToGive() const;

    /// What happened in a play, after what the play before it left undone.
    std::string FormatStory(
        const StoryMissionDesignPlayRecord& record, bool includeEnding, bool formatMerchTitles);
    /// What is to happen, after what the last play left undone.
    std::string FormatStory(
        const Records& objectiveDesignRecords, bool includeEnding, Story* story, bool formatMerchTitles);
    std::string FormatStoryWithoutTail(
        const Records& objectiveDesignRecords, bool includeEnding, Story* story, bool formatMerchTitles);
    /// What has to be done with the prop that plays this part.
    std::vector<std::string> GetRelatedDesignsGroupTextsForObjectiveDesign(
        const std::shared_ptr<GameEntityObjectiveDesign>& objectiveDesign, bool formatObjectiveTitles);
    std::string ExportDesignGroupsToText(const std::string& seperator);

    /// For developers: without choosing or casting.
    void PlayAsCurrent();

    std::string Description() const override;
    const TypeInfo& GetMissionType() const override;
    std::vector<Ref<MissionDesign>> GetTemplateDesigns() const override;
    std::string AutoNameTextAssetPrefix() const override { return "sms"; }
    TextAssetNames GetAutoTextAssetNameDict() const override;
    void Refresh() override;
    void LogInfo() override;

protected:
    void SetupMissionByDesignChoice(
        MissionComposite& mission, const MissionDesignChoice& designChoice, bool forDesignTest) override;

private:
    StoryMissionDesignTriggerType FindTriggerType() const;
    std::string MissionsText(const Records& objectiveDesignRecords);
    std::string DesignGroupToStoryText(int groupIndex, bool formatObjectiveTitles);
    /// The design itself, or the one that it follows; none if that isn't there.
    std::shared_ptr<GameEntityObjectiveDesign> FollowSource(
        const std::shared_ptr<GameEntityObjectiveDesign>& objectiveDesign, int groupIndex);

    mutable StoryMissionDesignTriggerType triggerType{};
    mutable Ref<Story> lastGetTriggerTypeStory;

    DESCRIBE(StoryMissionDesign, MissionCompositeDesign,
        (icon, iconId, iconByLanguageDict, locker, difficulty, baseGoalPoints, energyPoints, storyFormat,
            startActingDesigns, bossPlays, endActingDesigns, winEndingShowDesigns, tail),
        (PlayAsCurrent, FinalGoalPoints, GoalPointsOffset, PropPoints, EventType, TriggerType,
            PlayHistoryOfCurrentStory, GetAllHashtagsToAdd, GetAllMerchandisesToGive))
};

using StoryMissionDesignEvent = BoundEvent<StoryMissionDesign*>;

}
