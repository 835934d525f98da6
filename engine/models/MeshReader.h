#pragma once
#include "engine/meshes/Mesh.h"
#include "engine/models/GltfFile.h"

namespace engine {

/// Makes one mesh of the parts of a mesh in a model file, each of which has a material and arrays of its own.
class MeshReader
{
public:
    using Json = GltfFile::Json;

    explicit MeshReader(const GltfFile& file) : file(file) {}
    void Add(const Json& part);
    Mesh* Finish(std::string name, const Json& shapeNames, bool needsTangents);

private:
    /// Brings an attribute of the part, if it has it, into its list.
    template<class T, class Convert>
    void Read(
        const Json& attributes, const char* name, size_t width, std::vector<T>& list, const Convert& convert);
    void ReadWeights(const Json& attributes);
    void ReadShapes(const Json& targets);
    void ReadTriangles(const Json& part);
    void FillUp();

    const GltfFile& file;
    size_t first = 0; ///< Vertex of the part that is being read.
    std::vector<Vec3> vertices, normals;
    std::vector<Vec4> tangents;
    std::vector<Color32> colors;
    std::vector<Vec2> uvs, secondUvs;
    std::vector<BoneWeights> weights;
    std::vector<BlendShape> shapes;
    std::vector<std::vector<int>> triangles;
};

}
