#pragma once
#include "engine/maths/Bounds.h"
#include "engine/maths/Color.h"

namespace engine {

class DrawList;

/// Lines in the world by which developers see what code computes. Saved pictures never have them.
class DebugLines
{
public:
    static inline bool areShown = false; ///< While it is off, nothing is kept.

    /// For some seconds of the game's time, or for one frame.
    static void Line(Vec3 from, Vec3 to, Color color = Color::White, float seconds = 0);
    static void Ray(Vec3 from, Vec3 way, Color color = Color::White, float seconds = 0)
    {
        Line(from, from + way, color, seconds);
    }
    static void Box(const Bounds& box, Color color = Color::White, float seconds = 0);

    struct Stroke
    {
        Vec3 from, to;
        Color32 color;
        double end; ///< In the game's time.
    };
    static const std::vector<Stroke>& Strokes();

    // For the drawing code.
    static void Show(DrawList& list, float unitsPerPixel);
    static void EndFrame();
};

}
