/*
 * Checks the arithmetic of RectTransform: anchors, pivot, offsets and size give a place, and a
 * place gives them back. Two further tests put a canvas on the screen or before a camera and
 * follow its children into screen pixels. Nearly all changes are read back without running a
 * frame, so the getters must already count with the new values; just the new screen resolution
 * gets a frame first.
 */
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasScaler.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

// Leaves the engine's defaults in place, such as the size of 100 x 100 that
// FollowsItsParentInTheSameCall counts on.
RectTransform& MakeRect(SceneObject* parent = nullptr)
{
    return *SceneObject::Make("rect", parent)->BecomeRect();
}

void ExpectRect(Rect actual, Rect wanted)
{
    EXPECT_NEAR(actual.x, wanted.x, 1e-3f);
    EXPECT_NEAR(actual.y, wanted.y, 1e-3f);
    EXPECT_NEAR(actual.width, wanted.width, 1e-3f);
    EXPECT_NEAR(actual.height, wanted.height, 1e-3f);
}

// Allows more than ExpectRect, as these positions have gone through a canvas's scale or a camera's
// projection.
void ExpectNear(Vec2 actual, Vec2 wanted)
{
    EXPECT_NEAR(actual.x, wanted.x, 0.01f);
    EXPECT_NEAR(actual.y, wanted.y, 0.01f);
}

}

// A parent of 200 x 100 whose lower left corner is its origin.
TEST(RectTransform, AnchorsPivotAndOffsetsTellWhereItIs)
{
    TestGame game;
    RectTransform& parent = MakeRect();
    // With the pivot in the lower left corner, the parent's local coordinates run from 0 to 200
    // and from 0 to 100, so the places below can be read off directly.
    parent.Pivot({0, 0});
    parent.SizeDelta({200, 100});

    struct Case
    {
        // The first line is set on the rectangle, the second is what must come out.
        Vec2 anchorMin, anchorMax, pivot, anchored, sizeDelta;
        Vec2 place, size, offsetMin, offsetMax;
    };
    // In the third case the anchors span the parent, so the size is 200 - 30 by 100 - 20. The
    // pivot is the upper left corner, which starts from (0, 100) and goes by (10, -5) to (10, 95).
    // The offsets are measured from the anchors to the corners: the lower left one is at (10, 15),
    // the upper right one 20 and 5 inside the parent's.
    const Case cases[]{
        {{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {0, 0}, {40, 20}, {100, 50}, {40, 20}, {-20, -10},
            {20, 10}},
        {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {0, 0}, {100, 50}, {200, 100}, {0, 0}, {0, 0}},
        {{0, 0}, {1, 1}, {0, 1}, {10, -5}, {-30, -20}, {10, 95}, {170, 80}, {10, 15}, {-20, -5}},
        {{1, 0}, {1, 0}, {1, 0}, {-10, 10}, {50, 30}, {190, 10}, {50, 30}, {-60, 10}, {-10, 40}},
        {{0.25f, 0}, {0.75f, 0.5f}, {0, 0}, {4, 6}, {0, 0}, {54, 6}, {100, 50}, {4, 6}, {4, 6}},
    };
    for (const Case& each : cases) {
        RectTransform& rect = MakeRect(parent.object);
        rect.AnchorMin(each.anchorMin);
        rect.AnchorMax(each.anchorMax);
        rect.Pivot(each.pivot);
        rect.AnchoredPosition(each.anchored);
        rect.SizeDelta(each.sizeDelta);
        EXPECT_EQ(rect.Position().XY(), each.place);
        EXPECT_EQ(rect.Size(), each.size);
        EXPECT_EQ(rect.OffsetMin(), each.offsetMin);
        EXPECT_EQ(rect.OffsetMax(), each.offsetMax);

        // And back: from offsets, and from a position in the world.
        rect.AnchoredPosition({-7, 7});
        // Spoils position and size first, so the two offsets have to restore both of them.
        rect.SizeDelta({1, 2});
        rect.OffsetMin(each.offsetMin);
        rect.OffsetMax(each.offsetMax);
        EXPECT_EQ(rect.AnchoredPosition(), each.anchored);
        EXPECT_EQ(rect.SizeDelta(), each.sizeDelta);
        rect.AnchoredPosition({});
        // The parent's corner is at the world's origin, so the place serves as a position in the
        // world too.
        rect.Position({each.place.x, each.place.y, 0});
        EXPECT_EQ(rect.AnchoredPosition(), each.anchored);
    }
}

TEST(RectTransform, FollowsItsParentInTheSameCall)
{
    TestGame game;
    RectTransform& parent = MakeRect();
    RectTransform& child = MakeRect(parent.object);
    child.AnchorMin({0, 0});
    child.AnchorMax({1, 1});
    child.SizeDelta({-10, -10});
    EXPECT_EQ(child.Size(), (Vec2{90, 90}));
    parent.SizeDelta({300, 50});
    EXPECT_EQ(child.Size(), (Vec2{290, 40}));
    // The rectangle is given from its own pivot, here its middle, so it starts at minus half its
    // size.
    ExpectRect(child.Rect(), {-145, -20, 290, 40});

    const LogRecorder log;
    // One bad component refuses the whole vector: the valid 1 isn't taken over either, and the old
    // size stays.
    child.SizeDelta({std::nanf(""), 1});
    EXPECT_EQ(child.SizeDelta(), (Vec2{-10, -10}));
    EXPECT_TRUE(log.Contains("not finite"));
}

TEST(Canvas, FillsTheScreenAtItsScale)
{
    StartUp startUp = StartUp::Headless();
    startUp.screen.emplace();
    // Only the width differs from the reference, so matching by width and by height give different
    // scales.
    startUp.screen->width = 2400;
    TestGame game(R"(
- name: Canvas
  components: [Canvas, CanvasScaler: {referenceSize: [1920, 1080], match: 0}]
  children:
  - name: Corner
    components: [RectTransform: {anchorMin: [1, 1], anchorMax: [1, 1], anchoredPosition: [-10, -10]}]
)",
        startUp);
    auto& canvas = *TestGame::Get<Canvas>("Canvas");
    auto& rect = *TestGame::Get<RectTransform>("Canvas");
    const Transform& corner = *TestGame::Find("Corner")->transform;
    // Matching the width gives 2400 / 1920 = 1.25. The canvas is then 1080 / 1.25 = 864 units
    // high, and ten units in from the corner are 12.5 pixels.
    EXPECT_FLOAT_EQ(canvas.ScaleFactor(), 1.25f);
    EXPECT_EQ(rect.Size(), (Vec2{1920, 864}));
    ExpectNear(corner.Position().XY(), (Vec2{2400 - 12.5f, 1080 - 12.5f}));

    // Matching the height gives 1080 / 1080 = 1, so units are pixels again.
    canvas.Get<CanvasScaler>()->Match(1);
    EXPECT_EQ(rect.Size(), (Vec2{2400, 1080}));
    ExpectNear(corner.Position().XY(), (Vec2{2390, 1070}));

    Screen::SetResolution(1280, 720, false);
    game.Frames(1);
    // The height still decides: 720 / 1080 makes ten units 10 / 1.5 pixels, about 6.67.
    ExpectNear(corner.Position().XY(), (Vec2{1280 - 10 / 1.5f, 720 - 10 / 1.5f}));
}

