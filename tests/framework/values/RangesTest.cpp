/*
 * Checks ranges and number stacks, both as plain objects and as fields that a scene fills in.
 * Ranges turn a share from 0 to 1 into a value and back, draw values at random, or tell when a
 * bound is reached. A scaler multiplies its own named numbers with those of components in the
 * scene, so the expected results are products that change with each step of the test.
 */
#include "framework/values/Ranges.h"
#include "framework/values/NumberStack.h"
#include "framework/values/RangeInt.h"
#include "framework/values/StoredNumbers.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

/// Holds what designers write.
class WalkSettings : public Component
{
public:
    ClampRangeFloat distance;
    // The scene below doesn't mention it, so it must keep these bounds.
    RandomRangeInt count{1, 2};
    NumberScaler speed;

    DESCRIBE(WalkSettings, Component, (distance, count, speed))
};

}

TEST(Ranges, WholeNumbersAreCutAndDrawn)
{
    const ClampRangeInt range{0, 10};
    // 5.5 is cut to 5. Further down -1.5 becomes -1, so cutting goes towards zero and not
    // downwards.
    EXPECT_EQ(range.Lerp(0.55f), 5);
    EXPECT_EQ(range.Lerp(-1), 0);
    EXPECT_EQ(range.LerpUnclamped(-0.15f), -1);
    EXPECT_EQ(range.InverseLerp(15), 1);

    // The least starts above anything that can be drawn and the most at the bottom, so the draws
    // alone decide. 200 draws make it all but certain that each end turns up.
    int least = 9, most = 0, mostIncluded = 0;
    for (int i = 0; i < 200; ++i) {
        const int drawn = ClampRangeInt{0, 3}.RandomValue();
        least = std::min(least, drawn);
        most = std::max(most, drawn);
        mostIncluded = std::max(mostIncluded, RandomRangeInt{0, 3}.RandomValue());
    }
    EXPECT_EQ(least, 0);
    EXPECT_EQ(most, 2) << "never the maximum";
    EXPECT_EQ(mostIncluded, 3);
}

TEST(Ranges, IntTellsWhenItReachesItsBounds)
{
    EXPECT_EQ(RangeInt(0, 0, 0).MinValue(), -1) << "bounds always differ";
    RangeInt range(0, 10, 5);
    std::string trace;
    auto changed = range.ValueChanged.Add([&](RangeInt*, int amount) { trace += ToText(amount) + " "; });
    auto most = range.MaxValueReached.Add([&](RangeInt*) { trace += "max "; });
    auto least = range.MinValueReached.Add([&](RangeInt*) { trace += "min "; });
    range.Value(10);
    // 11 is cut to 10, which is held already, so neither the change nor the bound is told again.
    range.Value(11);
    range.Value(-3);
    EXPECT_EQ(trace, "5 max -10 min ");
}

TEST(Ranges, StacksCombineAllTheyHold)
{
    TestGame game(R"(
- name: man
  id: man
  components:
  - FloatBehaviour: {maxValue: 9, currentValue: 3}
  - WalkSettings:
      distance: {min: 1, max: 4}
      speed: {numbers: [{name: a, value: 2}, {name: a, value: 0.5}], numberBehaviours: [$man/FloatBehaviour]}
)");
    WalkSettings& settings = *game.Get<WalkSettings>("man");
    EXPECT_EQ(settings.distance.Lerp(1), 4);
    EXPECT_EQ(settings.count.max, 2);

    NumberScaler& speed = settings.speed;
    // 2 × 0.5 × 3, the last being the FloatBehaviour. Two numbers may share the name a.
    EXPECT_EQ(speed.Value(), 3);
    Ref<WalkSettings> copy = Instantiate(&settings);
    // Sets the first a and leaves the second: 1 × 0.5 × 3 = 1.5.
    speed.SetNumber("a", 1);
    EXPECT_EQ(speed.Value(), 1.5f);
    EXPECT_EQ(copy->speed.Value(), 3) << "a copy has numbers of its own";

    auto mine = speed.AddNumber("mine", 2);
    // Adding the same number again doesn't count it twice: 1.5 × 2 = 3. It is shared with the
    // stack, so writing to it later takes effect at once.
    speed.AddNumber(mine);
    EXPECT_EQ(speed.Value(), 3);
    mine->value = 4;
    EXPECT_EQ(speed.Value(), 6);
    speed.RemoveNumber(mine);
    // Both numbers named a go, which leaves the 3 of the FloatBehaviour.
    speed.RemoveNumberByName("a");
    EXPECT_EQ(speed.Value(), 3);
    // The reset reaches through to the component in the scene and writes 1 there.
    speed.ResetNumbersToDefault();
    EXPECT_EQ(game.Get<FloatBehaviour>("man")->Value(), 1);
    Destroy(game.Get<FloatBehaviour>("man"));
    game.Frames();
    // An empty scaler gives 1 and an empty offsetter 0, so neither alters what it is applied to.
    EXPECT_EQ(speed.Value(), 1);
    EXPECT_EQ(NumberOffsetter().Value(), 0);
}
