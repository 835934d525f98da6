#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/stories/StoryStorage.h"

namespace engine {
class Texture2D;
}

namespace game {

class DynamicMerchandiseShopAsset;
class Hashtag;
class MerchandiseShopAsset;
class StoryMissionDesignStorage;

/// Some assets, and the stories that they are added to.
template<class T>
class AssetsForStories
{
public:
    std::vector<StoryId> targetStoryIds;
    std::vector<Ref<T>> assets;

    virtual ~AssetsForStories() = default;

    /// Those that the scene's resources know, each once.
    std::vector<Ref<Story>> TargetStories() const;
    void UnionTargetStories(std::vector<Ref<Story>>& stories) const;
    void AddAssetsToStories() const;
    void RemoveAssetsFromStories() const;

    DESCRIBE(AssetsForStories, void, (targetStoryIds, assets), (TargetStories))

protected:
    virtual void AddAssetToStory(T& asset, Story& story) const = 0;
    virtual void RemoveAssetFromStory(T& asset, Story& story) const = 0;
};

/// One bundle of added content: cards, merchandise and hashtags for stories that are there already. Nothing
/// of it is written into them, or saved.
class GameDlcAsset : public DataAsset
{
public:
    struct Skin
    {
        enum class ToyBoxType
        {
            Default = 0,
            Big = 1
        };

        ToyBoxType toyBoxType = ToyBoxType::Default;
        LocalizedText title;
        Color color{0.5f, 0.5f, 0.5f, 1};
        Ref<Texture2D> icon;

        SceneObject* ToyBoxTemplate() const;

        DESCRIBE(Skin, void, (toyBoxType, title, color, icon), (ToyBoxTemplate))
    };

    struct MissionDesignsForStories : AssetsForStories<StoryMissionDesignStorage>
    {
        void AddAssetToStory(StoryMissionDesignStorage& deck, Story& story) const override;
        void RemoveAssetFromStory(StoryMissionDesignStorage& deck, Story& story) const override;

        DESCRIBE(MissionDesignsForStories, AssetsForStories, ())
    };
    struct MerchShopsForStories : AssetsForStories<MerchandiseShopAsset>
    {
        enum class ShopType
        {
            Prop = 0,
            Deco = 1 ///< The hashtags that it sells must be listed as well.
        };

        ShopType targetShopType = ShopType::Prop;

        DynamicMerchandiseShopAsset& GetTargetDynamicShopIn(Story& story) const;
        void AddAssetToStory(MerchandiseShopAsset& shop, Story& story) const override;
        void RemoveAssetFromStory(MerchandiseShopAsset& shop, Story& story) const override;

        DESCRIBE(MerchShopsForStories, AssetsForStories, (targetShopType))
    };
    struct HashtagsForStories : AssetsForStories<Hashtag>
    {
        void AddAssetToStory(Hashtag& hashtag, Story& story) const override;
        void RemoveAssetFromStory(Hashtag& hashtag, Story& story) const override;

        DESCRIBE(HashtagsForStories, AssetsForStories, ())
    };

    Skin skin;
    std::vector<MissionDesignsForStories> allMissionDesignsForStories;
    std::vector<MerchShopsForStories> allMerchShopsForStories;
    std::vector<HashtagsForStories> allHashtagsForStories;

    std::vector<Ref<Story>> TargetStories() const;
    void AddToGame() const;
    void RemoveFromGame() const;

private:
    template<class Visit>
    void EachGroup(const Visit& visit) const;

    DESCRIBE(GameDlcAsset, DataAsset,
        (skin, allMissionDesignsForStories, allMerchShopsForStories, allHashtagsForStories), (TargetStories))
};
DESCRIBE_ENUM(GameDlcAsset::Skin::ToyBoxType, Default, Big)
DESCRIBE_ENUM(GameDlcAsset::MerchShopsForStories::ShopType, Prop, Deco)

/// The toy boxes in which added content stands on the shelf.
class EnumIdGameDlcToyBoxTemplateDict
    : public EnumIdObjectDict<GameDlcAsset::Skin::ToyBoxType, Ref<SceneObject>>
{
public:
    /// That of the scene's resources, or none.
    static EnumIdGameDlcToyBoxTemplateDict* Instance();

    DESCRIBE(EnumIdGameDlcToyBoxTemplateDict, EnumIdObjectDict, ())
};

}
