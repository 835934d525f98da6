/*
 * Checks what a Rigidbody does with pushes, velocities, placements and moves, how it sleeps and
 * wakes, and that fast bodies don't pass through thin ones. Many tests turn on the order of calls:
 * the body and its transform each keep a position, and they are brought together by a physics step
 * or an explicit sync. Boxes of PhysicsGame start without gravity, so motion comes only from what
 * a test does. One frame there is one step of 0.02 s, from which the expected numbers follow.
 */
#include "tests/engine/physics/PhysicsGame.h"

using namespace engine;

namespace {

/// Moves a body in the physics phase, where code usually does it.
class StepCaller : public Component
{
public:
    // Shared by all instances and run once: whichever component is stepped first takes it.
    static inline std::function<void()> action;
    void OnPhysicsStep() override
    {
        if (action)
            std::exchange(action, {})();
    }
    DESCRIBE(StepCaller, Component, ())
};

// Also fails for a distance that is not a number, as no comparison with that is true.
void ExpectNear(Vec3 a, Vec3 b, float distance = 1e-4f)
{
    EXPECT_LT(Distance(a, b), distance) << ToText(a) << " instead of " << ToText(b);
}

}

TEST(Rigidbody, PushesByEveryMode)
{
    // A box of 2 kg and 1 m: its inertia is 2/6.
    constexpr float mass = 2, inertia = mass / 6, step = 0.02f;
    struct Case
    {
        PushMode mode;
        // Change of speed and spin for a push of one unit. A Force works for one step, so it gives
        // 0.02 / 2 = 0.01 m/s and 0.02 / (1/3) = 0.06 rad/s.
        float speed, spin;
    };
    for (const Case& push :
        {Case{PushMode::Force, step / mass, step / inertia}, Case{PushMode::Impulse, 1 / mass, 1 / inertia},
            Case{PushMode::Acceleration, step, step}, Case{PushMode::VelocityChange, 1, 1}})
    {
        SCOPED_TRACE(ToText(push.mode));
        PhysicsGame game;
        // Uses a fresh box for every push and removes it again, so that neither old speed nor a
        // collision gets into the next result.
        const auto afterStep = [&](auto&& act) {
            Rigidbody* body = game.Box("box", {}, Vec3::One, mass);
            body->AngularDamping(0);
            // An Impulse of 3 gives 3 / (1/3) = 9 rad/s, which must not be cut off by the limit.
            body->MaxAngularSpeed(50);
            act(*body);
            // A push only gathers until the step; the velocity doesn't change at once.
            EXPECT_EQ(body->Velocity().Length(), 0);
            game.Frames();
            const std::pair result{body->Velocity(), body->AngularVelocity()};
            DestroyNow(body->object);
            return result;
        };
        auto [speed, spin] = afterStep([&](Rigidbody& body) { body.AddForce({0, 0, 3}, push.mode); });
        ExpectNear(speed, {0, 0, 3 * push.speed});
        ExpectNear(spin, {});
        std::tie(speed, spin) = afterStep([&](Rigidbody& body) { body.AddTorque({0, 3, 0}, push.mode); });
        ExpectNear(speed, {});
        ExpectNear(spin, {0, 3 * push.spin, 0}, 1e-3f);
        std::tie(speed, spin) = afterStep([&](Rigidbody& body) {
            // Half a metre beside the centre, a push along Z turns the box backward about Y. For
            // an Impulse that is -0.5 * 0.5 * 2 / (1/3) = -1.5 rad/s.
            body.AddForceAt({0, 0, 1}, {0.5f, 0, 0}, push.mode);
        });
        ExpectNear(speed, {0, 0, push.speed});
        // Of the modes that ignore mass, spin follows the speed that the push gives.
        ExpectNear(spin, {0, -0.5f * push.speed * mass / inertia, 0}, 1e-3f);
    }
}