TEST(Canvas, StandsBeforeItsCamera)
{
    TestGame game(R"(
- {name: Eye, id: eye, position: [5, 0, 0], rotation: [0, 90, 0], components: [Camera]}
- name: Canvas
  components: [Canvas: {mode: Camera, camera: $eye, planeDistance: 10}]
  children:
  - name: Middle
    components: [RectTransform: {anchoredPosition: [100, 50]}]
)");
    auto& canvas = *TestGame::Get<Canvas>("Canvas");
    auto& middle = *TestGame::Get<RectTransform>("Middle");
    Camera* eye = canvas.Camera();
    // Turned by 90 degrees the camera looks along x, so a distance of 10 from x = 5 puts the
    // canvas at 15.
    EXPECT_EQ(canvas.transform->Position(), (Vec3{15, 0, 0}));
    // The canvas fills the camera's view, so its units are pixels here and Middle is 100 and 50
    // from the middle of the screen.
    ExpectNear(eye->WorldToScreen(middle.Position()).XY(), (Vec2{960 + 100, 540 + 50}));

    // Converting a point counts with the camera where it is now.
    eye->transform->Position({0, 3, 0});
    // No frame has run since the camera moved. Middle must still be seen at (1060, 590), which
    // leaves 10 to the right and nothing upwards.
    const std::optional<Vec2> local = ScreenPointToLocal(middle, {1070, 590}, eye);
    ASSERT_TRUE(local);
    EXPECT_NEAR(local->x, 10, 0.01f);
    EXPECT_NEAR(local->y, 0, 0.01f);
    // Middle is 100 wide and reaches from 1010 to 1110 on the screen, so these two points lie on
    // either side of its right edge.
    EXPECT_TRUE(ContainsScreenPoint(middle, {1109, 590}, eye));
    EXPECT_FALSE(ContainsScreenPoint(middle, {1111, 590}, eye));

    // An overlay has no camera, and positions in the world are then screen pixels.
    canvas.Mode(CanvasMode::Overlay);
    EXPECT_EQ(canvas.Camera(), nullptr);
    ExpectNear(middle.Position().XY(), (Vec2{960 + 100, 540 + 50}));
}
