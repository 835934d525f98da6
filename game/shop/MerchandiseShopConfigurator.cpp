// What stands around the shelf: the choice between the two shops, and the tabs.
#include "framework/languages/LocalizedTextDisplayer.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/Getters.h"
#include "game/flow/TempGameData.h"
#include "game/shop/MerchandiseShop.h"
#include "game/stories/Story.h"

namespace game {

using ContentFilter = MerchandiseShop::ContentFilter;

/// The tab of one category.
class MerchandiseShopFilterButton : public Component
{
public:
    ContentFilter contentFilter = ContentFilter::First;
    Ref<MerchandiseShop> merchShop;
    Ref<LocalizedTextDisplayer> labelDisplayer;
    Ref<BoolBehaviour> hasAnyMerchandise, isCurrentFilter;
    Ref<IntBehaviour> lockState; ///< Gets a `GenericLockState::StateType`, so it runs from -2 to 1.

    void SetContentFilter()
    {
        if (merchShop)
            merchShop->CurrentContentFilter(contentFilter);
    }

    void SetLabelText(const LocalizedText& text)
    {
        if (labelDisplayer)
            labelDisplayer->Text(text);
    }

    // Tells the bound values whether anything here can be bought and how the category is locked.
    // The lock is worked out anew by LockStateType, and a missing shop or category counts as
    // NoLock.
    void SyncParams()
    {
        BoolBehaviour::Set(hasAnyMerchandise,
            merchShop && merchShop->HasPurchasableMerchandiseInContentFilter(contentFilter));
        MerchandiseShopCategory* category =
            merchShop ? merchShop->GetCategoryByContentFilter(contentFilter) : nullptr;
        IntBehaviour::Set(lockState.Get(),
            static_cast<int>(category ? category->LockStateType() : GenericLockState::StateType::NoLock));
    }

    void OnEnable() override
    {
        // The handler captures this tab, so OnDisable drops the token; what changes meanwhile is
        // caught up by the SyncParams below at the next enabling.
        if (merchShop)
            contentChanges = merchShop->ContentChanged.Add([this](MerchandiseShop*) { SyncParams(); });
        SyncParams();
    }

    // Asked each frame, so the mark follows the filter whoever changes it, without waiting for
    // ContentChanged.
    void OnFrame() override
    {
        BoolBehaviour::Set(isCurrentFilter, merchShop && merchShop->CurrentContentFilter() == contentFilter);
    }

    void OnDisable() override { contentChanges.reset(); }

private:
    EventToken contentChanges;

    DESCRIBE(MerchandiseShopFilterButton, Component,
        (contentFilter, merchShop, labelDisplayer, hasAnyMerchandise, isCurrentFilter, lockState),
        (SetContentFilter, SetLabelText, SyncParams))
};

/// Shows the tabs below it for which the shop has anything, as long as it is filtered at all.
class MerchandiseShopFilterButtonsController : public Component
{
public:
    Ref<MerchandiseShop> merchShop;
    Ref<Transform> uiRoot;

    const std::vector<Ref<MerchandiseShopFilterButton>>& FilterButtons()
    {
        return filterButtonsGetter.GetComponentsInChildren(this, true);
    }

    // A filter of All means no tabs: the root is hidden and the single tabs keep their state.
    // Otherwise HasAnyMerchandiseInContentFilter decides whether a tab is shown, a different
    // question from the purchasable one that the tab asks in its own SyncParams.
    void UpdateFilterButtons()
    {
        const bool isFiltered = merchShop && merchShop->CurrentContentFilter() != ContentFilter::All;
        if (uiRoot)
            uiRoot->object->Active(isFiltered);
        // isFiltered implies a shop, so merchShop needs no check of its own in the loop.
        for (const MerchandiseShopFilterButton* button : FilterButtons())
            if (button && isFiltered)
                button->object->Active(merchShop->HasAnyMerchandiseInContentFilter(button->contentFilter));
    }

    /// All three or none.
    void SetButtonLabels(const std::vector<LocalizedText>& labels)
    {
        // Labels go by position: labels[1] lands on the tab whose filter is Second, wherever that
        // tab lies among the children. Labels past the third are ignored, and two tabs of one
        // category get the same text.
        constexpr std::array order{ContentFilter::First, ContentFilter::Second, ContentFilter::Third};
        if (labels.size() < order.size())
            return;
        for (size_t i = 0; i < order.size(); ++i)
            for (MerchandiseShopFilterButton* button : FilterButtons())
                if (button && button->contentFilter == order[i])
                    button->SetLabelText(labels[i]);
    }

    void OnEnable() override
    {
        UpdateFilterButtons();
        if (merchShop)
            contentChanges =
                merchShop->ContentChanged.Add([this](MerchandiseShop*) { UpdateFilterButtons(); });
    }

    void OnDisable() override { contentChanges.reset(); }

private:
    ComponentsGetter<MerchandiseShopFilterButton> filterButtonsGetter;
    EventToken contentChanges;

    DESCRIBE(MerchandiseShopFilterButtonsController, Component, (merchShop, uiRoot), (UpdateFilterButtons))
};

/// Makes one shelf the prop shop or the sticker shop of the story; each comes back with the tab it was left
/// on.
class MerchandiseShopConfigurator : public Component
{
public:
    // The settings of one shop, with separate amounts and sorting once the story is completed,
    // plus the tab it was left on.
    struct ShopConfig
    {
        // Chooses the story's storage in Stock: Prop takes PropShopMerchStorage, Creativity takes
        // DecoShopMerchStorage.
        enum class MerchStorageType
        {
            Prop = 0,
            Creativity = 1
        };

        static constexpr int noLimit = 999;

