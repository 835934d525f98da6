/*
 * Runs small scenes with layout groups and fitters for a frame or more and compares where the
 * children end up. Places turns the result into a short text of "start+size" pairs, so a whole row
 * or column is compared at once. Changes to a scene show up after the next frame, which is why the
 * tests call Frames between a change and its check. EndReader looks at the same result from inside
 * the frame, through a routine that wakes at its end.
 */
#include "engine/ui/graphics/UiText.h"
#include "engine/ui/layout/Fitters.h"
#include "engine/ui/layout/LayoutElement.h"
#include "engine/ui/layout/LayoutGroup.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

// Left edges and widths of the children of a row, or tops and heights of a column's, from its own corner.
std::string Places(const std::string& group, int axis)
{
    // Active children must have a RectTransform, as the cast below is unchecked. The result
    // follows the order of the children, not their places, so a reversed row lists its rightmost
    // child first.
    auto& parent = *TestGame::Get<RectTransform>(group);
    std::string places;
    for (SceneObject* child : parent.object->Children()) {
        if (!child->Active())
            continue;
        const Bounds bounds = static_cast<RectTransform*>(child->transform)->BoundsIn(parent);
        const Rect rect = parent.Rect();
        // Heights count upwards, so a column is measured from its top edge down: with the top at
        // 150 and a child's upper edge at 130, the start is 20.
        const float start = axis == 0 ? bounds.Min().x - rect.x : rect.y + rect.height - bounds.Max().y;
        places += (places.empty() ? "" : " ") + std::to_string(int(std::lround(start))) + "+" +
            std::to_string(int(std::lround(bounds.Size()[axis])));
    }
    return places;
}

/// Reads a rectangle at the end of each frame, as cards do that follow their place in a row.
class EndReader : public Component
{
public:
    Ref<RectTransform> rect;
    std::vector<float> seen;

    void OnStart() override { StartRoutine("Read", Read()); }

private:
    Routine Read()
    {
        // Adds one value per frame for as long as the component runs, so the length of seen tells
        // how many frames it has watched.
        for (;;) {
            co_await FrameEnd();
            seen.push_back(rect->Position().x);
        }
    }

    // Naming rect here lets the scene text set it, as the reader below does with $deep.
    DESCRIBE(EndReader, Component, (rect))
};

}

TEST(Layout, SharesTheRoomOfARow)
{
    // Three children of 50, 100 and 30 units; the first one can shrink to 20, the second to 40, the third to
    // 0.
    struct Case
    {
        const char* settings;
        int width;
        const char* places;
        // Stays like this in the cases that neither align the row downwards nor control heights:
        // each child keeps its own 20 at the top.
        const char* heights = "0+20 0+20 0+20";
    };
    // With controlWidth the children share the width between minimum and preferred. The minimums
    // add up to 60 and the preferred widths to 180, so 120 is halfway and gives 35, 70 and 15; at
    // 40 they stay at their minimums and stick out. With expandWidth, 240 leaves 60 over, 20 for
    // each. Without controlWidth a child doesn't grow but gets a wider slot, in which the
    // alignment places it: A has 0 to 70 and starts at 0, or at 20 when aligned right.
    const Case cases[]{
        {"{}", 400, "0+50 50+100 150+30"},
        {"{spacing: 10}", 400, "0+50 60+100 170+30"},
        {"{reverse: true}", 400, "130+50 30+100 0+30"},
        {"{padding: {left: 7}, spacing: 1}", 400, "7+50 58+100 159+30"},
        {"{childAlignment: MiddleCenter}", 400, "110+50 160+100 260+30", "30+20 30+20 30+20"},
        {"{childAlignment: LowerRight, padding: {right: 10}}", 400, "210+50 260+100 360+30",
            "60+20 60+20 60+20"},
        {"{controlWidth: true}", 400, "0+50 50+100 150+30"},
        {"{controlWidth: true}", 120, "0+35 35+70 105+15"},
        {"{controlWidth: true}", 40, "0+20 20+40 60+0"},
        {"{controlWidth: true, expandWidth: true}", 240, "0+70 70+120 190+50"},
        {"{expandWidth: true}", 240, "0+50 70+100 190+30"},
        {"{expandWidth: true, childAlignment: UpperRight}", 240, "20+50 90+100 210+30"},
        {"{controlHeight: true}", 400, "0+50 50+100 150+30", "0+10 0+10 0+10"},
        {"{controlHeight: true, expandHeight: true}", 400, "0+50 50+100 150+30", "0+80 0+80 0+80"},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.settings);
        TestGame game(std::string("- name: Row\n  components: [RectTransform: {sizeDelta: [") +
            std::to_string(each.width) + ", 80]}, HorizontalGroup: " + each.settings + R"(]
  children:
  - {name: A, components: [RectTransform: {sizeDelta: [50, 20]}, LayoutElement: {minimum: [20, 5], preferred: [50, 10]}]}
  - {name: Off, active: false, components: [RectTransform]}
  - {name: B, components: [RectTransform: {sizeDelta: [100, 20]}, LayoutElement: {minimum: [40, 5], preferred: [100, 10]}]}
  - {name: Free, active: true, components: [RectTransform: {sizeDelta: [0, 0], anchoredPosition: [999, 0]}, LayoutElement: {ignoreLayout: true}]}
  - {name: C, components: [RectTransform: {sizeDelta: [30, 20]}, LayoutElement: {preferred: [30, 10]}]}
)");
        game.Frames(1);
        // Free is on while the row is arranged, to show that ignoreLayout takes no room. It goes
        // off before the reading because Places would list it; no frame runs in between, so the
        // row isn't arranged again.
        TestGame::Find("Free")->Active(false);
        EXPECT_EQ(Places("Row", 0), each.places);
        EXPECT_EQ(Places("Row", 1), each.heights);
    }
}

