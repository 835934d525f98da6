/*
 * Checks how canvases and the things on them follow the screen, the camera and their own children.
 * Scenes are built from text, then the screen size, a position or a scale is changed, and after
 * some frames the results are read back from the components. The screen size is shared state that
 * Resize changes for the whole program, so later expectations in a test depend on the last size
 * set.
 */
#include "engine/ui/canvas/CanvasScaler.h"
#include "engine/ui/graphics/UiImage.h"
#include "engine/ui/layout/LayoutGroup.h"
#include "framework/ui/canvas/ScreenMapping.h"
#include "framework/values/NumberBehaviour.h"
#include "tests/engine/ui/UiGame.h"
#include "tests/support/Wired.h"

using namespace framework;

namespace {

void Resize(int width, int height)
{
    // The current facts are read first and written back whole, so that everything except width and
    // height keeps its value.
    ScreenFacts facts = Screen::Facts();
    facts.width = width;
    facts.height = height;
    Screen::Facts(facts);
}

}

TEST(CanvasFitting, FollowsTheShapeOfTheScreen)
{
    UiGame game(R"(
- name: Canvas
  components: [Canvas, CanvasScaler, CanvasScalerMatchByAspectRatio]
  children: [{name: Panel, components: [UiImage, RectTransformMatchScreenSafeArea, MatchCanvasSize: {sizeOffset: [0, 0]}]}]
- {name: Camera, tag: Main Camera, components: [Camera]}
- {name: Sign, position: [0, 0, 10], components: [Canvas: {mode: World}, WorldCanvasScaler]}
)");
    auto* scaler = game.Get<CanvasScaler>("Canvas");
    // 1920:1080 is about 1.78 and 2160:1080 is 2, which both match by height; 1440:900 is 1.6 and
    // matches by width. Going from 1 to 0 and back shows that the match is worked out anew after a
    // resize.
    for (const auto& [width, height, match] :
        {std::tuple{1920, 1080, 1.0f}, {1440, 900, 0.0f}, {2160, 1080, 1.0f}})
    {
        Resize(width, height);
        game.Frames();
        EXPECT_EQ(scaler->Match(), match) << width;
    }
    // At distance 10 the camera sees 2 * 10 * tan(30°), about 11.55 units, from top to bottom.
    // Divided by the 1080 pixels of the last resize, that makes one canvas unit as large as one
    // pixel.
    EXPECT_NEAR(game.Find("Sign")->transform->LocalScale().x, 20 * std::tan(30 * Radians) / 1080, 1e-5f);
}

TEST(ValueByAspectRatio, CountsTheKindsOfScreensUntilItHasACurve)
{
    // Turning the screen upright changes nothing: 4:3 and 3:4 both give 0, 16:9 and 9:16 both give
    // 1.
    for (const auto& [width, height, value] :
        {std::tuple{1440, 1080, "0"}, {1920, 1080, "1"}, {1080, 1440, "0"}, {1080, 1920, "1"}})
    {
        StartUp start = StartUp::Headless();
        start.screen->width = width;
        start.screen->height = height;
        TestGame game(
            Wired("- {name: Any, components: [ValueByAspectRatio: {onValueChange: @value}]}\n"), start);
        EXPECT_EQ(Overheard(), value) << width;
    }
}

TEST(ScreenMapping, MarksPlacesOfTheWorld)
{
    UiGame game(R"(
- {name: Camera, tag: Main Camera, components: [Camera]}
- {name: Friend, id: friend, position: [0, 0, 10]}
- name: Canvas
  components: [Canvas]
  children:
  - {name: Mark, components: [UiImage, MapPositionToRectTransform: {waypoint: $friend, limitToScreen: true, bleedRight: 20}]}
  - {name: Lost, components: [UiImage, MapPositionToRectTransform]}
)");
    auto* mark = game.Get<MapPositionToRectTransform>("Mark");
    const Transform& friendOfMine = *game.Find("Friend")->transform;
    EXPECT_LT(Distance(mark->transform->LocalPosition(), {}), 0.1f);
    EXPECT_FALSE(mark->OutOfSight());
    // The cast is well defined because only the reference is const, not the object behind it.
    const_cast<Transform&>(friendOfMine).Position({100, 0, 10});
    game.Frames();
    EXPECT_TRUE(mark->OutOfSight());
    // The right edge lies at half of 1920, and bleedRight keeps the mark 20 inside it.
    EXPECT_NEAR(mark->transform->LocalPosition().x, 960 - 20, 0.1f);
    // Without a waypoint the mark is not left in the middle but put far outside the canvas.
    EXPECT_EQ(
        static_cast<RectTransform*>(game.Find("Lost")->transform)->AnchoredPosition(), Vec2(999999, 999999));
}

TEST(CanvasHelpers, AreBoundByScenes)
{
    UiGame game(R"(
- name: Canvas
  components: [Canvas: {mode: Camera}, FindCanvasUiCamera]
  children:
  - name: Row
    components: [RectTransform: {sizeDelta: [400, 100]}, HorizontalGroup: {useWidthScale: true}, RebuildLayoutOnChildScale, LayoutGroupAgent, SetGuiZTestMode]
    children:
    - {name: A, components: [UiImage, RectTransformAgent, RectTransformNumberSync: {valueType: AreaOfSizeDelta}]}
    - {name: B, components: [UiImage]}
)");
    game.Frames();
    auto* b = static_cast<RectTransform*>(game.Find("B")->transform);
    const float before = b->AnchoredPosition().x;
    game.Find("A")->transform->LocalScale({2, 2, 2});
    game.Frames(2);
    // Only the shift is compared, so it does not matter where the row began. Doubling A's scale
    // makes it take more room and pushes B along by 100.
    EXPECT_NEAR(b->AnchoredPosition().x - before, 100, 0.1f);

    Send(game.Find("A"), "SetSizeDeltaX", 10.0f);
    Send(game.Find("A"), "SetSizeDeltaY", 20.0f);
    // The area, 10 * 20, is up to date without a frame in between.
    EXPECT_EQ(game.Get<NumberBehaviour>("A")->ValueAsFloat(), 200);
    EXPECT_EQ(game.Get<UiImage>("A")->Material()->depthTest, DepthTest::Always);

    EXPECT_FALSE(game.Get<Canvas>("Canvas")->Camera());
    // The camera appears only after the canvas has been running without one, so the finder has to
    // keep looking.
    SceneObject* eye = SceneObject::Make("Eye");
    eye->Tag("UI Camera");
    auto* camera = eye->Add<Camera>();
    game.Frames(3);
    EXPECT_EQ(game.Get<Canvas>("Canvas")->Camera(), camera);
}
