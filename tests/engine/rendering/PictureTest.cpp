/*
 * Draws small scenes without a display and checks the colours at chosen pixels. A typical test
 * makes a PictureGame, a camera and a few things, runs frames and reads the result with Mean and
 * IsColor. The quality level is set after the game is made, because its constructor sets level 0;
 * tests that go through the levels up to Quality::Count make a new game for each. Places follow
 * from the flat camera of MakeCamera: the middle is at pixel 160, 90 and a unit is 18 pixels, so
 * Mean(158, 88) takes the 4 by 4 pixels in the middle.
 */
#include "engine/data/ProjectSettings.h"
#include "engine/meshes/MeshShapes.h"
#include "engine/rendering/Canvases.h"
#include "engine/rendering/DebugLines.h"
#include "engine/rendering/DecalProjector.h"
#include "engine/rendering/LensFlare.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/Peepholes.h"
#include "engine/rendering/PostVolume.h"
#include "engine/rendering/ReflectionProbe.h"
#include "engine/rendering/TextMesh.h"
#include "engine/rendering/draw/Gl.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "tests/engine/rendering/PictureGame.h"

namespace engine {
namespace {

const Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1}, grey{0.5f, 0.5f, 0.5f, 1};

TEST(Picture, TopOfTheRectangleIsTheTopOfThePicture)
{
    PictureGame game;
    PictureGame::MakeCamera(blue);
    // The cube spans y from 0 to 10 and fills the upper half of the picture. Rectangles count from
    // the top, so rows 0 to 44 are red and rows 135 to 179 show the background.
    PictureGame::MakeThing("cube", {0, 5, 0}, {PictureGame::Plain(red)})->transform->LocalScale({40, 10, 1});
    game.Frames(2);
    Texture2D* screen = Texture2D::Make(320, 45, false);
    screen->ReadPixels({0, 0, 320, 45});
    EXPECT_TRUE(IsColor(screen->Pixel(10, 3), red));
    screen->ReadPixels({0, 135, 320, 45});
    EXPECT_TRUE(IsColor(screen->Pixel(10, 3), blue));

    RenderTexture* target = RenderTexture::Make(64, 64);
    Camera::Main()->Target(target);
    Camera::Main()->Render();
    RenderTexture::Active(target);
    // Now the pixels come from the active target. The one checked next was blue after the last
    // read, so red proves that new rows have arrived.
    screen->ReadPixels({0, 0, 64, 16});
    EXPECT_TRUE(IsColor(screen->Pixel(10, 3), red));

    // The file shows the same way up.
    Camera::Main()->Target(nullptr);
    const std::string path = Files::Join(Files::DataFolder(), "picture.png");
    ASSERT_TRUE(Screen::Capture(path));
    game.Frames();
    std::string problem;
    const auto image = Images::Decode(Files::ReadBytes(path).content, problem);
    ASSERT_TRUE(image) << problem;
    EXPECT_EQ(image->width, 320);
    EXPECT_GT(image->Pixel(160, 175)[0], 250) << "the last row is the upper one";
    EXPECT_GT(image->Pixel(160, 5)[2], 250);
}

// Slots draw parts of the mesh; more slots than parts lie over the whole; nothing in a slot draws nothing.
TEST(Picture, SlotsDrawParts)
{
    PictureGame game;
    PictureGame::MakeCamera(grey);
    // Vertices 2 and 3 are shared: the first part goes from x = -2 to 0, the second from 0 to 2.
    // Pixels 140 and 176 lie about one unit left and right of the middle, one on each part.
    Mesh* halves = Create<Mesh>("halves", [](Mesh& mesh) {
        mesh.Vertices({{-2, -2, 0}, {-2, 2, 0}, {0, 2, 0}, {0, -2, 0}, {2, 2, 0}, {2, -2, 0}});
        mesh.Triangles({0, 1, 2, 0, 2, 3}, 0);
        mesh.Triangles({3, 2, 4, 3, 4, 5}, 1);
        mesh.RecomputeNormals();
    });
    Material* a = PictureGame::Plain(red);
    Material* glow = PictureGame::Plain(green);
    glow->blend = Blend::Additive;
    // The slots, and the colours expected on both halves. In the last case the third slot adds
    // green to the whole: (1, 0, 0) + (0, 1, 0) = (1, 1, 0).
    const struct
    {
        std::vector<Ref<Material>> materials;
        Color left, right;
    } cases[] = {
        {{}, grey, grey},
        {{a}, red, grey},
        {{nullptr, a}, grey, red},
        {{a, a}, red, red},
        {{a, a, glow}, {1, 1, 0, 1}, {1, 1, 0, 1}},
    };
    MeshRenderer* thing = PictureGame::MakeThing("cube", {}, {});
    thing->Get<MeshHolder>()->mesh = halves;
    for (const auto& [materials, left, right] : cases) {
        thing->SharedMaterials(materials);
        game.Frames();
        EXPECT_TRUE(IsColor(PictureGame::Mean(140, 88), left)) << materials.size() << " slots";
        EXPECT_TRUE(IsColor(PictureGame::Mean(176, 88), right)) << materials.size() << " slots";
    }
    thing->Get<MeshHolder>()->mesh = Mesh::BuiltIn("cube");
    thing->transform->LocalScale({4, 4, 1});
    thing->SharedMaterials({a, glow});
    game.Frames();
    EXPECT_TRUE(IsColor(PictureGame::Mean(140, 88), {1, 1, 0, 1})) << "a second one over a single part";
}

// The maps of shadows are made with the first picture, and mustn't take what belongs into it.
TEST(Picture, TheFirstOneIsWhole)
{
    for (int level = 0; level < Quality::Count(); ++level) {
        PictureGame game;
        Quality::Level(level);
        PictureGame::MakeCamera(grey);
        PictureGame::MakeThing("cube", {}, {PictureGame::Plain(red)})->transform->LocalScale({4, 4, 1});
        // Just one frame, as a second one would draw over what went wrong in the first.
        game.Frames();
        EXPECT_TRUE(IsColor(PictureGame::Mean(158, 88), red)) << "level " << level;
    }
}

TEST(Picture, ACameraMayDoWithoutSmoothEdges)
{
    PictureGame game;
    Quality::Level(1);
    Camera* camera = PictureGame::MakeCamera(Color::Black);
    Transform* cube = PictureGame::MakeThing("cube", {}, {PictureGame::Plain(Color::White)})->transform;
    cube->LocalScale({4, 4, 1});
    cube->LocalEulers({0, 0, 20});
    for (const auto kind : {Antialiasing::Fxaa, Antialiasing::None, Antialiasing::Smaa, Antialiasing::Taa}) {
        camera->antialiasing = kind;
        game.Frames();
        // White on black without smoothing gives bytes near 0 or 255. Values between 20 and 235
        // come from blended pixels along the turned edges. Alpha is among the bytes, so it has to
        // stay at an end as well.
        const std::vector<uint8_t> seen = Rendering::Read(nullptr, 0, 0, 320, 180).pixels;
        EXPECT_EQ(std::ranges::any_of(seen, [](int value) { return value > 20 && value < 235; }),
            kind != Antialiasing::None);
    }
}

TEST(Picture, TextsGrow)
{
    PictureGame game;
    PictureGame::MakeCamera(grey);
    auto* text = SceneObject::Make("text")->Add<TextMesh>();
    text->Text("III");
    text->Color(red);
    text->anchor = TextAnchor::MiddleCenter;
    // Red ink has no blue, so an inked pixel takes 0.5 from the blue of the grey. The drop of the
    // mean thus grows with the inked area.
    const auto inked = [&] {
        game.Frames();
        return grey.b - PictureGame::Mean(100, 30, 120, 120).b;
    };
    const float small = inked();
    text->CharacterSize(4);
    // Four times the size is sixteen times the area, and half of that is asked for. The next check
    // matters too: had the small text left no ink, a little of it would be enough here.
    EXPECT_GT(inked(), 8 * small);
    EXPECT_GT(small, 0);
}

TEST(Picture, SkyWithoutAPictureHasItsTint)
{
    PictureGame game;
    PictureGame::MakeCamera(grey)->clear = CameraClear::Sky;
    Material* sky = Material::Make("Sky");
    sky->Color("_Tint", {0.5f, 0.25f, 0, 1});
    Environment::Current()->sky = sky;
    game.Frames();
    // Twice the tint: 0.5 becomes 1 and 0.25 becomes 0.5.
    EXPECT_TRUE(IsColor(PictureGame::Mean(158, 88), {1, 0.5f, 0, 1}));
}

TEST(Picture, SomeLayersShowThroughWalls)
{
    PictureGame game;
    PictureGame::MakeCamera(grey);
    // The wall covers x from 0 to 10 and is nearer to the camera than the ball, whose radius is 3.
    // So pixel 140 sees the bare ball, 176 the wall before the ball, and 250, five units out, the
    // wall alone.
    PictureGame::MakeThing("cube", {5, 0, -3}, {PictureGame::Plain(blue)})
        ->transform->LocalScale({10, 10, 1});
    MeshRenderer* ball = PictureGame::MakeThing("sphere", {}, {PictureGame::Plain(red)});
    ball->transform->LocalScale({6, 6, 6});
    // The share of the hidden ball that comes through depends on its layer: none for Default, 0.6
    // for Water, which gives 0.6 red and 0.4 blue, and 0.45 for Ignore Raycast.
    const struct
    {
        const char* layer;
        Color behind;
    } cases[] = {{"Default", blue}, {"Water", {0.6f, 0, 0.4f, 1}}, {"Ignore Raycast", {0.45f, 0, 0.55f, 1}}};
    for (const auto& [layer, behind] : cases) {
        ball->object->Layer(ProjectSettings::Current().Layer(layer));
        game.Frames();
        EXPECT_TRUE(IsColor(PictureGame::Mean(140, 88), red)) << layer << ": the free half looks as ever";
        EXPECT_TRUE(IsColor(PictureGame::Mean(176, 88), behind)) << layer;
        EXPECT_TRUE(IsColor(PictureGame::Mean(250, 88), blue)) << layer << ": the wall elsewhere";
    }
}

TEST(Picture, WhatHidesLittleOfSomethingStaysSolid)
{
    PictureGame game;
    PictureGame::MakeCamera(grey)->orthographicSize = 1;
    MeshRenderer* ball = PictureGame::MakeThing("sphere", {}, {PictureGame::Plain(red)});
    ball->transform->LocalScale({1.6f, 1.6f, 1.6f});
    ball->object->Layer(ProjectSettings::Current().Layer("Ignore Raycast"));
    MeshRenderer* cube = PictureGame::MakeThing("cube", {0, 0, -3}, {PictureGame::Plain(blue)});
    // A unit is 90 pixels here. The small cube hides 18 by 18 pixels of a ball that is 144 wide,
    // and has to stay blue. The large one hides the whole ball, so 0.45 of the red comes through.
    for (const auto& [size, seen] : {std::pair{0.2f, blue}, {3.0f, {0.45f, 0, 0.55f, 1}}}) {
        cube->transform->LocalScale(Vec3::One * size);
        game.Frames();
        EXPECT_TRUE(IsColor(PictureGame::Mean(158, 88), seen)) << size;
    }
}

// A wall makes way for a box behind it just where that is drawn, with an outline.
TEST(Picture, CoversMakeWayForWhatIsShownAndForNothingElse)
{
    PictureGame game;
    Camera* camera = PictureGame::MakeCamera(grey);
    camera->isOrthographic = false;
    MeshRenderer* box = PictureGame::MakeThing("cube", {}, {PictureGame::Plain(red)});
    box->transform->LocalScale({4, 4, 4});
    MeshRenderer* cover = PictureGame::MakeThing("cube", {}, {PictureGame::Plain(blue)});
    cover->transform->LocalScale({9, 9, 0.01f});
    // First the wall stands before the box, whose front is at z = -2, then behind it. The calls
    // are the same in both rounds, but in the second nothing may be cut or outlined.
    for (const float place : {-3, 3}) {
        SCOPED_TRACE(place);
        cover->transform->Position({0, 0, place});
        Peepholes::Show(*box->object);
        Peepholes::DrawOutline(green, 0.02f);
        Peepholes::CutInto(*cover->object);
        game.Frames();
        Peepholes::CloseAll();
        EXPECT_TRUE(IsColor(PictureGame::Mean(160, 88), red));
        EXPECT_TRUE(IsColor(PictureGame::Mean(216, 88), place > 0 ? grey : blue)) << "beside it";
        bool isOutlined = false;
        // Where the outline falls depends on the perspective, so a range of single pixels is
        // searched for it.
        for (int x = 172; x < 216; ++x)
            isOutlined |= IsColor(PictureGame::Mean(x, 88, 1, 1), green);
        EXPECT_EQ(isOutlined, place < 0);
    }
}

// With more pixels, the user interface included; the screen is as before afterwards.
TEST(Picture, CapturesMayBeLargerThanTheScreen)
{
    PictureGame game;
    PictureGame::MakeCamera(blue);
    PictureGame::MakeThing("cube", {}, {PictureGame::Plain(red)})->transform->LocalScale({4, 4, 1});
    CanvasDrawing label;
    // A triangle in the lower left corner, 20 pixels along two sides. The canvas counts from
    // below, so it is found at row 174 from the top.
    label.vertices = {{{0, 0, 0}, {}, green}, {{0, 20, 0}, {}, green}, {{20, 0, 0}, {}, green}};
    label.indices = {0, 1, 2};
    label.batches = {{{}, {}, {}, 0, 3}};
    DebugLines::areShown = true;
    const std::string large = Files::Join(Files::DataFolder(), "large.png");
    // The round without a capture proves that the guides are drawn at all. In the one with a
    // capture they are missing from the screen too, while the cube and the label stay.
    for (const bool isSaved : {false, true}) {
        if (isSaved)
            Screen::Capture(large, 3);
        DebugLines::Line({-20, 3, 0}, {20, 3, 0}, Color::White);
        DebugLines::FillBox({{-6, 0, 0}, Vec3::One}, Color::White);
        {
            // While this object lives, places are in pixels from the lower left: y = 10 is found
            // around row 170 from the top.
            const DebugLines::OnScreen there;
            DebugLines::FillBox({{300, 10, 0}, {5, 5, 0}}, Color::White);
        }
        Canvases::Submit(&label);
        game.Frames();
        EXPECT_TRUE(IsColor(PictureGame::Mean(158, 88), red));
        EXPECT_TRUE(IsColor(PictureGame::Mean(2, 174), green));
        for (const auto& [x, y] : {std::pair{158, 35}, {52, 88}, {300, 169}})
            EXPECT_EQ(PictureGame::Mean(x, y, 1, 2).r > 0.9f, !isSaved) << "guides for developers at " << x;
    }
    std::string problem;
    const auto image = Images::Decode(Files::ReadBytes(large).content, problem);
    ASSERT_TRUE(image) << problem;
    // Three times 320. The cube ends 2 units or 36 pixels from the middle, which is 108 pixels
    // from 480 here; 4 pixels to either side of that the file is red and blue.
    ASSERT_EQ(image->width, 960);
    EXPECT_GT(image->Pixel(480, 270)[0], 250);
    EXPECT_GT(image->Pixel(480 + 3 * 36 - 4, 270)[0], 250);
    EXPECT_GT(image->Pixel(480 + 3 * 36 + 4, 270)[2], 250);
    EXPECT_GT(image->Pixel(10, 10)[1], 250);
    // The guide line at y = 3 would run here. Its white would pass a check for blue alone, so red
    // is checked as well.
    EXPECT_GT(image->Pixel(480, 270 + 3 * 54)[2], 250);
    EXPECT_LT(image->Pixel(480, 270 + 3 * 54)[0], 5);
}

// On the floor and on a box that stands there, but neither beside the box nor below the floor.
TEST(Picture, DecalsLieOnWhatIsInTheirBox)
{
    for (int level = 0; level < Quality::Count(); ++level)
        for (const bool isFlat : {true, false}) {
            PictureGame game;
            Quality::Level(level);
            Environment::Current()->ambientSky = Environment::Current()->ambientEquator = Color::White;
            Camera* camera = PictureGame::MakeCamera(blue);
            camera->isOrthographic = isFlat;
            camera->fieldOfView = 53.13f; // As large at distance 10.
            Material* paint = PictureGame::Plain(grey);
            // The front of the wall is at z = 0 and its upper edge at y = 4; the front of the box
            // is at z = -0.25.
            PictureGame::MakeThing("cube", {0, 0, 0.5f}, {paint})->transform->LocalScale({30, 8, 1});
            PictureGame::MakeThing("cube", {}, {paint})->transform->LocalScale({1, 1, 0.5f});

            Material* mark = Material::Make("Decal");
            mark->Color({1, 0, 0, 0.5f});
            mark->Float("_Shininess", 0);
            auto* projector = SceneObject::Make("Projector")->Add<DecalProjector>();
            projector->transform->Position({0, 0, -2});
            projector->SharedMaterial(mark);
            projector->Size({6, 12, 3});
            // With this pivot the projector reaches from z = -2 to 1, and 3 units to both sides.
            // Pixel 120 is about 2.1 units out and gets marked, pixel 90 about 3.8 and doesn't.
            // Row 5 is above the wall but still within the projector's height, so there is nothing
            // to mark.
            projector->Pivot({0, 0, 1.5f});
            game.Frames();
            // Half of the red over grey gives about (0.75, 0.25, 0.25). The second condition makes
            // sure that the paint still shows through.
            const auto isMarked = [](int x, int y) {
                const Color seen = PictureGame::Mean(x, y);
                return seen.r > seen.g + 0.3f && seen.g > 0.1f;
            };
            const std::string which = std::to_string(level) + (isFlat ? " flat" : "");
            EXPECT_TRUE(isMarked(158, 88)) << "the box, level " << which;
            EXPECT_TRUE(isMarked(120, 88)) << "the wall, level " << which;
            EXPECT_TRUE(IsColor(PictureGame::Mean(90, 88), grey)) << "beside it, level " << which;
            EXPECT_TRUE(IsColor(PictureGame::Mean(158, 5), blue)) << "nothing, level " << which;

            // Now it ends at z = -0.5, short of the wall.
            projector->Size({6, 12, 1.5f});
            projector->Pivot({0, 0, 0.75f});
            game.Frames();
            EXPECT_TRUE(IsColor(PictureGame::Mean(120, 88), grey)) << "too far, level " << which;
        }
}

TEST(Picture, LightOfADecalBringsOutTheColourThatItFallsOn)
{
    for (int level = 0; level < Quality::Count(); ++level) {
        PictureGame game;
        Quality::Level(level);
        Environment::Current()->ambientSky = Environment::Current()->ambientEquator = Color::White * 0.3f;
        PictureGame::MakeCamera(blue);
        PictureGame::MakeThing("cube", {}, {PictureGame::Plain({0.4f, 0, 0})});
        game.Frames();
        const Color before = PictureGame::Mean(160, 88);

        Material* beam = Material::Make("Decal");
        beam->blend = Blend::Additive;
        beam->Color(Color::Black);
        beam->Color("_EmissionColor", Color::White);
        auto* projector = SceneObject::Make("Projector")->Add<DecalProjector>();
        projector->transform->Position({0, 0, -2});
        projector->SharedMaterial(beam);
        projector->Size({6, 6, 3});
        projector->Pivot({0, 0, 1.5f});
        game.Frames();
        const Color after = PictureGame::Mean(160, 88);
        // White light that was simply added would raise green as much as red. On dark red paint it
        // has to raise red by more than half and leave green nearly as it was.
        EXPECT_GT(after.r, before.r * 1.5f) << "level " << level;
        EXPECT_LT(after.g, before.g + 0.1f) << "level " << level;
    }
}

TEST(Picture, TheShadeBelowABallHasNoLightDotsAlongItsEdge)
{
    for (int level = 0; level < Quality::Count(); ++level) {
        PictureGame game;
        Quality::Level(level);
        Camera* camera = PictureGame::MakeCamera(Color::Black);
        camera->isOrthographic = false;
        camera->fieldOfView = 10;
        camera->transform->Position({0, 2.6f, -6.5f});
        camera->transform->Rotation(Quat::Euler(22, 0, 0));
        PictureGame::MakeThing("cube", {0, -0.5f, 0}, {PictureGame::Plain(Color::White)})
            ->transform->LocalScale({20, 1, 20});
        // The ball rests on the floor, whose upper side is at y = 0. Ball, shade and background
        // are black, so a light pixel can only be bare floor.
        PictureGame::MakeThing("sphere", {0, 0.15f, 0}, {PictureGame::Plain(Color::Black)})
            ->transform->LocalScale({0.6f, 0.3f, 0.4f});
        Material* shade = Material::Make("Decal");
        shade->Color(Color::Black);
        shade->Float("_Shininess", 0);
        auto* projector = SceneObject::Make("Shade")->Add<DecalProjector>();
        projector->transform->Rotation(Quat::Euler(90, 0, 0));
        projector->SharedMaterial(shade);
        projector->Size({20, 20, 0.3f});
        // Its box lies around y = 0, from -0.15 to 0.15, and so takes in the lower half of the
        // ball as well as the floor.
        projector->Pivot(Vec3::Zero);
        game.Frames();
        // The ball is about 90 pixels wide here, so this part holds its whole edge. The loop reads
        // the red bytes only, which is enough for black and white.
        const Image seen = Rendering::Read(nullptr, 100, 60, 120, 80);
        int lightest = 0;
        for (size_t i = 0; i < seen.pixels.size(); i += 4)
            lightest = std::max<int>(lightest, seen.pixels[i]);
        EXPECT_LT(lightest, 100) << "level " << level; // Where it is smoothed, a pixel may be of both.
    }
}

TEST(Picture, AShadeFadesOnWhatLiesAboveOrBelowItsPlace)
{
    PictureGame game;
    PictureGame::MakeCamera(Color::Black);
    Transform& wall = *PictureGame::MakeThing("cube", {}, {PictureGame::Plain(Color::White)})->transform;
    wall.LocalScale({6, 6, 1});
    Material* shade = Material::Make("Decal");
    shade->Color(Color::Black);
    shade->Float("_Shininess", 0);
    auto* projector = SceneObject::Make("Shade")->Add<DecalProjector>();
    projector->SharedMaterial(shade);
    projector->Size({6, 6, 0.4f});
    projector->Pivot(Vec3::Zero);
    // Puts the front of the wall at the given depth and returns the light left there: 0 in full
    // shade, 1 in none.
    const auto lightAt = [&](float fade, float depth) {
        shade->Float("_FadeDistance", fade);
        wall.Position({0, 0, depth + 0.5f});
        game.Frames();
        return PictureGame::Mean(158, 88).r;
    };
    // The shade reaches 0.2 to both sides of z = 0 and fades toward its ends. At a depth of 0.15
    // there is 0.05 left: with a fade of 0.1 that is half the shade. A fade of 5 counts as 0.2,
    // which leaves a quarter of the shade and 0.75 of the light.
    for (const float side : {-1, 1}) {
        EXPECT_LT(lightAt(0, side * 0.15f), 0.15f);
        EXPECT_LT(lightAt(0.1f, side * 0.05f), 0.15f);
        EXPECT_NEAR(lightAt(0.1f, side * 0.15f), 0.5f, 0.15f);
        EXPECT_GT(lightAt(5, side * 0.15f), 0.7f) << "at most from its middle";
    }
    // Without that limit a fade of 5 would leave 0.2 / 5 = 0.04 of the shade even in the middle.
    EXPECT_LT(lightAt(5, 0), 0.15f);
}

/// A shiny plate that faces a wall behind the eye.
struct MirroringPlate : PictureGame
{
    // There is no lamp and no ambient light, so what the plate shows has to be mirrored. The wall
    // at z = -20 is behind the camera at -10 and can't get into the picture directly.
    explicit MirroringPlate(Color colour)
    {
        Quality::Level(1);
        MakeCamera(blue);
        Environment::Current()->AmbientIntensity(0);
        Material* metal = Material::Make("Lit");
        metal->Float("_Shininess", 1);
        metal->Float("_Metallic", 1);
        MakeThing("cube", {}, {metal})->transform->LocalScale({8, 8, 1});
        wall = MakeThing("cube", {0, 0, -20}, {Plain(colour)});
        wall->transform->LocalScale({40, 40, 1});
    }

