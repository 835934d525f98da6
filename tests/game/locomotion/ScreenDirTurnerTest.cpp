#include "game/locomotion/walker/StickyWalkerScreenDirTurner.h"
#include "tests/support/TestGame.h"

using namespace game;

namespace {

/// A walker that stays where it is put, and a camera 5 m before it that looks along Z.
struct Pointing
{
    TestGame game{R"(
- {name: camera, tag: Main Camera, position: [0, 0, -5], components: [Camera: {}]}
- name: walker
  components:
  - StickyWalker: {turnSpeed: 360}
  - RayCrawler: {}
  - StickyWalkerScreenDirTurner: {}
)"};
    StickyWalkerScreenDirTurner& turner =
        (game.Frames(), *TestGame::Get<StickyWalkerScreenDirTurner>("walker"));
    Crawler& crawler = *TestGame::Get<Crawler>("walker");

    void Hold(Vec2 input, int steps)
    {
        turner.ScreenDirInput(input);
        for (const int end = Time::StepCount() + steps; Time::StepCount() < end;)
            game.Frames();
    }
    void StandOn(Vec3 normal, Vec3 forward)
    {
        crawler.GroundNormal(normal);
        crawler.DirForward(forward);
    }
};

}

TEST(StickyWalkerScreenDirTurner, GoesWhereTheScreenSays)
{
    Pointing pointing;
    // All surfaces that lie in front of the walker or behind it: floor, wall, ceiling and what leans.
    for (int tilt = 0; tilt < 360; tilt += 15) {
        const Vec3 normal = Quat::Euler(static_cast<float>(tilt), 0, 0) * Vec3::Up;
        for (int turn = 0; turn < 360; turn += 45) {
            const float angle = static_cast<float>(turn) * Radians;
            const Vec2 input{std::sin(angle), std::cos(angle)};
            pointing.StandOn(normal, Vec3::Right);
            pointing.turner.ScreenDirInput(input);
            pointing.game.Frames(40);
            const Vec3 forward = pointing.crawler.DirForward();
            EXPECT_NEAR(forward.x, input.x, 0.01f) << tilt << " " << turn;
            // Seen nearly from its edge, a surface has no clear up; there it means away from the camera.
            if (std::abs(normal.z) > 0.3f)
                EXPECT_NEAR(forward.y, input.y * std::abs(normal.z), 0.01f) << tilt << " " << turn;
            else
                EXPECT_GE(forward.z * input.y * Sign(normal.y), -0.01f) << tilt << " " << turn;
            pointing.turner.ScreenDirInput({});
            pointing.game.Frames(2);
        }
    }
}

TEST(StickyWalkerScreenDirTurner, WithoutAWalkerTheGameGoesOn)
{
    TestGame game("- {name: turner, components: [StickyWalkerScreenDirTurner]}\n"
                  "- {name: walker, components: [StickyWalkerScreenDirTurner, StickyWalker]}\n");
    game.Frames(3);
    game.Find("turner")->Active(false);
    EXPECT_EQ(game.Get<StickyWalkerScreenDirTurner>("turner")->Walker(), nullptr);
}

TEST(StickyWalkerScreenDirTurner, SnapsToFixedDirections)
{
    Pointing pointing;
    pointing.turner.fixedDirectionsCount = 4;
    for (const auto& [input, snapped] :
        {std::pair{Vec2{0.3f, 0.4f}, Vec2{0, 0.5f}}, {Vec2{0.4f, 0.3f}, Vec2{0.5f, 0}},
            {Vec2{0.4f, 0.4f}, Vec2{0, std::sqrt(0.32f)}}, {Vec2{}, Vec2{}}})
    {
        pointing.turner.ScreenDirInput(input);
        EXPECT_EQ(pointing.turner.ScreenDirInput(), snapped);
    }
}

