/*
 * Runs moving and interpolating components in headless games and compares positions and values
 * with figures worked out by hand. The lift tests share SceneWithLift, whose platform travels
 * between two marker objects and switches a lamp through its start and stop events. The other
 * tests drive transitions and curve players, whose results reach transforms directly or through
 * events written in the scene.
 */
#include "framework/motion/transitions/ValueTransitionManager.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

StartUp Tenths()
{
    StartUp startUp = StartUp::Headless();
    startUp.frameDelta = 0.1;
    return startUp;
}

// `body` is pasted in as further lines of the platform's component list, so it needs the same
// indentation and a closing line break. `end` is the x of the far marker and thus the length of a
// leg.
std::string SceneWithLift(const std::string& body, const std::string& loop, float end)
{
    return R"(
- {name: here, id: here}
- {name: there, id: there, position: [)" +
        std::to_string(end) + R"(, 0, 0]}
- name: platform
  components:
  - ObjectMovementApplier: {onMoveStart: [{target: $lamp, call: Active, value: true}],
      onMoveStop: [{target: $lamp, call: Active, value: false}]}
  - ObjectMovementTargetLoop: {origin: {transform: $here/Transform}, target: {transform: $there/Transform}, )" +
        loop + "}\n" + body + "- {name: lamp, id: lamp, active: false}";
}

}

TEST(ObjectMovement, GoesToAndFroWithRests)
{
    struct Case
    {
        float seconds, x;
        bool isMoving;
    };
    // A leg of 10 at speed 2 lasts 5 seconds and each end has a rest of one second: out from 1 to
    // 6, back from 7 to 12. A run starts as 2 * t * t, so at 1.5 the platform is at 2 * 0.5 * 0.5
    // = 0.5, and at 9.5 it is halfway back.
    const Case cases[] = {{0.9f, 0, false}, {1.5f, 0.5f, true}, {2.5f, 2.75f, true}, {6.5f, 10, false},
        {9.5f, 5, true}, {12.5f, 0, false}, {13.5f, 0.5f, true}};
    for (const char* body : {"", "  - Rigidbody: {kinematic: true}\n"}) {
        TestGame game(SceneWithLift(body, "speed: 2", 10), Tenths());
        const Transform* platform = game.Find("platform")->transform;
        for (const Case& one : cases) {
            // The small margin keeps rounding in the summed clock from costing an extra frame.
            while (Time::Now() < one.seconds - 0.01f)
                game.Frames();
            // The first frame of a run is shorter than the others.
            EXPECT_NEAR(platform->Position().x, one.x, 0.25f) << one.seconds << body;
            EXPECT_EQ(game.Find("lamp")->Active(), one.isMoving) << one.seconds << body;
        }
    }
}

TEST(ObjectMovement, NeverJumps)
{
    for (const char* loop : {"speed: 2", "speed: 0", "acceleration: 0", "speed: 5, acceleration: 1"})
        for (float distance : {0.0f, 0.3f, 1.9f, 2.0f, 2.5f, 10.0f}) {
            TestGame game(SceneWithLift("", loop, distance));
            const Transform* platform = game.Find("platform")->transform;
            float before = 0, farthest = 0;
            for (int i = 0; i < 600; ++i) {
                game.Frames();
                const float x = platform->Position().x;
                // The limit is twice a speed of 5 for a sixtieth of a second, about 0.18 with the
                // margin. ASSERT ends the test at the first jump instead of reporting the frames
                // after it.
                ASSERT_NEAR(x, before, 2 * 5 / 60.0f + 0.01f) << loop << " over " << distance;
                before = x;
                farthest = std::max(farthest, x);
            }
            EXPECT_NEAR(farthest, std::string(loop) == "speed: 0" ? 0 : distance, 0.01f) << loop;
        }
}

TEST(Lerps, FollowTheirTransition)
{
    TestGame game(R"(
- name: card
  components:
  - LerpsTransition: {autoActivate: false}
  - LerpVector3: {from: [1, 0, 0], to: [3, 0, 0]}
  - LerpVector3: {type: EulerAngles, from: [0, 350, 0], to: [0, 10, 0]}
  - LerpFloat: {from: 2, to: 10, onValueChange: [{target: $card/FloatBehaviour, call: ValueAsFloat, pass: true}]}
  - FloatBehaviour: {maxValue: 100}
  id: card
)");
    auto* card = game.Get<ValueTransitionManager>("card");
    const auto* number = game.Get<NumberBehaviour>("card");
    // The start values are applied although the transition does not activate itself. No frame is
    // run in this test, so the calls must take effect at once.
    EXPECT_EQ(card->transform->LocalPosition().x, 1);
    EXPECT_EQ(number->ValueAsFloat(), 2);
    card->ProgressValue(0.5f);
    EXPECT_EQ(number->ValueAsFloat(), 6);
    // Angles are blended as plain numbers: halfway from 350 to 10 is 180, not 0 by the short way
    // round.
    EXPECT_NEAR(card->transform->LocalEulers().y, 180, 0.01f);
    card->TransitionIn(true);
    EXPECT_EQ(card->transform->LocalPosition().x, 3);
}

TEST(CurvePlayer, TellsScenesOfItsWay)
{
    TestGame game(R"(
- name: flower
  components:
  - CurvePlayer: {time: 0.5}
  - CurvePlayerVector3: {valueTo: [4, 4, 4], onValueUpdate: [{target: $flower/Transform, call: LocalScale, pass: true}]}
  id: flower
)",
        Tenths());
    const Transform* flower = game.Find("flower")->transform;
    game.Frames(3);
    EXPECT_GT(flower->LocalScale().x, 0);
    EXPECT_LT(flower->LocalScale().x, 4);
    // Eight frames of a tenth outlast the half second, and the end value must be met exactly.
    game.Frames(5);
    EXPECT_EQ(flower->LocalScale().x, 4);
}

TEST(ObjectMovement, KeepsItsAccelerationWhereALegHasRoomForIt)
{
    TestGame game(SceneWithLift("", "speed: 2", 2.5f), Tenths());
    while (Time::Now() < 1.35f)
        game.Frames();
    const float seconds = Time::Now() - 1;
    // This is the way at an acceleration of 4, about 2 * 0.35 * 0.35 = 0.245 after the first rest.
    // Covering 2.5 in 2.5 / 2 = 1.25 seconds would take at least 6.4, and the platform would be
    // well ahead of this.
    EXPECT_NEAR(game.Find("platform")->transform->Position().x, 2 * seconds * seconds, 0.01f);
}
