/*
 * Checks rotations and affine transforms by where they send vectors and points. Hand-worked cases
 * fix the conventions: angles in degrees, positive turns in a left-handed space, and agreed
 * answers where the input leaves a choice open. Loops over random input then look for precision
 * loss near poles, half turns and flat scales. The generators have fixed seeds, so a failing run
 * can be repeated.
 */
#include "engine/maths/Affine.h"
#include "engine/maths/Random.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

// The tolerance is an absolute distance. A NaN in either vector fails too, because no comparison
// with NaN is true.
void ExpectNear(Vec3 a, Vec3 b, float tolerance = 1e-4f)
{
    EXPECT_LT(Distance(a, b), tolerance)
        << a.x << ' ' << a.y << ' ' << a.z << " is not " << b.x << ' ' << b.y << ' ' << b.z;
}

// Two turned axes fix a rotation, so the third needs no check. Comparing axes instead of
// components lets q and -q pass as the same rotation.
void ExpectSame(Quat a, Quat b, float tolerance = 1e-4f)
{
    ExpectNear(a * Vec3::Right, b * Vec3::Right, tolerance);
    ExpectNear(a * Vec3::Up, b * Vec3::Up, tolerance);
}

Quat AnyRotation(RandomGenerator& random)
{
    return Quat::AngleAxis(random.Range(0.0f, 360.0f), random.OnUnitSphere());
}

TEST(Quat, turnsLeftHanded)
{
    ExpectNear(Quat::Euler(90, 0, 0) * Vec3::Forward, Vec3::Down);
    ExpectNear(Quat::Euler(0, 90, 0) * Vec3::Forward, Vec3::Right);
    ExpectNear(Quat::Euler(0, 0, 90) * Vec3::Right, Vec3::Up);
    // Roll first, yaw last.
    ExpectNear(Quat::Euler(0, 90, 90) * Vec3::Right, Vec3::Up);
    // Pitch takes up to forward, then yaw takes forward to right. In the other order yaw would
    // leave up alone and the result would be forward.
    ExpectNear(Quat::Euler(90, 90, 0) * Vec3::Up, Vec3::Right);
    ExpectSame(Quat::Euler(10, 20, 30),
        Quat::AngleAxis(20, Vec3::Up) * Quat::AngleAxis(10, Vec3::Right) *
            Quat::AngleAxis(30, Vec3::Forward));
}

TEST(Quat, survivesEulerAngles)
{
    // At 90 degrees of pitch yaw and roll turn about one axis, and 135 can come back as 45 with
    // yaw and roll half a turn further. So the rotations are compared, not the angles.
    for (float x : {-90.0f, -89.9f, -89.7f, -45.0f, 0.0f, 30.0f, 89.0f, 90.0f, 135.0f, 180.0f})
        for (int y = -180; y <= 360; y += 45)
            for (int z = -180; z <= 360; z += 30) {
                const Quat rotation = Quat::Euler(x, static_cast<float>(y), static_cast<float>(z));
                const Vec3 degrees = rotation.Eulers();
                for (int i = 0; i < 3; ++i) {
                    EXPECT_GE(degrees[i], 0);
                    // The range is half open: a tiny negative angle plus 360 rounds to 360 in a
                    // float and has to become 0.
                    EXPECT_LT(degrees[i], 360);
                }
                // Next to straight up or down the roll is taken for yaw, which tilts by up to a quarter
                // degree.
                const bool isNearlyUpright = std::abs(x) > 89.5f && std::abs(x) < 90;
                // A quarter of a degree moves a unit vector by about 0.0044, which 0.01 lets
                // through and 1e-3 would not.
                ExpectSame(Quat::Euler(degrees), rotation, isNearlyUpright ? 0.01f : 1e-3f);
            }
}

TEST(Quat, looksAlongAnyDirection)
{
    RandomGenerator random(1);
    for (int i = 0; i < 200; ++i) {
        const Vec3 forward = random.OnUnitSphere() * random.Range(0.01f, 50.0f);
        const Quat look = Quat::Look(forward);
        ExpectNear(look * Vec3::Forward, forward.Normalized());
        EXPECT_NEAR((look * Vec3::Right).y, 0, 1e-4f) << "stands upright";
        EXPECT_GE((look * Vec3::Up).y, 0);
    }
    // Without a direction the result is no rotation. Straight up and down the default up vector
    // can't settle the roll, so a pure pitch is the agreed answer.
    ExpectSame(Quat::Look({}), {});
    ExpectSame(Quat::Look(Vec3::Up), Quat::Euler(-90, 0, 0));
    ExpectSame(Quat::Look(Vec3::Down), Quat::Euler(90, 0, 0));
    ExpectSame(Quat::Look(Vec3::Back, Vec3::Back), Quat::FromTo(Vec3::Forward, Vec3::Back));
    ExpectNear(Quat::Look({2e-5f, 1, 1e-5f}) * Vec3::Forward, Vec3::Up);
}

