/*
 * Plays scripted events from keyboard, mouse, pads and touch screen into a test game and checks
 * what Input tells the game frame by frame. Most tests hand PlayInput a script whose frames count
 * from that call, advance with game.Frames and then read Input, so the order of script, frames and
 * checks decides what is seen. The tests of claiming hook into the interface's moment of the frame
 * through one shared function pointer. The last tests turn to InputScript itself: clicking objects
 * by path, quitting, and reporting faulty files.
 */
#include "engine/input/Input.h"

#include "engine/input/Devices.h"
#include "engine/input/InputPlayers.h"
#include "engine/input/InputScript.h"
#include "engine/system/App.h"
#include "engine/system/Clock.h"
#include "tests/support/PlayInput.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

// Stands in for the event system: what it claims is claimed before any component reads.
void (*claim)() = nullptr;
// Registered once for the whole program, so it runs in the other tests too and does nothing while
// claim is null. As claim is a plain function pointer, a test can assign only a lambda without
// captures.
const FrameWork claimPresses{Moment::UiEvents, [] {
                                 if (claim)
                                     claim();
                             }};

struct InputTest : testing::Test
{
    TestGame game;
    // Runs even when an ASSERT leaves the test early, so one test's claim can't swallow the
    // presses of the next.
    ~InputTest() override { claim = nullptr; }
};

// Press and release both arrive in frame 2, yet frame 2 reports the press and frame 3 the release.
// Otherwise a quick tap would be up again before a component had looked.
TEST_F(InputTest, APressThatEndsWithinItsFrameIsSeenForAWholeFrame)
{
    PlayInput(R"(
- {frame: 1, connect: 0}
- {frame: 2, key: W}
- {frame: 2, mouse: 1}
- {frame: 2, pad: 0, button: South}
- {frame: 2, touch: 7, phase: Began, pos: [10, 20]}
- {frame: 2, touch: 7, phase: Moved, pos: [15, 20]}
- {frame: 2, touch: 7, phase: Ended}
- {frame: 2, key: W}
)");
    // The codes under which the script's W, mouse button 1 and South button of the pad are read
    // back.
    const KeyCode codes[] = {KeyCode::W, KeyCode::Mouse1, KeyCode::Joystick0};
    game.Frames(2);
    for (KeyCode code : codes)
        EXPECT_TRUE(Input::Down(code) && Input::Held(code) && !Input::Up(code)) << ToText(code);
    ASSERT_EQ(Input::Touches().size(), 1u);
    EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Began);
    // Fingers get small numbers of their own: the device's touch 7 is finger 0 here.
    EXPECT_EQ(Input::Touches()[0].finger, 0);
    EXPECT_EQ(Input::Touches()[0].position, Vec2(10, 20));

    game.Frames();
    for (KeyCode code : codes)
        EXPECT_TRUE(Input::Up(code) && !Input::Held(code) && !Input::Down(code)) << ToText(code);
    ASSERT_EQ(Input::Touches().size(), 1u);
    EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Ended);
    // The move was held back together with the end of the touch, so its way of 15 - 10 = 5 shows
    // up in the frame of the Ended phase.
    EXPECT_EQ(Input::Touches()[0].movement, Vec2(5, 0));

    // W was tapped twice in frame 2. Its second press has to wait until the first release has had
    // its frame, which makes it frame 4.
    game.Frames();
    EXPECT_TRUE(Input::Down(KeyCode::W)) << "the second tap of the same frame";
    EXPECT_FALSE(Input::Up(KeyCode::Mouse1));
    EXPECT_TRUE(Input::Touches().empty());
}

