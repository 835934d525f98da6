/*
 * Checks where the game's camera comes to stand: the orbiting movement with its commands, single
 * rigs that frame entities and keep the view clear, what may be taken out of the picture, and the
 * spots where objects can be placed in a room. The tests build small scenes, mostly from YAML
 * text, change them, let frames run where something has to settle, and then measure by viewport
 * positions, rays or the rig's own transform. Many limits follow from sizes and positions in the
 * YAML, so the two have to change together. Frame counts matter as well, since a view measured too
 * early is still moving.
 */
#include "engine/core/RectTransform.h"
#include "engine/physics/Collider.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "framework/input/Vinput.h"
#include "framework/values/ScreenNumberSync.h"
#include "framework/wiring/Messenger.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/camera/GameCamera.h"
#include "game/camera/GameCameraMovement.h"
#include "game/camera/eda/EdaGenerator.h"
#include "game/camera/rigs/ClearView.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/camera/sight/Scenery.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/entities/looks/GameEntityLookAtCamera.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/looks/PartHashtagPart.h"
#include "game/house/rooms/Room.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

/// The game's own camera, after a plain object in the man's place.
class Framing : public testing::Test
{
protected:
    Framing() { GameCamera::Instance()->TargetController()->Target(man); }

    // Must stay the first member: those below look things up in this game as they are initialised,
    // in order of declaration, and the constructor's body then uses the man.
    TestGame game{R"(
- {template: camera/camera}
- {template: camera/focus_box, name: box}
- {name: man, position: [0, 0.4, 0]}
- {template: camera/point_of_interest, name: point, position: [2.5, 1, 0], active: false}
- {name: shot, id: shot, components: [SimpleCameraRig: {weight: 0, priority: 1, distance: 3}]}
- {name: cut, components: [GameCameraRigTweenCommand: {rig: $shot/SimpleCameraRig, time: 1}]}
- {name: closer, components: [SetupGameCameraCommand: {distanceAction: SetValue, distance: 5, controllableAction: SetValue, controllable: false}]}
)"};
    Transform* man = game.Find("man")->transform;
    GameCameraMovement* orbit = GameCameraMovement::Instance();
    const Transform* eye = Camera::Main()->transform;
};

}

TEST_F(Framing, StaysOutOfTheWallsAndSeesTheManInRoomsOfAnySize)
{
    // The numbers are added once and their handles kept, so that each view can turn and tilt the
    // camera by changing the value instead of piling up offsets.
    const auto turn = orbit->yawAxisSetting.angleOffseter.AddNumber(0),
               tilt = orbit->pitchAxisSetting.angleOffseter.AddNumber(0);
    GameCamera::Instance()->Controllable(false);
    for (const Vec3 size : {Vec3{8, 4, 6}, Vec3{8, 3, 6}, Vec3{4, 2.5f, 4}, Vec3{16, 7, 12}})
        for (int view = 0; view < 64; ++view) {
            // The six bits of view go through all 64 combinations: bits 0 to 2 choose the man's
            // corner, bit 3 the sign of the turn, bit 4 whether the tilt has the same sign, and
            // bit 5 the distance. View 0 gives a turn of -90, a tilt of 90 and a distance of -1;
            // view 63 gives 90, 90 and 17.
            const auto side = [view](int bit) { return view >> bit & 1 ? 1.0f : -1.0f; };
            game.Find("box")->transform->LocalScale(size);
            // Puts him 0.4 from the walls, floor or ceiling of a box that stands on y = 0. In the
            // room of 8 by 4 by 6 that is x = ±3.6, z = ±2.6 and y = 0.4 or 3.6.
            man->Position(
                Scale(size / 2 - Vec3::One * 0.4f, {side(0), side(1), side(2)}) + Vec3::Up * (size.y / 2));
            turn->value = tilt->value = 90 * side(3);
            tilt->value *= side(4);
            orbit->TargetDistance(8 + 9 * side(5));
            orbit->InstantFollow();
            game.Frames(200);
            const Vec3 at = eye->Position(), seen = Camera::Main()->WorldToViewport(man->Position());
            SCOPED_TRACE(
                Strings::Format("room {0}, man {1}, eye {2}, seen at {3}", size, man->Position(), at, seen));
            EXPECT_TRUE(std::abs(at.x) < size.x / 2 - 0.1f && at.y > 0.1f && at.y < size.y - 0.1f);
            // The open side is toward negative z, and the eye has to stand outside it. Only the
            // room that is 12 deep is let off, as there the eye may come in.
            EXPECT_TRUE(at.z < -size.z / 2 || size.z > 6) << "it is among the furniture";
            EXPECT_TRUE(seen.x > 0.03f && seen.x < 0.97f && seen.y > 0.03f && seen.y < 0.97f && seen.z > 1);
        }
}

