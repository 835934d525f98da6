/*
 * Checks how the input method in use is found out, overridden and acted upon. The fixture listens
 * to the detector's static event and writes changes to one shared trace as old>new. Scripted input
 * or direct calls then cause the changes, and the tests compare the trace, the cursor, a text or
 * an object's active state with what should follow.
 */
#include "engine/input/Input.h"
#include "framework/input/InputMethodResponder.h"
#include "framework/languages/TextDisplayer.h"
#include "tests/support/AssetGame.h"
#include "tests/support/PlayInput.h"

using namespace framework;

namespace {

std::string trace;
void OnChanged(InputMethod now, InputMethod old) { trace += ToText(old) + ">" + ToText(now) + " "; }

struct InputMethodTest : testing::Test
{
    InputMethodTest()
    {
        // The trace is global, so the entries of an earlier test have to go. Listening starts
        // before the test builds its game, so the first change, the one from Unkown, is caught
        // too.
        trace.clear();
        InputMethodDetector::InputMethodChanged.Add(&OnChanged);
    }
    // The event is static and would otherwise keep the handler after the test.
    ~InputMethodTest() override { InputMethodDetector::InputMethodChanged.Remove(&OnChanged); }
};

}

TEST_F(InputMethodTest, IsWhatWasUsedLast)
{
    TestGame game("- {name: Detector, components: [InputMethodDetector: {distinguishKeyboardMouse: true}]}");
    PlayInput(R"(
- {frame: 1, move: [100, 100]}
- {frame: 2, connect: 0, type: PS5}
- {frame: 3, pad: 0, button: South}
- {frame: 6, move: [104, 100]}
- {frame: 8, move: [140, 100]}
- {frame: 10, key: W}
- {frame: 12, pad: 0, axis: LeftX, value: 0.8}
- {frame: 13, pad: 0, axis: LeftX, value: 0}
- {frame: 14, mouse: 1}
)");
    // Connecting the pad in frame 2 and letting its axis go in frame 13 leave no entry, while its
    // button and the pushed axis do. From 104 to 140 the pointer goes 36 pixels, which is enough
    // to count as the mouse.
    game.Frames(20);
    EXPECT_EQ(trace,
        "Unkown>Keyboard Keyboard>Mouse Mouse>JoystickPS5 JoystickPS5>Mouse Mouse>Keyboard "
        "Keyboard>JoystickPS5 "
        "JoystickPS5>Mouse ")
        << "4 pixels are no movement";
}

TEST_F(InputMethodTest, OfAPhoneIsTouchUntilAPadIsUsed)
{
    StartUp start = StartUp::Headless();
    start.device->kind = DeviceKind::Handheld;
    start.device->platform = Platform::Android;
    TestGame game("- {name: Detector, components: [InputMethodDetector]}", start);
    PlayInput(R"(
- {frame: 2, connect: 0, type: Xbox}
- {frame: 3, touch: 1, phase: Began, pos: [10, 20]}
- {frame: 4, touch: 1, phase: Ended}
- {frame: 6, pad: 0, button: South}
- {frame: 8, touch: 1, phase: Began, pos: [10, 20]}
)");
    // The pad connected in frame 2 leaves Touch in force until its button is pressed in frame 6.
    game.Frames(10);
    EXPECT_EQ(trace, "Unkown>Touch Touch>JoystickXbox JoystickXbox>Touch ");
}

TEST_F(InputMethodTest, MayBeOverridden)
{
    TestGame game("- {name: Detector, components: [InputMethodDetector, HideCursorByInputMethod]}\n"
                  "- {name: Second, components: [InputMethodDetector]}");
    InputMethodDetector* detector = InputMethodDetector::Instance();
    game.Frames();
    EXPECT_EQ(detector, game.Get<InputMethodDetector>("Detector"));
    EXPECT_EQ(game.Get<InputMethodDetector>("Second"), nullptr) << "there can only be one";
    // -1 gives the method of 9, and 11 that of 1: an index outside the ten choices wraps around.
    const std::pair<int, InputMethod> chosen[] = {{1, InputMethod::KeyboardMouse}, {9, InputMethod::Touch},
        {10, InputMethod::KeyboardMouse}, {11, InputMethod::KeyboardMouse}, {-1, InputMethod::Touch}};
    for (const auto& [index, method] : chosen) {
        detector->SetOverrideInputMethodByIndex(index);
        EXPECT_EQ(InputMethodDetector::CurrentInput(), method) << index;
    }
    trace.clear();
    InputMethodDetector::OverrideInputJoystickPS4();
    EXPECT_TRUE(Input::CursorVisible()) << "who pretends to have a pad keeps the mouse";
    // A forced change doesn't get through while an override is set, so the current input stays
    // JoystickPS4 until the override is cleared.
    detector->ForceChangeInputMethod(InputMethod::Mouse);
    EXPECT_EQ(InputMethodDetector::CurrentInput(), InputMethod::JoystickPS4);
    InputMethodDetector::OverrideInputClear();
    // The loop ended with Touch as override, yet the first entry names KeyboardMouse as the old
    // method.
    EXPECT_EQ(trace, "KeyboardMouse>JoystickPS4 Unkown>KeyboardMouse ");
    detector->ForceChangeInputMethod(InputMethod::JoystickSwitch);
    EXPECT_FALSE(Input::CursorVisible());
}

TEST_F(InputMethodTest, DecidesWhatIsShown)
{
    AssetGame game({{"hit", "$type: LocalizationTextAsset\ntextByLanguages: [{text: Hit A}]"},
                       {"click", "$type: LocalizationTextAsset\ntextByLanguages: [{text: Click}]"},
                       {"hints",
                           "$type: TextByInputMethods\n"
                           "texts: {keys: [KeyboardMouse, Joystick], values: [click, hit]}"}},
        R"(
- {name: Detector, components: [InputMethodDetector]}
- name: Hint
  components:
  - UiText
  - DisplayTextByInputMethod: {textByInputMethods: hints}
  - SwitchConditionInputMethodFeature: {activeValues: [IsJoystick, UseKeyboard], negateResult: true}
  - Switch: {onWhenMetCondition: {sceneObjects: [$finger]}}
  children: [{name: Finger, id: finger}]
)");
    // Touch has no entry in hints, so the text becomes empty. The switch negates its condition, so
    // Finger is active only when neither a pad nor the keyboard is in use.
    const auto* hint = game.Get<TextDisplayer>("Hint");
    for (const auto& [method, text] : {std::pair(InputMethod::KeyboardMouse, "Click"),
             {InputMethod::Joystick, "Hit A"}, {InputMethod::Touch, ""}})
    {
        InputMethodDetector::OverrideInputMethod(method);
        EXPECT_EQ(hint->Text(), text);
        EXPECT_EQ(game.Find("Finger")->Active(), method == InputMethod::Touch);
    }
}
