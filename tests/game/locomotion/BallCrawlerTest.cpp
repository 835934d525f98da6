// The ball that carries walking props, and what steers and pushes any walker.
#include "game/locomotion/crawlers/BallCrawler.h"
#include "game/locomotion/walker/StickyWalkerBonusVelocity.h"
#include "tests/game/locomotion/Drive.h"

namespace game {
namespace {

/// It sets off along Z from a point of the ground.
struct RollingBall
{
    // Has to stay the first member: the two references below are looked up in the scene it builds,
    // and members are initialised in the order of their declaration.
    TestGame game;
    StickyWalker& walker;
    BallCrawler& ball;

    // The sphere's centre is raised by its radius, so the given position is the point where the
    // ball touches the ground, whatever its size. Ten frames pass before the walker is fetched, so
    // the ball has settled before it is told to go.
    RollingBall(const std::string& objects, float radius, Vec3 from)
        : game(Strings::Format(
                   "- name: ball\n  position: [{0}, {1}, {2}]\n  components:\n"
                   "  - Rigidbody: {{useGravity: false, collisionMode: Speculative, maxAngularSpeed: 30}}\n"
                   "  - SphereCollider: {{radius: {3}, centre: [0, {3}, 0], material: "
                   "hashtags/functions/walk/slippery}}\n"
                   "  - BallCrawler\n  - StickyWalker: {{forwardSpeed: 1}}\n",
                   from.x, from.y, from.z, radius) +
              objects),
          walker((game.Frames(10), *TestGame::Get<StickyWalker>("ball"))),
          ball(*TestGame::Get<BallCrawler>("ball"))
    {
        walker.ForwardStrength(1);
    }
};

TEST(BallCrawler, KeepsItsSpeedAndStopsWhenItIsNoLongerMoved)
{
    for (const float radius : {0.03f, 0.15f, 0.5f}) {
        RollingBall roll(room, radius, {0, 0, -2});
        // At a speed of 1 and 60 frames to the second, 120 frames carry it two units, from -2 to
        // 0. The radius must make no difference to that.
        roll.game.Frames(120);
        EXPECT_NEAR(roll.ball.BallWorldCenter().z, 0, 0.1f) << radius;
        roll.walker.ForwardStrength(0);
        // A few frames to come to a halt. From then on it must not creep for a whole second.
        roll.game.Frames(3);
        const Vec3 stop = roll.ball.BallWorldCenter();
        roll.game.Frames(60);
        EXPECT_LT(Distance(roll.ball.BallWorldCenter(), stop), 0.01f) << radius;
    }
}

TEST(BallCrawler, GoesUpWallsAcrossCeilingsAndRoundEdges)
{
    // The room is crossed on the inside: floor, far wall, ceiling, near wall and floor again. The
    // box is rounded on the outside, starting on its top at 5 + 1 = 6, so its faces come in the
    // opposite order.
    const struct
    {
        std::string objects;
        Vec3 from;
        std::vector<Vec3> faces;
    } trips[] = {
        {room, {0, 0, 2}, {Vec3::Up, Vec3::Back, Vec3::Down, Vec3::Forward, Vec3::Up}},
        {Box("box", {0, 5, 0}, {2, 2, 2}), {0, 6, 0},
            {Vec3::Up, Vec3::Forward, Vec3::Down, Vec3::Back, Vec3::Up}},
    };
    for (const auto& trip : trips) {
        RollingBall roll(trip.objects, 0.2f, trip.from);
        // The lines looked for at the end are asked of the log, so logging is switched on before
        // the ball moves off.
        roll.ball.logInfo = true;
        const LogRecorder log;
        std::vector<Vec3> faces;
        // Ends as soon as all faces were met, or after 1300 frames if the ball got stuck. A face
        // counts when the ball is grounded within 2 degrees of it, and only if it differs from the
        // last one, so the slanted normals in a corner are passed over.
        for (int frame = 0; frame < 1300 && faces.size() < trip.faces.size(); ++frame, roll.game.Frames())
            for (const Vec3 face : {Vec3::Up, Vec3::Down, Vec3::Forward, Vec3::Back})
                if (roll.ball.IsGrounded() && Angle(roll.ball.GroundNormal(), face) < 2 &&
                    (faces.empty() || faces.back() != face))
                    faces.push_back(face);
        // Compared as text so that a failure shows the whole route.
        EXPECT_EQ(ToText(faces), ToText(trip.faces));
        for (const char* line :
            {"Deal with 1 contacts", "Check climbable contact collider (", "Rotate dir with speed "})
            EXPECT_TRUE(log.Contains(line)) << line;
    }
}

TEST(BallCrawler, WithItsNormalLockedItStaysOnTheFloor)
{
    RollingBall roll(room, 0.2f, {0, 0, 2});
    roll.ball.lockGroundNormal = true;
    roll.game.Frames(180);
    // Three seconds would take it to 5, but the wall at 3 holds the ball back by its radius of
    // 0.2, at 2.8.
    EXPECT_LT(Distance(roll.ball.BallWorldCenter(), {0, 0.2f, 2.8f}), 0.02f);
    EXPECT_EQ(roll.ball.GroundCollider()->Name(), "floor");
}

TEST(StickyWalkerBonusVelocity, PushesAsFarAsItsThreePhasesMake)
{
    Drive drive(room);
    auto* push = drive.walker.object->Add<StickyWalkerBonusVelocity>();
    push->stickyWalker = &drive.walker;
    push->worldVelocity = {1, 0, 0};
    drive.From({}, Vec3::Forward);
    push->Play();
    drive.game.Frames(180);
    // With a worldVelocity of 1, 1.65 units are as much as 1.65 seconds at full speed would give,
    // although 180 frames last three seconds.
    EXPECT_LT(Distance(drive.crawler.GroundPoint(), {1.65f, 0, 1.65f}), 0.05f);
}

TEST(StickyWalkerLookAtTurner, FacesItsTargetUnlessThatIsOverhead)
{
    // Seen from the walker, the targets stand about 50 and 62 degrees above the horizon, and only
    // the lower one is followed.
    for (const auto& [height, turns] : {std::pair{1.2f, true}, {1.9f, false}}) {
        TestGame game(room +
            Strings::Format("- {{name: walker, components: [RayCrawler, StickyWalker: {{turnSpeed: 90}}, "
                            "StickyWalkerLookAtTurner: {{lookPosition: [1, {0}, 0]}}]}}\n",
                height));
        // A quarter turn at 90 degrees a second takes one second, so a second and a half is
        // enough.
        game.Frames(90);
        EXPECT_LT(Angle(game.Get<RayCrawler>("walker")->DirForward(), turns ? Vec3::Right : Vec3::Forward), 2)
            << height;
    }
}

TEST(StickyWalkerTurnLimitByBodyBend, StopsOnlyTheTurnThatBendsTheBodyFarther)
{
    // The body is bent by 40 degrees and the limit, read from the tail's FloatBehaviour, is 30. A
    // turnSpeed of 0 keeps the walker from turning, so the bend is the same for both directions.
    // Turning by +1 would widen it and is scaled to 0, while -1 narrows it and stays free.
    TestGame game(room + R"(
- {name: tail, id: tail, rotation: [0, -40, 0], components: [FloatBehaviour: {maxValue: 360, currentValue: 30}]}
- name: walker
  id: walker
  components:
  - RayCrawler
  - StickyWalker: {turnSpeed: 0}
  - StickyWalkerTurnLimitByBodyBend:
      {walker: $walker, headWaypoint: {transform: $walker}, tailWaypoint: {transform: $tail}, maxBodyBendAngle: $tail}
)");
    StickyWalker& walker = *game.Get<StickyWalker>("walker");
    for (const float strength : {1.0f, -1.0f}) {
        walker.TurnStrength(strength);
        game.Frames(2);
        EXPECT_EQ(walker.turnSpeedScaler.Value(), strength > 0 ? 0 : 1);
    }
}

TEST(RayCrawlerFollower, TrailsRoundTheCornerAndFacesAhead)
{
    TestGame game(room + R"(
- {name: walker, id: walker, components: [RayCrawler, StickyWalker]}
- {name: head, id: head, position: [0, 0.5, 3], rotation: [-90, 0, 0]}
- {name: hip, components: [RayCrawlerFollower: {stickyWalker: $walker, refWaypoint: $head, distance: 1.5}]}
)");
    game.Frames(2);
    const Transform& hip = *game.Find("hip")->transform;
    // The head is on the wall at height 0.5. Of the distance of 1.5, 0.5 leads down the wall and 1
    // back along the floor, from 3 to 2.
    EXPECT_LT(Distance(hip.Position(), {0, 0, 2}), 0.12f);
    EXPECT_LT(Angle(hip.Rotation(), Quat()), 1);
}

}
}
