#pragma once
#include "engine/rendering/Texture.h"

namespace engine {

/// Where pictures are made: in the window, in memory, or not at all. The game can't tell which.
class Rendering
{
public:
    enum class Mode
    {
        Null,      ///< Nothing is drawn; read back, every picture is black.
        Offscreen, ///< In memory, also without display and graphics card.
        Window     ///< In the open window.
    };

    /// Falls back to Null, with one line that says why, where the wanted mode can't be had.
    static bool Begin(Mode mode);
    static void End();
    static Mode Current();
    /// What draws: the name that the driver gives itself.
    static std::string Driver();

    /// Shows the finished picture in the window; the main loop calls it after each frame.
    static void Show();
    /// Pixels of a render texture, or of the finished screen picture where none is given. The rectangle
    /// counts from the top left; its lower row comes first in the result, as in all images. Outside
    /// everything is black.
    static Image Read(const RenderTexture* from, int x, int y, int width, int height);

    /// Off: nothing is drawn but render textures, as nobody looks at the screen before the next picture is
    /// taken.
    static inline bool isScreenWatched = true;

    /// All shaders are built in the first frame and after a change of quality, as they are in a window.
    static inline bool warmsUpShaders = false;

    /// What the last frame took, for benchmarks and the developer's view.
    struct Facts
    {
        int renderers = 0; ///< Seen by cameras.
        int calls = 0;     ///< Draw calls.
        int triangles = 0;
        int shadowCalls = 0, shadowTriangles = 0; ///< Besides those, into shadow maps.
    };
    static const Facts& LastFrame();

    // For the drawing code.
    /// The frame's picture is complete.
    static void Drawn();
    /// Somebody wants this frame's picture in a file.
    static bool IsCaptureWaiting();
};

}
