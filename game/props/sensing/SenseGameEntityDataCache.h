#pragma once
#include "engine/maths/Bounds.h"
#include "game/Game.h"

namespace engine {
class Collider;
}

namespace game {

/// What all sensors need to know of an object, gathered once for each physics step.
class SenseGameEntityDataCache
{
public:
    struct ColliderData
    {
        Ref<Collider> collider;
        Bounds bounds;
        bool pickable;
    };
    struct SceneObjectData
    {
        Vec3 positionForDistanceCalc;            ///< Stands for an object without colliders.
        std::vector<ColliderData> colliderDatas; ///< The solid ones that act now.
        Bounds bounds;                           ///< Around all of that.
        int step = -1;
    };

    /// It stays where it is until the next physics step.
    static const SceneObjectData& GetCacheDataFor(SceneObject& object);
};

}
