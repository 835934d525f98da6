/*
 * Switches a prop off, waits, has the teleporter find it a place and switches it on again. Props
 * that wait are listed, so that when this component goes off or is destroyed, their routines stop
 * and they show at once where they are.
 */
#include "game/entities/GameEntityTeleporter.h"

namespace game {

/// Hides a prop that has just been made for a moment, and then stands it on a free place near where it is.
class GameEntitySafePlacer : public Component
{
public:
    float delayToPlace = 0.1f;

    void Place(Transform* gameEntityTransform) { Place(GameEntity::GetFrom(gameEntityTransform)); }
    void Place(GameEntity* gameEntity)
    {
        if (gameEntity)
            StartRoutine("Place", PlaceLater(gameEntity));
    }

    void OnDisable() override { ShowAll(); }
    void OnDeactivated() override { ShowAll(); }
    void OnDestroy() override { ShowAll(); }

private:
    // Takes its own reference by value, as it lives on after the call that started it.
    Routine PlaceLater(Ref<GameEntity> entity)
    {
        hidden.push_back(entity);
        entity->object->Active(false);
        co_await Seconds(delayToPlace);
        std::erase(hidden, entity);
        // The prop may be gone after the wait, and again after the teleport, whose listeners run
        // in between.
        if (entity)
            GameEntityTeleporter::Instance()->TeleportGameEntity(
                entity, entity->transform->Position(), TeleportReason::Placement);
        if (entity)
            entity->object->Active(true);
    }
    void ShowAll()
    {
        StopRoutines();
        for (const Ref<GameEntity>& entity : std::exchange(hidden, {}))
            if (entity)
                entity->object->Active(true);
    }

    std::vector<Ref<GameEntity>> hidden;

    DESCRIBE(
        GameEntitySafePlacer, Component, (delayToPlace), ((void(Transform*))Place, (void(GameEntity*))Place))
};

}
