/*
 * Checks the components that feed virtual buttons and axes from keys, touches and pads, and those
 * that turn them into events, combos or vibration. Tests either read the virtual state after a
 * number of frames or let the component's events write to a diary in the scene. The diary counts
 * from the frame in which a script starts, so its numbers can be held against those of the script
 * directly.
 */
#include "engine/input/InputPlayers.h"
#include "framework/input/Vinput.h"
#include "framework/values/NumberBehaviour.h"
#include "tests/support/PlayInput.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

/// Writes down in which frames it was called.
class InputDiary : public Component
{
public:
    std::string text;
    int start = 0;

    void Down() { text += "+" + std::to_string(Time::FrameCount() - start) + " "; }
    void Up() { text += "-" + std::to_string(Time::FrameCount() - start) + " "; }
    void Changed(bool value) { text += value ? "on " : "off "; }

    // The three methods are listed here so that the scene texts can name them in their event
    // calls.
    DESCRIBE(InputDiary, Component, (), (Down, Up, Changed))
};

/// Plays the steps, and gives what the diary says of it.
std::string Write(TestGame& game, const char* steps, int frames)
{
    // The scene must have an object named InputDiary that carries the component, or there is
    // nothing to write to.
    auto* diary = game.Get<InputDiary>("InputDiary");
    // Text and start are set anew with each call, so one test can play several scripts in the same
    // game without old entries or a shifted count.
    diary->text.clear();
    diary->start = Time::FrameCount();
    PlayInput(steps);
    game.Frames(frames);
    return diary->text;
}

}

TEST(VinputProviders, TurnKeysIntoButtonsAndAxes)
{
    TestGame game(R"(
- name: Input
  components:
  - VinputAxisByVinputButtons: {axisName: Lean, positiveVinputButtonName: Jump, negativeVinputButtonName: Fire, buttonStrength: 0.5}
  - VinputButtonByInput
  - VinputAxisOverride: {axisName: Lean, axisValue: 2}
- name: Number
  components: [VinputAxisNumberSync: {axisName: Lean}]
)");
    PlayInput(R"(
- {frame: 2, key: Space, state: down}
- {frame: 4, mouse: 0, state: down}
- {frame: 6, key: Space, state: up}
)");
    // The override gives 2 in each frame and the buttons add their 0.5 to it. Space raises the sum
    // to 2.5 in frame 2, the mouse button cancels that in frame 4, and with Space let go in frame
    // 6 only the negative half is left: 1.5.
    for (float lean : {2.0f, 2.5f, 2.5f, 2.0f, 2.0f, 1.5f}) {
        game.Frames();
        EXPECT_EQ(game.Get<NumberBehaviour>("Number")->ValueAsFloat(), lean);
    }
}

TEST(VinputButtonByUiButton, LetsGoWhenItIsTakenAway)
{
    TestGame game(R"(
- {name: Events, components: [EventSystem, InputModule]}
- name: Canvas
  components: [Canvas]
  children:
  - name: Button
    components:
    - RectTransform: {anchorMin: [0, 0], anchorMax: [0, 0], anchoredPosition: [100, 100]}
    - UiImage
    - VinputButtonByUiButton
)");
    PlayInput("- {frame: 2, touch: 1, phase: Began, pos: [100, 100]}\n"
              "- {frame: 4, touch: 1, phase: Moved, pos: [300, 100]}\n"
              "- {frame: 5, touch: 1, phase: Ended}\n"
              "- {frame: 6, touch: 1, phase: Began, pos: [100, 100]}");
    std::string trace;
    for (int i = 0; i < 6; ++i) {
        game.Frames();
        trace += Vinput::GetButton("Jump") ? "+" : "-";
    }
    // The finger slides off the button in frame 4, and that alone lets go, a frame before the
    // touch ends. The press of frame 6 is still held when the button is switched off below.
    EXPECT_EQ(trace, "-++--+");
    game.Find("Button")->Active(false);
    game.Frames();
    EXPECT_FALSE(Vinput::GetButton("Jump"));
}

TEST(VinputButtonByUiButton, LeavesWhatItOnlyShowsToOthers)
{
    TestGame game(R"(
- {name: Player, components: [VinputButtonOverride: {button: true}]}
- {name: Demo, components: [VinputButtonByUiButton: {inputDemoMode: true}]}
)");
    game.Frames(3);
    // The demo button shows the press that Player makes. Letting go of Jump as it leaves would cut
    // that press in two, and the next frame would count as a new one.
    game.Find("Demo")->Active(false);
    game.Frames();
    EXPECT_TRUE(Vinput::GetButton("Jump") && !Vinput::GetButtonDown("Jump")) << "one long press";
}