// The pointer races on within the frame of the press. The move to 400 comes after the press and is
// kept for the next frame, or the click would land 290 units beside the button.
TEST_F(InputTest, AClickHitsWhereTheButtonWentDown)
{
    PlayInput(R"(
- {frame: 1, move: [100, 100]}
- {frame: 2, move: [110, 100]}
- {frame: 2, mouse: 0, state: down}
- {frame: 2, move: [400, 100]}
- {frame: 2, mouse: 0, state: up}
)");
    game.Frames(2);
    EXPECT_TRUE(Input::MouseDown(0));
    EXPECT_EQ(Input::MousePosition(), Vec2(110, 100));
    // Counted from the 100 of frame 1 to the 110 where the button went down, without the later
    // move.
    EXPECT_EQ(Input::MouseMovement(), Vec2(10, 0));
    game.Frames();
    EXPECT_TRUE(Input::MouseUp(0));
    EXPECT_EQ(Input::MousePosition(), Vec2(400, 100));
    game.Frames();
    EXPECT_EQ(Input::MouseMovement().x, 0);
}

// Keys, trigger, stick, touch and motors are all in use when the focus goes in frame 3. The script
// sends no release for them, so what is let go here is let go by the loss of focus.
TEST_F(InputTest, LosingTheFocusLetsGoOfEverything)
{
    PlayInput(R"(
- {frame: 1, connect: 3, type: PS5}
- {frame: 2, key: W, state: down}
- {frame: 2, pad: 3, axis: RightTrigger, value: 0.9}
- {frame: 2, pad: 3, axis: LeftX, value: 1}
- {frame: 2, touch: 1, phase: Began, pos: [1, 1]}
- {frame: 3, key: A, state: down}
- {frame: 3, focus: false}
- {frame: 6, focus: true}
)");
    game.Frames(2);
    EXPECT_TRUE(Input::Held(KeyCode::W) && Input::Button("Fire"));
    Controller* pad = InputPlayer().Joysticks().at(0);
    // The second motor is asked for 2 and reads 1, the upper limit of a motor's strength.
    pad->Vibrate(0.5f, 2);
    EXPECT_EQ(pad->RightMotor(), 1);

    game.Frames();
    // The trigger is an axis in the script but counts as a button too, and through it "Fire" goes
    // up as well.
    EXPECT_TRUE(
        Input::Up(KeyCode::W) && Input::Up(CodeOf(PadButton::RightTrigger)) && Input::ButtonUp("Fire"));
    EXPECT_EQ(Input::AxisRaw("Joystick Horizontal"), 0) << "or he would crawl on by himself";
    EXPECT_EQ(Input::Touches().at(0).phase, TouchPhase::Cancelled);
    EXPECT_EQ(pad->LeftMotor() + pad->RightMotor(), 0);
    // A press in the frame of the loss is still reported as one, and its release follows a frame
    // later, just as with a quick tap.
    EXPECT_TRUE(Input::Down(KeyCode::A)) << "it went down in this very frame";
    game.Frames();
    EXPECT_TRUE(Input::Up(KeyCode::A));
}

// A claim made in frame 1 lasts until the button is let go in frame 4, even though the pointer
// leaves the claimed area in frame 3. The press of frame 5 starts at x = 200, isn't claimed and
// reaches the game.
TEST_F(InputTest, APressOfTheUserInterfaceIsNoneToTheGame)
{
    claim = [] {
        // Asks by KeyCode, which goes on telling the truth about the device. MouseDown and the
        // named buttons are what a claim silences.
        if (Input::Down(KeyCode::Mouse0) && Input::MousePosition().x < 100) {
            Input::ClaimMouse(0);
            Input::ClaimWheel();
        }
    };
    PlayInput(R"(
- {frame: 1, move: [50, 50]}
- {frame: 1, scroll: 1}
- {frame: 1, mouse: 0, state: down}
- {frame: 3, move: [200, 50]}
- {frame: 4, mouse: 0, state: up}
- {frame: 5, mouse: 0, state: down}
)");
    for (int frame = 1; frame <= 4; ++frame) {
        game.Frames();
        // The raw code stays held for frames 1 to 3 and is up in frame 4, while the game's view in
        // the next checks stays empty throughout.
        EXPECT_EQ(Input::Held(KeyCode::Mouse0), frame < 4);
        EXPECT_FALSE(Input::MouseHeld(0) || Input::MouseDown(0) || Input::MouseUp(0)) << frame;
        EXPECT_FALSE(Input::Button("Fire") || Input::ButtonDown("Fire") || Input::ButtonUp("Fire")) << frame;
        EXPECT_EQ(Input::Axis("Mouse ScrollWheel"), 0);
    }
    game.Frames();
    EXPECT_TRUE(Input::MouseDown(0) && Input::ButtonDown("Fire"));
}

