/*
 * Builds scenes of tiles, meshes and tubes and checks the geometry that comes out. Tile maps sort
 * their tiles by neighbours and stack pieces on them, the combiner merges meshes of one material
 * into its own, and the tube placer sets each part at the end of the one before. Where tile sets
 * or materials are made in code, the scene starts inactive and is switched on only after they are
 * in place, because the work is done on activation.
 */
#include "engine/rendering/Renderer.h"
#include "framework/motion/shapes/CombineMeshForMaterial.h"
#include "framework/motion/shapes/TileMap.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

/// A map drawn in rows from back to front, X for a tile.
std::string TypesOf(const std::vector<std::string>& rows)
{
    std::string scene =
        "- name: grass\n  components: [TileMesh]\n- name: map\n  active: false\n  components: [TileMap]\n"
        "  children:\n";
    for (size_t z = 0; z < rows.size(); ++z)
        for (size_t x = 0; x < rows[z].size(); ++x)
            if (rows[z][x] == 'X')
                scene += "  - {position: [" + std::to_string(4 * x + 1) + ", 0, " + std::to_string(4 * z) +
                    "], components: [AutoTile]}\n";
    TestGame game(scene);
    auto* set = Create<TileSet>("ground", [&](TileSet& it) {
        TileSet::Element element;
        element.top = game.Get<TileMesh>("grass");
        // Each kind of tile gets exactly one element with only a top, so whatever type a tile
        // turns out to be, it has one child.
        for (TileSet::Elements* list : {&it.centers, &it.edgesLeft, &it.edgesRight, &it.edgesFront,
                 &it.edgesBack, &it.cornersBL, &it.cornersBR, &it.cornersFL, &it.cornersFR,
                 &it.negativeCornersBL, &it.negativeCornersBR, &it.negativeCornersFL, &it.negativeCornersFR})
            list->push_back(element);
    });
    SceneObject* map = game.Find("map");
    // The map is still inactive, so inactive tiles must be asked for, or none would get its set.
    for (AutoTile* tile : map->GetAllBelow<AutoTile>(true))
        tile->tileSet = set;
    map->Active(true);
    std::string types;
    for (const AutoTile* tile : map->GetAllBelow<AutoTile>()) {
        EXPECT_EQ(std::fmod(tile->transform->LocalPosition().x, 4), 0);
        EXPECT_EQ(tile->object->ChildCount(), 1);
        types += ToText(tile->TileType()) + " ";
    }
    return types;
}

}

TEST(TileMap, KnowsWhatEachTileIs)
{
    EXPECT_EQ(TypesOf({"X"}), "Center ");
    EXPECT_EQ(TypesOf({"XXX", "XXX", "XXX"}),
        "CornerBL EdgeBack CornerBR EdgeLeft Center EdgeRight CornerFL EdgeFront CornerFR ");
    // The hole is at the front left. The tile diagonally behind it, second in the third row, has
    // neighbours on all four sides and lacks only that diagonal, which makes it a negative corner.
    const std::string open = TypesOf({"XXXX", "XXXX", "XXXX", ".XXX"});
    EXPECT_NE(open.find("NegativeCornerFL"), std::string::npos) << open;
}

TEST(AutoTile, StacksItsPieces)
{
    TestGame game(R"(
- {name: top, components: [TileMesh: {height: 1}]}
- {name: wall, components: [TileMesh: {height: 3}]}
- {name: floor, components: [TileMesh: {height: 1}]}
- {name: tile, components: [AutoTile]}
)");
    auto* tile = game.Get<AutoTile>("tile");
    tile->tileSet = Create<TileSet>("tower", [&](TileSet& it) {
        it.centers.push_back({game.Get<TileMesh>("top"), {0, 90, 0}, game.Get<TileMesh>("wall"), {},
            game.Get<TileMesh>("floor"), {}});
    });
    tile->WallCount(2);
    tile->Choice(7);
    // The set has a single centre, so a choice of 7 comes down to 0.
    EXPECT_EQ(tile->Choice(), 0);
    std::string stack;
    for (const SceneObject* piece : tile->object->Children())
        stack += piece->Name().substr(0, 3) + " " + ToText(piece->transform->LocalPosition().y) + " ";
    // Each piece starts where the last one ends: the top is 1 high, so the first wall is at 1, the
    // second at 1 + 3 = 4 and the floor at 4 + 3 = 7.
    EXPECT_EQ(stack, "top 0 wal 1 wal 4 flo 7 ");
    tile->WallCount(-2);
    // A negative count means no walls; top and floor remain.
    EXPECT_EQ(tile->object->ChildCount(), 2);
}

namespace {

// Narrows what the combiner takes by the renderer's name. It must be described to be named in a
// scene.
class CombinerThatSparesDoors : public CombineMeshForMaterial
{
    bool ShouldCombineMeshRenderer(const MeshRenderer& renderer) const override
    {
        return renderer.Name() != "door";
    }

    DESCRIBE(CombinerThatSparesDoors, CombineMeshForMaterial, ())
};

}