    MeshRenderer* wall;
};

TEST(Picture, GlossyThingsMirrorWhatAProbeSees)
{
    MirroringPlate game(red);
    // Draws a new frame with each call, so a change made just before it is taken into account.
    const auto seen = [&] {
        game.Frames();
        return PictureGame::Mean(158, 88);
    };
    EXPECT_LT(seen().r, 0.1f);

    auto* probe = SceneObject::Make("Probe")->Add<ReflectionProbe>();
    probe->transform->Position({0, 0, -1});
    EXPECT_GT(seen().r, 0.7f);
    EXPECT_LT(seen().g, 0.1f);
    game.wall->SharedMaterial(PictureGame::Plain(green));
    EXPECT_GT(seen().r, 0.7f) << "it looked around once";
    probe->Render();
    EXPECT_GT(seen().g, 0.7f);
    EXPECT_LT(seen().r, 0.1f);
    game.wall->SharedMaterial(PictureGame::Plain(red));
    probe->Mode(ReflectionProbeMode::Realtime);
    game.Frames(6);
    EXPECT_GT(seen().r, 0.7f);
    probe->Mode(ReflectionProbeMode::Custom);
    // A single green pixel. The wall is red by now, so green can't come from looking around.
    probe->Picture(Texture2D::Make(Image{1, 1, 3, {0, 255, 0}}));
    EXPECT_GT(seen().g, 0.7f);
    probe->size = Vec3::One;
    EXPECT_LT(seen().g, 0.1f) << "out of its box";

    // A camera may draw after a probe was told to look around and before it did.
    auto* late = SceneObject::Make("Late")->Add<ReflectionProbe>();
    // It starts with the green picture, so red at the end proves that it looked around after the
    // change of mode, although the camera drew in between.
    late->Mode(ReflectionProbeMode::Custom);
    late->Picture(probe->Picture());
    EXPECT_GT(seen().g, 0.7f);
    late->Mode(ReflectionProbeMode::Baked);
    Camera::Main()->Render();
    EXPECT_GT(seen().r, 0.7f);
}

TEST(Picture, ProbesSeeWithoutALens)
{
    MirroringPlate game(grey);
    auto* probe = SceneObject::Make("Probe")->Add<ReflectionProbe>();
    probe->transform->Position({0, 0, -1});
    game.Frames();
    const Color plain = PictureGame::Mean(158, 88);

    auto* volume = SceneObject::Make("Look")->Add<PostVolume>();
    volume->Profile(Create<PostProfile>("look"));
    volume->Profile()->tonemapping = std::make_shared<Tonemapping>();
    volume->Profile()->tonemapping->mode.value = TonemappingMode::Filmic;
    // The probe looks again while the tone mapping is on. Had that got into its picture, the plate
    // would still look different once the volume is off, as nothing tells the probe to look anew.
    probe->Render();
    game.Frames();
    EXPECT_FALSE(IsColor(PictureGame::Mean(158, 88), plain)) << "the camera has one";
    volume->object->Active(false);
    game.Frames();
    EXPECT_TRUE(IsColor(PictureGame::Mean(158, 88), plain));
}

TEST(Picture, ACameraMaySeeSomeLayersLessFar)
{
    PictureGame game;
    Camera* camera = PictureGame::MakeCamera(grey);
    MeshRenderer* ball = PictureGame::MakeThing("sphere", {}, {PictureGame::Plain(red)}); // 9.5 to 10.5 away.
    const int water = ProjectSettings::Current().Layer("Water");
    // A limit of 9 on Water hides the ball there, but not on layer 0. At 9.6 its near side is
    // within reach, and a limit of 0 means none.
    for (const auto& [distance, layer, isSeen] :
        {std::tuple{9.0f, 0, true}, {9.0f, water, false}, {9.6f, water, true}, {0.0f, water, true}})
    {
        camera->layerDistances.assign(water + 1, 0);
        camera->layerDistances[water] = distance;
        ball->object->Layer(layer);
        game.Frames();
        EXPECT_TRUE(IsColor(PictureGame::Mean(158, 88), isSeen ? red : grey))
            << distance << " on layer " << layer;
    }
}

TEST(Picture, LightFallsOffWithDistanceAndAngle)
{
    PictureGame game;
    PictureGame::MakeCamera(grey);
    Environment::Current()->AmbientIntensity(0);
    Material* matte = Material::Make("Lit");
    matte->Color({0.5f, 0.5f, 0.5f, 1});
    matte->Float("_Shininess", 0);
    PictureGame::MakeThing("cube", {}, {matte})->transform->LocalScale({30, 30, 1});
    Light* light = SceneObject::Make("Light")->Add<Light>();
    light->transform->Position({0, 0, -2.5f});
    light->Range(6);

    // At the middle 2 units away: (1 - (2/6)^4)^2 / 4 of a half grey, which is 0.214 of the light.
    game.Frames();
    // From linear light to the value in the picture, by the sRGB curve: 0.214 comes out as 0.5.
    auto seen = [](float light) { return 1.055f * std::pow(light, 1 / 2.4f) - 0.055f; };
    // 0.214 * 0.9755 / 4 = 0.052, which shows as about 0.25. Pixel 230 is 4 units aside, farther
    // from the light and at a slant, so it gets less than half of that. Pixel 5 is more than 8
    // units out, and the range is 6.
    const float near = seen(0.214f * 0.9755f / 4);
    EXPECT_NEAR(PictureGame::Mean(158, 88).g, near, 0.03f);
    EXPECT_LT(PictureGame::Mean(230, 88).g, near / 2);
    EXPECT_TRUE(IsColor(PictureGame::Mean(5, 88), Color::Black)) << "beyond the range";

    light->Kind(LightKind::Directional);
    light->Intensity(0.5f);
    game.Frames();
    // A directional light has no falloff, so pixel 5 is lit now: 0.5 * 0.214 = 0.107, which shows
    // as about 0.36.
    EXPECT_NEAR(PictureGame::Mean(5, 88).g, seen(0.107f), 0.02f);
}

TEST(Picture, ALampMayShineOnSomeLayersOnly)
{
    PictureGame game;
    PictureGame::MakeCamera();
    Environment::Current()->AmbientIntensity(0);
    constexpr int actors = 8;
    for (const float x : {-1.0f, 1.0f})
        PictureGame::MakeThing("cube", {x, 0, 0}, {Material::Make("Lit")})->object->Layer(x < 0 ? actors : 0);
    Light* light = SceneObject::Make("Light")->Add<Light>();
    light->transform->Position({0, 0, -2});
    // A mask with one bit for each layer. Bit 8 alone is set, so the right cube, on layer 0, gets
    // no light.
    light->layers = {1u << actors};
    game.Frames();
    EXPECT_GT(PictureGame::Mean(142, 88).g, 0.2f);
    EXPECT_TRUE(IsColor(PictureGame::Mean(174, 88), Color::Black));
}

TEST(Picture, ThingsKeepTheirColoursInTheLightOfTheHourAndWhiteTakesALittleOfIt)
{
    // The values are used as indices into a Color, so they have to stay in the order of its
    // channels.
    enum Part
    {
        Red,
        Green,
        Blue
    };
    const Color moon{0.36f, 0.44f, 0.72f}, morning{0.66f, 0.5f, 0.35f};
    // The channel most has to be more than share times the channel least. Plain multiplication
    // wouldn't do: straw under the moon would get 0.93 * 0.36 = 0.335 red and 0.45 * 0.72 = 0.324
    // blue, a ratio of 1.03 where 1.2 is wanted. White has to lean toward the light instead.
    struct
    {
        const char* name;
        Color colour, light;
        Part most, least;
        float share;
    } const things[] = {{"yellow", {0.95f, 0.71f, 0.21f}, moon, Red, Blue, 1.8f},
        {"straw", {0.93f, 0.75f, 0.45f}, moon, Red, Blue, 1.2f},
        {"cardboard", {0.79f, 0.6f, 0.38f}, moon, Red, Blue, 1.2f},
        {"dark wood", {0.42f, 0.24f, 0.15f}, moon, Red, Blue, 1.5f},
        {"leaf", {0.3f, 0.48f, 0.2f}, moon, Green, Blue, 1.3f},
        {"white", Color::White, moon, Blue, Red, 1.1f},
        {"blue", {0.56f, 0.69f, 0.86f}, morning, Blue, Red, 1.2f},
        {"white", Color::White, morning, Red, Blue, 1.1f}};
    for (int level = 0; level < Quality::Count(); ++level)
        for (const auto& thing : things) {
            PictureGame game;
            Quality::Level(level);
            Environment& around = *Environment::Current();
            around.ambientSky = around.ambientEquator = around.ambientGround = thing.light;
            PictureGame::MakeCamera(Color::Black);
            Material* paint = Material::Make("Lit");
            paint->Color(thing.colour);
            paint->Float("_Shininess", 0);
            PictureGame::MakeThing("cube", {}, {paint})->transform->LocalScale({4, 4, 1});
            game.Frames();
            const Color seen = PictureGame::Mean(158, 88);
            EXPECT_GT(seen[thing.most], seen[thing.least] * thing.share)
                << thing.name << " is " << WebColor(seen) << " in " << WebColor(thing.light) << ", level "
                << level;
        }
}

TEST(Picture, WhiteIsWhiteToEyesThatAreUsedToTheDark)
{
    PictureGame game;
    Environment& around = *Environment::Current();
    around.ambientSky = around.ambientEquator = around.ambientGround = {0.5f, 0.53f, 0.65f};
    PictureGame::MakeCamera(Color::Black);
    Material* paint = Material::Make("Lit");
    paint->Float("_Shininess", 0);
    PictureGame::MakeThing("cube", {}, {paint})->transform->LocalScale({4, 4, 1});
    // How many times brighter the paint gets when dazzle goes from 0 to 1.5, measured in green.
    // The ambient light keeps the first reading above 0, which the division needs.
    const auto gain = [&](Color color) {
        paint->Color(color);
        std::array<float, 2> seen;
        for (const int i : {0, 1}) {
            around.dazzle = i ? 1.5f : 0;
            game.Frames();
            seen[i] = PictureGame::Mean(158, 88).g;
        }
        return seen[1] / seen[0];
    };
    // White and nearly white have to gain more than a quarter, dark paint less than a twentieth,
    // so dazzle can't just brighten the whole picture evenly.
    EXPECT_GT(gain(Color::White), 1.25f);
    EXPECT_GT(gain({0.96f, 0.92f, 0.84f}), 1.25f) << "linen";
    EXPECT_LT(gain({0.42f, 0.24f, 0.15f}), 1.05f) << "dark wood";
}

TEST(Picture, WhatTouchesAStrongLampKeepsItsColour)
{
    PictureGame game;
    PictureGame::MakeCamera(grey);
    Material* blue = Material::Make("Lit");
    blue->Color({0.35f, 0.55f, 0.75f, 1});
    PictureGame::MakeThing("cube", {}, {blue})->transform->LocalScale({30, 30, 1});
    Light* light = SceneObject::Make("Light")->Add<Light>();
    // The lamp is 0.4 units from the front at z = -0.5. One over the distance squared makes that 4
    // / 0.16 = 25 times the light. Even red, 0.35 or 0.1 in linear light, would come to 2.5, so
    // cutting off each channel at 1 would leave plain white.
    light->transform->Position({0, 0, -0.9f});
    light->Range(8);
    light->Intensity(4);
    game.Frames();
    const Color seen = PictureGame::Mean(158, 88);
    EXPECT_GT(seen.b, 0.7f);
    EXPECT_LT(seen.r, seen.b * 0.75f);
}

TEST(Picture, SkinKeepsItsColourHoweverManyLampsShineOnIt)
{
    PictureGame game;
    PictureGame::MakeCamera(grey);
    Material* skin = Material::Make("Lit");
    skin->Float("_Shininess", 0);
    skin->Color({0.95f, 0.71f, 0.58f, 1});
    PictureGame::MakeThing("cube", {}, {skin})->transform->LocalScale({30, 30, 1});
    // Both lamps are close enough to bring even the blue of the skin far above 1, and their light
    // adds up. Blue still has to stay below three quarters of red.
    for (const float side : {-0.2f, 0.2f}) {
        Light* light = SceneObject::Make("Light")->Add<Light>();
        light->transform->Position({side, 0, -0.9f});
        light->Range(8);
        light->Intensity(4);
    }
    game.Frames();
    const Color seen = PictureGame::Mean(158, 88);
    EXPECT_GT(seen.r, 0.9f);
    EXPECT_LT(seen.b, seen.r * 0.75f) << "it is as white as bone: " << WebColor(seen);
}

TEST(Picture, ABleachedMaterialCoversTheColoursOfItsMesh)
{
    const auto look = [](const char* shader, bool isBleached, Color32 mesh) {
        PictureGame game;
        PictureGame::MakeCamera(Color::Black);
        Material* teal = Material::Make(shader);
        teal->Color({0.31f, 0.5f, 0.53f, 1});
        if (isBleached)
            teal->EnableKeyword("_BLEACH");
        Mesh* painted = Create<Mesh>("painted", [&](Mesh& square) {
            square.Vertices({{-2, -2, 0}, {-2, 2, 0}, {2, 2, 0}, {2, -2, 0}});
            square.Triangles({0, 1, 2, 0, 2, 3}, 0);
            square.Colors(std::vector(4, mesh));
            square.RecomputeNormals();
        });
        PictureGame::MakeThing("cube", {}, {teal})->Get<MeshHolder>()->mesh = painted;
        game.Frames();
        return PictureGame::Mean(158, 88);
    };
    for (const char* shader : {"Toy", "Lit"}) {
        SCOPED_TRACE(shader);
        const Color32 redPaint{216, 40, 40};
        // Multiplied, teal and the red of the mesh give about 0.26 red and 0.08 blue. Bleached,
        // blue has to lead as it does in teal itself. The last check wants a white mesh to come
        // out brighter than a red one: the hue goes, the lightness stays.
        const Color mixed = look(shader, false, redPaint), covered = look(shader, true, redPaint);
        EXPECT_GT(mixed.r, mixed.b) << "brown";
        EXPECT_GT(covered.b, covered.r * 1.3f);
        EXPECT_GT(look(shader, true, {255, 255, 255}).b, covered.b) << "its pattern can still be seen";
    }
}

/// How many pixels the edge of a shadow takes from light to dark.
static int WidthOfEdge(LightKind kind, LightShadows shadows, ShadowResolution resolution, float backdrop = 0)
{
    PictureGame game;
    Quality::Level(1);
    PictureGame::MakeCamera(grey)->antialiasing = Antialiasing::None;
    Environment::Current()->AmbientIntensity(0);
    Material* matte = Material::Make("Lit");
    matte->Float("_Shininess", 0);
    PictureGame::MakeThing("cube", {0, 0, 2}, {matte})->transform->LocalScale({30, 30, 1});
    // Turned a little, so that the edge lies between the texels.
    MeshRenderer* screen = PictureGame::MakeThing("cube", {5.06f, 0, -0.5f}, {matte});
    // The left edge is at x = 0.06, near the middle of the picture. ShadowsOnly keeps the screen
    // itself out of view, where it would cover the right half.
    screen->transform->LocalScale({10, 30, 0.1f});
    screen->shadowCasting = ShadowCasting::ShadowsOnly;
    // This lies behind the wall, which fills the picture, and casts no shadow, so it can matter
    // only through the way the shadow map is laid out.
    if (backdrop > 0) {
        MeshRenderer* far = PictureGame::MakeThing("cube", {0, 0, 20}, {matte});
        far->transform->LocalScale({backdrop, backdrop, 1});
        far->shadowCasting = ShadowCasting::Off;
    }
    Light* light = SceneObject::Make("Light")->Add<Light>();
    light->transform->Position({0, 0, -4});
    light->Kind(kind);
    light->Range(20);
    // The point light loses strength over its 5.5 units to the wall: 12 / 5.5^2 is about 0.4. The
    // directional one loses nothing.
    light->Intensity(kind == LightKind::Point ? 12 : 0.7f);
    light->Shadows(shadows);
    light->shadowResolution = resolution;
    game.Frames(2);
    const float light0 = PictureGame::Mean(130, 88).g, dark = PictureGame::Mean(190, 88).g;
    // Without a shadow the loop below would count 0 columns, which would pass for a perfectly hard
    // edge.
    EXPECT_GT(light0, dark + 0.3f);
    int width = 0;
    // A column belongs to the edge if it is more than 0.04 darker than the lit side and more than
    // 0.04 lighter than the dark one.
    for (int x = 130; x < 190; ++x) {
        const float seen = PictureGame::Mean(x, 40, 1, 100).g;
        width += seen < light0 - 0.04f && seen > dark + 0.04f;
    }
    return width;
}

TEST(Picture, HardShadowsHaveHardEdgesAndFineMapsFineOnes)
{
    using enum LightShadows;
    using enum ShadowResolution;
    for (const LightKind kind : {LightKind::Directional, LightKind::Point}) {
        const int hard = WidthOfEdge(kind, Hard, High);
        EXPECT_LT(hard, WidthOfEdge(kind, Soft, High)) << ToText(kind);
        EXPECT_LT(hard, WidthOfEdge(kind, Hard, Low)) << ToText(kind);
    }
}

TEST(Picture, ABackdropFarOutLeavesTheShadowsOfTheRoomFine)
{
    using enum LightShadows;
    const int width = WidthOfEdge(LightKind::Directional, Hard, ShadowResolution::Low);
    // A map stretched over 200 units would have much larger texels, and the edge would get wider.
    EXPECT_EQ(WidthOfEdge(LightKind::Directional, Hard, ShadowResolution::Low, 200), width);
}

TEST(Picture, ARimGlowsWhereAThingBendsAwayAndNotOnAFlatSideSeenFromLowDown)
{
    PictureGame game;
    PictureGame::MakeCamera(Color::Black);
    Material* rim = Material::Make("Rim");
    rim->Color(Color::White);
    Transform* table = PictureGame::MakeThing("cube", {-3, 0, 0}, {rim})->transform;
    table->LocalScale({3, 3, 3});
    // The upper side is turned 60 degrees away from the eye and is 3 * cos(60) = 1.5 units or 27
    // pixels high. A glow that went by the angle alone would light it up.
    table->Rotation(Quat::Euler({60, 0, 0}));
    PictureGame::MakeThing("sphere", {3, 0, 0}, {rim})->transform->LocalScale({1.5f, 1.5f, 1.5f});
    game.Frames();
    EXPECT_LT(PictureGame::Mean(104, 64).g, 0.02f) << "the upper side, 27 pixels high";
    // The radius is 13.5 pixels around column 214, so these columns lie just inside the edge.
    EXPECT_GT(PictureGame::Mean(225, 88, 2, 2).g, 0.1f) << "the edge of the ball";
    EXPECT_LT(PictureGame::Mean(212, 88).g, 0.05f) << "its middle";
}

TEST(Picture, AWholeParticleIsSeenAsFarAsItsMiddleIs)
{
    for (int level = 0; level < Quality::Count(); ++level)
        for (const bool isWhole : {false, true})
            for (const float x : {-0.5f, 0.5f}) {
                PictureGame game(R"(
- name: Spark
  components:
  - ParticleSystem: {loop: false, lifetime: [9, 9], speed: [0, 0], size: [2, 2], shape: {radius: 0.001}, emission: {overTime: [0, 0]}}
  - ParticleRenderer
)");
                Quality::Level(level);
                PictureGame::MakeCamera(Color::Black);
                // It ends at the middle of the picture.
                PictureGame::MakeThing("cube", {-2, 0, -2}, {PictureGame::Plain(blue)})
                    ->transform->LocalScale({4, 4, 1});
                Material* paint = Material::Make("Particle");
                paint->Color(red);
                paint->Float("_Whole", isWhole);
                auto* spark = TestGame::Get<ParticleSystem>("Spark");
                spark->Get<Renderer>()->materials = {paint};
                // The particle is 2 units wide and reaches from -1.5 to 0.5 or from -0.5 to 1.5,
                // so both readings lie on it either way. The place is set before Emit, so that it
                // starts there.
                spark->transform->Position({x, 0, 0});
                spark->Emit(1);
                game.Frames(2);
                // Without _Whole the cube hides just the part behind it. With _Whole the middle
                // decides for the rest: at x = 0.5 it is clear, and the particle shows even where
                // the cube is nearer; at -0.5 it is hidden, and nothing is left beside the cube
                // either.
                const bool isMiddleSeen = x > 0;
                EXPECT_TRUE(IsColor(PictureGame::Mean(152, 88), isWhole && isMiddleSeen ? red : blue))
                    << "before the cube, " << x << ", " << isWhole << ", level " << level;
                EXPECT_TRUE(
                    IsColor(PictureGame::Mean(164, 88), isWhole && !isMiddleSeen ? Color::Black : red))
                    << "beside it, " << x << ", " << isWhole << ", level " << level;
            }
}

TEST(Picture, AParticleFadesTowardWhatItTouches)
{
    PictureGame game(R"(
- name: Ray
  components:
  - ParticleSystem: {loop: false, lifetime: [9, 9], speed: [0, 0], size: [2, 2], shape: {radius: 0.001}, emission: {overTime: [0, 0]}}
  - ParticleRenderer
)");
    PictureGame::MakeCamera(Color::Black);
    PictureGame::MakeThing("cube", {0, 0, 1}, {PictureGame::Plain(blue)})->transform->LocalScale({6, 6, 1});
    Material* paint = Material::Make("Particle");
    paint->Color(red);
    auto* ray = TestGame::Get<ParticleSystem>("Ray");
    ray->Get<Renderer>()->materials = {paint};
    ray->transform->Position({0, 0, 0.4f});
    ray->Emit(1);
    // The particle is at z = 0.4 and the front of the cube at 0.5, so the gap is 0.1. The share
    // that shows is the gap over the distance, at most 1: 0.1 / 0.2 = 0.5 and 0.1 / 5 = 0.02. A
    // distance of 0 means no fading.
    for (const auto& [distance, seen] : {std::pair{0.0f, 1.0f}, {0.05f, 1}, {0.2f, 0.5f}, {5, 0}}) {
        paint->Float("_FadeDistance", distance);
        game.Frames(2);
        EXPECT_NEAR(PictureGame::Mean(158, 88).r, red.r * seen, 0.05f) << distance;
    }
}

TEST(Picture, WhatIsBrighterThanWhiteStaysSoBehindDarkGlass)
{
    PictureGame game;
    PictureGame::MakeCamera(blue);
    PictureGame::MakeThing("cube", {}, {PictureGame::Plain({4, 0, 0, 1})})->transform->LocalScale({6, 6, 1});
    Material* glass = PictureGame::Plain({0, 0, 0, 0.75f});
    glass->blend = Blend::Alpha;
    glass->RenderQueue(3000);
    PictureGame::MakeThing("cube", {0, 0, -2}, {glass})->transform->LocalScale({6, 6, 1});
    // The glass lets a quarter through. With hdr the red stays at 4 until then and gives 1;
    // otherwise it is cut to 1 first and gives 0.25. Level 0 cuts it even with hdr on.
    for (const auto& [level, hdr, red] : {std::tuple{2, true, 1.0f}, {2, false, 0.25f}, {0, true, 0.25f}}) {
        RenderSettings::Current()->hdr = hdr;
        Quality::Level(level);
        game.Frames();
        EXPECT_NEAR(PictureGame::Mean(158, 88).r, red, 0.02f) << level << hdr;
    }
}

TEST(Picture, WhatFadesBeforeAllElseHidesItsInside)
{
    PictureGame game;
    PictureGame::MakeCamera(blue);
    Material* inside = PictureGame::Plain({0, 1, 0, 0.5f});
    Material* wardrobe = PictureGame::Plain({1, 0, 0, 0.5f});
    PictureGame::MakeThing("cube", {0, 0, -1}, {inside});
    PictureGame::MakeThing("cube", {0, 0, 1}, {wardrobe})->transform->LocalScale({6, 6, 8});
    for (const auto& [queue, seen] :
        {std::pair{3000, Color{0.25f, 0.5f, 0.25f, 1}}, {2900, {0.5f, 0, 0.5f, 1}}}) {
        // The wardrobe reaches from z = -3 to 5 and encloses the small cube. In queue 3000 both
        // are blended, the wardrobe first: (0.5, 0, 0.5), then half green over it, (0.25, 0.5,
        // 0.25). In queue 2900 the front of the wardrobe hides the cube, so the first step is the
        // result.
        for (Material* material : {inside, wardrobe}) {
            material->blend = Blend::Alpha;
            material->RenderQueue(queue);
        }
        game.Frames();
        EXPECT_TRUE(IsColor(PictureGame::Mean(158, 88), seen)) << queue;
    }
    // Also what is drawn first, as it is farther away.
    PictureGame::MakeThing("cube", {0, 0, -4}, {inside})->transform->LocalScale({6, 6, 0.1f});
    // The green plate is now the nearest of all. Half green over blue is (0, 0.5, 0.5) without
    // red, so neither this plate nor the wardrobe may leave a trace behind it.
    PictureGame::MakeThing("cube", {0, 0, -3.5f}, {wardrobe})->transform->LocalScale({1, 1, 0.1f});
    game.Frames();
    EXPECT_TRUE(IsColor(PictureGame::Mean(158, 88), {0, 0.5f, 0.5f, 1}));
}

TEST(Picture, AFlareAddsItsLightBeforeWhatShines)
{
    PictureGame game;
    PictureGame::MakeCamera(blue);
    PictureGame::MakeThing("cube", {}, {PictureGame::Plain({0, 0.5f, 0, 1})});
    LensFlare* flare = SceneObject::Make("Flare")->Add<LensFlare>();
    flare->transform->Eulers({0, 90, 0}); // It faces the camera all the same.
    // One pixel at 0.25 pixels a unit is 4 units wide, so it covers columns 124 to 196. It adds
    // 0.5 red to the cube at 158, although it stands in the middle of that, and to the background
    // at 180.
    flare->Sprite(Sprite::Make(Texture2D::Make(Image{1, 1, 3, {255, 255, 255}}), {}, {}, 0.25f));
    flare->Color({0.5f, 0, 0, 1});
    game.Frames();
    EXPECT_TRUE(IsColor(PictureGame::Mean(158, 88), {0.5f, 0.5f, 0, 1}));
    EXPECT_TRUE(IsColor(PictureGame::Mean(180, 88), {0.5f, 0, 1, 1}));
    EXPECT_TRUE(IsColor(PictureGame::Mean(210, 88), blue));
}

TEST(Picture, MapsThatAreNewLeaveTheMainPictureAlone)
{
    PictureGame game;
    PictureGame::MakeCamera(grey);
    Material* material = Material::Make("Toy");
    material->MainTexture(Texture2D::Make(Image{1, 1, 3, {255, 0, 0}}));
    // Both textures are new, so the first frame has to bring them in besides drawing the picture.
    // The second finds them there and serves as the measure.
    material->Texture("_EmissionMap", Texture2D::Make(Image{1, 1, 3, {0, 255, 0}}));
    PictureGame::MakeThing("cube", {}, {material})->transform->LocalScale({4, 4, 4});
    game.Frames();
    const Color first = PictureGame::Mean(158, 88);
    game.Frames();
    EXPECT_TRUE(IsColor(first, PictureGame::Mean(158, 88)));
    EXPECT_GT(first.r, first.b);
}

TEST(Picture, DamagedThingsAreNamedAndReplaced)
{
    PictureGame game;
    const std::string folder = Files::Join(Files::DataFolder(), "content");
    Files::WriteText(Files::Join(folder, "bad.png"), "no picture at all");
    Files::WriteText(Files::Join(folder, "shaders/vertex.glsl"), "this is no shader");
    Files::WriteText(Files::Join(folder, "shaders/Unlit.glsl"), "neither is this");
    Assets::ContentFolder(folder);

    LogRecorder log;
    auto* picture = static_cast<Texture2D*>(Assets::Find("bad", TypeOf<Texture2D>()));
    // A damaged file still has to give a texture and not null.
    ASSERT_TRUE(picture);
    PictureGame::MakeCamera(grey);
    PictureGame::MakeThing("cube", {}, {PictureGame::Plain(green)})->transform->LocalScale({4, 4, 4});
    game.Frames();
    EXPECT_TRUE(IsColor(PictureGame::Mean(158, 88), Color::Magenta));
    EXPECT_TRUE(log.Contains("bad.png"));
    EXPECT_TRUE(log.Contains("vertex.glsl"));
    Assets::ContentFolder("");
}

// Without any graphics the game can't tell the difference.
TEST(Picture, NothingIsBlackAndOfTheRightSize)
{
    // Rendering::Begin isn't called here, unlike in PictureGame. Visibility has to be worked out
    // all the same: the second cube, at z = -20, is behind the camera.
    TestGame game("", PictureGame::Small());
    PictureGame::MakeCamera(red);
    MeshRenderer* seen = PictureGame::MakeThing("cube", {}, {PictureGame::Plain(green)});
    MeshRenderer* unseen = PictureGame::MakeThing("cube", {0, 0, -20}, {PictureGame::Plain(green)});
    game.Frames();
    EXPECT_TRUE(seen->IsVisible());
    EXPECT_FALSE(unseen->IsVisible());
    const Image image = Rendering::Read(nullptr, 0, 0, 20, 10);
    ASSERT_EQ(image.pixels.size(), 800u);
    EXPECT_EQ(image.pixels[0], 0);
    EXPECT_EQ(image.pixels[3], 255);
}

}