        LocalizedText shopTitle;
        MerchStorageType merchStorageType = MerchStorageType::Prop;
        int maxAmount = noLimit, maxAmountInFreeMode = noLimit;
        bool excludePurchasedBeforeComplete = true;
        Ref<NumberBehaviour> purchaseCountLimit;
        MerchandiseShop::SortMethod sortMethod{}, sortMethodInFreeMode{};
        bool contentFilterEnabled = true;
        std::vector<LocalizedText> filterButtonLabels;
        // Running state rather than a setting, so DESCRIBE below leaves it out. ConfigureShop
        // writes it when the other shop takes over.
        ContentFilter lastConfentFilter = ContentFilter::First;

        // Needs a current story, as do SortMethod and MaxAmount, which ask it at each call. A
        // story completed while a shop is set up changes these two settings of the shelf only at
        // the next Stock.
        static bool IsFreeMode() { return TempGameData::CurrentStory()->IsCompleted(); }
        MerchandiseShop::SortMethod SortMethod() const
        {
            return IsFreeMode() ? sortMethodInFreeMode : sortMethod;
        }
        int MaxAmount() const { return IsFreeMode() ? maxAmountInFreeMode : maxAmount; }

        // Only ever raises the amounts: 20 becomes 999, while 1500 stays.
        void DisableAmountLimit()
        {
            maxAmount = std::max(maxAmount, noLimit);
            maxAmountInFreeMode = std::max(maxAmountInFreeMode, noLimit);
        }

        DESCRIBE(ShopConfig, void,
            (shopTitle, merchStorageType, maxAmount, maxAmountInFreeMode, excludePurchasedBeforeComplete,
                purchaseCountLimit, sortMethod, sortMethodInFreeMode, contentFilterEnabled,
                filterButtonLabels))
    };

    Ref<MerchandiseShop> merchShop;
    Ref<LocalizedTextDisplayer> shopTitleDisplayer;
    Ref<MerchandiseShopFilterButtonsController> filterButtonsController;
    std::vector<Ref<SceneObject>> priceDisplayerByTypes; ///< By the kind of money.
    ShopConfig propShopConfig, creativityShopConfig;

    void ConfigurePropShop() { ConfigureShop(propShopConfig); }
    void ConfigureCreativityShop() { ConfigureShop(creativityShopConfig); }

    void DisableAmountLimit()
    {
        propShopConfig.DisableAmountLimit();
        creativityShopConfig.DisableAmountLimit();
        if (!merchShop)
            return;
        // ConfigureShop returns early for the shop already set up, so lastConfig is emptied first;
        // otherwise the raised amounts would not reach merchShop.
        if (ShopConfig* config = std::exchange(lastConfig, nullptr))
            ConfigureShop(*config);
        merchShop->UpdateParams();
    }

private:
    void ConfigureShop(ShopConfig& config);
    void Stock(const ShopConfig& config);

    ShopConfig* lastConfig = nullptr; ///< One of its own two.

    DESCRIBE(MerchandiseShopConfigurator, Component,
        (merchShop, shopTitleDisplayer, filterButtonsController, priceDisplayerByTypes, propShopConfig,
            creativityShopConfig),
        (ConfigurePropShop, ConfigureCreativityShop, DisableAmountLimit))
};
DESCRIBE_ENUM(MerchandiseShopConfigurator::ShopConfig::MerchStorageType, Prop, Creativity)

void MerchandiseShopConfigurator::ConfigureShop(ShopConfig& config)
{
    // Shops are told apart by address, so config must be one of the two members; choosing the same
    // one again changes nothing, not even the tab.
    if (&config == lastConfig)
        return;
    // Must come before Stock, which overwrites the filter of the shelf with that of the new shop.
    if (lastConfig && merchShop)
        lastConfig->lastConfentFilter = merchShop->CurrentContentFilter();
    lastConfig = &config;
    if (shopTitleDisplayer)
        shopTitleDisplayer->Text(config.shopTitle);
    if (merchShop)
        Stock(config);
    if (filterButtonsController && config.contentFilterEnabled)
        filterButtonsController->SetButtonLabels(config.filterButtonLabels);
}

void MerchandiseShopConfigurator::Stock(const ShopConfig& config)
{
    // Closed meanwhile, the shelf is filled once rather than at each setting, and never with a mix of both
    // shops.
    const bool wasEnabled = merchShop->Enabled();
    merchShop->Enabled(false);
    merchShop->CurrentSortMethod(config.SortMethod());
    merchShop->ExcludePurchasedBeforeComplete(config.excludePurchasedBeforeComplete);
    merchShop->MaxAmount(config.MaxAmount());
    Story* story = TempGameData::CurrentStory();
    merchShop->Actor(config.merchStorageType == ShopConfig::MerchStorageType::Prop
            ? story->PropShopMerchStorage()
            : story->DecoShopMerchStorage());
    merchShop->PurchaseCountLimit(config.purchaseCountLimit);
    // A remembered All would make UpdateFilterButtons hide the tabs, so a filtered shop begins at
    // First instead.
    const ContentFilter tab =
        config.lastConfentFilter == ContentFilter::All ? ContentFilter::First : config.lastConfentFilter;
    merchShop->CurrentContentFilter(config.contentFilterEnabled ? tab : ContentFilter::All);
    // Restores rather than switches on, so a shelf that was off stays off with the new settings in
    // it.
    merchShop->Enabled(wasEnabled);

    // The index is the kind of money: for money type 1, display 1 is shown and 0 and 2 are hidden.
    // Empty entries are passed over, and a type beyond the list hides all.
    for (size_t type = 0; type < priceDisplayerByTypes.size(); ++type)
        if (SceneObject* display = priceDisplayerByTypes[type])
            display->Active(type == static_cast<size_t>(merchShop->ShopMoneyType()));
}

}
