#pragma once
#include "engine/physics/shapes/Shape.h"

namespace engine {

class Collider;
struct Body;

/// What the simulation knows of a solid collider.
struct Solid
{
    /// The contact margin: all solids count as that much larger, so that contacts are found a little before
    /// they touch.
    static constexpr float margin = 0.002f;

    Solid(Collider& collider, Body* body, const Shape& shape);

    /// Puts it into the pose in which contacts are looked for next.
    void Place(Vec3 position, Quat rotation, float slack = 0);
    void Place(const Shape& like) { Place(like.position, like.rotation); }

    Shape shape;        ///< In that pose.
    Bounds bounds;      ///< Around all that it may touch there.
    float slack = 0;    ///< So much farther off contacts are looked for, as it may end up elsewhere.
    Collider* collider; ///< None once that has gone.
    Body* body;
    uint32_t id = 0; ///< Counts up as they come into the world.
    int layer;
    bool isDisturbed = false; ///< Was moved or changed by code: what rests on it wakes up.
};

}
