/*
 * Puts crawlers and walkers on simple boxes and checks what they hold to be ground, how they move
 * on it and what trails behind them. Most tests set up a Drive, which offers the game, a walker
 * and its crawler, and then either step the walker by hand or let frames pass. The walker turns
 * strengths and speeds into motion of the crawler, and followers and number components read the
 * crawler's pose in turn. A pose is therefore set first, and the values that depend on it are read
 * afterwards.
 */
#include "game/locomotion/crawlers/CrawlerKeepUpWith.h"
#include "game/locomotion/crawlers/CrawlerNumbers.h"
#include "game/locomotion/crawlers/CrawlerSphereCheckTail.h"
#include "tests/game/locomotion/Drive.h"

using namespace game;

TEST(Crawler, KnowsWhatItCanClimb)
{
    Drive drive(Box("plain", {}, {1, 1, 1}) + Box("forbidden", {}, {1, 1, 1}, {}, "tag: Unclimbable,") + R"(
- {name: trigger, components: [BoxCollider: {isTrigger: true}]}
- {name: billboard, rotation: [0, 0, 90], components: [BoxCollider: {}, StickyWalkerBillboardGround: {}]}
- {name: open, components: [BoxCollider: {}, StickyWalkerBillboardGround: {active: false}]}
)");
    struct Case
    {
        const char* ground;
        float lean;
        bool lock, canClimb;
    };
    // The lean is the angle in degrees between the ground's normal and straight up. With the
    // normal locked, 14.9 still passes and 16 does not. The billboard is turned by 90 and takes
    // only normals close to its own: 87.2 is 2.8 off and passes, 86.9 is 3.1 off and fails. The
    // inactive one sets no such limit.
    const Case cases[] = {{"plain", 80, false, true}, {"forbidden", 0, false, false},
        {"trigger", 0, false, false}, {"plain", 14.9f, true, true}, {"plain", 16, true, false},
        {"billboard", 87.2f, false, true}, {"billboard", 86.9f, false, false}, {"open", 50, false, true}};
    for (const Case& one : cases) {
        drive.crawler.lockGroundNormal = one.lock;
        const Vec3 normal = Quat::Euler(0, 0, one.lean) * Vec3::Up;
        // Naming the base class calls its own version of the check, even if the crawler of the
        // Drive overrides it.
        EXPECT_EQ(drive.crawler.Crawler::CanClimbOn(
                      TestGame::Get<Collider>(one.ground), {}, normal, drive.crawler.unclimbableTags),
            one.canClimb)
            << one.ground << " " << one.lean;
    }
}

TEST(Crawler, LandsOnTheNearestGround)
{
    // The nearest box starts 1 unit away but is tagged as unclimbable. The floor's top and the
    // wall's face are both 2 away, and the floor is the one expected.
    Drive drive(Box("floor", {0, -2.5f, 0}, {10, 1, 10}) + Box("wall", {-2.5f, 0, 0}, {1, 10, 10}) +
        Box("near", {0, 0, 1.5f}, {1, 1, 1}, {}, "tag: Unclimbable,"));
    int changes = 0, teleports = 0;
    const EventToken changed = drive.crawler.GroundColliderChanged.Add([&](auto...) { ++changes; });
    const EventToken teleported = drive.crawler.Teleported.Add([&](auto...) { ++teleports; });
    EXPECT_TRUE(drive.crawler.LandOnNearbyGround({}, true));
    EXPECT_EQ(drive.crawler.GroundPoint(), Vec3(0, -2, 0));
    // Landing only places the crawler. It counts as grounded after it has been updated.
    EXPECT_FALSE(drive.crawler.IsGrounded());
    drive.Go(3);
    EXPECT_TRUE(drive.crawler.IsGrounded());
    drive.From({0, -2, 0}, Vec3::Forward);
    // Both counters run over the whole test, so the landing and the later placement are counted
    // together.
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(teleports, 1);
}

TEST(Crawler, TellsUphillFromDownhill)
{
    Drive drive(R"(
- name: numbers
  components:
  - CrawlerNumberSync: {targetCrawler: $walker/RayCrawler}
  - CrawlerNumberSync: {targetCrawler: $walker/RayCrawler, numberType: DirTowardsClimbOrSlide}
  - NumberByCrawlerSlopeMovement: {targetCrawler: $walker/RayCrawler}
)");
    struct Case
    {
        Vec3 normal, forward;
        float slope, climb, number;
    };
    // The slope is the angle between the normal and straight up, and the number is that angle
    // divided by 180, so 45 gives 0.25. The climb is 1 going up, -1 going down and 0 straight
    // across. The last case has vectors of other lengths than 1, and only their direction may
    // count.
    const Case cases[] = {{Vec3::Up, Vec3::Forward, 0, 0, 0}, {Vec3::Down, Vec3::Forward, 180, 1, 1},
        {Vec3::Right, Vec3::Up, 90, 1, 0.5f}, {Vec3::Right, Vec3::Down, 90, -1, 0.5f},
        {Vec3::Right, Vec3::Forward, 90, 0, 0.5f}, {{1, 1, 0}, {1, -1, 0}, 45, -1, 0.25f}};
    // In the order of the scene text: the first gives the slope, the second the direction of the
    // climb.
    const auto syncs = TestGame::Find("numbers")->GetAll<CrawlerNumberSync>();
    for (const Case& one : cases) {
        drive.crawler.GroundNormal(one.normal);
        drive.crawler.DirForward(one.forward);
        EXPECT_NEAR(syncs[0]->ValueAsFloat(), one.slope, 0.001f);
        EXPECT_NEAR(syncs[1]->ValueAsFloat(), one.climb, 0.001f);
        EXPECT_NEAR(
            TestGame::Get<NumberByCrawlerSlopeMovement>("numbers")->ValueAsFloat(), one.number, 0.001f);
    }
}

