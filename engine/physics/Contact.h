#pragma once
#include "engine/core/SceneObject.h"
#include <span>

namespace engine {

class Collider;
class Rigidbody;

/// What a component hears of two solid colliders that touch.
struct Contact
{
    struct Point
    {
        Vec3 point;  ///< On the other's surface.
        Vec3 normal; ///< From the other toward the own collider.
    };

    Ref<Collider> own, other;
    Ref<SceneObject> otherObject;  ///< The other collider's own object: its tag and layer.
    Ref<Rigidbody> otherBody;      ///< None for level geometry.
    Vec3 relativeVelocity;         ///< Other minus own, before they hit.
    Vec3 impulse;                  ///< What the own body got of this pair in the step, without friction.
    std::span<const Point> points; ///< When contact ends, the last ones.
};

}