// Touch 5 comes first and drives the mouse until it ends in frame 4. Touch 6 starts at x = 50 and
// is claimed, and touch 9 begins while touch 6 is still down, so it doesn't become the mouse.
TEST_F(InputTest, TheFirstFingerActsAsTheMouse)
{
    claim = [] {
        for (const Touch& touch : Input::Touches())
            if (touch.phase == TouchPhase::Began && touch.position.x < 100)
                Input::ClaimFinger(touch.finger);
    };
    PlayInput(R"(
- {frame: 1, touch: 5, phase: Began, pos: [300, 40]}
- {frame: 2, touch: 6, phase: Began, pos: [50, 50]}
- {frame: 3, touch: 5, phase: Moved, pos: [310, 40]}
- {frame: 4, touch: 5, phase: Ended}
- {frame: 5, touch: 9, phase: Began, pos: [600, 40]}
- {frame: 6, touch: 6, phase: Ended}
- {frame: 6, touch: 9, phase: Ended}
- {frame: 8, touch: 5, phase: Began, pos: [50, 40]}
)");
    game.Frames(3);
    EXPECT_TRUE(Input::MouseHeld(0));
    EXPECT_EQ(Input::MousePosition(), Vec2(310, 40));
    EXPECT_EQ(Input::MouseMovement(), Vec2(10, 0));
    game.Frames();
    EXPECT_TRUE(Input::MouseUp(0));
    game.Frames();
    EXPECT_FALSE(Input::MouseHeld(0)) << "nobody takes over in the middle of a gesture";
    // Touch 5 gave back number 0 and touch 9 takes it, while touch 6 keeps number 1 and its
    // earlier place in the list. A finger's number is therefore not its index.
    EXPECT_EQ(Input::Touches().at(1).finger, 0) << "the lowest free number";
    // Reaches frame 8. Both fingers were lifted in frame 6, so the touch at x = 50 is a first
    // finger again and acts as the mouse, but is claimed.
    game.Frames(3);
    EXPECT_TRUE(Input::Held(KeyCode::Mouse0) && !Input::MouseHeld(0)) << "claimed together with its finger";
}

