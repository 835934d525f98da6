#pragma once
#include "engine/data/Asset.h"
#include "engine/models/GltfFile.h"

namespace engine {

class AnimationClip;
class Material;
class Mesh;
class SceneObject;
class Texture2D;
struct YamlNode;

/// Makes assets of a model file: its pictures, materials, meshes and clips by their names, and the whole tree
/// of objects as a template, whose objects have their names as ids. The first asset of each kind is also
/// found under the file's own path.
class ModelReader
{
public:
    ModelReader(std::string name, const GltfFile& file, Assets::Parts& parts);
    void Read();

private:
    using Json = GltfFile::Json;
    struct DressedMesh
    {
        Mesh* mesh;
        std::vector<Ref<Material>> materials;
    };

    void Add(Asset& asset);
    Texture2D* ReadPicture(const Json& texture);
    Material* ReadMaterial(const Json& material);
    void ReadMesh(const Json& mesh);
    void ReadTree();
    void ReadNode(const Json& index, const std::string& path, YamlNode& into);
    void Equip(SceneObject& object, const Json& node);
    void AddSkin(SceneObject& object, const Json& skin, const DressedMesh& dressed);
    void ReadClips();
    void DropRestingTracks();
    void NameMainParts();

    struct Node
    {
        std::string path, id;
        bool isUsed = false;
        SceneObject* object = nullptr;
    };

    const std::string name;
    const GltfFile& file;
    Assets::Parts& parts;
    std::map<uint32_t, Texture2D*> pictures;
    std::vector<Material*> materials;
    std::vector<DressedMesh> meshes;
    std::vector<Node> nodes;
    std::map<std::string, int> namesakes; ///< By id, the highest number that was put behind it.
    std::vector<AnimationClip*> clips;
};

}