TEST(CombineMeshForMaterial, TakesWhatWearsItsMaterial)
{
    TestGame game(R"(
- name: town
  position: [5, 0, 0]
  active: false
  components: [CombinerThatSparesDoors: {realtimeCombine: true}]
  children:
  - name: street
    scale: [2, 2, 2]
    children:
    - {name: house, position: [1, 0, 0], scale: [-1, 1, 1], components: [MeshHolder, MeshRenderer]}
    - {name: tower, components: [MeshHolder, MeshRenderer]}
    - {name: door, components: [MeshHolder, MeshRenderer]}
    - {name: ruin, active: false, components: [MeshHolder, MeshRenderer]}
)");
    Material* brick = Create<Material>("brick");
    Material* gold = Create<Material>("gold");
    const auto dress = [&](const char* name, std::vector<Ref<Material>> materials) {
        // The town gets only a material, which tells the combiner what to look for; its mesh is
        // what the combiner makes.
        if (std::string(name) != "town")
            game.Get<MeshHolder>(name)->SharedMesh(Mesh::BuiltIn("cube"));
        game.Get<MeshRenderer>(name)->SharedMaterials(std::move(materials));
    };
    dress("town", {brick});
    dress("house", {brick});
    dress("tower", {gold, brick});
    dress("ruin", {brick});
    dress("door", {brick});
    game.Find("town")->Active(true);
    game.Frames(2);
    EXPECT_TRUE(game.Get<MeshRenderer>("door"));
    const Mesh* mesh = game.Get<MeshHolder>("town")->SharedMesh();
    ASSERT_TRUE(mesh);
    // House and tower are merged. The door is spared by name and the ruin is inactive.
    EXPECT_EQ(mesh->VertexCount(), 2 * Mesh::BuiltIn("cube")->VertexCount());
    // The street doubles everything: the house spans x from 1 to 3 and the tower from -1 to 1, 4
    // in all. The town's own position adds nothing to the size.
    EXPECT_EQ(mesh->Bounds().Size(), (Vec3{4, 2, 2}));
    // The house is mirrored by its scale of -1, which reverses the winding of its triangles unless
    // the combiner turns them back. The cross product of two edges must point along the normal.
    for (size_t i = 0; i < mesh->Triangles().size(); i += 3) {
        const auto corner = [&](size_t k) { return mesh->Vertices()[mesh->Triangles()[i + k]]; };
        const Vec3 front = Cross(corner(1) - corner(0), corner(2) - corner(0));
        EXPECT_GT(Dot(front, mesh->Normals()[mesh->Triangles()[i]]), 0) << "a triangle is inside out";
    }
    EXPECT_FALSE(game.Get<MeshRenderer>("house"));
    EXPECT_TRUE(game.Get<MeshRenderer>("ruin"));
    ASSERT_TRUE(game.Get<MeshRenderer>("tower")) << "its gold remains";
    EXPECT_EQ(game.Get<MeshRenderer>("tower")->SharedMaterial(), gold);
}

TEST(TubePlacer, JoinsPieces)
{
    TestGame game(R"(
- name: pipe
  position: [1, 0, 0]
  components: [TubePlacer]
  children:
  - {components: [TubePart: {endPosition: [0, 0, 2], endRotation: [0, 90, 0]}]}
  - {active: false, components: [TubePart: {endPosition: [0, 0, 2]}]}
  - {components: [TubePart: {endPosition: [0, 0, 3]}]}
  - {name: last, components: [TubePart]}
)");
    const Transform* last = game.Find("last")->transform;
    // The first part ends at z = 2 and turns to the right, the inactive one is skipped, and the
    // third runs 3 along x from there: 1 + 3 = 4.
    EXPECT_EQ(last->Position(), (Vec3{4, 0, 2}));
    EXPECT_EQ(last->Forward(), Vec3::Right);
}

TEST(TileMap, TellsWhichPlacesAreFilled)
{
    TestGame game(R"(
- name: map
  components: [TileMap]
  children:
  - {name: long, position: [9, 0, -4], rotation: [0, 90, 0], components: [AutoTile: {wallCount: 3, bonusTileMapDatas: [[0, 0, 1]]}]}
  - {position: [4, 0, 4], active: false, components: [AutoTile]}
)");
    const TileMap::TileMapData data = game.Get<TileMap>("map")->Data();
    // The tile lies in cell (2, -1), since 9 / 4 is rounded to 2. The bounds fit that cell and the
    // origin with one cell added on each side: x from 0 to 2 becomes -1 to 3, z from -1 to 0
    // becomes -2 to 1. The inactive tile does not widen them.
    EXPECT_EQ((std::array{data.minX, data.maxX, data.minZ, data.maxZ, data.maxWallCount}),
        (std::array{-1, 3, -2, 1, 3}));
    // Height is ignored, and a place outside the bounds is simply empty.
    EXPECT_TRUE(data.HasTileAt({2, 7, -1}));
    EXPECT_FALSE(data.HasTileAt({1, 0, 1}));
    EXPECT_FALSE(data.HasTileAt({20, 0, -1}));
    // The tile's quarter turn also turns its extra place, from one cell forward to one cell to the
    // right.
    EXPECT_EQ(game.Get<Tile>("long")->TileMapDatas(), (std::vector{Vec3::Zero, Vec3::Right}));
}
