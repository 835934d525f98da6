/*
 * Checks curves and gradients at chosen times, including times outside their keys, where the
 * nearest key's value holds. Keys may be given in any order.
 */
#include "engine/maths/Curve.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr float infinite = std::numeric_limits<float>::infinity();

TEST(Curve, passesSmoothlyThroughItsKeys)
{
    const Curve rise{{0, 0}, {0.1f, 0.3f}, {0.2f, 1}}, fall{{10, 0.2f}, {2, 1}};
    // A key is time, value, slope in and slope out. With equal slopes the middle is (0.1 + 1) / 2
    // = 0.55.
    const Curve sloped{{0, 0.1f, 0, 0.9f}, {1, 1, 0.9f, 0}};
    // An infinite slope on either side of a stretch holds the earlier value until the next key: 2
    // at 1.5, then 5 at 2.
    const Curve steps{{0, 1, 0, infinite}, {1, 2}, {2, 5, infinite, 0}, {3, 7}};
    struct
    {
        const Curve& curve;
        float time, value;
    } cases[] = {{rise, 0.15f, 0.65f}, {fall, 6, 0.6f}, {fall, 1, 1}, {fall, 11, 0.2f}, {sloped, 0.5f, 0.55f},
        {steps, 0.99f, 1}, {steps, 1, 2}, {steps, 1.5f, 2}, {steps, 2, 5}, {steps, 2.5f, 6},
        {Curve{{3, 4}}, 8, 4}, {Curve{}, 8, 0}, {Curve::Linear({{4, 0}, {0, 8}, {2, 8}}), 3, 4},
        {Curve::Linear({{4, 0}, {0, 8}, {2, 8}}), 2.5f, 6}};
    for (const auto& [curve, time, value] : cases)
        EXPECT_FLOAT_EQ(curve.Evaluate(time), value) << "at " << time;
}

TEST(Curve, keepsItsKeysInOrder)
{
    Curve curve{{0, 0}, {2, 2, 1, 3}, {4, 4}};
    // Add and Move return the key's index after sorting. The key moved from 2 to 5 becomes the
    // last, index 3, and keeps its slopes.
    EXPECT_EQ(curve.Add({3, 3}), 2);
    EXPECT_EQ(curve.Move(1, 5), 3);
    curve.Remove(0);
    EXPECT_EQ(curve, (Curve{{3, 3}, {4, 4}, {5, 2, 1, 3}}));
}

TEST(Gradient, blendsColorAndOpacityApart)
{
    EXPECT_TRUE(Gradient().Evaluate(0.5f) == Color::White);

    Gradient gradient({{Color::Blue * 3, 1}, {Color::Red, 0.5f}}, {{0, 0}, {1, 0.5f}});
    EXPECT_TRUE(gradient.Evaluate(0) == (Color{1, 0, 0, 0}));
    EXPECT_TRUE(gradient.Evaluate(0.25f) == (Color{1, 0, 0, 0.5f}));
    EXPECT_TRUE(gradient.Evaluate(0.75f) == (Color{0.5f, 0, 1.5f, 1}));
    EXPECT_TRUE(gradient.Evaluate(2) == (Color{0, 0, 3, 1}));

    // A single key holds for the whole length.
    gradient.AlphaKeys({{0.25f, 0}});
    EXPECT_FLOAT_EQ(gradient.Evaluate(0.7f).a, 0.25f);
}

} // namespace
