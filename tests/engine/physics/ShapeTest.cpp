/*
 * Checks the shape queries (rays, casts, gaps, overlaps, closest points and bounds) against
 * distances that can be worked out by hand. One cube serves both as a hull and as a mesh, and a
 * helper builds the different kinds with the same reach up and down, so a single table of expected
 * numbers fits them. Those shapes stand off the origin and are turned, which brings mix-ups of
 * local and world space to light. The later tests turn to tilted edges, degenerate data, a large
 * mesh and a running world that holds an enormous body.
 */
#include "engine/physics/shapes/Shape.h"
#include "engine/meshes/MeshShapes.h"
#include "tests/engine/physics/PhysicsGame.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

// The bits of an index give the corner: bit 0 set means x is 1, bit 1 does the same for y and bit
// 2 for z, so corner 5 is {1, -1, 1}.
const std::vector<Vec3> cubeCorners{
    {-1, -1, -1}, {1, -1, -1}, {-1, 1, -1}, {1, 1, -1}, {-1, -1, 1}, {1, -1, 1}, {-1, 1, 1}, {1, 1, 1}};
const std::vector<std::uint32_t> cubeTriangles{0, 1, 3, 0, 3, 2, 5, 4, 6, 5, 6, 7, 4, 0, 2, 4, 2, 6, 1, 5, 7,
    1, 7, 3, 2, 3, 7, 2, 7, 6, 4, 5, 1, 4, 1, 0};

/// A mesh whose triangles look outward, whichever way the corners above are listed.
MeshData OutwardCube()
{
    std::vector<std::uint32_t> triangles = cubeTriangles;
    for (std::size_t i = 0; i < triangles.size(); i += 3) {
        const Vec3 a = cubeCorners[triangles[i]], b = cubeCorners[triangles[i + 1]],
                   c = cubeCorners[triangles[i + 2]];
        // The cube is centred on the origin, so a + b + c points outward, and a normal against it
        // looks inward. Triangle 0, 1, 3 has the normal (0, 0, 4) and the sum (1, -1, -3), which
        // gives -12, so it becomes 1, 0, 3. Swapping two corners reverses the normal.
        if (Dot(Cross(b - a, c - a), a + b + c) < 0)
            std::swap(triangles[i], triangles[i + 1]);
    }
    return {cubeCorners, triangles};
}

const HullData hull(cubeCorners);
// Has to stay below the corner and index lists: objects at namespace scope are initialised in the
// order they are defined in a file, and OutwardCube reads both.
const MeshData mesh = OutwardCube();

struct Named
{
    const char* name;
    Shape shape;
};

/// Each reaches from its centre exactly `half` up and down.
std::vector<Named> AllKinds(Vec3 centre, float half, Quat turn = {})
{
    // Sizes are passed in different ways. For a half of 0.5 the box gets its full size 1, the
    // upright capsule a radius of 0.25 and a height of 1, and the hull and mesh scale corners at 1
    // down to 0.5. The mirrored mesh has a negative x scale, which reverses the winding of its
    // triangles, yet they must still count as facing outward.
    const Vec3 even{half, half, half};
    return {{"box", Shape::Box(centre, even * 2, turn)}, {"sphere", Shape::Sphere(centre, half)},
        {"capsule", Shape::Capsule(centre, half / 2, half * 2, turn)},
        {"lying capsule", Shape::Capsule(centre - Vec3::Right, centre + Vec3::Right, half)},
        {"hull", Shape::Hull(hull, centre, turn, even)}, {"mesh", Shape::Mesh(mesh, centre, turn, even)},
        {"mirrored mesh", Shape::Mesh(mesh, centre, turn, {-half, half, half * 2})}};
}

const Vec3 centre{7, 3, -5};
// Turns about the vertical only. Any tilt would move the tops away from `half`, and the tests that
// expect a normal of exactly (0, 1, 0) would fail.
const Quat turn = Quat::Euler(0, 35, 0);

}

