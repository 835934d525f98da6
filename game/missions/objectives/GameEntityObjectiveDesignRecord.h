#pragma once
#include "game/Game.h"

namespace game {

class GameEntity;
class GameEntityObjective;
class GameEntityObjectiveDesign;
class Merchandise;
class MerchandiseOrGameEntity;

/// An objective design with the prop that achieved it, so that texts can name the prop of a past play.
class GameEntityObjectiveDesignRecord
{
public:
    explicit GameEntityObjectiveDesignRecord(const std::shared_ptr<GameEntityObjective>& objective);
    /// Either may be none.
    GameEntityObjectiveDesignRecord(std::shared_ptr<MerchandiseOrGameEntity> achiever,
        std::shared_ptr<GameEntityObjectiveDesign> objectiveDesign)
        : achiever(std::move(achiever)), objectiveDesign(std::move(objectiveDesign))
    {}

    bool HasAchiever() const;
    std::string AchieverBaseTitle() const;
    GameEntity* AchieverEntity() const;
    /// That of the prop, or the one that it is known by.
    Merchandise* AchieverMerchandise() const;
    const std::shared_ptr<GameEntityObjectiveDesign>& ObjectiveDesign() const { return objectiveDesign; }

    std::string Title() const;
    /// With the character's name before a part of his body.
    std::string TitleAutoAppendCharacterName() const;
    void SetOverrideTitle(std::string value) { overrideTitle = std::move(value); }

private:
    std::shared_ptr<MerchandiseOrGameEntity> achiever;
    std::shared_ptr<GameEntityObjectiveDesign> objectiveDesign;
    std::string overrideTitle;
};
using GameEntityObjectiveDesignRecords = std::vector<std::shared_ptr<GameEntityObjectiveDesignRecord>>;

}
