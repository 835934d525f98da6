/*
 * Checks a camera's conversions between world, viewport, screen and local space, its field of
 * view, and which camera counts as the main one.
 */
#include "tests/engine/rendering/PictureGame.h"

namespace engine {
namespace {

TEST(Camera, PointsComeBack)
{
    TestGame game("", PictureGame::Small());
    Camera* camera = SceneObject::Make("Camera")->Add<Camera>();
    camera->Enabled(false);
    camera->transform->PositionAndRotation({1, 2, 3}, Quat::Euler(20, 130, 5));

    const Vec3 points[] = {{1, 2, 13}, {4, 0, -7}, {-50, 30, 2}};
    auto check = [&](const char* what) {
        for (Vec3 point : points) {
            EXPECT_LT(Distance(camera->ViewportToWorld(camera->WorldToViewport(point)), point), 1e-3f)
                << what;
            EXPECT_LT(Distance(camera->ScreenToWorld(camera->WorldToScreen(point)), point), 1e-3f) << what;
            EXPECT_LT(Distance(camera->LocalToWorld(camera->WorldToLocal(point)), point), 1e-3f) << what;
        }
    };
    // The settings pile up: the last check is orthographic and still draws to the texture.
    check("whole screen");
    camera->Viewport({0, 0.25f, 1, 0.5f});
    check("letterbox");
    // Half the height of a 320 x 180 screen leaves 320 x 90.
    EXPECT_FLOAT_EQ(camera->Aspect(), 320.0f / 90);
    camera->Viewport({0, 0, 1, 1});
    camera->Target(RenderTexture::Make(100, 50));
    check("texture");
    EXPECT_FLOAT_EQ(camera->Aspect(), 2);
    camera->IsOrthographic(true);
    check("flat");
}

TEST(Camera, SeesWhatTheFieldOfViewSays)
{
    TestGame game("", PictureGame::Small());
    Camera* camera = SceneObject::Make("Camera")->Add<Camera>();
    // At distance 10 half the height is 10 * tan(30°) = 5.7735, a vertical field of 60 degrees;
    // the width follows from 16 / 9.
    EXPECT_NEAR(camera->ViewportToWorld({0.5f, 1, 10}).y, 5.7735f, 1e-4f);
    EXPECT_NEAR(camera->ViewportToWorld({1, 0.5f, 10}).x, 5.7735f * 16 / 9, 1e-4f);
    const Vec3 behind = camera->WorldToViewport({0, 1, -2});
    EXPECT_LT(behind.z, 0);
    // Dividing by a negative depth flips the picture, so a point above the axis lands below the
    // middle.
    EXPECT_LT(behind.y, 0.5f) << "upside down behind the camera";

    const Ray ray = camera->ScreenRay({160, 90});
    // The ray starts 0.1 in front of the camera, not at its position.
    EXPECT_LT(Distance(ray.origin, Vec3(0, 0, 0.1f)), 1e-5f);
    EXPECT_LT(Distance(ray.direction, Vec3::Forward), 1e-5f);
}

TEST(Camera, MainIsTheOldestThatIsOn)
{
    TestGame game(R"(
- {name: Other, components: [Camera]}
- {name: First, tag: Main Camera, components: [Camera]}
- {name: Second, tag: Main Camera, components: [Camera]}
)");
    auto* first = TestGame::Get<Camera>("First");
    EXPECT_EQ(Camera::Main(), first);
    first->Enabled(false);
    EXPECT_EQ(Camera::Main(), TestGame::Get<Camera>("Second"));
    first->Enabled(true);
    // Switching it off and on does not cost the first camera its rank.
    EXPECT_EQ(Camera::Main(), first);
    first->object->Active(false);
    TestGame::Find("Second")->Active(false);
    // Other is still on but lacks the tag, so it does not step in.
    EXPECT_EQ(Camera::Main(), nullptr);
}

}
}
