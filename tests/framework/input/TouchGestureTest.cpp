/*
 * Checks how touch gestures choose a finger, when they recognise it, and what they pass on to
 * virtual buttons and axes. Scripted touches are played frame by frame, and the tests step the
 * game to the frames in which something should have changed. The exact frame numbers and pixel
 * distances carry the meaning: moving one of them can put a case on the other side of a limit.
 */
#include "framework/input/touch/TouchGesture.h"
#include "framework/input/Vinput.h"
#include "tests/support/PlayInput.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

/// The frames in which a gesture was recognised.
class GestureDiary
{
public:
    explicit GestureDiary(TouchGesture* gesture)
        : token(gesture->Recognized.Add(
              [this](TouchGesture*) { text += std::to_string(Time::FrameCount() - start) + " "; }))
    {}
    std::string text;

private:
    // One less than the count at creation, so that a recognition while the count is still the same
    // is written as 1 and not as 0.
    int start = Time::FrameCount() - 1;
    // Declared last, so it is made after text and start and destroyed before them. The handler
    // reaches both through this, so a diary must not be copied or moved, and should go before the
    // gesture does.
    EventToken token;
};

// Makes the frame counts inherited from the base class readable for a test, and adds no behaviour
// of its own.
class FrameCountingGesture : public SingleFingerTouchGesture
{
public:
    std::pair<int, int> RestedAndMoved() const { return {TouchStationaryFrames(), TouchMovedFrames()}; }

private:
    void OnStartTrackingFinger() override {}

    DESCRIBE(FrameCountingGesture, SingleFingerTouchGesture, ())
};

struct GestureTest : testing::Test
{
    static StartUp FineScreen()
    {
        // A known density lets the tests below work out how far a finger went in inches: 30 pixels
        // are a tenth of an inch.
        StartUp start = StartUp::Headless();
        start.screen->dotsPerInch = 300;
        return start;
    }
};

}

TEST_F(GestureTest, ATapIsShortAndStaysWhereItIs)
{
    const struct
    {
        // The touch ends this many frames after it began in frame 2, and way is how many pixels it
        // moved to the right. 4 pixels still make a tap and 4.5 don't; 5 frames are short enough
        // and 8 are too long.
        int frames;
        float way;
        bool isTap;
    } cases[] = {{5, 4, true}, {5, 4.5f, false}, {8, 0, false}, {1, 0, true}};
    for (const auto& [frames, way, isTap] : cases) {
        SCOPED_TRACE(std::to_string(frames) + " frames, " + std::to_string(way) + " pixels");
        TestGame game("- {name: Tap, components: [TapGesture]}");
        auto* tap = game.Get<TouchGesture>("Tap");
        GestureDiary diary(tap);
        // With game time stopped, the tap has to be timed by a clock that goes on regardless.
        Time::Scale(0);
        const std::string end = std::to_string(2 + frames), x = std::to_string(100 + way);
        PlayInput("- {frame: 2, touch: 1, phase: Began, pos: [100, 100]}\n"
                  "- {frame: " +
            end + ", touch: 1, phase: Moved, pos: [" + x +
            ", 100]}\n"
            "- {frame: " +
            end +
            ", touch: 1, phase: Ended}\n"
            "- {frame: 14, touch: 1, phase: Began, pos: [200, 100]}\n"
            "- {frame: 15, touch: 1, phase: Ended}");
        // Stops just before the second touch, in frame 14, so this is the verdict on the first one
        // alone.
        game.Frames(13);
        EXPECT_EQ(tap->IsRecognized(), isTap);
        game.Frames(7);
        // By now there is one recognition in either case: the first touch if it was a tap,
        // otherwise the second.
        EXPECT_TRUE(tap->IsRecognized());
        EXPECT_EQ(std::count(diary.text.begin(), diary.text.end(), ' '), 1)
            << "a second tap in the cool-down";
        game.Frames(20);
        EXPECT_FALSE(tap->IsRecognized());
    }
}

