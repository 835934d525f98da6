/*
 * Merges the mesh parts that wear one material below an object into a single mesh, shown by the
 * combiner's own renderer. OnStart runs Combine if realtimeCombine asks for it and destroys the
 * component either way. Combine walks the renderers, and TakePart adds the matching part of each
 * to one shared Gathered and empties its material slot. Positions are brought into the combiner's
 * local space on the way, so the result moves with its object.
 */
#include "framework/motion/shapes/CombineMeshForMaterial.h"

namespace framework {

namespace {

/// Gathers parts of meshes into one.
struct Gathered
{
    // These four lists grow together: an index in triangles means the same entry in all of them.
    std::vector<Vec3> vertices, normals;
    std::vector<Vec2> uvs;
    std::vector<Color32> colors;
    std::vector<int> triangles;

    void Add(const Mesh& mesh, int part, const Affine& place)
    {
        const auto at = [](const auto& list, int i, auto missing) {
            return i < static_cast<int>(list.size()) ? list[i] : missing;
        };
        // Only what this part uses, each vertex once.
        std::vector<int> places(mesh.VertexCount(), -1);
        // Where this part begins, so that the flip below leaves earlier parts alone.
        const size_t first = triangles.size();
        const Affine normalPlace = NormalsOf(place);
        for (int vertex : mesh.Triangles(part)) {
            // places turns an old index into a new one, with -1 for not yet copied. With 10
            // vertices already gathered, a first triangle 7, 2, 9 becomes 10, 11, 12.
            if (places[vertex] < 0) {
                places[vertex] = static_cast<int>(vertices.size());
                vertices.push_back(place.Point(mesh.Vertices()[vertex]));
                normals.push_back(normalPlace.Vector(at(mesh.Normals(), vertex, Vec3::Up)).Normalized());
                uvs.push_back(at(mesh.Uvs(), vertex, Vec2()));
                colors.push_back(at(mesh.Colors(), vertex, Color32()));
            }
            triangles.push_back(places[vertex]);
        }
        // This product is negative when the placing mirrors, as a scale of (-1, 1, 1) does;
        // exchanging two corners then turns the triangle round again.
        if (Dot(Cross(place.x, place.y), place.z) < 0)
            for (size_t i = first; i < triangles.size(); i += 3)
                std::swap(triangles[i], triangles[i + 1]); // A mirror turns fronts into backs.
    }

    /// Normals stay upright on surfaces that are stretched.
    static Affine NormalsOf(const Affine& place)
    {
        const float side = Dot(Cross(place.x, place.y), place.z) < 0 ? -1.0f : 1.0f;
        // Under a scale of (2, 1, 1) the axes become (1, 0, 0), (0, 2, 0) and (0, 0, 2), so a
        // normal along (1, 1, 0) leans to (1, 2, 0), square to the stretched surface. The length
        // is off, which is why Add normalises.
        return {Cross(place.y, place.z) * side, Cross(place.z, place.x) * side,
            Cross(place.x, place.y) * side, {}};
    }
};

// What wears other materials too goes on showing those, until others have taken them.
void TakePart(MeshRenderer& renderer, const Material* target, const Transform& into, Gathered& gathered)
{
    const Mesh* mesh = renderer.Mesh();
    const auto slot = std::find(renderer.materials.begin(), renderer.materials.end(), target);
    if (!mesh || !target || slot == renderer.materials.end())
        return;
    // Materials beyond the last part fall to that part: slot 2 of a mesh with two parts takes part
    // 1.
    const int part = std::min(static_cast<int>(slot - renderer.materials.begin()), mesh->SubMeshCount() - 1);
    gathered.Add(*mesh, part, into.ToLocal() * renderer.transform->ToWorld());
    *slot = nullptr;
    // The slot was emptied, not removed, because the position of a material picks its part. The
    // renderer goes only when no slot is filled.
    if (std::any_of(renderer.materials.begin(), renderer.materials.end(),
            [](const auto& other) { return bool(other); }))
        return;
    if (const Ref<MeshHolder> holder = renderer.Get<MeshHolder>())
        Destroy(holder);
    Destroy(&renderer);
}

}

Material* CombineMeshForMaterial::TargetMaterial() const
{
    const Ref<MeshRenderer> own = Get<MeshRenderer>();
    // Without a chosen material or an own renderer this is null, and TakePart then takes nothing.
    return targetMaterial || !own ? targetMaterial : own->SharedMaterial();
}

bool CombineMeshForMaterial::IsBaked() const
{
    const Ref<MeshHolder> holder = Get<MeshHolder>();
    return holder && holder->SharedMesh();
}

bool CombineMeshForMaterial::IsBakedAndVisible() const
{
    const Ref<MeshRenderer> own = Get<MeshRenderer>();
    return own && own->Enabled() && IsBaked();
}

void CombineMeshForMaterial::OnStart()
{
    if (realtimeCombine)
        Combine();
    Destroy(this);
}

void CombineMeshForMaterial::Combine()
{
    const Ref<MeshRenderer> own = Get<MeshRenderer>();
    const Material* target = TargetMaterial();
    Gathered gathered;
    (root ? *root : *transform).object->EachBelow<MeshRenderer>([&](MeshRenderer& renderer) {
        // The own renderer is left out, as it is the one to show the result.
        if (&renderer != own && renderer.object->ActiveInHierarchy() && ShouldCombineMeshRenderer(renderer))
            TakePart(renderer, target, *transform, gathered);
    });
    // With nothing gathered, the own mesh and renderer stay as they were.
    if (gathered.triangles.empty())
        return;
    Get<MeshHolder>()->SharedMesh(Create<Mesh>("combined", [&](Mesh& mesh) {
        mesh.Vertices(std::move(gathered.vertices));
        mesh.Normals(std::move(gathered.normals));
        mesh.Uvs(std::move(gathered.uvs));
        mesh.Colors(std::move(gathered.colors));
        mesh.Triangles(std::move(gathered.triangles));
        // Comes last, since tangents are worked out from the normals and uvs set above.
        mesh.RecomputeTangents();
    }));
    own->Enabled(true);
}

}
