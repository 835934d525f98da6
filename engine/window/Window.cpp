/*
 * Opens the game's window and OpenGL context through SDL and connects them with the engine. Open
 * sets hints, checks for a display, creates the window and context, then installs the drivers by
 * which Screen and App reach SDL. From then on events go through Take, which updates the screen
 * facts and passes each event on. The state lives in globals; a null window means closed, and
 * Close brings them back to that.
 */
#include "engine/window/Window.h"

#include "engine/frame/Frame.h"
#include "engine/system/App.h"
#include "engine/system/Log.h"
#include "engine/system/Screen.h"
#include <SDL.h>
#include <dlfcn.h>

namespace engine {

namespace {

SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
int swapInterval = -1;

Vec2Int WindowSize()
{
    Vec2Int size;
    SDL_GetWindowSize(window, &size.x, &size.y);
    return size;
}

Resolution ResolutionOf(const SDL_DisplayMode& mode) { return {mode.w, mode.h, mode.refresh_rate, 1}; }

std::vector<Resolution> ResolutionsOf(int display)
{
    std::vector<Resolution> all;
    SDL_DisplayMode mode;
    // SDL lists modes from large to small, so walking backwards puts the small ones first. Modes
    // that differ only in pixel format come out equal here and are kept once.
    for (int i = SDL_GetNumDisplayModes(display) - 1; i >= 0; --i)
        if (SDL_GetDisplayMode(display, i, &mode) == 0 &&
            std::find(all.begin(), all.end(), ResolutionOf(mode)) == all.end())
            all.push_back(ResolutionOf(mode));
    return all;
}

/// What the desktop puts around the window: a little after that has come.
struct WindowFrame
{
    int top = 0, left = 0, bottom = 0, right = 0;

    static WindowFrame Now()
    {
        WindowFrame now;
        SDL_GetWindowBordersSize(window, &now.top, &now.left, &now.bottom, &now.right);
        return now;
    }
    bool IsThere() const { return top + left + bottom + right > 0; }
};
bool isFrameAwaited = false;

/// Puts the window into the middle of its display, no larger than fits there together with its frame.
void KeepWholeOnDisplay()
{
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(std::max(SDL_GetWindowDisplayIndex(window), 0), &room) != 0)
        return;
    const WindowFrame frame = WindowFrame::Now();
    // Borders of zero are taken to mean that the desktop hasn't reported them yet, so PumpEvents
    // calls this again once they are there.
    isFrameAwaited = !frame.IsThere();
    room = {room.x + frame.left, room.y + frame.top, room.w - frame.left - frame.right,
        room.h - frame.top - frame.bottom};
    // A window of 1280 x 1080 in a room of 1920 x 1040 at 0, 0 with a title bar of 30 shrinks to
    // 1280 x 1010 and goes to 320, 30.
    const Vec2Int size = WindowSize(), fitting{std::min(size.x, room.w), std::min(size.y, room.h)};
    if (!(fitting == size))
        SDL_SetWindowSize(window, fitting.x, fitting.y);
    SDL_SetWindowPosition(window, room.x + (room.w - fitting.x) / 2, room.y + (room.h - fitting.y) / 2);
}

bool IsFullScreen() { return SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN; }

// Lists of modes are slow to ask for, so only a change of the display or its mode asks.
void TellSize()
{
    // Starts from the present facts, so that those of the display survive.
    ScreenFacts facts = Screen::Facts();
    const Vec2Int pixels = Window::PixelSize();
    // At least 1, so that a ratio of the two doesn't divide by zero.
    facts.width = std::max(pixels.x, 1);
    facts.height = std::max(pixels.y, 1);
    facts.isFullScreen = IsFullScreen();
    Screen::Facts(std::move(facts));
}
void TellDisplay()
{
    ScreenFacts facts = Screen::Facts();
    const int display = std::max(SDL_GetWindowDisplayIndex(window), 0);
    if (SDL_DisplayMode mode; SDL_GetDesktopDisplayMode(display, &mode) == 0)
        facts.display = ResolutionOf(mode);
    facts.resolutions = ResolutionsOf(display);
    if (SDL_GetDisplayDPI(display, &facts.dotsPerInch, nullptr, nullptr) != 0)
        facts.dotsPerInch = 0;
    Screen::Facts(std::move(facts));
    // A display with another pixel density changes the size in pixels too.
    TellSize();
}

void GoFullScreen(const ScreenChange& change)
{
    // Full screen has no frame to wait for; a pending wait would make PumpEvents move and shrink
    // the window.
    isFrameAwaited = false;
    SDL_DisplayMode desktop, closest;
    const int display = std::max(SDL_GetWindowDisplayIndex(window), 0);
    SDL_GetDesktopDisplayMode(display, &desktop);
    const SDL_DisplayMode wanted{0, change.width, change.height, 0, nullptr};
    // The desktop's own size needs no change of mode, so it takes the borderless kind. That is
    // also the way out if SDL finds no mode large enough.
    const bool isDesktops = change.width == desktop.w && change.height == desktop.h;
    if (!isDesktops && SDL_GetClosestDisplayMode(display, &wanted, &closest)) {
        SDL_SetWindowDisplayMode(window, &closest);
        SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN);
    } else {
        SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN_DESKTOP);
    }
}