TEST(Shape, RaysComeInFromOutsideOnly)
{
    struct Case
    {
        const char* name;
        Vec3 from, direction;
        float length;
        float distance; ///< Negative: it hits nothing.
    };
    // Starts are relative to the centre and the top lies at 0.5, so from a height of 2 the surface
    // is 1.5 away: a ray of 1.499 misses and one of 1.501 hits. A start on the surface itself
    // counts as inside and hits nothing.
    const Case cases[] = {
        {"from above", {0, 2, 0}, Vec3::Down, 9, 1.5f},
        {"from very far", {0, 9000, 0}, Vec3::Down, 10000, 8999.5f},
        {"ending before", {0, 2, 0}, Vec3::Down, 1.499f, -1},
        {"ending behind the surface", {0, 2, 0}, Vec3::Down, 1.501f, 1.5f},
        {"from the middle", {}, Vec3::Down, 9, -1},
        {"from just inside", {0, 0.499f, 0}, Vec3::Down, 9, -1},
        {"from the surface", {0, 0.5f, 0}, Vec3::Down, 9, -1},
        {"from just outside", {0, 0.501f, 0}, Vec3::Down, 9, 0.001f},
        {"away", {0, 2, 0}, Vec3::Up, 9, -1},
        {"past it", {3, 2, 0}, Vec3::Down, 9, -1},
        {"over the top", {-3, 0.501f, 0}, Vec3::Right, 9, -1},
    };
    for (const Named& target : AllKinds(centre, 0.5f, turn))
        for (const Case& test : cases) {
            SCOPED_TRACE(std::string(target.name) + ", " + test.name);
            ShapeHit hit;
            ASSERT_EQ(target.shape.Raycast(centre + test.from, test.direction, test.length, hit),
                test.distance >= 0);
            if (test.distance < 0)
                continue;
            // The tolerance grows with the distance because float steps do: near 9000 neighbouring
            // floats are about 0.001 apart, and the far case is allowed about 0.009.
            EXPECT_NEAR(hit.distance, test.distance, 1e-5f + test.distance * 1e-6f);
            EXPECT_NEAR(hit.point.y, centre.y + 0.5f, test.distance * 1e-6f + 1e-5f);
            // Game code asks whether the ground is level.
            EXPECT_TRUE(hit.normal.x == 0 && hit.normal.y == 1 && hit.normal.z == 0);
        }
}

TEST(Shape, TrianglesAreHitFromBehindOnlyWhenAsked)
{
    const Shape shell = Shape::Mesh(mesh, centre);
    ShapeHit hit;
    // From the middle of the mesh the ray meets the top triangle from behind, which counts only
    // when the last argument is true.
    EXPECT_FALSE(shell.Raycast(centre, Vec3::Up, 9, hit));
    ASSERT_TRUE(shell.Raycast(centre, Vec3::Up, 9, hit, true));
    EXPECT_NEAR(hit.distance, 1, 1e-5f);
    // The normal is turned against the ray, so it is not the outward one of the triangle.
    EXPECT_EQ(hit.normal, Vec3::Down);
    const Shape ball = Shape::Sphere(centre, 0.25f);
    EXPECT_FALSE(ball.Cast(Vec3::Up, 9, shell, hit));
    ASSERT_TRUE(ball.Cast(Vec3::Up, 9, shell, hit, true));
    // The face is 1 away and the ball's own radius of 0.25 is taken off.
    EXPECT_NEAR(hit.distance, 0.75f, 1e-3f);
}

