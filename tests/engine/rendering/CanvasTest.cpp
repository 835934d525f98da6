/*
 * Draws small scenes and compares the mean colour of chosen spots with what should be visible
 * there. The tests cover canvases over the picture and in the world, render textures shown on
 * materials, and text. Drawings are handed over by pointer for a single frame, so they have to be
 * submitted before Frames and stay alive through it.
 */
#include "engine/rendering/Canvases.h"
#include "engine/rendering/TextMesh.h"
#include "tests/engine/rendering/PictureGame.h"

namespace engine {
namespace {

CanvasDrawing Square(float size, Color32 color)
{
    CanvasDrawing drawing;
    // The corners run clockwise from the lower left, and the two triangles share the diagonal from
    // 0 to 2.
    drawing.vertices = {{{0, 0, 0}, {0, 0}, color}, {{0, size, 0}, {0, 1}, color},
        {{size, size, 0}, {1, 1}, color}, {{size, 0, 0}, {1, 0}, color}};
    drawing.indices = {0, 1, 2, 0, 2, 3};
    drawing.batches = {{nullptr, nullptr, {}, 0, 6}};
    return drawing;
}

TEST(Canvas, LiesOverThePictureInOrder)
{
    PictureGame game;
    PictureGame::MakeCamera(Color::Blue);
    CanvasDrawing lower = Square(100, {255, 0, 0}), upper = Square(50, {0, 255, 0, 128}),
                  top = Square(10, {9, 8, 7});
    lower.order = 1;
    upper.order = 2;
    upper.batches[0].clip = Rect{0, 0, 20, 50};
    // Submitted in reverse, so the picture comes out right only if `order` decides.
    Canvases::Submit(&upper);
    Canvases::Submit(&lower);
    Canvases::SubmitOnTop(&top);
    game.Frames();
    // From the top left, while a canvas counts from the lower left.
    EXPECT_TRUE(IsColor(PictureGame::Mean(60, 100), Color::Red));
    EXPECT_TRUE(IsColor(PictureGame::Mean(12, 150), {0.5f, 0.5f, 0, 1}));
    EXPECT_TRUE(IsColor(PictureGame::Mean(30, 150), Color::Red)) << "clipped";
    EXPECT_TRUE(IsColor(PictureGame::Mean(2, 174), Color32(9, 8, 7), 1e-4f)) << "exactly as written";
    EXPECT_TRUE(IsColor(PictureGame::Mean(120, 100), Color::Blue));
    game.Frames();
    EXPECT_TRUE(IsColor(PictureGame::Mean(60, 100), Color::Blue)) << "only in the frame it was submitted for";
}

// Menus are seen from the first picture on, before any camera has made the drawing ready.
TEST(Canvas, NeedsNoCamera)
{
    PictureGame game;
    CanvasDrawing square = Square(100, {255, 0, 0});
    Canvases::Submit(&square);
    game.Frames();
    EXPECT_TRUE(IsColor(PictureGame::Mean(60, 100), Color::Red));
}

TEST(Canvas, StandsInTheWorld)
{
    PictureGame game;
    PictureGame::MakeCamera(Color::Blue);
    PictureGame::MakeThing("cube", {0.5f, 0, -3}, {PictureGame::Plain(Color::Green)});
    CanvasDrawing sign = Square(2, {255, 0, 0});
    // The size of 2 now counts in world units, not pixels, and the sign takes part in depth.
    sign.mode = CanvasDrawing::Mode::World;
    Canvases::Submit(&sign);
    game.Frames();
    EXPECT_TRUE(IsColor(PictureGame::Mean(165, 84), Color::Green)) << "hidden by what stands before it";
    EXPECT_TRUE(IsColor(PictureGame::Mean(185, 70), Color::Red));
}

TEST(Canvas, MaterialsShowWhatCamerasDraw)
{
    PictureGame game;
    RenderTexture* target = RenderTexture::Make(32, 32);
    Camera* inner = PictureGame::MakeCamera(Color::Red);
    inner->Target(target);
    inner->CullingMask({0});
    PictureGame::MakeCamera(Color::Blue);
    Material* screen = PictureGame::Plain(Color::White);
    screen->MainTexture(target);
    PictureGame::MakeThing("cube", {}, {screen})->transform->LocalScale({4, 4, 1});
    game.Frames();
    EXPECT_TRUE(IsColor(PictureGame::Mean(158, 88), Color::Red));
    inner->Background(Color::Green);
    // The new colour has to arrive within one frame, so the texture must be drawn before the
    // camera that shows it.
    game.Frames();
    EXPECT_TRUE(IsColor(PictureGame::Mean(158, 88), Color::Green));
}

TEST(RenderTexture, IsSmoothWhereItIsShownSmaller)
{
    PictureGame game;
    RenderTexture* target = RenderTexture::Make(64, 64);
    Camera* inner = PictureGame::MakeCamera(Color::Red);
    inner->Target(target);
    // Placed 100 higher, so that the other camera does not see the stripes directly.
    inner->transform->Position({0, 100, -10});
    // The stripes are 1 / 6.4 wide and 1 / 3.2 apart, so green and red cover equal shares.
    for (int i = 0; i < 32; ++i)
        PictureGame::MakeThing("cube", {(i - 15.75f) / 3.2f, 100, 0}, {PictureGame::Plain(Color::Green)})
            ->transform->LocalScale({1 / 6.4f, 10, 1});
    PictureGame::MakeCamera(Color::Blue);
    Material* screen = PictureGame::Plain(Color::White);
    screen->MainTexture(target);
    PictureGame::MakeThing("cube", {}, {screen});
    game.Frames();
    // Reads single pixels: without smoothing they would come out nearly pure red or green instead
    // of an even mix.
    for (int x = 153; x < 167; ++x)
        EXPECT_TRUE(IsColor(PictureGame::Mean(x, 88, 1, 1), {0.5f, 0.5f, 0, 1}, 0.1f));
}

TEST(RenderTexture, OneThatWasNeverDrawnDoesNotSwallowWhatComesAfterIt)
{
    PictureGame game;
    PictureGame::MakeCamera(Color::Blue);
    Material* screen = PictureGame::Plain(Color::White);
    // No camera draws into this texture. The red cube stands elsewhere in the picture and has to
    // appear all the same.
    screen->MainTexture(RenderTexture::Make(32, 32));
    PictureGame::MakeThing("cube", {-3, 0, -2}, {screen});
    PictureGame::MakeThing("cube", {0, 0, 2}, {PictureGame::Plain(Color::Red)});
    game.Frames();
    EXPECT_TRUE(IsColor(PictureGame::Mean(158, 88), Color::Red));
}

TEST(TextMesh, GrowsWithItsCharacters)
{
    PictureGame game;
    PictureGame::MakeCamera(Color::Blue);
    auto* text = SceneObject::Make("Sign")->Add<TextMesh>();
    text->anchor = TextAnchor::MiddleCenter;
    text->Text("HOH");
    const auto ink = [&] {
        game.Frames();
        // The blue background has no green, so the mean green of the whole picture measures the
        // area the text covers.
        return PictureGame::Mean(0, 0, 320, 180).g;
    };
    const float small = ink();
    EXPECT_GT(small, 0);
    text->CharacterSize(2);
    // Twice the size in both directions covers four times the area; the tolerance leaves room for
    // soft edges.
    EXPECT_NEAR(ink() / small, 4, 0.2f);
}

}
}
