/*
 * Turns saved prop identifiers into live entities through the registry and keeps the result as a
 * cache beside them. Entities() fills that cache, and GetEntityOrMerchandiseAt() reads through it
 * and falls back to what the identifier knows of the merchandise.
 */
#include "game/entities/identity/SavableGameEntityList.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/GameSceneController.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/shop/merchandise/MerchandiseOrGameEntity.h"

namespace game {

const std::vector<Ref<GameEntity>>& SavableGameEntityList::Entities() const
{
    // The cache counts as fresh while its size matches: after Add() there are 4 ids against 3
    // cached places, so the next call looks all of them up again.
    if (entities.size() == ids.size() ||
        GameSceneController::InstanceCurrentStateType() == GameSceneController::StateTypes::Opening)
        return entities;
    // What is not found now is taken for gone, so the registry must be that of this frame.
    GameEntityStorage::All();
    entities.clear();
    // Rooms that are not shown are searched too, or their props would pass for gone.
    for (const GameEntityIdentifier& id : ids)
        entities.push_back(GameEntityStorage::FindByIdentifier(id, true));
    return entities;
}

void SavableGameEntityList::Add(GameEntity* entity)
{
    // The identifier is built from the prop, so its id has to be settled first.
    GameEntityIdentifierManager::ValidatePropId(entity);
    ids.emplace_back(entity);
}

void SavableGameEntityList::Set(const GameEntity* entity, int index)
{
    if (index >= 0 && index < Count())
        ids[index].SetBy(entity);
    else
        Log::Warning({}, "{0} out of bounds!", index);
}

MerchandiseOrGameEntity SavableGameEntityList::GetEntityOrMerchandiseAt(int index) const
{
    if (index < 0 || index >= Count())
        return {};
    // While the scene opens the cache may be shorter than the ids, hence the second bounds check.
    if (const auto& found = Entities(); index < std::ssize(found) && found[index])
        return MerchandiseOrGameEntity(found[index].Get());
    return MerchandiseOrGameEntity(GetMerchandiseOfEntityAt(index));
}

Merchandise* SavableGameEntityList::GetMerchandiseOfEntityAt(int index) const
{
    return index >= 0 && index < Count() ? ids[index].FindMerchandise() : nullptr;
}

std::string SavableGameEntityList::ToString() const
{
    std::vector<std::string> texts;
    for (const GameEntityIdentifier& id : ids)
        texts.push_back(id.ToString());
    return Strings::Format("{0} ids ({1})", Count(), Strings::Join(texts, ", "));
}

}
