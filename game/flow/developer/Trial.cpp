#include "game/flow/developer/Trial.h"
#include "engine/system/App.h"
#include "engine/system/Reset.h"
#include "game/flow/TempGameData.h"
#include "game/flow/developer/StoryMissionDesignEditorTest.h"
#include "game/shop/MerchandiseShopAsset.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"

namespace game {

namespace {

Ref<StoryMissionDesign> triedCard;
MerchandiseShopAsset::List triedGoods;
ResetAtStart reset{[] {
    triedCard = nullptr;
    triedGoods.clear();
    Trial::firstRoom.clear();
}};

void SetUp(Scene, LoadMode mode)
{
    if (mode != LoadMode::Single)
        return;
    if (triedCard)
        SceneObject::Make("Trial")->Add<StoryMissionDesignEditorTest>()->testDesign = triedCard;
    if (Story* story = TempGameData::CurrentStory())
        for (MerchandiseShopAsset* shop : {story->PropShopMerchStorage(), story->DecoShopMerchStorage()})
            if (shop)
                shop->editorTestMerchandises = triedGoods;
}

template<class T>
T* Find(const std::string& path, std::string& problem)
{
    EngineObject* found = Assets::Find(path, TypeOf<T>());
    if (!found)
        problem = "there is no " + TypeOf<T>().name + " " + path;
    return found ? found->As<T>() : nullptr;
}

}

std::string Trial::Begin() const
{
    std::string problem;
    if (!card.empty())
        triedCard = Find<StoryMissionDesign>(card, problem);
    for (const std::string& path : goods)
        triedGoods.emplace_back(Find<Merchandise>(path, problem));
    if (!problem.empty())
        return problem;
    firstRoom = room;
    App::IsEditor(true);
    Scenes::SceneLoaded.Add(SetUp);
    return {};
}

}