TEST_F(GestureTest, TouchesBelongToWhatTheyLandOn)
{
    TestGame game(R"(
- {name: Stick, id: stick, components: [VirtualJoystick: {inputViewportArea: [0, 0, 0.1, 1]}]}
- {name: Events, components: [EventSystem, InputModule]}
- name: Canvas
  components: [Canvas]
  children:
  - name: Picture
    components: [RectTransform: {anchorMin: [0, 0], anchorMax: [0, 0], anchoredPosition: [400, 400]}, UiImage]
- {name: Tap, components: [TapGesture: {highPriorityViewportAreaInputs: [$stick/VirtualJoystick]}]}
)");
    auto* tap = game.Get<SingleFingerTouchGesture>("Tap");
    // The first place lies in the stick's area and the second on the picture, so both are refused,
    // while 100 pixels above the picture's centre the tap gets the finger. Its own area ends
    // before x = 960.
    const std::pair<Vec2, bool> cases[] = {
        {{100, 100}, false}, {{400, 400}, false}, {{400, 500}, true}, {{959, 0}, true}, {{960, 0}, false}};
    for (const auto& [place, isTaken] : cases) {
        // Frames count from this call, so each round can use 1 and 3 again. The four frames of a
        // round see the finger come and go before the next place is tried.
        PlayInput("- {frame: 1, touch: 1, phase: Began, pos: [" + ToText(place.x) + ", " + ToText(place.y) +
            "]}\n- {frame: 3, touch: 1, phase: Ended}");
        game.Frames(2);
        // What the script calls touch 1 is finger id 0 here, and a negative id means that no
        // finger is tracked.
        EXPECT_EQ(tap->TrackingFingerId() == 0, isTaken) << ToText(place);
        game.Frames(2);
        EXPECT_LT(tap->TrackingFingerId(), 0);
    }
}

TEST_F(GestureTest, ARestingFingerIsBrokenOffByAnotherGesture)
{
    TestGame game(R"(
- name: Hold
  components:
  - StationaryTouchGesture: {breakerGesture: $slide/SlideGesture}
- {name: Slide, id: slide, components: [SlideGesture: {minTouchOffset: 10}]}
)");
    GestureDiary diary(game.Get<TouchGesture>("Hold"));
    PlayInput(R"(
- {frame: 1, touch: 1, phase: Began, pos: [100, 100]}
- {frame: 4, touch: 1, phase: Moved, pos: [105, 100]}
- {frame: 20, touch: 1, phase: Moved, pos: [120, 100]}
- {frame: 40, touch: 1, phase: Ended}
- {frame: 42, touch: 1, phase: Began, pos: [100, 100]}
)");
    game.Frames(50);
    // The small move in frame 4 puts recognition off to frame 10. The move in frame 20 is 20
    // pixels from the start, beyond the slide's minTouchOffset of 10, and the next entry comes
    // only with the new finger of frame 42, five frames later.
    EXPECT_EQ(diary.text, "10 47 ") << "5 pixels only begin the time anew";
}

TEST_F(GestureTest, SlidesPressTheButtonOfTheirDirection)
{
    TestGame game(R"(
- name: Slide
  components:
  - SlideGesture
  - VinputButtonsBySlideGesture: {buttonSlideSettings: [{buttonName: Jump, dirAngle: 90}, {buttonName: Dash}]}
  - VinputButtonByTouchGesture: {buttonName: Any}
)");
    PlayInput(R"(
- {frame: 1, touch: 1, phase: Began, pos: [100, 100]}
- {frame: 2, touch: 1, phase: Moved, pos: [105, 120]}
- {frame: 3, touch: 1, phase: Moved, pos: [145, 120]}
- {frame: 4, touch: 1, phase: Ended}
- {frame: 30, touch: 1, phase: Began, pos: [100, 100]}
- {frame: 31, touch: 1, phase: Moved, pos: [50, 100]}
)");
    // The finger is now 5 pixels right and 20 up, about 76 degrees. That is nearer to Jump's 90
    // than to the right, where Dash lies.
    game.Frames(2);
    EXPECT_TRUE(Vinput::GetButtonDown("Jump") && Vinput::GetButton("Any"));
    // The whole way is now 45 right and 20 up, about 24 degrees, but the direction was settled
    // when the slide was recognised.
    game.Frames();
    EXPECT_TRUE(Vinput::GetButton("Jump") && !Vinput::GetButton("Dash")) << "the turn comes too late";
    game.Frames(20);
    EXPECT_FALSE(Vinput::GetButton("Jump") || Vinput::GetButton("Any"));
    // Reaches frame 31, where the second finger has gone 50 pixels to the left.
    // VinputButtonByTouchGesture takes any direction, so only its button is pressed.
    game.Frames(8);
    EXPECT_TRUE(Vinput::GetButton("Any"));
    EXPECT_FALSE(Vinput::GetButton("Jump") || Vinput::GetButton("Dash")) << "nothing lies to the left";
}

