/*
 * Takes a target through showing, placing and taking back. Setting the target raises its Changed
 * event, which, while the component is enabled, lets the subclass prepare what it shows; the
 * checks then ask the components of that entity. Place and UndoPlace keep the record of the last
 * placement and leave the real work to DoPlace and DoUndoPlace. One subclass shows a dummy and
 * moves or creates the prop at the end, the other carries an instance from the start.
 */
#include "game/decoration/placer/PropPlacerObject.h"

#include "framework/wiring/Bodies.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/entities/copies/GameEntityDummy.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

using ContentType = MerchandiseOrGameEntity::ContentType;

// Gives null for a null entity too, so the checks work while nothing is shown.
template<class Interface>
static Interface* PartOf(const GameEntity* entity)
{
    return entity ? entity->Get<Interface>() : nullptr;
}

static void BringToRest(GameEntity& entity)
{
    for (Rigidbody* body : entity.PhysicsInfo().Rigidbodies())
        ClearVelocities(body);
}

/// Not one of a template.
static GameEntity* PropOfScene(const MerchandiseOrGameEntity& target)
{
    GameEntity* entity = target.GameEntity();
    return entity && entity->object->Scene() ? entity : nullptr;
}

Bounds PropPlacerObject::Bounds() const
{
    GameEntity* shown = PlacingEntity();
    // With nothing shown, it is a box without size at the placer's own position.
    return shown ? shown->RendererBoundsInfo().GetBounds() : engine::Bounds{transform->Position(), {}};
}

PropPlacerObject::CheckResult PropPlacerObject::CheckCanPlace() const
{
    // The shown entity's own judge goes first, then the fallback. With no judge at all, placing is
    // allowed.
    auto* judge = PartOf<IPropPlacerObjectCanPlace>(PlacingEntity());
    if (!judge && fallbackCanPlace && PlacingEntity())
        judge = fallbackCanPlace->As<IPropPlacerObjectCanPlace>();
    return judge ? judge->CheckCanPlace() : CheckResult{true, {}};
}

PropPlacerObject::CheckResult PropPlacerObject::CheckCanInteract() const
{
    auto* interaction = PartOf<IPropPlacerObjectInteraction>(PlacingEntity());
    // Unlike placing, poking is refused when no component offers it.
    return interaction ? interaction->CheckCanInteract()
                       : CheckResult{false, "Not implemented IPropPlacerObjectInteraction."};
}

void PropPlacerObject::Interact()
{
    if (auto* interaction = PartOf<IPropPlacerObjectInteraction>(PlacingEntity()))
        interaction->Interact();
}

GameEntity* PropPlacerObject::Place()
{
    // Read now, because SetToNull below clears the target, and UndoPlace needs the type to know
    // how to give it back.
    const ContentType type = target.Type();
    const Ref<GameEntity> placed = DoPlace();
    // A failure leaves both the target and the record of the earlier placement as they were.
    if (!placed)
        return nullptr;
    lastPlacedTargetType = type;
    lastPlacedEntity = placed;
    // Comes after the record, since this raises Changed and runs OnTargetChanged once more, now
    // with an empty target.
    target.SetToNull();
    return placed;
}

bool PropPlacerObject::UndoPlace()
{
    return lastPlacedEntity && DoUndoPlace(*lastPlacedEntity, lastPlacedTargetType);
}

void PropPlacerObject::HandleTargetChanged(MerchandiseOrGameEntity*)
{
    // An empty target leaves the override alone; the next real one ends it.
    if (!target.IsEmpty())
        ClearOverridedNeedConfirm();
    OnTargetChanged();
}

void PropPlacerObject::PlaceGameEntityInRoom(GameEntity* entity)
{
    if (!entity)
        return;
    Room* room = RoomStorage::CurrentRoomInScene();
    Transform* parent = room ? room->transform : nullptr;
    // A prop that belongs to another room has to change its owner; otherwise a new parent is
    // enough.
    if (entity->OwnerRoom() && entity->OwnerRoom() != room)
        entity->MoveToRoom(room);
    else
        entity->object->SetParent(parent);
    // Carried props become neighbours of the entity, so that they no longer move along with it.
    for (SceneObject* child : entity->object->Children())
        if (GameEntity* carried = child->Get<GameEntity>()) {
            child->SetParent(parent);
            BringToRest(*carried);
        }
    // Whoever asked for its parts meanwhile has counted those of its load.
    entity->PhysicsInfo().Refresh();
    entity->object->Active(true);
    BringToRest(*entity);
}

GameEntity* PropPlacerPreviewObject::PlacingEntity() const
{
    return gameEntityDummy ? gameEntityDummy->DummyGameEntity() : nullptr;
}

void PropPlacerPreviewObject::OnTargetChanged()
{
    // The real prop is hidden while its copy is shown. Its pose is taken over from the child body
    // first, before it is made inactive.
    if (GameEntity* moved = PropOfScene(Target())) {
        moved->SetPositionAndRotationByChildRigidbody();
        moved->object->Active(false);
    }
    if (gameEntityDummy)
        gameEntityDummy->Target().CopyFrom(Target());
}

GameEntity* PropPlacerPreviewObject::DoPlace()
{
    Merchandise* merchandise = Target().Merchandise();
    // Merchandise yields a new entity, a prop of the scene is used itself.
    GameEntity* entity = merchandise ? merchandise->InstantiateTemplate() : PropOfScene(Target());
    if (!entity)
        return nullptr;
    // The pose is set before the entity is made active in the room, so it doesn't appear at its
    // old place first.
    CopyPositionRotation(entity->transform, PlacingEntity() ? PlacingEntity()->transform : transform);
    PlaceGameEntityInRoom(entity);
    Physics::SyncTransforms();
    return entity;
}

bool PropPlacerPreviewObject::DoUndoPlace(GameEntity& placedEntity, ContentType placeTargetType)
{
    if (placeTargetType == ContentType::GameEntity) {
        // Setting the target hides the prop again through OnTargetChanged, so nothing is destroyed
        // here.
        Target().GameEntity(&placedEntity);
        return true;
    }
    if (!placedEntity.Merchandise())
        return false;
    // The merchandise is read from the placed entity before that is destroyed.
    Target().Merchandise(placedEntity.Merchandise());
    Destroy(placedEntity.object);
    return true;
}

void PropPlacerInstanceObject::OnTargetChanged()
{
    // The former instance goes with its target. After Place there is none left here, so what was
    // placed isn't destroyed.
    if (instanceToPlace)
        Destroy(instanceToPlace->object);
    instanceToPlace = Target().InstantiateEntity();
    if (!instanceToPlace)
        return;
    instanceToPlace->object->SetParent(object);
    CopyPositionRotation(instanceToPlace->transform, transform);
}

GameEntity* PropPlacerInstanceObject::DoPlace()
{
    // Lets go of the instance first, or the change of target at the end of Place would destroy it
    // in OnTargetChanged.
    GameEntity* instance = std::exchange(instanceToPlace, nullptr);
    if (!instance)
        return nullptr;
    if (destroyOnPlace)
        Destroy(instance->object);
    else if (const Room* room = RoomStorage::CurrentRoomInScene())
        instance->object->SetParent(room->transform);
    return instance;
}

bool PropPlacerInstanceObject::DoUndoPlace(GameEntity& placedEntity, ContentType placeTargetType)
{
    if (placeTargetType == ContentType::GameEntity)
        Target().GameEntity(&placedEntity);
    else
        Target().Merchandise(placedEntity.Merchandise());
    // Destroyed last, because the target is set from it above.
    Destroy(placedEntity.object);
    return !Target().IsEmpty();
}

}