TEST(Rigidbody, MovesExactlyAsItsVelocitySays)
{
    PhysicsGame game;
    Rigidbody* body = game.Box("box", {});
    body->LinearDamping(5);
    body->Velocity({1, 2, 3});
    game.Frames();
    // The step moves by the full velocity and damps afterwards: 1 - 5 * 0.02 = 0.9 of it is left
    // for the next one.
    ExpectNear(body->Position(), Vec3{1, 2, 3} * 0.02f, 1e-6f);
    ExpectNear(body->Velocity(), Vec3{1, 2, 3} * 0.9f);

    // Faster than it may turn: carried out once, then capped.
    body->Velocity({});
    // About 105 rad/s, which is a turn of 120 degrees within one step.
    body->AngularVelocity(Vec3::Up * (120 * Radians / 0.02f));
    game.Frames();
    EXPECT_NEAR(Angle(body->Rotation(), Quat::AngleAxis(120, Vec3::Up)), 0, 0.1f);
    EXPECT_NEAR(body->AngularVelocity().Length(), Physics::DefaultMaxAngularSpeed, 1e-3f);
}

TEST(Rigidbody, LiftedByBodyAndTransformEndsWhereItShould)
{
    const char* const prop = R"(
- name: prop
  components: [Rigidbody, BoxCollider]
  children:
  - name: lid
    position: [0, 1, 0]
    components: [Rigidbody, BoxCollider]
  - name: handle
    position: [1, 0, 0]
    children:
    - name: knob
      position: [1, 0, 0]
      components: [Rigidbody, BoxCollider]
)";
    for (const bool isActive : {true, false}) {
        PhysicsGame game(prop);
        Physics::Gravity({});
        game.Frames();
        SceneObject* root = game.Find("prop");
        root->Active(isActive);
        root->transform->Position({0, 100, 0});
        // The flag includes inactive objects, without which the second round would find no bodies.
        for (Rigidbody* body : root->GetAllBelow<Rigidbody>(true)) {
            // The body still has the place from before the root was moved, so adding 100 once is
            // right: 1 + 100 = 101 for the lid. Had it followed the transform already, the lid
            // would end at 201.
            const Vec3 up = body->Position() + Vec3{0, 100, 0};
            body->Position(up);
            body->transform->Position(up);
        }
        // The first look comes before any frame has run and the others after one and two frames,
        // so the places must be right at once and also stay so.
        for (int i = 0; i < 3; ++i, game.Frames()) {
            ExpectNear(game.Find("prop")->transform->Position(), {0, 100, 0});
            ExpectNear(game.Find("lid")->transform->Position(), {0, 101, 0});
            ExpectNear(game.Get<Rigidbody>("knob")->Position(), {2, 100, 0});
        }
    }
}

TEST(Rigidbody, LaterOfTwoWritesWins)
{
    PhysicsGame game;
    Rigidbody* body = game.Box("box", {});
    game.Frames();
    body->transform->Position({1, 0, 0});
    // Writing the transform doesn't reach the body until a sync or a step.
    ExpectNear(body->Position(), {});
    Physics::SyncTransforms();
    ExpectNear(body->Position(), {1, 0, 0});
    body->transform->Position({2, 0, 0});
    body->Position({3, 0, 0});
    // The other way round it is the same: outside a step the transform keeps its value until the
    // next step.
    ExpectNear(body->transform->Position(), {2, 0, 0});
    // A query already goes by the body's place, and the older write to the transform must not
    // overrule it.
    EXPECT_TRUE(Physics::AnyInSphere({3, 0, 0}, 0.1f));
    game.Frames();
    ExpectNear(body->transform->Position(), {3, 0, 0});
    body->Position({4, 0, 0});
    body->transform->Position({5, 0, 0});
    game.Frames();
    ExpectNear(body->Position(), {5, 0, 0});

    SceneObject::Make("caller")->Add<StepCaller>();
    // During the physics phase the rule differs: a write to the body shows in the transform at
    // once.
    StepCaller::action = [&] {
        body->Position({6, 0, 0});
        ExpectNear(body->transform->Position(), {6, 0, 0});
    };
    game.Frames(2);
    ExpectNear(body->transform->Position(), {6, 0, 0});
}