TEST(Picture, SmallThingsHaveFewerTrianglesAndKeepTheirOutline)
{
    PictureGame game;
    PictureGame::MakeCamera(grey);
    MeshRenderer* ball = PictureGame::MakeThing("sphere", {}, {PictureGame::Plain(red)});
    ball->Get<MeshHolder>()->mesh = MeshShapes::Capsule(0.5f, 1, 96);    // Of 9,000 triangles.
    for (const auto& [radius, most] : {std::pair{36, 1000}, {8, 550}}) { // In pixels.
        // At scale 1 the ball has a radius of 0.5 units or 9 pixels, so 36 pixels need a scale of
        // 4.
        ball->transform->LocalScale(Vec3::One * (static_cast<float>(radius) / 9));
        game.Frames();
        EXPECT_LT(Rendering::LastFrame().triangles, most);
        // Looks just inside the edge on the right and at the top, then just outside on the right,
        // so the outline may neither shrink nor swell noticeably.
        EXPECT_TRUE(IsColor(PictureGame::Mean(160 + radius - 2, 90, 1, 1), red));
        EXPECT_TRUE(IsColor(PictureGame::Mean(160, 90 - radius + 1, 1, 1), red));
        EXPECT_TRUE(IsColor(PictureGame::Mean(160 + radius + 1, 90, 1, 1), grey));
    }
}