TEST_F(Framing, ZoomsInAsFarAtTheBackWallAsAtTheOpenSide)
{
    // Height on the screen of one unit straight up from the man. It grows as the eye comes nearer,
    // so equal heights at both depths mean that the zoom got equally close.
    const auto sizeAt = [&](float depth) {
        man->Position({0, 2, depth});
        orbit->TargetDistance(5);
        game.Frames(240);
        const Camera& camera = *Camera::Main();
        return camera.WorldToViewport(man->Position() + Vec3::Up).y -
            camera.WorldToViewport(man->Position()).y;
    };
    EXPECT_NEAR(sizeAt(2.6f), sizeAt(-2.6f), 0.04f);
}

TEST_F(Framing, ARoomMayFreeItAndTakeItFartherOffWithoutAJump)
{
    orbit->yawAxisSetting.angleOffseter.AddNumber(120);
    GameCamera::Instance()->Controllable(false);
    // Lets the view settle under the ordinary yaw range first, so that the turn measured below
    // begins when the rooms come in.
    game.Frames(120);
    const float usual = orbit->DefaultDistance();
    // The second room's offset has to replace the first one's: the distance ends at the usual one
    // plus 2, not plus 7.
    for (const float offset : {5.0f, 2.0f}) {
        Room* room = SceneObject::Make("island")->Add<Room>();
        room->gameCameraSettings = {.yawHasAngleRange = false, .defaultDistanceOffset = offset};
        Messenger::Broadcast("room_in", room);
    }
    EXPECT_EQ(orbit->DefaultDistance(), usual + 2);
    // Freed from its yaw range, the camera swings round to the full offset of 120 degrees.
    // Comparing the rotation before and after each single frame catches a jump that the final
    // angle would not show.
    for (int i = 0; i < 180; ++i) {
        const Quat before = eye->Rotation();
        game.Frames();
        ASSERT_LT(Angle(before, eye->Rotation()), 8);
    }
    EXPECT_NEAR(eye->Eulers().y, 120, 0.5f);
}

TEST_F(Framing, LeansTowardWhatMatters)
{
    game.Frames(240);
    // Taken while the point is still inactive, as the measure for both shifts below: about 0.6
    // toward a point at x = 2.5, and practically none once it has been moved to x = 7.
    const Vec3 alone = orbit->FocusPosition();
    game.Find("point")->Active(true);
    game.Frames(240);
    EXPECT_NEAR(orbit->FocusPosition().x - alone.x, 0.6f, 0.1f);
    game.Find("point")->transform->Position({7, 1, 0});
    game.Frames(240);
    EXPECT_NEAR(orbit->FocusPosition().x, alone.x, 0.02f);
}

TEST_F(Framing, CommandsEndWhenTheViewHasArrived)
{
    game.Frames(2);
    // The order counts. The first command sets the game camera's own distance to 5; the second
    // then raises the weight of a rig with priority 1 and distance 3, which covers that 5 in the
    // blend.
    for (const auto& [name, distance] : {std::pair{"closer", 5.0f}, {"cut", 3.0f}}) {
        auto* command = game.Get<RoutineCommandBehavior>(name);
        command->Execute();
        int frames = 0;
        // The limit of 200 frames ends the loop even if a command never finishes, and the count
        // then fails the check below. The lower bound of 10 catches a command that ends before the
        // view has travelled.
        for (; command->IsExecuting() && frames < 200; ++frames)
            game.Frames();
        EXPECT_TRUE(frames > 10 && frames < 70) << frames;
        EXPECT_NEAR(GameCamera::Instance()->RigsBlender()->Distance(), distance, 0.11f);
    }
    // Set by the first command, and still so after the second has finished.
    EXPECT_FALSE(GameCamera::Instance()->Controllable());
}

