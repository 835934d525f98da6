#include "engine/meshes/MeshShapes.h"

namespace engine {

namespace {

/// More would look no rounder, and cost vertices by the square.
constexpr int mostSegments = 256;

/// Gathers vertices and triangles of a mesh in the making.
struct Builder
{
    std::vector<Vec3> vertices, normals;
    std::vector<Vec2> uvs;
    std::vector<int> triangles;

    int Add(Vec3 vertex, Vec3 normal, Vec2 uv)
    {
        vertices.push_back(vertex);
        normals.push_back(normal);
        uvs.push_back(uv);
        return static_cast<int>(vertices.size()) - 1;
    }

    // Turns the triangle so that its front lies where the normals point; none where it has no area.
    void Triangle(int a, int b, int c)
    {
        const Vec3 front = Cross(vertices[b] - vertices[a], vertices[c] - vertices[a]);
        if (front.LengthSquared() < 1e-16f)
            return;
        if (Dot(front, normals[a] + normals[b] + normals[c]) < 0)
            std::swap(b, c);
        triangles.insert(triangles.end(), {a, b, c});
    }

    /// Cells between rows of equal length that begin at the given vertex.
    void Grid(int first, int columns, int rows)
    {
        for (int row = 0; row + 1 < rows; ++row)
            for (int column = 0; column + 1 < columns; ++column) {
                const int corner = first + row * columns + column;
                Triangle(corner, corner + columns, corner + columns + 1);
                Triangle(corner, corner + columns + 1, corner + 1);
            }
    }

