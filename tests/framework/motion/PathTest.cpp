/*
 * Checks paths through points and the meshes and lines drawn along them. The first test asks a
 * path for positions at given progress; the others let a renderer build its geometry for a frame
 * and measure the result against the path or against plain geometry. Progress runs from 0 to 1
 * over the whole path, and some cases go past the end on purpose.
 */
#include "framework/motion/shapes/PathRenderers.h"
#include "tests/support/TestGame.h"

using namespace framework;

TEST(BezierPath, GoesWhereItsPointsLead)
{
    struct Case
    {
        BezierPath::CurveTypes type;
        std::vector<Vec3> points;
        float progress;
        Vec3 place;
    };
    const auto bezier = BezierPath::CurveTypes::Bezier, smooth = BezierPath::CurveTypes::TweenPath;
    const std::vector<Vec3> four{{0, 0, 0}, {2, 0, 0}, {2, 2, 0}, {4, 2, 0}};
    const std::vector<Vec3> square{{0, 0, 0}, {2, 0, 0}, {2, 0, 2}, {0, 0, 2}, {0, 0, 0}};
    // With four points the Bezier path is two quadratic pieces that meet midway between the inner
    // points, at (2, 1, 0). Progress 0.25 is the middle of the first piece: x = 0.5 * 2 + 0.25 * 2
    // = 1.5 and y = 0.25 * 1. Past the end, two points stop at the last one while three carry on
    // to 2 * 1.2 = 2.4. The smooth path passes through its points, and on the closed square the
    // neighbours across the seam bend it: z = -(2 + 2) / 16 = -0.25.
    const Case cases[] = {
        {bezier, {}, 0.5f, {0, 7, 0}},
        {bezier, {{1, 0, 0}}, 0.5f, {1, 0, 0}},
        {bezier, {{0, 0, 0}, {2, 0, 0}}, 1.2f, {2, 0, 0}},
        {bezier, {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}}, 1.2f, {2.4f, 0, 0}},
        {bezier, four, 0.5f, {2, 1, 0}},
        {bezier, four, 0.25f, {1.5f, 0.25f, 0}},
        {bezier, four, 1, {4, 2, 0}},
        {smooth, four, 1 / 3.0f, {2, 0, 0}},
        {smooth, four, 1.5f, {4, 2, 0}},
        {smooth, square, 0.125f, {1, 0, -0.25f}},
        {smooth, square, 0.875f, {-0.25f, 0, 1}},
    };
    // The height of 7 shows which space is meant: an empty path answers with the object's own
    // position, while array points are not shifted by it.
    TestGame game("- name: path\n  position: [0, 7, 0]\n  components: [BezierPathOfArrayPoints]");
    auto* path = game.Get<BezierPathOfArrayPoints>("path");
    for (const Case& one : cases) {
        path->curveType = one.type;
        path->points = one.points;
        EXPECT_TRUE((path->GetPositionOnPath(one.progress) - one.place).Length() < 1e-4f)
            << int(one.type) << " with " << one.points.size() << " at " << one.progress << ": "
            << ToText(path->GetPositionOnPath(one.progress));
    }
    path->points = four;
    // The estimate adds the straight distances between the points, 2 + 2 + 2, whatever the curve
    // does.
    EXPECT_EQ(path->EstimatedLength(), 6);
    const auto [from, to] = path->FindNearestPathSegment({3.9f, 2, 0});
    EXPECT_EQ(from, four[2]);
    EXPECT_EQ(to, four[3]);
}