TEST(GameEntitiesFocusCameraRig, FramesByWeightAndMarksItsPropsWhileItShows)
{
    TestGame game(R"(
- {name: eye, tag: Main Camera, position: [0, 0, -9], components: [Camera]}
- name: props
  id: props
  children:
  - {name: main, tag: Prop, components: [GameEntity, BoxCollider: {size: [6, 2, 2]}]}
  - {name: side, tag: Prop, position: [8, 0, 0], components: [GameEntity, BoxCollider: {size: [2, 2, 2]}]}
- name: rig
  components:
  - GameEntitiesFocusCameraRig: {weights: [1, 0]}
  - GameEntitiesFocusCameraRigEntitiesFiller: {findChildEntitiesRoot: $props, fillOnAwake: true}
  - GameEntitiesFocusCameraRigEntityEffect: {seeThroughEffect: Shadow}
)");
    auto& rig = *game.Get<GameEntitiesFocusCameraRig>("rig");
    game.Frames(3);
    EXPECT_NEAR(rig.Distance(), 8.61f, 0.01f);
    // With weights 1 and 0 only the main prop is framed. At one half, the side prop's far edge at
    // x = 9 counts as 4.5, and the middle between that and the main prop's edge at -3 is 0.75.
    rig.SetWeightAt(1, 0.5f);
    game.Frames();
    EXPECT_NEAR(rig.FocusPosition().x, 0.75f, 0.001f);

    // The see-through effect and the look-at component must come and go together, so one answer
    // stands for both.
    const auto isMarked = [&](const char* name) {
        const bool isSeenThrough = game.Get<GameEntity>(name)->SeeThroughEffect()->CurrentEffect() !=
            SeeThroughEffect::EffectType::None;
        EXPECT_EQ(game.Get<GameEntityLookAtCamera>(name) != nullptr, isSeenThrough);
        return isSeenThrough;
    };
    // Drops the side prop, which came second, and leaves the main one in the list. Its marks have
    // to go although the rig itself still shows.
    rig.gameEntities.pop_back();
    game.Frames();
    EXPECT_TRUE(isMarked("main"));
    EXPECT_FALSE(isMarked("side"));
    rig.Weight(0);
    game.Frames();
    EXPECT_FALSE(isMarked("main"));
}

TEST(ClearView, GoesRoundLeavesThoughNothingSolidIsThere)
{
    TestGame game(R"(
- {name: eye, tag: Main Camera, position: [0, 2, -9], components: [Camera]}
- {name: ball, id: ball, tag: Prop, position: [0, 2, 0], components: [GameEntity, SphereCollider: {radius: 0.3}]}
- name: leaf
  active: false
  position: [0, 2, -2]
  components: [MeshHolder: {mesh: common/shapes/sphere}, MeshRenderer: {materials: [common/materials/enamel]}]
- {name: rig, components: [GameEntitiesFocusCameraRig: {gameEntities: [$ball/GameEntity]}, ClearView]}
)");
    // How far the lens has left the straight line through the ball at x = 0, y = 2. Depth is left
    // out, so merely coming nearer or going back does not count as a detour.
    const auto detour = [&] {
        game.Frames(60);
        const Vec3 lens = game.Get<GameEntitiesFocusCameraRig>("rig")->CameraPosition();
        return std::hypot(lens.x, lens.y - 2);
    };
    EXPECT_LT(detour(), 0.1f);
    // The leaf has a mesh but no collider and sits on that line, so a search by physics alone
    // would leave the lens where it was.
    game.Find("leaf")->Active(true);
    EXPECT_GT(detour(), 0.7f);
}

TEST(ClearView, KeepsAwayFromATeapotRightBeforeTheLensThoughItHidesNothing)
{
    TestGame game(R"(
- {name: eye, tag: Main Camera, position: [0, 2, -9], components: [Camera]}
- {name: ball, id: ball, tag: Prop, position: [0, 2, 0], components: [GameEntity, SphereCollider: {radius: 0.3}]}
- {name: teapot, active: false, components: [BoxCollider: {size: [0.6, 0.9, 0.4]}]}
- {name: rig, components: [GameEntitiesFocusCameraRig: {gameEntities: [$ball/GameEntity]}, ClearView: {freeArea: [0.1, 0.1, 0.8, 0.8]}]}
)");
    const auto lens = [&] {
        game.Frames(60);
        return game.Get<GameEntitiesFocusCameraRig>("rig")->CameraPosition();
    };
    const Vec3 usual = lens();
    // Half a unit to the left with a half width of 0.3, the box ends 0.2 beside the lens, and its
    // near face is 0.7 ahead. It is close without standing on the middle line of view.
    game.Find("teapot")->transform->Position(usual + Vec3{-0.5f, 0, 0.9f});
    game.Find("teapot")->Active(true);
    game.Find("rig")->Active(false);
    game.Find("rig")->Active(true);
    const Vec3 aside = lens();
    EXPECT_GT(Distance(aside, usual), 0.5f);
    // This time the rig is not switched off and on. It is running when the teapot lands on its
    // lens, and has to leave the place by itself.
    game.Find("teapot")->transform->Position(aside);
    EXPECT_GT(Distance(lens(), aside), 0.5f) << "it stays in a teapot that has come there";
}

