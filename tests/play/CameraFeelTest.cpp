/*
 * Checks how the camera follows, turns, zooms and makes way, by playing scripted input and reading
 * the rig, the lens and the cut-outs afterwards. Sticks writes such input for a gamepad, Jolt
 * measures how unevenly the picture moves, and Drawing raises the events around a drawn picture,
 * since peepholes exist only between them. The first tests use the plain playground. Those about
 * furniture and cards let a pilot start a card and push props between the man and the lens.
 */
#include "engine/maths/Random.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Peepholes.h"
#include "engine/rendering/Renderer.h"
#include "game/camera/GameCameraMovement.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/camera/sight/Scenery.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/player/PlayerTeleporter.h"
#include "game/player/body/PlayerWaypointStorage.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/hands/RigidbodyAttacher.h"
#include "game/stories/play/GameMissionController.h"
#include "tests/pilots/MedalHunter.h"
#include "tests/pilots/PlayGame.h"
#include "tests/pilots/Stagehand.h"

using namespace engine;

namespace {

/// Everything the player can do with a gamepad at once.
std::string Sticks(Vec2 crawl, Vec2 look, std::string_view held = "")
{
    // The pad is connected a frame before it is used.
    std::string script = "- {frame: 1, connect: 0}\n";
    for (const auto& [axis, value] : {std::pair{"LeftX", crawl.x}, std::pair{"LeftY", crawl.y},
             std::pair{"RightX", look.x}, std::pair{"RightY", look.y}})
        script += Strings::Format("- {{frame: 2, pad: 0, axis: {0}, value: {1:0.000}}}\n", axis, value);
    // Both buttons are written each time, the one not held as up, or a zoom from an earlier script
    // would go on.
    for (const std::string_view button : {"Up", "Down"})
        script += Strings::Format(
            "- {{frame: 2, pad: 0, button: {0}, state: {1}}}\n", button, button == held ? "down" : "up");
    return script;
}

/// By how much of the screen the middle of the room changes its pace from frame to frame.
class Jolt
{
public:
    static constexpr float visible = 0.006f; ///< Who begins to turn it makes less than half of that.

    // Call it once for each frame, as it compares with the call before. If the point is seen at
    // 0.50, 0.51 and 0.53, the pace goes from 0.01 to 0.02, and the change of 0.01 is above what
    // is allowed.
    float Next()
    {
        const Vec2 seen = Camera::Main()->WorldToViewport({0, 1.5f, 1}).XY(), pace = seen - last;
        last = seen;
        const float change = Distance(std::exchange(lastPace, pace), pace);
        // The first pace is measured from nowhere and the second is compared with that one, so a
        // true change exists from the third call on.
        return ++frames > 2 ? change : 0;
    }

private:
    Vec2 last, lastPace;
    int frames = 0;
};

/// Only while the picture is drawn does anything make way in it.
struct Drawing
{
    // Makes way for as long as the object lives, and the destructor undoes it even when a check
    // leaves the scope early.
    Drawing() { Camera::BeforeDrawing.Raise(Camera::Main()); }
    ~Drawing() { Camera::AfterDrawing.Raise(Camera::Main()); }
};

}