TEST(Quat, turnsOneDirectionToAnother)
{
    RandomGenerator random(2);
    for (int i = 0; i < 200; ++i) {
        const Vec3 from = random.OnUnitSphere(), anywhere = random.OnUnitSphere();
        // The exponent is drawn evenly, so offsets from 1e-6 to 0.1 are tried equally often per
        // power of ten. The closer to opposite, the less is left of the cross product that gives
        // the axis.
        const Vec3 nearlyOpposite =
            (anywhere * std::pow(10.0f, random.Range(-6.0f, -1.0f)) - from).Normalized();
        ExpectNear(Quat::FromTo(from, anywhere) * from, anywhere);
        ExpectNear(Quat::FromTo(from * 9, nearlyOpposite) * from, nearlyOpposite, 1e-3f);
    }
    // Half a turn has an agreed axis, or results would depend on noise.
    ExpectNear(Quat::FromTo(Vec3::Up, Vec3::Down) * Vec3::Right, Vec3::Left);
    // The agreed axis here is forward: up ends down while forward stays.
    ExpectNear(Quat::FromTo(Vec3::Right, Vec3::Left) * Vec3::Up, Vec3::Down);
    ExpectNear(Quat::FromTo(Vec3::Right, Vec3::Left) * Vec3::Forward, Vec3::Forward);
}

TEST(Quat, tellsAxisAndAngle)
{
    // Angles are read back as positive and the short way round, with the axis flipped to suit: 270
    // about up is 90 about down. Without a turn or an axis the answer is 0 about right. At 0.01
    // degrees the cosine of the half angle rounds to 1 in a float, so the angle can't be had from
    // it alone.
    struct
    {
        float degrees;
        Vec3 axis;
        float readDegrees;
        Vec3 readAxis;
    } cases[] = {
        {90, Vec3::Up * 4, 90, Vec3::Up},
        {270, Vec3::Up, 90, Vec3::Down},
        {-30, Vec3::Forward, 30, Vec3::Back},
        {0, Vec3::Up, 0, Vec3::Right},
        {50, Vec3::Zero, 0, Vec3::Right},
        {0.01f, Vec3::Up, 0.01f, Vec3::Up},
    };
    for (const auto& c : cases) {
        const auto [degrees, axis] = Quat::AngleAxis(c.degrees, c.axis).ToAngleAxis();
        EXPECT_NEAR(degrees, c.readDegrees, 1e-4f);
        ExpectNear(axis, c.readAxis);
    }
}

TEST(Quat, followsOnTheShortArc)
{
    const Quat target = Quat::Euler(0, 1, 0);
    Quat slerped = Quat::Euler(0, 359, 0), turned = slerped;
    for (int i = 0; i < 20; ++i) {
        // The negated target is the same rotation. Unless the sign is matched first, the blend
        // would go the long way through 180.
        slerped = Slerp(slerped, -target, 0.2f);
        turned = RotateToward(turned, target, 0.3f);
        for (Quat q : {slerped, turned}) {
            const float yaw = q.Eulers().y;
            EXPECT_TRUE(yaw >= 358.99f || yaw <= 1.01f) << yaw;
        }
    }
    // Two degrees at 0.3 a step are done in seven steps; the other thirteen must stay on the
    // target without overshoot.
    EXPECT_TRUE(turned == target);

    const Quat far = Quat::Euler(0, 120, 0);
    EXPECT_NEAR(Angle(Quat{}, RotateToward({}, far, 40)), 40, 0.01f);
    EXPECT_NEAR(SlerpUnclamped({}, far, 1.25f).Eulers().y, 150, 0.01f);
    EXPECT_NEAR(Lerp({}, -far, 0.5f).Eulers().y, 60, 0.01f);
}

TEST(Affine, chainsAndInverts)
{
    RandomGenerator random(3);
    for (int i = 0; i < 100; ++i) {
        const Quat rotation = AnyRotation(random);
        // The components are 1 to 7 in size and Y is negative, so the transforms mirror but can be
        // inverted. Uneven scales under a turned child also give shear, which no single position,
        // rotation and scale could express.
        const Vec3 scale = random.InsideUnitSphere() * 3 + Vec3{4, -4, 4};
        const Affine parent = Affine::From(random.InsideUnitSphere() * 10, rotation, scale);
        const Affine child = Affine::From(random.InsideUnitSphere(), AnyRotation(random), scale);
        const Vec3 point = random.InsideUnitSphere();
        ExpectNear(Affine::From({1, 2, 3}, rotation, scale).Point(point),
            rotation * Scale(point, scale) + Vec3{1, 2, 3});
        ExpectNear((parent * child).Point(point), parent.Point(child.Point(point)), 1e-3f);
        ExpectNear((parent * child).Inverse().Point((parent * child).Point(point)), point, 1e-3f);
    }
}

TEST(Affine, invertsFlatThingsWithoutInfinities)
{
    const Vec3 position{5, 6, 7}, point{1, 2, 3};
    const Quat rotation = Quat::Euler(20, 40, 60);
    // A flattened axis can't be recovered and must come back near 0, as must 1e-30. A scale of
    // 1e-6 survives roughly: floats near 6 lie about 5e-7 apart, half a unit once divided by the
    // scale, hence the tolerance of 1.
    for (Vec3 scale : {Vec3{2, 0, 3}, Vec3{0, 0, 3}, Vec3{0, 0, 0}, Vec3{0, 2, 2}, Vec3{1e-6f, 1e-6f, 1e-6f},
             Vec3{1, 1e-30f, 1}})
    {
        const Affine flat = Affine::From(position, rotation, scale);
        const Vec3 back = flat.Inverse().Point(position + rotation * Scale(point, scale));
        for (int i = 0; i < 3; ++i)
            EXPECT_NEAR(back[i], scale[i] > 1e-12f ? point[i] : 0, scale[i] > 1e-3f ? 1e-4f : 1) << scale[i];
    }
    // Two axes coincide though neither is zero, so looking at their lengths wouldn't reveal that
    // there is no inverse.
    const Affine sheared{Vec3::Right, Vec3::Right, Vec3::Up, {}};
    EXPECT_TRUE(IsFinite(sheared.Inverse().Point(point)));
}

} // namespace
