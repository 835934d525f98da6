/*
 * Checks mesh shapes, derived normals and tangents, refusal of bad data, shapes written in content
 * files, and who owns a mesh. Built-in meshes are shared by all who ask for them, so a holder has
 * to make a copy before it changes one. The later tests follow such copies through instantiation
 * and a scene change.
 */
#include "engine/meshes/MeshHolder.h"
#include "engine/meshes/MeshShapes.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

// Of a closed surface it doesn't depend on the point it is measured from, and is positive when all triangles
// face outward.
float Volume(const Mesh& mesh, Vec3 from)
{
    float volume = 0;
    const std::vector<Vec3>& v = mesh.Vertices();
    const std::vector<int>& t = mesh.Triangles();
    // Each triangle spans a tetrahedron with the point, and the triple product is six times its
    // volume. Triangles that face the point count negative, so what lies outside the surface
    // cancels out.
    for (size_t i = 0; i < t.size(); i += 3)
        volume += Dot(v[t[i]] - from, Cross(v[t[i + 1]] - from, v[t[i + 2]] - from)) / 6;
    return volume;
}

}

TEST(Mesh, SolidsAreClosedAndFaceOutward)
{
    struct Case
    {
        const char* name;
        Mesh* mesh;
        Vec3 min, max;
        float volume;
    };
    // The capsule is a sphere of diameter 1 plus a cylinder of height 1, the plain cylinder is 2
    // high. The rounded box has four edges along each axis, 4 * (2 + 1 + 3) = 24 in length, which
    // lose about 0.05 of its volume of 6.
    const Case cases[] = {
        {"cube", Mesh::BuiltIn("cube"), {-.5f, -.5f, -.5f}, {.5f, .5f, .5f}, 1},
        {"block", Mesh::BuiltIn("block"), {-.5f, 0, -.5f}, {.5f, 1, .5f}, 1},
        {"sphere", Mesh::BuiltIn("sphere"), {-.5f, -.5f, -.5f}, {.5f, .5f, .5f}, Pi / 6},
        {"capsule", Mesh::BuiltIn("capsule"), {-.5f, -1, -.5f}, {.5f, 1, .5f}, Pi / 6 + Pi / 4},
        {"cylinder", Mesh::BuiltIn("cylinder"), {-.5f, -1, -.5f}, {.5f, 1, .5f}, Pi / 2},
        // The edges lose what a quarter of a round bar leaves of its square, the corners nearly nothing more.
        {"rounded", MeshShapes::RoundedBox({2, 1, 3}, 0.1f, 6), {-1, -.5f, -1.5f}, {1, .5f, 1.5f},
            6 - 4 * 6 * 0.01f * (1 - Pi / 4)},
    };
    for (const auto& [name, mesh, min, max, volume] : cases) {
        SCOPED_TRACE(name);
        ASSERT_TRUE(mesh);
        EXPECT_LT(Distance(mesh->Bounds().Min(), min), 1e-5f);
        EXPECT_LT(Distance(mesh->Bounds().Max(), max), 1e-5f);
        // Flat facets cut a little off round shapes, hence 3 percent.
        EXPECT_NEAR(Volume(*mesh, {}), volume, volume * 0.03f);
        // A hole or a flipped triangle would make the volume depend on the point.
        EXPECT_NEAR(Volume(*mesh, {5, 7, -3}), Volume(*mesh, {}), 1e-3f);
        const std::vector<Vec3> normals = mesh->Normals();
        const std::vector<int>& t = mesh->Triangles();
        for (size_t i = 0; i < t.size(); i += 3) {
            const auto& v = mesh->Vertices();
            // The order of the corners decides which side is the front, and the normal at each
            // corner has to lie on that side.
            const Vec3 front = Cross(v[t[i + 1]] - v[t[i]], v[t[i + 2]] - v[t[i]]);
            for (size_t corner = i; corner < i + 3; ++corner)
                ASSERT_GT(Dot(front, normals[t[corner]]), 0) << "triangle " << i / 3;
        }
    }
    // The same name gives the same object, and an unknown name gives null.
    EXPECT_EQ(Mesh::BuiltIn("cube"), Mesh::BuiltIn("cube"));
    EXPECT_FALSE(Mesh::BuiltIn("teapot"));
}

TEST(Mesh, NormalsWeighLargeTrianglesMoreAndTangentsFollowTheTexture)
{
    Mesh* mesh = Create<Mesh>("corner");
    // One triangle on the floor and one of twice its size on a wall share an edge.
    mesh->Vertices({{0, 0, 0}, {0, 0, 1}, {1, 0, 0}, {0, 2, 0}});
    mesh->Uvs({{0, 0}, {0, 1}, {1, 0}, {0, 0}});
    mesh->Triangles({0, 1, 2, 0, 3, 1});
    mesh->RecomputeNormals();
    EXPECT_EQ(mesh->Normals()[2], Vec3::Up);
    EXPECT_EQ(mesh->Normals()[3], Vec3::Right);
    // The cross products of the edges are (0, 1, 0) and (2, 0, 0). Added before normalizing, they
    // weigh each triangle by its area.
    EXPECT_EQ(mesh->Normals()[0], Vec3(2, 1, 0).Normalized());

    Mesh* quad = Mesh::BuiltIn("quad");
    EXPECT_EQ(quad->Normals()[0], Vec3::Back);
    EXPECT_EQ(quad->Tangents()[0].XYZ(), Vec3::Right);
    // Back cross right points down, so w has to be -1 for the third direction to follow the
    // texture upward.
    EXPECT_EQ(Cross(quad->Normals()[0], quad->Tangents()[0].XYZ()) * quad->Tangents()[0].w, Vec3::Up);
}

