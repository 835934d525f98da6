#pragma once
#include "engine/maths/Vector.h"

#include <string>

union SDL_Event;

namespace engine {

/// The game's one window, with an OpenGL 3.3 core context that is current on the main thread.
class Window
{
public:
    /// False, with one line that says why, where there is no display.
    static bool Open(const std::string& title, int width, int height, std::string& problem);
    static void Close();
    static bool IsOpen();

    /// The address of an OpenGL function, or none.
    static void* GlFunction(const char* name);
    /// Shows what was drawn. `verticalSync` is how many screen refreshes a picture lasts; 0 doesn't wait.
    static void Swap(int verticalSync);
    /// Takes what has happened to the window and the devices since the last call; once before each frame.
    static void PumpEvents();
    /// Returns false at once, unless the window is minimised: then once it is restored or the game is to
    /// quit.
    static bool WaitWhileMinimised();
    /// The size of the picture, which can be larger than the window's on a fine screen.
    static Vec2Int PixelSize();

    /// Who else hears of every event: those of the devices are none of the window's business.
    static inline void (*onEvent)(const SDL_Event& event) = nullptr;
};

}
