/*
 * Checks components that bring an object to a target, either through its Rigidbody or by copying
 * transform values. The scenes hold a target and one or more followers; frames of 0.02 seconds let
 * physics move them, while the instant calls are mostly checked before a frame runs. The last test
 * takes the body away and expects the components to do nothing, quietly.
 */
#include "framework/motion/bodies/RigidbodyFollow.h"
#include "framework/motion/bodies/RigidbodyMover.h"
#include "framework/motion/following/CopyTransformValues.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

StartUp StepAFrame()
{
    StartUp startUp = StartUp::Headless();
    startUp.frameDelta = 0.02;
    return startUp;
}

}

TEST(RigidbodyFollow, BringsItsPointToTheTargetWithoutShooting)
{
    // Full strength makes the body kinematic, half strength leaves it to forces, and both must
    // arrive.
    for (float strength : {1.0f, 0.5f}) {
        TestGame game(R"(
- {name: target, id: target, position: [1, 0, 0], rotation: [0, 90, 0]}
- name: crate
  components:
  - Rigidbody: {useGravity: false}
  - BoxCollider
  - RigidbodyFollow: {target: $target, myOrigin: [0, 0, 0.5]}
)",
            StepAFrame());
        auto* follow = game.Get<RigidbodyFollow>("crate");
        follow->strengthScale.AddNumber(strength);
        float farthest = 0;
        for (int i = 0; i < 250; ++i) {
            game.Frames();
            // The greatest x over the whole run is kept because the final place alone would hide
            // an overshoot that has swung back.
            farthest = std::max(farthest, follow->MyWorldOrigin().x);
        }
        EXPECT_EQ(follow->MyRigidbody()->Kinematic(), strength == 1);
        // It is the chosen point, not the body's centre, that must meet the target. The point lies
        // 0.5 ahead of the centre, and a turn of 90 degrees about Y makes ahead point along +X, so
        // the centre ends at x = 0.5.
        EXPECT_NEAR(Distance(follow->MyWorldOrigin(), {1, 0, 0}), 0, 0.01f) << strength;
        EXPECT_NEAR(Angle(follow->MyRigidbody()->Rotation(), Quat::Euler(0, 90, 0)), 0, 1) << strength;
        EXPECT_LT(farthest, 1.05f) << strength;
    }
}

TEST(RigidbodyFollow, JumpsWithItsPointToTheTarget)
{
    TestGame game(R"(
- {name: target, id: target, position: [1, 0, 0], rotation: [0, 90, 0]}
- name: crate
  components:
  - Rigidbody: {useGravity: false}
  - RigidbodyFollow: {target: $target, myOrigin: [0, 0, 0.5]}
)");
    auto* follow = game.Get<RigidbodyFollow>("crate");
    // No frame follows, so both the body's position and the point derived from it must be right as
    // soon as the call returns.
    follow->FollowInstantly();
    EXPECT_EQ(follow->MyRigidbody()->Position(), Vec3(0.5f, 0, 0));
    EXPECT_EQ(follow->MyWorldOrigin(), Vec3(1, 0, 0));
}

TEST(CopyTransformValues, CopiesAfterTheFrameOrMovesTheBody)
{
    TestGame game(R"(
- {name: target, id: target, position: [1, 2, 3], rotation: [0, 90, 0], scale: [2, 2, 2]}
- {name: plain, components: [CopyTransformValues: {target: $target, copyScale: true}]}
- name: soft
  components:
  - CopyTransformValues: {target: $target, copyRotation: false, smoothPosition: {followSmoothTime: 1}}
- name: body
  components: [Rigidbody: {kinematic: true}, CopyTransformValues: {target: $target}]
)",
        StepAFrame());
    game.Frames(3);
    EXPECT_EQ(game.Find("plain")->transform->Position(), Vec3(1, 2, 3));
    EXPECT_EQ(game.Find("plain")->transform->LocalScale(), Vec3(2, 2, 2));
    EXPECT_EQ(game.Find("body")->transform->Position(), Vec3(1, 2, 3));
    // Scale is copied only on request, and the body's component does not ask for it.
    EXPECT_EQ(game.Find("body")->transform->LocalScale(), Vec3::One);
    // Three frames are 0.06 seconds, little against a smoothing time of one second.
    EXPECT_LT(game.Find("soft")->transform->Position().x, 0.5f);
    game.Get<CopyTransformValues>("soft")->CopyInstantly();
    // The extra frame shows that smoothing does not pull the object back after the instant copy.
    game.Frames();
    EXPECT_EQ(game.Find("soft")->transform->Position(), Vec3(1, 2, 3));
}

TEST(RigidbodyFollow, StopsOnlyWhatItFollowsAndRestsWithoutABody)
{
    TestGame game(R"(
- {name: target, id: target, position: [1, 0, 0]}
- name: crate
  components:
  - Rigidbody
  - BoxCollider
  - RigidbodyFollow: {target: $target, followRotation: false, autoKinematicOnFullStrength: false, supplementStrength: 1}
)",
        StepAFrame());
    auto* body = game.Get<Rigidbody>("crate");
    auto* follow = game.Get<RigidbodyFollow>("crate");
    body->Velocity(Vec3::Up);
    body->AngularVelocity(Vec3::Up);
    follow->FollowInstantly();
    // Only the position is followed here, so the jump clears the linear velocity and leaves the
    // spin alone. No frame may run before these checks, as gravity would change the velocity.
    EXPECT_EQ(body->Velocity(), Vec3::Zero);
    EXPECT_EQ(body->AngularVelocity(), Vec3::Up);

    // The recorder has to exist before the body goes, so that it hears complaints from all the
    // steps below.
    LogRecorder log;
    // `body` dangles from here on and must not be used again; `follow` lives on without it.
    DestroyNow(body);
    game.Frames(3);
    follow->FollowInstantly();
    follow->Enabled(false);
    SceneObject* bare = SceneObject::Make("bare");
    bare->Add<RigidbodyFollow>()->target = game.Find("target")->transform;
    bare->Add<RigidbodyMover>()->MovePosition(Vec3::One);
    game.Frames(3);
    // Neither component may add a Rigidbody by itself, and without one even an explicit move
    // leaves the object where it is.
    EXPECT_FALSE(bare->Get<Rigidbody>());
    EXPECT_EQ(bare->transform->Position(), Vec3::Zero);
    EXPECT_TRUE(log.Lines().empty());
}
