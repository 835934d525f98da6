/*
 * Draws four lists of props from the registry, with a button for each prop, and brings a pressed
 * one to the player. The lists are made anew at each drawing, so they follow the registry.
 * DrawList calls Fetch, which changes room, hold and place in that order.
 */
#include "game/entities/identity/GameEntityStorage.h"
#include "framework/debug/EasyDebugGui.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"

namespace game {

/// Toolbox: A panel for developers that lists the registry's props, and fetches the one that is pressed.
class GameEntityStorageTest : public EasyDebugGui
{
    using Entities = std::vector<Ref<GameEntity>>;

    void DrawDebugGUI() override
    {
        DrawList("All", GameEntityStorage::All());
        DrawList("ActiveAll", GameEntityStorage::ActiveAll());
        DrawList("CanBeSaved", AllThat(&GameEntity::CanBeSaved));
        DrawList("Placeables", AllThat(&GameEntity::IsPlaceable));
        if (Button("MarkInactiveRoomsDirty", 200))
            GameEntityStorage::MarkInactiveRoomsDirty();
    }

    static Entities AllThat(bool (GameEntity::*test)() const)
    {
        Entities entities = GameEntityStorage::All();
        // An empty reference is dropped before the test could be called on it.
        std::erase_if(entities, [&](const Ref<GameEntity>& entity) { return !entity || !(*entity.*test)(); });
        return entities;
    }

    // Takes a copy, so a Fetch that alters the registry doesn't disturb the loop. The count
    // includes empty references, which get no button.
    void DrawList(std::string_view name, Entities entities)
    {
        LabelFormat("{0} = {1}", name, entities.size());
        for (const Ref<GameEntity>& entity : entities)
            if (entity && Button(entity->Title()))
                Fetch(*entity);
        NewLine();
    }

    static void Fetch(GameEntity& entity)
    {
        Player* player = Player::Instance();
        if (!player || !player->Body())
            return;
        if (Room* current = RoomStorage::CurrentRoomInScene(); entity.OwnerRoom() != current)
            entity.MoveToRoom(current);
        // A prop in hand is let go before it is moved.
        if (entity.PlayerInteractions().HasPicked())
            entity.Drop();
        // One unit along each axis from the head: (2, 1, 0) gives (3, 2, 1).
        GameEntityTeleporter::Instance()->TeleportGameEntity(&entity,
            player->Body()->headRigidbody->WorldCentreOfMass() + Vec3::One, TeleportReason::OutOfBounds);
    }

    DESCRIBE(GameEntityStorageTest, EasyDebugGui, ())
};

}
