/*
 * Checks boxes, planes and rectangles at their borders, where conventions differ: a box owns all
 * its faces, a rectangle leaves out its far edges. Boxes are also followed through changes,
 * negative sizes and transforms.
 */
#include "engine/maths/Bounds.h"
#include "engine/maths/Rect.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

TEST(Bounds, holdsWhatItIsGiven)
{
    Bounds box = Bounds::FromSize({0, 0, 0}, {2, 2, 2});
    EXPECT_TRUE(box.Contains({1, 1, -1})) << "faces belong to it";
    EXPECT_FALSE(box.Contains({1.01f, 0, 0}));
    EXPECT_TRUE(box.Overlaps(Bounds::FromMinMax({1, 0, 0}, {2, 1, 1})));
    EXPECT_FALSE(box.Overlaps(Bounds::FromMinMax({1.1f, 0, 0}, {2, 1, 1})));
    EXPECT_TRUE(box.ClosestPoint({3, 0.5f, -9}) == (Vec3{1, 0.5f, -1}));
    // The point is 2 outside in X and 1 in Z, so 4 + 1.
    EXPECT_FLOAT_EQ(box.DistanceSquared({3, 0, 2}), 5);

    box.Min({-3, -1, -1});
    EXPECT_TRUE(box == Bounds::FromMinMax({-3, -1, -1}, {1, 1, 1})) << "the other faces stay";
    box.Unite(Vec3{0, 5, 0});
    box.Unite(Bounds::FromSize({0, 0, 4}, {1, 1, 2}));
    EXPECT_TRUE(box == Bounds::FromMinMax({-3, -1, -1}, {1, 5, 5}));
    // The amount is added to the whole size, so each side moves by half of it.
    box.Grow(2);
    EXPECT_TRUE(box == Bounds::FromMinMax({-4, -2, -2}, {2, 6, 6}));
}

TEST(Bounds, ofNegativeSizeHoldsNothing)
{
    Bounds box = Bounds::FromSize({}, {1, 1, 1});
    box.Grow(-2);
    EXPECT_TRUE(box.Size() == (Vec3{-1, -1, -1}));
    EXPECT_FALSE(box.Contains({}));
    // A negative size has to survive the transform; taking absolute extents would turn an empty
    // box into one that holds things.
    EXPECT_TRUE(box.Transformed(Affine::From({}, Quat::Euler(0, 90, 0))).Size() == (Vec3{-1, -1, -1}));
}

TEST(Bounds, wrapsAllCornersInAnotherSpace)
{
    const Bounds box = Bounds::FromMinMax({-1, 0, 2}, {3, 1, 4});
    const Affine to = Affine::From({1, 2, 3}, Quat::Euler(20, 130, 250), {1, -2, 0.5f});
    // Starts from a real corner, as a default box would pull in the origin. The bits of i then
    // pick each of the eight corners.
    Bounds corners{to.Point(box.Min()), {}};
    for (int i = 0; i < 8; ++i)
        corners.Unite(to.Point({i & 1 ? -1.0f : 3.0f, i & 2 ? 0.0f : 1.0f, i & 4 ? 2.0f : 4.0f}));
    const Bounds moved = box.Transformed(to);
    EXPECT_LT(Distance(moved.Min(), corners.Min()), 1e-4f);
    EXPECT_LT(Distance(moved.Max(), corners.Max()), 1e-4f);
}

TEST(Plane, meetsRays)
{
    const Plane floor = Plane::Through({5, 2, 5}, Vec3::Up);
    // Distances behind the origin are negative, and a direction that is nearly parallel to the
    // plane counts as never meeting it.
    struct
    {
        Vec3 direction;
        std::optional<float> distance;
    } cases[] = {
        {Vec3::Down, 8.0f}, {Vec3::Up, -8.0f}, {Vec3::Right, std::nullopt}, {{1, -9e-7f, 0}, std::nullopt}};
    for (const auto& [direction, distance] : cases)
        EXPECT_EQ(floor.Meet({{0, 10, 0}, direction}), distance) << direction.y;
}

TEST(Rect, touchesWithoutOverlap)
{
    const Rect rect{0, 0, 2, 2};
    EXPECT_FALSE(rect.Overlaps({2, 0, 2, 2}));
    EXPECT_TRUE(rect.Overlaps({1.9f, 1.9f, 2, 2}));
    EXPECT_TRUE(rect.Contains({0, 0}));
    EXPECT_FALSE(rect.Contains({2, 1}));
}

} // namespace
