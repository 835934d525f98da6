#pragma once
#include "game/Game.h"

namespace game {

/// A place where nothing bulky may be put, as he or a guest needs it: before a door, or on his bed. Small
/// things get there only by the player, unless there is no other place. It is turned by quarters only, and
/// doesn't grow with what it belongs to: that keeps its own place.
class KeptClear : public Component
{
public:
    Vec3 centre, size = Vec3::One;

    Bounds Box() const
    {
        const Vec3 half = transform->DirectionToWorld(size / 2);
        return {transform->Position() + transform->DirectionToWorld(centre), Max(half, -half)};
    }

    DESCRIBE(KeptClear, Component, (centre, size))
};

}