TEST(Layout, ArrangesAnewOnlyWhenSomethingChanges)
{
    TestGame game(R"(
- name: Column
  components: [RectTransform: {sizeDelta: [100, 300]}, VerticalGroup]
  children:
  - {name: A, components: [RectTransform: {sizeDelta: [10, 20]}]}
  - {name: B, components: [RectTransform: {sizeDelta: [10, 30]}]}
)");
    game.Frames(1);
    EXPECT_EQ(Places("Column", 1), "0+20 20+30");

    auto& group = *TestGame::Get<VerticalGroup>("Column");
    auto& a = *TestGame::Get<RectTransform>("A");
    // Writes through the pointer, past any setter of the group, so the new 5 waits until something
    // else marks the layout.
    group.Padding()->top = 5;
    game.Frames(2);
    EXPECT_EQ(Places("Column", 1), "0+20 20+30") << "writing a side of the padding marks nothing";
    // Up is positive, so this moves A down by 3.
    a.AnchoredPosition(a.AnchoredPosition() - Vec2{0, 3});
    game.Frames(1);
    EXPECT_EQ(Places("Column", 1), "3+20 20+30") << "a child that is only moved stays there";

    struct Case
    {
        const char* what;
        std::function<void()> change;
        const char* places;
    };
    // The cases build on each other and must stay in this order. The first one brings in the
    // padding of 5 written above and takes A back from 3. With the spacing of 2, B then starts at
    // 5 + 20 + 2 = 27, and at 47 once A is 40 high.
    const Case cases[]{
        {"marked", [&] { Layout::Mark(*a.transform); }, "5+20 25+30"},
        {"own setter", [&] { group.Spacing(2); }, "5+20 27+30"},
        {"resized",
            [&] {
                a.SizeDelta({10, 40});
            },
            "5+40 47+30"},
        {"re-ordered", [&] { a.object->SiblingIndex(1); }, "5+30 37+40"},
        {"added",
            [&] {
                // Becomes the last child and so goes below A, at 37 + 40 + 2 = 79.
                SceneObject::Make("C", group.object)->BecomeRect()->SizeDelta({10, 10});
            },
            "5+30 37+40 79+10"},
        {"switched off", [&] { a.object->Active(false); }, "5+30 37+10"},
        {"switched on", [&] { a.object->Active(true); }, "5+30 37+40 79+10"},
        {"removed", [&] { Destroy(TestGame::Find("B")); }, "5+40 47+10"},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        each.change();
        game.Frames(1);
        EXPECT_EQ(Places("Column", 1), each.places);
    }
}

TEST(Layout, ContentGrowsWithWhatIsInIt)
{
    TestGame game(R"(
- name: Content
  components: [RectTransform: {sizeDelta: [200, 10]}, SizeFitter, VerticalGroup: {spacing: 10, controlHeight: true, controlWidth: true, expandWidth: true}]
  children:
  - name: Row
    components: [RectTransform, HorizontalGroup: {controlHeight: true, controlWidth: true}]
    children:
    - {name: Deep, id: deep, components: [RectTransform, LayoutElement: {preferred: [30, 40]}]}
  - {name: Square, components: [RectTransform, AspectFitter: {ratio: 4}, LayoutElement: {preferred: [10, 50]}]}
- name: Reader
  components: [EndReader: {rect: $deep}]
)");
    game.Frames(1);
    // The row takes 40 from Deep, two levels down; with the spacing of 10 and the square's 50 that
    // makes 100. The width stays at 200, as the fitter changes just the height here.
    EXPECT_EQ(TestGame::Get<RectTransform>("Content")->Size(), (Vec2{200, 100}));
    EXPECT_EQ(Places("Content", 0), "0+200 0+200");
    TestGame::Get<LayoutElement>("Deep")->Preferred({50, 60});
    game.Frames(1);
    EXPECT_EQ(TestGame::Get<RectTransform>("Content")->Size(), (Vec2{200, 120}));

    // Who waits for the end of the frame sees the places of that very frame.
    auto& reader = *TestGame::Get<EndReader>("Reader");
    const std::vector<float> seen = reader.seen;
    // Stops the test here if a frame is missing, since the next line reads both values.
    ASSERT_EQ(seen.size(), 2u);
    // Deep is placed by its middle: it grows from 30 to 50 wide with its left edge in place, so
    // the middle moves from 15 to 25. A reading taken before the layout would give no difference.
    EXPECT_FLOAT_EQ(seen[1] - seen[0], 10);
}

TEST(Layout, TakesTextsAsLongAsTheyAre)
{
    TestGame game(R"(
- name: Row
  components: [RectTransform: {sizeDelta: [900, 50]}, HorizontalGroup: {controlWidth: true}]
  children:
  - {name: Text, components: [UiText: {text: Sleepy man}]}
  - {name: After, components: [RectTransform, LayoutElement: {preferred: [30, 10]}]}
)");
    auto& text = *TestGame::Get<UiText>("Text");
    // The first change does nothing, so the loop also checks the text as the scene made it. The
    // others build on each other: the text that comes back on is still "Sleepy" at size 50.
    const std::function<void()> changes[]{[] {}, [&] { text.Text("Sleepy"); }, [&] { text.FontSize(50); },
        [&] { text.Enabled(false); }, [&] { text.Enabled(true); }};
    for (const auto& change : changes) {
        change();
        game.Frames(1);
        // Compares with the text's own wish instead of a fixed number, so the font's measures
        // don't matter. A disabled text takes no width in the row.
        EXPECT_NEAR(text.Rectangle().Size().x, text.Enabled() ? text.PreferredWidth() : 0, 0.01f);
    }
}