TEST(Shape, AnyKindMeetsAnyOther)
{
    struct Case
    {
        float gap;
        bool overlaps;
        float down; ///< How far it gets downward, negative: as if nothing were there.
    };
    // The gap runs from the top of the ground to the bottom of the moved shape. Sinking in by
    // 0.0005 still counts as touching: no overlap, and a cast downward stops at once. At 0.01 the
    // shapes overlap, and the cast reports no hit.
    const Case cases[] = {{0.01f, false, 0.01f}, {0, false, 0}, {-0.0005f, false, 0}, {-0.01f, true, -1}};
    for (const Named& ground : AllKinds(centre, 0.5f, turn))
        for (const Case& test : cases)
            for (const Named& moved : AllKinds(centre + Vec3{0, 0.75f + test.gap, 0}, 0.25f)) {
                SCOPED_TRACE(
                    std::string(moved.name) + " at " + ground.name + ", gap " + std::to_string(test.gap));
                // Queries between two triangle meshes are left out; at least one side has to be
                // convex.
                if (!moved.shape.IsConvex() && !ground.shape.IsConvex())
                    continue;
                // The distance is signed, negative when sunk in. The normal points from the
                // argument towards the shape that is asked, and the point lies on the argument's
                // surface.
                const ShapeGap gap = moved.shape.Gap(ground.shape);
                EXPECT_NEAR(gap.distance, test.gap, 2e-5f);
                EXPECT_NEAR(gap.normal.y, 1, 1e-4f);
                EXPECT_NEAR(gap.point.y, centre.y + 0.5f, 2e-5f);
                EXPECT_EQ(moved.shape.Overlaps(ground.shape), test.overlaps);
                EXPECT_EQ(ground.shape.Overlaps(moved.shape), test.overlaps);
                EXPECT_EQ(moved.shape.IsWithin(ground.shape, Shape::touch), test.gap <= Shape::touch);

                ShapeHit hit;
                EXPECT_EQ(moved.shape.Cast(Vec3::Down, 9, ground.shape, hit), test.down >= 0);
                // Read even when the cast returned false, so Cast has to fill in this field on a
                // miss as well.
                EXPECT_EQ(hit.startsInside, test.overlaps);
                if (test.down >= 0) {
                    EXPECT_NEAR(hit.distance, test.down, 1e-3f);
                    EXPECT_TRUE(hit.normal.x == 0 && hit.normal.y == 1 && hit.normal.z == 0);
                }
                // Moving away from or along a surface is free at each of these gaps, even while
                // touching or overlapping; otherwise a body on the ground could neither slide nor
                // lift off.
                EXPECT_FALSE(moved.shape.Cast(Vec3::Up, 9, ground.shape, hit)) << "upward";
                EXPECT_FALSE(moved.shape.Cast(Vec3::Right, 9, ground.shape, hit)) << "along it";
            }
}

TEST(Shape, CastsStopAtEdgesAndCorners)
{
    // A box comes down with a corner first, onto the edge of another one.
    const Quat tilt = Quat::FromTo(Vec3{1, 1, 1}.Normalized(), Vec3::Down);
    // The lowest corner lies straight below the centre, half a space diagonal or 0.866 down, and
    // meets the edge at x = 0.5, y = 0.5. The way down is 3 - 0.5 - 0.866 = 1.634.
    const Shape box = Shape::Box({0.5f, 3, 0}, Vec3::One, tilt);
    const Shape edge = Shape::Box({}, Vec3::One);
    ShapeHit hit;
    ASSERT_TRUE(box.Cast(Vec3::Down, 9, edge, hit));
    EXPECT_NEAR(hit.distance, 3 - 0.5f - std::sqrt(3.0f) / 2, 1e-3f);
    // The centre is 0.3 beyond the edge, so with a radius of 0.5 it stops 0.4 above it (0.3, 0.4,
    // 0.5), and the normal's x is 0.3 / 0.5 = 0.6.
    ASSERT_TRUE(Shape::Sphere({0.8f, 3, 0}, 0.5f).Cast(Vec3::Down, 9, edge, hit));
    EXPECT_NEAR(hit.distance, 2.5f - 0.4f, 1e-3f);
    EXPECT_NEAR(hit.normal.x, 0.6f, 2e-3f);
    // Now the centre passes 0.501 beside the edge, just more than the radius.
    EXPECT_FALSE(Shape::Sphere({1.001f, 3, 0}, 0.5f).Cast(Vec3::Down, 9, edge, hit));
}

