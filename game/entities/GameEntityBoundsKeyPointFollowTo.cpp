#include "engine/rendering/DebugLines.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/entities/GameEntity.h"

namespace game {

/// Toolbox: Moves its object, which carries a prop, so that a point of the prop's box lies on a target.
class GameEntityBoundsKeyPointFollowTo : public Component
{
public:
    Vec3 boundsCenterOffsetPercentage; ///< From the centre in half sizes: (0, 1, 0) is the middle of the top.
    Ref<Transform> followTarget;
    bool updateEachFrame = false;
    bool updateWhenEntityChanged = true;
    bool showDebugInfo = false;
    Ref<GameEntity> entity; ///< None: the one that it is part of.

    GameEntity* Entity() const { return entity; }
    void Entity(GameEntity* value)
    {
        if (std::exchange(entity, value) != value && updateWhenEntityChanged)
            Follow();
    }
    void EntityByTransform(Transform* root)
    {
        if (GameEntity* found = root ? root->GetBelow<GameEntity>().Get() : nullptr)
            Entity(found);
    }

    void OnCreate() override
    {
        if (!entity)
            entity = GameEntity::GetFrom(this);
    }
    void OnFrame() override
    {
        if (updateEachFrame)
            Follow();
        if (showDebugInfo && entity) {
            DebugLines::Box(entity->RendererBoundsInfo().GetBounds());
            DebugLines::Sphere(KeyPoint(), 0.05f, Color::Red);
        }
    }

private:
    Vec3 KeyPoint() const
    {
        const Bounds bounds = entity->RendererBoundsInfo().GetBounds();
        return bounds.center + Scale(bounds.extents, boundsCenterOffsetPercentage);
    }
    void Follow()
    {
        if (entity && followTarget)
            transform->Position(transform->Position() + followTarget->Position() - KeyPoint());
    }

    DESCRIBE(GameEntityBoundsKeyPointFollowTo, Component,
        (boundsCenterOffsetPercentage, followTarget, updateEachFrame, updateWhenEntityChanged, showDebugInfo,
            entity),
        ((void(GameEntity*))Entity, EntityByTransform))
};

}
