#pragma once
#include "game/missions/actions/GameEntityActionDesign.h"

namespace game {

class GameEntityObjectiveDesign;
class StoryMission;

/// Says which prop an action means.
struct StoryMissionActionEntitySource
{
    enum class SourceType
    {
        KeyObjective = 0,
        Merchandise = 1 ///< The first such prop of the house.
    };

    SourceType sourceType = SourceType::KeyObjective;
    int keyObjectiveIndex = 0;
    Ref<Merchandise> merchandise;

    GameEntity* GetGameEntity(StoryMission* storyMission) const;
    std::shared_ptr<GameEntityObjectiveDesignRecord> GetObjectiveDesignRecordIn(
        const GameEntityObjectiveDesignRecords& keyObjectiveDesignRecords) const;
    std::string ToString() const;
    void OnBeforeSerialize();

    DESCRIBE(StoryMissionActionEntitySource, void, (sourceType, keyObjectiveIndex, merchandise))
};
DESCRIBE_ENUM(StoryMissionActionEntitySource::SourceType, KeyObjective, Merchandise)

/// Something that the story does to a prop of a mission.
class StoryMissionAction
{
public:
    enum class DoMethod
    {
        Normal = 0,
        Silent = 1, ///< Shown, but not told.
        Instant = 2 ///< Neither, and nobody waits for it.
    };

    DoMethod doMethod = DoMethod::Normal;
    GameEntityActionDesign actionDesign;
    std::vector<StoryMissionActionEntitySource> entitySources; ///< The target, then its options.

    GameEntityActionDesign::ActionType ActionDesignType() const { return actionDesign.actionType; }
    const LocalizedText& HintOfActionDesign() const { return actionDesign.hint; }
    GameEntityAction* Action() { return actionDesign.Action(); }
    Merchandise* MerchandiseToGive() const { return actionDesign.MerchandiseToGive(); }
    std::vector<Ref<Merchandise>> AllMerchandisesMayGive() const;
    Hashtag* HashtagToAdd() const { return actionDesign.HashtagToAdd(); }
    const GameEntityAction::Result& LastResult() const { return lastResult; }

    /// One for each source; none where it finds nothing.
    std::vector<Ref<GameEntity>> GetTargetGameEntitiesFromMission(StoryMission* storyMission) const;
    bool CanDoTo(StoryMission* storyMission);
    /// Goes to the room where it happens. New props become key objectives of the mission.
    Routine DoAction(Ref<StoryMission> storyMission);
    /// At once, wherever he is.
    void DoFromAfar(StoryMission* storyMission);
    /// Goes to the room of what it has made, or is done to.
    Routine ShowOutcome(Ref<StoryMission> storyMission);

    // Empty unless it is told.
    std::string GetDescriptionFor(
        const GameEntityObjectiveDesignRecords& keyObjectiveDesignRecords, bool formatTextParams);
    std::string GetDescriptionFor(StoryMission* storyMission, bool formatTextParams);

    /// Stands for the prop that it makes; none if it makes none.
    std::shared_ptr<GameEntityObjectiveDesign> GetDynamicKeyObjectiveDesign();
    std::string ToString() const;

    DESCRIBE(StoryMissionAction, void, (doMethod, actionDesign, entitySources),
        (ActionDesignType, MerchandiseToGive, AllMerchandisesMayGive, HashtagToAdd))

private:
    std::shared_ptr<GameEntityObjectiveDesign> cachedDynamicKeyObjectiveDesign;
    Ref<Merchandise> cachedDynamicKeyObjectiveDesignMerchandise;
    GameEntityAction::Result lastResult;
};
DESCRIBE_ENUM(StoryMissionAction::DoMethod, Normal, Silent, Instant)

}
