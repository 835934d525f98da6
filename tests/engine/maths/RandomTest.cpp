/*
 * Checks the random generator, the shared random state and the noise function. Exact values pin
 * the sequence, while large samples test range and evenness with margins wide enough for chance.
 * The shared state is saved and put back, so other tests don't notice.
 */
#include "engine/maths/Random.h"
#include "engine/maths/Noise.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

TEST(Random, drawsTheSameEverywhere)
{
    RandomGenerator random;
    EXPECT_EQ(random.Next(), 0xe220a8397b1dcdafu);
    EXPECT_EQ(random.Next(), 0x6e789e6aa1b965f4u);
}

TEST(Random, staysInRange)
{
    RandomGenerator random(5);
    int counts[3] = {};
    float sum = 0;
    for (int i = 0; i < 30000; ++i) {
        // The upper bound is excluded for whole numbers, so adding one gives an index from 0 to 2.
        ++counts[random.Range(-1, 2) + 1];
        const float value = random.Range(3.0f, -1.0f);
        EXPECT_TRUE(value >= -1 && value <= 3);
        sum += value;
        EXPECT_NEAR(random.OnUnitSphere().Length(), 1, 1e-5f);
        EXPECT_LE(random.InsideUnitSphere().Length(), 1);
    }
    for (int count : counts)
        EXPECT_NEAR(count, 10000, 400);
    // Reversed bounds still span -1 to 3, whose middle is 1.
    EXPECT_NEAR(sum / 30000, 1, 0.03f);

    EXPECT_EQ(random.Range(7, 7), 7);
    EXPECT_EQ(random.Range(7, 2), 7);
    // The distance between these bounds doesn't fit an int, so it has to be computed in a wider or
    // unsigned type.
    constexpr int smallest = std::numeric_limits<int>::min(), largest = std::numeric_limits<int>::max();
    EXPECT_LT(random.Range(smallest, largest), largest);
}

TEST(Random, repeatsFromASeedAndAState)
{
    const Random::State before = Random::Save();
    Random::Seed(42);
    const Id128 id = Random::NewId();
    const int draw = Random::Range(0, 1'000'000);

    Random::Seed(42);
    EXPECT_EQ(Random::Range(0, 1'000'000), draw) << "an id shifts no other draw";
    EXPECT_EQ(Random::NewId(), id);
    EXPECT_NE(Random::NewId(), id);

    const Random::State saved = Random::Save();
    const float next = Random::Value();
    Random::Seed(7);
    Random::Restore(saved);
    EXPECT_EQ(Random::Value(), next);
    Random::Restore(before);
}

TEST(PerlinNoise, isSmoothEverywhere)
{
    // Floats near 250000 lie about 0.016 apart, so steps of 0.001 would show as jumps if
    // coordinates lost their double precision.
    for (double start : {-3.0, 0.0, 10000.0, -250000.0}) {
        float lowest = 1, highest = 0, before = PerlinNoise(start, start / 3);
        for (int i = 1; i < 20000; ++i) {
            const double x = start + i * 0.001;
            const float value = PerlinNoise(x, start / 3 + i * 0.0007);
            EXPECT_LT(std::abs(value - before), 0.004f) << x;
            lowest = std::min(lowest, value);
            highest = std::max(highest, value);
            before = value;
        }
        EXPECT_LT(lowest, 0.3f);
        EXPECT_GT(highest, 0.7f);
        EXPECT_GE(lowest, 0);
        EXPECT_LE(highest, 1);
        // At whole coordinates this noise is exactly in the middle.
        EXPECT_EQ(PerlinNoise(start, 17), 0.5f);
    }
}

} // namespace
