#pragma once
#include "engine/maths/Bounds.h"
#include "engine/maths/Color.h"

namespace engine {

class DrawList;
class Mesh;

/// Lines and shapes in the world by which developers see what code computes.
class DebugLines
{
public:
    static inline bool areShown = false; ///< While it is off, nothing is kept.
    static inline bool areSaved = false; ///< Saved pictures show them too.

    /// While one lives, all that is drawn stands in these axes instead of the world's.
    class In
    {
    public:
        explicit In(const Affine& newAxes) : before(std::exchange(axes, newAxes)) {}
        ~In() { axes = before; }
        In(const In&) = delete;

    private:
        const Affine before;
    };
    /// While one lives, all that is drawn lies over the user interface, one unit a pixel from the lower left
    /// of the screen.
    class OnScreen
    {
    public:
        OnScreen() { isOnScreen = true; }
        ~OnScreen() { isOnScreen = false; }
        OnScreen(const OnScreen&) = delete;

    private:
        const In flat{Affine::Identity};
    };

    /// For some seconds of the game's time, or for one frame.
    static void Line(Vec3 from, Vec3 to, Color color = Color::White, float seconds = 0);
    static void Ray(Vec3 from, Vec3 way, Color color = Color::White, float seconds = 0)
    {
        Line(from, from + way, color, seconds);
    }
    static void Box(const Bounds& box, Color color = Color::White, float seconds = 0);
    /// Across `up`; it begins on the forward axis.
    static void Ring(
        Vec3 center, float radius, Vec3 up = Vec3::Up, Color color = Color::White, int segments = 32);
    static void Sphere(Vec3 center, float radius, Color color = Color::White);
    static void Wires(const Mesh& mesh, Color color = Color::White);

    // Filled, for one frame.
    static void FillBox(const Bounds& box, Color color);
    static void FillSphere(Vec3 center, float radius, Color color);
    static void Fill(const Mesh& mesh, Color color);

    struct Stroke
    {
        Vec3 from, to;
        Color32 color;
        double end; ///< In the game's time.
        bool isOnScreen;
    };
    static const std::vector<Stroke>& Strokes();
    struct Face
    {
        std::array<Vec3, 3> corners;
        Color32 color;
        bool isOnScreen;
    };
    static const std::vector<Face>& Faces();

    // For the drawing code.
    static void Show(DrawList& list, float unitsPerPixel, bool onScreen = false);
    static void EndFrame();

private:
    static Affine axes;
    static bool isOnScreen;
};

}