TEST(Picture, NothingIsSeenBetweenTheStripesOfSmallThings)
{
    PictureGame game;
    Quality::Level(2);
    Camera* camera = PictureGame::MakeCamera();
    const Mesh* whole = MeshShapes::Capsule(0.5f, 1, 48);
    std::array<std::vector<int>, 2> stripes;
    for (size_t i = 0; i < whole->Triangles().size(); i += 3) {
        const std::span triangle = std::span(whole->Triangles()).subspan(i, 3);
        Vec3 middle;
        for (const int corner : triangle)
            middle += whole->Vertices()[corner] / 3;
        // The angle around the vertical axis becomes a number from 0 to 8, so eight sectors of 45
        // degrees go to the two stripes in turn: 60 degrees gives (1/3 + 1) * 4 = 5.3, hence
        // stripe 1.
        const int stripe = static_cast<int>((std::atan2(middle.x, middle.z) / Pi + 1) * 4) % 2;
        stripes[stripe].insert(stripes[stripe].end(), triangle.begin(), triangle.end());
    }
    std::vector<MeshRenderer*> things;
    for (const std::vector<int>& stripe : stripes) {
        auto* mesh = Create<Mesh>();
        // Both meshes keep the vertices and normals of the whole ball, so their corners match
        // along the seams. If an edge there were simplified differently in the two, a gap would
        // open.
        mesh->Vertices(whole->Vertices());
        mesh->Normals(whole->Normals());
        mesh->Triangles(stripe);
        things.push_back(PictureGame::MakeThing("sphere", {}, {PictureGame::Plain(red)}));
        things.back()->Get<MeshHolder>()->mesh = mesh;
        things.back()->transform->LocalScale(Vec3::One * 4);
    }
    int open = 0;
    for (int turn = 0; turn < 360; turn += 20) {
        for (const MeshRenderer* thing : things)
            thing->transform->Rotation(Quat::Euler(float(turn), float(turn) * 2, 0));
        std::array<Image, 2> seen;
        for (const int i : {0, 1}) {
            camera->background = i ? blue : Color::Black;
            game.Frames();
            // The ball has a radius of 36 pixels and the corners of this square are about 28 from
            // the middle, so the ball should cover all of it.
            seen[i] = Rendering::Read(nullptr, 140, 70, 40, 40);
        }
        // Goes through the blue bytes. The two pictures differ just in their background, so blue
        // that rises by more than 8 has come through a gap.
        for (size_t i = 2; i < seen[0].pixels.size(); i += 4)
            open += seen[1].pixels[i] > seen[0].pixels[i] + 8;
    }
    EXPECT_EQ(open, 0);
}

