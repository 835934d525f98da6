/*
 * Checks on-screen sticks from the finger to the axes and the picture. A script moves a finger
 * over a screen of known density, and the tests read the strength from the stick itself or from
 * the virtual axes it feeds. Other tests go the opposite way and set strength or axes without a
 * finger, to see what the stick and its picture make of it.
 */
#include "framework/input/touch/VirtualJoystick.h"
#include "engine/ui/graphics/UiImage.h"
#include "framework/input/Vinput.h"
#include "tests/support/PlayInput.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

StartUp FineScreen()
{
    StartUp start = StartUp::Headless();
    start.screen->dotsPerInch = 300;
    return start;
}

std::string Percent(Vec2 value)
{
    // Whole percents keep small rounding errors of floats out of the traces that are compared as
    // text.
    return std::to_string(RoundToInt(value.x * 100)) + "," + std::to_string(RoundToInt(value.y * 100));
}

}

TEST(VirtualJoystick, MeasuresInches)
{
    TestGame game(
        "- {name: Stick, components: [VirtualJoystick, VinputAxisByVirtualJoystick]}", FineScreen());
    PlayInput(R"(
- {frame: 2, touch: 1, phase: Began, pos: [300, 300]}
- {frame: 3, touch: 1, phase: Moved, pos: [345, 300]}
- {frame: 4, touch: 1, phase: Moved, pos: [300, 310]}
- {frame: 5, touch: 1, phase: Moved, pos: [1200, 300]}
- {frame: 6, touch: 1, phase: Ended}
- {frame: 8, touch: 1, phase: Began, pos: [0, 300]}
- {frame: 9, touch: 1, phase: Ended}
- {frame: 11, touch: 1, phase: Began, pos: [1000, 300]}
)");
    std::string trace;
    for (int i = 0; i < 12; ++i) {
        game.Frames();
        trace += Percent(Vinput::GetAxis2D("Horizontal", "Vertical", false)) + " ";
    }
    // 45 pixels to the right give 40, while the 10 upwards in frame 4 are too few to count. 900
    // pixels still give no more than 100. The touch at x = 0 points fully left as soon as it
    // lands.
    EXPECT_EQ(trace, "0,0 0,0 40,0 0,0 100,0 0,0 0,0 -100,0 0,0 0,0 0,0 0,0 ")
        << "at the border it keeps room to go all the way, and the right half isn't its own";
}

TEST(VirtualJoystick, LetsGoWhenItIsPutAway)
{
    TestGame game("- {name: Stick, components: [VirtualJoystick]}", FineScreen());
    const auto* stick = game.Get<VirtualJoystick>("Stick");
    PlayInput(R"(
- {frame: 2, touch: 1, phase: Began, pos: [300, 300]}
- {frame: 3, touch: 1, phase: Moved, pos: [400, 300]}
- {frame: 5, touch: 1, phase: Ended}
- {frame: 7, touch: 1, phase: Began, pos: [1500, 300]}
)");
    game.Frames(4);
    EXPECT_EQ(stick->Strength(), Vec2(1, 0));
    // The finger is still down and the stick at full strength, so a stick that kept its state
    // would come back with it.
    game.Find("Stick")->Active(false);
    game.Frames(4);
    game.Find("Stick")->Active(true);
    // The finger of frame 7 came while the stick was away, and it is still down now.
    game.Frames(2);
    EXPECT_EQ(stick->Strength(), Vec2()) << "that finger is on something else";
}

TEST(VirtualJoystick, MayPointInFixedDirections)
{
    TestGame game("- {name: Stick, components: [VirtualJoystick]}");
    auto* stick = game.Get<VirtualJoystick>("Stick");
    // With snapToDirStrength at 0 the nearest direction wins. Four directions lie 90 degrees
    // apart, so 40 goes to 0 and 50 to 90; eight lie 45 apart, so -100 goes to -90. A count of 0
    // leaves the angle as it is.
    const struct
    {
        int directions;
        float snap, angle, expected;
    } cases[] = {{0, 0, 40, 40}, {4, 0, 40, 0}, {4, 0, 50, 90}, {4, 0, 140, 180}, {4, 1, 30, 45},
        {4, 0.5f, 5, 0}, {8, 0, -100, -90}};
    for (const auto& [directions, snap, angle, expected] : cases) {
        stick->fixedDirectionsCount = directions;
        stick->snapToDirStrength = snap;
        stick->Strength(Vec2{std::cos(angle * Radians), std::sin(angle * Radians)} * 0.5f);
        const Vec2 fixed = stick->StrengthDirFixed();
        // Compares around the circle, so that 180 and -180 are the same direction. Only the
        // direction may change, so the length is checked as well.
        EXPECT_NEAR(DeltaAngle(std::atan2(fixed.y, fixed.x) * Degrees, expected), 0, 0.01f) << angle;
        EXPECT_FLOAT_EQ(fixed.Length(), 0.5f);
    }
}

