#pragma once
#include "framework/motion/spawning/AgentsSpawner.h"
#include "game/shop/MerchandiseShopAsset.h"

namespace framework {
class BoolBehaviour;
class NumberBehaviour;
}

namespace game {

/// The shelf of the shop: decides what of its asset is on offer and in which order, and keeps a slot for
/// each. Without an asset it is the prop shop of the current story.
class MerchandiseShop : public AgentBehaviour<MerchandiseShopAsset>
{
public:
    using Requires = Classes<AgentsSpawner>;
    using List = MerchandiseShopAsset::List;

    enum class ContentFilter
    {
        All = 0,
        Third = 3,
        Second = 4,
        First = 5
    };

    enum class SortMethod
    {
        Shuffle = 0, ///< What was on offer today stays in its slot.
        Price = 1
    };

    std::vector<ContentFilter> navigateFilterSequence{
        ContentFilter::First, ContentFilter::Second, ContentFilter::Third};
    int maxAmount = 999;
    SortMethod sortMethod = SortMethod::Price;
    float preferMerchHelpToUnlockMission = 0.5f; ///< 0 to 1, as is the next.
    float preventDuplicateTemplate = 0.5f;
    bool excludePurchasedBeforeComplete = true; ///< Until the story ends, or everything has been bought.
    Ref<NumberBehaviour> purchaseCountLimit;
    bool autoSelectSpawnedSelectable = true;
    bool updateOnMerchChanged = false;
    Ref<BoolBehaviour> syncHasMoney, syncHasReachedPurchaseLimit;
    ContentFilter currentCntentFilter = ContentFilter::All;

    Event<MerchandiseShop*> ContentChanged;

    ContentFilter CurrentContentFilter() const { return currentCntentFilter; }
    void CurrentContentFilter(ContentFilter value) { Change(currentCntentFilter, value); }
    int CurrentContentFilterAsInt() const { return static_cast<int>(currentCntentFilter); }
    void CurrentContentFilterAsInt(int value) { CurrentContentFilter(static_cast<ContentFilter>(value)); }
    SortMethod CurrentSortMethod() const { return sortMethod; }
    void CurrentSortMethod(SortMethod value) { Change(sortMethod, value); }
    NumberBehaviour* PurchaseCountLimit() const { return purchaseCountLimit; }
    void PurchaseCountLimit(NumberBehaviour* value);
    int MaxAmount() const { return maxAmount; }
    void MaxAmount(int value) { maxAmount = std::max(value, 1); }
    bool ExcludePurchasedBeforeComplete() const { return excludePurchasedBeforeComplete; }
    void ExcludePurchasedBeforeComplete(bool value) { excludePurchasedBeforeComplete = value; }
    PlayerScore::ScoreType ShopMoneyType() const { return shopMoneyType; }

    List GetMerchandisesByContentFilter(ContentFilter filter) const;
    /// Locked things too.
    bool HasAnyMerchandiseInContentFilter(ContentFilter filter) const;
    bool HasPurchasableMerchandiseInContentFilter(ContentFilter filter) const
    {
        return !GetMerchandisesByContentFilter(filter).empty();
    }
    MerchandiseShopCategory* GetCategoryByContentFilter(ContentFilter filter) const;

    /// Past those with nothing on offer, and no further than the ends.
    void NavigateContentFilter(int offset);
    void ValidateCurrentContentFilter() { NavigateContentFilter(0); }
    void UpdateShopContent();
    /// For keys and pads. What is selected stays so if he can pay nothing.
    void SelectFirstAffordable() const;
    /// The flags for money and for the limit.
    void UpdateParams();
    void LogShuffleComparerDict() const;

    void OnEnable() override;
    void OnDisable() override { merchandiseChanges.clear(); }

private:
    /// How early a merchandise comes in the shuffle.
    struct MerchandiseShuffleComparer
    {
        Id128 guid; ///< Settles a tie.
        int helpToUnlockMissionsCount = 0;
        float score = 0;

        std::string ToString() const;
    };

    template<class T>
    void Change(T& setting, T value)
    {
        if (std::exchange(setting, value) != value && EnabledAndActive())
            UpdateShopContent();
    }

    Ref<MerchandiseShopAsset> DefaultActor() const override;
    void OnActorChanged(Ref<MerchandiseShopAsset> previous) override;
    void UpdateShopMoneyType();
    void SortByShuffle(List& offer);
    void Reshuffle();
    void SortIntoSlots(List& offer);
    void Show(const List& offer);

    PlayerScore::ScoreType shopMoneyType = PlayerScore::ScoreType::Prop;
    int lastClearDisplayIndexTimePoints = -1;
    int lastShufflePropsCount = -1;
    RandomGenerator guids;
    std::map<Ref<Merchandise>, MerchandiseShuffleComparer, Ref<Merchandise>::Order>
        merchandisesShuffleComparerDict;
    std::map<Ref<Merchandise>, int, Ref<Merchandise>::Order> merchDisplayIndexDict;
    std::vector<EventToken> merchandiseChanges;

    DESCRIBE(MerchandiseShop, AgentBehaviour<MerchandiseShopAsset>,
        (navigateFilterSequence, maxAmount, sortMethod, preferMerchHelpToUnlockMission,
            preventDuplicateTemplate, excludePurchasedBeforeComplete, purchaseCountLimit,
            autoSelectSpawnedSelectable, updateOnMerchChanged, syncHasMoney, syncHasReachedPurchaseLimit,
            currentCntentFilter),
        ((void(ContentFilter))CurrentContentFilter, (void(int))CurrentContentFilterAsInt,
            (void(SortMethod))CurrentSortMethod, (void(int))MaxAmount,
            (void(bool))ExcludePurchasedBeforeComplete, NavigateContentFilter, ValidateCurrentContentFilter,
            UpdateShopContent, SelectFirstAffordable, UpdateParams, LogShuffleComparerDict, ShopMoneyType))
};
DESCRIBE_ENUM(MerchandiseShop::ContentFilter, All, Third, Second, First)
DESCRIBE_ENUM(MerchandiseShop::SortMethod, Shuffle, Price)

}
