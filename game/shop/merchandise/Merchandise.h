#pragma once
#include "framework/saves/Savable.h"
#include "game/entities/looks/ToyMaterialSettings.h"
#include "game/hashtags/EnumIdHashtagDict.h"
#include "game/player/vitals/PlayerScore.h"
#include "game/shop/merchandise/EnumIdMerchDict.h"

namespace engine {
class Sprite;
class Texture;
}

namespace framework {
class TemplateSpawner;
}

namespace game {

class EquipSlot;
class Hashtag;
class UgcSkin;
class UgcSkinEmbedded;

/// The shelves of a shop, from large things to small ones.
enum class MerchandiseCategoryType
{
    Third = 0,
    Second = 1,
    First = 2
};
DESCRIBE_ENUM(MerchandiseCategoryType, Third, Second, First)

/// What stands for a merchandise in lists: a picture, a piece of interface, or else a photo of its prop.
struct MerchandisePreviewInfo
{
    Ref<Sprite> sprite;
    Ref<SceneObject> uiTemplate;
    EnumIdMerchPreviewUiTemplateDict::Id uiTemplateId{};

    SceneObject* UiTemplate() const;
    bool NeedToRenderPreviewImage() const { return !sprite && !UiTemplate(); }

    DESCRIBE(MerchandisePreviewInfo, void, (sprite, uiTemplate, uiTemplateId), (NeedToRenderPreviewImage))
};

/// How a merchandise is handled while it is being placed.
struct MerchandisePropPlacerInfo
{
    bool canRotate = true;
    bool secondaryRotationByRoll = false; ///< Else it tips forward and back.
    LocalizedText placeText;
    EnumIdMerchPlaceTextDict::Id placeTextId{};

    LocalizedText PlaceText() const;

    DESCRIBE(MerchandisePropPlacerInfo, void, (canRotate, secondaryRotationByRoll, placeText, placeTextId))
};

/// Something that can be bought: a prop, a tool or a hat. Saves know it by its name, and each story counts
/// for itself how many are owned and were bought, but for what he wears.
class Merchandise : public DataAsset, public ILocalizedTextsSource
{
public:
    enum class PurchaseLimit
    {
        None = 0,
        Unique = 1,
        NotPurchaseable = 2
    };

    /// What it is called and costs.
    struct Info
    {
        LocalizedText title;
        EnumIdMerchTitleDict::Id titleId{};
        PlayerScore::ScoreType priceScoreType = PlayerScore::ScoreType::Prop;
        int price = 1;

        LocalizedText Title() const;
        bool Affordable() const;

        DESCRIBE(Info, void, (title, titleId, priceScoreType, price), (Affordable))
    };

    PurchaseLimit purchaseLimit = PurchaseLimit::None;
    std::vector<Info> infoByOwnedAmount{Info()}; ///< The last one holds for all higher amounts.
    MerchandisePreviewInfo previewInfo;
    Ref<GameEntity> template_;
    EnumIdMerchTemplateDict::Id templateId{}; ///< Counts without a template.
    std::vector<EnumIdHashtagDict::Id> bonusHashtagIds;
    std::vector<Ref<Hashtag>> bonusHashtags; ///< Beyond those of the template.
    ToyMaterialSettings toyMaterialSettings;
    std::shared_ptr<UgcSkinEmbedded> skinEmbedded;
    Ref<Merchandise> lockMerchandise; ///< Must have been bought first.
    Ref<EquipSlot> equipSlots;        ///< Of something to wear.
    MerchandisePropPlacerInfo propPlacerInfo;

    /// Another amount is owned.
    Event<Merchandise*> Changed;

    /// By the first letter of its name: 0 small, 1 middling, anything else large.
    MerchandiseCategoryType CategoryType() const;

