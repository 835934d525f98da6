#pragma once
#include "engine/rendering/Camera.h"
#include "engine/rendering/Rendering.h"

namespace engine {

class Picture;
struct Program;

/// Draws frames, and single cameras on demand.
class Drawing
{
public:
    static void DrawFrame();
    static void DrawNow(Camera& camera);
    /// Runs a program for every pixel.
    static void CoverScreen(const Program& program);
    static void RedrawReflections();
    /// Another one for each frame and each camera that draws on demand.
    static int Number();

    /// The finished picture of the frame.
    static Picture& Screen();
    static void Forget();
    static inline Rendering::Facts facts;
};

}
