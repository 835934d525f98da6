#pragma once
#include "engine/physics/dynamics/Matrix.h"
#include <span>

namespace engine {

struct Shape;

/// Centre of mass and inertia tensor of some shapes, all of them equally dense.
struct MassValues
{
    float volume = 0;
    float innerRadius = Unlimited; ///< A ball of this size fits into the thinnest of them.
    Vec3 centre;
    Symmetric inertia; ///< Per kilogram, about the centre.

    static MassValues Of(const Shape& shape);
    static MassValues Of(std::span<const Shape> shapes);
};

}
