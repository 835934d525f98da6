/*
 * Adds a bundle of content to stories that are already there, and takes it out again. GameDlcAsset
 * hands each of its groups to a visitor through EachGroup. A group turns its story ids into
 * stories and passes every pair of asset and story to its own override, which knows the place in
 * the story where such an asset belongs. Nothing records what was added: removal walks the same
 * lists again, so ids and assets must not change in between.
 */
#include "game/stories/added/GameDlcAsset.h"
#include "engine/rendering/Texture.h"
#include "framework/wiring/Events.h"
#include "game/flow/GameResources.h"
#include "game/hashtags/Hashtag.h"
#include "game/hashtags/IdHashtagResources.h"
#include "game/shop/MerchandiseShopAsset.h"
#include "game/shop/merchandise/AllMerchandiseStorage.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"

namespace game {

// Adds to what the caller has gathered, in order of first mention. If the list holds A and the ids
// name A, B and B, it ends as A, B. Unknown ids are passed over, and without a dictionary nothing
// is added.
template<class T>
void AssetsForStories<T>::UnionTargetStories(std::vector<Ref<Story>>& stories) const
{
    const EnumIdStoryDict* byId = EnumIdStoryDict::Instance();
    for (StoryId id : targetStoryIds)
        if (Story* story = byId ? byId->Find(id).Get() : nullptr;
            story && std::find(stories.begin(), stories.end(), story) == stories.end())
            stories.push_back(story);
}

template<class T>
std::vector<Ref<Story>> AssetsForStories<T>::TargetStories() const
{
    std::vector<Ref<Story>> stories;
    UnionTargetStories(stories);
    return stories;
}

template<class T>
void AssetsForStories<T>::AddAssetsToStories() const
{
    // Only assets need a null check, as UnionTargetStories lets no null story in.
    for (T* asset : assets)
        for (Story* story : TargetStories())
            if (asset)
                AddAssetToStory(*asset, *story);
}

template<class T>
void AssetsForStories<T>::RemoveAssetsFromStories() const
{
    for (T* asset : assets)
        for (Story* story : TargetStories())
            if (asset)
                RemoveAssetFromStory(*asset, *story);
}

// The member templates are defined in this source file, so other files can link only to the kinds
// instantiated here. A new kind of asset needs a line of its own, below the definitions.
template class AssetsForStories<StoryMissionDesignStorage>;
template class AssetsForStories<MerchandiseShopAsset>;
template class AssetsForStories<Hashtag>;

SceneObject* GameDlcAsset::Skin::ToyBoxTemplate() const
{
    const auto* byType = EnumIdGameDlcToyBoxTemplateDict::Instance();
    return byType ? byType->Find(toyBoxType).Get() : nullptr;
}

void GameDlcAsset::MissionDesignsForStories::AddAssetToStory(
    StoryMissionDesignStorage& deck, Story& story) const
{
    story.DynamicMissionStorage().Add(&deck);
}

void GameDlcAsset::MissionDesignsForStories::RemoveAssetFromStory(
    StoryMissionDesignStorage& deck, Story& story) const
{
    story.DynamicMissionStorage().Remove(&deck);
}

DynamicMerchandiseShopAsset& GameDlcAsset::MerchShopsForStories::GetTargetDynamicShopIn(Story& story) const
{
    // Whatever isn't Prop goes to the deco shop, so a new ShopType would land there too.
    return targetShopType == ShopType::Prop ? story.DynamicPropShop() : story.DynamicDecoShop();
}

void GameDlcAsset::MerchShopsForStories::AddAssetToStory(MerchandiseShopAsset& shop, Story& story) const
{
    GetTargetDynamicShopIn(story).Add(&shop);
    // Props must also be entered among the story's merchandise resources. Removal reads the shop's
    // list anew, so it has to be the same as when the shop was added.
    if (targetShopType == ShopType::Prop)
        for (Merchandise* merchandise : shop.Merchandises())
            story.IdMerchRsc().Add(merchandise);
}

void GameDlcAsset::MerchShopsForStories::RemoveAssetFromStory(MerchandiseShopAsset& shop, Story& story) const
{
    GetTargetDynamicShopIn(story).Remove(&shop);
    if (targetShopType == ShopType::Prop)
        for (Merchandise* merchandise : shop.Merchandises())
            story.IdMerchRsc().Remove(merchandise);
}

void GameDlcAsset::HashtagsForStories::AddAssetToStory(Hashtag& hashtag, Story& story) const
{
    story.IdHashtagRsc().Add(&hashtag);
}

void GameDlcAsset::HashtagsForStories::RemoveAssetFromStory(Hashtag& hashtag, Story& story) const
{
    story.IdHashtagRsc().Remove(&hashtag);
}

// The three lists have element types without a common base, so the visitor must be a generic
// lambda. It is copied for each list, and one that gathers something has to capture by reference.
template<class Visit>
void GameDlcAsset::EachGroup(const Visit& visit) const
{
    std::ranges::for_each(allMissionDesignsForStories, visit);
    std::ranges::for_each(allMerchShopsForStories, visit);
    std::ranges::for_each(allHashtagsForStories, visit);
}

std::vector<Ref<Story>> GameDlcAsset::TargetStories() const
{
    std::vector<Ref<Story>> stories;
    // One list goes through all groups, which keeps out doubles between them as well: decks for A
    // and B and hashtags for B and C give A, B, C.
    EachGroup([&](const auto& group) { group.UnionTargetStories(stories); });
    return stories;
}

void GameDlcAsset::AddToGame() const
{
    EachGroup([](const auto& group) { group.AddAssetsToStories(); });
}

void GameDlcAsset::RemoveFromGame() const
{
    EachGroup([](const auto& group) { group.RemoveAssetsFromStories(); });
}

EnumIdGameDlcToyBoxTemplateDict* EnumIdGameDlcToyBoxTemplateDict::Instance()
{
    return GameResources::Shared(&GameResources::idDlcToyBox);
}

/// Toolbox: Hands the look of added content to displays.
class GameDlcAssetInfoSync : public AgentInfoSyncBase<GameDlcAsset>
{
public:
    LocalizedTextEvent title;
    ColorEvent color;
    TextureEvent icon;

    // Raises defaults when there is no actor, so that a display doesn't keep the look of the one
    // before.
    void SyncInfo() override
    {
        title.Raise(actor ? actor->skin.title : LocalizedText());
        color.Raise(actor ? actor->skin.color : Color::White);
        icon.Raise(actor ? actor->skin.icon.Get() : nullptr);
    }

    DESCRIBE(GameDlcAssetInfoSync, AgentInfoSyncBase, (title, color, icon))
};

}
