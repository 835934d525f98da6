/*
 * Checks components that steer cameras: copying one camera to another, fading between two, keeping
 * the picture within a range of shapes, and setting smoothing and depth textures. Most tests find
 * their camera by name and compare its properties after some frames, as the components do their
 * work while frames pass. The screen's size, the editor flag and the drawing of debug lines are
 * global, so the tests set them directly.
 */
#include "engine/core/Send.h"
#include "engine/rendering/DebugLines.h"
#include "engine/system/App.h"
#include "engine/system/Screen.h"
#include "framework/scene/cameras/CameraCopier.h"
#include "framework/values/NumberBehaviour.h"
#include "tests/support/TestGame.h"

using namespace framework;

TEST(CameraCopier, PassesFromOneCameraToTheNext)
{
    TestGame game(R"(
- {name: Near, id: near, position: [1, 0, 0], components: [Camera: {fieldOfView: 40}]}
- {name: Far, id: far, position: [5, 0, 0], components: [Camera: {fieldOfView: 80}]}
- {name: Eye, id: eye, components: [Camera, CameraCopier: {sourceCamera: $near/Camera}]}
- {name: Change, active: false, components: [CameraCopierSourceChanger: {
    cameraPropertiesCopier: $eye/CameraCopier, sourceSetting: {sourceCamera: $far/Camera, time: 0.5}}]}
)");
    game.Frames(2);
    const Transform& eye = *game.Find("Eye")->transform;
    auto* camera = game.Get<Camera>("Eye");
    EXPECT_EQ(eye.Position(), Vec3(1, 0, 0));
    EXPECT_EQ(camera->FieldOfView(), 40);
    game.Find("Change")->Active(true);
    // Fifteen frames are about a quarter of a second, half of the change. Halfway between the
    // cameras lie x = (1 + 5) / 2 = 3 and a field of view of (40 + 80) / 2 = 60.
    game.Frames(15);
    EXPECT_NEAR(eye.Position().x, 3, 0.4f);
    EXPECT_NEAR(camera->FieldOfView(), 60, 4);
    game.Frames(20);
    EXPECT_EQ(game.Get<CameraCopier>("Eye")->SourceCamera(), game.Get<Camera>("Far"));
    // Moving the new source after the change is over shows that it is still followed, and without
    // any smoothing left.
    game.Find("Far")->transform->Position({6, 0, 0});
    game.Frames();
    EXPECT_EQ(eye.Position(), Vec3(6, 0, 0));
}

TEST(CameraCopier, ShowsThroughTheMainCameraWhatItsSourceSees)
{
    TestGame game(R"(
- {name: Eye, tag: Main Camera, components: [Camera]}
- {name: Far, id: far, active: false, components: [Camera: {fieldOfView: 80}]}
- {name: Copier, components: [CameraCopier: {sourceCamera: $far/Camera}]}
)");
    game.Frames(2);
    // Copier has no camera of its own, so the one tagged as main is changed. The source may be
    // inactive and is still read.
    EXPECT_EQ(game.Get<Camera>("Eye")->FieldOfView(), 80);
}

TEST(CameraCrossFade, EndsWithTheOtherCamera)
{
    TestGame game(R"(
- {name: Old, id: old, components: [Camera]}
- {name: New, id: new, active: false, components: [Camera]}
- {name: Fade, components: [CameraCrossFade: {sourceCamera: $old/Camera, targetCamera: $new/Camera, time: 0.2}]}
)");
    // Five frames fall inside the 0.2 seconds of the fade: the old camera draws into a texture,
    // the new one is active already, and an image lies over it.
    game.Frames(5);
    auto* old = game.Get<Camera>("Old");
    EXPECT_TRUE(old->Target());
    EXPECT_TRUE(game.Find("New")->Active());
    EXPECT_TRUE(game.Find("CameraCrossFade Image"));
    game.Frames(15);
    // Once the time is up, the old camera must have lost its texture, or it would keep drawing
    // there when used again.
    EXPECT_FALSE(old->Target());
    EXPECT_FALSE(old->Enabled());
    EXPECT_FALSE(game.Find("CameraCrossFade Image"));
}