TEST(StickyWalker, TurnsWishesIntoMotion)
{
    Drive drive(Box("floor", {0, -0.5f, 0}, {10, 1, 10}));
    StickyWalker& walker = drive.walker;
    walker.ForwardStrength(1);
    walker.SidewardStrength(-1);
    const NumberStack::Number slow = walker.sidewardSpeedScaler.AddNumber("mud", 0.5f);
    walker.UpdateCrawler(0.02f);
    // Both speeds are 2. Sideward, -2 * 0.5 * 0.02 = -0.02, slowed by the mud, and forward 2 *
    // 0.02 = 0.04.
    EXPECT_EQ(drive.crawler.GroundPoint(), Vec3(-0.02f, 0, 0.04f));
    walker.sidewardSpeedScaler.RemoveNumber(slow);

    // A move of 0.1 within a step of 0.02 is a speed of 5, which is added to the 2 of walking and
    // makes 7. It is used up in that step, so the next one is back at 2.
    walker.Move({0, 0, 0.1f});
    walker.UpdateCrawler(0.02f);
    EXPECT_EQ(walker.LocalVelocity(), Vec3(-2, 0, 7));
    walker.UpdateCrawler(0.02f);
    EXPECT_EQ(walker.LocalVelocity(), Vec3(-2, 0, 2));

    // Toward a target it turns no farther than that, and freely again in the next step.
    drive.crawler.DirForward(Vec3::Forward);
    const Vec3 target = Quat::Euler(0, -0.3f, 0) * Vec3::Forward;
    walker.TurnToTargetForward(target, 1);
    walker.UpdateCrawler(0.02f);
    EXPECT_NEAR(SignedAngle(Vec3::Forward, drive.crawler.DirForward(), Vec3::Up), -0.3f, 0.03f);
    // An unhindered step turns by 0.6 degrees, so the first one was cut short at 0.3. The limit
    // holds for that step alone, and the turning goes on: -0.3 - 0.6 = -0.9.
    walker.UpdateCrawler(0.02f);
    EXPECT_NEAR(SignedAngle(Vec3::Forward, drive.crawler.DirForward(), Vec3::Up), -0.9f, 0.03f);
}

TEST(CrawlerKeepUpWith, MovesOrJumpsAfterItsTarget)
{
    struct Case
    {
        float distance, angle, left, leftAngle;
    };
    // Up to 0.2 units and 30 degrees the follower may lag behind, so the first case stays as it
    // is. The others are brought back to exactly that limit, however far off they start.
    for (const Case& one : {Case{0.1f, 20, 0.1f, 20}, Case{0.25f, 45, 0.2f, 30}, Case{3, 170, 0.2f, 30}}) {
        Drive drive(Box("floor", {0, -0.5f, 0}, {10, 1, 10}) + "- {name: leader}\n");
        CrawlerKeepUpWith& follower = *drive.walker.object->Add<CrawlerKeepUpWith>();
        Transform& leader = *TestGame::Find("leader")->transform;
        leader.Position({0, 0, one.distance});
        leader.Rotation(Quat::Euler(0, one.angle, 0));
        follower.Target(&leader);
        drive.game.Frames(3);
        EXPECT_NEAR(Distance(leader.Position(), follower.transform->Position()), one.left, 0.001f);
        EXPECT_NEAR(Angle(leader.Rotation(), follower.transform->Rotation()), one.leftAngle, 0.1f);
    }
}

TEST(CrawlerSphereCheckTail, TrailsOverTheGround)
{
    for (bool batched : {false, true}) {
        // The block lies across the path as a step one unit high, so the tail has to get round
        // inner and outer corners.
        Drive drive(room + Box("block", {0, 0.5f, 1}, {8, 1, 1}) + R"(
- name: tail
  components:
  - CrawlerSphereCheckTail: {followTarget: $walker/Transform, crawler: $walker/RayCrawler,
      sphereSweepCenter: [0, 0.25, 0], sphereCenter: [0, 0, 0]}
)");
        CrawlerSphereCheckTail& tail = *TestGame::Get<CrawlerSphereCheckTail>("tail");
        // The flag is static and shared by all tails, so it is set in each pass before any frame
        // runs.
        CrawlerSphereCheckTail::useOverlapSphereCommand = batched;
        drive.From({0.2f, 0, -2}, Vec3::Forward);
        drive.walker.ForwardSpeed(0.5f);
        drive.walker.ForwardStrength(1);
        int deep = 0;
        float farthest = 0;
        // At 0.5 units a second, 1500 frames make a way of about 12.5 units, enough for many
        // corners.
        for (int i = 0; i < 1500; ++i) {
            drive.game.Frames();
            const Vec3 at = tail.transform->Position();
            // Counts the frames in which a sphere around the tail touches anything. Up to 75 of
            // 1500 are allowed, one in twenty.
            deep += Physics::AnyInSphere(at, 0.2f);
            // Measured from a point 0.25 above the crawler's feet in its own frame, so it stays
            // the right point on walls and ceilings.
            farthest = std::max(farthest, Distance(at, drive.crawler.transform->PointToWorld({0, 0.25f, 0})));
        }
        // Only for a moment in each corner that it turns round.
        EXPECT_LT(deep, 75);
        EXPECT_LT(farthest, 0.51f);
    }
}
