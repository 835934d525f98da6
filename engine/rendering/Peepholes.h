#pragma once
#include "engine/maths/Vector.h"
#include <vector>

namespace engine {

class SceneObject;

/// Places where a thing fades, so that one looks past it at what stands behind. Farther from them it is
/// solid, and its shadow is whole. Whoever wants some cuts them while a camera is about to draw, and closes
/// them when it has drawn.
class Peepholes
{
public:
    static constexpr int most = 4;
    struct Hole
    {
        Vec3 middle;      ///< Of what is to be seen.
        float radius = 0; ///< Where all is solid again, over the last half metre.
    };

    /// Nothing happens once there are too many.
    static void Add(const Hole& hole);
    /// Only what is cut has holes, with all its parts. With an `openness` of 1 nothing is left in their
    /// middle.
    static void CutInto(const SceneObject& cover, float openness);
    static void CloseAll();

    // For the drawing code.
    static const std::vector<Hole>& All() { return holes; }
    static float OpennessIn(const SceneObject* part);

private:
    struct Cover
    {
        const SceneObject* thing;
        float openness;
    };
    static inline std::vector<Hole> holes;
    static inline std::vector<Cover> covers;
};

}
