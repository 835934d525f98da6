#pragma once
#include "engine/maths/Color.h"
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
    /// Around what is shown, so wide in heights of the picture: one sees that it is behind something.
    static void DrawOutline(Color color, float width) { outline = {color.r, color.g, color.b, width}; }
    /// With all its parts.
    static void CutInto(const SceneObject& cover) { covers.push_back(&cover); }
    static void CloseAll();

    // For the drawing code.
    static bool IsAny() { return !covers.empty(); }
    static bool IsShown(const SceneObject* part) { return IsIn(shown, part); }
    static bool IsCut(const SceneObject* part) { return IsIn(covers, part); }
    static Vec4 Outline() { return outline; }

private:
    using Things = std::vector<const SceneObject*>;
    static bool IsIn(const Things& things, const SceneObject* part);

    static inline Things shown, covers;
    static inline Vec4 outline;
};

}