TEST(CameraFeel, KeysMouseAndGamepadTurnAndZoomIt)
{
    struct Case
    {
        const char* held;
        // Signs only, 0 for a value that must stay as it is, so that each control is also checked
        // for what it must not touch.
        int yaw, pitch, distance; ///< Which way they go.
    };
    for (const Case& c : {
             Case{"- {frame: 60, key: L, state: down}", 1, 0, 0},
             Case{"- {frame: 60, key: J, state: down}", -1, 0, 0},
             Case{"- {frame: 60, key: I, state: down}", 0, -1, 0},
             Case{"- {frame: 60, key: K, state: down}", 0, 1, 0},
             Case{"- {frame: 60, key: Equals, state: down}", 0, 0, -1},
             Case{"- {frame: 60, key: Minus, state: down}", 0, 0, 1},
             Case{"- {frame: 60, scroll: 2}", 0, 0, -1},
             Case{"- {frame: 1, move: [640, 360]}\n- {frame: 60, mouse: 1, state: down}\n"
                  "- {frame: 62, move: [740, 460]}",
                 1, -1, 0},
             Case{"- {frame: 1, connect: 0}\n- {frame: 60, pad: 0, axis: RightX, value: 1}", 1, 0, 0},
             Case{"- {frame: 1, connect: 0}\n- {frame: 60, pad: 0, axis: RightY, value: 1}", 0, -1, 0},
             Case{"- {frame: 1, connect: 0}\n- {frame: 60, pad: 0, button: Up, state: down}", 0, 0, -1},
             Case{"- {frame: 1, connect: 0}\n- {frame: 55, pad: 0, button: LeftTrigger, state: down}\n"
                  "- {frame: 60, pad: 0, axis: LeftX, value: 1}",
                 1, 0, 0},
         })
    {
        SCOPED_TRACE(c.held);
        PlayGame game("playground");
        const auto* rig = game::GameCameraMovement::Instance();
        game.Play(c.held);
        // Ends shortly before frame 60, when the input under test begins, so the view is noted
        // while still at rest. What follows leaves about half a second for the change.
        game.Seconds(0.95f);
        const Vec3 before{rig->Yaw(), rig->Pitch(), rig->Distance()};
        game.Seconds(0.55f);
        EXPECT_FALSE(game::Player::Instance()->IsDoingAction());
        // Small drifts count as no movement: with a limit of 8, a change of 5 gives 0 and one of
        // -12 gives -1.
        const auto way = [](float change, float enough) {
            return change > enough ? 1 : change < -enough ? -1 : 0;
        };
        EXPECT_EQ(way(rig->Yaw() - before.x, 8), c.yaw);
        EXPECT_EQ(way(rig->Pitch() - before.y, 8), c.pitch);
        EXPECT_EQ(way(rig->Distance() - before.z, 0.5f), c.distance);
    }
}

TEST(CameraFeel, GoesBackToWhereItBegan)
{
    PlayGame game("playground");
    const auto* rig = game::GameCameraMovement::Instance();
    // Packs three numbers into a vector, so that one distance tells whether any of them is off.
    const auto view = [&] { return Vec3{rig->Yaw(), rig->Pitch(), rig->Distance()}; };
    game.Seconds(2);
    const Vec3 before = view();
    game.Play("- {frame: 1, key: L, state: down}\n- {frame: 1, scroll: 2}\n- {frame: 30, key: L, state: up}");
    game.Seconds(1);
    // Makes sure that the view has really been changed, or the return below would prove nothing.
    EXPECT_GT(Distance(view(), before), 10);
    game.Play("- {frame: 1, key: R}");
    game.Seconds(2);
    EXPECT_LT(Distance(view(), before), 0.1f);
}

TEST(CameraFeel, NarrowScreensShowAsMuchOfTheRoom)
{
    // Each call starts and ends a game of its own, with the same height and another width. The
    // lamp's place is a share of the width, so equal shares mean that the narrow picture reaches
    // as far to the side.
    const auto lamp = [](int width) {
        StartUp start = StartUp::Headless();
        start.screen = ScreenFacts();
        start.screen->width = width;
        start.screen->height = 720;
        PlayGame game("playground", start);
        game.Seconds(1);
        return Camera::Main()->WorldToViewport(game.Find("Lamp")->transform->Position()).x;
    };
    EXPECT_NEAR(lamp(960), lamp(1280), 0.005f);
}