TEST(ClearView, ShowsAThingBesideTheCardAndNotWhatLiesBeyondTheRoom)
{
    TestGame game(R"(
- {name: eye, tag: Main Camera, position: [0, 2, -9], components: [Camera]}
- {template: camera/focus_box}
- {name: ball, id: ball, tag: Prop, components: [GameEntity, SphereCollider: {radius: 0.3}]}
- name: rig
  components:
  - GameEntitiesFocusCameraRig: {gameEntities: [$ball/GameEntity], fieldOfView: 30, viewportFocusPoint: [0.4, 0.56], distanceRange: {min: 4.6, max: 9}}
  - ClearView: {freeArea: [0.16, 0.27, 0.46, 0.59], roomArea: [0, 0.27, 0.62, 0.6]}
)");
    for (const Vec3 place : {Vec3{-3.6f, 0.3f, -1.6f}, {0, 0.3f, -2.6f}, {3.6f, 0.3f, -1.6f}}) {
        SCOPED_TRACE(Strings::Format("{0}", place));
        game.Find("ball")->transform->Position(place);
        game.Find("rig")->Active(false);
        game.Find("rig")->Active(true);
        game.Frames(60);
        const auto& rig = *game.Get<GameEntitiesFocusCameraRig>("rig");
        const Vec3 lens = rig.CameraPosition();
        // Half the height of the view at depth 1. Times the aspect ratio it is half the width,
        // which turns viewport positions into directions here and points into viewport positions
        // further down.
        const float slope = std::tan(rig.FieldOfView() / 2 * Radians);
        // Follows the ray through a viewport spot to the plane z = -3, the front of the room. The
        // spot's 0 to 1 becomes -1 to 1 first, so 0.62 lies 0.24 of the half width right of the
        // middle.
        const auto entryAt = [&](Vec2 spot) {
            const Vec3 way = rig.CameraRotation() *
                Vec3{(spot.x * 2 - 1) * slope * ScreenNumberSync::AspectRatio(), (spot.y * 2 - 1) * slope, 1};
            return lens + way * ((-3 - lens.z) / way.z);
        };
        // A lens that already stands behind that plane has no entry point ahead of it, so the
        // edges of the view are checked only from outside.
        if (lens.z < -3) {
            EXPECT_LT(entryAt({0.62f, 0.5f}).x, 4.1f);
            EXPECT_GT(entryAt({0.03f, 0.5f}).x, -4.1f);
            EXPECT_GT(entryAt({0.3f, 0.27f}).y, -0.1f);
        }
        const Vec3 ball = rig.InverseTransformPoint(place);
        const float across = (ball.x / ball.z / slope / ScreenNumberSync::AspectRatio() + 1) / 2;
        // The free area runs from 0.16 to 0.62 across (0.16 plus a width of 0.46); the ball's
        // centre has to lie 0.02 inside both edges.
        EXPECT_TRUE(across > 0.18f && across < 0.6f) << across;
    }
}

