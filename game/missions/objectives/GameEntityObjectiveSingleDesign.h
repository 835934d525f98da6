// The levels of an objective design: each one way to find props for an objective.
#pragma once
#include "game/missions/objectives/GameEntityObjective.h"
#include "game/missions/objectives/GameEntityRequirement.h"

namespace game {

class NoteHashtag;

/// A candidate for an objective, and how much it is preferred.
struct ScoredObjective
{
    float score = 0;
    std::shared_ptr<GameEntityObjective> objective;
};
using ScoredObjectives = std::vector<ScoredObjective>;

/// Finds props by the hashtags that they carry.
class GameEntityHashtagObjectiveDesign
{
public:
    std::vector<Ref<Hashtag>> choiceHashtags;
    int ChoiceCount = 1; ///< Every combination of so many of them is tried.
    GameEntityRequirementLogicType LogicType = GameEntityRequirementLogicType::Any;
    HashtagCompareMethod CompareMethod{};
    bool OnlyPlaceables = true;

    std::shared_ptr<GameEntityRequirement> BasicRequirement() const;
    GameEntityHashtagRequirement CreateEmptyHashtagRequirement() const;
    /// Those that some prop of the house meets.
    std::vector<GameEntityHashtagRequirement> CreateAllValidRequirements() const;
    void FillAllValidObjectives(ScoredObjectives& validObjectives, float baseScore) const;
    static std::vector<Ref<Hashtag>> GetAllUniqueHashtagsInHouse(bool onlyPlaceables);
    std::string ToString() const;

    DESCRIBE(GameEntityHashtagObjectiveDesign, void,
        (choiceHashtags, ChoiceCount, LogicType, CompareMethod, OnlyPlaceables), (BasicRequirement))
};

/// Finds props by what they are made from.
class GameEntityMerchandiseObjectiveDesign
{
public:
    GameEntityMerchandiseRequirement merchRequirement;

    void FillAllValidObjectives(ScoredObjectives& validObjectives, float baseScore) const;
    std::string ToString() const { return "(Instance) " + merchRequirement.ToString(); }

    DESCRIBE(GameEntityMerchandiseObjectiveDesign, void, (merchRequirement))
};

/// One level of an objective design.
class GameEntityObjectiveSingleDesign
{
public:
    enum class DesignType
    {
        SourceMission = 0,
        Hashtag = 1,
        Merch = 2
    };

    std::string name;
    DesignType designType = DesignType::SourceMission;
    int sourceMissionDepthAbove = 0;
    int sourceMissionIndexAhead = 1;
    int objectiveIndexInSource = 0;
    GameEntityHashtagObjectiveDesign hashtagDesign;
    GameEntityMerchandiseObjectiveDesign merchDesign;

    static GameEntityObjectiveSingleDesign OfHashtag(Hashtag* hashtag);
    static GameEntityObjectiveSingleDesign OfMerchandise(GameEntityMerchandiseRequirement requirement);
    static GameEntityObjectiveSingleDesign OfSource(int depthAbove, int indexAhead, int objectiveIndex);

    /// The role that the player casts, if this level asks for just that.
    NoteHashtag* SoleRequiredStoryHashtag() const;
    /// None for a source.
    std::shared_ptr<GameEntityRequirement> BasicRequirement() const;
    void FillAllValidObjectives(ScoredObjectives& validObjectives, float score) const;

    DESCRIBE(GameEntityObjectiveSingleDesign, void,
        (name, designType, sourceMissionDepthAbove, sourceMissionIndexAhead, objectiveIndexInSource,
            hashtagDesign, merchDesign),
        (SoleRequiredStoryHashtag, BasicRequirement))
};
DESCRIBE_ENUM(GameEntityObjectiveSingleDesign::DesignType, SourceMission, Hashtag, Merch)

}
