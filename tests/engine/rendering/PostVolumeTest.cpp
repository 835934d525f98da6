/*
 * Draws a white cube on a dark ground and reads the brightness of spots in and beside it to tell
 * what a profile's effects do to the picture. The picture tests change the profile or the volume
 * first and run frames after, as the spots show what was drawn last. Another test reads the
 * blended look without running a frame, and the last one checks that a camera's callbacks run
 * around its drawing.
 */
#include "engine/rendering/PostVolume.h"
#include "tests/engine/rendering/PictureGame.h"

namespace engine {
namespace {

/// A white cube, 72 pixels wide, in the dark.
struct PostGame : PictureGame
{
    PostProfile* profile = Create<PostProfile>("look");
    PostVolume* volume = nullptr;

    PostGame()
    {
        // At level 0 the effects don't show, so the tests need a higher one to start from.
        Quality::Level(1);
        MakeCamera({0.1f, 0.1f, 0.1f, 1});
        MakeThing("cube", {}, {Plain(Color::White)})->transform->LocalScale({4, 4, 1});
        volume = SceneObject::Make("Look")->Add<PostVolume>();
        volume->Profile(profile);
    }
    /// How bright the picture is so many pixels to the right of the middle.
    float At(int distance) { return Mean(158 + distance, 88).g; }
};

TEST(PostVolume, EachEffectChangesThePictureAboveTheLowestQuality)
{
    PostGame game;
    game.Frames();
    // The cube ends 36 pixels from the middle, so this spot lies 4 pixels outside and reads the
    // background's 0.1 until something spreads or widens the cube.
    const float edge = 36 + 4;
    EXPECT_NEAR(game.At(edge), 0.1f, 0.02f) << "an empty profile changes nothing";

    game.profile->bloom = std::make_shared<Bloom>();
    game.profile->bloom->intensity.value = 1;
    game.Frames();
    EXPECT_GT(game.At(edge), 0.2f);
    EXPECT_NEAR(game.At(0), 1, 0.01f);
    // The value stays 1, but one that isn't used counts for nothing.
    game.profile->bloom->intensity.isUsed = false;
    game.Frames();
    EXPECT_NEAR(game.At(edge), 0.1f, 0.02f);

    game.profile->lensDistortion = std::make_shared<LensDistortion>();
    game.profile->lensDistortion->x.value = 1;
    game.Frames();
    EXPECT_NEAR(game.At(edge), 1, 0.02f) << "the middle is wider";
    EXPECT_NEAR(PictureGame::Mean(158, 88 - edge).g, 0.1f, 0.02f) << "and not higher";
    game.volume->object->Active(false);
    game.Frames();
    EXPECT_NEAR(game.At(edge), 0.1f, 0.02f);

    game.volume->object->Active(true);
    Quality::Level(0);
    game.Frames();
    EXPECT_NEAR(game.At(edge), 0.1f, 0.02f);
}

TEST(PostVolume, BlursOnlyWhatIsFar)
{
    PostGame game;
    game.profile->depthOfField = std::make_shared<DepthOfField>();
    DepthOfField& focus = *game.profile->depthOfField;
    focus.mode.value = FocusMode::Gaussian;
    focus.radius.value = 8;
    // The cube's front is 9.5 units away.
    auto sharpness = [&] {
        game.Frames();
        return game.At(30) - game.At(42);
    };
    focus.start.value = 20, focus.end.value = 30;
    EXPECT_GT(sharpness(), 0.8f);
    // Now 9.5 lies beyond the end of the range, where the blur is full; before, it lay short of
    // the start.
    focus.start.value = 5, focus.end.value = 9;
    EXPECT_LT(sharpness(), 0.7f);
    game.volume->Weight(0);
    EXPECT_GT(sharpness(), 0.8f);
}

TEST(PostVolume, ItsOwnProfileChangesAlone)
{
    PostGame game;
    game.profile->bloom = std::make_shared<Bloom>();
    PostProfile* own = game.volume->OwnProfile();
    ASSERT_TRUE(own && own->bloom);
    own->bloom->intensity.value = 2;
    // The copy has a bloom of its own, so writing to it leaves the shared one at its default.
    EXPECT_EQ(game.profile->bloom->intensity.value, 0);
    EXPECT_EQ(PostVolume::Look().bloom, 2);
}

TEST(Camera, TellsBeforeAndAfterItDraws)
{
    TestGame game("", PictureGame::Small());
    Camera* camera = PictureGame::MakeCamera();
    // This is behind the camera, so only the move in the callback below can bring it into view.
    MeshRenderer* thing = PictureGame::MakeThing("cube", {0, 0, -20}, {});
    int draws = 0;
    const EventToken before = Camera::BeforeDrawing.Add([&](Camera* drawing) {
        EXPECT_EQ(drawing, camera);
        thing->transform->Position({});
    });
    const EventToken after = Camera::AfterDrawing.Add([&](Camera*) { ++draws; });
    game.Frames();
    EXPECT_EQ(draws, 1);
    EXPECT_TRUE(thing->IsVisible()) << "it came into sight just in time";
}

}
}