TEST(ClearView, MakesWayForAPaperThatGrowsOverHisFace)
{
    PropGame game(R"(
- {name: eye, tag: Main Camera, position: [0, 2, -9], components: [Camera]}
- {template: player/man, rotation: [0, 180, 0]}
- name: canvas
  components: [Canvas]
  children:
  - {name: paper, id: paper, components: [RectTransform: {anchorMin: [0, 0], anchorMax: [1, 0], pivot: [0.5, 0], sizeDelta: [0, 10]}]}
- name: rig
  components:
  - GameEntitiesFocusCameraRig: {fieldOfView: 30, viewportFocusPoint: [0.4, 0.56], distanceRange: {min: 4.6, max: 9}}
  - ClearView: {freeArea: [0.16, 0.1, 0.46, 0.76], paper: $paper/RectTransform}
)");
    game.Seconds(2);
    const Vec3 head = MustSee::Of(MustSee::HisFace).front().box.center;
    GameEntity& mug = *game.Prop("mug", head + Vec3{-0.4f, 0.7f, 0}); // Which is told of.
    mug.Get<Rigidbody>()->Kinematic(true);
    auto& rig = *game.Get<GameEntitiesFocusCameraRig>("rig");
    rig.GameEntities({&mug, PlayerEntities::HisHead()});
    // Asks for the face anew each time instead of using the head stored above, since he may have
    // moved in those two seconds. The result is 0 at the bottom of the screen and 1 at the top.
    const auto heightOfFace = [&] {
        game.Seconds(2);
        const Vec3 face = rig.InverseTransformPoint(MustSee::Of(MustSee::HisFace).front().box.center);
        return (face.y / face.z / std::tan(rig.FieldOfView() / 2 * Radians) + 1) / 2;
    };
    const float before = heightOfFace();
    EXPECT_GT(before, 0.15f);
    // The paper is anchored to the bottom edge and grows upward, so this height puts its top where
    // the face was. For a face at 0.5 that is half the screen.
    game.Get<RectTransform>("paper")->SizeDelta({0, before * static_cast<float>(Screen::Height())});
    const float after = heightOfFace();
    EXPECT_GT(after, before + 0.05f);
}

TEST(ClearView, ShowsHisTrunkBesideThePhotographAndNotHisHeadAlone)
{
    PropGame game(R"(
- {name: eye, tag: Main Camera, position: [0, 2, -9], components: [Camera]}
- {template: player/man, rotation: [0, -90, 0]}
- name: rig
  components:
  - GameEntitiesFocusCameraRig: {fieldOfView: 30, viewportFocusPoint: [0.4, 0.56], distanceRange: {min: 4.6, max: 9}}
  - ClearView: {freeArea: [0.16, 0.27, 0.46, 0.55], roomArea: [0, 0, 0.62, 0.87]}
)");
    game.Seconds(2);
    const Vec3 head = MustSee::Of(MustSee::HisFace).front().box.center;
    GameEntity& mug = *game.Prop("mug", head + Vec3{-1, 0, 0});
    auto& rig = *game.Get<GameEntitiesFocusCameraRig>("rig");
    rig.GameEntities({PlayerEntities::HisHead(), &mug});
    game.Seconds(2);
    // Share of the screen's width at which a point appears: 0 at the left edge, 0.5 in the middle,
    // 1 at the right edge.
    const auto across = [&](Vec3 point) {
        const Vec3 way = rig.InverseTransformPoint(point);
        return (way.x / way.z / std::tan(rig.FieldOfView() / 2 * Radians) / ScreenNumberSync::AspectRatio() +
                   1) /
            2;
    };
    EXPECT_LT(across(MustSee::Of(MustSee::Limb).back().box.center), 0.59f);
    // The mug is not kinematic here and may have moved during the two seconds, so its place is
    // read at the end and not taken from where it was made.
    EXPECT_GT(across(mug.transform->Position()), 0.16f);
}

// It seemed to go through his belly.
TEST(ClearView, LooksOverABoardThatHidesHalfOfHimThoughNotHisFace)
{
    PropGame game(R"(
- {name: eye, tag: Main Camera, position: [0, 2, -9], components: [Camera]}
- {template: player/man, rotation: [0, 90, 0]}
- {name: board, position: [0, -9, 0], components: [BoxCollider: {size: [0.9, 0.7, 0.05]}]}
- name: rig
  components:
  - GameEntitiesFocusCameraRig: {fieldOfView: 30, viewportFocusPoint: [0.4, 0.56], distanceRange: {min: 4.6, max: 9}}
  - ClearView: {height: 0.3, freeArea: [0.16, 0.1, 0.46, 0.76]}
)");
    game.Seconds(2);
    const Vec3 head = MustSee::Of(MustSee::HisFace).front().box.center,
               trunk = MustSee::Of(MustSee::Limb).back().box.center;
    GameEntity& mug = *game.Prop("mug", head + Vec3{0.5f, 0.2f, 0});
    mug.Get<Rigidbody>()->Kinematic(true);
    // The board waits far below the floor until the man has settled and his trunk can be measured.
    // Being 0.7 high with its centre at 0.35, it stands on the floor, 0.6 before the trunk on the
    // camera's side.
    game.Find("board")->transform->Position({trunk.x - 0.2f, 0.35f, trunk.z - 0.6f});
    auto& rig = *game.Get<GameEntitiesFocusCameraRig>("rig");
    rig.GameEntities({&mug, PlayerEntities::HisHead()});
    game.Seconds(1);
    const auto isHidden = [&](const Rigidbody* part) {
        return !Scenery::IsSeen(part->WorldCentreOfMass(), PlayerEntities::HisHead(), rig.CameraPosition());
    };
    // Up to four parts of the body may stay hidden; the lens need not clear the board altogether.
    EXPECT_LT(std::ranges::count_if(Player::Instance()->Body()->ChildRigidbodies(), isHidden), 5);
}

