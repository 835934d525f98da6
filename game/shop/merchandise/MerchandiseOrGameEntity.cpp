/*
 * Holds either a merchandise or an entity and tells listeners when that changes. The setters
 * replace both references at once through a temporary, and the assignment leaves Changed alone, so
 * listeners stay subscribed.
 */
#include "game/shop/merchandise/MerchandiseOrGameEntity.h"

#include "game/entities/GameEntity.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

MerchandiseOrGameEntity::MerchandiseOrGameEntity(game::Merchandise* merchandise) : merchandise(merchandise) {}

MerchandiseOrGameEntity::MerchandiseOrGameEntity(game::GameEntity* gameEntity) : gameEntity(gameEntity) {}

void MerchandiseOrGameEntity::Merchandise(game::Merchandise* value)
{
    // Setting null while an entity is held ends here too, as the merchandise is null already;
    // SetToNull is what clears either kind.
    if (value == merchandise)
        return;
    *this = value;
    Changed.Raise(this);
}

void MerchandiseOrGameEntity::GameEntity(game::GameEntity* value)
{
    if (value == gameEntity)
        return;
    *this = value;
    Changed.Raise(this);
}

void MerchandiseOrGameEntity::SetToNull()
{
    // An entity that was destroyed counts too: whoever shows a copy of it has yet to hear.
    if (!merchandise.Identity() && !gameEntity.Identity())
        return;
    *this = MerchandiseOrGameEntity();
    Changed.Raise(this);
}

// Goes through the setters, so Changed is raised just when the target really differs.
void MerchandiseOrGameEntity::CopyFrom(const MerchandiseOrGameEntity& source)
{
    if (source.merchandise)
        Merchandise(source.merchandise);
    else if (source.gameEntity)
        GameEntity(source.gameEntity);
    else
        SetToNull();
}

// A merchandise held directly comes first; otherwise the entity is asked for its own.
Merchandise* MerchandiseOrGameEntity::MerchandiseIncludingEntityOwned() const
{
    return merchandise || !gameEntity ? merchandise.Get() : gameEntity->Merchandise();
}

std::string MerchandiseOrGameEntity::BaseTitle() const
{
    return gameEntity ? gameEntity->BaseTitle() : merchandise ? merchandise->BaseTitle() : std::string();
}

// The spawner matters for a merchandise alone; a clone ignores it, and an empty target gives null.
GameEntity* MerchandiseOrGameEntity::InstantiateEntity(TemplateSpawner* spawner) const
{
    return merchandise ? merchandise->InstantiateTemplate(spawner)
        : gameEntity   ? gameEntity->Clone()
                       : nullptr;
}

std::string MerchandiseOrGameEntity::ToString() const
{
    return Strings::Format("{0} ({1}): {2}, {3}", "MerchandiseOrGameEntity", Type(), merchandise, gameEntity);
}

}
