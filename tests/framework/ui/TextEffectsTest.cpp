/*
 * Checks displayers that fill places in a text and effects that move or hide the letters of a
 * drawn one. The effect tests don't depend on a font: they build plain vertices with Letters, hand
 * them to the MeshEffect and read the changed positions and colours. Letter i begins at vertex 6 *
 * i, which the index sums below rely on.
 */
#include "engine/rendering/Canvases.h"
#include "engine/ui/graphics/MeshEffect.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/languages/Localization.h"
#include "framework/languages/TextDisplayer.h"
#include "tests/engine/ui/UiGame.h"

using namespace framework;

namespace {

/// Letters of 10 units in a row, from the left edge of a rectangle of 200.
std::vector<UiVertex> Letters(int count)
{
    // Six vertices make the two triangles of a letter: the first is its lower left corner, the
    // third its upper right and the fifth, index 4, its lower right.
    std::vector<UiVertex> vertices;
    for (int i = 0; i < count; ++i)
        for (const Vec2 corner : {Vec2{0, 0}, {0, 10}, {10, 10}, {10, 10}, {10, 0}, {0, 0}})
            vertices.push_back({{corner.x + 10 * float(i) - 100, corner.y, 0}, {}, {255, 255, 255, 255}});
    return vertices;
}

}

TEST(FormatTextDisplayer, FillsThePlacesOfItsText)
{
    TestGame game(R"(
- name: Score
  components: [UiText, FormatTextDisplayer: {textFormat: {defaultText: "{0} / {1:f1}"}}]
)");
    auto* text = game.Get<TextDisplayer>("Score");
    // Places without a value stay empty, while the text between them is shown.
    EXPECT_EQ(text->Text(), " / ");
    Send(game.Find("Score"), "SetIntParamAt0", 5);
    Send(game.Find("Score"), "SetFloatParamAt1", 2.0f);
    EXPECT_EQ(text->Text(), "5 / 2.0");
    Send(game.Find("Score"), "SetObjectParamAt0", game.Find("Score"));
    EXPECT_EQ(text->Text(), "Score (SceneObject) / 2.0");

    UiGame broken(R"(
- {name: Broken, components: [UiText: {text: as before}, FormatTextDisplayer: {textFormat: {defaultText: "{9}"}}]}
)");
    LogRecorder log;
    // There is no place 9 to fill, so formatting fails. The failure is logged and the shown text
    // is left alone.
    Send(broken.Find("Broken"), "SetParamAt0", 1);
    EXPECT_TRUE(log.Contains("Text format error"));
    EXPECT_EQ(broken.Get<UiText>("Broken")->Text(), "as before");
}

TEST(TextEffects, BendTurnAndHideLetters)
{
    UiGame game(R"(
- name: Canvas
  components: [Canvas]
  children:
  - {name: Curved, components: [RectTransform: {sizeDelta: [200, 50]}, UiText, CurvedText]}
  - {name: Turned, components: [UiText, RotateTextLetters]}
  - {name: Masked, components: [UiText, MaskTextByProgress: {progress: 0.55}]}
)");
    std::vector<UiVertex> letters = Letters(20);
    game.Get<MeshEffect>("Curved")->Change(letters);
    // Lower corners start at y 0, so their y is the shift itself. The curve climbs evenly from 0
    // at x -100 over 5 at x 0 (letter 10) to 10 at x 100.
    EXPECT_NEAR(letters.front().position.y, 0, 0.01f);
    EXPECT_NEAR(letters[6 * 10].position.y, 5, 0.01f);
    EXPECT_NEAR(letters[6 * 19 + 4].position.y, 10, 0.01f);

    letters = Letters(2);
    game.Get<MeshEffect>("Turned")->Change(letters);
    // The second letter turns a quarter about its middle (-85, 5), which takes its corner from
    // (-90, 0) to (-80, 0).
    EXPECT_LT(Distance(letters[6].position, {-80, 0, 0}), 0.01f)
        << "the lower left corner is the lower right one now";

    letters = Letters(10);
    game.Get<MeshEffect>("Masked")->Change(letters);
    // 0.55 of 10 letters is 5.5. A letter that is not fully reached stays hidden, which leaves 5
    // letters of 6 vertices.
    EXPECT_EQ(std::count_if(letters.begin(), letters.end(), [](const UiVertex& v) { return v.color.a > 0; }),
        5 * 6);
}

TEST(CurvedText, KeepsItsArcWhileItsRectangleIsNarrow)
{
    TestGame game(R"(
- name: Canvas
  components: [Canvas]
  children:
  - name: Arc
    components:
    - RectTransform: {sizeDelta: [200, 50]}
    - UiText
    - CurvedText: {curveForText: [[0, 0], [100, 30], [200, 0]]}
)");
    auto* rect = game.Get<RectTransform>("Arc");
    // The frames let the effect see the narrow width before the full one returns. Shrinking must
    // not spoil the keys for good: letter 10 starts 100 from the left edge and has to meet the key
    // of height 30 again.
    for (const float width : {20.0f, 200.0f}) {
        rect->SizeDelta({width, 50});
        game.Frames(2);
    }
    std::vector<UiVertex> letters = Letters(20);
    game.Get<MeshEffect>("Arc")->Change(letters);
    EXPECT_NEAR(letters[6 * 10].position.y, 30, 0.01f);
    EXPECT_NEAR(letters[6 * 19 + 4].position.y, 0, 0.01f);
}
