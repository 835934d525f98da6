/*
 * Checks how a muscle pulls a rigid body to its own place: it arrives without much overshoot,
 * pulls in proportion to its strength, and stays bounded when it pulls off centre. The tests share
 * one scene, a weightless rod at the origin and a muscle 1 m away on X, and advance it by frames
 * of 0.02 s.
 */
#include "game/player/limbs/RigidbodyAttractor.h"
#include "tests/game/FramesOf.h"
#include "tests/support/TestGame.h"

using namespace game;

namespace {

constexpr const char* pulledRod = R"(
- name: muscle
  position: [1, 0, 0]
  components: [RigidbodyAttractor: {targetRigidbody: $rod/Rigidbody, attractWaypoint: $end}]
- name: rod
  id: rod
  components:
  - Rigidbody: {useGravity: false}
  - CapsuleCollider: {radius: 0.05, height: 0.6}
  children: [{name: end, id: end}]
)";

}

TEST(RigidbodyAttractor, BringsABoneToItselfWithoutOvershoot)
{
    struct Case
    {
        // The farthest x that the pulled point may reach. The goal is at x = 1, so 1.2 allows 0.2
        // m of overshoot at half strength and 1.03 allows 3 cm.
        float strength, farthest;
    };
    for (const auto [strength, mostFar] : {Case{0.5f, 1.2f}, Case{1, 1.03f}, Case{2, 1.03f}}) {
        TestGame game(pulledRod, FramesOf(0.02));
        auto* muscle = game.Get<RigidbodyAttractor>("muscle");
        muscle->attractWaypoint = nullptr;
        muscle->strengthScale.AddNumber(strength);
        float farthest = 0;
        for (int i = 0; i < 100; ++i) {
            game.Frames();
            farthest = std::max(farthest, muscle->AttractPoint().x);
        }
        EXPECT_NEAR(muscle->AttractPoint().x, 1, 0.01f) << strength;
        EXPECT_LT(farthest, mostFar) << strength;
    }
}

TEST(RigidbodyAttractor, PullsAsStronglyAsItMay)
{
    struct Case
    {
        float strength, speedAfterAStep;
    };
    // From rest the smoothed way of one step of 0.02 s, with the time 0.2 s, is 3.6 cm for the 2 m to go.
    float full = 0;
    // Strength 1 must come first, because its speed becomes the measure for the others. A strength
    // of -1 has to act like 0, not push the rod away.
    for (const Case& expected : {Case{1, 1}, Case{0.5f, 0.5f}, Case{0, 0}, Case{-1, 0}}) {
        TestGame game(pulledRod, FramesOf(0.02));
        auto* muscle = game.Get<RigidbodyAttractor>("muscle");
        muscle->attractWaypoint = nullptr;
        muscle->strengthScale.AddNumber(expected.strength);
        // Ends with the first physics step, so that the speed read below is what one step gives
        // from rest.
        while (Time::StepCount() < 1)
            game.Frames();
        const float speed = muscle->AttractPointVelocity().x;
        if (expected.strength == 1)
            full = speed;
        // Without this a muscle that never pulled would pass, since 0 is any share of 0.
        EXPECT_GT(full, 0.1f);
        EXPECT_NEAR(speed, expected.speedAfterAStep * full, 1e-3f) << expected.strength;
    }
}

TEST(RigidbodyAttractor, StaysBoundedWherePulledAtTheEnd)
{
    TestGame game(pulledRod, FramesOf(0.02));
    auto* muscle = game.Get<RigidbodyAttractor>("muscle");
    auto* rod = game.Get<Rigidbody>("rod");
    // Half the rod's height of 0.6 is 0.3, so the pull now acts at the tip and turns the rod as
    // well as moving it.
    game.Find("end")->transform->LocalPosition({0, 0.3f, 0});
    float speed = 0;
    for (int i = 0; i < 1000; ++i) {
        game.Frames();
        speed = std::max(speed, rod->Velocity().Length());
    }
    EXPECT_LT(speed, 10);
    EXPECT_LT(Distance(muscle->AttractPoint(), muscle->transform->Position()), 0.5f);
}
