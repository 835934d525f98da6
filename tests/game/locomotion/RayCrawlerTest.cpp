#include "tests/game/locomotion/Drive.h"

using namespace game;

namespace {

const std::string furniture = Box("table", {-1, 0.76f, 1.5f}, {1.6f, 0.08f, 0.9f}) +
    Box("leg", {-1.7f, 0.36f, 1.15f}, {0.1f, 0.72f, 0.1f}) +
    Box("leg", {-0.3f, 0.36f, 1.15f}, {0.1f, 0.72f, 0.1f}) +
    Box("leg", {-1.7f, 0.36f, 1.85f}, {0.1f, 0.72f, 0.1f}) +
    Box("leg", {-0.3f, 0.36f, 1.85f}, {0.1f, 0.72f, 0.1f}) + Box("step1", {3.7f, 0.1f, 1}, {0.6f, 0.2f, 1}) +
    Box("step2", {3.8f, 0.3f, 1}, {0.4f, 0.2f, 1}) + Box("step3", {3.9f, 0.5f, 1}, {0.2f, 0.2f, 1}) +
    Box("ramp", {2, 0.2f, -1.5f}, {1, 0.3f, 2}, {20, 0, 0}) + Box("shelf", {0, 2, 2.8f}, {1, 0.02f, 0.4f});

using Way = std::vector<std::string>;

}

TEST(RayCrawler, GoesRoundTheRoom)
{
    Drive drive(room + furniture);
    drive.From({0, 0, 0}, Vec3::Right);
    drive.Go(1200);
    EXPECT_EQ(
        drive.way, Way({"floor", "right", "ceiling", "left", "floor", "right", "ceiling", "left", "floor"}));
    EXPECT_EQ(drive.stops + drive.falls + drive.sinks, 0);
    EXPECT_LT(drive.longest, 0.07f);
    EXPECT_NEAR(drive.crawler.GroundPoint().z, 0, 0.001f);
}

TEST(RayCrawler, GoesOverAllThatStandsThere)
{
    struct Case
    {
        const char* what;
        Vec3 from, forward, up;
        int steps;
        Way way;
        Vec3 normal;
    };
    const Case cases[] = {
        {"along the table's underside", {-1, 0.8f, 1.5f}, Vec3::Forward, Vec3::Up, 23, {"table"}, Vec3::Down},
        {"round the table", {-1, 0.8f, 1.5f}, Vec3::Forward, Vec3::Up, 46, {"table"}, Vec3::Up},
        {"up the steps", {3, 0, 1}, Vec3::Right, Vec3::Up, 40, {"floor", "step1", "step2", "step3", "right"},
            Vec3::Left},
        {"up the ramp", {2, 0, 0}, Vec3::Back, Vec3::Up, 30, {"floor", "ramp"}, Vec3::Up},
        {"round a thin shelf", {0.1f, 2.5f, 3}, Vec3::Down, Vec3::Back, 60, {"back", "shelf", "back"},
            Vec3::Back}};
    for (const Case& one : cases) {
        Drive drive(room + furniture);
        drive.From(one.from, one.forward, one.up);
        drive.Go(one.steps);
        EXPECT_EQ(drive.way, one.way) << one.what;
        EXPECT_EQ(drive.stops + drive.falls + drive.sinks, 0) << one.what;
        EXPECT_GT(Dot(drive.crawler.GroundNormal(), one.normal), 0.9f) << one.what;
    }
}

TEST(RayCrawler, NeverSticks)
{
    Drive drive(room + furniture);
    RandomGenerator random;
    drive.From({0, 0, 0}, Vec3::Right);
    for (float length : {0.04f, 0.2f, 0.0005f})
        for (int turn = 0; turn < 1000; ++turn) {
            drive.crawler.TurnDirForward(random.Range(-90.0f, 90.0f));
            drive.Go(50, length);
        }
    EXPECT_EQ(drive.stops, 0);
    EXPECT_EQ(drive.falls, 0);
    EXPECT_EQ(drive.sinks, 0);
}

TEST(RayCrawler, FindsItsWayThroughClutter)
{
    // Things of all shapes that lie, lean and stick in each other, with gaps, wedges and pockets between
    // them.
    RandomGenerator random;
    std::string clutter;
    for (int i = 0; i < 100; ++i) {
        const char* const shapes[] = {
            "BoxCollider: {}", "SphereCollider: {}", "CapsuleCollider: {radius: 0.3}"};
        clutter += Strings::Format("- {{position: [{0}, {1}, {2}], rotation: [{3}, {4}, {5}], "
                                   "scale: [{6}, {7}, {8}], components: [{9}]}}\n",
            random.Range(-3.9f, 3.9f), random.Range(0.0f, 0.4f), random.Range(-2.9f, 2.9f),
            random.Range(-90.0f, 90.0f), random.Range(0.0f, 360.0f), random.Range(-40.0f, 40.0f),
            random.Range(0.1f, 0.8f), random.Range(0.1f, 0.8f), random.Range(0.1f, 0.8f), shapes[i % 3]);
    }
    Drive drive(room + clutter);
    drive.From({0, 4, 0}, Vec3::Forward, Vec3::Down);
    drive.Wander(random, 2000);
    EXPECT_LE(drive.stops, drive.steps / 1000);
    EXPECT_LE(drive.falls, drive.steps / 1000);
    EXPECT_EQ(drive.sinks, 0);
}

