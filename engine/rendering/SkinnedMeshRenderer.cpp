/*
 * Bends a mesh after its bones on the processor and works out the box around the result. Show
 * bends at most once per drawing: Skin::Bend adds blend shapes, moves each vertex by its weighted
 * bones into world space and lets SmoothFolds mend the normals, then the vertices are uploaded and
 * listed. Bounds needs no bending, as it moves boxes prepared per bone and kept for each mesh
 * until its version changes.
 */
#include "engine/rendering/Renderer.h"
#include "engine/rendering/draw/DrawList.h"
#include "engine/rendering/draw/Drawing.h"
#include "engine/rendering/draw/Skin.h"
#include "engine/system/Reset.h"

namespace engine {

namespace {

struct Boxes
{
    uint32_t version = 0;
    std::vector<std::optional<Bounds>> bones; ///< Around the vertices that follow each bone, in its space.
};
std::unordered_map<uint32_t, Boxes> known;
ResetAtStart reset{[] { known.clear(); }};

const std::vector<std::optional<Bounds>>& BoxesOf(const Mesh& mesh)
{
    // Kept by mesh, not by renderer, so renderers that share a mesh share the boxes.
    Boxes& boxes = known[mesh.Id()];
    if (boxes.version == mesh.Version())
        return boxes.bones;
    boxes.version = mesh.Version();
    boxes.bones.assign(mesh.BindPoses().size(), std::nullopt);
    const auto& weights = mesh.Weights();
    for (size_t i = 0; i < weights.size() && i < mesh.Vertices().size(); ++i)
        for (int k = 0; k < 4; ++k) {
            const int bone = weights[i].bones[k];
            // Bones that hardly pull at a vertex would only make their boxes larger. Indices
            // without a bind pose are passed over.
            if (weights[i].weights[k] <= 0.01f || bone < 0 || size_t(bone) >= boxes.bones.size())
                continue;
            // The bind pose takes the vertex into the bone's space, where it stays put however the
            // bone moves. Bones that no vertex follows keep an empty entry.
            const Vec3 point = mesh.BindPoses()[bone].Point(mesh.Vertices()[i]);
            Unite(boxes.bones[bone], {point, {}});
        }
    return boxes.bones;
}

/// Where bones have turned far apart, their normals fit the folds between them no longer, and cloth would
/// glow there. Those of the bent faces do.
void SmoothFolds(const Mesh& mesh, std::vector<SkinVertex>& bent)
{
    static std::vector<Vec3> faces;
    faces.assign(bent.size(), {});
    for (int part = 0; part < mesh.SubMeshCount(); ++part) {
        const std::vector<int>& corners = mesh.Triangles(part);
        for (size_t i = 0; i + 2 < corners.size(); i += 3) {
            const Vec3 a = bent[corners[i]].position;
            // Left unnormalized: the cross product's length is twice the triangle's area, so large
            // faces count for more in the sum at each corner.
            const Vec3 face = Cross(bent[corners[i + 1]].position - a, bent[corners[i + 2]].position - a);
            for (size_t corner = i; corner < i + 3; ++corner)
                faces[corners[corner]] += face;
        }
    }
    for (size_t i = 0; i < bent.size(); ++i) {
        constexpr float alike = 0.9f, softness = 0.2f;
        const Vec3 face = faces[i].Normalized(), usual = bent[i].normal.Normalized();
        // Normals that agree up to 0.9 stay. Below that the face takes over gradually: a match of
        // 0.8 gives (0.9 - 0.8) / 0.2 = 0.5, half of each, and from 0.7 down the face alone
        // counts. Vertices without a usable face keep their normal.
        if (const float match = Dot(face, usual); match < alike && face != Vec3::Zero)
            bent[i].normal = Lerp(usual, face, std::min((alike - match) / softness, 1.0f));
    }
}

}

float SkinnedMeshRenderer::ShapeWeight(int shape) const
{
    return shape >= 0 && shape < static_cast<int>(shapeWeights.size()) ? shapeWeights[shape] : 0;
}

void SkinnedMeshRenderer::ShapeWeight(int shape, float weight)
{
    // Only shapes that the mesh has can be set, so a mesh must be there first.
    if (shape < 0 || !mesh || shape >= static_cast<int>(mesh->BlendShapes().size()))
        return;
    // The list grows only as far as needed and the gaps are 0. Shapes beyond its end read as 0
    // too.
    if (shape >= static_cast<int>(shapeWeights.size()))
        shapeWeights.resize(shape + 1);
    shapeWeights[shape] = weight;
}

Bounds SkinnedMeshRenderer::Bounds() const
{
    if (!mesh)
        return {transform->Position(), {}};
    const auto& boxes = BoxesOf(*mesh);
    std::optional<engine::Bounds> all;
    // Either list may be shorter; bones that are missing or have no box add nothing.
    for (size_t i = 0; i < boxes.size() && i < bones.size(); ++i) {
        if (!boxes[i] || !bones[i])
            continue;
        Unite(all, boxes[i]->Transformed(bones[i]->ToWorld()));
    }
    // Without a single usable bone the mesh's own box is placed by the object's transform.
    return all ? *all : mesh->Bounds().Transformed(transform->ToWorld());
}

Bounds SkinnedMeshRenderer::LocalBounds() const { return Bounds().Transformed(transform->ToLocal()); }

void SkinnedMeshRenderer::Show(DrawList& list) const
{
    if (!mesh)
        return;
    // Stores the current drawing's number and compares the former one in a single step. A second
    // camera in the same drawing thus reuses the bent mesh, unless there is none yet.
    if (std::exchange(bentFor, Drawing::Number()) != Drawing::Number() || !bent) {
        static std::vector<SkinVertex> vertices;
        Skin::Bend(*this, vertices);
        UploadedMesh::Of(*mesh, bent, vertices);
    }
    // The vertices are already in world space, so the object's transform must not be applied
    // again.
    list.Add(*bent, mesh->SubMeshCount(), Affine::Identity, materials);
}

void Skin::Bend(const SkinnedMeshRenderer& renderer, std::vector<SkinVertex>& result)
{
    const Mesh& mesh = *renderer.mesh;
    const auto& vertices = mesh.Vertices();
    const auto& normals = mesh.Normals();
    const auto& weights = mesh.Weights();
    const bool hasNormals = normals.size() == vertices.size();
    result.resize(vertices.size());
    // Without a full set of normals all point up, and the smoothing at the end is left out.
    for (size_t i = 0; i < vertices.size(); ++i)
        result[i] = {vertices[i], hasNormals ? normals[i] : Vec3::Up};

    for (size_t shape = 0; shape < renderer.shapeWeights.size() && shape < mesh.BlendShapes().size(); ++shape)
    {
        // A weight of 50 moves vertices by half of the shape's offsets. Shapes add up, and they do
        // so before the bones, in the mesh's own space.
        const float weight = renderer.shapeWeights[shape] / 100;
        const BlendShape& blend = mesh.BlendShapes()[shape];
        if (weight == 0)
            continue;
        for (size_t i = 0; i < vertices.size() && i < blend.moves.size(); ++i)
            result[i].position += blend.moves[i] * weight;
        for (size_t i = 0; i < vertices.size() && i < blend.normals.size(); ++i)
            result[i].normal += blend.normals[i] * weight;
    }

    static std::vector<Affine> poses;
    poses.clear();
    const Affine& own = renderer.transform->ToWorld();
    for (size_t i = 0; i < mesh.BindPoses().size(); ++i) {
        const Transform* bone = i < renderer.bones.size() ? renderer.bones[i].Get() : nullptr;
        // Read from right to left: the bind pose takes a vertex into the bone's space, the bone
        // then into the world. Where a bone is missing, its vertices follow the object itself.
        poses.push_back(bone ? bone->ToWorld() * mesh.BindPoses()[i] : own);
    }
    // A mesh without bind poses still gets a pose 0, so weights that name bone 0 move with the
    // object.
    if (poses.empty())
        poses.push_back(own);
    for (size_t i = 0; i < vertices.size(); ++i) {
        // A copy, as the result is cleared below before the bones add to it.
        const SkinVertex still = result[i];
        if (i >= weights.size()) {
            result[i] = {own.Point(still.position), own.Vector(still.normal)};
            continue;
        }
        SkinVertex& moved = result[i] = {};
        float total = 0;
        for (int k = 0; k < 4; ++k) {
            const float weight = weights[i].weights[k];
            // A negative index becomes a huge number here, so the one comparison below rejects it
            // as well.
            const size_t bone = static_cast<size_t>(weights[i].bones[k]);
            if (weight <= 0 || bone >= poses.size())
                continue;
            moved.position += poses[bone].Point(still.position) * weight;
            moved.normal += poses[bone].Vector(still.normal) * weight;
            total += weight;
        }
        // Weights needn't add up to 1: 0.5 and 0.3 give a total of 0.8, and dividing by it keeps
        // the vertex from being drawn towards the world's origin. A normal's direction doesn't
        // depend on the total. With no usable weight the vertex follows the object.
        if (total > 0)
            moved.position /= total;
        else
            moved = {own.Point(still.position), own.Vector(still.normal)};
    }
    if (hasNormals)
        SmoothFolds(mesh, result);
}

}
