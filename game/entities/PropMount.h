#pragma once
#include "game/Game.h"

namespace game {

/// Marks a prop that belongs on a wall or a ceiling, not on the floor.
class PropMount : public Component
{
public:
    Vec3 side = Vec3::Back; ///< Of the prop, which goes flat against it.

    bool IsForCeiling() const { return side.y > 0; }

    DESCRIBE(PropMount, Component, (side))
};

}
