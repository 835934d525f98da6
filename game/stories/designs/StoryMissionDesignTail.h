#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/missions/designs/MissionFactory.h"

namespace game {

class GameEntity;
class GameEntityObjectiveDesign;
class Merchandise;
class StoryMissionDesign;
class StoryMissionDesignPlayRecord;

/// Says which prop a tail is about.
struct StoryMissionDesignTailObjectiveDesign
{
    enum class ObjectiveType
    {
        AchieverEntityInRecord = 0, ///< Who achieved a key objective of the play.
        Merchandise = 1
    };

    ObjectiveType objectiveType = ObjectiveType::AchieverEntityInRecord;
    int keyObjectiveIndex = 0;
    Ref<Merchandise> mercandise;

    std::string GetObjectiveTitle(
        StoryMissionDesign* tailOwnerDesign, const StoryMissionDesignPlayRecord* tailOwnerPlayRecord) const;
    /// None, with a warning, where the prop is gone.
    std::shared_ptr<GameEntityObjectiveDesign> CreateObjectiveDesign(
        StoryMissionDesign* ownerDesign, const StoryMissionDesignPlayRecord* storyMissionRecord) const;
    GameEntity* FindAchieverEntityInRecord(const StoryMissionDesignPlayRecord* playRecord) const;
    std::string ToString() const;
    void OnBeforeSerialize();

    DESCRIBE(StoryMissionDesignTailObjectiveDesign, void, (objectiveType, keyObjectiveIndex, mercandise))
};
DESCRIBE_ENUM(StoryMissionDesignTailObjectiveDesign::ObjectiveType, AchieverEntityInRecord, Merchandise)

/// What a card leaves undone: a small mission that the next card carries along.
class StoryMissionDesignTail
{
public:
    Ref<MissionDesign> templateDesign; ///< Wins over the id.
    EnumIdTemplateMissionDesignDict::Id templateDesignId{};
    LocalizedText overrideDescription;
    std::vector<StoryMissionDesignTailObjectiveDesign> tailObjectiveDesigns;
    bool forceCompleteByCountDown = false;
    LocalizedText storyFormat; ///< Put in front of the next card's text; its places are the objectives.

    MissionDesign* TemplateDesign() const;
    bool IsEmpty() const { return !TemplateDesign(); }
    const LocalizedText& StoryFormat() const { return storyFormat; }
    const auto& TailObjectiveDesigns() const { return tailObjectiveDesigns; }

    /// None where there is nothing to do.
    Mission* CreateMission(
        StoryMissionDesign* ownerDesign, const StoryMissionDesignPlayRecord* playRecord) const;
    std::string FormatStory(StoryMissionDesign* tailOwnerDesign,
        const StoryMissionDesignPlayRecord* tailOwnerPlayRecord, bool formatMerchTitles) const;

    DESCRIBE(StoryMissionDesignTail, void,
        (templateDesign, templateDesignId, overrideDescription, tailObjectiveDesigns,
            forceCompleteByCountDown, storyFormat),
        (IsEmpty))
};

}