TEST_F(InputTest, TheMapTurnsDevicesIntoNames)
{
    struct Case
    {
        const char *steps, *name;
        float value;
    };
    // The stick values fit a dead zone of 0.2 with the rest stretched to the full range: 0.19
    // gives 0, and 0.6 gives (0.6 - 0.2) / 0.8 = 0.5. Key and stick together give 1 and not 2. A
    // mouse way of 30 becomes 3 for "Mouse Y", while "CamHorizontal" stays 0 unless mouse button 1
    // is held.
    const Case cases[] = {
        {"- {frame: 2, key: D, state: down}", "Horizontal", 1},
        {"- {frame: 2, key: Left, state: down}", "Horizontal", -1},
        {"- {frame: 2, key: Left, state: down}", "PropHorizontal", 0},
        {"- {frame: 2, pad: 0, axis: LeftY, value: 0.6}", "Vertical", 0.5f},
        {"- {frame: 2, pad: 0, axis: LeftX, value: 0.19}", "Joystick Horizontal", 0},
        {"- {frame: 2, key: W, state: down}\n- {frame: 2, pad: 0, axis: LeftY, value: 1}", "Vertical", 1},
        {"- {frame: 2, key: W, state: down}", "Joystick Vertical", 0},
        {"- {frame: 2, move: [0, 30]}", "Mouse Y", 3},
        {"- {frame: 2, move: [30, 0]}", "CamHorizontal", 0},
        {"- {frame: 1, mouse: 1, state: down}\n- {frame: 2, move: [30, 0]}", "CamHorizontal", 5.4f},
        {"- {frame: 2, scroll: -2}", "Mouse ScrollWheel", -0.2f},
        {"- {frame: 2, scroll: 1}", "CamZoom", 12},
        {"- {frame: 2, pad: 0, button: Down, state: down}", "CamZoom", -1},
        {"- {frame: 2, key: Q, state: down}", "PropRotateHorizontal", -1},
    };
    for (const Case& one : cases) {
        // The scripts press keys without letting go, so each case gets a game of its own.
        TestGame fresh;
        // The pad is plugged in during frame 1, ahead of the pad steps in frame 2.
        PlayInput("- {frame: 1, connect: 0}\n" + std::string(one.steps));
        fresh.Frames(2);
        EXPECT_NEAR(Input::AxisRaw(one.name), one.value, 1e-4f) << one.name << " " << one.steps;
        // Input answers as the default player does, and player 1 gets nothing from these same
        // devices.
        EXPECT_EQ(Input::AxisRaw(one.name), InputPlayer().Axis(one.name));
        EXPECT_EQ(InputPlayer(1).Axis(one.name), 0);
    }
}

// Axis moves by 0.05 a frame here, while AxisRaw jumps to its end at once. Ten frames make 0.5.
TEST_F(InputTest, KeysEaseTheirAxis)
{
    PlayInput("- {frame: 1, key: D, state: down}\n- {frame: 11, key: D, state: up}\n"
              "- {frame: 11, key: A, state: down}");
    game.Frames(10);
    EXPECT_NEAR(Input::Axis("Horizontal"), 0.5f, 1e-4f);
    EXPECT_EQ(Input::AxisRaw("Horizontal"), 1);
    game.Frames();
    // Turning from D to A drops the 0.5 that was reached and goes one step from 0 to -0.05. Thirty
    // more steps would lead past -1, where the axis stops.
    EXPECT_NEAR(Input::Axis("Horizontal"), -0.05f, 1e-4f) << "a turn starts from the middle";
    game.Frames(30);
    EXPECT_EQ(Input::Axis("Horizontal"), -1);
}

TEST_F(InputTest, AnUnknownNameIsToldOnce)
{
    LogRecorder log;
    // Six questions in all, for a button and for an axis, share a single warning.
    for (int i = 0; i < 3; ++i)
        EXPECT_TRUE(!Input::Button("Fly") && Input::Axis("Fly") == 0);
    EXPECT_EQ(log.Count(LogKind::Warning), 1);
}

// Named buttons go silent while text is edited, and the change takes effect within the frame,
// without waiting for the next one. Return is pressed during editing, so it counts as "Submit"
// only after it was let go in frame 4 and pressed anew in frame 5.
TEST_F(InputTest, KeysThatWriteDoNotSteer)
{
    PlayInput(R"(
- {frame: 1, key: W, state: down}
- {frame: 2, type: "wë"}
- {frame: 2, key: Return, state: down}
- {frame: 4, key: Return, state: up}
- {frame: 5, key: Return, state: down}
)");
    game.Frames();
    EXPECT_TRUE(Input::Button("Vertical"));
    Input::BeginEditingText();
    EXPECT_FALSE(Input::Button("Vertical"));
    game.Frames();
    EXPECT_EQ(Input::Text(), "wë");
    EXPECT_TRUE(Input::AnyDown() && Input::Typed(KeyCode::Return));
    Input::EndEditingText();
    EXPECT_FALSE(Input::Button("Submit")) << "the key that ended the text";
    game.Frames();
    EXPECT_EQ(Input::Text(), "");
    EXPECT_FALSE(Input::Button("Submit"));
    game.Frames(2);
    EXPECT_TRUE(Input::ButtonDown("Submit"));
}

