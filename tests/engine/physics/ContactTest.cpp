/*
 * Drops, switches and rolls bodies on a floor and compares the contact messages that a recording
 * component hears with what should have happened. The recorder joins the messages into one string,
 * so their order and number are checked along with their kind. It also keeps the impulse, velocity
 * and points of the latest Enter, which the impact test compares with the physics of a free fall.
 */
#include "engine/physics/Contact.h"
#include "tests/engine/physics/PhysicsGame.h"

using namespace engine;

namespace {

/// Writes down whom it touches, as "Enter floor", and keeps what it was told.
class TouchRecorder : public Component
{
public:
    std::string heard;
    std::vector<Contact::Point> points;
    Vec3 impulse, velocity;
    int stays = 0;

    void OnContactEnter(const Contact& contact) override
    {
        Note("Enter", contact);
        impulse = contact.impulse;
        velocity = contact.relativeVelocity;
        points.assign(contact.points.begin(), contact.points.end());
    }
    void OnContactStay(const Contact&) override { ++stays; }
    void OnContactExit(const Contact& contact) override
    {
        // An Exit must still carry the points of the contact that ended.
        Note("Exit", contact);
        EXPECT_FALSE(contact.points.empty());
    }

private:
    void Note(const char* what, const Contact& contact)
    {
        // The other object may be gone by the time of the Exit, as after DestroyNow; then it is
        // written as "nothing".
        heard += (heard.empty() ? "" : ", ") + std::string(what) + " " +
            (contact.otherObject ? contact.otherObject->Name() : "nothing");
    }

    DESCRIBE(TouchRecorder, Component, ())
};

const char* const boxOverFloor = R"(
- name: floor
  position: [0, -0.5, 0]
  components:
  - BoxCollider: {size: [20, 1, 20]}
- name: box
  position: [0, 3, 0]
  components:
  - Rigidbody
  - BoxCollider: {size: [0.4, 0.4, 0.4]}
  - TouchRecorder
)";

}

TEST(Contacts, ImpactArrivesWholeAndOnce)
{
    // At about 4.4 m/s the box travels some 9 cm in a step of 0.02 s. Ten heights, 1 cm apart, let
    // it reach the floor at different moments within a step.
    for (int height = 0; height < 10; ++height) {
        SCOPED_TRACE(height);
        PhysicsGame game(boxOverFloor);
        auto* body = game.Get<Rigidbody>("box");
        auto* ears = game.Get<TouchRecorder>("box");
        for (int drop = 1; drop <= 2; ++drop) {
            ears->heard.clear();
            const float fall = 1 + 0.01f * height;
            // Half the box is 0.2, so its underside starts exactly fall above the floor.
            body->Position({0, 0.2f + fall, 0});
            body->Velocity({});
            game.Frames(60);
            // The second drop begins by lifting the box off the floor, hence the Exit before the
            // new Enter.
            EXPECT_EQ(ears->heard, drop == 1 ? "Enter floor" : "Exit floor, Enter floor");
            const float speed = std::sqrt(2 * 9.81f * fall);
            // Speed is the root of 2 * g * fall, 4.43 m/s for 1 m. Impulse is mass times speed, so
            // comparing it with the speed alone counts on a mass of 1.
            EXPECT_NEAR(ears->impulse.Length(), speed, 0.1f * speed);
            // Positive although the box falls: the velocity is that of the floor as seen from the
            // box, and so it points along the normal.
            EXPECT_NEAR(ears->velocity.y, speed, 0.1f * speed);
            EXPECT_LT(Angle(ears->velocity, ears->points.at(0).normal), 1);
            EXPECT_NEAR(ears->points[0].point.y, 0, 0.01f);
        }
    }
}

TEST(Contacts, LastWhileSleepingAndEndForEveryReason)
{
    PhysicsGame game(boxOverFloor);
    auto* ears = game.Get<TouchRecorder>("box");
    auto* collider = game.Get<BoxCollider>("box");
    auto* floor = game.Get<BoxCollider>("floor");
    game.Get<Rigidbody>("box")->Position({0, 0.21f, 0});
    game.Frames(150);
    ASSERT_TRUE(game.Get<Rigidbody>("box")->IsSleeping());
    const int stays = ears->stays;
    game.Frames(10);
    // Stay comes once a step even while the box sleeps.
    EXPECT_EQ(ears->stays, stays + 10);

    // Runs one change and a single step, then returns what was heard and leaves the string empty
    // for the next.
    const auto heardAfter = [&](const std::function<void()>& change) {
        ears->heard.clear();
        change();
        game.Frames(1);
        return std::exchange(ears->heard, {});
    };
    // Without weight the box stays where it is while its contact is switched off, so switching it
    // on again finds it still touching.
    game.Get<Rigidbody>("box")->UseGravity(false);
    EXPECT_EQ(heardAfter([&] { collider->Enabled(false); }), "Exit floor");
    EXPECT_EQ(heardAfter([&] { collider->Enabled(true); }), "Enter floor");
    // Off and on within one step still counts as an end and a new beginning.
    EXPECT_EQ(heardAfter([&] {
        collider->Enabled(false);
        collider->Enabled(true);
    }),
        "Exit floor, Enter floor");
    EXPECT_EQ(heardAfter([&] { Physics::IgnorePair(collider, floor); }), "Exit floor");
    // The pair is named the other way round here, as its order must not matter.
    EXPECT_EQ(heardAfter([&] { Physics::IgnorePair(floor, collider, false); }), "Enter floor");
    EXPECT_EQ(heardAfter([&] { floor->IsTrigger(true); }), "Exit floor");
    EXPECT_EQ(heardAfter([&] { floor->IsTrigger(false); }), "Enter floor");
    EXPECT_EQ(heardAfter([&] { game.Get<Rigidbody>("box")->Kinematic(true); }), "Exit floor");
    EXPECT_EQ(heardAfter([&] { game.Get<Rigidbody>("box")->Kinematic(false); }), "Enter floor");
    EXPECT_EQ(heardAfter([&] { DestroyNow(floor->object); }), "Exit nothing");
}

TEST(Contacts, RollingBallKeepsItsGround)
{
    PhysicsGame game(R"(
- name: floor
  components:
  - BoxCollider: {centre: [0, -0.5, 0], size: [4, 1, 4]}
  - BoxCollider: {centre: [4, -0.5, 0], size: [4, 1, 4]}
- name: ball
  position: [-1, 0.1, 0]
  components: [Rigidbody: {maxAngularSpeed: 50}, SphereCollider: {radius: 0.1}, TouchRecorder]
)");
    // Rolling at 3 m/s on a radius of 0.1 takes 30 rad/s, which the limit of 50 allows. The seam
    // between the two boxes is at x = 2, and the ball must get past it.
    game.Get<Rigidbody>("ball")->Velocity({3, 0, 0});
    game.Frames(90);
    EXPECT_GT(game.Get<Rigidbody>("ball")->Position().x, 2.5f);
    // One for each collider of the floor, and no end in between.
    EXPECT_EQ(game.Get<TouchRecorder>("ball")->heard, "Enter floor, Enter floor");
}
