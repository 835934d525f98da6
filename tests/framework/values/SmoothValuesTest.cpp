/*
 * Checks values that approach a target step by step. The caller hands in the time of each step, so
 * no game has to run and a step of zero can be tried as well. Numbers have to arrive exactly, and
 * angles and rotations have to take the shorter way round.
 */
#include "framework/values/SmoothValues.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

constexpr float frame = 1 / 60.0f;

}

TEST(SmoothValues, MoveJumpAndStandStill)
{
    SmoothFloat number(0.2f, 0.5f, 3, 100, 0.1f);
    EXPECT_EQ(number.Value(), 3);
    number.FollowToTargetValue(5, 0);
    EXPECT_EQ(number.Value(), 3) << "no time has passed";
    // A NaN taken in here would spoil all later steps, so such a target is ignored.
    number.FollowToTargetValue(NAN, frame);
    EXPECT_EQ(number.Value(), 3);
    for (int i = 0; i < 60; ++i)
        number.FollowToTargetValue(5, frame);
    EXPECT_EQ(number.Value(), 5) << "it jumps the last bit";

    SmoothFloat still(0.2f, 0.5f, 0, 0, 0);
    still.FollowToTargetValue(1, frame);
    EXPECT_EQ(still.Value(), 0) << "its greatest speed is 0";
    // Without a smoothing time it jumps to the target, even though its greatest speed is still 0.
    still.followSmoothTime = 0;
    still.FollowToTargetValue(1, frame);
    EXPECT_EQ(still.Value(), 1);

    // Copies of one value, so the three start alike and differ by the kind of step alone.
    SmoothFloat slow(0.2f, 0.5f, 0, 100, 0), fast = slow, between = slow;
    slow.InertiaToValue(1, frame);
    fast.FollowToTargetValue(1, frame);
    between.InertiaOrFollowToValue(1, 0.5f, frame);
    EXPECT_LT(slow.Value(), between.Value());
    EXPECT_LT(between.Value(), fast.Value());
}

TEST(SmoothValues, TurnTheShortWay)
{
    // From 350 to 10 it is 20 degrees forward or 340 back. The angle isn't wrapped and ends at
    // 370, while the rotation reads 10.
    SmoothFloat angle(0.2f, 0.5f, 350, 1000, 0, SmoothFloat::ValueType::AngleInDegrees);
    SmoothRotation rotation(0.2f, 0.5f, {0, 350, 0}, 1000, 0.5f);
    for (int i = 0; i < 120; ++i) {
        angle.FollowToTargetValue(10, frame);
        rotation.FollowToTargetValue(Quat::Euler(0, 10, 0), frame);
        // Measured from the start, the turn has to stay between 0 and 20 at each step, which rules
        // out both the long way and overshooting.
        const float turned = DeltaAngle(350, rotation.Value().y);
        EXPECT_GE(turned, -0.01f);
        EXPECT_LE(turned, 20.01f);
    }
    EXPECT_NEAR(angle.Value(), 370, 0.1f);
    EXPECT_NEAR(rotation.Value().y, 10, 0.001f);
    EXPECT_EQ(rotation.LocalAngularVelocity().Length(), 0);
}