TEST(Rigidbody, KinematicOneCarriesAndPushes)
{
    PhysicsGame game;
    Rigidbody* lift = game.Box("lift", {0, -0.5f, 0}, {4, 1, 4});
    lift->Kinematic(true);
    Rigidbody* box = game.Box("box", {0, 0.5f, 0});
    box->UseGravity(true);
    game.Frames(50);
    ASSERT_TRUE(box->IsSleeping());
    for (int i = 1; i <= 50; ++i) {
        // Moves by 2 cm per step to the side and up, which makes 1 m/s each. The sleeping box must
        // wake and be carried along by friction.
        lift->MovePosition({0.02f * i, -0.5f + 0.02f * i, 0});
        game.Frames();
        ExpectNear(lift->Velocity(), {1, 1, 0}, 1e-3f);
    }
    ExpectNear(box->Position(), {1, 1.5f, 0}, 0.03f);
    // Becoming dynamic keeps the velocity of the last move, while becoming kinematic clears it.
    lift->Kinematic(false);
    ExpectNear(lift->Velocity(), {1, 1, 0}, 1e-3f);
    lift->Kinematic(true);
    ExpectNear(lift->Velocity(), {});
    game.Frames(60);
    lift->Position({0, -10, 0}); // A placement: the box loses its ground.
    game.Frames(10);
    // After 0.2 s of free fall it should have about -2 m/s.
    EXPECT_LT(box->Velocity().y, -1);
}

// A move is carried out once, however little it moves, and whatever the body is by then.
TEST(Rigidbody, MovesAreForgottenOnceCarriedOut)
{
    PhysicsGame game;
    Rigidbody* lift = game.Box("lift", {});
    lift->Kinematic(true);
    lift->MovePosition({});
    game.Frames();
    // A target that was kept from the move before would pull it back to the origin here.
    lift->Position({5, 0, 0});
    game.Frames();
    ExpectNear(lift->Position(), {5, 0, 0});
    lift->MovePosition({6, 0, 0});
    // The move was asked for while kinematic and is still carried out by the step that follows.
    lift->Kinematic(false);
    game.Frames();
    ExpectNear(lift->Position(), {6, 0, 0});
}

TEST(Rigidbody, StaysWhileTheOneAboveItMoves)
{
    PhysicsGame game;
    Rigidbody* upper = game.Box("upper", {});
    Rigidbody* lower = game.Box("lower", {3, 0, 0});
    lower->object->SetParent(upper->object);
    upper->Velocity({0, 1, 0});
    upper->AngularVelocity({0, 0, 1});
    game.Frames(50);
    // Physics moving the upper body must not drag the lower one along, although it is a child and
    // has its own body.
    ExpectNear(lower->transform->Position(), {3, 0, 0}, 1e-3f);
    upper->Velocity({});
    upper->AngularVelocity({});
    game.Frames();
    // A write to the transform is different: it carries the children with it, and their bodies
    // follow at the next step.
    upper->transform->Position(upper->transform->Position() + Vec3{0, 0, 5});
    game.Frames();
    ExpectNear(lower->Position(), {3, 0, 5}, 1e-3f);
}

TEST(Rigidbody, SleepsToTheBitAndWakes)
{
    PhysicsGame game;
    BoxCollider* floor = game.Wall({0, -0.5f, 0}, {10, 1, 10});
    Rigidbody* lower = game.Box("lower", {0, 0.5f, 0});
    Rigidbody* upper = game.Box("upper", {0.1f, 1.5f, 0});
    lower->UseGravity(true);
    upper->UseGravity(true);
    game.Frames(150);
    const Vec3 position = upper->Position();
    const Quat rotation = upper->Rotation();
    game.Frames(100);
    const Vec3 later = upper->Position();
    const Quat laterRotation = upper->Rotation();
    // Compares the bytes, so not even the smallest drift in sleep goes unseen.
    EXPECT_EQ(std::memcmp(&position, &later, sizeof(position)), 0);
    EXPECT_EQ(std::memcmp(&rotation, &laterRotation, sizeof(rotation)), 0);
    EXPECT_NEAR(later.y, 1.5f, 0.002f);

    upper->Velocity({}); // It has that velocity already.
    EXPECT_TRUE(upper->IsSleeping());
    // All of these run in one scene and build on each other. The one that destroys lower must stay
    // last, as others use that body.
    const std::function<void()> reasons[] = {[&] {
                                                 lower->AddForce({0, 0, 1});
                                             },
        [&] {
            floor->object->transform->Position({0, -0.6f, 0});
        },
        [&] {
            Physics::Gravity({0, -5, 0});
        },
        [&] {
            lower->Position({0, 5, 0});
        },
        [&] { DestroyNow(lower->object); }};
    for (const auto& reason : reasons) {
        game.Frames(200);
        // Without this check a reason could seem to work just because upper had not yet fallen
        // asleep.
        ASSERT_TRUE(upper->IsSleeping());
        reason();
        game.Frames();
        EXPECT_FALSE(upper->IsSleeping());
    }
}

