#pragma once
#include "game/Game.h"

namespace framework {
class TemplateSpawner;
}

namespace game {

class GameEntity;
class Merchandise;

/// Names a prop: one that is still to be made of a merchandise, or one that is there already. A copy names
/// the same prop and has no listeners.
class MerchandiseOrGameEntity
{
public:
    enum class ContentType
    {
        Null = 0,
        Merchandise = 1,
        GameEntity = 2
    };

    Ref<game::Merchandise> merchandise;
    Ref<game::GameEntity> gameEntity;

    Event<MerchandiseOrGameEntity*> Changed;

    MerchandiseOrGameEntity() = default;
    MerchandiseOrGameEntity(game::Merchandise* merchandise);
    MerchandiseOrGameEntity(game::GameEntity* gameEntity);
    MerchandiseOrGameEntity(const MerchandiseOrGameEntity& other)
        : merchandise(other.merchandise), gameEntity(other.gameEntity)
    {}
    /// Tells nobody, unlike `CopyFrom`.
    MerchandiseOrGameEntity& operator=(const MerchandiseOrGameEntity& other)
    {
        merchandise = other.merchandise;
        gameEntity = other.gameEntity;
        return *this;
    }

    // Writing one clears the other.
    game::Merchandise* Merchandise() const { return merchandise; }
    void Merchandise(game::Merchandise* value);
    game::GameEntity* GameEntity() const { return gameEntity; }
    void GameEntity(game::GameEntity* value);
    void SetToNull();
    void CopyFrom(const MerchandiseOrGameEntity& source);

    ContentType Type() const
    {
        return merchandise ? ContentType::Merchandise
            : gameEntity   ? ContentType::GameEntity
                           : ContentType::Null;
    }
    bool IsEmpty() const { return !merchandise && !gameEntity; }
    game::Merchandise* MerchandiseIncludingEntityOwned() const;
    std::string BaseTitle() const;
    /// A new prop of the merchandise, or a clone of the entity.
    game::GameEntity* InstantiateEntity(TemplateSpawner* spawner = nullptr) const;
    std::string ToString() const;

    DESCRIBE(MerchandiseOrGameEntity, void, (merchandise, gameEntity),
        (Type, IsEmpty, MerchandiseIncludingEntityOwned, BaseTitle))
};
DESCRIBE_ENUM(MerchandiseOrGameEntity::ContentType, Null, Merchandise, GameEntity)

}
