#pragma once
#include "engine/maths/Vector.h"
#include <vector>

namespace engine {

class Renderer;

/// Round holes through which one sees what stands behind a thing. Around them it stays solid, and its shadow
/// is whole. Whoever wants some cuts them while a camera is about to draw, and closes them when it has drawn.
class Peepholes
{
public:
    static constexpr int most = 4;
    struct Hole
    {
        Vec3 middle; ///< Of what is to be seen.
        float radius = 0;
    };

    /// Nothing happens once there are too many.
    static void Add(const Hole& hole);
    /// Only what is cut has holes: `width` 1 has them as wide as they are, 0 not at all.
    static void CutInto(const Renderer& cover, float width);
    static void CloseAll();

    // For the drawing code.
    static const std::vector<Hole>& All() { return holes; }
    static float WidthIn(const Renderer& renderer);

private:
    struct Cover
    {
        const Renderer* renderer;
        float width;
    };
    static inline std::vector<Hole> holes;
    static inline std::vector<Cover> covers;
};

}
