#pragma once
#include "engine/data/Asset.h"
#include "engine/maths/Bounds.h"

namespace engine {

/// The up to four bones that move a vertex, by index into the renderer's list, and how much each counts.
struct BoneWeights
{
    std::array<int, 4> bones{};
    std::array<float, 4> weights{};

    DESCRIBE(BoneWeights, void, (bones, weights))
};

/// Brings a vertex from the mesh's space into that of a bone, as the mesh was bound to it.
struct BindPose : Affine
{
    DESCRIBE(BindPose, void, (x, y, z, origin))
};

/// How far each vertex moves, and how its normal changes, when the shape counts in full.
struct BlendShape
{
    std::string name;
    std::vector<Vec3> moves, normals;

    DESCRIBE(BlendShape, void, (name, moves, normals))
};

/// A surface of triangles that renderers and colliders share. Its arrays stay in memory: reading them costs
/// nothing, writing replaces a whole one. Triangles go clockwise seen from their front.
class Mesh : public Asset
{
public:
    /// "cube", "sphere", "capsule", "cylinder", "quad", "plane" or "block", each made once; none for others.
    static Mesh* BuiltIn(std::string_view name);

    const std::vector<Vec3>& Vertices() const { return vertices; }
    /// What the triangles already use must not get lost: clear the mesh before it shrinks.
    void Vertices(std::vector<Vec3> value) { SwapVertices(value); }
    /// The same, and gives the old array back: for who changes the mesh in every frame.
    void SwapVertices(std::vector<Vec3>& value);
    int VertexCount() const { return static_cast<int>(vertices.size()); }

    // One entry for each vertex. An array of any other length, such as an empty one, counts as missing.
    const std::vector<Vec3>& Normals() const { return normals; }
    void Normals(std::vector<Vec3> value) { Change(normals, std::move(value)); }
    /// W is 1 or -1: the third axis is normal × tangent × w.
    const std::vector<Vec4>& Tangents() const { return tangents; }
    void Tangents(std::vector<Vec4> value) { Change(tangents, std::move(value)); }
    const std::vector<Color32>& Colors() const { return colors; }
    void Colors(std::vector<Color32> value) { Change(colors, std::move(value)); }
    const std::vector<Vec2>& Uvs() const { return uvs; }
    void Uvs(std::vector<Vec2> value) { Change(uvs, std::move(value)); }
    const std::vector<Vec2>& SecondUvs() const { return secondUvs; }
    void SecondUvs(std::vector<Vec2> value) { Change(secondUvs, std::move(value)); }
    const std::vector<BoneWeights>& Weights() const { return weights; }
    void Weights(std::vector<BoneWeights> value) { Change(weights, std::move(value)); }

    /// Three vertices for each triangle.
    const std::vector<int>& Triangles(int subMesh = 0) const;
    /// Adds sub-meshes up to that one where they are missing.
    void Triangles(std::vector<int> value, int subMesh = 0);
    int SubMeshCount() const { return static_cast<int>(triangles.size()); }
    void SubMeshCount(int value);

    /// One for each bone.
    const std::vector<BindPose>& BindPoses() const { return bindPoses; }
    void BindPoses(std::vector<BindPose> value) { Change(bindPoses, std::move(value)); }
    const std::vector<BlendShape>& BlendShapes() const { return blendShapes; }
    void BlendShapes(std::vector<BlendShape> value) { Change(blendShapes, std::move(value)); }

    /// The box around all vertices, or what was set since they changed.
    const engine::Bounds& Bounds() const;
    void Bounds(const engine::Bounds& value);
    void RecomputeBounds() { areBoundsKnown = false; }
    /// From the triangles around each vertex, larger ones counting more.
    void RecomputeNormals();
    /// From normals and texture coordinates.
    void RecomputeTangents();

    /// Takes away vertices, triangles and all that goes with them.
    void Clear();

    /// Grows with every change, so that users can tell whether what they made of the mesh is out of date.
    uint32_t Version() const { return version; }
    /// Places where the renderer and physics keep what they made of the mesh.
    mutable std::shared_ptr<void> uploaded, collision;

    void OnAfterDeserialize();

private:
    template<class T>
    void Change(std::vector<T>& array, std::vector<T> value)
    {
        array = std::move(value);
        ++version;
    }

    std::vector<Vec3> vertices, normals;
    std::vector<Vec4> tangents;
    std::vector<Color32> colors;
    std::vector<Vec2> uvs, secondUvs;
    std::vector<std::vector<int>> triangles;
    std::vector<BoneWeights> weights;
    std::vector<BindPose> bindPoses;
    std::vector<BlendShape> blendShapes;

    mutable engine::Bounds bounds;
    mutable bool areBoundsKnown = false;
    int used = 0; ///< The triangles need so many vertices.
    uint32_t version = 1;

    DESCRIBE(Mesh, Asset,
        (vertices, normals, tangents, colors, uvs, secondUvs, triangles, weights, bindPoses, blendShapes))
};

}