// Everything is queued before a single frame runs, as after a long stall. Input has to spread it
// over several frames wherever one frame would lose the order.
TEST_F(InputTest, WhatIsTypedWithinOneSlowFrameKeepsItsOrder)
{
    const auto strike = [](KeyCode key, std::string text = "") {
        Devices::Add({.kind = DeviceEvent::Press, .code = key, .text = std::move(text)});
        Devices::Add({.kind = DeviceEvent::Release, .code = key});
    };
    // Finds the key that belongs to the letter. The last branch counts on the codes of the letters
    // following one another, so 'w' is 22 after A.
    for (const char letter : std::string("away, I am"))
        strike(letter == ' '    ? KeyCode::Space
                : letter == ',' ? KeyCode::Comma
                : letter == 'I' ? KeyCode::I
                                : KeyCode(int(KeyCode::A) + letter - 'a'),
            {letter});
    std::string typed;
    // Text is gathered in the loop's step, after the frame has run. Twenty frames are plenty for
    // ten characters, even at one per frame.
    for (int frame = 0; frame < 20; ++frame, typed += Input::Text())
        game.Frames();
    EXPECT_EQ(typed, "away, I am");

    // The line itself reads its letters first, then what the other keys do to it.
    Input::BeginEditingText();
    // If "y" came in the same frame as Backspace, the line would become "xy" and then lose the y,
    // leaving "x" where "y" was struck last.
    strike(KeyCode::X, "x");
    strike(KeyCode::Backspace);
    strike(KeyCode::Y, "y");
    game.Frames();
    EXPECT_TRUE(Input::Text() == "x" && Input::Typed(KeyCode::Backspace));
    game.Frames();
    EXPECT_TRUE(Input::Text() == "y" && !Input::Typed(KeyCode::Backspace));
    game.Frames();

    strike(KeyCode::P, "p");
    Devices::Add({.kind = DeviceEvent::Press, .code = KeyCode::LeftControl});
    strike(KeyCode::A);
    Devices::Add({.kind = DeviceEvent::Release, .code = KeyCode::LeftControl});
    strike(KeyCode::Q, "q");
    typed.clear();
    // The first round reads the frame before these keys, and the next four read what they cause.
    // The "^" marks a frame with Control held, so "p^q" means that neither letter shares a frame
    // with Control.
    for (int frame = 0; frame < 5; ++frame, game.Frames())
        typed += Input::Held(KeyCode::LeftControl) ? "^" + Input::Text() : Input::Text();
    EXPECT_EQ(typed, "p^q");

    Devices::Add({.kind = DeviceEvent::Press, .code = KeyCode::LeftShift});
    strike(KeyCode::R, "R");
    Devices::Add({.kind = DeviceEvent::Release, .code = KeyCode::LeftShift});
    strike(KeyCode::End);
    game.Frames();
    // End was struck after Shift was released but waits a frame, since Shift still counts as held
    // beside the "R".
    EXPECT_TRUE(Input::Text() == "R" && !Input::Typed(KeyCode::End)) << "it would mark the line";
    game.Frames();
    EXPECT_TRUE(Input::Typed(KeyCode::End) && !Input::Held(KeyCode::LeftShift));
    Input::EndEditingText();
}

