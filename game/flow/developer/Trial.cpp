/*
 * Looks up the card and goods that a developer names and keeps them, with the room, in statics
 * that outlive the scenes. Begin hooks SetUp to scene loading, and from then on SetUp gives each
 * scene loaded singly one object for the card and one for the goods, as far as they were asked
 * for. The reset empties the statics.
 */
#include "game/flow/developer/Trial.h"
#include "engine/system/App.h"
#include "engine/system/Reset.h"
#include "game/flow/TempGameData.h"
#include "game/flow/developer/StoryMissionDesignEditorTest.h"
#include "game/house/layout/HousePreset.h"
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

/// Lays them in front. It never rests, because added content makes new shops while a scene begins.
class GoodsOnTrial : public Component
{
public:
    void OnFrame() override
    {
        Story* story = TempGameData::CurrentStory();
        // Compared on each frame, so that a shop made later gets the goods too, while one that has
        // them already is left alone.
        for (MerchandiseShopAsset* shop : {story->PropShopMerchStorage(), story->DecoShopMerchStorage()})
            if (shop && shop->editorTestMerchandises != triedGoods) {
                shop->editorTestMerchandises = triedGoods;
                for (const Merchandise* tried : triedGoods)
                    shop->GetCategory(tried->CategoryType())->LockCategoryTypePurchaseAmount(0);
            }
    }

private:
    DESCRIBE(GoodsOnTrial, Component, ())
};

/// Begins with the card. A new game is neither told about nor asked for its house: it gets the first
/// furnished one.
class CardOnTrial : public Component
{
public:
    void OnStart() override { StartRoutine("Begin", Begin()); }

private:
    Routine Begin()
    {
        if (Story* story = TempGameData::CurrentStory(); story->IsNewGame()) {
            story->MarkHasPlayedDeco();
            co_await Furnish(*story);
        }
        // Added only after the furnishing has ended, so that the card's test does not start while
        // the house is still loading.
        object->Add<StoryMissionDesignEditorTest>()->testDesign = triedCard;
    }
    static Routine Furnish(const Story& story)
    {
        // An empty entry, another preset type or an invalid preset is passed over; without a match
        // the house stays as it is.
        const auto isFurnished = [](const auto& preset) {
            return preset && preset->presetType == HousePreset::PresetType::Preset && preset->IsValid();
        };
        const auto preset = std::ranges::find_if(story.newHousePresets, isFurnished);
        const Ref<HouseSaver> house = HouseSaver::Instance();
        if (!house || preset == story.newHousePresets.end())
            co_return;
        // A house that has gone counts as not busy. Otherwise the wait would use it after its end;
        // hence also the second check before loading.
        const auto isBusy = [house] { return house && (!house->HasInitialized() || house->IsLoading()); };
        co_await While(isBusy);
        if (house)
            house->LoadHouseFromData(&(*preset)->Layout(), {.excludeNotPlaceable = true});
        co_await While(isBusy);
    }

    DESCRIBE(CardOnTrial, Component, ())
};

void SetUp(Scene, LoadMode mode)
{
    // A scene loaded in another mode gets nothing, or the trial's objects would be there twice.
    if (mode != LoadMode::Single)
        return;
    if (triedCard)
        SceneObject::Make("Trial")->Add<CardOnTrial>();
    if (!triedGoods.empty())
        SceneObject::Make("Goods on trial")->Add<GoodsOnTrial>();
}

template<class T>
T* Find(const std::string& path, const char* kind, const char* example, std::string& problem)
{
    // The problem is written only on failure, so a later success does not wipe it out; of several
    // failures the last one is told.
    EngineObject* found = Assets::Find(path, TypeOf<T>());
    if (!found)
        problem =
            Strings::Format("there is no {0} {1}: name it by its path, such as {2}", kind, path, example);
    return found ? found->As<T>() : nullptr;
}

}

std::string Trial::Begin() const
{
    std::string problem;
    if (!card.empty())
        triedCard = Find<StoryMissionDesign>(card, "card", "stories/marrow/cards/sheep", problem);
    for (const std::string& path : goods)
        triedGoods.emplace_back(Find<Merchandise>(path, "merchandise", "props/large/sofa/2_sofa", problem));
    // Leaves before SetUp is hooked in, so that one wrong path holds back the whole trial.
    if (!problem.empty())
        return problem;
    firstRoom = room;
    App::IsEditor(true);
    Scenes::SceneLoaded.Add(SetUp);
    return {};
}

}
