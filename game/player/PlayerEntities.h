#pragma once
#include "game/Game.h"

namespace game {

class GameEntity;
class Merchandise;

/// The entities that a player is made of and wears, as they were when somebody first asked.
class PlayerEntities
{
public:
    using Merchandises = std::vector<Ref<Merchandise>>;

    explicit PlayerEntities(const Component& player);

    const std::vector<Ref<GameEntity>>& All() const { return childEntities; }
    const Merchandises& ChildMerchandises() const { return childMerchandises; }
    /// The last one with "head" in its name.
    GameEntity* Head() const { return head; }
    void Head(GameEntity* value);
    /// Of the first player, or none while nobody plays.
    static GameEntity* HisHead();

    bool Contains(const GameEntity* gameEntity) const;
    bool ContainsMerchandise(const Merchandise* merchandise) const;
    // Both are false for an empty list.
    bool ContainsEveryMerchandiseIn(const Merchandises& merchandises) const;
    bool ContainsAnyMerchandiseIn(const Merchandises& merchandises) const;

private:
    std::vector<Ref<GameEntity>> childEntities;
    Merchandises childMerchandises;
    Ref<GameEntity> head;
};

}