// Plugging in a pad doesn't make it the active device, using it does. In frame 5 both pads press
// West, and the later event, from pad 1, decides who leads.
TEST_F(InputTest, PadsAreKnownByTheirTypeAndTheLastOneUsedLeads)
{
    PlayInput(R"(
- {frame: 1, connect: 0, type: Xbox}
- {frame: 1, connect: 1, type: PS4}
- {frame: 2, pad: 1, axis: LeftX, value: -0.7}
- {frame: 3, move: [5, 5]}
- {frame: 4, key: W}
- {frame: 5, pad: 0, button: West, state: down}
- {frame: 5, pad: 1, button: West, state: down}
- {frame: 6, pad: 0, button: West, state: up}
- {frame: 7, disconnect: 1}
)");
    // Made before any pad is connected, and still tells the current state whenever it is asked.
    const InputPlayer player;
    const auto lastActive = [&] { return player.LastActive() ? player.LastActive()->name : "none"; };
    game.Frames();
    // Joysticks gives other names than Controller does: the PS4 pad is "Wireless Controller" here
    // and "Sony DualShock 4" as the last active device.
    EXPECT_EQ(Input::Joysticks(), (std::vector<std::string>{"Xbox Controller", "Wireless Controller"}));
    EXPECT_EQ(lastActive(), "none");
    for (const char* name : {"Sony DualShock 4", "Mouse", "Keyboard", "Sony DualShock 4"}) {
        game.Frames();
        EXPECT_EQ(lastActive(), name);
    }
    game.Frames();
    EXPECT_TRUE(Input::Button("Action")) << "the other pad still holds it";
    game.Frames();
    EXPECT_TRUE(Input::ButtonUp("Action")) << "an unplugged pad holds nothing";
    EXPECT_EQ(Input::Joysticks().size(), 1u);
}

// A time of 0.5 seconds falls on frame 30, at 60 frames a second. Two objects are called Play, and
// the pointer's place shows that the one below Menu was clicked.
TEST(InputScriptTest, ClicksObjectsByTheirPathAndEndsTheGame)
{
    TestGame game(R"(
- name: Other
  children: [{name: Play, position: [1, 1, 0]}]
- name: Menu
  children: [{name: Play, position: [300, 200, 0]}]
)");
    // Takes the object's position directly as its place on the screen, so the test needs no
    // interface to lay out.
    InputScript::centreOf = [](SceneObject& object) -> std::optional<Vec2> {
        return object.transform->Position().XY();
    };
    LogRecorder log;
    PlayInput(R"(
- {at: 0.5, click: Menu/Play}
- {at: 0.6, click: Menu/Exit}
- {frame: 40, resize: [800, 600]}
- {frame: 40, quit: }
)");
    game.Frames(29);
    EXPECT_FALSE(Input::MouseHeld(0));
    game.Frames();
    EXPECT_TRUE(Input::MouseDown(0));
    EXPECT_EQ(Input::MousePosition(), Vec2(300, 200));
    game.Frames();
    EXPECT_TRUE(Input::MouseUp(0));
    game.Frames(9);
    EXPECT_TRUE(log.Contains("script.yaml:3: there is no active object Menu/Exit"));
    EXPECT_TRUE(App::IsQuitting() && !InputScript::IsPlaying());
    // The resize of frame 40 is read one frame later.
    game.Frames();
    EXPECT_EQ(Screen::Width(), 800);
    // The hook is static and would outlast this test.
    InputScript::centreOf = nullptr;
}

// Seven faulty steps and a correct one: an unknown key, no time, two times, no such mouse button,
// a phase for a key, a touch without a place, and an unknown kind of step. Each is told once and
// reading goes on after it.
TEST(InputScriptTest, TellsWhatIsWrongInAFile)
{
    FileErrors errors("bad.yaml");
    InputScript::Read(R"(- {frame: 1, key: Wum}
- {key: W}
- {frame: 1, at: 1, key: W}
- {frame: 1, mouse: 9}
- {frame: 1, key: W, phase: Began}
- {frame: 1, touch: 1, phase: Began}
- {frame: 1, dance: 1}
- {frame: 1, key: W, state: down}
)",
        errors);
    // Has to stop the test if it fails, as the loop below indexes seven messages.
    ASSERT_EQ(errors.Messages().size(), 7u);
    for (int line = 1; line <= 7; ++line)
        EXPECT_TRUE(errors.Messages()[line - 1].starts_with("bad.yaml:" + std::to_string(line) + ": "))
            << errors.Messages()[line - 1];

    std::vector<std::string> missing;
    InputScript::Load("/nowhere/script.yaml", missing);
    EXPECT_EQ(missing.size(), 1u);
}

}
