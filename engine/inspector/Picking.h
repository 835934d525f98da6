#pragma once
#include "engine/core/SceneObject.h"

namespace engine {

/// Finds what a click into the scene may mean.
class Picking
{
public:
    /// All that lies under a point of the screen, in pixels from the lower left: elements of the user
    /// interface, what is seen, what is only solid, and triggers; each kind from near to far, and before a
    /// part the body that it belongs to.
    static std::vector<SceneObject*> At(Vec2 screenPoint);
};

}
