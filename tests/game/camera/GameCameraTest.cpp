/*
 * Runs the game's camera in a small scene, frame by frame, and checks where the picture ends up.
 * The man's place passes from the target to the lazy sphere and on to the bounds lock, which the
 * orbit rig follows; the orbit's yaw, pitch and distance make up the pose that the blender hands
 * to the main camera. Tests move the man, set input axes or change the rig, then let frames run,
 * because the camera needs time to settle. A fresh scene is built for each test, so nothing
 * carries over.
 */
#include "game/camera/GameCamera.h"
#include "engine/rendering/Renderer.h"
#include "framework/input/Vinput.h"
#include "framework/wiring/Messenger.h"
#include "game/camera/GameCameraFocus.h"
#include "game/camera/GameCameraInput.h"
#include "game/camera/GameCameraMovement.h"
#include "game/player/PlayerMessage.h"
#include "tests/support/TestGame.h"

using namespace game;

namespace {

/// The game's camera, and a plain object in the man's place.
class GameCameraTest : public testing::Test
{
protected:
    // The body runs once all members are set. Two frames let the camera take its place before a
    // test reads it.
    GameCameraTest() { game.Frames(2); }

    // The distance child at z -15 gives the starting distance of 15 from which the zoom test
    // counts. The orbit and the eye share one field of view value.
    TestGame game{R"(
- name: man
  id: man
  tag: Player
  components: [Player, {PlayerBody: {headRigidbody: $head/Rigidbody}}]
  children:
  - {name: head, id: head, components: [{Rigidbody: {kinematic: true}}]}
  - {name: walker, components: [RayCrawler, StickyWalker]}
- name: camera
  id: camera
  components:
  - GameCamera: {input: $input, zoomNearLimiter: $input/GameCameraInputZoomRangeLimit}
  - GameCameraTargetController: {targetConstraint: $target/CopyTransformValues, playerTarget: $man}
  - GameCameraBoundsController: {lazyZone: $lazy/GameCameraFocusSphereLazyZone, lockInBounds: $lock/GameCameraFocusLockInBounds}
  children:
  - {name: target, id: target, components: [{CopyTransformValues: {target: $man}}]}
  - {name: lazy, id: lazy, components: [{GameCameraFocusSphereLazyZone: {rawFocus: $target, lazyZoneRadius: 0.3}}]}
  - name: lock
    id: lock
    components: [{GameCameraFocusLockInBounds: {rawFocus: $lazy, targetCameraRig: $orbit/GameCameraMovement}}]
  - name: orbit
    id: orbit
    components:
    - GameCameraMovement:
        followTarget: $lock
        followTargetBoundsController: $camera/GameCameraBoundsController
        yawAxisSetting: {axisTransform: $yaw, angleRange: {min: -30, max: 30}}
        pitchAxisSetting: {axisTransform: $pitch, eulerAngleAxis: [1, 0, 0], defaultAngle: 20}
        distanceTransform: $distance
        fieldOfViewPercentage: camera/field_of_view
    - GameCameraMovementInstantFollowByPlayer
    children:
    - name: yaw
      id: yaw
      children: [{name: pitch, id: pitch, children: [{name: distance, id: distance, position: [0, 0, -15]}]}]
  - name: input
    id: input
    components:
    - GameCameraInput: {cameraMovement: $orbit/GameCameraMovement}
    - GameCameraInputZoomRangeLimit: {gameCameraInput: $input/GameCameraInput, limitDirection: NoNearer, defaultLimitDistance: 12}
  - name: eye
    id: eye
    tag: Main Camera
    components:
    - Camera
    - CameraFovScalerToKeepHorizontalView: {fieldOfViewPercentage: camera/field_of_view}
    - CameraRigsBlender: {targetCamera: $eye/Camera, cameraRigs: [$orbit/GameCameraMovement]}
)"};
    // This and the rig are looked up in the scene, so game has to stay declared above them:
    // members are initialised in order of declaration.
    SceneObject* man = game.Find("man");
    GameCameraMovement* rig = game.Get<GameCameraMovement>("orbit");

