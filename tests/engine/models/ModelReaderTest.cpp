#include "engine/animation/AnimationClip.h"
#include "engine/data/TreeReader.h"
#include "engine/maths/Random.h"
#include "engine/rendering/Renderer.h"
#include "tests/support/TestGame.h"
#include <ctime>
#include <nlohmann/json.hpp>

using namespace engine;
using nlohmann::json;

namespace {

/// Writes binary glTF as modelling programs do.
class ModelFile
{
public:
    // Open to the tests, which add nodes or swap clips before Bytes turns it into text. Both lists
    // have to be arrays from the start because Add takes their sizes as indices.
    json description{
        {"asset", {{"version", "2.0"}}}, {"accessors", json::array()}, {"bufferViews", json::array()}};

    // Appends the numbers to the binary part and describes them with a view and an accessor, whose
    // index it returns for use elsewhere in the description. The width is how many numbers make
    // one element: nine floats of width 3 are three vectors.
    template<class T>
    int Add(const char* type, size_t width, const std::vector<T>& numbers)
    {
        // glTF's codes for float, unsigned short and unsigned byte. A T other than the first two
        // is labelled as bytes.
        const int componentType = std::is_same_v<T, float> ? 5126 : std::is_same_v<T, uint16_t> ? 5123 : 5121;
        const size_t begin = binary.size(), size = numbers.size() * sizeof(T);
        binary.append(reinterpret_cast<const char*>(numbers.data()), size);
        // Fills up to a multiple of four so that the next view starts aligned. Three 16-bit
        // indices take 6 bytes and are padded to 8, while the view still states 6.
        binary.resize((binary.size() + 3) / 4 * 4);
        description["bufferViews"].push_back({{"buffer", 0}, {"byteOffset", begin}, {"byteLength", size}});
        description["accessors"].push_back({{"bufferView", description["bufferViews"].size() - 1},
            {"componentType", componentType}, {"count", numbers.size() / width}, {"type", type}});
        return static_cast<int>(description["accessors"].size()) - 1;
    }