TEST(OutOfPicture, TakesAWindowThatFellBesideHimButNotFromBelowHim)
{
    PropGame game("- {template: player/man, rotation: [0, 180, 0]}\n");
    game.Seconds(2);
    const Vec3 chest = Player::Instance()->Body()->chestRigidbody->Position();
    GameEntity& window = *game.Prop("window");
    window.Get<Rigidbody>()->Kinematic(true);
    window.transform->Rotation(Quat::Euler(90, 45, 0));
    // Tells whether the window may be taken away from this place; an empty pile means that it
    // stays. The frames let the moved window take effect before the question is asked.
    const auto mayGo = [&](Vec3 fromChest) {
        window.transform->Position(chest + fromChest);
        game.Frames(2);
        return !OutOfPicture::PileOf(window).empty();
    };
    // With the window turned by 45 degrees, -1.1 in both x and z is one step of about 1.56 along
    // its own axis. A box along the world's axes would reach past its real side there.
    EXPECT_TRUE(mayGo({-1.1f, -0.4f, -1.1f})) << "beyond its side, but not beyond a box around it";
    EXPECT_FALSE(mayGo({0, -0.4f, 0}));
}

// The film hung in the air beside the fireplace.
TEST(OutOfPicture, LeavesATelevisionThatIsOn)
{
    PropGame game;
    GameEntity& television = *game.Prop("television");
    game.Frames(2);
    SceneObject& film = *television.GetBelow<Canvas>(true)->object;
    // The pass with the film off shows that the television can be taken at all, so the empty pile
    // in the second pass is due to the film.
    for (const bool isOn : {false, true}) {
        film.Active(isOn);
        EXPECT_EQ(OutOfPicture::PileOf(television).empty(), isOn);
    }
}

TEST(ClearView, LooksDownOnWhatLiesBetweenHigherThings)
{
    TestGame game(R"(
- {name: eye, tag: Main Camera, position: [0, 2, -9], components: [Camera]}
- {name: ball, id: ball, tag: Prop, position: [0, 0.3, 0], components: [GameEntity, SphereCollider: {radius: 0.3}]}
- {name: front, position: [0, 0.6, -1], components: [BoxCollider: {size: [3, 1.2, 1]}]}
- {name: back, position: [0, 0.6, 1], components: [BoxCollider: {size: [3, 1.2, 1]}]}
- {name: left, position: [-1, 0.6, 0], components: [BoxCollider: {size: [1, 1.2, 1]}]}
- {name: right, position: [1, 0.6, 0], components: [BoxCollider: {size: [1, 1.2, 1]}]}
- {name: rig, components: [GameEntitiesFocusCameraRig: {gameEntities: [$ball/GameEntity]}, ClearView]}
)");
    game.Frames(60);
    const Vec3 lens = game.Get<GameEntitiesFocusCameraRig>("rig")->CameraPosition();
    // The boxes are 1.2 high and leave a hole one unit wide. Over the front one's inner edge, 0.5
    // before the ball's centre and 0.9 above it, a ray has to come down at more than about 61
    // degrees to reach the ball first.
    const Hit first = Physics::Raycast(lens, Vec3{0, 0.3f, 0} - lens, 20);
    ASSERT_TRUE(first);
    EXPECT_EQ(first.collider->Name(), "ball");
}

/// Where the rig has come to rest.
static Vec3 LensOf(TestGame& game)
{
    game.Frames(60);
    return game.Get<GameEntitiesFocusCameraRig>("rig")->CameraPosition();
}

