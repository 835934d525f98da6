/*
 * Checks the helpers for angles, rotations, boxes and colours against results that can be worked
 * out by hand. The tests share nothing and build no scene. Most cases sit where such helpers
 * easily go wrong: the wrap at 180 degrees, ranges of no width, the two signs of one rotation, and
 * colours without a hue. SmoothDampQuaternion carries state from call to call in the velocity that
 * the caller keeps for it.
 */
#include "framework/wiring/maths/MathAddons.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "framework/wiring/maths/HsbColor.h"
#include "tests/support/TestGame.h"

using namespace framework;
using namespace framework::MathAddons;

TEST(MathAddons, AnglesGoTheShortWay)
{
    // 540 - 360 = 180, and 180 itself stays positive. Likewise -190 + 360 = 170.
    EXPECT_EQ(FormatAngleInDegree(540), 180);
    EXPECT_EQ(FormatAngleInDegree(-190), 170);
    // 1.5 Pi forwards is the same turn as half a Pi backwards, and the shorter one is wanted.
    EXPECT_NEAR(DeltaRadian(0, 1.5f * Pi), -HalfPI, 1e-6f);
    EXPECT_EQ(InverseLerpUnclamped(0, 10, 15), 1.5f);
    // A range of no width has no fraction to give. A value above it yields Unlimited, and a value
    // right on it yields -Unlimited.
    EXPECT_EQ(InverseLerpUnclamped(2, 2, 3), Unlimited);
    EXPECT_EQ(InverseLerpUnclamped(2, 2, 2), -Unlimited);
}

TEST(MathAddons, YawPitchAndRollComeBack)
{
    const Quat turned = RotationFromYawPitchRoll(40, 0, 0);
    EXPECT_NEAR(GetYawAngleFromRotation(turned), 40, 1e-3f);
    EXPECT_NEAR(GetPitchAngleFromRotation(RotationFromYawPitchRoll(0, -30, 0)), -30, 1e-3f);
    EXPECT_NEAR(GetRollAngleFromRotation(RotationFromYawPitchRoll(0, 0, 20)), 20, 1e-3f);
    // The two argument orders differ: here yaw, pitch, roll, but x, y, z in Quat::Euler, so 40,
    // 20, 10 becomes 20, 40, 10.
    EXPECT_TRUE(RotationFromYawPitchRoll(40, 20, 10) == Quat::Euler(20, 40, 10));

    // 40 degrees in half a second are 80 degrees a second, given in radians about the y axis.
    // Applying this velocity for the same half second must lead back to the rotation.
    const Vec3 velocity = GetAngularVelocityFromTo({}, turned, 0.5f);
    EXPECT_NEAR(velocity.y, 80 * Radians, 1e-4f);
    EXPECT_TRUE(RotateByAngularVelocity({}, velocity, 0.5f) == turned);
}

TEST(MathAddons, AverageIgnoresTheSignOfRotations)
{
    const Quat left = Quat::Euler(0, 10, 0), right = Quat::Euler(0, 30, 0);
    // A quaternion and its negative are the same rotation. Added up as they are, these two would
    // nearly cancel out instead of giving the 20 degrees between 10 and 30.
    const Quat both[] = {left, -right};
    EXPECT_TRUE(AverageQuaternions(both) == Quat::Euler(0, 20, 0));
    EXPECT_TRUE(AverageQuaternions({}) == Quat());
}

// Both forms of the same target must be reached on the short way and without overshoot.
TEST(MathAddons, RotationsSmoothTheShortWay)
{
    for (const Quat target : {Quat::Euler(0, 350, 0), -Quat::Euler(0, 350, 0)}) {
        Quat current;
        Vec3 velocity;
        // From no turn to 350 degrees the short way is 10 degrees, so the first step must already
        // stay within that.
        float last = 10;
        // 120 steps of 1/60 make two seconds, ten times the smoothing time of 0.2.
        for (int i = 0; i < 120; ++i) {
            current = SmoothDampQuaternion(velocity, current, target, 0.2f, Unlimited, 1 / 60.0f);
            const float left = Angle(current, target);
            EXPECT_LE(left, last + 0.01f);
            last = left;
        }
        EXPECT_LT(last, 0.2f);
        current = {};
        velocity = {};
        SmoothDampQuaternion(velocity, current, target, 0.2f, 0, 1 / 60.0f);
        EXPECT_EQ(velocity.Length(), 0) << "a greatest speed of 0 holds it still";
    }
}

TEST(BoundsUtility, BoxesTurnAndKeepTheirDistance)
{
    // The second vector holds half sizes, so the volume is 2 * 4 * 6 = 48.
    const Bounds box{{}, {1, 2, 3}};
    const auto corners = BoundsUtility::GetCornerPoints(box);
    EXPECT_EQ(Distance(corners[0], Vec3{1, 2, 3}), 0);
    // The sign of z changes first from one corner to the next; corner 0 has all signs positive and
    // corner 7 all negative.
    EXPECT_EQ(Distance(corners[1], Vec3{1, 2, -3}), 0);
    EXPECT_EQ(Distance(corners[7], Vec3{-1, -2, -3}), 0);
    EXPECT_EQ(BoundsUtility::CreateBoundsByPoints(corners), box);
    EXPECT_EQ(BoundsUtility::GetVolume(box), 48);

    const Bounds far{{5, 0, 0}, {1, 2, 3}};
    // A quarter turn about y swaps the x and z extents. The box turns about its own centre, which
    // therefore stays at 5.
    const Bounds turned = BoundsUtility::RotateBounds(far, Quat::Euler(0, 90, 0));
    EXPECT_NEAR(Distance(turned.extents, Vec3{3, 2, 1}), 0, 1e-5f);
    EXPECT_EQ(turned.center.x, 5);

    const Vec3 half = Vec3::One / 2;
    EXPECT_EQ(BoundsUtility::SqrDistance({{}, half}, {{1, 0, 0}, half}), 0) << "they touch";
    // Centres 3 apart, less half a unit on either side, leave a gap of 2, which is 4 squared.
    EXPECT_EQ(BoundsUtility::SqrDistance({{}, half}, {{3, 0, 0}, half}), 4);
}

TEST(HsbColor, BlendsAlongTheColourWheel)
{
    // Red lies at 0 and blue at 240 degrees on the wheel; the short way between them passes 300,
    // which is magenta. Alpha is blended plainly: halfway from 0.5 to 1 is 0.75.
    const Color between = HsbColor::LerpColorByHsb(Color::Red.WithAlpha(0.5f), Color::Blue, 0.5f);
    EXPECT_EQ(between, Color::Magenta.WithAlpha(0.75f));
    // With black the hue is taken from the other colour and only the brightness is halved. With
    // white below, the saturation is halved instead.
    EXPECT_EQ(HsbColor::LerpColorByHsb(Color::Black, Color::Blue, 0.5f), Color(0, 0, 0.5f))
        << "no hue in black";
    EXPECT_EQ(HsbColor::LerpColorByHsb(Color::White, Color::Green, 0.5f), Color(0.5f, 1, 0.5f))
        << "nor in white";
}