    /// Bought, and not yet placed or used up.
    int Amount() const;
    void Amount(int value);
    int PurchaseTimes() const;
    std::shared_ptr<SavableInt> PurchaseTimesSaver() const;
    bool IsUnlocked() const { return !lockMerchandise || lockMerchandise->PurchaseTimes() > 0; }
    bool CanPurchaseMore() const;
    int Price() const { return CurrentInfo().price; }
    PlayerScore::ScoreType PriceScoreType() const { return CurrentInfo().priceScoreType; }
    bool Affordable() const { return CurrentInfo().Affordable(); }
    bool Purchase();
    /// Takes a purchase back. By force also when none is owned.
    bool Refund() { return Refund(false); }
    bool Refund(bool forceRefund);
    void ClearPurchaseHistory();
    /// Of something to wear, into another save. Gives the price if that save didn't have it yet.
    int CopyOwnershipTo(const std::shared_ptr<SaveData>& save) const;

    std::string Title() const { return BaseTitle(); }
    std::string BaseTitle() const { return CurrentInfo().Title().ToString(); }
    void SetTitle(const LocalizedText& title);
    std::vector<LocalizedText> GetAllLocalizedTexts() const override;
    std::string ToString() const override;

    const std::vector<Ref<Hashtag>>& BonusHashtags() const { return bonusHashtags; }
    /// With those that are named by id.
    const std::vector<Ref<Hashtag>>& AllBonusHashtags() const;
    /// With those of the template, too.
    const std::vector<Ref<Hashtag>>& Hashtags() const;
    void SetBonusHashtags(std::vector<Ref<Hashtag>> value);
    void SetupHashtagsForTemplateInstance(GameEntity* entity) const;

    GameEntity* Template() const;
    bool HasTemplate() const { return Template(); }
    bool TemplateIsPlaceable() const;
    bool IsTemplateSameAs(const GameEntity* entity) const { return Template() == entity; }
    bool IsTemplateSameAs(const Merchandise* other) const { return other && Template() == other->Template(); }
    bool IsTemplateNameSameAs(std::string_view name) const;
    /// Around its own origin.
    Bounds TemplateMeshRendererBounds() const;
    /// -1 if it has no body.
    int GetTemplateMaxMassRigidbodyIndex() const;

    /// A new prop, or none without a template.
    GameEntity* InstantiateTemplate(TemplateSpawner* spawner = nullptr);
    /// A new prop that stands on a point and faces the camera, or lies on its back if it is flat.
    GameEntity* InstantiateTemplateAt(
        Vec3 position, bool addToCurrentRoom, TemplateSpawner* spawner = nullptr);
    void ApplyToyMaterialsTo(GameEntity* entity);
    Texture* GetFirstTextureFromToyMaterials() const;
    UgcSkin* Skin() const;

    /// Puts the further bodies of a prop where they are in the template, as the first one sees it.
    void RestoreChildRigidbodiesRelativePositionByTemplate(GameEntity* instance) const;
    /// Turns them a little toward that; gives whether there was one to turn.
    bool RotateChildRigidbodiesToDefaultRotations(
        GameEntity* instance, int refRigidbodyIndex, float maxDegreesDelta) const;

    bool IsEquipment() const { return equipSlots; }
    bool IsEquipedInSlot() const;
    void Equip();
    void Unequip();
    void ToggleEquipedState();

private:
    const Info& CurrentInfo() const;
    std::shared_ptr<SavableInt> Saved(std::string_view suffix) const;
    void PurchaseTimes(int value);

    mutable std::optional<std::vector<Ref<Hashtag>>> allBonusHashtags, hashtags;
    mutable std::optional<Bounds> templateMeshRendererBounds;
    mutable std::string childKey;

    DESCRIBE(Merchandise, DataAsset,
        (purchaseLimit, infoByOwnedAmount, previewInfo, template_, templateId, bonusHashtagIds, bonusHashtags,
            toyMaterialSettings, skinEmbedded, lockMerchandise, equipSlots, propPlacerInfo),
        ((void(int))Amount, Purchase, (bool())Refund, ClearPurchaseHistory, Equip, Unequip,
            ToggleEquipedState, CategoryType, (int() const)PurchaseTimes, IsUnlocked, CanPurchaseMore, Price,
            PriceScoreType, Affordable, Title, BaseTitle, AllBonusHashtags, Hashtags, HasTemplate,
            TemplateIsPlaceable, Skin, IsEquipment, IsEquipedInSlot))
};
DESCRIBE_ENUM(Merchandise::PurchaseLimit, None, Unique, NotPurchaseable)

using MerchandiseEvent = BoundEvent<Merchandise*>;

}