TEST(ClearView, GoesRoundTheMan)
{
    TestGame game(R"(
- {name: eye, tag: Main Camera, position: [0, 2, -9], components: [Camera]}
- {name: mug, id: mug, tag: Prop, position: [0, 2, 0], components: [GameEntity, SphereCollider: {radius: 0.2}]}
- name: man
  position: [0, 2, -1]
  components: [Player]
  children: [{name: arms, components: [SphereCollider: {radius: 0.4}]}]
- {name: rig, components: [GameEntitiesFocusCameraRig: {gameEntities: [$mug/GameEntity]}, ClearView]}
)");
    GameEntity& mug = *game.Get<GameEntity>("mug");
    const Vec3 lens = LensOf(game);
    // The arms reach from z = -1.4 to -0.6 on the straight line to the mug, so a lens that stayed
    // there would hit them first.
    const Hit first = Physics::Raycast(lens, mug.transform->Position() - lens, 20);
    ASSERT_TRUE(first);
    EXPECT_EQ(first.collider->Name(), "mug");
}

namespace {

/// A closed room with a crate, and a corner that is kept free.
class Spots : public testing::Test
{
protected:
    // The slabs leave a hollow of 8 by 4 by 6: x within ±4, y from 0 to 4, z within ±3. The
    // crate's top is at y = 1, and the mask covers x from -4 to -2 and z from 1 to 3.
    TestGame game{R"(
- {template: camera/eda_canvas}
- {template: camera/focus_box}
- name: shell
  components:
  - BoxCollider: {centre: [0, -0.5, 0], size: [10, 1, 8]}
  - BoxCollider: {centre: [0, 4.5, 0], size: [10, 1, 8]}
  - BoxCollider: {centre: [0, 2, 3.5], size: [10, 6, 1]}
  - BoxCollider: {centre: [0, 2, -3.5], size: [10, 6, 1]}
  - BoxCollider: {centre: [4.5, 2, 0], size: [1, 6, 8]}
  - BoxCollider: {centre: [-4.5, 2, 0], size: [1, 6, 8]}
- {name: crate, tag: Pickup, position: [2, 0.5, 0], components: [BoxCollider: {size: [2, 1, 2]}]}
- {name: corner, tag: EDA Mask, position: [-3, 0, 2], components: [EdaMask: {size: [2, 9, 2]}]}
- {name: coin, active: false}
)"};
    EdaCanvas& canvas = *EdaCanvas::Instance();
};

}

TEST_F(Spots, LieFreeInsideTheRoomAndAreGroundedWhereThingsStay)
{
    for (const EdaRaycastMethod method : {EdaRaycastMethod::BirdView, EdaRaycastMethod::TopSpherical}) {
        canvas.cameraFocusBoundsRaycastMethod = method;
        // The points have to be made anew after the method is changed; otherwise the second round
        // would test those of the first.
        canvas.Rebuild();
        int onFloor = 0, onCrate = 0;
        for (const EdaPoint& point : canvas.EdaPoints()) {
            const Vec3 at = point.GetUnitBounds(0.5f).center;
            SCOPED_TRACE(Strings::Format("{0}", at));
            // The hollow less 0.2 on every side. The next check widens the masked corner by the
            // same 0.2, and the sphere after it keeps that distance from anything solid.
            EXPECT_TRUE((Bounds{{0, 2, 0}, {3.8f, 1.8f, 2.8f}}.Contains(at)));
            EXPECT_FALSE(at.x < -1.8f && at.z > 0.8f);
            EXPECT_FALSE(Physics::AnyInSphere(at, 0.2f));
            if (point.isGrounded) {
                // A grounded point lies on the crate's top at 1 if things can be placed there, and
                // on the floor at 0 if not.
                EXPECT_NEAR(point.position.y, point.onPlaceable ? 1 : 0, 0.101f);
            }
            onFloor += point.isGrounded && !point.onPlaceable;
            onCrate += point.isGrounded && point.onPlaceable;
        }
        EXPECT_GT(onFloor, 20);
        EXPECT_GT(onCrate, 1);
    }
}

