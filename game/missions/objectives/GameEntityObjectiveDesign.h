#pragma once
#include "game/missions/designs/MissionDesignChoice.h"
#include "game/missions/objectives/GameEntityObjectiveSingleDesign.h"
#include "game/shop/merchandise/EnumIdMerchDict.h"

namespace game {

class StoryMissionDesign;

enum class GameEntityObjectiveDesignType
{
    PriorityDeisgns = 0, ///< By its own levels.
    Note = 1,            ///< By a story hashtag, or else by merchandise.
    RandomMerch = 2,
    SourceMission = 3
};
DESCRIBE_ENUM(GameEntityObjectiveDesignType, PriorityDeisgns, Note, RandomMerch, SourceMission)

/// Lists the props of the house that an objective could be about, level by level until one finds some.
class GameEntityObjectiveDesign
{
public:
    static constexpr float ScoreMultiplierPerPriorityLevel = 0.5f;
    static constexpr float ScoreMultiplierForEntityWithStory = 0.1f;
    static constexpr float ScoreMultiplierForChosenEntityInPreparer = 2;

    using Levels = std::vector<GameEntityObjectiveSingleDesign>;
    using Merchandises = std::vector<Ref<Merchandise>>;
    using ScoredObjective = game::ScoredObjective;

    /// Whether the player may cast any prop at all.
    enum class PrepareChoiceType
    {
        NotFree = 0,
        Free = 1,
        FreeInFreeMode = 2
    };

    struct SourceMissionDesign
    {
        enum class SourceType
        {
            PreviousChildMission = 0,
            ParentStoryMission = 1
        };

        SourceType sourceType = SourceType::PreviousChildMission;
        int missionIndexAhead = 1;
        int objectiveIndex = 0;

        DESCRIBE(SourceMissionDesign, void, (sourceType, missionIndexAhead, objectiveIndex))
    };

    /// A group of merchandise, or else a list.
    struct MerchChoices
    {
        Ref<MerchandiseGroup> merchGroup;
        EnumIdMerchGroupDict::Id merchGroupId = EnumIdMerchGroupDict::Id::None;
        Merchandises merchandises;
        std::vector<EnumIdMerchDict::Id> merchIds;

        MerchandiseGroup* MerchGroup() const;
        GameEntityMerchandiseRequirement Requirement() const;
        void OnBeforeSerialize();

        DESCRIBE(MerchChoices, void, (merchGroup, merchGroupId, merchandises, merchIds))
    };

    GameEntityObjectiveDesignType designType = GameEntityObjectiveDesignType::PriorityDeisgns;
    Ref<NoteHashtag> noteHashtag;
    SourceMissionDesign sourceMissionDesign;
    MerchChoices merchChoices;
    LocalizedText hint;
    bool disableMerchLock = false; ///< Later levels add their props too, at half the score.
    PrepareChoiceType prepareChoiceType = PrepareChoiceType::NotFree;
    Levels designsByPriority;
    GameEntityObjectives predefinedObjectives;

    GameEntityObjectiveDesign() = default;
    GameEntityObjectiveDesign(Merchandise* merchandise, LocalizedText hint);
    GameEntityObjectiveDesign(GameEntityObjectiveSingleDesign level, LocalizedText hint);
    GameEntityObjectiveDesign(Levels levels, LocalizedText hint);
    explicit GameEntityObjectiveDesign(const std::shared_ptr<GameEntityObjective>& predefined);
    GameEntityObjectiveDesign(const std::shared_ptr<GameEntityObjective>& predefined, LocalizedText hint);
    GameEntityObjectiveDesign(GameEntityObjectives predefined, LocalizedText hint);

    const Levels& DesignsByPriority() const;
    void Refresh() { generatedDesignsByPriority.reset(); }
    ScoredObjectives CreateAllValidObjectives() const;
    MissionDesignChoices GetAllValidDesignChoiceOfObjectives() const;
    std::shared_ptr<GameEntityRequirement> BasicRequirement() const;

    /// The role that the player casts for it, or none.
    NoteHashtag* SoleRequiredStoryHashtag() const;
    Merchandises GetCandidateMerchandisesForSoleRequiredStoryHashtag() const;
    Merchandises GetNotFreeCandidateMerchandisesForSoleRequiredStoryHashtag() const;
    bool ForceFreeChoiceInPrepare() const;
    bool HasMoreFreedomInFreeMode() const;
    bool HasPlayerMerchandise() const;

    bool IsSourceMissionDesign() const;
    /// The design that it follows, when it belongs to the card's child of that index.
    std::shared_ptr<GameEntityObjectiveDesign> FindSourceMissionObjectiveDesignIn(
        StoryMissionDesign* storyMissionDesign, int myDesignIndex) const;

    /// The title of its role, or else its own hint.
    const LocalizedText& Hint() const;
    const LocalizedText& CustomizedHint() const { return hint; }
    std::string ToStringForStory() const;
    std::string FormatEntityTitle(const std::string& entityTitle) const;

    void OnBeforeSerialize();

    DESCRIBE(GameEntityObjectiveDesign, void,
        (designType, noteHashtag, sourceMissionDesign, merchChoices, hint, disableMerchLock,
            prepareChoiceType, designsByPriority, predefinedObjectives),
        (BasicRequirement, SoleRequiredStoryHashtag, ForceFreeChoiceInPrepare, HasMoreFreedomInFreeMode,
            HasPlayerMerchandise, IsSourceMissionDesign))

private:
    Levels GenerateLevels() const;
    std::string FindTitle() const;

    mutable std::optional<Levels> generatedDesignsByPriority;
};
DESCRIBE_ENUM(GameEntityObjectiveDesign::PrepareChoiceType, NotFree, Free, FreeInFreeMode)
DESCRIBE_ENUM(
    GameEntityObjectiveDesign::SourceMissionDesign::SourceType, PreviousChildMission, ParentStoryMission)

}