TEST(VirtualJoystick, CanBeSeenWhereItIsHeld)
{
    TestGame game(R"(
- {name: Stick, id: stick, components: [VirtualJoystick: {centerFollowMaxStrength: true}]}
- name: Canvas
  components: [Canvas]
  children:
  - name: Picture
    components:
    - RectTransform: {sizeDelta: [200, 200]}
    - UiImage
    - VirtualJoystickUi: {joystick: $stick/VirtualJoystick, autoHide: true}
)",
        FineScreen());
    auto* image = game.Get<UiImage>("Picture");
    PlayInput("- {frame: 2, touch: 1, phase: Began, pos: [300, 300]}\n"
              "- {frame: 3, touch: 1, phase: Moved, pos: [500, 300]}\n"
              "- {frame: 5, touch: 1, phase: Ended}");
    game.Frames();
    EXPECT_FALSE(image->Enabled());
    game.Frames(2);
    EXPECT_TRUE(image->Enabled());
    // The finger stops at 500 and the centre stays one stick length behind it: 500 - 90 = 410.
    const Vec3 place = image->transform->Position();
    EXPECT_NEAR(place.x, 410, 0.1f) << "the stick is 90 pixels long, and follows a finger that goes further";
    EXPECT_NEAR(place.y, 300, 0.1f);
    // The picture is to be 270 pixels wide, one and a half stick lengths to either side. Its own
    // width is 200, so the scale is 1.35.
    EXPECT_NEAR(image->transform->LocalScale().x, 90 * 1.5f * 2 / 200, 0.001f);
    game.Frames(2);
    EXPECT_FALSE(image->Enabled());
}

TEST(VirtualJoystick, IsShownAtItsPlaceWhileOthersMoveItAndNoFingerHasComeYet)
{
    TestGame game(R"(
- name: Canvas
  components: [Canvas]
  children:
  - name: Stick
    id: stick
    components: [RectTransform, VirtualJoystick, VirtualJoystickUi: {joystick: $stick/VirtualJoystick, defaultAnchoredPosition: [50, 60]}]
)",
        FineScreen());
    // Strength without a touch gives the picture no place where a finger landed, so it has to use
    // defaultAnchoredPosition.
    game.Get<VirtualJoystick>("Stick")->Strength({1, 0});
    game.Frames();
    EXPECT_EQ(game.Get<RectTransform>("Stick")->AnchoredPosition(), Vec2(50, 60));
}

TEST(VirtualJoystick, ShowsWhatOthersPlay)
{
    TestGame game(
        "- {name: Stick, components: [SwipeVirtualJoystick, VinputAxisByVirtualJoystick: {inputDemoMode: "
        "true}]}\n"
        "- {name: Demo, components: [VirtualJoystick, VinputAxisByVirtualJoystick: {inputDemoMode: true}]}");
    // Has to be there before the frames run, since the message comes while the demo passes the
    // axis on to the stick.
    LogRecorder log;
    // In demo mode the axis moves the stick and not the other way round. Demo takes the value
    // over, while the swipe stick can't and says so in the log.
    Vinput::SetAxis("Horizontal", 0.5f);
    game.Frames(2);
    EXPECT_EQ(game.Get<VirtualJoystick>("Demo")->Strength(), Vec2(0.5f, 0));
    EXPECT_TRUE(log.Contains("SwipeVirtualJoystick doesn't support setting Strength"));
}

TEST(SwipeVirtualJoystick, PointsWhereTheFingerWentLately)
{
    TestGame game("- {name: Stick, components: [SwipeVirtualJoystick]}", FineScreen());
    PlayInput(R"(
- {frame: 1, touch: 1, phase: Began, pos: [300, 300]}
- {frame: 2, touch: 1, phase: Moved, pos: [345, 300]}
- {frame: 3, touch: 1, phase: Moved, pos: [390, 300]}
- {frame: 4, touch: 1, phase: Moved, pos: [390, 345]}
- {frame: 5, touch: 1, phase: Moved, pos: [390, 420]}
- {frame: 6, touch: 1, phase: Ended}
)");
    const auto* stick = game.Get<SwipeVirtualJoystick>("Stick");
    std::string trace;
    for (int i = 0; i < 6; ++i) {
        game.Frames();
        trace += Percent(stick->Strength()) + " ";
    }
    // Older movement fades out. In frame 4 the finger has gone 90 pixels right and 45 up in all,
    // yet both parts are equal at 57. In frame 5 nothing of the way to the right is left and the
    // stick points straight up, until the touch ends and it falls back to zero.
    EXPECT_EQ(trace, "0,0 50,0 100,0 57,57 0,100 0,0 ");
}
