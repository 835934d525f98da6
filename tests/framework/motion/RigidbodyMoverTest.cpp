/*
 * Asks a mover for one move and one turn, with a dynamic and a kinematic body, and checks that
 * both arrive and that the motion then ends.
 */
#include "framework/motion/bodies/RigidbodyMover.h"
#include "tests/support/TestGame.h"

using namespace framework;

TEST(RigidbodyMover, ArrivesInOneStepAndStaysThere)
{
    StartUp startUp = StartUp::Headless();
    startUp.frameDelta = 0.02;
    for (bool isKinematic : {false, true}) {
        TestGame game(
            "- name: crate\n  components: [Rigidbody: {useGravity: false}, RigidbodyMover]", startUp);
        auto* crate = game.Get<Rigidbody>("crate");
        auto* mover = game.Get<RigidbodyMover>("crate");
        crate->Kinematic(isKinematic);
        game.Frames();
        mover->MovePosition({1, 0, 0});
        mover->MoveRotation(Quat::Euler(0, 10, 0));
        // A way of 1 within a step of 0.02 seconds is a velocity of 50. It is read before a frame
        // runs, since the last check expects the velocity to be zero after three more.
        EXPECT_NEAR(mover->GetLastMovePointVelocity({}).x, 50, 0.01f);
        game.Frames(3);
        EXPECT_NEAR(crate->Position().x, 1, 0.01f) << isKinematic;
        EXPECT_NEAR(Angle(crate->Rotation(), Quat::Euler(0, 10, 0)), 0, 0.3f) << isKinematic;
        EXPECT_EQ(mover->LastMoveVelocity(), Vec3::Zero);
    }
}