    Vec3 Eye() const { return Camera::Main()->transform->Position(); }
    // Looks on the camera object itself, which holds GameCamera and the target and bounds
    // controllers; the rig sits on orbit.
    template<class T>
    T* Get()
    {
        return game.Get<T>("camera");
    }
    // A second is 60 frames, so 0.25 becomes 15.
    void Seconds(float seconds) { game.Frames(RoundToInt(seconds * 60)); }
};

}

TEST_F(GameCameraTest, ItsSpeedNeverJumpsWhileTheManMovesSteadily)
{
    // He crawls in physics steps, while pictures come faster: some frames see him move by two steps, some not
    // at all.
    const Vec3 velocity{0.5f, 0, 0.3f};
    // The camera starts from rest, and that start counts as a jump too. His speed is about 0.58,
    // so with changes below 0.06 a frame it needs ten frames or more to match him.
    Vec3 eye = Eye(), lastVelocity;
    float greatestJump = 0, greatestSpeed = 0;
    for (int i = 0; i < 600; ++i) {
        man->transform->Position(velocity * Time::PhysicsTime());
        game.Frames();
        const Vec3 now = (Eye() - eye) * 60;
        eye = Eye();
        greatestJump = std::max(greatestJump, Distance(now, lastVelocity));
        greatestSpeed = std::max(greatestSpeed, now.Length());
        lastVelocity = now;
    }
    EXPECT_NEAR(lastVelocity.Length(), velocity.Length(), 0.05f);
    EXPECT_LT(greatestJump, 0.06f);
    // Catching up may overshoot his speed by a tenth at most, to about 0.64.
    EXPECT_LT(greatestSpeed, velocity.Length() * 1.1f);
}

TEST_F(GameCameraTest, LetsTheManWobbleAndKeepsTheRoomInView)
{
    Seconds(1);
    const Vec3 before = Eye();
    // A move of about 0.22 stays within the lazy zone's radius of 0.3, so the focus does not stir.
    man->transform->Position({0.2f, 0.1f, 0});
    Seconds(1);
    EXPECT_LT(Distance(Eye(), before), 0.001f);

    // Of a wall 12 m high it shows no more above and below than its border of a tenth.
    SceneObject* wall = SceneObject::Make("wall");
    wall->Tag("CameraFocusBounds");
    wall->transform->PositionAndRotation({0, 6, 0}, {});
    wall->transform->LocalScale({60, 12, 0.01f});
    wall->Add<MeshHolder>()->SharedMesh(Mesh::BuiltIn("cube"));
    wall->Add<MeshRenderer>();
    // The view has to be level for the wall's lower and upper edges to lie at mirrored heights,
    // 0.1 and 0.9.
    rig->pitchAxisSetting.defaultAngle = 0;
    for (const float height : {0.0f, 12.0f}) {
        man->transform->Position({0, height, 0});
        Seconds(4);
        const float edge = Camera::Main()->WorldToViewport({0, height, 0}).y;
        EXPECT_NEAR(edge, height == 0 ? 0.1f : 0.9f, 0.01f);
    }
    // Without bounds the view centres on the man, who still stands at 12, so the wall's top edge
    // comes to the middle.
    Get<GameCameraBoundsController>()->BoundsEnabled(false);
    Seconds(4);
    EXPECT_NEAR(Camera::Main()->WorldToViewport({0, 12, 0}).y, 0.5f, 0.01f);
}

