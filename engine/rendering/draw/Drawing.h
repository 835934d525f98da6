#pragma once
#include "engine/rendering/Camera.h"
#include "engine/rendering/Rendering.h"

namespace engine {

class RenderTarget;
struct Program;
struct View;

/// Draws frames, and single cameras on demand.
class Drawing
{
public:
    static void DrawFrame();
    static void DrawNow(Camera& camera);
    /// The frame's picture with so many times the pixels, without telling anybody.
    static void DrawScreenAgain(int times);
    /// What is seen from somewhere, before what the main camera has behind everything.
    static void DrawFrom(const View& view, RenderTarget& picture);
    /// A full-screen pass.
    static void CoverScreen(const Program& program);
    static void RedrawReflections();
    /// Another one whenever a camera draws.
    static int Number();

    /// The finished picture of the frame.
    static RenderTarget& Screen();
    static void Release();
    static inline Rendering::Facts facts;
};

}