// Goes up, over and down again, so that any simple choice of the top would flip.
TEST(BezierPathTube, IsRoundAllAlongWithItsOutsideOutside)
{
    TestGame game(R"(
- name: hose
  position: [5, 0, 0]
  rotation: [0, 30, 0]
  components:
  - BezierPathOfTransformPoints
  - BezierPathTubeRenderer: {segments: 20, ringVerticesCount: 6, unwrapUv: true}
  children:
  - {position: [0, 2, 0]}
  - {position: [0, 4, 2]}
  - {position: [0, 2, 4]}
  - {name: tip, position: [0, 0, 4]}
)");
    game.Frames();
    const Transform* hose = game.Find("hose")->transform;
    const auto* path = game.Get<BezierPath>("hose");
    const Mesh* mesh = game.Get<MeshHolder>("hose")->SharedMesh();
    ASSERT_EQ(mesh->VertexCount(), 120);
    // Between 20 rings lie 19 gaps, each with 6 quads of two triangles, which is 6 indices a quad.
    ASSERT_EQ(mesh->Triangles().size(), 19u * 6 * 6);
    for (int i = 0; i < 120; ++i) {
        const int ring = i / 6;
        const Vec3 centre = path->GetPositionOnPath(static_cast<float>(ring) / 19);
        // Vertices are local to the hose and the path answers in world space. The hose is moved
        // and turned so that mixing up the two would show.
        const Vec3 outward = hose->PointToWorld(mesh->Vertices()[i]) - centre;
        EXPECT_NEAR(outward.Length(), 0.2f, 1e-4f);
        EXPECT_GT(Dot(outward.Normalized(), hose->DirectionToWorld(mesh->Normals()[i])), 0.7f) << i;
        if (ring > 0) {
            // Vertex i - 6 is the same corner one ring earlier; a large angle between the two
            // means that the ring has turned about the path.
            const Vec3 before = hose->PointToWorld(mesh->Vertices()[i - 6]) -
                path->GetPositionOnPath(static_cast<float>(ring - 1) / 19);
            EXPECT_LT(Angle(before, outward), 35) << "it twists at " << i;
        }
    }
    const uint32_t version = mesh->Version();
    game.Frames(2);
    EXPECT_EQ(mesh->Version(), version) << "nothing has moved";
    // Moving a point of the path has to cause a rebuild, which the version reveals.
    game.Find("tip")->transform->Position({});
    game.Frames();
    EXPECT_NE(mesh->Version(), version);
}

TEST(BezierPathTube, MayBeWide)
{
    TestGame game(R"(
- name: belt
  components:
  - BezierPathOfArrayPoints: {points: [[0, 0, 0], [0, 0, 5]]}
  - BezierPathCapsuleTubeRenderer: {segments: 2, ringVerticesCount: 4, ringRadius: 1, extent: 3, unwrapUv: true}
)");
    game.Frames();
    const Mesh* mesh = game.Get<MeshHolder>("belt")->SharedMesh();
    ASSERT_EQ(mesh->VertexCount(), 12);
    // The width is twice the extent plus twice the radius, 6 + 2 = 8.
    EXPECT_EQ(mesh->Bounds().Size(), (Vec3{8, 2, 5}));
    // One straight side and half a circle reach the middle of the picture; the second half counts the circle
    // alone.
    const float perimeter = 2 * Pi + 12;
    // A ring has six vertices, three for each half circle. The perimeter is about 18.28, so the
    // first half runs from 0.328 to 0.5 and the second from 0.172 to 0.344.
    EXPECT_NEAR(mesh->Uvs()[0].x, 6 / perimeter, 1e-5f);
    EXPECT_NEAR(mesh->Uvs()[2].x, 0.5f, 1e-5f);
    EXPECT_NEAR(mesh->Uvs()[3].x, Pi / perimeter, 1e-5f);
    EXPECT_NEAR(mesh->Uvs()[5].x, 2 * Pi / perimeter, 1e-5f);
}

TEST(BezierPathLine, HasPiecesOfAboutTheWantedLength)
{
    TestGame game(R"(
- name: rope
  components: [BezierPathOfArrayPoints: {points: [[0, 0, 0], [0, 0, 1]]}, BezierPathLineRenderer]
)");
    game.Frames();
    const auto* line = game.Get<LineRenderer>("rope");
    // Four points make three equal pieces of a rope of length 1.
    ASSERT_EQ(line->PointCount(), 4);
    EXPECT_NEAR(line->Point(1).z, 1 / 3.0f, 1e-5f);
}