struct WindowScreen : ScreenDriver
{
    void SetResolution(const ScreenChange& change) override
    {
        if (change.isFullScreen) {
            GoFullScreen(change);
        } else {
            SDL_SetWindowFullscreen(window, 0);
            const Vec2Int size = WindowSize(), pixels = Window::PixelSize();
            // The wish is in pixels, SDL's size in window units: where 800 units are 1600 pixels,
            // 1920 pixels become 1920 * 800 / 1600 = 960 units.
            SDL_SetWindowSize(window, change.width * size.x / std::max(pixels.x, 1),
                change.height * size.y / std::max(pixels.y, 1));
            KeepWholeOnDisplay(); // It grows from its corner.
        }
        TellSize();
    }
    void SetSleep(ScreenSleep sleep) override
    {
        sleep == ScreenSleep::Never ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
    }
};

struct WindowApp : AppDriver
{
    std::string ClipboardText() override
    {
        // SDL hands over the ownership of the text, so it must go back through SDL_free once the
        // string is copied.
        const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
        return text ? text.get() : "";
    }
    void ClipboardText(const std::string& text) override { SDL_SetClipboardText(text.c_str()); }
    bool OpenUrl(const std::string& url) override { return SDL_OpenURL(url.c_str()) == 0; }
};

WindowScreen screenDriver;
WindowApp appDriver;

void Take(const SDL_Event& event)
{
    if (event.type == SDL_QUIT)
        App::Quit();
    else if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED)
        TellSize();
    else if (event.type == SDL_DISPLAYEVENT ||
        (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_DISPLAY_CHANGED))
        TellDisplay();
    // Whoever listens hears of a change in size after the screen facts are up to date.
    if (Window::onEvent)
        Window::onEvent(event);
}

void SetHints()
{
    // Ctrl+C is the program's own affair, and fingers that act as a mouse are those of the input.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_MINIMIZE_ON_FOCUS_LOSS, "0");
    // These count only for windows and contexts created later, so Open sets them before it creates
    // either.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
}

/// Whether it is worth asking: without a display the libraries beneath complain at length.
bool MayHaveDisplay()
{
#ifdef __linux__
    return std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY") || std::getenv("SDL_VIDEODRIVER");
#else
    return true;
#endif
}

// Some drivers only pretend a display; nobody would see the game there.
bool HasDisplay()
{
    const std::string_view driver = SDL_GetCurrentVideoDriver() ? SDL_GetCurrentVideoDriver() : "";
    return driver != "" && driver != "dummy" && driver != "offscreen" && driver != "evdev";
}

