/*
 * Sorts the merchandise of a shop onto shelves by category and works out which shelves are open.
 * The shelves are built at the first call of CategoryDict, each copying its share of the list, and
 * a shelf asks its parent for another shelf when it has a lock to check. Lock states are worked
 * out afresh at each question from purchase counts, while the newly unlocked flag lives in the
 * save of the current story, so asking for a state needs such a story. Merging throws the shelves
 * away to have them rebuilt from the longer list.
 */
#include "game/shop/MerchandiseShopAsset.h"

#include "framework/saves/SaveFile.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"

namespace game {

MerchandiseShopCategory::MerchandiseShopCategory(
    MerchandiseShopAsset* parent, MerchandiseCategoryType type, MerchandiseCategoryType lockType, int amount)
    : parentStorage(parent),
      categoryType(type),
      lockCategoryType(lockType),
      lockCategoryTypePurchaseAmount(amount),
      newlyUnlockedSaveKey(Strings::Format(
          "{0}_category_{1}_newly", parent ? parent->Name() : "", Strings::LowerCase(ToText(type))))
{
    if (parent)
        std::ranges::copy_if(
            parent->Merchandises(), std::back_inserter(merchandises), [&](const Merchandise* merchandise) {
                return merchandise && merchandise->CategoryType() == type;
            });
    lockState.HasLock(GetHasLockBySettings());
}

void MerchandiseShopCategory::LockCategoryTypePurchaseAmount(int value)
{
    lockCategoryTypePurchaseAmount = value;
    UpdateLockState();
}

void MerchandiseShopCategory::UpdateLockState()
{
    lockState.SetNewlySaver(GetNewlyUnlockedSaverFromCurrentStory());
    lockState.HasLock(GetHasLockBySettings());
    if (!lockState.HasLock() || !parentStorage)
        return;
    const auto& keys = parentStorage->GetCategory(lockCategoryType)->Merchandises();
    const auto bought =
        std::ranges::count_if(keys, [](const Merchandise* key) { return key && key->PurchaseTimes() > 0; });
    // Each key counts once, however often it was bought. With an amount of 5 and 8 keys, 5 of them
    // must be bought; with only 3 keys the amount could never be reached, so the shelf opens at
    // once.
    lockState.IsUnlocked(
        std::ssize(keys) < lockCategoryTypePurchaseAmount || bought >= lockCategoryTypePurchaseAmount);
}

GenericLockState::StateType MerchandiseShopCategory::LockStateType()
{
    UpdateLockState();
    return lockState.Current();
}

std::shared_ptr<SavableBool> MerchandiseShopCategory::GetNewlyUnlockedSaverFromCurrentStory() const
{
    return TempGameData::CurrentStory()->Saver().GetChildBool(newlyUnlockedSaveKey, true);
}

void MerchandiseShopCategory::ClearNewlyUnlockedFlag()
{
    GetNewlyUnlockedSaverFromCurrentStory()->Value(false);
}

std::deque<MerchandiseShopCategory>& MerchandiseShopAsset::CategoryDict()
{
    using enum MerchandiseCategoryType;
    if (categoryDict.empty()) {
        // First names itself as its key shelf, which GetHasLockBySettings takes for no lock,
        // whatever the amount.
        categoryDict.emplace_back(this, First, First, 0);
        categoryDict.emplace_back(this, Second, First, 0);
        categoryDict.emplace_back(this, Third, Second, 0);
    }
    return categoryDict;
}

MerchandiseShopCategory* MerchandiseShopAsset::GetCategory(MerchandiseCategoryType type)
{
    for (MerchandiseShopCategory& category : CategoryDict())
        if (category.CategoryType() == type)
            return &category;
    Log::Warning(this, "{0} category auto created for {1}.", type, *this);
    // Appending to a deque leaves its other elements in place, so shelves handed out earlier stay
    // valid.
    return &categoryDict.emplace_back(this, type);
}

MerchandiseShopAsset::List MerchandiseShopAsset::UnlockedMerchandises()
{
    List unlocked;
    for (MerchandiseShopCategory& category : CategoryDict())
        if (category.IsUnlocked())
            std::ranges::copy_if(category.Merchandises(), std::back_inserter(unlocked),
                [](const Merchandise* merchandise) { return merchandise && merchandise->IsUnlocked(); });
    return unlocked;
}

void MerchandiseShopAsset::MergeWith(const MerchandiseShopAsset* other)
{
    if (!other)
        return;
    for (const Ref<Merchandise>& merchandise : other->merchandises)
        if (merchandise && std::ranges::count(merchandises, merchandise) == 0)
            merchandises.push_back(merchandise);
    // Pointers to shelves end here; the next CategoryDict builds new ones with an amount of 0.
    categoryDict.clear();
}

void MerchandiseShopAsset::ClearPurchaseHistory()
{
    for (Merchandise* merchandise : merchandises)
        if (merchandise)
            merchandise->ClearPurchaseHistory();
    SaveFileStorage::Active().Save();
}

void MerchandiseShopAsset::SortByName()
{
    // The projection reads the name through the pointer, so empty entries must go first.
    std::erase(merchandises, nullptr);
    std::ranges::sort(merchandises, {}, [](const Merchandise* merchandise) { return merchandise->Name(); });
}

}
