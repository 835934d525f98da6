#pragma once
#include "game/Game.h"

namespace game {

/// A place where nothing bulky may be put, as he or a guest needs it: before a door, or on his bed. It is
/// turned by quarters only.
class KeptClear : public Component
{
public:
    Vec3 centre, size = Vec3::One;

    Bounds Box() const
    {
        const Vec3 half = transform->VectorToWorld(size / 2);
        return {transform->PointToWorld(centre), Max(half, -half)};
    }

    DESCRIBE(KeptClear, Component, (centre, size))
};

}
