/*
 * Checks the number helpers at their edges: conversion to integers, angles, repeating and
 * interpolation, and SmoothDamp. SmoothDamp carries its speed from call to call in the velocity it
 * is given, so the tests feed the same variable back in step after step.
 */
#include "engine/maths/Vector.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr float infinite = std::numeric_limits<float>::infinity();
constexpr int smallest = std::numeric_limits<int>::min(), largest = std::numeric_limits<int>::max();

TEST(Numbers, becomeIntegersWithoutSurprise)
{
    // Halves round to the even neighbour, so 2.5 gives 2 and -3.5 gives -4. Values too large stop
    // at the limits of int, but either infinity gives the smallest int and not-a-number gives 0.
    struct
    {
        double value;
        int rounded, truncated, floored, ceiled;
    } cases[] = {
        {0.5, 0, 0, 0, 1},
        {1.5, 2, 1, 1, 2},
        {2.5, 2, 2, 2, 3},
        {-2.5, -2, -2, -3, -2},
        {-3.5, -4, -3, -4, -3},
        {2147483647, largest, largest, largest, largest},
        {1e20, largest, largest, largest, largest},
        {-1e20, smallest, smallest, smallest, smallest},
        {infinite, smallest, smallest, smallest, smallest},
        {-infinite, smallest, smallest, smallest, smallest},
        {std::nan(""), 0, 0, 0, 0},
    };
    for (const auto& [value, rounded, truncated, floored, ceiled] : cases) {
        EXPECT_EQ(RoundToInt(value), rounded) << value;
        EXPECT_EQ(TruncateToInt(value), truncated) << value;
        EXPECT_EQ(FloorToInt(value), floored) << value;
        EXPECT_EQ(CeilToInt(value), ceiled) << value;
    }
    EXPECT_EQ(TruncateTo<std::uint8_t>(300), 255);
    EXPECT_EQ(TruncateTo<std::uint8_t>(-3), 0);
    EXPECT_EQ(TruncateTo<std::int64_t>(1e30), std::numeric_limits<std::int64_t>::max());
    EXPECT_EQ(TruncateTo<std::int64_t>(-5e15), -5'000'000'000'000'000);
}

TEST(Numbers, anglesGoTheShortWay)
{
    // The way lies above -180 and up to 180, so half a turn comes out as +180 whichever way it was
    // written. From -90 to 100 is 190, which is shorter as -170.
    struct
    {
        float from, to, way;
    } cases[] = {{350, 10, 20}, {10, 350, -20}, {0, 180, 180}, {0, -180, 180}, {720, 0, 0}, {-90, 100, -170}};
    for (const auto& [from, to, way] : cases) {
        EXPECT_FLOAT_EQ(DeltaAngle(from, to), way) << from << " to " << to;
        // Results aren't wrapped: halfway from 350 to 10 is 360. With no way to go,
        // MoveTowardAngle returns the target itself, turning 720 into 0, while LerpAngle leaves
        // 720.
        EXPECT_FLOAT_EQ(MoveTowardAngle(from, to, 5), way == 0 ? to : from + Sign(way) * 5);
        EXPECT_FLOAT_EQ(LerpAngle(from, to, 0.5f), from + way / 2);
    }
    EXPECT_FLOAT_EQ(Repeat(-1, 3), 2);
    EXPECT_EQ(Repeat(5, 0), 0);
    // Goes up to 3 and comes back by the remaining 2, which leaves 1.
    EXPECT_FLOAT_EQ(PingPong(5, 3), 1);
    // Equal ends give 0, where the plain formula would divide by zero.
    EXPECT_EQ(InverseLerp(2, 2, 5), 0);
    EXPECT_FLOAT_EQ(InverseLerp(4, 2, 3.5f), 0.25f);
}

TEST(SmoothDamp, stepsAsTuned)
{
    float velocity = 0;
    EXPECT_NEAR(SmoothDamp(0, 1, velocity, 0.5f, 0.1f), 0.061562f, 1e-5f);
    EXPECT_NEAR(velocity, 1.072501f, 1e-5f);

    const float kept = velocity;
    // A step of no length changes neither value nor velocity.
    EXPECT_EQ(SmoothDamp(0.3f, 1, velocity, 0.5f, 0), 0.3f);
    EXPECT_EQ(velocity, kept);

    velocity = 0;
    EXPECT_EQ(SmoothDamp(0.3f, 1, velocity, 0.5f, 0.1f, 0), 0.3f) << "no speed allowed";

    velocity = 50;
    // A speed of 50 would carry it far past 1, so it stops on the target and the velocity is
    // cleared.
    EXPECT_EQ(SmoothDamp(0.9f, 1, velocity, 0.5f, 0.1f), 1) << "too fast to stop";
    EXPECT_EQ(velocity, 0);
}

TEST(SmoothDamp, arrivesWithoutOvershootAndKeepsTheSpeedLimit)
{
    // From 10 to -5 at no more than 4 a second takes at least 3.75 seconds, so 12 leave time to
    // settle. The factor 1.01 allows for rounding.
    for (float seconds : {0.004f, 0.02f, 0.5f}) {
        float value = 10, velocity = 0;
        Vec3 point{0, 10, 0}, pointVelocity;
        for (float time = 0; time < 12; time += seconds) {
            const float next = SmoothDamp(value, -5, velocity, 0.3f, seconds, 4);
            const Vec3 nextPoint = SmoothDamp(point, {0, -5, 0}, pointVelocity, 0.3f, seconds, 4);
            EXPECT_LE(next, value);
            EXPECT_GE(next, -5);
            EXPECT_LE(value - next, 4 * seconds * 1.01f);
            EXPECT_NEAR(nextPoint.y, next, 1e-4f) << "a vector moves along its line as a number does";
            value = next;
            point = nextPoint;
        }
        EXPECT_NEAR(value, -5, 0.01f) << seconds;
    }
}

TEST(SmoothDamp, turnsAcrossNorthOnTheShortArc)
{
    // The short way from 359 to 1 is 2 degrees upwards, so the yaw ends at 361 and isn't brought
    // back below 360.
    float yaw = 359, velocity = 0;
    for (int i = 0; i < 200; ++i) {
        const float next = SmoothDampAngle(yaw, 1, velocity, 0.2f, 0.02f);
        EXPECT_GE(next, yaw - 1e-4f);
        EXPECT_LE(next, 361.0001f);
        yaw = next;
    }
    EXPECT_NEAR(yaw, 361, 0.01f);
}

} // namespace
