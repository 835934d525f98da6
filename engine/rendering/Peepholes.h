#pragma once
#include "engine/maths/Vector.h"
#include <vector>

namespace engine {

class SceneObject;

/// Lets one see a thing whole, though others stand before it: these are left out just where it would be seen
/// behind them, and their shadows stay whole. Whoever wants that says so while a camera is about to draw, and
/// closes all when it has drawn.
class Peepholes
{
public:
    /// With all its parts.
    static void Show(const SceneObject& thing) { shown.push_back(&thing); }
    /// A ball around it: small things, and his own hands, may make way for that only.
    static void ShowFace(Vec3 middle, float radius);

    enum class For : uint8_t
    {
        All,
        Face,
        OwnFace ///< Of which that itself is no part.
    };
    struct Cut
    {
        float openness = 0; ///< With 1 nothing is left there.
        For what = For::All;
    };
    /// Only what is cut makes way, with all its parts.
    static void CutInto(const SceneObject& cover, const Cut& cut) { covers.push_back({&cover, cut}); }
    static void CloseAll();

    // For the drawing code.
    static bool IsShown(const SceneObject* part);
    static Cut CutOf(const SceneObject* part);
    static Vec4 Face() { return face; } ///< With its radius, which is 0 where there is none.

private:
    struct Cover
    {
        const SceneObject* thing;
        Cut cut;
    };
    static inline std::vector<const SceneObject*> shown;
    static inline std::vector<Cover> covers;
    static inline Vec4 face;
};

}
