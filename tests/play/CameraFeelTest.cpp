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
    std::string script = "- {frame: 1, connect: 0}\n";
    for (const auto& [axis, value] : {std::pair{"LeftX", crawl.x}, std::pair{"LeftY", crawl.y},
             std::pair{"RightX", look.x}, std::pair{"RightY", look.y}})
        script += Strings::Format("- {{frame: 2, pad: 0, axis: {0}, value: {1:0.000}}}\n", axis, value);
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

    float Next()
    {
        const Vec2 seen = Camera::Main()->WorldToViewport({0, 1.5f, 1}).XY(), pace = seen - last;
        last = seen;
        const float change = Distance(std::exchange(lastPace, pace), pace);
        return ++frames > 2 ? change : 0;
    }

private:
    Vec2 last, lastPace;
    int frames = 0;
};

/// Only while the picture is drawn does anything make way in it.
struct Drawing
{
    Drawing() { Camera::BeforeDrawing.Raise(Camera::Main()); }
    ~Drawing() { Camera::AfterDrawing.Raise(Camera::Main()); }
};

}

TEST(CameraFeel, KeysMouseAndGamepadTurnAndZoomIt)
{
    struct Case
    {
        const char* held;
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
        game.Seconds(0.95f);
        const Vec3 before{rig->Yaw(), rig->Pitch(), rig->Distance()};
        game.Seconds(0.55f);
        EXPECT_FALSE(game::Player::Instance()->IsDoingAction());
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
    const auto view = [&] { return Vec3{rig->Yaw(), rig->Pitch(), rig->Distance()}; };
    game.Seconds(2);
    const Vec3 before = view();
    game.Play("- {frame: 1, key: L, state: down}\n- {frame: 1, scroll: 2}\n- {frame: 30, key: L, state: up}");
    game.Seconds(1);
    EXPECT_GT(Distance(view(), before), 10);
    game.Play("- {frame: 1, key: R}");
    game.Seconds(2);
    EXPECT_LT(Distance(view(), before), 0.1f);
}

TEST(CameraFeel, NarrowScreensShowAsMuchOfTheRoom)
{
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
        const Vec2 look = Random::Range(0, 3) ? Vec2() : PlayGame::Direction(Random::Range(0.0f, 2 * Pi));
        const char* const zoom[] = {"", "", "", "Up", "Down"};
        game.Play(Sticks(PlayGame::Direction(Random::Range(0.0f, 2 * Pi)), look, zoom[Random::Range(0, 5)]));
        const float seconds = Random::Range(0.3f, 6.0f);
        time += seconds;
        for (int frame = 0; frame < seconds * 60; ++frame) {
            game.Frames();
            const Vec3 at = eye->Position();
            ASSERT_TRUE(std::abs(at.x) < 4 && at.y > 0 && at.y < 4 && at.z < -3)
                << at.x << " " << at.y << " " << at.z << " after " << time << " s";
            ASSERT_NEAR(eye->Right().y, 0, 0.001f);
            const Vec3 seen = Camera::Main()->WorldToViewport(chest->Position());
            ASSERT_TRUE(seen.x > 0.05f && seen.x < 0.95f && seen.y > 0.05f && seen.y < 0.95f)
                << seen.x << " " << seen.y << " after " << time << " s";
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
    const auto from = [&](PlayerWaypointType part) {
        const Vec3 point = game::Player::Instance()->WaypointStorage()->GetWaypoint(part)->Position();
        return Distance(game.Find("Players")->transform->Position(), point);
    };
    game.Play("- {at: 0.1, key: D, state: down}\n- {at: 1, key: D, state: up}");
    game.Seconds(2);
    EXPECT_LT(from(PlayerWaypointType::Chest), 0.02f);
    game.Play("- {frame: 1, key: E, state: down}\n- {frame: 5, key: W, state: down}");
    game.Seconds(1.5f);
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
    Stagehand::Body(wardrobe).Kinematic(true);
    ASSERT_TRUE(he.Start("change"));
    const Vec3 lens = Camera::Main()->transform->Position();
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
    const auto isCut = [](const game::GameEntity* thing) {
        return Peepholes::CutOf(thing->object) != Peepholes::Cut::None;
    };
    const auto looksCut = [&] {
        const Drawing drawing;
        const bool does = isCut(wardrobe);
        EXPECT_FALSE(isCut(he.Prop("1_teddy")));
        return does;
    };
    EXPECT_FALSE(looksCut());
    const Vec3 aside = wardrobe->GetBoundsSafely().center;
    Stagehand::Body(wardrobe).Kinematic(true);
    Stagehand::Move(wardrobe, {he.Head().x, aside.y, he.Head().z - 1.3f});
    EXPECT_TRUE(he.Until(looksCut, 1));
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
        hand->Position(he.Head() + toLens.Normalized() * 0.4f);
        const Drawing drawing;
        return Peepholes::CutOf(man->object) != Peepholes::Cut::None;
    };
    EXPECT_FALSE(he.Until(isTorn, 1));
    const auto* gaze = man->GetBelow<game::PlayerHeadYawToCamera>().Get();
    const Vec3 lens = Camera::Main()->transform->Position(),
               nose = gaze->headBone->PointToWorld(gaze->features[3]);
    EXPECT_LT(Distance(nose, lens), Distance(hand->Position(), lens)) << "his head is drawn past it";
}

TEST(CameraFeel, WhatTheCardIsAboutMakesWayForHisFaceAlone)
{
    game::MedalHunter he("Aunt");
    ASSERT_TRUE(he.Start("tidy"));
    game::GameEntity* named = game::GameMissionController::MissionInScene()->KeyAchieverAt(0);
    ASSERT_TRUE(named);
    const auto* gaze = game::Player::Instance()->GetBelow<game::PlayerHeadYawToCamera>().Get();
    const auto makesWayFor = [&](game::GameEntity* thing) {
        Stagehand::Body(thing).Kinematic(true);
        const Vec3 usual = thing->GetBoundsSafely().center;
        Peepholes::Cut cut{};
        EXPECT_TRUE(he.Until(
            [&] {
                const Vec3 nose = gaze->AsDrawn(gaze->features[3]);
                Stagehand::Move(
                    thing, nose + (Camera::Main()->transform->Position() - nose).Normalized() * 0.6f);
                const Drawing drawing;
                cut = Peepholes::CutOf(thing->object);
                return cut != Peepholes::Cut::None;
            },
            1));
        Stagehand::Move(thing, usual);
        return cut;
    };
    EXPECT_EQ(makesWayFor(named), Peepholes::Cut::ForCore);
    EXPECT_EQ(makesWayFor(he.Prop("2_wardrobe")), Peepholes::Cut::ForAll);
    EXPECT_EQ(makesWayFor(he.Prop("1_stool")), Peepholes::Cut::ForAll) << "or his head would stick in it";
    game::Player::Instance()->Get<game::PlayerTeleporter>()->TeleportTo({0, 0, 1}, Quat::Euler(0, 330, 0));
    he.Wait(1.5f);
    EXPECT_EQ(makesWayFor(named), Peepholes::Cut::ForCore) << "his profile is seen past it, too";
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
    Stagehand::Move(named, before + Vec3::Up * (height + named->GetBoundsSafely().extents.y));
    const auto makesWay = [&] {
        const Drawing drawing;
        const bool does = Peepholes::CutOf(named->object) == Peepholes::Cut::ForAll;
        EXPECT_FALSE(does && Peepholes::ShownOf(named->object)) << "also for itself";
        return does;
    };
    EXPECT_TRUE(he.Until(makesWay, 2));
    game::Player::Instance()->ObjectsPicker()->handLeftPicker->attacher->Attach(&Stagehand::Body(named));
    EXPECT_TRUE(he.Until(std::not_fn(makesWay), 1));
    const auto goesWithIt = [&] {
        const Vec3 face = he.Head() + (Camera::Main()->transform->Position() - he.Head()).Normalized() * 0.6f;
        Stagehand::Move(named, face);
        Stagehand::Move(wardrobe, face - Vec3::Up * (height + named->GetBoundsSafely().extents.y));
        return makesWay();
    };
    EXPECT_FALSE(he.Until(goesWithIt, 1)) << "in his hand it lies on nothing";
}

TEST(CameraFeel, AToyBehindHimHopsAsideUntilItIsSeenUnlessHeIsAfterIt)
{
    for (const char* card : {"change", "tidy"}) { // In the latter he is to lay his head beside the teddy.
        SCOPED_TRACE(card);
        game::MedalHunter he("Aunt");
        ASSERT_TRUE(he.Start(card));
        game::GameEntity* teddy = he.Prop("1_teddy");
        game::Player::Instance()->Get<game::PlayerTeleporter>()->TeleportTo(
            {0, 0, 0}, Quat::Look(Vec3::Right));
        he.Wait(1.5f);
        const auto isHidden = [&] {
            const Vec3 lens = Camera::Main()->transform->Position();
            return std::ranges::any_of(
                game::MustSee::Of(game::MustSee::Face), [&](const game::MustSee& face) {
                    const Vec3 way = face.box.center - lens;
                    return face.whose == teddy &&
                        game::Scenery::IsBehindHim({lens, way.Normalized()}, way.Length());
                });
        };
        const Vec3 head = he.Head(), away = head - Camera::Main()->transform->Position();
        Stagehand::Turn(teddy, Quat::Look(Vec3::Back));
        const Vec3 behind = head + Vec3{away.x, 0, away.z}.Normalized() * 0.6f;
        Stagehand::Move(teddy, {behind.x, teddy->GetBoundsSafely().extents.y, behind.z});
        he.Wait(0.05f);
        ASSERT_TRUE(isHidden());
        he.Wait(2);
        EXPECT_EQ(isHidden(), card == std::string("tidy"));
        const Vec3 place = teddy->GetBoundsSafely().center;
        EXPECT_LT(Distance(place, behind), 0.8f);
        he.Wait(3);
        EXPECT_LT(Distance(teddy->GetBoundsSafely().center, place), 0.05f) << "and then it stays";
    }
}

/// A toy and a ghost in the bedroom, with him out of their way.
struct TeddyAndGhost
{
    game::MedalHunter he{"Attic"};
    game::GameEntity *teddy = nullptr, *ghost = nullptr, *stool = nullptr;

    TeddyAndGhost()
    {
        EXPECT_TRUE(he.Start("bump"));
        teddy = he.Prop("1_teddy");
        ghost = game::GameMissionController::MissionInScene()->KeyAchieverAt(0);
        stool = he.Prop("1_stool");
        game::Player::Instance()->Get<game::PlayerTeleporter>()->TeleportTo(
            {-2, 0, 0}, Quat::Look(Vec3::Right));
        he.Wait(1.5f);
    }
    bool IsTeddySeen() const
    {
        const Vec3 lens = Camera::Main()->transform->Position();
        return std::ranges::any_of(game::MustSee::Of(game::MustSee::Face), [&](const game::MustSee& face) {
            return face.whose == teddy && game::Scenery::IsSeen(face.box.center, teddy, lens);
        });
    }
};

TEST(CameraFeel, AToyHopsOutFromBehindAnotherFigureAndWhatHeHoldsButNotFromBehindFurniture)
{
    TeddyAndGhost room;
    auto& [he, teddy, ghost, stool] = room;
    const auto isSeen = [&room] { return room.IsTeddySeen(); };
    for (const auto& [cover, isHeld] : {std::pair{ghost, false}, {stool, false}, {stool, true}}) {
        SCOPED_TRACE(cover->Name() + (isHeld ? " in his hand" : ""));
        cover->PlayerInteractions().HasPicked(isHeld);
        for (game::GameEntity* each : {ghost, stool}) {
            Stagehand::Body(each).Kinematic(true);
            Stagehand::Move(each, {each == cover ? 0.0f : 2.0f, each->GetBoundsSafely().extents.y, 0});
        }
        const Vec3 lens = Camera::Main()->transform->Position(),
                   behind = Vec3{-lens.x, 0, -lens.z}.Normalized() * (cover == ghost ? 0.9f : 0.5f);
        Stagehand::Turn(teddy, Quat::Look(Vec3::Back));
        Stagehand::Move(teddy, {behind.x, teddy->GetBoundsSafely().extents.y, behind.z});
        he.Wait(0.05f);
        ASSERT_FALSE(isSeen());
        EXPECT_EQ(he.Until(isSeen, 0.8f), cover == ghost || isHeld);
    }
}

TEST(CameraFeel, AToyHopsNowhereBehindFurnitureAndOutAgainIfThatComesBeforeItThere)
{
    TeddyAndGhost room;
    auto& [he, teddy, ghost, stool] = room;
    const auto isSeen = [&room] { return room.IsTeddySeen(); };
    game::GameEntity* apple = he.Prop("0_apple");
    for (game::GameEntity* each : {ghost, stool, apple})
        Stagehand::Body(each).Kinematic(true);
    const auto putBefore = [](game::GameEntity* thing, Vec3 point, float gap) {
        const Vec3 way = Camera::Main()->transform->Position() - point;
        Stagehand::Move(thing, point + way.Normalized() * gap);
    };
    const auto face = [teddy] { return teddy->Get<game::KnownByFront>()->Face().center; };
    for (const float side : {-1.0f, 1.0f}) {
        SCOPED_TRACE(side);
        Stagehand::Turn(teddy, Quat::Look(Vec3::Back));
        Stagehand::Move(teddy, {0.5f, teddy->GetBoundsSafely().extents.y, 1.5f});
        Stagehand::Move(apple, {3, 3, 0});
        Stagehand::Move(stool, {0.5f + side * 0.5f, 0.4f, 0.9f});
        putBefore(ghost, face() + Vec3::Right * (side * -0.1f), 0.9f);
        he.Wait(0.05f);
        ASSERT_FALSE(isSeen());
        he.Wait(2);
        EXPECT_TRUE(isSeen());
        putBefore(apple, face(), 0.4f);
        he.Wait(0.05f);
        ASSERT_FALSE(isSeen());
        EXPECT_TRUE(he.Until(isSeen, 1));
    }
}

TEST(CameraFeel, TheMarrowBeforeHisFaceKeepsItsOwnEyes)
{
    game::MedalHunter he("Marrow");
    ASSERT_TRUE(he.Start("good"));
    game::GameEntity* marrow = he.Prop("fixture_marrow");
    marrow->HashtagContainer()->AddHashtag(
        Assets::Find("hashtags/eyes", TypeOf<game::Hashtag>())->As<game::Hashtag>());
    he.Wait(1);
    Stagehand::Body(marrow).Kinematic(true);
    const auto isCut = [&] {
        const Vec3 toLens = Camera::Main()->transform->Position() - he.Head();
        Stagehand::Move(marrow, he.Head() + toLens.Normalized() * 0.6f);
        const Drawing drawing;
        const Peepholes::Cut cut = Peepholes::CutOf(marrow->object);
        const bool is = cut != Peepholes::Cut::None;
        for (const game::MustSee& face : game::MustSee::Of(game::MustSee::Face))
            if (const auto shown = Peepholes::ShownOf(marrow->object); is && face.whose == marrow && shown) {
                EXPECT_EQ(*shown, Peepholes::Core::None);
                EXPECT_EQ(cut, Peepholes::Cut::ForCore);
            }
        return is;
    };
    EXPECT_TRUE(he.Until(isCut, 2));
}

TEST(CameraFeel, InResultsWhatStandsBeforeHimGoesWithAllThatItBears)
{
    game::MedalHunter he("Aunt");
    ASSERT_TRUE(he.Start("change"));
    game::GameMissionController::MissionInScene()->ForceComplete();
    ASSERT_TRUE(he.Until(he.In(game::GameDirectorStateType::MissionComplete), 20));
    he.Wait(2);
    const Vec3 lens = Camera::Main()->transform->Position();
    const Vec3 trunk = game::MustSee::Of(game::MustSee::Limb).back().box.center;
    game::GameEntity *stool = he.Prop("1_stool"), *apple = he.Prop("0_apple");
    const Vec3 before = trunk + (lens - trunk).Normalized() * 0.6f;
    float height = before.y;
    for (game::GameEntity* thing : {stool, apple}) {
        Stagehand::Body(thing).Kinematic(true);
        Stagehand::Move(thing, {before.x, height, before.z});
        height += stool->GetBoundsSafely().extents.y + apple->GetBoundsSafely().extents.y;
    }
    const auto haveGone = [&] {
        const Drawing drawing;
        return game::OutOfPicture::Holds(*stool) && game::OutOfPicture::Holds(*apple);
    };
    EXPECT_TRUE(he.Until(haveGone, 2));
}

TEST(CameraFeel, InResultsWhatIsNearerThanAllThatIsMeantAndCutByTheEdgeGoes)
{
    game::MedalHunter he("Aunt");
    ASSERT_TRUE(he.Start("change"));
    game::GameMissionController::MissionInScene()->ForceComplete();
    ASSERT_TRUE(he.Until(he.In(game::GameDirectorStateType::MissionComplete), 20));
    he.Wait(2);
    const Camera& camera = *Camera::Main();
    const Vec3 trunk = game::MustSee::Of(game::MustSee::Limb).back().box.center;
    const float away = Distance(camera.transform->Position(), trunk);
    game::GameEntity* stool = he.Prop("1_stool");
    Stagehand::Body(stool).Kinematic(true);
    const auto hasGone = [&] {
        const Drawing drawing;
        return game::OutOfPicture::Holds(*stool);
    };
    Stagehand::Move(stool, camera.ViewportToWorld({0, 0.55f, away * 1.1f}));
    he.Wait(0.5f);
    EXPECT_FALSE(hasGone()) << "beside him";
    Stagehand::Move(stool, camera.ViewportToWorld({0, 0.55f, away * 0.6f}));
    EXPECT_TRUE(he.Until(hasGone, 2));
}

TEST(CameraFeel, TheCloserLookThatACardAsksForEndsWithIt)
{
    game::MedalHunter he("Morning");
    const auto away = [] {
        const auto rig = game::GameCameraMovement::Instance();
        return rig->TargetDistance() / rig->DefaultDistance();
    };
    ASSERT_TRUE(he.Start("dress"));
    he.Hold(PadButton::Up);
    he.Wait(2);
    he.Hold(PadButton::Up, false);
    EXPECT_LT(away(), 0.6f);
    ASSERT_TRUE(he.GiveUp() && he.Start("alarm"));
    EXPECT_FLOAT_EQ(away(), 1);
}
