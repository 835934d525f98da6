#include "engine/models/ModelReader.h"
#include "engine/data/StandIn.h"
#include "engine/data/TreeReader.h"
#include "engine/meshes/MeshShapes.h"
#include "engine/models/ClipReader.h"
#include "engine/models/MeshReader.h"
#include "engine/models/Mirror.h"
#include "engine/rendering/Renderer.h"
#include "engine/system/Files.h"

namespace engine {

namespace {

// ReadNode calls itself once for each level, so this also bounds how deep the stack gets.
constexpr int deepestTree = 200;
/// Of all bones of all clips: a few keys far apart can ask for any number.
constexpr size_t mostFrames = 4'000'000;

// ReadModel catches this, so a step may give up at whatever depth it is without handing an error
// back.
[[noreturn]] void Fail(const std::string& why) { throw std::runtime_error(why); }

// A missing key gives the fallback, but a list with fewer than n numbers throws.
template<size_t n>
std::array<float, n> Numbers(const nlohmann::json& object, const char* key, std::array<float, n> missing)
{
    const auto found = object.find(key);
    return found == object.end() ? missing : found->get<std::array<float, n>>();
}

// A name that is there but empty counts as missing, so the result is empty only if the fallback
// is.
std::string NameOf(const nlohmann::json& thing, const std::string& missing)
{
    std::string name = thing.value("name", missing);
    std::replace(name.begin(), name.end(), '/', '_'); // Paths are made of names.
    return name.empty() ? missing : name;
}

// Calls can be nested without a check between them, since a missing key gives an empty object that
// has no members and loops zero times. It is static because a reference to it is handed out.
const nlohmann::json& Member(const nlohmann::json& object, const char* key)
{
    static const nlohmann::json none = nlohmann::json::object();
    const auto found = object.find(key);
    return found == object.end() ? none : *found;
}

// Sets the local place from either form a node can have: one matrix, or separate translation,
// rotation and scale, of which missing ones change nothing.
void Place(Transform& transform, const nlohmann::json& node)
{
    if (node.contains("matrix")) {
        const auto numbers = node["matrix"].get<std::array<float, 16>>();
        const Affine matrix = MirrorMatrix(numbers.data());
        // The lengths of the axes are the sizes, but a length can't tell that the matrix mirrors.
        // A negative determinant does, and X takes the minus. With axes (-2,0,0), (0,1,0) and
        // (0,0,1) it is -2, so the scale is (-2,1,1), and X times its sign becomes (1,0,0), which
        // leaves a plain rotation.
        Vec3 scale{matrix.x.Length(), matrix.y.Length(), matrix.z.Length()};
        if (Dot(Cross(matrix.x, matrix.y), matrix.z) < 0)
            scale.x = -scale.x;
        transform.LocalPositionAndRotation(matrix.origin,
            Quat::FromAxes(
                (matrix.x * Sign(scale.x)).Normalized(), matrix.y.Normalized(), matrix.z.Normalized()));
        transform.LocalScale(scale);
    } else {
        transform.LocalPositionAndRotation(Mirror(Numbers<3>(node, "translation", {0, 0, 0}).data()),
            MirrorRotation(Numbers<4>(node, "rotation", {0, 0, 0, 1}).data()));
        // Sizes need no mirroring: flipping an axis doesn't change how far things stretch along
        // it.
        const auto scale = Numbers<3>(node, "scale", {1, 1, 1});
        transform.LocalScale({scale[0], scale[1], scale[2]});
    }
}

YamlNode Text(std::string key, std::string text)
{
    YamlNode node;
    node.key = std::move(key);
    node.text = std::move(text);
    return node;
}

}

// The file and the parts are kept as references and must outlive the reader.
ModelReader::ModelReader(std::string name, const GltfFile& file, Assets::Parts& parts)
    : name(std::move(name)), file(file), parts(parts)
{}

// The order matters. Meshes look up finished materials, objects look up finished meshes, and clips
// need the paths and resting places of the objects. Main parts come last because they are picked
// from all the others.
void ModelReader::Read()
{
    for (const Json& material : file.List("materials"))
        materials.push_back(ReadMaterial(material));
    for (const Json& mesh : file.List("meshes"))
        ReadMesh(mesh);
    ReadTree();
    ReadClips();
    NameMainParts();
}

void ModelReader::Add(Asset& asset) { parts.push_back({asset.Name(), &asset}); }

// Adds the first asset of each type a second time, under an empty name.
void ModelReader::NameMainParts()
{
    std::vector<const TypeInfo*> kinds;
    // The count is taken beforehand, as the loop itself makes the list longer.
    for (size_t i = 0, count = parts.size(); i < count; ++i) {
        const TypeInfo& kind = parts[i].asset->Type();
        if (std::find(kinds.begin(), kinds.end(), &kind) != kinds.end())
            continue;
        kinds.push_back(&kind);
        parts.push_back({"", parts[i].asset});
    }
}

// Pictures are made when a material first asks for them, so one that no material uses is never
// decoded. Materials that share an image get the same texture.
Texture2D* ModelReader::ReadPicture(const Json& use)
{
    const Json& texture = file.Entry("textures", use.at("index"));
    const auto number = texture.at("source").get<uint32_t>();
    if (auto known = pictures.find(number); known != pictures.end())
        return known->second;
    const Json& image = file.Entry("images", number);
    std::string problem;
    Texture2D* picture = Texture2D::Decode(file.View(image.at("bufferView")), problem);
    if (!picture)
        Fail("a picture can't be read: " + problem);
    picture->Name(NameOf(image, "picture " + std::to_string(number)));
    Add(*picture);
    constexpr int clampToEdge = 33071;
    if (texture.contains("sampler") &&
        file.Entry("samplers", texture["sampler"]).value("wrapS", 0) == clampToEdge)
        picture->wrap = TextureWrap::Clamp;
    return pictures[number] = picture;
}

Material* ModelReader::ReadMaterial(const Json& from)
{
    // While the file's materials are read, the size of the list is the index of this one, which
    // gives nameless ones different names.
    Material* material = Material::Make("Lit", NameOf(from, "material " + std::to_string(materials.size())));
    Add(*material);
    const Json& surface = Member(from, "pbrMetallicRoughness");
    const std::array<float, 4> color = Numbers<4>(surface, "baseColorFactor", {1, 1, 1, 1});
    // The factor counts light and is converted, so 0.5 becomes about 0.735. Alpha is a share, not
    // light, and stays as it is.
    material->Color(SeenColor(color.data(), color[3]));
    material->Float("_Metallic", surface.value("metallicFactor", 1.0f));
    // Roughness is the opposite of shininess: 0.25 gives 0.75. A file that says nothing gets 1 - 1
    // = 0.
    material->Float("_Shininess", 1 - surface.value("roughnessFactor", 1.0f));
    if (surface.contains("baseColorTexture"))
        material->MainTexture(ReadPicture(surface["baseColorTexture"]));
    if (from.contains("normalTexture"))
        material->Texture("_BumpMap", ReadPicture(from["normalTexture"]));

    const std::array<float, 3> glow = Numbers<3>(from, "emissiveFactor", {0, 0, 0});
    // The factor multiplies the emissive picture, so with black there is nothing to glow and the
    // picture isn't even read.
    if (glow != std::array<float, 3>{}) {
        const float strength = Member(Member(from, "extensions"), "KHR_materials_emissive_strength")
                                   .value("emissiveStrength", 1.0f);
        // Strength is applied to the light, before the conversion. The result may be above 1: a
        // glow of 0.5 with strength 4 is a light of 2.
        const float light[]{glow[0] * strength, glow[1] * strength, glow[2] * strength};
        material->Color("_EmissionColor", SeenColor(light, 1));
        if (from.contains("emissiveTexture"))
            material->Texture("_EmissionMap", ReadPicture(from["emissiveTexture"]));
    }

    const std::string alpha = from.value("alphaMode", "OPAQUE");
    // A see-through surface writes no depth, or it would hide what is drawn behind it later.
    if (alpha == "BLEND") {
        material->blend = Blend::Alpha;
        material->depthWrite = false;
        material->RenderQueue(3000);
    } else if (alpha == "MASK") {
        // The cutoff is set for masked materials alone; others keep what the "Lit" material came
        // with.
        material->Float("_Cutoff", from.value("alphaCutoff", 0.5f));
    }
    if (from.value("doubleSided", false))
        material->cull = Cull::Off;
    return material;
}

// All parts go into one mesh, and slot i of the materials belongs to part i. Each part must
// therefore add exactly one slot, even if it names no material.
void ModelReader::ReadMesh(const Json& from)
{
    MeshReader reader(file);
    std::vector<Ref<Material>> slots;
    bool hasBumps = false;
    for (const Json& part : from.at("primitives")) {
        reader.Add(part);
        if (part.contains("material")) {
            file.Entry("materials", part["material"]);
            slots.push_back(materials[part["material"].get<uint32_t>()]);
        } else {
            // A part without a material gets one made of defaults. It isn't put into the materials
            // list, whose indices must stay those of the file.
            slots.push_back(ReadMaterial(Json::object()));
        }
        // The parts share one mesh, so a single bumpy one is enough to ask for tangents.
        hasBumps |= slots.back()->Texture("_BumpMap") != nullptr;
    }
    Mesh* mesh = reader.Finish(NameOf(from, "mesh " + std::to_string(meshes.size())),
        Member(Member(from, "extras"), "targetNames"), hasBumps);
    Add(*mesh);
    meshes.push_back({mesh, std::move(slots)});
}

// The tree is described as an authored template would be, so that scenes find its objects by id.
void ModelReader::ReadTree()
{
    // Sized before anything else and not changed later: ReadNode holds a reference into the list
    // while it calls itself, and skins and clips index it even if the file has no scene.
    nodes.resize(file.List("nodes").size());
    const Json& scenes = file.List("scenes");
    // Without a scene there is no template. All nodes stay without an object, and materials,
    // meshes and clips are still read.
    if (scenes.empty())
        return;
    const Json& roots = Member(file.Entry("scenes", file.Description().value("scene", 0u)), "nodes");
    YamlNode tree, objects;
    tree.kind = YamlNode::Kind::Map;
    objects.kind = YamlNode::Kind::List;
    objects.key = "objects";
    // A single root becomes the root of the template itself and takes the file's name, while its
    // id is still made from its own. Several roots, or none, are put below a root made here.
    if (roots.size() == 1) {
        ReadNode(roots[0], "", objects);
        // This relies on ReadNode putting the name first among an object's children.
        objects.children[0].children[0].text = name;
    } else {
        YamlNode& root = objects.children.emplace_back();
        root.kind = YamlNode::Kind::Map;
        root.children = {Text("name", name), Text("children", "")};
        YamlNode& children = root.children.back();
        children.kind = YamlNode::Kind::List;
        for (const Json& node : roots)
            ReadNode(node, "/", children);
    }
    tree.children.push_back(std::move(objects));

    FileErrors errors(name);
    auto* made = Create<Template>(name);
    Add(*made);
    if (!made->Read(tree, errors))
        Fail(errors.Messages().empty() ? "it holds no objects" : errors.Messages().front());
    // The objects exist only now that the template has read the tree. Nodes outside of the scene
    // keep null.
    for (Node& node : nodes)
        if (node.isUsed)
            node.object = made->Find(*made->Root(), node.id);
    // This needs a loop of its own: a skin may use bones that stand later in the list, and their
    // objects must have been found by then.
    for (size_t i = 0; i < nodes.size(); ++i)
        if (nodes[i].object)
            Equip(*nodes[i].object, file.List("nodes")[i]);
}

// The path is that of the parent with a "/" behind it, or nothing for the template's root.
void ModelReader::ReadNode(const Json& index, const std::string& path, YamlNode& into)
{
    const Json& from = file.Entry("nodes", index);
    Node& node = nodes[index.get<uint32_t>()];
    // Catches a node with two parents and also a circle of nodes, which would otherwise never end.
    if (std::exchange(node.isUsed, true))
        Fail("an object stands in two places");
    // Names hold no "/", so the number of them is the depth.
    if (std::count(path.begin(), path.end(), '/') > deepestTree)
        Fail("its objects are nested too deeply");
    const std::string own = NameOf(from, "object " + std::to_string(index.get<uint32_t>()));
    // Paths start below the root. For a root Car with Wheel in it and Bolt in that, they are "",
    // "Wheel" and "Wheel/Bolt".
    node.path = path.empty() ? "" : path.substr(1) + own;
    node.id = own;
    // Ids must be unique in the whole tree, names needn't be. Three objects called Arm get "Arm",
    // "Arm 2" and "Arm 3". If another object already has "Arm 2" as its id, the loop counts on.
    while (!namesakes.try_emplace(node.id, 1).second)
        node.id = own + " " + std::to_string(++namesakes[own]);

    YamlNode object, children;
    object.kind = YamlNode::Kind::Map;
    object.children = {Text("name", own), Text("id", node.id)};
    children.kind = YamlNode::Kind::List;
    children.key = "children";
    for (const Json& child : Member(from, "children"))
        ReadNode(child, path.empty() ? "/" : path + own + "/", children);
    object.children.push_back(std::move(children));
    into.children.push_back(std::move(object));
}

// Needs the objects of all nodes, as a skin reaches for its bones here.
void ModelReader::Equip(SceneObject& object, const Json& node)
{
    Place(*object.transform, node);
    if (!node.contains("mesh"))
        return;
    file.Entry("meshes", node["mesh"]);
    // The list of meshes has the file's order, so the node's index fits it.
    const DressedMesh& dressed = meshes[node["mesh"].get<uint32_t>()];
    // A skinned object gets one renderer that holds the mesh itself, instead of a holder and a
    // renderer.
    if (node.contains("skin"))
        return AddSkin(object, file.Entry("skins", node["skin"]), dressed);
    object.Add<MeshHolder>()->mesh = dressed.mesh;
    auto* renderer = object.Add<MeshRenderer>();
    renderer->materials = dressed.materials;
    if (Member(node, "extras").contains("throwsNoShadow"))
        renderer->shadowCasting = ShadowCasting::Off;
}

// The order of the joints is kept, since the vertices and the bind poses name bones by their place
// in this list.
void ModelReader::AddSkin(SceneObject& object, const Json& skin, const DressedMesh& dressed)
{
    auto* renderer = object.Add<SkinnedMeshRenderer>();
    renderer->mesh = dressed.mesh;
    renderer->materials = dressed.materials;
    for (const Json& joint : skin.at("joints")) {
        file.Entry("nodes", joint);
        SceneObject* bone = nodes[joint.get<uint32_t>()].object;
        // A joint may be a node that the scene doesn't reach, and such a node has no object.
        if (!bone)
            Fail("a bone stands outside of the tree");
        renderer->bones.push_back(bone->transform);
    }
    if (renderer->bones.empty())
        Fail("a skin has no bones");
    renderer->rootBone = renderer->bones.front();
    // Each index is checked, even one whose weight is zero, so that whoever uses the mesh with
    // these bones needn't check again.
    for (const BoneWeights& weights : dressed.mesh->Weights())
        for (int bone : weights.bones)
            if (bone < 0 || static_cast<size_t>(bone) >= renderer->bones.size())
                Fail("a vertex hangs on a bone that doesn't exist");

    std::vector<BindPose> poses(renderer->bones.size());
    if (skin.contains("inverseBindMatrices")) {
        const GltfFile::Array matrices = file.Numbers(skin["inverseBindMatrices"], 16);
        // The file may hold fewer matrices than bones, or more. Bones without one keep the pose
        // they were made with, and surplus matrices are ignored.
        for (size_t i = 0; i < std::min(poses.size(), matrices.Count()); ++i)
            poses[i] = {MirrorMatrix(matrices[i])};
    }
    dressed.mesh->BindPoses(std::move(poses));
}

void ModelReader::ReadClips()
{
    ClipReader::Paths paths;
    // There is one entry for each node, in the file's order. An empty path is the root, so nodes
    // without an object need a value of their own.
    for (const Node& node : nodes)
        paths.push_back(node.object ? std::optional(node.path) : std::nullopt);
    // Stands outside of the loop, so that all clips draw on the same supply.
    size_t framesLeft = mostFrames;
    for (const Json& animation : file.List("animations"))
        if (AnimationClip* clip = ClipReader::Read(file, animation, paths,
                NameOf(animation, "clip " + std::to_string(clips.size())), framesLeft))
        {
            Add(*clip);
            clips.push_back(clip);
        }
    // Only now, as a track can be judged only when all clips are known.
    DropRestingTracks();
}

// Exporters write every bone into every clip. What no clip of the file ever moves from its place is left out,
// so that it costs nothing and code may place it.
void ModelReader::DropRestingTracks()
{
    // Handles one list of one node, such as its positions, in all clips together. It is emptied
    // everywhere or nowhere: a single clip that moves the bone keeps it in the others too.
    auto drop = [&](const Node& node, auto list, auto rest) {
        auto each = [&](const auto& visit) {
            for (AnimationClip* clip : clips)
                for (BoneTrack& track : clip->bones)
                    if (track.path == node.path)
                        visit(track.*list);
        };
        bool rests = true;
        each([&](const auto& frames) {
            // A single key counts as rest only if it equals the place the object already has. One
            // key elsewhere is a pose and must stay.
            rests &= frames.empty() || (frames.size() == 1 && frames[0] == rest);
        });
        if (rests)
            each([](auto& frames) { frames.clear(); });
    };
    for (const Node& node : nodes)
        if (node.object) {
            const Transform& transform = *node.object->transform;
            drop(node, &BoneTrack::positions, transform.LocalPosition());
            drop(node, &BoneTrack::rotations, transform.LocalRotation());
            drop(node, &BoneTrack::scales, transform.LocalScale());
        }
    // A track goes only when all three lists are empty, so a bone that just turns keeps its track.
    for (AnimationClip* clip : clips)
        std::erase_if(clip->bones, [](const BoneTrack& track) {
            return track.positions.empty() && track.rotations.empty() && track.scales.empty();
        });
}

namespace {

/// A magenta box that everybody sees, and something for each other kind of part.
void AddStandIns(const std::string& name, Assets::Parts& parts)
{
    Mesh* box = MeshShapes::RoundedBox({0.5f, 0.5f, 0.5f}, 0.05f);
    Material* paint = Material::Make("Lit", name);
    paint->Color({1, 0, 1, 1});
    FileErrors errors(name);
    auto* tree = Create<Template>(name);
    // The tree must be read first, as the root that gets the components comes from it.
    tree->Read(ReadYaml("objects: [{name: damaged model}]", errors), errors);
    tree->holdsStandIn = true;
    tree->Root()->Add<MeshHolder>()->mesh = box;
    tree->Root()->Add<MeshRenderer>()->materials = {paint};
    for (Asset* asset :
        std::initializer_list<Asset*>{tree, box, paint, Create<AnimationClip>(name), Texture2D::Make(1, 1)})
        parts.push_back({std::string(standInPart), asset});
}

std::string ReadModel(const std::string& path, Assets::Parts& parts)
{
    // Without a slash, rfind gives the highest number, and adding 1 wraps it to 0, the start of
    // the path. For "models/car.glb" slash is 7 and the dot is at 10, which leaves "car".
    const size_t slash = path.rfind('/') + 1;
    const std::string name = path.substr(slash, path.rfind('.') - slash);
    try {
        const auto content = Files::ReadBytes(path);
        if (!content)
            Fail(content.message);
        const GltfFile file(content.content);
        ModelReader(name, file, parts).Read();
    } catch (const std::exception& error) {
        AddStandIns(name, parts);
        return std::string("the model can't be read: ") + error.what();
    }
    return {};
}

// Made at program start, it ties the ending to the function above.
const AssetReader reader{".glb", ReadModel};

}

}
