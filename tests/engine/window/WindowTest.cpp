/*
 * Opens real windows through SDL and checks what Window, Screen and App tell of them. The first
 * test takes the display variables away to see opening fail, and puts them back for the tests
 * after it. The other two are skipped where DISPLAY is not set, and each closes its window at the
 * end.
 */
#include "engine/window/Window.h"

#include "engine/system/App.h"
#include "engine/system/Screen.h"
#include <SDL.h>
#include <cstdlib>
#include <gtest/gtest.h>

using namespace engine;

namespace {

TEST(WindowTest, WithoutADisplayItSaysSoInOneLine)
{
    // The values are copied into strings, because the pointers from getenv need not stay valid
    // once the environment is changed.
    const std::pair<const char*, std::string> displays[] = {
        {"DISPLAY", std::getenv("DISPLAY") ? std::getenv("DISPLAY") : ""},
        {"WAYLAND_DISPLAY", std::getenv("WAYLAND_DISPLAY") ? std::getenv("WAYLAND_DISPLAY") : ""}};
    for (const auto& [name, value] : displays)
        unsetenv(name);
    std::string problem;
    EXPECT_FALSE(Window::Open("Test", 320, 200, problem));
    EXPECT_FALSE(Window::IsOpen());
    EXPECT_NE(problem, "");
    EXPECT_EQ(problem.find('\n'), problem.npos);
    for (const auto& [name, value] : displays)
        if (!value.empty())
            setenv(name, value.c_str(), 1);
}

TEST(WindowTest, TellsTheScreenAndTheGameWhatHappensToIt)
{
    if (!std::getenv("DISPLAY"))
        GTEST_SKIP() << "there is no display";
    std::string problem;
    ASSERT_TRUE(Window::Open("Test", 640, 360, problem)) << problem;
    EXPECT_EQ(Screen::Width(), 640);
    EXPECT_EQ(Screen::Height(), 360);
    EXPECT_FALSE(Screen::Resolutions().empty());

    using GetInteger = void (*)(unsigned name, int* value);
    int major = 0;
    // The function is looked up at run time and needs the context of the window opened above.
    reinterpret_cast<GetInteger>(Window::GlFunction("glGetIntegerv"))(0x821B, &major); // GL_MAJOR_VERSION
    EXPECT_GE(major, 3);
    Window::Swap(0);

    // The new size is asked for, then applied, and the events are pumped before the sizes are
    // compared.
    Screen::SetResolution(500, 300, false);
    Screen::ApplyChanges();
    Window::PumpEvents();
    EXPECT_EQ(Screen::Width(), 500);
    EXPECT_EQ(Window::PixelSize(), (Vec2Int{500, 300}));

    App::ClipboardText("ein Stück Text");
    EXPECT_EQ(App::ClipboardText(), "ein Stück Text");

    // Puts the event that SDL sends for a request to quit into the queue, so PumpEvents meets it
    // as it would a real one.
    SDL_Event close{};
    close.type = SDL_QUIT;
    SDL_PushEvent(&close);
    Window::PumpEvents();
    EXPECT_TRUE(App::IsQuitting());
    Window::Close();
    EXPECT_FALSE(Window::IsOpen());
}

TEST(WindowTest, FitsIntoTheDisplayTogetherWithItsFrame)
{
    if (!std::getenv("DISPLAY"))
        GTEST_SKIP() << "there is no display";
    std::string problem;
    ASSERT_TRUE(Window::Open("Test", 4000, 3000, problem)) << problem;
    // Waits about half a second in all, 50 times 10 milliseconds, and keeps handling events
    // meanwhile.
    for (int i = 0; i < 50; ++i) { // The frame comes a little later.
        Window::PumpEvents();
        SDL_Delay(10);
    }
    SDL_Window* const window = SDL_GL_GetCurrentWindow();
    SDL_Rect room;
    SDL_GetDisplayUsableBounds(0, &room);
    int top = 0, left = 0, bottom = 0, right = 0, x = 0, y = 0;
    SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
    SDL_GetWindowPosition(window, &x, &y);
    // SDL gives the position of the area inside the frame, so the frame's width is taken off to
    // reach the outer corner.
    EXPECT_EQ(x - left, room.x);
    EXPECT_EQ(y - top, room.y);
    // Frame and content together fill the usable width, which leaves out such things as a task
    // bar.
    EXPECT_EQ(left + Screen::Width() + right, room.w);
    EXPECT_EQ(top + Screen::Height() + bottom, room.h);
    Window::Close();
}

}