TEST_F(Spots, EachIsUsedOnceAndThePreferredOnesFirst)
{
    LogRecorder log;
    EdaGenerator generator;
    generator.Template(game.Find("coin"));
    generator.amount = 4;
    generator.onlyGroundedEdaPoints = true;
    // The canvas has not been rebuilt in this test yet and has no grounded point. The generator
    // logs that and still delivers all four objects.
    EXPECT_EQ(generator.Generate().size(), 4u);
    EXPECT_TRUE(log.Contains("Has no grounded EdaPoint"));

    generator.rebuildEdaCanvas = true;
    // Floor points now weigh nothing, so all four coins have to land on top of the crate, at y =
    // 1.
    generator.notPlaceableWeightScale = 0;
    for (const SceneObject* coin : generator.Generate())
        EXPECT_NEAR(coin->transform->Position().y, 1, 0.101f);

    generator.notPlaceableWeightScale = 1;
    generator.preferBoundsDirStrength = 1;
    // The true picks the negative side of the axis, as the mean x below shows.
    generator.preferBoundsDir = {Vector3Axis::AxisTypes::X, true};
    generator.amount = 40;
    float meanX = 0;
    for (const SceneObject* coin : generator.Generate())
        meanX += coin->transform->Position().x / 40;
    EXPECT_LT(meanX, -1.3f);

    // Far more than there are spots. The coins must then run out with the grounded points, one for
    // each, and no position may come twice.
    generator.amount = 9999;
    std::vector<Vec3> places;
    for (const SceneObject* coin : generator.Generate()) {
        EXPECT_TRUE(coin->ActiveInHierarchy());
        EXPECT_EQ(std::ranges::count(places, coin->transform->Position()), 0);
        places.push_back(coin->transform->Position());
    }
    // Compared after the last Generate, because each run rebuilds the canvas and with it the
    // points that are counted here.
    EXPECT_EQ(std::ssize(places), std::ranges::count(canvas.EdaPoints(), true, &EdaPoint::isGrounded));
}

TEST(SpotsOfTheBedroom, LieInsideItOnTheFloorAndOnTheBed)
{
    TestGame game(R"(
- {template: flow/resources}
- {template: camera/eda_canvas}
- {template: house/bedroom, active: true}
)");
    game.Frames(30);
    EdaCanvas::Instance()->Rebuild();
    int low = 0, high = 0;
    for (const EdaPoint& point : EdaCanvas::Instance()->EdaPoints()) {
        EXPECT_TRUE((Bounds{{0, 2, 0}, {4.01f, 2.01f, 3.01f}}.Contains(point.position)))
            << Strings::Format("{0}", point.position);
        (point.position.y < 0.15f ? low : high) += point.isGrounded;
    }
    EXPECT_GT(low, 60);
    EXPECT_GT(high, 2);
}

TEST(ClearView, LooksPastHisSleeveAtTheEyesOfAThing)
{
    PropGame game(R"(
- {name: eye, tag: Main Camera, position: [0, 2, -9], components: [Camera]}
- name: man
  components: [Player]
  children:
  - {name: right, id: right, components: [SphereCollider: {radius: 0.07}]}
  - {name: left, id: left, components: [SphereCollider: {radius: 0.07}]}
- {name: rig, components: [GameEntitiesFocusCameraRig: {distanceRange: {min: 4.6, max: 9}}, ClearView]}
)");
    GameEntity& alarm = *game.Prop("alarm", {0, 1.5f, 0});
    alarm.Get<Rigidbody>()->Kinematic(true);
    alarm.transform->Rotation(Quat::Euler(0, 180, 0));
    alarm.HashtagContainer()->AddHashtag(game.Load<Hashtag>("hashtags/eyes"));
    game.Seconds(1.5f);
    const auto eyes = alarm.GetAllBelow<PartHashtagPiece>();
    // Stops the test here if there are not two, since both are indexed below.
    ASSERT_EQ(eyes.size(), 2u);
    auto& rig = *game.Get<GameEntitiesFocusCameraRig>("rig");
    rig.GameEntities({&alarm});
    const auto lens = [&] { return LensOf(game); };
    const Vec3 usual = lens();
    // Puts each hand 6 hundredths of the way from an eye to the usual lens. At a distance of 5
    // that is 0.3 before the eye, right in its line of sight.
    for (const int i : {0, 1})
        game.Find(i ? "left" : "right")
            ->transform->Position(Lerp(eyes[i]->transform->Position(), usual, 0.06f));
    game.Frames(60);
    int free = 0;
    // Each call of lens() runs another 60 frames, so the ray's start and direction agree only
    // because the rig has come to rest. An eye counts as free when the first thing hit belongs to
    // the alarm itself.
    for (const PartHashtagPiece* eye : eyes)
        free += GameEntity::GetFrom(
                    Physics::Raycast(lens(), eye->transform->Position() - lens(), 20).collider) == &alarm;
    EXPECT_EQ(free, 2);
}
