#pragma once
#include "framework/RunOrder.h"
#include "game/entities/GameEntity.h"
#include "game/shop/merchandise/MerchandiseOrGameEntity.h"

namespace engine {
class Material;
}

namespace game {

/// Shows a lifeless copy of a merchandise or a prop, made by the spawner beside it, and made anew whenever
/// the target changes.
class GameEntityDummy : public Component
{
public:
    static constexpr int runOrder = RunOrder::dummies;

    enum class ComponentCleanMethod
    {
        Destroy = 0,
        Disable = 1,
        None = 2
    };
    /// Which point of the copy is brought to where the dummy is.
    enum class AutoPositionMethod
    {
        None = 0,
        Center = 1,
        BottomCenter = 2
    };

    MerchandiseOrGameEntity target;
    ComponentCleanMethod colliderCleanMethod = ComponentCleanMethod::Destroy;
    bool setIdentityLocalRotation = true;
    AutoPositionMethod autoPositionMethod = AutoPositionMethod::None;
    std::vector<Ref<Material>> bonusMaterials; ///< Drawn on top of the copy's own.
    bool overrideRendererLayer = false;
    int overrideRendererLayerIndex = 0;

    MerchandiseOrGameEntity& Target() { return target; }
    TemplateSpawner* Spawner() const;
    GameEntity* DummyGameEntity() const { return dummyGameEntity; }

    /// Once: at its start, or earlier by its owner. Until then no change of target makes a copy.
    void Initialize();
    void UpdateInstance();

    void OnStart() override { Initialize(); }
    void OnDrawGuides(bool isPicked) override;

private:
    void OnTargetChanged(MerchandiseOrGameEntity* changed);
    GameEntity* CopyEntity(GameEntity& original) const;
    void Clean(GameEntity& copy) const;
    void AutoPosition(GameEntity& copy) const;
    void Dress(GameEntity& copy) const;

    bool hasInitialized = false;
    Ref<GameEntity> dummyGameEntity;

    DESCRIBE(GameEntityDummy, Component,
        (target, colliderCleanMethod, setIdentityLocalRotation, autoPositionMethod, bonusMaterials,
            overrideRendererLayer, overrideRendererLayerIndex),
        (Initialize, UpdateInstance, DummyGameEntity))
};
DESCRIBE_ENUM(GameEntityDummy::ComponentCleanMethod, Destroy, Disable, None)
DESCRIBE_ENUM(GameEntityDummy::AutoPositionMethod, None, Center, BottomCenter)

}