TEST(Shape, ClosestPointIsThePointItselfInside)
{
    for (const Named& target : AllKinds(centre, 0.5f, turn)) {
        SCOPED_TRACE(target.name);
        const Vec3 inside = centre + Vec3{0.05f, 0.3f, 0.02f};
        // Holds for the meshes too: here they count as solid, although rays starting inside them
        // hit nothing.
        EXPECT_EQ(target.shape.ClosestPoint(inside), inside);
        EXPECT_EQ(target.shape.ClosestPoint(centre + Vec3{0, 2, 0}), centre + Vec3(0, 0.5f, 0));
    }
    const Shape box = Shape::Box({}, {2, 2, 2}, Quat::Euler(0, 45, 0));
    // Turned by 45 degrees, the box points a vertical edge along x, at half the diagonal of its 2
    // x 2 base.
    EXPECT_EQ(box.ClosestPoint({5, 0.3f, 0}), Vec3(std::sqrt(2.0f), 0.3f, 0));
}

TEST(Shape, BoundsAreTight)
{
    const Quat quarter = Quat::Euler(0, 0, 45);
    const float root = std::sqrt(2.0f);
    const Vec3 expected{root, root, 1};
    EXPECT_EQ(Shape::Box(centre, {2, 2, 2}, quarter).Bounds().extents, expected);
    EXPECT_EQ(Shape::Hull(hull, centre, quarter).Bounds().extents, expected);
    // Height 3 less the two round ends leaves a segment reaching 1 each way. At 45 degrees that is
    // root / 2 along x and y, with the radius added; along z only the radius counts.
    EXPECT_EQ(Shape::Capsule(centre, 0.5f, 3, quarter).Bounds().extents,
        Vec3(0.5f + root / 2, 0.5f + root / 2, 0.5f));
    EXPECT_EQ(Shape::Mesh(mesh, centre, {}, {2, 0.5f, 1}).Bounds(), Bounds::FromSize(centre, {4, 1, 2}));
}

TEST(Shape, DegenerateOnesDoNoHarm)
{
    const HullData nothing, flat(std::vector<Vec3>{{-1, 0, -1}, {1, 0, -1}, {-1, 0, 1}, {1, 0, 1}}),
        single(std::vector<Vec3>{{0, 0, 0}}), line(std::vector<Vec3>{{0, 0, 0}, {1, 1, 1}, {2, 2, 2}});
    // The first triangle uses corner 0 twice and has no area; index 99 of the second lies beyond
    // the eight corners.
    const MeshData empty, broken(cubeCorners, std::vector<std::uint32_t>{0, 0, 1, 99, 1, 2});
    const Shape shapes[] = {Shape::Hull(nothing, {}), Shape::Hull(single, {}), Shape::Hull(line, {}),
        Shape::Mesh(empty, {}), Shape::Mesh(broken, {}), Shape::Box({}, {}), Shape::Sphere({}, 0),
        Shape::Capsule({}, 0, 0), Shape::Hull(hull, {}, {}, {}), Shape::Mesh(mesh, {}, {}, {})};
    const Shape ball = Shape::Sphere({0, 3, 0}, 0.5f), box = Shape::Box({0, 3, 0}, Vec3::One);
    for (const Shape& shape : shapes) {
        ShapeHit hit;
        EXPECT_TRUE(IsFinite(shape.Bounds().extents));
        EXPECT_TRUE(IsFinite(shape.ClosestPoint({0, 3, 0})));
        // The result is ignored: the call only has to return.
        shape.Raycast({0, 3, 0}, Vec3::Down, 9, hit);
        for (const Shape& other : {ball, box}) {
            EXPECT_FALSE(other.Overlaps(shape) || shape.Overlaps(other));
            // A miss is fine, but a reported hit must have a finite point.
            EXPECT_TRUE(!other.Cast(Vec3::Down, 9, shape, hit) || IsFinite(hit.point));
            EXPECT_TRUE(!shape.Cast(Vec3::Up, 9, other, hit) || IsFinite(hit.point));
        }
    }
    // A sheet is still something to stand on.
    ShapeHit hit;
    ASSERT_TRUE(ball.Cast(Vec3::Down, 9, Shape::Hull(flat, {}), hit));
    EXPECT_NEAR(hit.distance, 2.5f, 2e-3f);
    EXPECT_TRUE(Shape::Hull(flat, {}).Raycast({0, 3, 0}, Vec3::Down, 9, hit));
}