// When the display goes, as at a logout, Xlib ends the program on the spot: what must be kept is kept before.
// The library is there only if the window has loaded it.
void QuitIfDisplayGoes()
{
    void* const library = dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD);
    using Handler = int (*)(void* display);
    using SetHandler = Handler (*)(Handler);
    const auto setHandler =
        library ? reinterpret_cast<SetHandler>(dlsym(library, "XSetIOErrorHandler")) : nullptr;
    if (setHandler)
        setHandler([](void*) -> int {
            if (static bool isEnding = false; std::exchange(isEnding, true))
                std::_Exit(1); // What ends may still try to draw.
            Log::Warning(LogContext("Window"), "The display is gone, and the game ends.");
            FrameLoop::Quit();
            // The handler must not return: Xlib would then end the program its own way.
            std::_Exit(1);
        });
}

bool Fail(std::string& problem, std::string_view what)
{
    // The error is read before Close, since SDL_Quit clears it.
    problem = std::string(what) + ": " + SDL_GetError();
    std::replace(problem.begin(), problem.end(), '\n', ' ');
    Window::Close();
    return false;
}

}

bool Window::Open(const std::string& title, int width, int height, std::string& problem)
{
    // An open window is kept as it is, and the new title and size are ignored.
    if (window)
        return true;
    SetHints();
    // The order matters: the environment is looked at before SDL starts, and the driver's name is
    // known only after it has.
    if (!MayHaveDisplay() || SDL_Init(SDL_INIT_VIDEO) != 0 || !HasDisplay()) {
        problem = "there is no display";
        Close();
        return false;
    }
    window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
        SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window)
        return Fail(problem, "The window can't be opened");
    context = SDL_GL_CreateContext(window);
    if (!context)
        return Fail(problem, "The graphics card gives no OpenGL 3.3");
    // The game can be played without pads.
    if (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0)
        Log::Warning(LogContext("Window"), std::string("Pads can't be used: ") + SDL_GetError());

    // Input methods would swallow the keys that steer the game.
    SDL_StopTextInput();
    QuitIfDisplayGoes();
    KeepWholeOnDisplay();
    // A new context hasn't been given an interval yet, so the first Swap must find a different
    // number here and pass its own on.
    swapInterval = -1;
    Screen::driver = &screenDriver;
    App::driver = &appDriver;
    // The sleep wish may date from before the window, when this driver wasn't there to carry it
    // out.
    screenDriver.SetSleep(Screen::Sleep());
    TellDisplay();
    return true;
}

void Window::Close()
{
    // The drivers use the window, so they go first; the context goes before the window it draws
    // to. Exchanging with null lets a second call, or one after a failed Open, skip what isn't
    // there.
    Screen::driver = nullptr;
    App::driver = nullptr;
    if (context)
        SDL_GL_DeleteContext(std::exchange(context, nullptr));
    if (window)
        SDL_DestroyWindow(std::exchange(window, nullptr));
    SDL_Quit();
}

bool Window::IsOpen() { return window; }

void* Window::GlFunction(const char* name) { return SDL_GL_GetProcAddress(name); }

void Window::Swap(int verticalSync)
{
    if (!window)
        return;
    // SDL is told only when the interval changes, not with every picture.
    if (std::exchange(swapInterval, verticalSync) != verticalSync)
        SDL_GL_SetSwapInterval(verticalSync);
    SDL_GL_SwapWindow(window);
}

void Window::PumpEvents()
{
    SDL_Event event;
    // A listener may close the window, so it is looked at before each event.
    while (window && SDL_PollEvent(&event))
        Take(event);
    if (window && isFrameAwaited && WindowFrame::Now().IsThere())
        KeepWholeOnDisplay();
}

bool Window::WaitWhileMinimised()
{
    // False also if an event has closed the window during the wait.
    const auto isMinimised = [] { return window && SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED; };
    if (!isMinimised())
        return false;
    FrameLoop::Pause(true);
    // Signals wake nobody here, so the wish to quit is looked at now and then.
    constexpr int milliseconds = 100;
    SDL_Event event;
    while (isMinimised() && !App::IsQuitting())
        if (SDL_WaitEventTimeout(&event, milliseconds))
            Take(event);
    FrameLoop::Pause(false);
    return true;
}

Vec2Int Window::PixelSize()
{
    Vec2Int size;
    if (window)
        SDL_GL_GetDrawableSize(window, &size.x, &size.y);
    return size;
}

}