TEST(VinputButtonEventTrigger, TellsOfPressesAndRepeats)
{
    StartUp start = StartUp::Headless();
    start.frameDelta = 1.0 / 64; // Adds up exactly.
    TestGame game(R"(
- name: InputDiary
  id: diary
  components:
  - InputDiary
  - VinputButtonByInput
  - VinputButtonEventTrigger:
      actionRepeater: {inputActionsPerSecond: 4, repeatDelay: 0.5}
      interactableController: {controllerSelectable: $menu/Selectable}
      onButtonDown: [{target: $diary/InputDiary, call: Down}]
      onButtonUp: [{target: $diary/InputDiary, call: Up}]
      onButtonChanged: [{target: $diary/InputDiary, call: Changed, pass: true}]
- {name: Menu, id: menu, components: [Selectable]}
)",
        start);
    game.Frames();
    // A repeat writes a down and an up in the same frame, but no change. Four repeats a second are
    // 16 frames apart at 64 frames a second, hence 49 and 65. The first comes 47 frames after the
    // press, close to the 32 frames of the delay and 16 of one interval together.
    EXPECT_EQ(Write(game,
                  "- {frame: 2, key: Space, state: down}\n"
                  "- {frame: 67, key: Space, state: up}",
                  70),
        "+2 on +49 -49 +65 -65 -67 off ");
    // The trigger is tied to this Selectable, so while that can't be used a press goes unheard.
    Send(game.Find("Menu"), "Interactable", false);
    EXPECT_EQ(Write(game, "- {frame: 2, key: Space}", 5), "");
}

TEST(Combos, WantTheRightOrder)
{
    // The button combo calls Down and the typed one Up, so the sign in the diary tells which of
    // the two was completed.
    TestGame game(R"(
- name: InputDiary
  id: diary
  components:
  - InputDiary
  - VinputButtonByInput: {buttonNames: [Jump, Pick, Action]}
  - VinputButtonCombo: {buttonSequence: [Jump, Pick], onComboComplete: [{target: $diary/InputDiary, call: Down}]}
  - KeyCharCombo: {comboString: oh, onComboComplete: [{target: $diary/InputDiary, call: Up}]}
)");
    game.Frames();
    // X comes between Space and E and spoils the first try, so E in frame 5 completes nothing. The
    // second try may take 13 frames from one button to the next.
    EXPECT_EQ(Write(game, R"(
- {frame: 1, key: Space}
- {frame: 3, key: X}
- {frame: 5, key: E}
- {frame: 7, key: Space}
- {frame: 20, key: E}
)",
                  25),
        "+20 ");
    // The second o breaks the combo and isn't taken as a new beginning, so the h of frame 5 finds
    // nothing to complete.
    EXPECT_EQ(Write(game, R"(
- {frame: 1, type: o}
- {frame: 3, type: o}
- {frame: 5, type: h}
- {frame: 7, type: o}
- {frame: 9, type: h}
)",
                  12),
        "-9 ");
}

TEST(InputAxisButton, RepeatsWhileItIsHeld)
{
    TestGame game(R"(
- name: InputDiary
  id: diary
  components:
  - InputDiary
  - InputAxisButton: {invert: true, onPress: [{target: $diary/InputDiary, call: Down}], onRelease: [{target: $diary/InputDiary, call: Up}]}
)");
    game.Frames();
    // With invert set, pushing to the left is the press. The first repeat comes 29 frames after it
    // and the next 12 frames later, while the release is told only once.
    EXPECT_EQ(Write(game,
                  "- {frame: 1, connect: 0}\n"
                  "- {frame: 2, pad: 0, axis: LeftX, value: -1}\n"
                  "- {frame: 50, pad: 0, axis: LeftX, value: 0}",
                  52),
        "+2 +31 +43 -50 ");
}

TEST(VinputByDeviceMap, MayGiveButtonsToOtherKeys)
{
    TestGame game("- {name: Input, components: [VinputByDeviceMap: {autoGetActionNames: true}]}");
    SceneObject* input = game.Find("Input");
    // Gives Jump the key of Pick. Pick keeps that key, so E presses both from now on.
    Send(input, "RemapButtonsCommaSeperated", std::string("Jump,Pick"));
    PlayInput("- {frame: 2, key: E}\n- {frame: 4, key: Space}\n- {frame: 6, key: D, state: down}");
    game.Frames(2);
    EXPECT_TRUE(Vinput::GetButton("Jump") && Vinput::GetButton("Pick"));
    game.Frames(2);
    EXPECT_FALSE(Vinput::GetButton("Jump"));
    // Dash shares Space with the old Jump and wasn't remapped, so it still answers to it.
    EXPECT_TRUE(Vinput::GetButton("Dash"));
    game.Frames(2);
    EXPECT_EQ(Vinput::GetAxis("Horizontal"), 1);
}

TEST(DeviceMapGamepadVibrator, ShakesThePadInUse)
{
    TestGame game("- {name: Rumble, components: [DeviceMapGamepadVibrator]}");
    SceneObject* rumble = game.Find("Rumble");
    // The first part of the vector goes to the left motor and the second to the right one.
    const auto shake = [&] { Send(rumble, "VibrationIntensity", Vec2(0.5f, 1)); };
    PlayInput("- {frame: 1, connect: 0}\n"
              "- {frame: 1, connect: 1}\n"
              "- {frame: 2, pad: 0, button: South}\n"
              "- {frame: 4, pad: 1, button: South}");
    game.Frames(2);
    const std::vector<Controller*> pads = InputPlayer().Joysticks();
    shake();
    EXPECT_EQ(pads[0]->LeftMotor(), 0.5f);
    // Pad 1 was used last by now, so the next shake goes to it and must also stop pad 0.
    game.Frames(2);
    shake();
    EXPECT_EQ(pads[0]->LeftMotor(), 0);
    EXPECT_EQ(pads[1]->RightMotor(), 1);
    // No frame is run after this: the motor has to stop at once, or the pad would go on shaking
    // with nobody left to end it.
    rumble->Active(false);
    EXPECT_EQ(pads[1]->RightMotor(), 0);
}