TEST(Rigidbody, ShowsItselfBetweenStepsWhenAsked)
{
    StartUp start = StartUp::Headless();
    // Four frames per physics step of 0.02 s, so three of four frames have no new position from
    // physics.
    start.frameDelta = 0.005;
    TestGame game("", start);
    Rigidbody* body = PhysicsGame::Box("box", {});
    body->Interpolate(Interpolation::Interpolate);
    body->Velocity({1, 0, 0});
    // Lets a few steps pass first, as there must be positions to interpolate between.
    game.Frames(20);
    float shown = body->transform->Position().x;
    for (int i = 0; i < 20; ++i) {
        game.Frames();
        EXPECT_NEAR(body->transform->Position().x - shown, 0.005f, 1e-4f);
        shown = body->transform->Position().x;
        // The body itself still jumps from step to step: at 1 m/s its place is a multiple of 0.02,
        // and only what the transform shows is smooth.
        EXPECT_NEAR(std::remainder(body->Position().x, 0.02f), 0, 1e-4f);
    }
}

TEST(Rigidbody, RefusesWhatCanNotBe)
{
    PhysicsGame game;
    Rigidbody* body = game.Box("vase", {1, 2, 3});
    LogRecorder log;
    const float nan = std::nanf("");
    body->Position({nan, 0, 0});
    body->MovePosition({0, std::numeric_limits<float>::infinity(), 0});
    body->Velocity({0, nan, 0});
    body->AddForce({nan, nan, nan});
    body->Mass(0);
    body->Mass(nan);
    body->Get<BoxCollider>()->Size({1, nan, 1});
    auto* hinge = body->object->Add<HingeJoint>();
    hinge->Stiffness(nan);
    hinge->Axis({nan, 0, 0});
    // One warning for each refused call, from the first Position to the hinge's Axis.
    EXPECT_EQ(log.Count(LogKind::Warning), 9);
    EXPECT_TRUE(log.Contains("vase"));
    game.Frames();
    ExpectNear(body->Position(), {1, 2, 3});

    // Nothing of this makes sense, and none of it does harm.
    body->transform->LocalScale({0, 1, -2});
    SceneObject* hollow = SceneObject::Make("hollow", body->object);
    // Never gets a mesh.
    hollow->Add<MeshCollider>();
    Rigidbody* other = game.Box("other", {1, 2, 3});
    other->Kinematic(true);
    body->Kinematic(true);
    // Neither end can give way, as both are kinematic, and they also lie in the same place.
    body->object->Add<FixedJoint>()->ConnectedBody(other);
    game.Frames(3);
    EXPECT_TRUE(IsFinite(body->Position()));
}

TEST(Rigidbody, FastOneStopsAtThinWalls)
{
    for (const float speed : {5.0f, 20.0f, 60.0f}) {
        PhysicsGame game;
        game.Wall({3, 0, 0}, {0.02f, 4, 4});
        Rigidbody* ball = game.Box("ball", {}, Vec3::One * 0.1f);
        ball->Velocity({speed, 0, 0});
        game.Frames(50);
        // The wall begins at 2.99 and the ball is half of 0.1 wide, so it should stop near 2.94.
        // At 60 m/s it covers 1.2 m per step, sixty times the thickness of the wall.
        EXPECT_LT(ball->Position().x, 2.96f);
        EXPECT_GT(ball->Position().x, 2);
    }
}

