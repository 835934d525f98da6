/*
 * Lists the game entities below a player and their merchandise once, on construction, and answers
 * from those lists whether something is his. Nothing here refreshes them, so what he puts on later
 * is not found.
 */
#include "game/player/PlayerEntities.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"

namespace game {

PlayerEntities::PlayerEntities(const Component& player)
{
    for (GameEntity* entity : player.GetAllBelow<GameEntity>(true)) {
        childEntities.push_back(entity);
        if (entity->merchandise)
            childMerchandises.push_back(entity->merchandise);
        // Upper and lower case matter: "forehead" would match, "Head" would not.
        if (entity->Name().find("head") != std::string::npos)
            head = entity;
    }
}

void PlayerEntities::Head(GameEntity* value) { head = value; }

GameEntity* PlayerEntities::HisHead()
{
    const Player* man = Player::Instance();
    return man ? man->Entities().Head() : nullptr;
}

bool PlayerEntities::Contains(const GameEntity* gameEntity) const
{
    return gameEntity &&
        std::ranges::any_of(childEntities, [&](const auto& own) { return own.Get() == gameEntity; });
}

bool PlayerEntities::ContainsMerchandise(const Merchandise* merchandise) const
{
    return merchandise &&
        std::ranges::any_of(childMerchandises, [&](const auto& own) { return own.Get() == merchandise; });
}

bool PlayerEntities::ContainsEveryMerchandiseIn(const Merchandises& merchandises) const
{
    // The check for emptiness is needed, because all_of is true for an empty list; any_of below is
    // false for one by itself.
    return !merchandises.empty() &&
        std::ranges::all_of(merchandises, [this](const auto& one) { return ContainsMerchandise(one); });
}

bool PlayerEntities::ContainsAnyMerchandiseIn(const Merchandises& merchandises) const
{
    return std::ranges::any_of(merchandises, [this](const auto& one) { return ContainsMerchandise(one); });
}

}