TEST(ConstraintCameraAspectRatio, LeavesBarsWhereTheScreenIsTooWide)
{
    TestGame game("- {name: Eye, tag: Main Camera, components: [Camera, ConstraintCameraAspectRatio, "
                  "CameraNumberSync]}\n");
    EXPECT_EQ(game.Get<NumberBehaviour>("Eye")->ValueAsFloat(), 60);
    struct Case
    {
        int width, height;
        Rect viewport;
    };
    // The shape may range from 1.6 to 2. At 1600 by 1200, 1.33 is too narrow, so 1000 of 1200
    // lines are used, with bars of 100 / 1200 = 1/12 above and below. At 2100 by 900, 2.33 is too
    // wide, so 1800 of 2100 columns are used, with bars of 150 / 2100 = 1/14 at the sides. At 1600
    // by 1000 the picture fills the screen.
    for (const Case& each : {Case{1600, 1200, {0, 1 / 12.0f, 1, 10 / 12.0f}},
             {2100, 900, {1 / 14.0f, 0, 12 / 14.0f, 1}}, {1600, 1000, {0, 0, 1, 1}}})
    {
        ScreenFacts facts = Screen::Facts();
        facts.width = each.width;
        facts.height = each.height;
        Screen::Facts(facts);
        game.Frames();
        const Rect shown = game.Get<Camera>("Eye")->Viewport();
        EXPECT_NEAR(shown.x, each.viewport.x, 1e-4f);
        EXPECT_NEAR(shown.y, each.viewport.y, 1e-4f);
        EXPECT_NEAR(shown.width, each.viewport.width, 1e-4f);
        EXPECT_NEAR(shown.height, each.viewport.height, 1e-4f);
    }
}

TEST(CameraAgent, TellsTheMainCameraHowItSmoothsEdges)
{
    TestGame game(R"(
- {name: Eye, tag: Main Camera, components: [Camera, ForceCameraDepthTextureMode: {depth: false}]}
- {name: Other, components: [Camera]}
- {name: Agent, components: [CameraAgent]}
)");
    auto* eye = game.Get<Camera>("Eye");
    Send(game.Find("Agent"), "SetAntialiasingToSMAA");
    Send(game.Find("Agent"), "SetAntialiasingQuality", 1);
    EXPECT_EQ(eye->antialiasing, Antialiasing::Smaa);
    EXPECT_EQ(eye->antialiasingQuality, AntialiasingQuality::Medium);
    game.Frames();
    // With depth switched off in the scene only the normals flag is left, and the camera without
    // the component has none.
    EXPECT_EQ(eye->depthTextures, Camera::DepthNormals);
    EXPECT_EQ(game.Get<Camera>("Other")->depthTextures, 0);

    // An inactive main camera is not found. The agent then logs the number of the mode it was
    // asked for, 0 for none.
    eye->object->Active(false);
    LogRecorder log;
    Send(game.Find("Agent"), "SetAntialiasingToNone");
    EXPECT_TRUE(log.Contains("Failed to SetAntialiasing to 0 for failing to get Camera from camera"));
}

TEST(CameraDevGuideLines, AreForAuthorsOnly)
{
    // Either flag alone keeps the component, which makes the count one higher. The case with both
    // off must stay last, as it leaves the debug lines switched off for later tests.
    for (const auto& [isEditor, isViewOpen] : {std::pair{true, false}, {false, true}, {false, false}}) {
        TestGame game("- {name: Eye, components: [Camera, CameraDevGuideLines: {guideLineType: Cross}]}\n");
        App::IsEditor(isEditor);
        DebugLines::areShown = isViewOpen;
        game.Frames(2);
        EXPECT_EQ(game.Find("Eye")->Components().size(), isEditor || isViewOpen ? 3u : 2u);
        App::IsEditor(false);
    }
}
