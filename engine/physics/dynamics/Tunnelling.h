#pragma once
#include "engine/physics/dynamics/SolverBody.h"
#include <span>

namespace engine {

/// Continuous collision detection, for bodies that move farther in a step than they are thick. It casts a ray
/// from the centre of mass.
class Tunnelling
{
public:
    /// Before contacts are looked for: a fast body is probed where it first meets something, not beyond it.
    static void ShortenProbes(std::span<SolverBody> bodies);
    /// After solving, while its body still has the old pose. What has got far from where it was probed, as it
    /// was struck or has swept something aside, ends its step at the level and meets that in the next one.
    static void StopAtLevel(SolverBody& solverBody);
};

}
