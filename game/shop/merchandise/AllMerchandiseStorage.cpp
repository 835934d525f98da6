/*
 * Looks merchandise up by name, either in the current story and then in the shared resources, or
 * among the global merchandise, whose one loader serves all three global methods.
 */
#include "game/shop/merchandise/AllMerchandiseStorage.h"

#include "framework/wiring/Loaders.h"
#include "game/flow/GameResources.h"
#include "game/flow/TempGameData.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"

namespace game {

static ObjectsResourcesLoader<Merchandise> globalMerchandises{"Global Merchandises"};
// Replaces the static loader with a new one, so what the old one had loaded isn't carried on.
static const ResetAtStart forget{
    [] { globalMerchandises = ObjectsResourcesLoader<Merchandise>("Global Merchandises"); }};

Merchandise* AllMerchandiseStorage::FindMerchandiseByName(const std::string& name)
{
    // The story comes first, so its own merchandise wins over a shared one of the same name.
    if (Merchandise* found = TempGameData::CurrentStory()->IdMerchRsc().Find(name))
        return found;
    const GameResources* resources = GameResources::Instance();
    return resources ? resources->sharedIdMerchs.Find(name) : nullptr;
}

const std::vector<Ref<Merchandise>>& GlobalMerchandisesStorage::All() { return globalMerchandises.Objects(); }

Merchandise* GlobalMerchandisesStorage::FindMerchandiseByName(std::string_view merchandiseName)
{
    for (Merchandise* merchandise : globalMerchandises.Objects())
        if (merchandise->Name() == merchandiseName)
            return merchandise;
    return nullptr;
}

int GlobalMerchandisesStorage::TotalAmount()
{
    int total = 0;
    for (const Merchandise* merchandise : globalMerchandises.Objects())
        total += merchandise->Amount();
    return total;
}

}
