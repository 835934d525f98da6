#pragma once
#include "game/entities/identity/GameEntityIdentifier.h"

namespace game {

class MerchandiseOrGameEntity;

/// Props that a saved record names, found again in the house when somebody asks.
class SavableGameEntityList
{
public:
    std::vector<GameEntityIdentifier> ids;

    /// Place for place with `ids`, none for a prop that is gone. Nothing is looked up while the scene opens.
    const std::vector<Ref<GameEntity>>& Entities() const;
    int Count() const { return static_cast<int>(ids.size()); }

    /// The prop gets an id if it needs one.
    void Add(GameEntity* entity);
    void Set(const GameEntity* entity, int index);
    /// The prop, or its merchandise when it is gone; empty for a wrong index.
    MerchandiseOrGameEntity GetEntityOrMerchandiseAt(int index) const;
    Merchandise* GetMerchandiseOfEntityAt(int index) const;

    std::string ToString() const;
    void OnAfterDeserialize() { entities.clear(); }

    DESCRIBE(SavableGameEntityList, void, (ids), (Entities, Count))

private:
    mutable std::vector<Ref<GameEntity>> entities;
};

}
