/*
 * Answers whether a story or a numbered lock is open, and applies the global rules for energy and
 * shop categories. The two category methods change the shop they are given;
 * `Story::PropShopMerchStorage` decides which of them runs and when.
 */
#include "game/stories/StorySettings.h"
#include "framework/saves/SavableAssets.h"
#include "framework/wiring/Loaders.h"
#include "game/shop/MerchandiseShopAsset.h"
#include "game/stories/Story.h"

namespace game {

// The lock is asked about first, so `lockStory` is followed only where there is one.
bool StorySettings::IsUnlocked() const { return !HasLock() || lockStory->IsCompleted(); }

StoryGlobalSettings* StoryGlobalSettings::Instance()
{
    static DataAssetResourcesLoader<StoryGlobalSettings> loader{"story_global_settings"};
    return loader.Object();
}

int StoryGlobalSettings::GetMaxEnergyPoints(float storyClockProgress) const
{
    return std::max(RoundToInt(maxEnergyPointsByClockTimeProgress.Evaluate(storyClockProgress)), 0);
}

int StoryGlobalSettings::RoomMaxPropsCount() const { return SavableIntAsset::Get(roomMaxPropsCount, 40); }

void StoryGlobalSettings::ClearMerchandiseShopCategoryLocks(MerchandiseShopAsset* shop) const
{
    using enum MerchandiseCategoryType;
    if (shop)
        for (MerchandiseCategoryType type : {Third, Second, First})
            shop->GetCategory(type)->LockCategoryTypePurchaseAmount(0);
}

void StoryGlobalSettings::SetupMerchandiseShopCategoryLocks(
    MerchandiseShopAsset* shop, int startPropsAmount) const
{
    using enum MerchandiseCategoryType;
    auto lock = [&](MerchandiseCategoryType locked, MerchandiseCategoryType larger, float share) {
        // A share of 0 or less leaves the category's lock as it was; it does not clear it.
        if (!shop || share <= 0)
            return;
        // The share is a fraction, not a percentage: 0.3 of 20 start props makes 6 purchases, and
        // a share that rounds to 0 still makes 1.
        const int purchases = std::max(RoundToInt(share * static_cast<float>(startPropsAmount)), 1);
        const int onSale = static_cast<int>(shop->GetCategory(larger)->Merchandises().size());
        // The number on sale in the larger category is the cap: 6 purchases with 4 on sale become
        // 4, and with none on sale the amount is 0, as when locks are cleared.
        shop->GetCategory(locked)->LockCategoryTypePurchaseAmount(std::min(purchases, onSale));
    };
    lock(Second, First, startLargePropPurchasePercent);
    lock(Third, Second, startMiddlePropPurchasePercent);
}

bool StoryNumberLocker::GetIsUnlockedInStory(Story* story) const
{
    // A disabled locker is open even without a story; an enabled one without a story stays shut.
    if (!enabled || !story)
        return !enabled;
    const float value = numberType == NumberType::EnergyPoints ? story->Points().Energy() : 0;
    return MissionFloatComparer::GetMissionProgress(compareMethod, value, compareValue, 0, 0.1f) >= 1;
}

std::string StoryNumberLocker::ToString() const
{
    using enum SimpleNumberCompareMethod;
    if (!enabled)
        return "总是";
    const char* symbol = compareMethod == GreaterOrEqual ? "≥"
        : compareMethod == Equal                         ? "="
        : compareMethod == LessOrEqual                   ? "≤"
                                                         : "";
    return Strings::Format(
        "{0} {1} {2}", numberType == NumberType::EnergyPoints ? "精力" : "", symbol, compareValue);
}

}