    std::string Bytes() const
    {
        std::string text = description.dump();
        // Chunks have to be a multiple of four long, and spaces at the end are harmless in JSON.
        text.resize((text.size() + 3) / 4 * 4, ' ');
        // Copies the bytes as they lie in memory, which fits glTF on little-endian machines.
        auto number = [](size_t value) {
            const auto small = static_cast<uint32_t>(value);
            return std::string(reinterpret_cast<const char*>(&small), 4);
        };
        // The 28 bytes are a 12-byte file header and two chunk headers of 8. The length of 4 is
        // given for the last tag because its zero byte would otherwise end the string.
        return "glTF" + number(2) + number(28 + text.size() + binary.size()) + number(text.size()) + "JSON" +
            text + number(binary.size()) + std::string("BIN\0", 4) + binary;
    }

private:
    std::string binary;
};

// A triangle that hangs on two bones, the second of which nods.
ModelFile Puppet()
{
    ModelFile file;
    const int positions = file.Add<float>("VEC3", 3, {0, 0, 0, 1, 0, 0, 0, 1, 0});
    const int normals = file.Add<float>("VEC3", 3, {0, 0, 1, 0, 0, 1, 0, 0, 1});
    const int uvs = file.Add<float>("VEC2", 2, {0, 0, 1, 0, 0, 0.75f});
    const int corners = file.Add<uint16_t>("SCALAR", 1, {0, 1, 2});
    // These are positions in the skin's list of joints, not node indices: 0 is the hip and 1 the
    // head.
    const int joints = file.Add<uint8_t>("VEC4", 4, {0, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0});
    // The last vertex has a weight of 3, which the reader has to bring down to 1.
    const int weights = file.Add<float>("VEC4", 4, {1, 0, 0, 0, 1, 0, 0, 0, 3, 0, 0, 0});
    // The bones stand at (1, 2, 3) and, turned a quarter about Y, at (1, 3, 3).
    const int binds = file.Add<float>("MAT4", 16,
        {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -1, -2, -3, 1, //
            0, 0, 1, 0, 0, 1, 0, 0, -1, 0, 0, 0, 3, -3, -1, 1});
    // Sine and cosine of 45 degrees, so (0, half, 0, half) is a quarter turn about Y in glTF's
    // order x, y, z, w.
    const float half = std::sqrt(0.5f);
    // The keys start at half a second, so the clip's length isn't simply its last time.
    const int times = file.Add<float>("SCALAR", 1, {0.5f, 1, 1.5f});
    const int turns = file.Add<float>("VEC4", 4, {0, half, 0, half, half, 0, 0, half, 0, half, 0, half});
    const int places = file.Add<float>("VEC3", 3, {0, 1, 0, 0, 1, 0, 0, 1, 0});

    // Nodes are referred to by their place in the list: Rig 0, Hip 1, Head 2, Skin 3, Hat 4.
    // Children, joints and channels all rely on it, so a node put in between shifts them.
    file.description.update({
        {"scene", 0},
        {"scenes", {{{"nodes", {0}}}}},
        {"nodes",
            {{{"name", "Rig"}, {"children", {1, 3, 4}}},
                {{"name", "Hip"}, {"translation", {1, 2, 3}}, {"children", {2}}},
                {{"name", "Head"}, {"translation", {0, 1, 0}}, {"rotation", {0, half, 0, half}}},
                {{"name", "Skin"}, {"mesh", 0}, {"skin", 0}},
                {{"name", "Hat"}, {"mesh", 0}, {"translation", {1, 2, 3}},
                    {"rotation", {0, half, 0, half}}}}},
        {"skins", {{{"joints", {1, 2}}, {"inverseBindMatrices", binds}}}},
        {"materials",
            {{{"name", "Wood"},
                {"pbrMetallicRoughness",
                    {{"baseColorFactor", {0.2140f, 1, 0, 1}}, {"roughnessFactor", 0.25f},
                        {"metallicFactor", 0}}}}}},
        {"meshes",
            {{{"name", "Body"},
                {"primitives",
                    {{{"attributes",
                          {{"POSITION", positions}, {"NORMAL", normals}, {"TEXCOORD_0", uvs},
                              {"JOINTS_0", joints}, {"WEIGHTS_0", weights}}},
                        {"indices", corners}, {"material", 0}}}}}}},
        {"animations",
            {{{"name", "Nod"},
                {"samplers", {{{"input", times}, {"output", turns}}, {{"input", times}, {"output", places}}}},
                {"channels",
                    {{{"sampler", 0}, {"target", {{"node", 2}, {"path", "rotation"}}}},
                        {{"sampler", 1}, {"target", {{"node", 2}, {"path", "translation"}}}}}}}}},
    });
    return file;
}

// Each test gets a fresh game and content folder setting. The game is a member, so it exists
// before the constructor's body sets the folder and is still there when the destructor resets it.
class Models : public testing::Test
{
protected:
    Models() { Assets::ContentFolder(Files::Join(Files::DataFolder(), "content")); }
    ~Models() override { Assets::ContentFolder(""); }
    static void Write(const std::string& bytes)
    {
        const std::string folder = Assets::ContentFolder();
        Files::WriteText(Files::Join(folder, "puppet.glb"), bytes);
        Assets::ContentFolder(folder); // Forgets what was read before.
    }
    template<class T>
    static T* Find(const char* path)
    {
        EngineObject* found = Assets::Find(path, TypeOf<T>());
        // Null when nothing was found, so that a test can report it instead of crashing here.
        return found ? found->As<T>() : nullptr;
    }

    TestGame game;
};

}

