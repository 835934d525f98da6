#pragma once
#include "game/shop/merchandise/MerchandiseOrGameEntity.h"

namespace engine {
class Rigidbody;
}

namespace game {

class GameEntityDummy;

/// One way to show what the placer holds, to put it into the house and to take it back.
class PropPlacerObject : public Component
{
public:
    struct CheckResult
    {
        bool success = false;
        std::string_view message; ///< Why not; a text that lasts.
    };

    bool needConfirm = true;
    /// An `IPropPlacerObjectCanPlace` for things that have none of their own.
    Ref<Component> fallbackCanPlace;

    MerchandiseOrGameEntity& Target() { return target; }
    /// In the world, around what it shows.
    engine::Bounds Bounds() const;
    /// What stands for the target meanwhile; its components answer the checks.
    virtual GameEntity* PlacingEntity() const = 0;
    GameEntity* LastPlacedEntity() const { return lastPlacedEntity; }

    bool NeedConfirm() const
    {
        return overridedNeedConfirmValue < 0 ? needConfirm : overridedNeedConfirmValue > 0;
    }
    /// Until the next target, so set that first: 0 no, above 0 yes.
    void OverrideNeedConfirmForCurrentObject(int value) { overridedNeedConfirmValue = value; }
    void ClearOverridedNeedConfirm() { overridedNeedConfirmValue = -1; }

    CheckResult CheckCanPlace() const;
    CheckResult CheckCanInteract() const;
    void Interact();
    /// None if there was nothing to place.
    GameEntity* Place();
    /// Gives whether it has its target back.
    bool UndoPlace();

    /// Leaves it at rest in the current room, and beside it the props that it carried.
    static void PlaceGameEntityInRoom(GameEntity* entity);

    void OnEnable() override { target.Changed.Add(this, &PropPlacerObject::HandleTargetChanged); }
    void OnDisable() override { target.Changed.Remove(this, &PropPlacerObject::HandleTargetChanged); }

protected:
    virtual GameEntity* DoPlace() = 0;
    virtual bool DoUndoPlace(
        GameEntity& placedEntity, MerchandiseOrGameEntity::ContentType placeTargetType) = 0;
    virtual void OnTargetChanged() = 0;

private:
    void HandleTargetChanged(MerchandiseOrGameEntity*);

    MerchandiseOrGameEntity target;
    Ref<GameEntity> lastPlacedEntity;
    MerchandiseOrGameEntity::ContentType lastPlacedTargetType{};
    int overridedNeedConfirmValue = -1;

    DESCRIBE(PropPlacerObject, Component, (needConfirm, fallbackCanPlace),
        (OverrideNeedConfirmForCurrentObject, ClearOverridedNeedConfirm, PlacingEntity, LastPlacedEntity))
};

/// Shows a lifeless copy, and brings the real thing there in the end. For props.
class PropPlacerPreviewObject : public PropPlacerObject
{
public:
    Ref<GameEntityDummy> gameEntityDummy;

    GameEntity* PlacingEntity() const override;

private:
    GameEntity* DoPlace() override;
    bool DoUndoPlace(GameEntity& placedEntity, MerchandiseOrGameEntity::ContentType placeTargetType) override;
    void OnTargetChanged() override;

    DESCRIBE(PropPlacerPreviewObject, PropPlacerObject, (gameEntityDummy))
};

/// Carries the real thing about from the start. For tools, which work while they are aimed.
class PropPlacerInstanceObject : public PropPlacerObject
{
public:
    bool destroyOnPlace = true; ///< What has been destroyed can't be taken back.

    GameEntity* InstanceToPlace() const { return instanceToPlace; }
    GameEntity* PlacingEntity() const override { return instanceToPlace; }

private:
    GameEntity* DoPlace() override;
    bool DoUndoPlace(GameEntity& placedEntity, MerchandiseOrGameEntity::ContentType placeTargetType) override;
    void OnTargetChanged() override;

    Ref<GameEntity> instanceToPlace;

    DESCRIBE(PropPlacerInstanceObject, PropPlacerObject, (destroyOnPlace), (InstanceToPlace))
};

/// A part of what is being placed that has a say in where it may go.
class IPropPlacerObjectCanPlace
{
public:
    virtual PropPlacerObject::CheckResult CheckCanPlace() = 0;

protected:
    ~IPropPlacerObjectCanPlace() = default;
};

/// What a tool could poke at a prop.
struct PropPlacerObjectInteractionInfo
{
    Ref<GameEntity> gameEntity;
    std::vector<Ref<Rigidbody>> interactRigidbodies; ///< Empty: the prop as a whole.

    DESCRIBE(PropPlacerObjectInteractionInfo, void, (gameEntity, interactRigidbodies))
};

/// A part of what is being placed that can poke the prop it points at.
class IPropPlacerObjectInteraction
{
public:
    using Info = std::shared_ptr<PropPlacerObjectInteractionInfo>;

    virtual PropPlacerObject::CheckResult CheckCanInteract() = 0;
    /// None where there is nothing to poke.
    virtual Info GetInteractionInfoForHint(GameEntity* gameEntity) = 0;
    virtual void Interact() = 0;

protected:
    ~IPropPlacerObjectInteraction() = default;
};

}
