/*
 * Drives the clock by hand, with frame lengths given in seconds, and compares game time, real time
 * and physics time. A frame begins, takes the physics steps that are due and then ends them, in
 * that order. The clock is static, so it is reset before and after each test.
 */
#include "engine/system/Clock.h"

#include <gtest/gtest.h>

using namespace engine;

/// Runs frames as the frame loop does and counts their physics steps.
class ClockTest : public testing::Test
{
protected:
    void SetUp() override { Time::Reset(); }
    void TearDown() override { Time::Reset(); }

    int Frame(double seconds = 1.0 / 60)
    {
        Time::BeginFrame(seconds);
        int steps = 0;
        // Each step moves physics time on, and inside it the current time and delta are those of
        // physics.
        for (; Time::PhysicsStepsDue() > 0; steps++) {
            float before = Time::PhysicsTime();
            Time::BeginPhysicsStep();
            EXPECT_GT(Time::PhysicsTime(), before);
            EXPECT_EQ(Time::Now(), Time::PhysicsTime());
            EXPECT_EQ(Time::Delta(), Time::PhysicsStep());
        }
        Time::EndPhysicsSteps();
        return steps;
    }

    int Frames(int count)
    {
        int steps = 0;
        while (count-- > 0)
            steps += Frame();
        return steps;
    }

    static void ExpectNoDrift(float tolerance)
    {
        // Physics lags behind by the unfinished part of a step: with a fraction of 0.25 and steps
        // of 0.02 that is 0.005.
        EXPECT_NEAR(
            Time::Now() - Time::PhysicsTime(), Time::PhysicsFraction() * Time::PhysicsStep(), tolerance);
    }

    /// What the game does every frame to slow down or pause.
    void SlowDown(float scale)
    {
        Time::Scale(scale);
        Time::PhysicsStep(scale * 0.02f);
    }
};

TEST_F(ClockTest, FirstFrameIsCountedOnceAndHasTime)
{
    EXPECT_EQ(Time::FrameCount(), 1);
    Frame(8);
    EXPECT_EQ(Time::FrameCount(), 1);
    // However long the first frame took, game time moves by a sixtieth of a second.
    EXPECT_FLOAT_EQ(Time::Now(), 1 / 60.0f);
    EXPECT_FLOAT_EQ(Time::RealTime(), 8);
    Frame();
    EXPECT_EQ(Time::FrameCount(), 2);
}

TEST_F(ClockTest, LongFrameIsCapped)
{
    Frame();
    // The cap leaves 0.1 seconds, and with the 1 / 60 left from before that holds 5 whole steps of
    // 0.02.
    EXPECT_EQ(Frame(20), 5);
    EXPECT_FLOAT_EQ(Time::Delta(), 0.1f);
    EXPECT_FLOAT_EQ(Time::UnscaledDelta(), 0.1f);
    EXPECT_GT(Time::RealTime(), 20);
}

TEST_F(ClockTest, StepsFollowGameTimeForHours)
{
    EXPECT_EQ(Frames(6), 5);
    // Two hours at 60 frames and 50 steps a second; small errors added up each frame would show
    // here.
    EXPECT_EQ(Frames(60 * 3600 * 2), 50 * 3600 * 2);
    ExpectNoDrift(0.001f);
}

TEST_F(ClockTest, SlowMotionShortensStepsAndKeepsTheirNumber)
{
    Frames(61);
    SlowDown(0.1f);
    float before = Time::Now();
    EXPECT_EQ(Frames(60), 50);
    // 60 frames at a tenth of the speed are 0.1 seconds, which is 50 steps of 0.002.
    EXPECT_NEAR(Time::Now() - before, 0.1f, 1e-5);
    EXPECT_FLOAT_EQ(Time::PhysicsStep(), 0.002f);
    EXPECT_FLOAT_EQ(Time::UnscaledPhysicsStep(), 0.02f);
    ExpectNoDrift(1e-5f);
}

TEST_F(ClockTest, PauseStopsGameTimeWithoutBurstOfSteps)
{
    // One frame more each round, so that the pause begins with every possible rest of a step.
    for (int frames = 1; frames < 8; frames++) {
        Frames(frames);
        SlowDown(0);
        float now = Time::Now();
        float unscaledNow = Time::UnscaledNow();
        int stepCount = Time::StepCount();
        Frames(10);
        EXPECT_EQ(Time::StepCount(), stepCount);
        EXPECT_EQ(Time::Now(), now);
        EXPECT_GT(Time::UnscaledNow(), unscaledNow + 0.1f);
        SlowDown(1);
        // Steps saved up during the pause would all come due in this frame.
        EXPECT_LE(Frame(), 1);
    }
}

TEST_F(ClockTest, ScaleAndStepWrittenBeforePhysicsWaitForTheNextFrame)
{
    Frames(4);
    Time::BeginFrame(0.1);
    SlowDown(0);
    // The 4 frames leave 0.0067 after 3 steps, and 0.1 more makes 5 due, whatever scale was
    // written since.
    EXPECT_EQ(Time::PhysicsStepsDue(), 5);
    Time::BeginPhysicsStep();
    EXPECT_FLOAT_EQ(Time::Delta(), 0.02f);
    EXPECT_FLOAT_EQ(Time::PhysicsStep(), 0.02f);
    Time::EndPhysicsSteps();
    // The written step of 0 takes hold only now, raised to the least allowed, while the delta
    // remains that of the running frame.
    EXPECT_FLOAT_EQ(Time::PhysicsStep(), 0.001f);
    EXPECT_FLOAT_EQ(Time::Delta(), 0.1f);
}