TEST(StickyWalkerScreenDirTurner, KeepsItsWayWhileTheInputIsSteady)
{
    Pointing pointing;
    const auto leansBy = [&](float degrees) {
        const Vec3 normal = Quat::Euler(degrees, 0, 0) * Vec3::Up;
        pointing.crawler.GroundNormal(normal);
        pointing.crawler.DirForward(pointing.crawler.DirForward());
    };
    pointing.StandOn(Vec3::Up, Vec3::Forward);
    pointing.Hold({0, 1}, 40);
    EXPECT_FALSE(pointing.turner.IsDirLocked());
    pointing.Hold({0, 1}, 20);
    EXPECT_TRUE(pointing.turner.IsDirLocked());

    // Up a wall behind it and on: up on the screen would now mean back, but the player means ahead.
    for (float lean = 0; lean > -170; lean -= 10) {
        leansBy(lean);
        pointing.Hold({0, 1}, 2);
    }
    EXPECT_GT(pointing.crawler.DirForward().z * -1, 0.9f);
    // Knocked off its way it comes back to it.
    pointing.crawler.DirForward(Vec3::Right);
    pointing.Hold({0, 1}, 30);
    EXPECT_GT(pointing.crawler.DirForward().z * -1, 0.9f);
    // Another direction counts at once.
    pointing.Hold({1, 0}, 60);
    EXPECT_GT(pointing.crawler.DirForward().x, 0.99f);
    pointing.Hold({0.1f, 0}, 1);
    EXPECT_FALSE(pointing.turner.IsDirLocked());
}

TEST(StickyWalkerScreenDirTurner, KeepsItsWayWhenTheGroundTurnsAway)
{
    Pointing pointing;
    pointing.StandOn(Vec3::Back, Vec3::Right);
    pointing.turner.Walker()->TurnSpeed(0);
    pointing.Hold({0, 1}, 60);
    EXPECT_FALSE(pointing.turner.IsDirLocked());
    // Still on its way round when it comes to the far side: it goes on as it is.
    pointing.StandOn(Vec3::Forward, Vec3::Right);
    pointing.turner.Walker()->TurnSpeed(10);
    pointing.Hold({0, 1}, 1);
    const Vec3 forward = pointing.crawler.DirForward();
    for (int i = 0; i < 20; ++i) {
        EXPECT_TRUE(pointing.turner.IsDirLocked());
        pointing.Hold({0, 1}, 1);
    }
    EXPECT_EQ(pointing.crawler.DirForward(), forward);
}

TEST(StickyWalkerScreenDirTurner, StepByStepUpAWallItsWayIsNotBentByWhatItCrosses)
{
    Pointing pointing;
    const Vec3 wall = Vec3::Back, slant = Quat::Euler(30, 40, 0) * wall;
    pointing.StandOn(wall, Vec3::Up);
    for (int i = 0; i < 4; ++i)
        for (const Vec3 ground : {wall, slant, wall}) {
            pointing.StandOn(ground, pointing.crawler.DirForward());
            pointing.Hold({0, 1}, 70);
            pointing.Hold({}, 5);
        }
    EXPECT_LT(Angle(pointing.crawler.DirForward(), Vec3::Up), 2);
}

TEST(StickyWalkerScreenDirTurner, DroppedFromBelowAThingItGoesOnTheSameWay)
{
    Pointing pointing;
    pointing.StandOn(Vec3::Down, Vec3::Right);
    pointing.Hold({1, 0}, 90);
    ASSERT_TRUE(pointing.turner.IsDirLocked());
    pointing.StandOn(Vec3::Up, Vec3::Left);
    pointing.Hold({1, 0}, 60);
    EXPECT_GT(pointing.crawler.DirForward().x, 0.99f);
}

TEST(StickyWalkerScreenDirTurner, OnTopOfAThingItNoLongerGoesAlongItsSide)
{
    Pointing pointing;
    pointing.StandOn(Vec3::Left, Vec3::Back);
    pointing.Hold({1, 0}, 60);
    ASSERT_TRUE(pointing.turner.IsDirLocked());
    ASSERT_LT(pointing.crawler.DirForward().z, -0.99f);
    pointing.StandOn(Vec3::Up, Vec3::Back);
    pointing.Hold({1, 0}, 60);
    EXPECT_GT(pointing.crawler.DirForward().x, 0.99f);
}

TEST(StickyWalkerScreenDirTurner, PutIntoAnotherRoomItGoesWhereThePlayerPointsThere)
{
    Pointing pointing;
    pointing.StandOn(Vec3::Up, Vec3::Forward);
    pointing.Hold({0, 1}, 60);
    ASSERT_TRUE(pointing.turner.IsDirLocked());
    pointing.crawler.TeleportTo(Vec3::Zero, Quat::Look(Vec3::Left), true);
    pointing.Hold({0, 1}, 60);
    EXPECT_GT(pointing.crawler.DirForward().z, 0.99f);
}
