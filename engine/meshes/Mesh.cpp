/*
 * Holds the arrays of a mesh to rules that others can rely on: finite vertices, and triangles
 * whose indices all have a vertex. The setters check first and leave the mesh as it was when they
 * refuse, and loaded data goes through the same index check in OnAfterDeserialize. Bounds are
 * worked out when first asked for, and normals and tangents when told to, normals first. Built-in
 * shapes are made on demand and kept by name.
 */
#include "engine/meshes/Mesh.h"
#include "engine/meshes/MeshShapes.h"
#include "engine/system/Log.h"
#include "engine/system/Reset.h"

namespace engine {

namespace {

// The transparent std::less<> lets BuiltIn search by string_view without building a string.
std::map<std::string, Ref<Mesh>, std::less<>> builtIn;
ResetAtStart reset{[] { builtIn.clear(); }};

Mesh* Make(std::string_view name)
{
    if (name == "cube" || name == "block") {
        Mesh* mesh = MeshShapes::RoundedBox(Vec3::One, 0, 0);
        if (name == "block") {
            // A copy, since the mesh only lends its array for reading. Handing it back through the
            // setter also drops bounds that no longer fit.
            std::vector<Vec3> vertices = mesh->Vertices();
            for (Vec3& vertex : vertices)
                vertex.y += 0.5f;
            mesh->Vertices(std::move(vertices));
        }
        return mesh;
    }
    if (name == "sphere")
        return MeshShapes::Capsule(0.5f, 1, 32);
    if (name == "capsule")
        return MeshShapes::Capsule(0.5f, 2);
    if (name == "cylinder")
        return MeshShapes::Cylinder(0.5f, 2, 32);
    if (name == "quad")
        return MeshShapes::Sheet({1, 1}, Vec3::Back);
    if (name == "plane")
        return MeshShapes::Sheet({10, 10}, Vec3::Up, 10);
    return nullptr;
}

// One more than the highest index, or none where an index makes no sense.
std::optional<int> Needed(const std::vector<int>& triangles)
{
    // {0, 1, 2, 2, 1, 3} needs 4 vertices, and an empty list 0.
    int needed = 0;
    for (int index : triangles) {
        // The largest int is refused because adding 1 to it would overflow.
        if (index < 0 || index == std::numeric_limits<int>::max())
            return {};
        needed = std::max(needed, index + 1);
    }
    return triangles.size() % 3 == 0 ? std::optional(needed) : std::nullopt;
}

// Infinity and not-a-number give not-a-number times 0, and keep it in any sum.
bool AreFinite(const std::vector<Vec3>& vectors)
{
    Vec3 sum;
    for (Vec3 vector : vectors)
        sum += vector * 0;
    return IsFinite(sum);
}

}

Mesh* Mesh::BuiltIn(std::string_view name)
{
    if (auto found = builtIn.find(name); found != builtIn.end() && found->second)
        return found->second;
    Mesh* mesh = Make(name);
    if (mesh) {
        mesh->Name(std::string(name));
        // Replaces an entry whose reference has become empty, which a plain insert would leave in
        // place.
        builtIn.insert_or_assign(std::string(name), mesh);
    }
    return mesh;
}

void Mesh::SwapVertices(std::vector<Vec3>& value)
{
    // Fewer vertices would leave triangles pointing past the end of the array.
    if (static_cast<int>(value.size()) < used) {
        Log::Error(this, "its triangles use more vertices than it was given");
        return;
    }
    if (!AreFinite(value)) {
        Log::Error(this, "was given vertices that are not finite");
        return;
    }
    areBoundsKnown = false;
    // The caller gets the old array with its memory, ready to fill for the next frame.
    vertices.swap(value);
    ++version;
}

const std::vector<int>& Mesh::Triangles(int subMesh) const
{
    // Lives on after the call, so a reference can be returned for a sub-mesh that doesn't exist.
    static const std::vector<int> none;
    return subMesh >= 0 && subMesh < SubMeshCount() ? triangles[subMesh] : none;
}

void Mesh::Triangles(std::vector<int> value, int subMesh)
{
    const std::optional<int> needed = Needed(value);
    if (subMesh < 0 || !needed || *needed > VertexCount()) {
        Log::Error(this, "was given triangles that don't fit its vertices");
        return;
    }
    // Growing may move the sub-meshes, so references from an earlier Triangles() call must not be
    // kept over this.
    if (subMesh >= SubMeshCount())
        triangles.resize(subMesh + 1);
    Change(triangles[subMesh], std::move(value));
    // Counted anew over all parts, since the one replaced may have held the highest index. If
    // parts needed 8 and 4 and the first now needs 3, the mesh needs 4.
    used = 0;
    for (const std::vector<int>& part : triangles)
        used = std::max(used, *Needed(part));
}

void Mesh::SubMeshCount(int value)
{
    triangles.resize(std::max(value, 0));
    ++version;
}

const Bounds& Mesh::Bounds() const
{
    if (!std::exchange(areBoundsKnown, true)) {
        // Starts from a real vertex, as starting from zero would stretch the box to the origin. A
        // mesh without vertices gets an empty box there.
        Vec3 min = vertices.empty() ? Vec3() : vertices.front(), max = min;
        for (Vec3 vertex : vertices) {
            min = Min(min, vertex);
            max = Max(max, vertex);
        }
        bounds = engine::Bounds::FromMinMax(min, max);
    }
    return bounds;
}

void Mesh::Bounds(const engine::Bounds& value)
{
    bounds = value;
    // The set box holds until SwapVertices, RecomputeBounds, Clear or loading drops this flag.
    areBoundsKnown = true;
}

void Mesh::RecomputeNormals()
{
    normals.assign(vertices.size(), {});
    for (const std::vector<int>& part : triangles)
        for (size_t i = 0; i < part.size(); i += 3) {
            const Vec3 a = vertices[part[i]], b = vertices[part[i + 1]], c = vertices[part[i + 2]];
            const Vec3 normal = Cross(b - a, c - a); // As long as the triangle is large.
            // Triangles that share a vertex blend into a smooth edge; a hard edge needs separate
            // vertices.
            for (size_t corner = i; corner < i + 3; ++corner)
                normals[part[corner]] += normal;
        }
    for (Vec3& normal : normals) {
        const float length = normal.Length();
        // Normalized() would give zero for tiny triangles: sides of 0.001 make a sum near
        // 0.000001. Vertices without any usable triangle point up.
        normal = length > 0 ? normal / length : Vec3::Up;
    }
    ++version;
}

void Mesh::RecomputeTangents()
{
    // Without matching normals and texture coordinates the old tangents stay as they are.
    if (normals.size() != vertices.size() || uvs.size() != vertices.size())
        return;
    // Where u and v grow on the surface, gathered at each vertex.
    std::vector<Vec3> alongU(vertices.size()), alongV(vertices.size());
    for (const std::vector<int>& part : triangles)
        for (size_t i = 0; i < part.size(); i += 3) {
            const int a = part[i], b = part[i + 1], c = part[i + 2];
            const Vec3 toB = vertices[b] - vertices[a], toC = vertices[c] - vertices[a];
            const Vec2 uvB = uvs[b] - uvs[a], uvC = uvs[c] - uvs[a];
            // Twice the area in the texture, negative where it is mirrored. At 0 the equations
            // below have no solution.
            const float area = uvB.x * uvC.y - uvC.x * uvB.y;
            if (area == 0)
                continue;
            // Solves toB = u * uvB.x + v * uvB.y and the same for toC. With toB {2, 0, 0} at uvB
            // {1, 0} and toC {0, 0, 2} at uvC {0, 1}, u is {2, 0, 0} and v {0, 0, 2}.
            const Vec3 u = (toB * uvC.y - toC * uvB.y) / area, v = (toC * uvB.x - toB * uvC.x) / area;
            for (int corner : {a, b, c}) {
                alongU[corner] += u;
                alongV[corner] += v;
            }
        }
    tangents.resize(vertices.size());
    for (size_t i = 0; i < vertices.size(); ++i) {
        Vec3 tangent = ProjectOnPlane(alongU[i], normals[i]).Normalized();
        // Without a usable direction any tangent on the surface will do. Right replaces Up where
        // the normal is nearly vertical and the cross product would vanish.
        if (tangent.LengthSquared() == 0)
            tangent = Cross(normals[i], std::abs(normals[i].y) < 0.9f ? Vec3::Up : Vec3::Right).Normalized();
        // Where the texture is mirrored, v runs against normal × tangent, and w records that.
        const float side = Dot(Cross(normals[i], tangent), alongV[i]) < 0 ? -1.0f : 1.0f;
        tangents[i] = {tangent.x, tangent.y, tangent.z, side};
    }
    ++version;
}

void Mesh::Clear()
{
    vertices.clear();
    normals.clear();
    tangents.clear();
    colors.clear();
    uvs.clear();
    secondUvs.clear();
    weights.clear();
    triangles.clear();
    blendShapes.clear();
    // With no triangles left, SwapVertices accepts any number of vertices again.
    used = 0;
    areBoundsKnown = false;
    ++version;
}

void Mesh::OnAfterDeserialize()
{
    used = 0;
    for (std::vector<int>& part : triangles) {
        const std::optional<int> needed = Needed(part);
        if (!needed || *needed > VertexCount()) {
            Log::Error(this, "has triangles that don't fit its vertices");
            // Emptied rather than removed, so that the other sub-meshes keep their numbers.
            part.clear();
        } else {
            used = std::max(used, *needed);
        }
    }
    // The bounds are not among the described fields, so they have to be worked out from the loaded
    // vertices.
    areBoundsKnown = false;
    ++version;
}

}
