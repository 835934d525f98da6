/*
 * Runs small headless scenes and checks the meshes, measures and clicks that the user interface
 * makes of them. A VertexCounter listed last on an object notes the mesh as the effects before it
 * left it, so the tests can count vertices, six to a rectangle, and measure their extent with
 * Around. Where a test changes a component, it runs a frame before it looks at the mesh. GuiUser
 * reports on immediate-mode buttons through static fields, which its test has to reset first.
 */
#include "engine/input/Input.h"
#include "engine/ui/Gui.h"
#include "engine/ui/canvas/CanvasScaler.h"
#include "engine/ui/graphics/MeshEffect.h"
#include "engine/ui/graphics/UiImage.h"
#include "engine/ui/graphics/UiText.h"
#include "tests/engine/ui/UiGame.h"

using namespace engine;

namespace {

// Leaves the mesh as it is and keeps a copy of it, so a test can still read the vertices after
// Change has returned.
class VertexCounter : public MeshEffect
{
public:
    size_t count = 0;
    // Counts rebuilds rather than frames, which is how a test can tell that a frame left the mesh
    // alone.
    int changes = 0;
    std::vector<UiVertex> seen;

    void Change(std::vector<UiVertex>& vertices) override
    {
        count = vertices.size();
        seen = vertices;
        ++changes;
    }

    DESCRIBE(VertexCounter, MeshEffect, ())
};

// The smallest upright rectangle around the vertices. They must not be empty, since the search
// starts from the first one.
Rect Around(std::span<const UiVertex> vertices)
{
    Vec2 low = vertices.front().position.XY(), high = low;
    for (const UiVertex& vertex : vertices) {
        low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y)};
        high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y)};
    }
    return Rect::FromMinMax(low, high);
}

class GuiUser : public Component
{
public:
    // Shared by every GuiUser, so two components on one object add to the same count.
    static inline int clicks = 0;
    static inline std::vector<Color> colors;

    void OnGui() override
    {
        colors.push_back(Gui::Color());
        // Left changed on purpose of the test: if the colour carried over to the next component,
        // that one would note Clear instead of White.
        Gui::Color(Color::Clear);
        clicks += Gui::Button({10, 20, 100, 50});
    }

    DESCRIBE(GuiUser, Component, ())
};

}

TEST(UiText, MakesSixVerticesForEachLetter)
{
    UiGame game(R"(
- name: Canvas
  components: [Canvas]
  children:
  - name: Text
    components: [RectTransform: {sizeDelta: [900, 100]}, UiText: {text: "fi <b>ffi</b> wxyz"}, VertexCounter]
)");
    auto& text = *TestGame::Get<UiText>("Text");
    auto& counter = *TestGame::Get<VertexCounter>("Text");
    // Nine letters have a shape: two in "fi", three in "ffi" and four in "wxyz". Spaces and tags
    // add no vertices, and "ffi" still counts as three letters.
    EXPECT_EQ(counter.count, 9 * 6u);
    text.Text("abcdefghij");
    game.Frames(1);
    EXPECT_EQ(counter.count, 60u);

    const int changes = counter.changes;
    text.Text("abcdefghij");
    game.Frames(5);
    EXPECT_EQ(counter.changes, changes) << "an equal text changes nothing";
    counter.MarkVertices();
    game.Frames(1);
    EXPECT_EQ(counter.changes, changes + 1);
    text.Rectangle().Pivot({0, 1});
    game.Frames(1);
    EXPECT_EQ(counter.changes, changes + 2) << "letters are placed from the pivot";
}

TEST(UiText, TellsItsMeasuresWhetherSeenOrNot)
{
    TestGame game(R"(
- name: Canvas
  components: [Canvas, CanvasScaler: {scaling: PixelSize}]
  children:
  - name: Seen
    components: [RectTransform: {sizeDelta: [600, 1200]}, UiText]
- name: Alone
  active: false
  components: [RectTransform: {sizeDelta: [600, 1200]}, UiText]
)");
    // Without spaces or line breaks in the text, the lines can break only by width.
    const std::string zeros(2000, '0');
    auto& alone = *TestGame::Get<UiText>("Alone");
    // This object is inactive and under no canvas, and no frame runs before it is asked, so the
    // measures have to be worked out on demand.
    alone.Text(zeros);
    const int visible = alone.VisibleCharacters();
    EXPECT_GT(visible, 300);
    EXPECT_LT(visible, 2000);
    EXPECT_EQ(alone.LineStarts()[0], 0);

    // The canvas scale alters the pixels per unit but must not move a line break: at 0.5, 1 and 2
    // the same zeros fit as in the unscaled text.
    for (float scale : {0.5f, 1.0f, 2.0f}) {
        TestGame::Get<CanvasScaler>("Canvas")->Scale(scale);
        auto& seen = *TestGame::Get<UiText>("Seen");
        seen.Text(zeros);
        game.Frames(2);
        EXPECT_EQ(seen.VisibleCharacters(), visible);
        EXPECT_EQ(seen.LineStarts(), alone.LineStarts());
    }
    // As code does that makes a text smaller until all of it can be read.
    while (alone.VisibleCharacters() < 2000)
        alone.FontSize(alone.FontSize() - 1);
    EXPECT_GT(alone.FontSize(), 10);
}

