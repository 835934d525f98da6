#pragma once
#include "engine/rendering/DebugLines.h"
#include "framework/Framework.h"

namespace engine {
class Canvas;
}

namespace framework {

/// What guides have in common. It draws as `DebugLines` does: for one frame, and only while those are shown.
class GizmosExtended
{
public:
    /// Nothing is picked along with its parent.
    static bool NotSelectedByParent(const Component*) { return true; }

    /// The colliders of an object, each in its own axes.
    static void DrawColliders(const Transform* root, Color color, bool includeChildren, bool wire);
    /// Those of an object and of all below it, as if each sat on the target.
    static void DrawChildCollidersAt(const SceneObject* root, const Transform* target, Color color);
    static void DrawWireRing(
        Vec3 center, float radius, Vec3 up = Vec3::Up, int segments = 32, Color color = Color::White)
    {
        DebugLines::Ring(center, radius, up, color, std::max(segments, 4));
    }
    /// Fills a part of what a canvas covers of the screen, given from 0 to 1.
    static void DrawViewportArea(const Canvas* canvas, Rect area, Color color);
};

}
