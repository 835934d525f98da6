/*
 * Puts real SDL events and a virtual game pad through the window's event pump and checks that
 * Input reports them in the game's own terms. Each round pumps first and runs a frame after, so a
 * frame sees what was posted before it. The test is skipped where no window can be opened.
 */
#include "engine/input/Input.h"
#include "engine/input/InputPlayers.h"
#include "engine/window/Window.h"
#include "tests/support/TestGame.h"
#include <SDL.h>

using namespace engine;

namespace {

// The event may live on the stack, since SDL copies it into its queue.
void PushKey(Uint32 type, SDL_Scancode scancode, SDL_Keycode letter, Uint16 modifiers = 0)
{
    SDL_Event event{};
    event.type = type;
    event.key.keysym = {scancode, letter, modifiers, 0};
    SDL_PushEvent(&event);
}

TEST(SdlDevicesTest, RealDevicesReachTheFrameAfterTheyAreUsed)
{
    TestGame game;
    std::string problem;
    if (!Window::Open("Test", 640, 360, problem))
        GTEST_SKIP() << problem;
    const auto frame = [&] {
        Window::PumpEvents();
        game.Frames();
    };
    frame();

    // The key code follows the key's place, W, while the text follows its letter, z, raised by
    // Shift to "Z".
    PushKey(SDL_KEYDOWN, SDL_SCANCODE_W, SDLK_z, KMOD_SHIFT); // as on a German keyboard
    SDL_Event event{};
    event.type = SDL_MOUSEMOTION;
    event.motion.x = 100;
    event.motion.y = 59;
    event.motion.xrel = 3;
    event.motion.yrel = 4;
    event.motion.windowID = SDL_GetWindowID(SDL_GL_GetCurrentWindow());
    SDL_PushEvent(&event);
    event = {};
    event.type = SDL_MOUSEBUTTONDOWN;
    event.button.button = SDL_BUTTON_RIGHT;
    SDL_PushEvent(&event);
    frame();
    EXPECT_TRUE(Input::Down(KeyCode::W));
    EXPECT_EQ(Input::Text(), "Z");
    // SDL counts y from the top and the game from the bottom: 360 - 1 - 59 = 300. The movement
    // turns its sign likewise.
    EXPECT_EQ(Input::MousePosition(), Vec2(100, 300));
    EXPECT_EQ(Input::MouseMovement(), Vec2(3, -4));
    EXPECT_TRUE(Input::MouseDown(1));

    // A pad without a plug.
    const int index = SDL_JoystickAttachVirtual(
        SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX, SDL_CONTROLLER_BUTTON_MAX, 0);
    ASSERT_GE(index, 0) << SDL_GetError();
    frame();
    ASSERT_EQ(Input::Joysticks().size(), 1u);
    SDL_Joystick* pad = SDL_JoystickOpen(index);
    SDL_JoystickSetVirtualButton(pad, SDL_CONTROLLER_BUTTON_A, 1);
    // SDL's lowest value means fully up, which the game reads as +1.
    SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_LEFTY, -32768);
    frame();
    EXPECT_TRUE(Input::ButtonDown("Jump"));
    EXPECT_EQ(Input::AxisRaw("Joystick Vertical"), 1);
    EXPECT_EQ(InputPlayer().LastActive(), InputPlayer().Joysticks().at(0));
    InputPlayer().LastActive()->Vibrate(1, 1);
    SDL_JoystickClose(pad);
    SDL_JoystickDetachVirtual(index);
    frame();
    EXPECT_TRUE(Input::Joysticks().empty());
    EXPECT_TRUE(Input::ButtonUp("Jump"));
    Window::Close();
}

}