TEST(Gui, AButtonIsClickedOnceAndEachComponentStartsAfresh)
{
    GuiUser::clicks = 0;
    GuiUser::colors.clear();
    UiGame game("- {name: One, components: [GuiUser, GuiUser]}\n");
    // From the top left: 10 + 50, and 20 + 25 from the top of 1080.
    game.Play("- {frame: 1, move: [60, 1035]}\n- {frame: 2, mouse: 0, state: down}\n"
              "- {frame: 4, mouse: 0, state: up}\n- {frame: 6, move: [60, 900]}\n"
              "- {frame: 7, mouse: 0}\n",
        3);
    // Three frames have run, and the button is let go only in frame 4. The later press at y 900
    // lies 180 from the top, outside the button's 20 to 70, and adds nothing.
    EXPECT_EQ(GuiUser::clicks, 0);
    game.Frames(7);
    EXPECT_EQ(GuiUser::clicks, 2) << "once for each component";
    for (Color color : GuiUser::colors)
        EXPECT_EQ(color, Color::White);
}

TEST(MeshEffects, AnOutlineLiesBehindTheLettersAllAroundAndFadesWithThem)
{
    UiGame game(R"(
- name: Canvas
  components: [Canvas]
  children:
  - {name: Bare, components: [UiText: {text: A, color: "#FF000080"}, VertexCounter]}
  - {name: Lined, components: [UiText: {text: A, color: "#FF000080"}, Outline: {width: 5}, VertexCounter]}
)");
    const auto &bare = TestGame::Get<VertexCounter>("Bare")->seen,
               &lined = TestGame::Get<VertexCounter>("Lined")->seen;
    ASSERT_FALSE(bare.empty());
    // A width of 5 moves the left edge 5 units further left and the top edge 5 further up.
    EXPECT_NEAR((Around(lined).Min() - Around(bare).Min()).x, -5, 0.01f);
    EXPECT_NEAR((Around(lined).Max() - Around(bare).Max()).y, 5, 0.01f);
    // Vertices are drawn in order, so the red letter comes last, on top, and the black outline
    // first. The outline takes the letter's alpha, hexadecimal 80, which is 128.
    EXPECT_EQ(lined.back().color.r, 255);
    EXPECT_EQ(lined.front().color.r, 0);
    EXPECT_NEAR(lined.front().color.a, 128, 1);
}

TEST(Image, TilesMeetTheBordersOrAreCutWithoutThem)
{
    UiGame game(R"(
- name: Canvas
  components: [Canvas]
  children:
  - {name: Tiles, components: [RectTransform: {sizeDelta: [75, 30]}, UiImage: {kind: Tiled}, VertexCounter]}
)");
    const auto& seen = TestGame::Get<VertexCounter>("Tiles")->seen;
    // Makes the span anew at each call, because a rebuilt mesh may move the vector's memory and
    // leave a stored span dangling.
    const auto lastTile = [&] { return std::span(seen).last(6); };
    Texture2D* picture = Texture2D::Make(30, 30);

    TestGame::Get<UiImage>("Tiles")->Sprite(Sprite::Make(picture));
    game.Frames(1);
    // 75 / 30 gives two whole tiles and half of a third. The last is cut to 15 units and shows its
    // picture only up to u 0.5.
    EXPECT_EQ(seen.size(), 3u * 6);
    EXPECT_NEAR(Around(lastTile()).width, 15, 0.01f);
    EXPECT_NEAR(std::ranges::max(lastTile(), {}, [](const UiVertex& v) { return v.uv.x; }).uv.x, 0.5f, 0.01f);

    TestGame::Get<UiImage>("Tiles")->Sprite(Sprite::Make(picture, {}, {5, 0, 5, 0}));
    game.Frames(1);
    // The middle of the picture is 30 - 10 = 20 wide, and 65 / 20 = 3.25 is rounded to three
    // tiles, slightly stretched. With the two borders that makes five rectangles, the last being
    // the right border.
    EXPECT_EQ(seen.size(), 5u * 6) << "65 units between the borders hold three tiles of about 20";
    EXPECT_NEAR(Around(lastTile()).width, 5, 0.01f);
    EXPECT_NEAR(Around(seen).width, 75, 0.01f);
}
