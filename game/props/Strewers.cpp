// What strews things about a stage.
#include "engine/rendering/DebugLines.h"
#include "engine/types/RingGuard.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/motion/variators/Variator.h"
#include "framework/values/Ranges.h"
#include "game/entities/GameEntity.h"

namespace game {

/// Gives out some copies of an item, a moment after it has started.
class ItemContainer : public Component
{
public:
    Ref<SceneObject> targetItem; ///< None: the spawner's own template.
    bool randomLocalTransformOnStart = false;
    Ref<Variator> localTransformVariator;
    bool autoSpawnItemsOnStart = true; ///< Without it nothing is ever given out.
    float spawnDelay = 0.5f;
    Ref<TemplateSpawner> itemSpawner;
    RandomRangeInt spawnCountRandomRange;

    SceneObject* TargetItem() const { return targetItem; }
    void TargetItem(SceneObject* value) { targetItem = value; }
    void TargetItemAsEntity(GameEntity* value) { targetItem = value ? value->object : nullptr; }

    void Spawn()
    {
        if (itemSpawner && targetItem)
            itemSpawner->Template(targetItem);
        if (randomLocalTransformOnStart && localTransformVariator)
            localTransformVariator->RandomVariation();
        if (autoSpawnItemsOnStart && itemSpawner)
            itemSpawner->Spawn(spawnCountRandomRange.RandomValue());
    }

    void OnStart() override
    {
        isDue = autoSpawnItemsOnStart;
        OnEnable();
    }
    /// What was to come when its room was left comes when somebody is back.
    void OnEnable() override
    {
        if (isDue)
            RestartRoutine("SpawnLater", SpawnLater());
    }

private:
    Routine SpawnLater()
    {
        co_await Seconds(spawnDelay);
        isDue = false;
        if (itemSpawner && object->IsBelow(targetItem ? targetItem.Get() : itemSpawner->Template()))
            RingGuard::Tell(this); // Each copy would give out copies of itself.
        else
            Spawn();
    }

    bool isDue = false;

    DESCRIBE(ItemContainer, Component,
        (targetItem, randomLocalTransformOnStart, localTransformVariator, autoSpawnItemsOnStart, spawnDelay,
            itemSpawner, spawnCountRandomRange),
        ((void(SceneObject*))TargetItem, TargetItemAsEntity, Spawn))
};

/// Puts the props below it anywhere in a box, one after the other, without looking whether there is room.
class ChildGameEntityPlacerCube : public Component
{
public:
    Vec3 size{1, 1, 1};
    float interval = 0;

    void Place()
    {
        if (const std::vector<GameEntity*> childs = GetAllBelow<GameEntity>(); !childs.empty())
            RestartRoutine("PlaceAll", PlaceAll({childs.begin(), childs.end()}));
    }
    void PlaceTarget(GameEntity* entity)
    {
        if (entity)
            entity->transform->Position(
                transform->PointToWorld({Across(size.x), Across(size.y), Across(size.z)}));
    }
    void OnDrawGuides(bool isPicked) override
    {
        const DebugLines::In own(transform->ToWorld());
        if (isPicked)
            DebugLines::Box(Bounds::FromSize({}, size), Color::Cyan);
    }

private:
    static float Across(float length) { return (0.5f - Random::Range(0.0f, 1.0f)) * length; }

    Routine PlaceAll(std::vector<Ref<GameEntity>> childs)
    {
        for (const Ref<GameEntity>& entity : childs) {
            co_await Seconds(interval);
            PlaceTarget(entity);
        }
    }

    DESCRIBE(ChildGameEntityPlacerCube, Component, (size, interval), (Place, PlaceTarget))
};

}