// He crawls about the whole room while the player turns and zooms as he likes.
TEST(CameraFeel, LooksIntoTheRoomAndHasTheManInThePictureWhateverIsPressed)
{
    PlayGame game("playground", PlayGame::Seeded());
    const Transform* chest = game.Find("Chest")->transform;
    const Transform* eye = Camera::Main()->transform;
    float nearest = 99, farthest = 0;
    Jolt jolt;
    for (float time = 0; time < 180;) {
        // Range leaves out its upper end for whole numbers, as the five entries of zoom below need
        // it to. So he looks around in about one stretch of three, and zooms in two of five.
        const Vec2 look = Random::Range(0, 3) ? Vec2() : PlayGame::Direction(Random::Range(0.0f, 2 * Pi));
        const char* const zoom[] = {"", "", "", "Up", "Down"};
        // Each script sets both sticks anew, so a stretch without looking brings the right one
        // back to the middle.
        game.Play(Sticks(PlayGame::Direction(Random::Range(0.0f, 2 * Pi)), look, zoom[Random::Range(0, 5)]));
        const float seconds = Random::Range(0.3f, 6.0f);
        time += seconds;
        for (int frame = 0; frame < seconds * 60; ++frame) {
            game.Frames();
            const Vec3 at = eye->Position();
            ASSERT_TRUE(std::abs(at.x) < 4 && at.y > 0 && at.y < 4 && at.z < -3)
                << at.x << " " << at.y << " " << at.z << " after " << time << " s";
            // A level right axis means that the picture never tilts.
            ASSERT_NEAR(eye->Right().y, 0, 0.001f);
            // The depth in z is kept as well, for the nearest and farthest distances checked at
            // the end.
            const Vec3 seen = Camera::Main()->WorldToViewport(chest->Position());
            ASSERT_TRUE(seen.x > 0.05f && seen.x < 0.95f && seen.y > 0.05f && seen.y < 0.95f)
                << seen.x << " " << seen.y << " after " << time << " s";
            // Asked once in each frame, also across the change from one script to the next, where
            // a jerk is likeliest.
            ASSERT_LT(jolt.Next(), Jolt::visible) << "after " << time << " s";
            nearest = std::min(nearest, seen.z);
            farthest = std::max(farthest, seen.z);
        }
    }
    EXPECT_GT(nearest, 3);
    EXPECT_LT(farthest, game::GameCameraMovement::Instance()->distanceRange.max + 2);
}

TEST(CameraFeel, LeansTowardTheHandThatHeSteers)
{
    using game::PlayerWaypointType;
    PlayGame game("playground");
    game.ClearAway();
    // How far the point that the camera follows is from a part of his body.
    const auto from = [&](PlayerWaypointType part) {
        const Vec3 point = game::Player::Instance()->WaypointStorage()->GetWaypoint(part)->Position();
        return Distance(game.Find("Players")->transform->Position(), point);
    };
    game.Play("- {at: 0.1, key: D, state: down}\n- {at: 1, key: D, state: up}");
    game.Seconds(2);
    // At rest the point lies on the chest. That has to hold first, or the lean below would have no
    // fixed start.
    EXPECT_LT(from(PlayerWaypointType::Chest), 0.02f);
    game.Play("- {frame: 1, key: E, state: down}\n- {frame: 5, key: W, state: down}");
    game.Seconds(1.5f);
    // The same distance to both means that the point has gone halfway toward the hand and not all
    // the way.
    EXPECT_NEAR(from(PlayerWaypointType::Chest), from(PlayerWaypointType::HandRight), 0.05f);
    game.Play("- {frame: 1, key: W, state: up}\n- {frame: 1, key: E, state: up}");
    game.Seconds(3);
    EXPECT_LT(from(PlayerWaypointType::Chest), 0.02f);
}

TEST(CameraFeel, ACardBeginsWithALookPastWhatStandsBeforeHim)
{
    game::MedalHunter he("Aunt");
    ASSERT_TRUE(he.LeaveTheShop());
    game::GameEntity* wardrobe = he.Prop("2_wardrobe");
    ASSERT_TRUE(wardrobe);
    const Vec3 man = he.Head();
    Stagehand::Move(wardrobe, {man.x, wardrobe->GetBoundsSafely().center.y, man.z - 2.3f});
    // Otherwise physics could push or topple it before the look is taken.
    Stagehand::Body(wardrobe).Kinematic(true);
    // Started only now, with the wardrobe in place, as it is the beginning of the card that has to
    // look past it.
    ASSERT_TRUE(he.Start("change"));
    const Vec3 lens = Camera::Main()->transform->Position();
    // The ray ends at his head, so what stands behind him doesn't count. Other things may be in
    // the way, just not the wardrobe.
    for (const Hit& hit : Physics::RaycastAll(lens, he.Head() - lens, Distance(he.Head(), lens)))
        EXPECT_NE(game::GameEntity::GetFrom(hit.collider.Get()), wardrobe);
}

