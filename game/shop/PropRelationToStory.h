#pragma once
#include "framework/wiring/agents/Agent.h"
#include "game/shop/merchandise/MerchandiseOrGameEntity.h"

namespace framework {
class AgentsSpawner;
}

namespace game {

class StoryMissionDesign;

/// Shows which cards of the story a prop would be good for.
class PropRelationToStory : public Component, public IAgent<Merchandise>, public IAgent<GameEntity>
{
public:
    enum class RelationType
    {
        MakeMissionPlayable = 0, ///< Only cards that can't be played so far.
        CanBeUsedInMission = 1
    };

    MerchandiseOrGameEntity target;
    RelationType relationType = RelationType::MakeMissionPlayable;
    Ref<AgentsSpawner> relatedMissionDesignAgentsSpawner;
    int maxMissionDesignsCount = 3;
    bool onlyUnplayed = false; ///< Leaves out the cards that were won in this story.
    bool logInfo = false;

    /// Among the unlocked cards of the current story, in their order.
    static std::vector<Ref<StoryMissionDesign>> RelatedDesigns(
        const MerchandiseOrGameEntity& prop, RelationType relationType, bool onlyUnplayed = false);

    Merchandise* TargetMerchandise() const { return target.MerchandiseIncludingEntityOwned(); }
    void TargetMerchandise(Merchandise* value) { target.Merchandise(value); }
    GameEntity* TargetGameEntity() const { return target.GameEntity(); }
    void TargetGameEntity(GameEntity* value) { target.GameEntity(value); }
    void SetTargetOnNextFrame(GameEntity* entity);
    /// Only another target does this by itself, no change of the house.
    void UpdateRelation();

    Ref<Merchandise> Actor(Of<Merchandise>) const override;
    void Actor(Ref<Merchandise> value) override { TargetMerchandise(value); }
    Ref<GameEntity> Actor(Of<GameEntity>) const override { return target.gameEntity; }
    void Actor(Ref<GameEntity> value) override { TargetGameEntity(value); }

    void OnEnable() override;
    void OnDisable() override { targetChanges.reset(); }

private:
    Routine SetTargetLater(Ref<GameEntity> entity);

    EventToken targetChanges;

    DESCRIBE(PropRelationToStory, Component,
        (target, relationType, relatedMissionDesignAgentsSpawner, maxMissionDesignsCount, onlyUnplayed,
            logInfo),
        ((void(Merchandise*))TargetMerchandise, (void(GameEntity*))TargetGameEntity, SetTargetOnNextFrame,
            UpdateRelation))
};
DESCRIBE_ENUM(PropRelationToStory::RelationType, MakeMissionPlayable, CanBeUsedInMission)

}
