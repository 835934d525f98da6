/*
 * Filters props by merchandise and hashtags, both of which have to be met. The list searches share
 * the check in IsGameEntityValid, while BasicHouseRequirement offers the same pair as one object
 * for callers that work with requirements.
 */
#include "game/missions/objectives/GameEntityFinder.h"
#include "game/entities/GameEntity.h"

namespace game {

std::shared_ptr<GameEntityRequirement> GameEntityFinder::BasicHouseRequirement() const
{
    // Copies are handed out, so the result doesn't depend on how long the finder lives.
    auto merchandise = std::make_shared<GameEntityMerchandiseRequirement>(merchandiseRequirement);
    auto hashtags = std::make_shared<GameEntityHashtagRequirement>(hashtagRequirement);
    // An empty part is left out instead of being wrapped in a list. If both are empty, the empty
    // merchandise requirement is the result.
    if (hashtags->IsEmpty())
        return merchandise;
    if (merchandise->IsEmpty())
        return hashtags;
    return std::make_shared<GameEntityRequirementList>(
        GameEntityRequirementList::List{merchandise, hashtags}, GameEntityRequirementLogicType::Every);
}

bool GameEntityFinder::IsGameEntityValid(GameEntity* gameEntity) const
{
    return gameEntity && merchandiseRequirement.HasMetForProp(gameEntity) &&
        hashtagRequirement.HasMetForProp(gameEntity);
}

bool GameEntityFinder::ExistIn(const std::vector<Ref<GameEntity>>& entities) const
{
    return std::ranges::any_of(entities, [this](GameEntity* entity) { return IsGameEntityValid(entity); });
}

std::vector<Ref<GameEntity>> GameEntityFinder::FindIn(const std::vector<Ref<GameEntity>>& entities) const
{
    std::vector<Ref<GameEntity>> found;
    // Keeps the order of the input, and an entity listed twice is found twice.
    std::ranges::copy_if(entities, std::back_inserter(found),
        [this](GameEntity* entity) { return IsGameEntityValid(entity); });
    return found;
}

bool GameEntityFinder::IsSameAs(const GameEntityFinder* otherFinder) const
{
    return otherFinder && merchandiseRequirement.IsSameAs(&otherFinder->merchandiseRequirement) &&
        hashtagRequirement.IsSameAs(&otherFinder->hashtagRequirement);
}

std::string GameEntityFinder::ToString() const
{
    // With both parts empty the merchandise title is used.
    if (hashtagRequirement.IsEmpty())
        return merchandiseRequirement.Title();
    if (merchandiseRequirement.IsEmpty())
        return hashtagRequirement.ToString();
    return Strings::Format("{0} && {1}", merchandiseRequirement.Title(), hashtagRequirement);
}

}
