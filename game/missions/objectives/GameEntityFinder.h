#pragma once
#include "game/missions/objectives/GameEntityRequirement.h"

namespace game {

/// Picks the props that are of some merchandise and carry some hashtags.
class GameEntityFinder
{
public:
    GameEntityMerchandiseRequirement merchandiseRequirement;
    GameEntityHashtagRequirement hashtagRequirement;

    GameEntityFinder() = default;
    explicit GameEntityFinder(GameEntityHashtagRequirement hashtags) : hashtagRequirement(std::move(hashtags))
    {}
    explicit GameEntityFinder(GameEntityMerchandiseRequirement merchandise)
        : merchandiseRequirement(std::move(merchandise))
    {}

    /// Both requirements as one, made anew for each question.
    std::shared_ptr<GameEntityRequirement> BasicHouseRequirement() const;
    bool IsGameEntityValid(GameEntity* gameEntity) const;
    bool ExistIn(const std::vector<Ref<GameEntity>>& entities) const;
    std::vector<Ref<GameEntity>> FindIn(const std::vector<Ref<GameEntity>>& entities) const;
    bool IsSameAs(const GameEntityFinder* otherFinder) const;
    std::string ToString() const;

    DESCRIBE(GameEntityFinder, void, (merchandiseRequirement, hashtagRequirement), (BasicHouseRequirement))
};

}