TEST(Shape, LargeMeshesFindTheirTriangles)
{
    // A hilly ground of 100 x 100 squares, seen from above at many places.
    std::vector<Vec3> corners;
    std::vector<std::uint32_t> triangles;
    const auto height = [](float x, float z) { return std::sin(x) * std::cos(z * 0.7f); };
    for (int z = 0; z <= 100; ++z)
        for (int x = 0; x <= 100; ++x)
            corners.push_back({x * 0.2f, height(x * 0.2f, z * 0.2f), z * 0.2f});
    for (std::uint32_t z = 0; z < 100; ++z)
        for (std::uint32_t x = 0; x < 100; ++x) {
            // A row holds 101 corners for 100 squares. Square x = 2, z = 1 starts at 103 and gives
            // the triangles 103, 204, 104 and 104, 204, 205, both wound to face up, since rays
            // from above would pass through them otherwise.
            const std::uint32_t at = z * 101 + x;
            triangles.insert(triangles.end(), {at, at + 101, at + 1, at + 1, at + 101, at + 102});
        }
    const MeshData ground(corners, triangles);
    const Shape shape = Shape::Mesh(ground, {});
    for (int i = 0; i < 1000; ++i) {
        // Keeps both coordinates within the ground, which spans 0 to 20: x ends near 19.3 and z
        // stays below 19.7.
        const float x = 0.2f + i * 0.0191f, z = 0.2f + std::fmod(i * 0.731f, 19.5f);
        SCOPED_TRACE(i);
        ShapeHit hit;
        ASSERT_TRUE(shape.Raycast({x, 5, z}, Vec3::Down, 9, hit));
        // The triangles are flat between samples of a curved surface, so the heights agree only
        // roughly.
        EXPECT_NEAR(hit.point.y, height(x, z), 0.02f);
        const Shape ball = Shape::Sphere({x, 5, z}, 0.3f);
        ASSERT_TRUE(ball.Cast(Vec3::Down, 9, shape, hit));
        // Puts a ball where the cast stopped and measures again, so Cast and Gap check each other
        // without a formula for the slope.
        const Shape landed = Shape::Sphere(ball.position + Vec3::Down * hit.distance, 0.3f);
        EXPECT_NEAR(landed.Gap(shape).distance, 0, 1.1e-3f);
    }
}

TEST(HugeBodies, LeaveTheRestOfTheWorldRunning)
{
    // Lengths like 1e15 soon leave the range of float: squared they give 1e30, and squared again
    // 1e60, far beyond the limit of about 3.4e38.
    PhysicsGame game(R"(
- {name: beam, scale: [1e15, 1, 1], rotation: [0, 40, 0], components: [BoxCollider, Rigidbody]}
- {name: mug, position: [0, 0.5, 0.3], components: [MeshCollider: {convex: true}, Rigidbody]}
)");
    game.Get<MeshCollider>("mug")->SharedMesh(MeshShapes::Cylinder(0.2f, 0.4f));
    game.Frames(50);
    // Only the mug is checked. An infinity or NaN handed over by the beam would show up in its
    // position.
    EXPECT_TRUE(std::isfinite(game.Find("mug")->transform->Position().y));
}