TEST(Picture, WarmingUpTheShadersLeavesNoTrace)
{
    for (const int level : {0, 2}) {
        std::vector<Image> pictures;
        for (const bool warmsUp : {false, true}) {
            PictureGame game;
            const LogRecorder log;
            Rendering::warmsUpShaders = warmsUp;
            Quality::Level(level);
            PictureGame::MakeCamera(grey);
            PictureGame::MakeThing("sphere", {}, {Material::Make("Lit")})->transform->LocalScale({4, 4, 4});
            game.Frames();
            pictures.push_back(Rendering::Read(nullptr, 0, 0, 320, 180));
            EXPECT_TRUE(log.Lines().empty());
        }
        EXPECT_TRUE(pictures[0].pixels == pictures[1].pixels) << "level " << level;
    }
}

// These are outside the test because gl::LinkProgram is a plain function pointer, and a lambda can
// turn into one only without captures.
int linked = 0;
decltype(gl::LinkProgram) link = nullptr;

TEST(Picture, WhatIsSeenLaterIsDrawnWithShadersThatAreThere)
{
    PictureGame game;
    Rendering::warmsUpShaders = true;
    PictureGame::MakeCamera(grey);
    PictureGame::MakeThing("sphere", {}, {Material::Make("Lit")});
    game.Frames();
    linked = 0;
    // Puts the counter in place and keeps the real function, which the counter still calls, so a
    // program that is needed after all gets linked and counted.
    link = std::exchange(gl::LinkProgram, [](GLuint program) {
        ++linked;
        link(program);
    });
    const struct
    {
        const char* shader;
        Blend blend;
        int queue;
    } kinds[] = {{"Lit", Blend::Alpha, 2900}, {"Unlit", Blend::Alpha, -1}, {"Decal", Blend::Additive, -1}};
    for (const auto& [shader, blend, queue] : kinds) {
        Material* material = Material::Make(shader);
        material->blend = blend;
        material->RenderQueue(queue);
        PictureGame::MakeThing("cube", {}, {material});
        game.Frames();
        EXPECT_EQ(linked, 0) << shader;
    }
    // The pointer outlives the test, so the real function has to go back. The checks above use
    // EXPECT, which doesn't leave the test early, so a failed one doesn't skip this.
    gl::LinkProgram = link;
}

}