TEST(RayCrawler, CrawlsAllOverThePlayground)
{
    Drive drive("");
    KeepAcrossLoads(drive.walker.object);
    Scenes::Load("playground");
    drive.game.Frames(100);
    RandomGenerator random;
    drive.From({0, 4, -1}, Vec3::Forward, Vec3::Down);
    drive.Wander(random, 2000);
    EXPECT_LE(drive.stops, drive.steps / 1000); // Such as at the arm of the sofa.
    EXPECT_EQ(drive.falls + drive.sinks, 0);
    EXPECT_TRUE(Bounds({0, 2, 0}, {4.01f, 2.01f, 3.01f}).Contains(drive.crawler.GroundPoint()));
}

TEST(RayCrawler, MeetsWhatItCantClimb)
{
    const std::string floor = Box("floor", {0, -0.5f, 0}, {10, 1, 20}), no = "tag: Unclimbable,";
    struct Case
    {
        const char* what;
        std::string obstacle;
        float end; ///< After 0.4 m.
    };
    const Case cases[] = {{"steps over a bump", Box("bump", {0.27f, 0.015f, 0}, {0.1f, 0.03f, 1}), 0.4f},
        {"stops before a wall", Box("wall", {0.7f, 1, 0}, {1, 2, 2}, {}, no), 0.18f},
        {"stops where it is too low", Box("board", {0.7f, 0.51f, 0}, {1, 1, 2}, {}, no), 0.18f},
        {"creeps under a higher board", Box("board", {0.7f, 1.08f, 0}, {1, 2, 2}, {}, no), 0.4f}};
    for (const Case& one : cases) {
        Drive drive(floor + one.obstacle);
        drive.From({0, 0, 0}, Vec3::Right);
        drive.Go(10);
        EXPECT_NEAR(drive.crawler.GroundPoint().x, one.end, 0.001f) << one.what;
        EXPECT_EQ(drive.way.back(), "floor") << one.what;
    }

    // Along a wall that stands askew it goes on, 2 cm away.
    Drive drive(floor + Box("wall", {0.7f, 1, 0}, {1, 2, 9}, {0, 30, 0}, no));
    drive.From({0, 0, 0}, Vec3::Right);
    drive.Go(50);
    const Vec3 end = drive.crawler.GroundPoint();
    EXPECT_GT(end.z, 0.5f);
    EXPECT_NEAR(Distance(end, TestGame::Get<Collider>("wall")->ClosestPoint(end)), 0.02f, 0.001f);

    // Over a gap that is too narrow for it, to what lies behind.
    for (const float step : {0.0f, 0.03f, -0.03f}) {
        Drive gap(floor + Box("near", {-0.5f, 0.25f, 0}, {1, 0.5f, 2}) +
            Box("far", {0.65f, 0.25f + step, 0}, {1, 0.5f, 2}));
        gap.crawler.groundUpMinSpace = 0.2f;
        gap.From({-0.5f, 0.5f, 0}, Vec3::Right);
        gap.Go(20);
        EXPECT_EQ(gap.way, (Way{"near", "far"})) << step;
    }

    // On a block whose sides it can't climb it stays on top.
    Drive above(
        floor + Box("block", {0, 0.5f, 0}, {1, 1, 1}) + Box("side", {0.55f, 0.5f, 0}, {0.1f, 1, 1}, {}, no));
    above.From({0, 1, 0}, Vec3::Right);
    above.Go(50);
    EXPECT_EQ(above.way, Way{"block"});
    EXPECT_NEAR(above.crawler.GroundPoint().x, 0.48f, 0.03f);
}

TEST(RayCrawler, RidesOnWhatMoves)
{
    Drive drive(R"(
- {name: disc, scale: [4, 1, 4], components: [BoxCollider: {centre: [0, -0.5, 0]}, Rigidbody: {kinematic: true}, RigidbodyMover: {}]}
)");
    drive.From({1, 0, 0}, Vec3::Forward);
    drive.Go(1);
    RigidbodyMover& disc = *TestGame::Get<RigidbodyMover>("disc");
    const Vec3 place = drive.crawler.GroundPoint() - disc.Position();
    const auto lag = [&] {
        return Distance(drive.crawler.GroundPoint(), disc.Position() + disc.Rotation() * place);
    };
    for (int i = 0; i < 50; ++i) {
        disc.MovePosition(disc.Position() + Vec3{0, 0.01f, 0.02f});
        disc.MoveRotation(disc.Rotation() * Quat::Euler(0, 2, 0));
        drive.game.Frames();
    }
    EXPECT_GT(disc.Position().z, 0.5f);
    EXPECT_LT(lag(), 0.06f);
    drive.game.Frames(50);
    EXPECT_LT(lag(), 0.06f);
    EXPECT_EQ(drive.crawler.transform->Position(), drive.crawler.GroundPoint());
}