TEST_F(GameCameraTest, ThePlayerTurnsItWithinItsRange)
{
    Vinput::SetAxis("CamHorizontal", 1);
    Vinput::SetAxis("CamVertical", 1);
    // Both axes turn by 30 degrees a second: yaw goes from 0 to -15, against the sign of its axis,
    // and pitch from 20 to 35.
    Seconds(0.5f);
    EXPECT_NEAR(rig->yawAxisSetting.TargetAngle(), -15, 0.6f);
    EXPECT_NEAR(rig->pitchAxisSetting.TargetAngle(), 35, 0.6f);
    EXPECT_TRUE(Get<GameCamera>()->HasControlInput());
    Seconds(2);
    EXPECT_NEAR(rig->Yaw(), -30, 0.5f);
    // Without a limit the target would be at -75 after 2.5 s, and one frame back would still leave
    // it far outside.
    Vinput::SetAxis("CamHorizontal", -1);
    game.Frames();
    EXPECT_GT(rig->yawAxisSetting.TargetAngle(), -30) << "nothing has piled up beyond the range";

    // Clears the held axes, so that they do not work against the reset below.
    Vinput::ResetAllInputValues();
    rig->YawTurn(true);
    // Asked for again before a frame has passed, the same turn is not added to the first.
    rig->YawTurn(true);
    EXPECT_EQ(rig->yawAxisSetting.Turns(), 1);
    Vinput::SetButton("CamReset", true);
    Seconds(3);
    EXPECT_NEAR(rig->Yaw(), 0, 0.1f);
    EXPECT_NEAR(rig->Pitch(), 20, 0.1f);

    Vinput::ResetAllInputValues();
    Vinput::SetAxis("CamHorizontal", 1);
    game.Frames();
    const float angle = rig->yawAxisSetting.TargetAngle();
    // The axis stays at 1, so an unchanged angle shows that input is ignored, not missing.
    Get<GameCamera>()->Controllable(false);
    Seconds(0.5f);
    EXPECT_EQ(rig->yawAxisSetting.TargetAngle(), angle);
    EXPECT_FALSE(Get<GameCamera>()->HasControlInput());
}

TEST_F(GameCameraTest, ComesBackFromTooNear)
{
    // Zooming covers 3 a second: 15 to 12, then down to 10, where it stops instead of reaching 9.
    Vinput::SetAxis("CamZoom", 1);
    Seconds(1);
    EXPECT_NEAR(rig->TargetDistance(), 12, 0.1f);
    Seconds(1);
    EXPECT_EQ(rig->TargetDistance(), 10);
    // Once the axis is let go, the limiter draws the distance back to its 12, with a pause first.
    Vinput::SetAxis("CamZoom", 0);
    Seconds(0.25f);
    EXPECT_EQ(rig->TargetDistance(), 10);
    Seconds(2);
    EXPECT_NEAR(rig->TargetDistance(), 11, 0.1f) << "it begins slowly";
    Seconds(2);
    EXPECT_EQ(rig->TargetDistance(), 12);

    Get<GameCamera>()->SetDefaultDistanceOffset(3, "room");
    // The same key replaces the 3 instead of adding to it, so the default becomes 15 + 2 = 17. At
    // speed 5, half a second leads from 12 to 14.5.
    Get<GameCamera>()->SetDefaultDistanceOffset(2, "room");
    rig->ResetDistanceWithSpeed(5);
    Seconds(0.5f);
    EXPECT_NEAR(rig->TargetDistance(), 14.5f, 0.1f);
    Seconds(1);
    EXPECT_EQ(rig->TargetDistance(), 17);
}

TEST_F(GameCameraTest, JumpsWithAManWhoIsPutElsewhere)
{
    for (const float x : {2.0f, 30.0f}) {
        man->transform->Position({x, 0, 0});
        game.Frames();
        // The message comes a frame after the move. A shift to 2 is still followed gently, while
        // one to 30 is caught up within the next four frames.
        Messenger::Broadcast(PlayerMessage::Teleported, MessengerMode::DONT_REQUIRE_LISTENER);
        game.Frames(4);
        if (x == 30)
            EXPECT_NEAR(Eye().x, x, 0.01f);
        else
            EXPECT_LT(Eye().x, 1) << "he is still to be seen";
    }
}

TEST_F(GameCameraTest, SeesAsWideOnNarrowScreens)
{
    ScreenFacts screen = Screen::Facts();
    // The narrower screen gets 25 * 1.17 = 29.25 degrees. Since the facts are copied and written
    // back, nothing but the width differs.
    for (const auto& [width, fieldOfView] : {std::pair(1620, 25 * 1.17f), std::pair(2160, 25.0f)}) {
        screen.width = width;
        Screen::Facts(screen);
        game.Frames(2);
        EXPECT_NEAR(Camera::Main()->FieldOfView(), fieldOfView, 0.001f) << width;
    }
}