TEST_F(Models, StandInTheWorldAsTheyWereMade)
{
    Write(Puppet().Bytes());
    SceneObject* puppet = Instantiate(Find<SceneObject>("puppet"));
    ASSERT_TRUE(puppet);

    // A plain mesh: turned about Y and moved, seen in a mirror along X.
    auto* hat = puppet->Child("Hat")->Get<MeshRenderer>().Get();
    const Mesh& mesh = *hat->Mesh();
    // The mesh can be had by its own name or, for short, by the file's path alone.
    EXPECT_EQ(&mesh, Find<Mesh>("puppet#Body"));
    EXPECT_EQ(&mesh, Find<Mesh>("puppet"));
    // In the file the quarter turn takes (1, 0, 0) to (0, 0, -1) and the move takes that to (1, 2,
    // 2). The mirror then flips X.
    EXPECT_EQ(hat->transform->PointToWorld(mesh.Vertices()[1]), Vec3(-1, 2, 2));
    const std::vector<int>& corners = mesh.Triangles();
    const Vec3 a = mesh.Vertices()[corners[0]];
    const Vec3 front = Cross(mesh.Vertices()[corners[1]] - a, mesh.Vertices()[corners[2]] - a);
    // Mirroring reverses the order of corners, so the reader has to swap two of them or the
    // triangle would face away from its normal.
    EXPECT_GT(Dot(front, mesh.Normals()[0]), 0);
    EXPECT_EQ(mesh.Normals()[0], Vec3::Forward);
    // V runs the other way in the file: 1 - 0.75.
    EXPECT_EQ(mesh.Uvs()[2], Vec2(0, 0.25f));

    const Material* wood = hat->SharedMaterial();
    EXPECT_EQ(wood, Find<Material>("puppet#Wood"));
    // glTF stores linear colors, and 0.2140 is 0.5 in sRGB.
    EXPECT_NEAR(wood->Color().r, 0.5f, 1e-3f); // As it is seen.
    // One minus the roughness of 0.25.
    EXPECT_EQ(wood->Float("_Shininess"), 0.75f);

    // Bones leave the skin where it was until they move.
    auto* skin = puppet->Child("Skin")->Get<SkinnedMeshRenderer>().Get();
    ASSERT_EQ(skin->bones.size(), 2u);
    EXPECT_EQ(skin->bones[1]->Parent(), skin->bones[0]);
    EXPECT_TRUE(skin->bones[1]->object->IsBelow(puppet));
    // The bind pose takes a vertex into the bone's space and the resting bone takes it back, so
    // both together must change nothing.
    for (size_t bone = 0; bone < 2; ++bone)
        for (Vec3 point : mesh.Vertices())
            EXPECT_EQ(skin->bones[bone]->PointToWorld(mesh.BindPoses()[bone].Point(point)), point);
    EXPECT_EQ(mesh.Weights()[2].weights[0], 1);
}

TEST_F(Models, BringTheirMovements)
{
    Write(Puppet().Bytes());
    const auto* nod = Find<AnimationClip>("puppet#Nod");
    ASSERT_TRUE(nod);
    // From 0.5 to 1.5 seconds.
    EXPECT_FLOAT_EQ(nod->length, 1);
    EXPECT_TRUE(nod->loop);
    ASSERT_EQ(nod->bones.size(), 1u);
    const BoneTrack& head = nod->bones[0];
    // The path starts below the root, so Rig isn't part of it.
    EXPECT_EQ(head.path, "Hip/Head");
    EXPECT_TRUE(head.positions.empty()); // It never leaves its place.
    ASSERT_EQ(head.rotations.size(), 3u);
    EXPECT_EQ(nod->boneFrames, 2);
    // Nodding forward is the same on both sides of the mirror.
    EXPECT_EQ(head.rotations[1] * Vec3::Up, Vec3::Forward);
    // In the file this turn takes forward to +X, which the mirror makes left.
    EXPECT_EQ(head.rotations[0] * Vec3::Forward, Vec3::Left);
}