// From fifty distances, as all depends on where a step happens to end.
TEST(Rigidbody, FastBallMeetsAThinPropWhateverThatDoes)
{
    for (const float speedOfProp : {0.0f, 2.0f, -3.0f, -30.0f}) {
        PhysicsGame game;
        int through = 0;
        for (int i = 0; i < 50; ++i) {
            // The ball covers 0.6 m per step. Fifty places 2.4 cm apart span two such steps, so
            // the prop is met at every part of one.
            Rigidbody* prop = game.Box("prop", {4 + 0.024f * i, 0, 0}, {0.1f, 1, 1}, 20);
            game.Frames(i % 2 ? 30 : 0); // Now it sleeps.
            // For a speed of 0 this leaves a sleeping prop asleep, so that case is covered too.
            prop->Velocity({speedOfProp, 0, 0});
            SceneObject* ball = SceneObject::Make("ball");
            ball->Add<SphereCollider>()->Radius(0.05f);
            auto* body = ball->Add<Rigidbody>();
            body->UseGravity(false);
            body->Velocity({30, 0, 0});
            game.Frames(15);
            // Counts the balls that ended behind the prop, wherever the prop itself has gone.
            through += body->Position().x > prop->Position().x;
            DestroyNow(ball);
            DestroyNow(prop->object);
        }
        EXPECT_EQ(through, 0) << speedOfProp;
    }
}

// The one is probed at the toy and the other where it lies, so neither has seen the wall.
TEST(Rigidbody, FastOneAndTheToyThatItStrikesStayBeforeTheWall)
{
    for (int i = 0; i < 20; ++i) {
        PhysicsGame game;
        game.Wall({3, 0, 0}, {0.02f, 40, 40});
        const Rigidbody* toy = game.Box("toy", {2.7f, 0, 0}, Vec3::One * 0.1f, 0.5f);
        // Twenty starts 3 cm apart cover one step of 0.6 m. The brick is twenty times as heavy as
        // the toy and drives it towards the wall, 0.24 m behind it.
        Rigidbody* brick = game.Box("brick", {0.03f * i, 0, 0}, Vec3::One * 0.15f, 10);
        brick->Velocity({30, 0, 0});
        game.Frames(20);
        EXPECT_LT(toy->Position().x, 3) << i;
        EXPECT_LT(brick->Position().x, 3) << i;
    }
}

TEST(Rigidbody, TakesCollidersFromBelowAndLeavesThem)
{
    PhysicsGame game;
    Rigidbody* body = game.Box("body", {}, Vec3::One);
    SceneObject* part = SceneObject::Make("part", body->object);
    part->transform->Position({2, 0, 0});
    auto* box = part->Add<BoxCollider>();
    EXPECT_EQ(box->Body(), body);
    // Two boxes of equal size weigh the same, so the centre lies halfway. No frame is needed for
    // it to change.
    ExpectNear(body->WorldCentreOfMass(), {1, 0, 0});
    box->IsTrigger(true);
    // A trigger adds no mass.
    ExpectNear(body->WorldCentreOfMass(), {});
    box->IsTrigger(false);
    part->transform->LocalScale({1, 1, 2});
    // Mass goes by volume: the part now has 2 of 3 shares, which puts the centre at 2 * 2 / 3 =
    // 1.33 m.
    ExpectNear(body->WorldCentreOfMass(), {2 * 2 / 3.0f, 0, 0});

    part->SetParent(nullptr);
    EXPECT_EQ(box->Body(), nullptr);
    ExpectNear(body->WorldCentreOfMass(), {});
    part->SetParent(body->object);
    game.Frames();
    Destroy(body);
    // Destroy takes effect later, so until then the collider still belongs to the body.
    EXPECT_EQ(box->Body(), body);
    game.Frames(2);
    EXPECT_EQ(box->Body(), nullptr);
    // The collider outlives its body and can still be found where it was.
    EXPECT_TRUE(Physics::AnyInSphere({2, 0, 0}, 0.1f));
}