    void Fill(Mesh& mesh)
    {
        mesh.Clear();
        mesh.Vertices(std::move(vertices));
        mesh.Normals(std::move(normals));
        mesh.Uvs(std::move(uvs));
        mesh.Triangles(std::move(triangles));
        mesh.RecomputeTangents();
    }
    Mesh* Finish(std::string name)
    {
        return Create<Mesh>(std::move(name), [this](Mesh& mesh) { Fill(mesh); });
    }
};

/// A point of the outline that is turned about Y.
struct Outline
{
    float radius, y;
    Vec2 normal;
};

void Turn(Builder& builder, std::span<const Outline> outline, int segments)
{
    const int first = static_cast<int>(builder.vertices.size());
    const float top = outline.front().y, height = top - outline.back().y;
    for (const auto& [radius, y, normal] : outline)
        for (int i = 0; i <= segments; ++i) {
            const float turn = static_cast<float>(i) / segments;
            const float angle = (i % segments) * 2 * Pi / segments;
            const Vec3 out{std::sin(angle), 0, std::cos(angle)};
            builder.Add(out * radius + Vec3::Up * y, out * normal.x + Vec3::Up * normal.y,
                {turn, height > 0 ? 1 - (top - y) / height : 0.5f});
        }
    builder.Grid(first, segments + 1, static_cast<int>(outline.size()));
}

void Disc(Builder& builder, float radius, float y, int segments)
{
    const Vec3 normal = y > 0 ? Vec3::Up : Vec3::Down;
    const int center = builder.Add(Vec3::Up * y, normal, {0.5f, 0.5f});
    for (int i = 0; i < segments; ++i) {
        const float angle = i * 2 * Pi / segments;
        const float x = std::sin(angle), z = std::cos(angle);
        builder.Add({x * radius, y, z * radius}, normal, {0.5f + x / 2, 0.5f + z / 2});
    }
    for (int i = 0; i < segments; ++i)
        builder.Triangle(center, center + 1 + i, center + 1 + (i + 1) % segments);
}

Builder RoundedBox(Vec3 size, float radius, int segments)
{
    radius = std::min({radius, size.x / 2, size.y / 2, size.z / 2});
    segments = radius > 0 ? Clamp(segments, 0, mostSegments / 8) : 0;
    const Vec3 flat = size / 2 - Vec3::One * (segments ? radius : 0);

    // Across a face: from one edge inward, round, then flat, then round again. The slope of the normal is
    // that of the face's edge, 1, at both ends, so neighbouring faces meet.
    std::vector<Vec2> steps; // Side and slope.
    for (int i = segments; i >= 0; --i)
        steps.push_back({-1, segments ? -std::tan(Pi / 4 * i / segments) : 0});
    for (int i = 0; i <= segments; ++i)
        steps.push_back({1, segments ? std::tan(Pi / 4 * i / segments) : 0});

    Builder builder;
    for (int axis = 0; axis < 3; ++axis)
        for (float side : {-1.0f, 1.0f}) {
            // Texture coordinates are upright on the four walls, and mirrored on none.
            const int across = axis == 0 ? 2 : 0, up = axis == 1 ? 2 : 1;
            const float mirror = axis == 0 ? side : axis == 1 ? side : -side;
            const int first = static_cast<int>(builder.vertices.size());
            for (Vec2 v : steps)
                for (Vec2 u : steps) {
                    Vec3 corner, normal;
                    corner[axis] = side * flat[axis];
                    corner[across] = u.x * flat[across];
                    corner[up] = v.x * flat[up];
                    normal[axis] = side;
                    normal[across] = u.y;
                    normal[up] = v.y;
                    normal = normal.Normalized();
                    const Vec3 vertex = segments ? corner + normal * radius : corner;
                    builder.Add(vertex, normal,
                        {0.5f + mirror * vertex[across] / size[across], 0.5f + vertex[up] / size[up]});
                }
            builder.Grid(first, static_cast<int>(steps.size()), static_cast<int>(steps.size()));
        }
    return builder;
}

Builder Capsule(float radius, float height, int segments)
{
    segments = Clamp(segments, 4, mostSegments);
    const int rings = segments / 4;
    const float straight = std::max(height / 2 - radius, 0.0f);
    std::vector<Outline> outline;
    for (float side : {1.0f, -1.0f})
        for (int i = 0; i <= rings; ++i) {
            if (side < 0 && i == 0 && straight == 0)
                continue; // The halves of a sphere share their middle.
            const float angle = Pi / 2 * (side > 0 ? i : rings - i) / rings;
            const Vec2 normal{std::sin(angle), side * std::cos(angle)};
            outline.push_back({normal.x * radius, normal.y * radius + side * straight, normal});
        }
    Builder builder;
    Turn(builder, outline, segments);
    return builder;
}

Builder Cylinder(float radius, float height, int segments)
{
    segments = Clamp(segments, 3, mostSegments);
    Builder builder;
    Turn(builder, std::array{Outline{radius, height / 2, {1, 0}}, Outline{radius, -height / 2, {1, 0}}},
        segments);
    Disc(builder, radius, height / 2, segments);
    Disc(builder, radius, -height / 2, segments);
    return builder;
}

Builder Sheet(Vec2 size, Vec3 normal, int cells)
{
    cells = Clamp(cells, 1, mostSegments);
    const Quat turn = Quat::Look(-normal, std::abs(normal.y) > 0.9f ? Vec3::Forward : Vec3::Up);
    Builder builder;
    for (int row = 0; row <= cells; ++row)
        for (int column = 0; column <= cells; ++column) {
            const Vec2 uv{static_cast<float>(column) / cells, static_cast<float>(row) / cells};
            builder.Add(turn * Vec3{(uv.x - 0.5f) * size.x, (uv.y - 0.5f) * size.y, 0}, normal, uv);
        }
    builder.Grid(0, cells + 1, cells + 1);
    return builder;
}

}

Mesh* MeshShapes::RoundedBox(Vec3 size, float radius, int segments)
{
    return engine::RoundedBox(size, radius, segments).Finish("box");
}
Mesh* MeshShapes::Capsule(float radius, float height, int segments)
{
    return engine::Capsule(radius, height, segments).Finish("capsule");
}
Mesh* MeshShapes::Cylinder(float radius, float height, int segments)
{
    return engine::Cylinder(radius, height, segments).Finish("cylinder");
}
Mesh* MeshShapes::Sheet(Vec2 size, Vec3 normal, int cells)
{
    return engine::Sheet(size, normal, cells).Finish("sheet");
}

enum class MeshShape
{
    Box,
    Capsule,
    Cylinder,
    Sheet
};
DESCRIBE_ENUM(MeshShape, Box, Capsule, Cylinder, Sheet)

/// A simple solid as an asset, for designers.
class ShapedMesh : public Mesh
{
public:
    MeshShape shape = MeshShape::Box;
    Vec3 size{1, 1, 1}; ///< Of a sheet, which faces up, x and z.
    float radius = 0;   ///< Of the edges of a box.
    int segments = 24;  ///< Around a capsule or cylinder, along a side of a sheet, over the edge of a box.
    Vec3 center;

    // A copy has its vertices already, and may have changed them.
    void OnAfterDeserialize()
    {
        if (VertexCount() > 0) {
            Mesh::OnAfterDeserialize();
            return;
        }
        Builder builder = Build();
        for (Vec3& vertex : builder.vertices)
            vertex += center;
        builder.Fill(*this);
    }

private:
    Builder Build() const
    {
        switch (shape) {
        case MeshShape::Capsule:
            return engine::Capsule(size.x / 2, size.y, segments);
        case MeshShape::Cylinder:
            return engine::Cylinder(size.x / 2, size.y, segments);
        case MeshShape::Sheet:
            return engine::Sheet({size.x, size.z}, Vec3::Up, segments);
        default:
            return engine::RoundedBox(size, radius, std::min(segments, 4));
        }
    }

    DESCRIBE(ShapedMesh, Mesh, (shape, size, radius, segments, center))
};

}
