/*
 * Checks the easing curves at known points, then the Tweener that runs a value along them, and
 * finally two things that use them in scenes: TweenerBehavior and MoveTo. Ease takes a start, an
 * end and a share of the time. The Tweener is driven by setting its elapsed time, and tells of a
 * change only if the value differs from the last one.
 */
#include "framework/wiring/time/Tweener.h"
#include "framework/motion/tweens/MoveTo.h"
#include "tests/support/TestGame.h"

using namespace framework;

TEST(Easing, GoesThroughKnownPoints)
{
    struct Case
    {
        EaseType type;
        float t, value;
    };
    // The values follow from the curves: easeInQuad at 0.5 is 0.5 squared, and easeInOutQuart at
    // 0.25 is 8 * 0.25^4 = 0.03125. Time past the end counts as 1, while punch and an unknown type
    // behave like linear.
    const Case cases[] = {
        {EaseType::easeInQuad, 0.5f, 0.25f},
        {EaseType::easeOutCubic, 0.5f, 0.875f},
        {EaseType::easeInOutQuart, 0.25f, 0.03125f},
        {EaseType::easeInOutQuint, 0.75f, 0.984375f},
        {EaseType::easeInSine, 0.5f, 0.292893f},
        {EaseType::easeInExpo, 0, 0.0009765625f},
        {EaseType::easeOutExpo, 1, 0.9990234375f},
        {EaseType::easeInOutExpo, 0.25f, 0.015625f},
        {EaseType::easeOutCirc, 0.5f, 0.866025f},
        {EaseType::linear, 0.3f, 0.3f},
        {EaseType::linear, 1.5f, 1},
        {EaseType::spring, 0.5f, 1.0510158f},
        {EaseType::easeOutBounce, 0.5f, 0.765625f},
        {EaseType::easeInBounce, 0.5f, 0.234375f},
        {EaseType::easeOutBack, 0.5f, 1.0876975f},
        {EaseType::easeInOutBack, 0.25f, -0.09968184f},
        {EaseType::easeInElastic, 0.25f, -0.005524272f},
        {EaseType::easeOutElastic, 0.25f, 0.9116117f},
        {EaseType::easeInOutElastic, 0.25f, -0.0078125f},
        {EaseType::punch, 0.3f, 0.3f},
        {static_cast<EaseType>(-7), 0.3f, 0.3f},
    };
    for (const Case& one : cases)
        EXPECT_NEAR(Ease(one.type, 0, 1, one.t), one.value, 2e-6f) << ToText(one.type) << " at " << one.t;
    // The ends need some room, as the exponential curves don't quite touch them: easeInExpo begins
    // at 2^-10, which over a range of 0.6 is about 0.0006 off.
    for (int type = 0; type <= 32; ++type) {
        EXPECT_NEAR(Ease(static_cast<EaseType>(type), 0.1f, 0.7f, 0), 0.1f, 0.001f) << type;
        EXPECT_NEAR(Ease(static_cast<EaseType>(type), 0.1f, 0.7f, 1), 0.7f, 0.001f) << type;
    }
    EXPECT_EQ(Ease(EaseType::easeInElastic, 0.1f, 0.7f, 1), 0.7f);
}

TEST(Tweener, TellsOfChangesAndOfEachTimeItArrives)
{
    Tweener tweener(2, 4, 1, EaseType::linear);
    std::string heard;
    const auto value = tweener.ValueChanged.Add([&](Tweener&, float value) { heard += ToText(value) + " "; });
    const auto end = tweener.Completed.Add([&](Tweener&) { heard += "end "; });
    // 0.5 gives 3, and its repeat is silent. 2.0 is past the end and gives 4, so 3.0 brings
    // nothing new. Going back to 0 makes it possible to arrive a second time.
    for (float time : {0.5f, 0.5f, 2.0f, 3.0f, 0.0f, 1.0f})
        tweener.TimeElapsed(time);
    EXPECT_EQ(heard, "3 4 end 2 4 end ");
    // The elapsed time itself isn't cut off at the duration of 1, only the value is.
    tweener.TimeElapsed(2);
    EXPECT_EQ(tweener.TimeElapsed(), 2);

    // Without a positive duration it still begins at the start value, and any time above 0
    // completes it.
    for (float seconds : {0.0f, -1.0f}) {
        Tweener atOnce(2, 4, seconds, EaseType::linear);
        EXPECT_EQ(atOnce.Value(), 2);
        EXPECT_FALSE(atOnce.IsCompleted());
        atOnce.TimeElapsed(0.001f);
        EXPECT_EQ(atOnce.Value(), 4);
        EXPECT_TRUE(atOnce.IsCompleted());
    }
}

TEST(Tweener, PlaysInScenes)
{
    TestGame game(R"(
- name: gauge
  components:
  - TweenerBehavior:
      playOnAwake: true
      tweener: {to: 3, time: 0.1, easeType: easeInQuad}
      valueChanged: [{target: $lamp/Transform, call: Position, value: [0, 1, 0]}]
      completed: [{target: $lamp, call: Active, value: false}]
- name: lamp
  id: lamp
)");
    auto* gauge = game.Get<TweenerBehavior>("gauge");
    int starts = 0;
    // Added before the first frame, early enough to hear the start by playOnAwake as well as the
    // one by Play.
    const auto started = gauge->started.Add([&starts] { ++starts; });
    game.Frames(2);
    EXPECT_GT(gauge->Value(), 0);
    EXPECT_EQ(game.Find("lamp")->transform->Position().y, 1);
    // Play begins again from 0. The 4 frames after it are short of the 6 that 0.1 seconds take;
    // had the first run gone on, 2 + 4 would have ended it.
    gauge->Play();
    EXPECT_EQ(gauge->Value(), 0);
    game.Frames(4);
    EXPECT_TRUE(game.Find("lamp")->Active());
    game.Frames(8);
    EXPECT_FALSE(game.Find("lamp")->Active());
    EXPECT_EQ(gauge->Value(), 3);
    EXPECT_EQ(starts, 2);
}

TEST(MoveTo, TakesThingsToTheirPlaceAfterAWhile)
{
    TestGame game("- name: coin\n- name: lost");
    game.Frames();
    Transform* coin = game.Find("coin")->transform;
    const float step = StartUp::Current().frameDelta;
    // Takes 4 steps after a delay of 2.5, so it begins between two frames.
    MoveTo(coin, {8, 0, 0}, 4 * step, 2.5f * step, EaseType::easeInQuad);
    MoveTo(game.Find("lost")->transform, {1, 1, 1}, 1);
    Destroy(game.Find("lost"));
    game.Frames(2);
    EXPECT_EQ(coin->Position(), Vec3::Zero);
    // Moved during the delay: the way must begin at 4, where the coin is when the delay ends, not
    // where it was when asked.
    coin->Position({4, 0, 0});
    game.Frames(3);
    // Of 5 frames 2.5 went to the delay, so 2.5 of 4 steps are done: 4 + 4 * 0.625 squared =
    // 5.5625.
    EXPECT_NEAR(coin->Position().x, 4 + 4 * std::pow(2.5f / 4, 2), 1e-4f);
    game.Frames(2);
    EXPECT_EQ(coin->Position(), (Vec3{8, 0, 0}));
    // Once it has arrived, the move must let go of the coin and not pull it back to 8.
    coin->Position({});
    game.Frames();
    EXPECT_EQ(coin->Position(), Vec3::Zero);
}