TEST(Mesh, RefusesWhatDoesNotFit)
{
    LogRecorder log;
    Mesh* mesh = Create<Mesh>("strip");
    mesh->Vertices({{0, 0, 0}, {0, 1, 0}, {1, 0, 0}});
    mesh->Triangles({0, 1, 2});
    const uint32_t version = mesh->Version();
    // One vertex is too few for triangles that reach index 2. The calls after it fail for NaN, an
    // index beyond the last vertex, a negative index and an incomplete triangle.
    mesh->Vertices({{0, 0, 0}});
    mesh->Vertices({{0, 0, 0}, {0, NAN, 0}, {1, 0, 0}});
    mesh->Triangles({0, 1, 3});
    mesh->Triangles({0, 1, -1}, 1);
    mesh->Triangles({0, 1});
    EXPECT_EQ(log.Count(LogKind::Error), 5);
    // Refused data must leave the mesh as it was, without even a new version.
    EXPECT_EQ(mesh->Version(), version);
    EXPECT_EQ(mesh->Triangles(), (std::vector<int>{0, 1, 2}));
    // With the triangles gone, a single vertex is acceptable.
    mesh->Clear();
    mesh->Vertices({{4, 4, 4}});
    EXPECT_EQ(log.Count(LogKind::Error), 5);
    EXPECT_EQ(mesh->Bounds().center, Vec3(4, 4, 4));
}

TEST(Mesh, DesignersWriteSimpleShapes)
{
    TestGame game;
    const std::string folder = Files::Join(Files::DataFolder(), "content");
    Files::WriteText(Files::Join(folder, "shapes.yaml"),
        "$type: ShapedMesh\n$assets:\n  board: {size: [2, 0.2, 1], radius: 0.05, center: [0, 0.1, 0]}\n"
        "  pill: {shape: Capsule, size: [1, 3, 1]}\n");
    Assets::ContentFolder(folder);
    auto find = [](const char* name) { return Assets::Find(name, TypeOf<Mesh>())->As<Mesh>(); };
    // A height of 0.2 around a center at 0.1 puts the underside at 0.
    EXPECT_EQ(find("shapes/board")->Bounds().Min(), Vec3(-1, 0, -0.5f));
    EXPECT_EQ(find("shapes/pill")->Bounds().Size(), Vec3(1, 3, 1));

    // The copy is edited by hand, so a copy of it has to take over these vertices instead of the
    // shape described in the file.
    Mesh* changed = Copy(find("shapes/board"));
    changed->Clear();
    changed->Vertices({{7, 0, 0}});
    EXPECT_EQ(Copy(changed)->Vertices(), changed->Vertices());
    // The content folder is shared state, so it is reset for the tests that follow.
    Assets::ContentFolder("");
}

TEST(MeshHolder, OwnMeshIsACopyThatObjectsDoNotShare)
{
    TestGame game("- name: ball\n  components: [MeshHolder]\n");
    auto* ball = game.Get<MeshHolder>("ball");
    Mesh* cube = Mesh::BuiltIn("cube");
    ball->SharedMesh(cube);
    // The first call replaces the shared mesh with a copy, and later calls return that same copy.
    Ref<Mesh> own = ball->OwnMesh();
    EXPECT_NE(own, cube);
    EXPECT_EQ(own, ball->OwnMesh());
    EXPECT_EQ(own, ball->SharedMesh());
    own->Colors(std::vector<Color32>(own->VertexCount(), Color::Red));
    EXPECT_TRUE(cube->Colors().empty());

    // An instantiated object gets a copy of the copy, with its changes; otherwise painting one
    // would paint both.
    MeshHolder* twin = Instantiate(ball);
    EXPECT_NE(twin->SharedMesh(), own);
    EXPECT_EQ(twin->SharedMesh()->Colors(), own->Colors());
    EXPECT_EQ(twin->SharedMesh()->Triangles(), own->Triangles());

    // Own copies end with the scene, unless somebody who stays shows them.
    Ref<Mesh> lent = twin->SharedMesh();
    SceneObject* stays = SceneObject::Make("stays");
    KeepAcrossLoads(stays);
    // From here on an object that outlives the scene shows the twin's mesh. The ball's mesh has no
    // such user and goes with the scene.
    stays->Add<MeshHolder>()->SharedMesh(lent);
    Scenes::Load(game.Write("second", ""));
    game.Frames();
    EXPECT_FALSE(own);
    EXPECT_TRUE(lent);
    EXPECT_EQ(Mesh::BuiltIn("cube"), cube);
}

TEST(MeshShapes, HaveALimitToTheirSegments)
{
    TestGame game;
    // Unless the segments are limited before they are multiplied, such a count would overflow or
    // use up the memory.
    constexpr int endless = std::numeric_limits<int>::max();
    for (const Mesh* mesh :
        {MeshShapes::RoundedBox(Vec3::One, 0.1f, endless), MeshShapes::Capsule(1, 3, endless),
            MeshShapes::Cylinder(1, 3, endless), MeshShapes::Sheet({1, 1}, Vec3::Up, endless)})
        EXPECT_LT(mesh->VertexCount(), 100'000);
}