TEST_F(Models, DamagedFilesAreRefusedInOneLine)
{
    const std::string whole = Puppet().Bytes();
    RandomGenerator random(7);
    int refused = 0;
    // Every fourth file is cut short at a random length. The others get one to three characters
    // overwritten with printable ones, which can leave the JSON readable, so that the damage shows
    // only further on.
    for (int i = 0; i < 200; ++i) {
        std::string damaged = whole;
        if (i % 4 == 0)
            damaged.resize(random.Range(0, static_cast<int>(whole.size())));
        else
            for (int flips = i % 4; flips > 0; --flips)
                damaged[random.Range(0, static_cast<int>(whole.size()))] =
                    static_cast<char>(random.Range(32, 127));
        LogRecorder log;
        Write(damaged);
        for (Renderer* renderer : Instantiate(Find<SceneObject>("puppet"))->GetAllBelow<Renderer>())
            renderer->Bounds();
        refused += Find<Template>("puppet")->holdsStandIn;
        EXPECT_LE(log.Count(LogKind::Error), 1);
    }
    // Not all damage can be noticed, as a changed digit or letter may still make a valid file.
    // More than half has to be, or the test would prove little.
    EXPECT_GT(refused, 100);
}

TEST_F(Models, ScenesLoadWithAStandInForADamagedOne)
{
    Files::WriteText(Files::Join(Assets::ContentFolder(), "dressed.yaml"),
        "$type: Template\nobjects: [{template: puppet, children: [{id: Hat, active: false}]}]");
    // Starts with the right four letters, then breaks off.
    Write("glTF and no more");
    LogRecorder log;
    Scenes::Load(TestGame::Write("stage", R"(
- {name: one, id: one, template: dressed}
- {template: puppet, children: [{id: Hat}]}
- {template: puppet, children: [{id: Hat}]}
- name: borrower
  components: [SkinnedMeshRenderer: {mesh: "puppet#Body", materials: ["puppet#Wood"], bones: [$one.Head/Transform]}]
)"));
    game.Frames(2);
    ASSERT_TRUE(game.Find("borrower"));
    EXPECT_TRUE(game.Get<MeshRenderer>("one"));
    // The file is used directly, through another template and for single parts, yet it is reported
    // once.
    EXPECT_EQ(log.Count(LogKind::Error), 1);
    EXPECT_EQ(Assets::Check().size(), 1u) << "it is still a fault of the content";
}

TEST_F(Models, SmallFilesDoNotTakeLong)
{
    // Processor time, so that other programs on a busy machine don't make the test fail.
    const std::clock_t start = std::clock();
    ModelFile crowd = Puppet();
    // Siblings with the same name get numbers: with the puppet's own there are 3001 hats. Trying
    // the numbers from the start for each would take time that grows with the square of the count.
    for (int i = 0; i < 3000; ++i) {
        // The size before the push is the index the new node is about to get, so this line has to
        // come first.
        crowd.description["nodes"][0]["children"].push_back(crowd.description["nodes"].size());
        crowd.description["nodes"].push_back({{"name", "Hat"}});
    }
    Write(crowd.Bytes());
    EXPECT_TRUE(Find<Template>("puppet")->Places().contains("Hat 3001"));

    ModelFile endless = Puppet();
    json clip = endless.description["animations"][0];
    // Keys 0.01 apart over 20,000 seconds would make two million evenly spaced frames, and there
    // are twenty such clips. The reader has to refuse them before it fills that memory.
    clip["samplers"][0]["input"] = endless.Add<float>("SCALAR", 1, {0, 0.01f, 20'000});
    endless.description["animations"] = std::vector<json>(20, clip);
    LogRecorder log;
    Write(endless.Bytes());
    EXPECT_TRUE(Find<Template>("puppet")->holdsStandIn);
    EXPECT_TRUE(log.Contains("too long"));
#ifdef __SANITIZE_ADDRESS__
    const int seconds = 12; // Watching every access takes most of them.
#else
    const int seconds = 3;
#endif
    EXPECT_LT(std::clock() - start, seconds * CLOCKS_PER_SEC) << "of the processor's time";
}
