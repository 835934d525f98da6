/*
 * Checks components that turn raw key presses and touches into events, axis numbers and pictures.
 * Scenes are written as text, scripted input is played into them, and the result is read after a
 * fixed number of frames. Events are wired to names such as @done, and Overheard gives back the
 * names that were called, in order, so a missing or an extra call shows in one comparison.
 */
#include "engine/ui/graphics/UiImage.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/input/touch/VirtualJoystick.h"
#include "tests/support/AssetGame.h"
#include "tests/support/PlayInput.h"
#include "tests/support/Wired.h"

using namespace framework;

TEST(InputTriggers, TellOfTheRightPressesOnly)
{
    const char* combo = "ButtonCombo: {buttonSequence: [A, B], onComboComplete: @done}";
    const char* tap = "VinputButtonByInput, VinputButtonTapGesture: {recognized: @tap}";
    const char* longPress = "[{frame: 2, key: Space, state: down}, {frame: 30, key: Space, state: up}]";
    // C between A and B breaks the combo, so B completes nothing. A key held for 10 frames is a
    // tap, one held for 28 frames is not. In the last case no component turns Space into a virtual
    // button, so a trigger with useVinput hears nothing.
    const struct
    {
        const char *components, *steps, *heard;
    } cases[] = {
        {combo, "[{frame: 2, key: A}, {frame: 6, key: B}, {frame: 10, key: A}, {frame: 14, key: B}]",
            "done done"},
        {combo, "[{frame: 2, key: A}, {frame: 6, key: C}, {frame: 10, key: B}]", ""},
        {tap, "[{frame: 2, key: Space, state: down}, {frame: 12, key: Space, state: up}]", "tap"},
        {tap, longPress, ""},
        {"InputButtonEventTrigger: {activeByInputModule: false, onButtonDown: @down, onButtonUp: @up}",
            longPress, "down up"},
        {"InputButtonEventTrigger: {activeByInputModule: false, useVinput: true, onButtonDown: @down}",
            longPress, ""},
    };
    for (const auto& [components, steps, heard] : cases) {
        // A new game for each case keeps a half-finished combo or a held key out of the next one.
        TestGame game(Wired(std::string("- {name: Keys, components: [") + components + "]}\n"));
        ASSERT_TRUE(game.hasBegun);
        PlayInput(steps);
        game.Frames(35);
        EXPECT_EQ(Overheard(), heard) << components << steps;
    }
}

TEST(BuiltinInputAgent, KeepsFingersOffTheMouse)
{
    for (const bool isMouse : {false, true}) {
        TestGame game("- {name: Agent, components: [BuiltinInputAgent]}\n");
        Order("Agent", "SetSimulateMouseWithTouches", isMouse);
        // The touch is the only input here, so a held mouse button can come only from the
        // simulation.
        PlayInput("- {frame: 1, touch: 1, phase: Began, pos: [300, 300]}");
        game.Frames(2);
        EXPECT_EQ(Input::MouseHeld(0), isMouse);
    }
}

TEST(VirtualJoystickParts, ShowAndMeasureTheFinger)
{
    TestGame game(R"(
- {name: Stick, id: stick, components: [VirtualJoystick]}
- {name: Across, components: [VirtualJoystickBaseNumberSync: {actor: $stick/VirtualJoystick}]}
- {name: Up, components: [VirtualJoystickBaseNumberSync: {actor: $stick/VirtualJoystick, numberType: StrengthY}]}
- name: Canvas
  components: [Canvas]
  children:
  - name: Rail
    components:
    - RectTransform: {anchorMin: [0, 0], anchorMax: [0, 0]}
    - VirtualJoystickDisplayer: {joystick: $stick/VirtualJoystick, handleImage: $handle/UiImage, handleMaxOffsetX: 40}
    children: [{name: Handle, id: handle, components: [RectTransform, UiImage]}]
)");
    // The finger goes 400 pixels to the left, which is full strength, -1. The handle then sits
    // handleMaxOffsetX to the left of where the finger landed: 500 - 40 = 460.
    PlayInput("[{frame: 2, touch: 1, phase: Began, pos: [500, 300]}, {frame: 3, touch: 1, phase: Moved, pos: "
              "[100, 300]}]");
    game.Frames(5);
    EXPECT_FLOAT_EQ(NumberOn("Across"), -1);
    EXPECT_FLOAT_EQ(NumberOn("Up"), 0);
    EXPECT_LT(Distance(game.Find("Handle")->transform->Position(), {460, 300, 0}), 0.1f);
}

TEST(DisplaySpriteByInputMethod, KeepsTheLastPictureWhereThereIsNone)
{
    AssetGame game({{"glyphs", "{$type: Sprite, $assets: {key: {}, hand: {}}}"},
                       {"hints",
                           "{$type: SpriteByInputMethods, sprites: {keys: [KeyboardMouse, Touch], values: "
                           "[glyphs/key, glyphs/hand]}}"}},
        R"(
- {name: Detector, components: [InputMethodDetector]}
- {name: Hint, components: [UiImage, DisplaySpriteByInputMethod: {spriteByInputMethod: hints}]}
)");
    // The order matters: Joystick has no sprite of its own, so it must come after Touch to show
    // that the hand stays.
    for (const auto& [method, picture] : {std::pair{InputMethod::KeyboardMouse, "key"},
             {InputMethod::Touch, "hand"}, {InputMethod::Joystick, "hand"}})
    {
        InputMethodDetector::OverrideInputMethod(method);
        EXPECT_EQ(game.Get<UiImage>("Hint")->Sprite()->Name(), picture);
    }
}
