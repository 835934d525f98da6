/*
 * Sends a player, a placeable prop or a collectable back through the BoundaryManager as soon as a
 * collider of it enters. One thing can enter with several colliders in the same physics step, so
 * what has been sent is kept in a list that later entries are checked against. OnPhysicsStep
 * empties the list, after which the same thing can be sent again.
 */
#include "game/props/BoundaryTrigger.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/props/BoundaryManager.h"
#include "game/props/Collectable.h"

namespace game {

bool BoundaryTrigger::IsTeleporting(const SceneObject* thing) const
{
    return thing && std::ranges::count(teleportingSceneObjects, thing, &Ref<SceneObject>::Get) > 0;
}

void BoundaryTrigger::OnTriggerEnter(Collider* other)
{
    BoundaryManager* manager = BoundaryManager::Instance();
    Rigidbody* body = other->Body();
    // Colliders without a body and kinematic bodies are ignored.
    if (!manager || !body || body->Kinematic())
        return;
    GameEntity* entity = GameEntity::GetFrom(body);
    // Comes before CheckProp, which then skips the props that were listed here along with the
    // player.
    if (checkPlayer)
        CheckPlayer(*manager, *body, entity);
    if (checkProp)
        CheckProp(*manager, *body, entity);
}

void BoundaryTrigger::CheckPlayer(BoundaryManager& manager, Rigidbody& body, GameEntity* entity)
{
    Player* player = body.GetAbove<Player>();
    if (!player || IsTeleporting(player->object) ||
        !(playerBodyPartRequirement.IsEmpty() || playerBodyPartRequirement.HasMetForProp(entity)))
        return;
    // The list is filled before the teleport: TeleportPlayerBack drops what he holds, and
    // afterwards the hands may no longer name it.
    teleportingSceneObjects.push_back(player->object);
    if (const PlayerObjectsPicker* hands = player->ObjectsPicker())
        for (const GameEntity* held : hands->PickedGameEntities())
            if (held)
                teleportingSceneObjects.push_back(held->object);
    manager.TeleportPlayerBack(player);
    onPlayerTeleported.Raise(player);
}

void BoundaryTrigger::CheckProp(BoundaryManager& manager, Rigidbody& body, GameEntity* entity)
{
    constexpr auto room = BoundaryManager::PropTeleportPositionType::Room;
    // A prop is listed by its entity's object, not by that of the body, so a second body of the
    // same prop doesn't send it again.
    if (entity && entity->isPlaceable && !IsTeleporting(entity->object)) {
        manager.TeleportPropBack(&body, room);
        teleportingSceneObjects.push_back(entity->object);
    } else if (body.Get<Collectable>() && !IsTeleporting(body.object)) {
        manager.TeleportCollectableBack(&body, room);
        teleportingSceneObjects.push_back(body.object);
    }
}

}
