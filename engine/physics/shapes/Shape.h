#pragma once
#include "engine/maths/Bounds.h"
#include "engine/physics/shapes/ShapeData.h"

namespace engine {

/// Where a ray or a moved shape meets a shape.
struct ShapeHit
{
    float distance = 0;        ///< Along the way.
    Vec3 point, normal;        ///< Outward, of length 1.
    bool startsInside = false; ///< The way begins inside or, deeper than `Shape::touch`, overlapping: no hit.
};

/// How far two shapes are apart.
struct ShapeGap
{
    float distance = Unlimited; ///< Negative: how deep they overlap.
    Vec3 normal = Vec3::Up;     ///< From the other shape toward the own one.
    Vec3 point;                 ///< On the other shape.
};

/// A solid in the world, a plain value: the mathematics of colliders. Sizes are in metres with all scale in
/// them.
struct Shape
{
    enum class Kind : std::uint8_t
    {
        Box,
        Sphere,
        Capsule,
        Hull,
        Mesh
    };
    /// Closer than this is touching; overlaps count from this depth on.
    static constexpr float touch = 0.001f;

    Kind kind = Kind::Sphere;
    Vec3 position;
    Quat rotation;
    Vec3 size{0.5f, 0.5f, 0.5f}; ///< Box: half its edges. Hull and mesh: scale of the data.
    float radius = 0.5f;         ///< Sphere and capsule.
    float reach = 0;             ///< Capsule: from the middle to the centre of each end, along its own Y.
    const HullData* hull = nullptr;
    const MeshData* mesh = nullptr;

    // Sizes are taken absolute and at least 1 mm.
    static Shape Box(Vec3 centre, Vec3 wholeSize, Quat rotation = {});
    static Shape Sphere(Vec3 centre, float radius);
    /// Upright before the rotation; the height includes both ends.
    static Shape Capsule(Vec3 centre, float radius, float height, Quat rotation = {});
    /// Between the centres of its ends.
    static Shape Capsule(Vec3 a, Vec3 b, float radius);
    // The data must outlive the shape.
    static Shape Hull(const HullData& data, Vec3 position, Quat rotation = {}, Vec3 scale = Vec3::One);
    static Shape Mesh(const MeshData& data, Vec3 position, Quat rotation = {}, Vec3 scale = Vec3::One);

    bool IsConvex() const { return kind != Kind::Mesh; }
    /// Itself, or the hull around a mesh.
    Shape Convex() const;
    /// Neither a hull nor a mesh without any corners.
    bool IsSolid() const;
    /// The box along the world's axes; tight but for meshes.
    struct Bounds Bounds() const;
    /// The point itself when inside. For a mesh the closest point of its bounds.
    Vec3 ClosestPoint(Vec3 point) const;
    /// Where a ray comes in; the direction has length 1. Triangles are hit from their front unless asked
    /// otherwise.
    bool Raycast(Vec3 origin, Vec3 direction, float length, ShapeHit& hit, bool bothSides = false) const;
    /// How far apart they are. Beyond `upTo` it may give any larger distance. Of two meshes this one counts
    /// as its hull, here and below.
    ShapeGap Gap(const Shape& other, float upTo = Unlimited) const;
    /// Whether the gap is at most so large; negative: whether they overlap at least so deep. The fastest
    /// test.
    bool IsWithin(const Shape& other, float gap) const;
    /// Deeper into each other than mere touching.
    bool Overlaps(const Shape& other) const { return IsWithin(other, -touch); }
    /// Moves this shape toward another until they touch; the hit lies on the other one.
    bool Cast(Vec3 direction, float length, const Shape& other, ShapeHit& hit, bool bothSides = false) const;
};

}
