#include "game/locomotion/RayCrawler.h"
#include "engine/physics/Collider.h"
#include "game/locomotion/StickyWalker.h"
#include "tests/support/TestGame.h"

using namespace game;

namespace {

std::string Box(
    const std::string& name, Vec3 centre, Vec3 size, float pitch = 0, const std::string& more = "")
{
    return Strings::Format("- {{name: {0}, position: [{1}, {2}, {3}], scale: [{4}, {5}, {6}], "
                           "rotation: [{7}, 0, 0], {8} components: [BoxCollider: {{}}]}}\n",
        name, centre.x, centre.y, centre.z, size.x, size.y, size.z, pitch, more);
}

const std::string walker = "- {name: walker, components: [StickyWalker: {}, RayCrawler: {}]}\n";

/// 8 x 4 x 6 m, closed, with thick walls.
const std::string room = walker + Box("floor", {0, -0.5f, 0}, {10, 1, 8}) +
    Box("ceiling", {0, 4.5f, 0}, {10, 1, 8}) + Box("right", {4.5f, 2, 0}, {1, 4, 8}) +
    Box("left", {-4.5f, 2, 0}, {1, 4, 8}) + Box("back", {0, 2, 3.5f}, {8, 4, 1}) +
    Box("front", {0, 2, -3.5f}, {8, 4, 1});

const std::string furniture = Box("table", {-1, 0.76f, 1.5f}, {1.6f, 0.08f, 0.9f}) +
    Box("leg1", {-1.7f, 0.36f, 1.15f}, {0.1f, 0.72f, 0.1f}) +
    Box("leg2", {-0.3f, 0.36f, 1.15f}, {0.1f, 0.72f, 0.1f}) +
    Box("leg3", {-1.7f, 0.36f, 1.85f}, {0.1f, 0.72f, 0.1f}) +
    Box("leg4", {-0.3f, 0.36f, 1.85f}, {0.1f, 0.72f, 0.1f}) + Box("step1", {3.7f, 0.1f, 1}, {0.6f, 0.2f, 1}) +
    Box("step2", {3.8f, 0.3f, 1}, {0.4f, 0.2f, 1}) + Box("step3", {3.9f, 0.5f, 1}, {0.2f, 0.2f, 1}) +
    Box("ramp", {2, 0.2f, -1.5f}, {1, 0.3f, 2}, 20);

/// Drives the walker by steps of the given length, without waiting for frames.
struct Drive
{
    TestGame game;
    StickyWalker& walker;
    Crawler& crawler;
    std::vector<std::string> way; ///< The things it came over.
    int stops = 0, falls = 0, sinks = 0;
    float longest = 0;

    explicit Drive(const std::string& scene)
        : game(scene),
          walker((game.Frames(), *TestGame::Get<StickyWalker>("walker"))),
          crawler(*TestGame::Get<Crawler>("walker"))
    {}

    void From(Vec3 point, Vec3 forward, Vec3 up = Vec3::Up)
    {
        crawler.TeleportTo(point, Quat::Look(forward, up), false);
    }
    void Go(int steps)
    {
        for (int i = 0; i < steps; ++i) {
            const Vec3 before = crawler.GroundPoint();
            walker.Move({0, 0, 0.04f});
            walker.UpdateCrawler(0.02f);
            const float moved = Distance(before, crawler.GroundPoint());
            longest = std::max(longest, moved);
            stops += moved < 0.001f;
            falls += !crawler.IsGrounded();
            sinks += Physics::AnyInSphere(crawler.GroundPoint() + crawler.GroundNormal() * 0.01f, 0.001f);
            if (crawler.IsGrounded() && (way.empty() || way.back() != crawler.GroundCollider()->Name()))
                way.push_back(crawler.GroundCollider()->Name());
        }
    }
};

}

TEST(RayCrawler, GoesRoundTheRoom)
{
    Drive drive(room + furniture);
    drive.From({0, 0, 0}, Vec3::Right);
    drive.Go(1200);
    const std::vector<std::string> way{
        "floor", "right", "ceiling", "left", "floor", "right", "ceiling", "left", "floor"};
    EXPECT_EQ(drive.way, way);
    EXPECT_EQ(drive.stops + drive.falls + drive.sinks, 0);
    EXPECT_LT(drive.longest, 0.07f);
    EXPECT_NEAR(drive.crawler.GroundPoint().z, 0, 0.001f);
}

TEST(RayCrawler, GoesRoundTheTable)
{
    Drive drive(room + furniture);
    drive.From({-1, 0.8f, 1.5f}, Vec3::Forward);
    drive.Go(150);
    EXPECT_EQ(drive.way, std::vector<std::string>{"table"});
    EXPECT_EQ(drive.stops + drive.falls + drive.sinks, 0);
}

TEST(RayCrawler, NeverStops)
{
    Drive drive(room + furniture);
    for (int walk = 0; walk < 50; ++walk) {
        drive.From({Random::Range(-3.0f, 3.0f), 0, Random::Range(-0.3f, 0.3f)},
            Quat::Euler(0, Random::Range(0.0f, 360.0f), 0) * Vec3::Forward);
        for (int turn = 0; turn < 40; ++turn) {
            drive.crawler.TurnDirForward(Random::Range(-90.0f, 90.0f));
            drive.Go(50);
        }
    }
    EXPECT_EQ(drive.stops, 0);
    EXPECT_EQ(drive.falls, 0);
    EXPECT_EQ(drive.sinks, 0);
    EXPECT_LT(drive.longest, 0.08f);
}