TEST_F(GestureTest, DragsAndZoomsMoveAxesByTheInch)
{
    TestGame game(R"(
- name: Gestures
  components:
  - DragGesture: {axisOutputX: {vinputAxisName: Turn}}
  - ZoomTouchGesture: {axisOutput: {vinputAxisName: Zoom}}
)",
        FineScreen());
    PlayInput(R"(
- {frame: 1, touch: 1, phase: Began, pos: [100, 100]}
- {frame: 2, touch: 1, phase: Moved, pos: [105, 100]}
- {frame: 3, touch: 1, phase: Moved, pos: [130, 100]}
- {frame: 4, touch: 2, phase: Began, pos: [230, 100]}
- {frame: 5, touch: 2, phase: Moved, pos: [235, 100]}
- {frame: 6, touch: 2, phase: Moved, pos: [236, 100]}
- {frame: 7, touch: 1, phase: Moved, pos: [135, 100]}
- {frame: 8, touch: 1, phase: Ended}
)");
    // One pair for each frame. 5 pixels give 3; the 25 of frame 3 would give 15 at that rate, but
    // the axis stops at 10. The second finger's single pixel in frame 6 gives nothing. In frame 7
    // the first finger moves 5 pixels towards the second, so the turn is 3 and the zoom -3.
    const std::pair<float, float> expected[] = {
        {0, 0}, {3, 0}, {10, 0}, {0, 0}, {0, 3}, {0, 0}, {3, -3}, {0, 0}, {0, 0}};
    for (const auto& [turn, zoom] : expected) {
        game.Frames();
        EXPECT_NEAR(Vinput::GetAxis("Turn"), turn, 0.001f) << Time::FrameCount();
        EXPECT_NEAR(Vinput::GetAxis("Zoom"), zoom, 0.001f) << Time::FrameCount();
    }
}

TEST_F(GestureTest, NothingStaysPressedWhenAGestureIsTakenAway)
{
    TestGame game(R"(
- name: Gestures
  components:
  - DragGesture: {axisOutputX: {vinputAxisName: Turn}}
  - SlideGesture
  - VinputButtonsBySlideGesture: {buttonSlideSettings: [{buttonName: Dash}]}
)");
    PlayInput("- {frame: 1, touch: 1, phase: Began, pos: [100, 100]}\n"
              "- {frame: 2, touch: 1, phase: Moved, pos: [120, 100]}");
    game.Frames(2);
    EXPECT_TRUE(Vinput::GetButton("Dash") && Vinput::GetAxis("Turn") > 0);
    // The finger is still down, for the script never ends the touch. The release can therefore
    // come only from the object being switched off.
    game.Find("Gestures")->Active(false);
    game.Frames();
    EXPECT_FALSE(Vinput::GetButton("Dash") || Vinput::GetAxis("Turn") > 0);
}

TEST_F(GestureTest, CountsTheFramesOfEachFingerAnew)
{
    TestGame game("- {name: Pad, components: [FrameCountingGesture]}");
    const auto* gesture = game.Get<FrameCountingGesture>("Pad");
    PlayInput(R"(
- {frame: 2, touch: 1, phase: Began, pos: [100, 100]}
- {frame: 5, touch: 1, phase: Moved, pos: [120, 100]}
- {frame: 8, touch: 1, phase: Ended}
- {frame: 10, touch: 1, phase: Began, pos: [200, 100]})");
    // The finger comes in frame 2, rests in 3, 4 and 6, and moves in 5. The frame in which it
    // lands counts as neither.
    game.Frames(6);
    EXPECT_EQ(gesture->RestedAndMoved(), std::pair(3, 1));
    // Frame 11 is the first after the new finger landed, so one frame of rest is all there is.
    // Counts carried over would give more.
    game.Frames(5);
    EXPECT_EQ(gesture->RestedAndMoved(), std::pair(1, 0));
}
