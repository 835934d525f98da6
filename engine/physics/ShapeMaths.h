// Small formulas that the shape functions share.
#pragma once
#include "engine/physics/Shape.h"

namespace engine {

/// What starts this close to a surface starts on it.
inline constexpr float onSurface = 5e-5f;

inline Vec3 Abs(Vec3 v) { return {std::abs(v.x), std::abs(v.y), std::abs(v.z)}; }
constexpr Vec3 Divide(Vec3 a, Vec3 b) { return {a.x / b.x, a.y / b.y, a.z / b.z}; }

/// Of length 1, and exactly along an axis when only noise keeps it from that: game code compares angles with
/// 0.
inline Vec3 UnitNormal(Vec3 v)
{
    v = v / v.Length();
    constexpr float noise = 2e-6f;
    const Vec3 size = Abs(v);
    if (size.y < noise && size.z < noise)
        return {Sign(v.x), 0, 0};
    if (size.x < noise && size.z < noise)
        return {0, Sign(v.y), 0};
    if (size.x < noise && size.y < noise)
        return {0, 0, Sign(v.z)};
    return v;
}

/// The normal in the world of a face whose normal is known in the unscaled space of a hull or mesh.
inline Vec3 FaceNormal(const Shape& shape, Vec3 local)
{
    return UnitNormal(shape.rotation * Divide(local, shape.size));
}

constexpr Vec3 ClosestOnSegment(Vec3 a, Vec3 b, Vec3 point)
{
    const Vec3 way = b - a;
    const float squared = way.LengthSquared();
    return squared > 0 ? a + way * Clamp01(Dot(point - a, way) / squared) : a;
}

}
