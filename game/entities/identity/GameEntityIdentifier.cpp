/*
 * Fills the identifiers by which saves name props, and numbers the props from a counter kept in
 * the current story's saver. ValidatePropId is the gentle way in, as it leaves an existing id
 * alone, while SetNewPropId replaces it. Both need a current story once an id is to be given.
 */
#include "game/entities/identity/GameEntityIdentifier.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/TempGameData.h"
#include "game/shop/merchandise/AllMerchandiseStorage.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"

namespace game {

namespace {

std::shared_ptr<SavableInt> StoryPropIdCounter()
{
    return TempGameData::CurrentStory()->Saver().GetChildInt("prop_id_counter");
}

}

// No entity gives the invalid id and an empty name, so nothing of an earlier prop is left.
void GameEntityIdentifier::SetBy(const GameEntity* entity)
{
    pid = entity ? entity->PropId() : InvalidPropId;
    merch = entity && entity->Merchandise() ? entity->Merchandise()->Name() : "";
}

Merchandise* GameEntityIdentifier::FindMerchandise() const
{
    return AllMerchandiseStorage::FindMerchandiseByName(merch);
}

std::string GameEntityIdentifier::ToString() const
{
    return Strings::Format("{0} = {1}, {2} = {3}", "PropId", pid, "MerchandiseName", merch);
}

void GameEntityIdentifierManager::ValidatePropId(GameEntity* entity)
{
    if (entity && entity->CanBeSaved() && entity->PropId() == GameEntityIdentifier::InvalidPropId)
        SetNewPropId(entity);
}

void GameEntityIdentifierManager::SetNewPropId(GameEntity* entity)
{
    if (!entity)
        return;
    const auto counter = StoryPropIdCounter();
    // The counter cannot go higher, so it falls back to the highest id in use: if that is 41, the
    // next prop gets 42.
    if (counter->Value() == std::numeric_limits<int>::max())
        ResetIdCounterToMaxEntityPropId();
    counter->Value(TruncateToInt(counter->Value() + 1.0)); // A prop may really have the highest id there is.
    entity->PropId(counter->Value());
}

void GameEntityIdentifierManager::ResetIdCounterToMaxEntityPropId()
{
    // Starting from 0, the invalid id, makes 1 the first id handed out in a house without numbered
    // props.
    int highest = 0;
    for (const Ref<GameEntity>& entity : GameEntityStorage::All())
        if (entity)
            highest = std::max(highest, entity->PropId());
    const auto counter = StoryPropIdCounter();
    if (counter->Value() == highest)
        return;
    Log::Info({}, "Reset {0} ({1}) to max PropId of all GameEntities ({2}).", "storyPropIdCounter",
        counter->Value(), highest);
    counter->Value(highest);
}

}
