#pragma once
#include "game/common/data/DynamicAssetsMerger.h"
#include "game/common/data/GenericLockState.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

class MerchandiseShopAsset;

/// One shelf of a shop. It may stay locked until so many different things of another shelf were bought.
class MerchandiseShopCategory
{
public:
    MerchandiseShopCategory(MerchandiseShopAsset* parent, MerchandiseCategoryType type)
        : MerchandiseShopCategory(parent, type, type, 0)
    {}
    MerchandiseShopCategory(MerchandiseShopAsset* parent, MerchandiseCategoryType type,
        MerchandiseCategoryType lockType, int amount);

    MerchandiseCategoryType CategoryType() const { return categoryType; }
    void CategoryType(MerchandiseCategoryType value) { categoryType = value; }
    const std::vector<Ref<Merchandise>>& Merchandises() const { return merchandises; }

    int LockCategoryTypePurchaseAmount() const { return lockCategoryTypePurchaseAmount; }
    void LockCategoryTypePurchaseAmount(int value);
    bool GetHasLockBySettings() const
    {
        return lockCategoryTypePurchaseAmount >= 1 && lockCategoryType != categoryType;
    }
    void UpdateLockState();
    /// As of now.
    GenericLockState::StateType LockStateType();
    bool IsUnlocked() { return LockStateType() != GenericLockState::StateType::Locked; }

    std::shared_ptr<SavableBool> GetNewlyUnlockedSaverFromCurrentStory() const;
    void ClearNewlyUnlockedFlag();

private:
    Ref<MerchandiseShopAsset> parentStorage;
    GenericLockState lockState;
    MerchandiseCategoryType categoryType, lockCategoryType;
    int lockCategoryTypePurchaseAmount;
    std::vector<Ref<Merchandise>> merchandises;
    std::string newlyUnlockedSaveKey;
};

/// What one shop sells.
class MerchandiseShopAsset : public DataAsset
{
public:
    using List = std::vector<Ref<Merchandise>>;

    List editorTestMerchandises; ///< In an editor they lie in front.
    List merchandises;

    const List& Merchandises() const { return merchandises; }
    void Merchandises(List value) { merchandises = std::move(value); }
    const List& EditorTestMerchandises() const { return editorTestMerchandises; }

    /// First, Second, Third; none is locked until somebody gives it an amount.
    std::deque<MerchandiseShopCategory>& CategoryDict();
    MerchandiseShopCategory* GetCategory(MerchandiseCategoryType type);
    List UnlockedMerchandises();

    /// Takes on what it lacks; the shelves lose their locks.
    void MergeWith(const MerchandiseShopAsset* other);
    void ClearPurchaseHistory();
    void SortByName();

private:
    std::deque<MerchandiseShopCategory> categoryDict;

    DESCRIBE(MerchandiseShopAsset, DataAsset, (editorTestMerchandises, merchandises),
        (ClearPurchaseHistory, SortByName))
};

/// The shop of a story, with all that added content brings to it.
struct DynamicMerchandiseShopAsset : DynamicAssetsMerger<MerchandiseShopAsset>
{
    DESCRIBE(DynamicMerchandiseShopAsset, DynamicAssetsMerger<MerchandiseShopAsset>, ())
};

}
