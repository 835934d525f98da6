// What leads other rigs and points after the player's view, the man or props.
#include "engine/rendering/Camera.h"
#include "framework/values/NumberBehaviour.h"
#include "game/camera/GameCamera.h"
#include "game/camera/GameCameraMovement.h"
#include "game/camera/focus/CameraPointOfInterest.h"
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "game/camera/rigs/SimpleCameraRig.h"
#include "game/player/PlayerTeleporter.h"
#include "game/player/body/PlayerBody.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

// The expected numbers below come from these places and turns: the middle lies at x 2, and the
// mean facing is 220 degrees.
const std::string twoProps = R"(
- name: Props
  id: props
  children:
  - {name: First, id: first, tag: Prop, position: [0, 1, 0], rotation: [0, 210, 0], components: [GameEntity, BoxCollider]}
  - {name: Second, id: second, tag: Prop, position: [4, 1, 0], rotation: [0, 230, 0], components: [GameEntity, BoxCollider]}
)";

}

TEST(RigDrivers, FollowThePlayersView)
{
    PropGame game(twoProps + R"(- {template: camera/camera}
- {name: Copy, components: [CopyGameCameraMovementRig]}
- {name: Sharp, components: [GameCameraDofFocusWaypoint, GameCameraNumberSync]}
- name: Framer
  components:
  - GameEntitiesFocusCameraRig: {gameEntities: [$first/GameEntity, $second/GameEntity]}
  - GameEntitiesFocusCameraRigFollowGameCameraMovement:
      {zoomInToFocusFirstEntity: true, notFirstEntityWeightByGameCamDistanceProgress: [[0, 0], [1, 1]]}
)");
    GameCameraMovement& orbit = *GameCameraMovement::Instance();
    // Keeps player input from turning the orbit while the test sets it by hand.
    GameCamera::Instance()->Controllable(false);
    GameCamera::Instance()->TargetController()->Target(game.Find("Second")->transform);
    // The offset turns the orbit away from its default, so a framer that merely stayed at its own
    // start would not pass with a yaw of 20.
    orbit.yawAxisSetting.angleOffseter.AddNumber(20);
    const CameraRig &copy = *game.Get<CameraRig>("Copy"), &framer = *game.Get<CameraRig>("Framer");
    // The curve gives the second prop's weight by distance. At the far end it is 1 and the focus
    // is (0 + 4) / 2 = 2; at the near end it is 0 and just the first prop at x 0 remains.
    for (const auto& [distance, framed] :
        {std::pair{orbit.distanceRange.max, 2.0f}, {orbit.distanceRange.min, 0.0f}})
    {
        orbit.TargetDistance(distance);
        // Three seconds let the smoothed rigs settle before they are compared.
        game.Seconds(3);
        EXPECT_LT(Distance(copy.CameraPosition(), orbit.CameraPosition()), 0.01f);
        EXPECT_NEAR(game.Get<NumberBehaviour>("Sharp")->ValueAsFloat(), distance, 0.01f);
        EXPECT_NEAR(framer.Yaw(), 20, 0.1f);
        EXPECT_NEAR(framer.FocusPosition().x, framed, 0.05f) << "zoomed in, only the first one counts";
    }
    // Compared exactly: the waypoint takes over the place of the orbit's target, not a smoothed
    // one.
    EXPECT_EQ(game.Find("Sharp")->transform->Position(), game.Find("Second")->transform->Position());
}

TEST(RigDrivers, FaceTheFrontsOfPropsAndKeepAPointAmidThem)
{
    PropGame game(twoProps + R"(- name: Framer
  components:
  - GameEntitiesFocusCameraRig: {gameEntities: [$first/GameEntity, $second/GameEntity]}
  - GameEntitiesFocusCameraRigRotationByLookAt
- template: camera/point_of_interest
  name: Point
  components: [CameraPointOfInterestUpdater: {boundsSource: ChildEntities, boundsSourceRoot: $props/Transform, radiusSource: BoundsExtentsMin}]
)");
    game.Seconds(2);
    // The props face 210 and 230 degrees, 220 on average. A camera that looks at their fronts
    // looks the opposite way, at 40.
    EXPECT_NEAR(game.Get<CameraRig>("Framer")->Yaw(), 40, 0.5f);
    EXPECT_NEAR(game.Find("Point")->transform->Position().x, 2, 0.05f);
    // Both unit boxes are level with each other, so their joint bounds are 1 high but over 4 wide.
    // The smallest half extent is therefore the height's, 0.5.
    EXPECT_NEAR(game.Get<CameraPointOfInterest>("Point")->radius, 0.5f, 0.01f);
}

TEST(CameraHorizontalFollower, FollowsHimSidewaysOnly)
{
    PropGame game("- {template: player/man}\n"
                  "- {name: Follower, position: [0, 3, -8], components: [CameraHorizontalFollower: {smoothX: "
                  "{followSmoothTime: 0.2}}]}");
    game.Frames(2);
    // Taken after two frames, so that a shift at the start is not counted as following.
    const Vec3 before = game.Find("Follower")->transform->Position();
    // He moves by 4 sideways and by 3 in depth, but the follower may go along with the 4 alone.
    // Two seconds are ten times its smoothing time.
    Player::Instance()->Teleporter()->TeleportTo({4, 0, 3}, {});
    game.Seconds(2);
    EXPECT_LT(Distance(game.Find("Follower")->transform->Position(), before + Vec3::Right * 4), 0.2f);
}

TEST(SimpleCameraRigFocusViewportPointByRectTransform, PutsTheFocusWhereAFrameOfTheInterfaceIs)
{
    // With equal anchors the frame hangs on one point, a quarter from the left and three quarters
    // up, whatever the size of the canvas. The focus point is given in the same fractions.
    TestGame game(R"(
- {name: Eye, tag: Main Camera, components: [Camera]}
- {name: Canvas, components: [Canvas], children: [{name: Frame, id: frame, components: [RectTransform: {anchorMin: [0.25, 0.75], anchorMax: [0.25, 0.75]}]}]}
- {name: Rig, components: [SimpleCameraRig, SimpleCameraRigFocusViewportPointByRectTransform: {rectTransform: $frame/RectTransform}]}
)");
    game.Frames(2);
    EXPECT_LT((game.Get<SimpleCameraRig>("Rig")->ViewportFocusPoint() - Vec2{0.25f, 0.75f}).Length(), 0.001f);
}