TEST(CameraFeel, WhatStandsTooCloseBeforeHimToLookPastItHasAPeephole)
{
    game::MedalHunter he("Aunt");
    ASSERT_TRUE(he.Start("change"));
    game::Player::Instance()->Get<game::PlayerTeleporter>()->TeleportTo({0, 0, 1}, Quat::Euler(0, 90, 0));
    he.Wait(1);
    game::GameEntity* wardrobe = he.Prop("2_wardrobe");
    const auto isCut = [](const game::GameEntity* thing) { return Peepholes::IsCut(thing->object); };
    // Asks while a picture is being drawn, and each time checks as well that the teddy, which
    // isn't in the way, stays whole.
    const auto looksCut = [&] {
        const Drawing drawing;
        const bool does = isCut(wardrobe);
        EXPECT_FALSE(isCut(he.Prop("1_teddy")));
        return does;
    };
    // First without anything before him, so that the peephole below can only come from the move.
    EXPECT_FALSE(looksCut());
    const Vec3 aside = wardrobe->GetBoundsSafely().center;
    Stagehand::Body(wardrobe).Kinematic(true);
    // At 1.3 it is nearer than the 2.3 of the test before, and keeps its own height so that it
    // stays on the floor.
    Stagehand::Move(wardrobe, {he.Head().x, aside.y, he.Head().z - 1.3f});
    EXPECT_TRUE(he.Until(looksCut, 1));
    // Asked outside of a drawing, where the cut must be gone again.
    EXPECT_FALSE(isCut(wardrobe)) << "also in photographs";
    Stagehand::Move(wardrobe, aside);
    EXPECT_TRUE(he.Until(std::not_fn(looksCut), 1));
}

TEST(CameraFeel, HisOwnArmBeforeHisFaceStaysWhole)
{
    game::MedalHunter he("Aunt");
    ASSERT_TRUE(he.Start("tidy"));
    const game::Player* man = game::Player::Instance();
    Rigidbody* hand = man->Body()->handLeftRigidbody;
    hand->Kinematic(true);
    const auto isTorn = [&] {
        const Vec3 toLens = Camera::Main()->transform->Position() - he.Head();
        // Put there anew at each try, because the lens may have moved since, and the hand must
        // stay on the line to it.
        hand->Position(he.Head() + toLens.Normalized() * 0.4f);
        const Drawing drawing;
        return Peepholes::IsCut(man->object);
    };
    // Until has to run out here: the arm may not be cut at any try within the whole second.
    EXPECT_FALSE(he.Until(isTorn, 1));
}

TEST(CameraFeel, WhatTheCardAsksForIsntTornOnFurnitureThatMakesWay)
{
    game::MedalHunter he("Aunt");
    ASSERT_TRUE(he.Start("tidy"));
    game::GameEntity* named = game::GameMissionController::MissionInScene()->KeyAchieverAt(0);
    game::GameEntity* wardrobe = he.Prop("2_wardrobe");
    const float height = wardrobe->GetBoundsSafely().extents.y;
    for (game::GameEntity* thing : {named, wardrobe})
        Stagehand::Body(thing).Kinematic(true);
    const Vec3 before{he.Head().x, he.Head().y, he.Head().z - 1.3f};
    Stagehand::Move(wardrobe, before);
    // Half the height of each adds up to the distance of their middles, so one rests on the other:
    // with 1.0 and 0.2 it goes up by 1.2.
    Stagehand::Move(named, before + Vec3::Up * (height + named->GetBoundsSafely().extents.y));
    const auto makesWay = [&] {
        const Drawing drawing;
        // Checked at each try and not just at the last, so it may not be cut even while the
        // wardrobe begins to make way.
        EXPECT_FALSE(Peepholes::IsCut(named->object));
        return Peepholes::IsCut(wardrobe->object);
    };
    EXPECT_TRUE(he.Until(makesWay, 2));
}

TEST(CameraFeel, TheCloserLookThatACardAsksForEndsWithIt)
{
    game::MedalHunter he("Morning");
    const auto away = [] {
        const auto rig = game::GameCameraMovement::Instance();
        // The distance that the rig is heading for, as a share of the usual one, so the check
        // needn't wait until the camera has arrived.
        return rig->TargetDistance() / rig->DefaultDistance();
    };
    ASSERT_TRUE(he.Start("dress"));
    he.Hold(PadButton::Up);
    he.Wait(2);
    he.Hold(PadButton::Up, false);
    // Proves that zooming went well below the usual distance, so that the 1 after the change of
    // cards shows a real return.
    EXPECT_LT(away(), 0.6f);
    ASSERT_TRUE(he.GiveUp() && he.Start("alarm"));
    EXPECT_FLOAT_EQ(away(), 1);
}
