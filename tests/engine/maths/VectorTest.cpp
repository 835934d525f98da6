/*
 * Checks vector comparison, angles, projections and turns, mostly against values worked out by
 * hand. Special care goes to input without a clear answer: zero vectors, opposite directions and
 * differences as small as rounding noise.
 */
#include "engine/maths/Vector.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

void ExpectNear(Vec3 a, Vec3 b, float tolerance = 1e-4f)
{
    EXPECT_LT(Distance(a, b), tolerance)
        << a.x << ' ' << a.y << ' ' << a.z << " is not " << b.x << ' ' << b.y << ' ' << b.z;
}

TEST(Vector, ignoresNoiseWhereItCompares)
{
    // A difference of 5e-6 is ignored and one of 2e-5 is not. Normalizing draws its line alike: a
    // length of 1e-5 becomes zero, 2e-5 becomes 1.
    EXPECT_TRUE((Vec3{1, 2, 3} == Vec3{1.000005f, 2, 3}));
    EXPECT_TRUE((Vec3{1, 2, 3} != Vec3{1.00002f, 2, 3}));
    EXPECT_EQ((Vec3{0, 1e-5f, 0}.Normalized().Length()), 0);
    EXPECT_FLOAT_EQ((Vec3{0, 2e-5f, 0}.Normalized().y), 1);
}

TEST(Vector, measuresAngles)
{
    // Seen along the given axis, forward to right counts as positive and right to forward as
    // negative. A zero vector has an angle of 0 to anything.
    struct
    {
        Vec3 a, b;
        float degrees, about;
    } cases[] = {
        {Vec3::Forward, Vec3::Right, 90, 90},
        {Vec3::Right, Vec3::Forward * 7, 90, -90},
        {{0.3f, 0, 0.3f}, {0.3f, 0, 0.3f}, 0, 0},
        {Vec3::Right, Vec3::Left, 180, 180},
        {Vec3::Zero, Vec3::Left, 0, 0},
    };
    for (const auto& [a, b, degrees, about] : cases) {
        EXPECT_NEAR(Angle(a, b), degrees, 0.03f);
        EXPECT_NEAR(SignedAngle(a, b, Vec3::Up), about, 0.03f);
    }
}

TEST(Vector, splitsAlongDirections)
{
    const Vec3 v{1, 2, 3};
    ExpectNear(Project(v, {0, 5, 0}), {0, 2, 0});
    ExpectNear(Project(v, {}), {});
    ExpectNear(ProjectOnPlane(v, {0, 5, 0}), {1, 0, 3});
    ExpectNear(ProjectOnPlane(v, {}), v);
    ExpectNear(Reflect(v, Vec3::Up), {1, -2, 3});
    ExpectNear(ClampLength(Vec3{0, 3, 4}, 1), {0, 0.6f, 0.8f});
    // The distance is 5, so a step of 10 stops at the target.
    ExpectNear(MoveToward(Vec3::Zero, {0, 3, 4}, 10), {0, 3, 4});
    ExpectNear(MoveToward(Vec3::Zero, {0, 3, 4}, 1), {0, 0.6f, 0.8f});
    EXPECT_FALSE(IsFinite(Vec3{0, std::numeric_limits<float>::infinity(), 0}));
    EXPECT_TRUE(IsFinite(Vec3{Unlimited, Unlimited, 0}));
}

TEST(Vector, turnsBetweenDirections)
{
    const float half = std::sqrt(0.5f);
    // Opposite directions have no shortest way, so one is agreed: up to down passes right, right
    // to left passes up. Lengths blend along with the direction, from 1 to 3 giving 2 halfway, and
    // t is held at 1. From zero there is nothing to turn, so the blend is straight.
    struct
    {
        Vec3 a, b;
        float t;
        Vec3 result;
    } cases[] = {
        {Vec3::Up, Vec3::Down, 0, Vec3::Up},
        {Vec3::Up, Vec3::Down, 0.25f, {half, half, 0}},
        {Vec3::Up, Vec3::Down, 0.5f, Vec3::Right},
        {Vec3::Up, Vec3::Down, 0.75f, {half, -half, 0}},
        {Vec3::Up, Vec3::Down, 1, Vec3::Down},
        {Vec3::Right, Vec3::Left, 0.5f, Vec3::Up},
        {Vec3::Forward, Vec3::Right * 3, 0.5f, Vec3{half, 0, half} * 2},
        {Vec3::Forward, Vec3::Right * 3, 2, Vec3::Right * 3},
        {Vec3::Zero, Vec3::Right, 0.5f, {0.5f, 0, 0}},
    };
    for (const auto& [a, b, t, result] : cases)
        ExpectNear(Slerp(a, b, t), result);
}

TEST(Vector, neverShrinksOrStallsOnTheWayToTheOppositeSide)
{
    for (Vec3 from : {Vec3::Up, Vec3::Right, Vec3::Forward, Vec3{1, -2, 0.5f}.Normalized()}) {
        for (Vec3 aside : {Vec3::Zero, Vec3{1e-6f, 0, 1e-6f}, Vec3{0, 2e-4f, 1e-4f}, Vec3{2e-3f, 0, -1e-3f}})
        {
            const Vec3 to = (aside - from).Normalized();
            Vec3 direction = from;
            // 18 steps of 10.1 degrees make 181.8, just enough for half a turn, so a single
            // stalled step would miss the target.
            for (int i = 0; i < 18; ++i) {
                direction = RotateToward(direction, to, 10.1f);
                EXPECT_NEAR(direction.Length(), 1, 1e-4f);
            }
            ExpectNear(direction, to);
        }
    }
    // The last argument limits the change in length: the turn completes while the length gets from
    // 2 to 3, not to 5.
    ExpectNear(RotateToward(Vec3::Up * 2, Vec3::Right * 5, 90, 1), Vec3::Right * 3);
}

} // namespace
