#pragma once
#include "game/entities/GameEntity.h"

namespace engine {
class Renderer;
}

namespace game {

/// Tells which render part of a prop lies at a point, by mesh colliders of its own that follow the prop's
/// renderers far away from the house.
class GameEntityRenderPartSelector : public Component
{
public:
    int colliderLayer = 0; ///< One that nothing else uses.
    Vec3 collidersOffset{0, -1000, 1000};
    bool logInfo = false;

    GameEntity* TargetEntity() const { return targetEntity; }
    /// None keeps the colliders, for when the same prop comes back.
    void TargetEntity(GameEntity* value);
    /// The index of the part, or -1.
    int DetectRenderPartAtPoint(Vec3 point) const;
    void ClearResources();

    void OnPhysicsStep() override;
    void OnDestroy() override { ClearResources(); }

private:
    struct ColliderInfo
    {
        Ref<MeshCollider> collider;
        Ref<Renderer> sourceRenderer;
        int partIndex;

        void Sync(Vec3 colliderOffset) const;
        void DestroyCollider() const;
        std::string ToString() const;
    };

    void UpdateMeshColliders();
    void AddCollider(Renderer& renderer, int partIndex);

    Ref<GameEntity> targetEntity, colliderInfosSourceEntity;
    std::vector<ColliderInfo> colliderInfos;
    Bounds lastTargetEntityBounds;

    DESCRIBE(GameEntityRenderPartSelector, Component, (colliderLayer, collidersOffset, logInfo),
        ((void(GameEntity*))TargetEntity, ClearResources))
};

}
