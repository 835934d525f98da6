/*
 * Answers what a merchandise is called and costs, counts how many are owned and were bought, and
 * turns it into props. Price and title come from the entry for the amount owned now, so buying and
 * refunding depend on the order of their steps. The counts are looked up in the save by name on
 * each access, while hashtags and template bounds are worked out once and kept. Wearing is left to
 * the EquipSlot.
 */
#include "game/shop/merchandise/Merchandise.h"

#include "engine/rendering/Camera.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/wiring/Bodies.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/entities/skins/UgcSkin.h"
#include "game/flow/TempGameData.h"
#include "game/hashtags/Hashtag.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/Player.h"
#include "game/shop/merchandise/EquipSlot.h"
#include "game/stories/Story.h"

namespace game {

namespace {

PlayerScore* Purse()
{
    const Player* player = Player::Instance();
    return player ? player->Score() : nullptr;
}

template<class Dict>
auto FindById(typename Dict::Id id)
{
    const Dict* dict = Dict::Instance();
    return dict ? dict->Find(id) : decltype(dict->Find(id))();
}

Quat FacingTheCamera()
{
    const Camera* camera = Camera::Main();
    // Only the level part of the view counts, so the prop stays upright: a view of (0, -0.6, 0.8)
    // makes it look along (0, 0, -1). With no camera, or one that looks straight up or down, too
    // little is left to normalize and a fixed half turn is used.
    const Vec3 view = camera ? With(camera->transform->Forward(), 1, 0) : Vec3();
    constexpr float straightDown = 1e-10f;
    return view.LengthSquared() < straightDown ? Quat::Euler(0, 180, 0) : Quat::Look(-view.Normalized());
}

/// Calls `visit(body, model)` for each body of a prop but one, with the template's body of the same index.
template<class Visit>
void EachOtherBody(GameEntity& instance, GameEntity& model, size_t skipped, const Visit& visit)
{
    const auto &bodies = instance.PhysicsInfo().Rigidbodies(), &models = model.PhysicsInfo().Rigidbodies();
    // An index of -1, as GetTemplateMaxMassRigidbodyIndex gives for no body, becomes the largest
    // size_t and is turned away here too.
    if (skipped >= std::min(bodies.size(), models.size()) || !bodies[skipped] || !models[skipped])
        return Log::Warning(
            &instance, "{0} or its template {1} has no rigidbody at index {2}.", instance, model, skipped);
    for (size_t i = 0; i < bodies.size(); ++i)
        if (i >= models.size())
            Log::Warning(
                &model, "{0} has no rigidbody at index {1}, restoring {2} will skip it.", model, i, instance);
        else if (i != skipped && bodies[i] && models[i])
            visit(
                *bodies[i], *models[i]->transform, *bodies[skipped]->transform, *models[skipped]->transform);
}

}

SceneObject* MerchandisePreviewInfo::UiTemplate() const
{
    // What is set directly wins; the id only counts without it. PlaceText, Title and Template
    // choose in the same way.
    return uiTemplate ? uiTemplate : FindById<EnumIdMerchPreviewUiTemplateDict>(uiTemplateId);
}

LocalizedText MerchandisePropPlacerInfo::PlaceText() const
{
    return placeText.IsValid() ? placeText : FindById<EnumIdMerchPlaceTextDict>(placeTextId);
}

LocalizedText Merchandise::Info::Title() const
{
    return title.IsValid() ? title : FindById<EnumIdMerchTitleDict>(titleId);
}

bool Merchandise::Info::Affordable() const
{
    const PlayerScore* purse = Purse();
    // Without a player nothing is affordable, even at a price of 0, and Purchase relies on that
    // when it uses the purse unchecked.
    return purse && purse->GetScoreByType(priceScoreType) >= price;
}

MerchandiseCategoryType Merchandise::CategoryType() const
{
    // An empty name has to be caught first, as front() needs a character. A name like 0_Cup gives
    // Third, 1_Chair gives Second and Bed gives First.
    if (Name().empty() || Name().front() == '0')
        return MerchandiseCategoryType::Third;
    return Name().front() == '1' ? MerchandiseCategoryType::Second : MerchandiseCategoryType::First;
}

const Merchandise::Info& Merchandise::CurrentInfo() const
{
    static const Info plain;
    if (infoByOwnedAmount.size() <= 1)
        return infoByOwnedAmount.empty() ? plain : infoByOwnedAmount.front();
    // With three entries, amounts 0, 1 and 2 take their own and 5 takes the last. Amount() is
    // never negative, which keeps the conversion to size_t from wrapping.
    return infoByOwnedAmount[std::min<size_t>(Amount(), infoByOwnedAmount.size() - 1)];
}

/// What he wears is his in every story.
static constexpr const char* wardrobeKey = "wardrobe";
static SavablesRoot wardrobe(wardrobeKey);

std::shared_ptr<SavableInt> Merchandise::Saved(std::string_view suffix) const
{
    // Anything that isn't worn needs a current story to be counted in. The buffer childKey is
    // shared by all calls on this object, so they must not run at the same time.
    SavablesRoot& owner = IsEquipment() ? wardrobe : TempGameData::CurrentStory()->Saver();
    return owner.GetChildInt(childKey.assign(Name()).append(suffix));
}

// While it is locked, none count as owned, but the saved number stays and shows again once the
// lock merchandise has been bought.
int Merchandise::Amount() const { return IsUnlocked() ? std::max(Saved("_amount")->Value(), 0) : 0; }

void Merchandise::Amount(int value)
{
    value = std::max(value, 0);
    if (value == Amount())
        return;
    Saved("_amount")->Value(value);
    Changed.Raise(this);
}

std::shared_ptr<SavableInt> Merchandise::PurchaseTimesSaver() const { return Saved("_purchases_times"); }

int Merchandise::PurchaseTimes() const { return PurchaseTimesSaver()->Value(); }

void Merchandise::PurchaseTimes(int value) { PurchaseTimesSaver()->Value(std::max(value, 0)); }

bool Merchandise::CanPurchaseMore() const
{
    return purchaseLimit == PurchaseLimit::None ||
        (purchaseLimit == PurchaseLimit::Unique && PurchaseTimes() < 1);
}

bool Merchandise::Purchase()
{
    if (!Affordable() || !CanPurchaseMore())
        return false;
    // Paid before the amount goes up, as Price() depends on it: with prices of 5 and 8, the first
    // one costs 5, but would cost 8 if the amount were raised first.
    Purse()->ChangeScoreByType(PriceScoreType(), -Price());
    // Added as a double, because adding 1 to the largest int would overflow.
    Amount(TruncateToInt(Amount() + 1.0));
    PurchaseTimes(TruncateToInt(PurchaseTimes() + 1.0));
    return true;
}

int Merchandise::CopyOwnershipTo(const std::shared_ptr<SaveData>& save) const
{
    SavablesRoot saved(wardrobeKey, save);
    const auto amount = saved.GetChildInt(Name() + "_amount");
    // Compared before the other amount is overwritten, since afterwards both are equal and the
    // price would always be 0.
    const int price = amount->Value() < Amount() ? Price() : 0;
    amount->Value(Amount());
    saved.GetChildInt(Name() + "_purchases_times")->Value(PurchaseTimes());
    return price;
}

bool Merchandise::Refund(bool forceRefund)
{
    if (!Purse() || (Amount() < 1 && !forceRefund))
        return false;
    // With one less, the price is the one that was paid.
    Amount(Amount() - 1);
    // With prices of 5 and 8, refunding the only one leaves 0 and gives back 5. A forced refund at
    // 0 stays at 0, as the setter cuts off below, and gives 5 too.
    Purse()->ChangeScoreByType(PriceScoreType(), Price());
    PurchaseTimes(PurchaseTimes() - 1);
    return true;
}

void Merchandise::ClearPurchaseHistory()
{
    Saved("_amount")->Delete();
    PurchaseTimesSaver()->Delete();
}

void Merchandise::SetTitle(const LocalizedText& title)
{
    for (Info& info : infoByOwnedAmount)
        info.title = title;
}

std::vector<LocalizedText> Merchandise::GetAllLocalizedTexts() const
{
    std::vector<LocalizedText> titles;
    for (const Info& info : infoByOwnedAmount)
        titles.push_back(info.Title());
    return titles;
}

std::string Merchandise::ToString() const
{
    const std::string title = BaseTitle();
    return title.empty() ? Name() : title;
}

const std::vector<Ref<Hashtag>>& Merchandise::AllBonusHashtags() const
{
    if (!allBonusHashtags) {
        allBonusHashtags.emplace();
        // Built on the first call and kept, so the dictionary has to exist by then; ids that it
        // doesn't know are dropped.
        for (const EnumIdHashtagDict::Id id : bonusHashtagIds)
            if (Hashtag* hashtag = FindById<EnumIdHashtagDict>(id))
                allBonusHashtags->push_back(hashtag);
        allBonusHashtags->insert(allBonusHashtags->end(), bonusHashtags.begin(), bonusHashtags.end());
    }
    return *allBonusHashtags;
}

const std::vector<Ref<Hashtag>>& Merchandise::Hashtags() const
{
    if (!hashtags) {
        hashtags = AllBonusHashtags();
        if (HashtagContainer* container = HasTemplate() ? Template()->Get<HashtagContainer>() : nullptr)
            for (Hashtag* hashtag : container->Hashtags())
                hashtags->push_back(hashtag);
    }
    return *hashtags;
}

void Merchandise::SetBonusHashtags(std::vector<Ref<Hashtag>> value)
{
    bonusHashtags = std::move(value);
    allBonusHashtags.reset();
}

void Merchandise::SetupHashtagsForTemplateInstance(GameEntity* entity) const
{
    if (entity && !AllBonusHashtags().empty())
        entity->HashtagContainer()->AddHashtags(AllBonusHashtags());
}

GameEntity* Merchandise::Template() const
{
    return template_ ? template_ : FindById<EnumIdMerchTemplateDict>(templateId);
}

bool Merchandise::TemplateIsPlaceable() const { return HasTemplate() && Template()->isPlaceable; }

bool Merchandise::IsTemplateNameSameAs(std::string_view name) const
{
    return HasTemplate() && !name.empty() && Template()->Name() == name;
}

Bounds Merchandise::TemplateMeshRendererBounds() const
{
    if (templateMeshRendererBounds)
        return *templateMeshRendererBounds;
    GameEntity* model = Template();
    // Not cached, so that a template set later is still measured. The substitute is a cube of size
    // 1 that stands on the origin, from height 0 to 1.
    if (!model)
        return Bounds::FromSize({0, 0.5f, 0}, {1, 1, 1});

    constexpr float nothing = 1e-10f, leastSize = 0.01f;
    Bounds bounds = model->RendererBoundsInfo().GetBounds();
    if (bounds.Size().LengthSquared() < nothing) {
        bounds.Grow(leastSize);
        Log::Warning(this,
            "{0}.size == (0,0,0). This bounds will cause problems for some physics calculation. Increase the "
            "size to {1:f2}",
            "TemplateMeshRendererBounds", bounds.Size());
    }
    // Takes out the template's own position: at (2, 0, 0), a center of (2, 0.5, 0) becomes (0,
    // 0.5, 0).
    if (const Vec3 origin = model->transform->LocalPosition(); origin.LengthSquared() >= nothing) {
        bounds.center -= origin;
        Log::Warning(this, "{0} is not positioned at (0,0,0)! LocalPosition = {1}. {2} will add this offset.",
            model, origin, "TemplateMeshRendererBounds");
    }
    return templateMeshRendererBounds.emplace(bounds);
}

int Merchandise::GetTemplateMaxMassRigidbodyIndex() const
{
    // An empty list must not reach the search, where end() minus begin() would give 0, an index
    // without a body. Of equal masses the first wins: 2, 5, 5 gives 1.
    if (!HasTemplate() || Template()->PhysicsInfo().Rigidbodies().empty())
        return -1;
    const auto& bodies = Template()->PhysicsInfo().Rigidbodies();
    const auto heaviest =
        std::ranges::max_element(bodies, {}, [](const Rigidbody* body) { return body->Mass(); });
    return static_cast<int>(heaviest - bodies.begin());
}

GameEntity* Merchandise::InstantiateTemplate(TemplateSpawner* spawner)
{
    if (!HasTemplate())
        return nullptr;
    const SceneObject* copy =
        spawner ? spawner->SpawnTemplate(Template()->object) : Instantiate(Template()->object);
    GameEntity* entity = copy ? copy->Get<GameEntity>() : nullptr;
    if (entity)
        entity->Merchandise(this);
    return entity;
}

GameEntity* Merchandise::InstantiateTemplateAt(Vec3 position, bool addToCurrentRoom, TemplateSpawner* spawner)
{
    GameEntity* entity = InstantiateTemplate(spawner);
    if (!entity)
        return nullptr;
    if (addToCurrentRoom) {
        if (const Room* room = RoomStorage::CurrentRoomInScene())
            entity->object->SetParent(room->ContentRoot());
        else
            Log::Warning(this, "Current wave is not valid, merchandise will be placed in the scene root.");
    }
    Quat orientation = FacingTheCamera();
    // Flat means less than half as deep as the smaller of width and height: at 1 by 0.8, a depth
    // of 0.1 is below 0.4 and tips it back, while 0.5 leaves it standing.
    if (const Vec3 size = TemplateMeshRendererBounds().Size(); size.z < std::min(size.x, size.y) / 2)
        orientation *= Quat::Euler(-90, 0, 0);
    // Comes after the change of parent, so that the parent can't shift the final position.
    GameEntityTeleporter::Instance()->TeleportGameEntity(
        entity, position, orientation, TeleportReason::Placement);
    return entity;
}

void Merchandise::ApplyToyMaterialsTo(GameEntity* entity)
{
    if (entity)
        toyMaterialSettings.ApplyTo(entity->RenderPartsInfo());
}

Texture* Merchandise::GetFirstTextureFromToyMaterials() const
{
    for (const ToyMaterialSetting& setting : toyMaterialSettings.settings)
        for (Texture* texture : {setting.texture, setting.emissionTexture, setting.stickerTexture})
            if (texture)
                return texture;
    return nullptr;
}

UgcSkin* Merchandise::Skin() const { return skinEmbedded ? skinEmbedded->Skin() : nullptr; }

void Merchandise::RestoreChildRigidbodiesRelativePositionByTemplate(GameEntity* instance) const
{
    if (!instance || !HasTemplate() || instance->PhysicsInfo().Rigidbodies().size() < 2)
        return;
    EachOtherBody(*instance, *Template(), 0,
        [](Rigidbody& body, const Transform& model, const Transform& first, const Transform& firstModel) {
            // The template's offset is carried over to the instance: with first bodies at (0, 0,
            // 0) in the template and (5, 0, 0) here, neither turned, a model at (0, 1, 0) puts its
            // body at (5, 1, 0).
            body.transform->PositionAndRotation(first.PointToWorld(firstModel.PointToLocal(model.Position())),
                first.Rotation() * firstModel.Rotation().Inverse() * model.Rotation());
        });
}

bool Merchandise::RotateChildRigidbodiesToDefaultRotations(
    GameEntity* instance, int refRigidbodyIndex, float maxDegreesDelta) const
{
    if (!instance || !HasTemplate() || instance->PhysicsInfo().Rigidbodies().size() < 2)
        return false;
    bool hasTurned = false;
    EachOtherBody(*instance, *Template(), refRigidbodyIndex,
        [&](Rigidbody& body, const Transform& model, const Transform& reference,
            const Transform& referenceModel) {
            // The turn between the two template bodies is applied on top of the reference as it is
            // now. About one axis, with 30 and 50 degrees in the template and a reference at 90,
            // the target is 110.
            const Quat target = reference.Rotation() * referenceModel.Rotation().Inverse() * model.Rotation();
            ClearVelocities(&body);
            // A body 25 degrees off with a limit of 10 needs three calls.
            body.MoveRotation(RotateToward(body.Rotation(), target, maxDegreesDelta));
            // Set for a body that is already in place, too, so the result doesn't tell when the
            // turning is done.
            hasTurned = true;
        });
    return hasTurned;
}

bool Merchandise::IsEquipedInSlot() const
{
    // The slot may still hold the name after the last one is gone, so the amount is asked as well.
    return equipSlots && Amount() > 0 && equipSlots->IsEquipedWith(this);
}

void Merchandise::Equip()
{
    if (Amount() < 1)
        Log::Warning(this, "{0} amount = 0, cannot equip!", *this);
    else if (!equipSlots)
        Log::Warning(this, "{0}.equipSlots is null, cannot equip!", *this);
    else
        equipSlots->Equip(this);
}

void Merchandise::Unequip()
{
    if (equipSlots)
        equipSlots->Unequip(this);
    else
        Log::Warning(this, "{0}.equipSlots is null, cannot unequip!", *this);
}

void Merchandise::ToggleEquipedState()
{
    // With none owned, IsEquipedInSlot is false, so this goes to Equip, which only logs a warning.
    if (IsEquipment())
        IsEquipedInSlot() ? Unequip() : Equip();
}

}
