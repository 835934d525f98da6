/*
 * Checks how camera rigs are blended into one view by weight and priority. Two rigs that return
 * plain stored values feed one blender beside a Camera, so an expected yaw can be worked out by
 * hand. Weights are set before frames run, since the blender follows its rigs frame by frame; then
 * the blender, the camera's transform or the viewport is read.
 */
#include "game/camera/CameraRigsBlender.h"
#include "tests/support/TestGame.h"

using namespace game;

namespace {

/// Wants what it is told.
class StillRig : public CameraRig
{
public:
    float yaw = 0, pitch = 0, distance = 10;
    Vec3 focus;
    Vec2 focusOnScreen{0.5f, 0.5f};

    float Yaw() const override { return yaw; }
    float Pitch() const override { return pitch; }
    float Distance() const override { return distance; }
    Vec3 FocusPosition() const override { return focus; }
    float FieldOfView() const override { return 25; }
    Vec2 ViewportFocusPoint() const override { return focusOnScreen; }

    DESCRIBE(StillRig, CameraRig, (yaw, pitch, distance, focus, focusOnScreen))
};

const char* const stillRigs = R"(
- {name: a, id: a, components: [StillRig: {yaw: 20, focus: [1, 0, 0]}]}
- {name: b, id: b, components: [StillRig: {yaw: 40, focus: [3, 0, 0]}]}
- name: eye
  id: eye
  tag: Main Camera
  components:
  - Camera
  - CameraRigsBlender: {targetCamera: $eye/Camera, cameraRigs: [$b/StillRig, $a/StillRig]}
)";

}

TEST(CameraRigsBlender, BlendsLayerUponLayer)
{
    struct Case
    {
        const char* what;
        float weightA, weightB;
        int priorityB, frames;
        float yaw;
        int count;
    };
    // Within one layer weights are shares: 0.25 of 20 and 0.75 of 40 make 35, and 0.8 beside 0.8
    // counts as half each, 30. A higher layer goes over the one below, so half of 40 over 20 is
    // 30. A sum below 1 covers only that part of the way per frame: 0.3 towards 20 gives 6, then
    // 10.2.
    for (const Case& c : {
             Case{"one alone, at once", 1, 0, 0, 1, 20, 1},
             Case{"half of a layer above", 1, 0.5f, 5, 1, 30, 2},
             Case{"a whole layer above", 1, 1, 5, 1, 40, 2},
             Case{"shares of one layer", 0.25f, 0.75f, 0, 1, 35, 2},
             Case{"too much of both", 0.8f, 0.8f, 0, 1, 30, 2},
             Case{"too little closes in frame by frame", 0.3f, 0, 0, 2, 20 * (1 - 0.7f * 0.7f), 1},
             Case{"nobody", 0, 0, 0, 1, 0, 0},
         })
    {
        TestGame game(stillRigs);
        game.Get<StillRig>("a")->Weight(c.weightA);
        game.Get<StillRig>("b")->Weight(c.weightB);
        game.Get<StillRig>("b")->Priority(c.priorityB);
        game.Frames(c.frames);
        const auto* blender = game.Get<CameraRigsBlender>("eye");
        EXPECT_NEAR(blender->Yaw(), c.yaw, 0.001f) << c.what;
        EXPECT_EQ(blender->BlendedRigsCount(), c.count) << c.what;
        EXPECT_NEAR(game.Find("eye")->transform->Eulers().y, c.yaw, 0.01f) << c.what;
    }
}

TEST(CameraRigsBlender, ShowsTheFocusWhereItIsWanted)
{
    TestGame game(stillRigs);
    auto* rig = game.Get<StillRig>("a");
    // Rig b would otherwise pull the focus toward its own x of 3.
    Destroy(game.Find("b"));
    rig->pitch = 30;
    rig->focusOnScreen = {0.75f, 0.4f};
    game.Frames(2);
    const Vec3 seen = Camera::Main()->WorldToViewport(rig->focus);
    EXPECT_NEAR(seen.x, 0.75f, 0.001f);
    EXPECT_NEAR(seen.y, 0.4f, 0.001f);
    EXPECT_NEAR(seen.z, 10, 0.001f);
    EXPECT_LT(Distance(rig->TransformPoint(rig->InverseTransformPoint({1, 2, 3})), {1, 2, 3}), 0.0001f);
}

TEST(CameraRigsBlender, FadesRigsInAndOut)
{
    TestGame game(stillRigs);
    game.Frames();
    auto* blender = game.Get<CameraRigsBlender>("eye");
    auto* rig = game.Get<StillRig>("b");
    blender->StartRoutine("Out", blender->TweenRig(rig, 0, 0.5f, EaseType::linear));
    // The half-second fade lasts about 30 frames: 15 reach its middle, and 20 more go past its
    // end.
    game.Frames(15);
    EXPECT_NEAR(rig->Weight(), 0.5f, 0.05f);
    game.Frames(20);
    EXPECT_EQ(rig->Weight(), 0);
    EXPECT_FALSE(blender->ContainsRig(rig));
    blender->StartRoutine("In", blender->TweenRig(rig, 1, 0.5f, EaseType::linear));
    // No frame has run since the start, so the routine has to add the rig in its very first step.
    EXPECT_TRUE(blender->ContainsRig(rig));
    game.Frames(5);
    // The rig goes while its fade is still running, and the blender must be left with a alone.
    Destroy(rig->object);
    game.Frames(5);
    EXPECT_EQ(blender->cameraRigs.size(), 1u);
}
