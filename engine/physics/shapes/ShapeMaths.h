// Small formulas that the shape functions share.
#pragma once
#include "engine/physics/shapes/Shape.h"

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

/// The points of two lines, from a to b and from c to d, that are nearest to each other.
inline std::pair<Vec3, Vec3> ClosestOnSegments(Vec3 a, Vec3 b, Vec3 c, Vec3 d)
{
    const Vec3 own = b - a, other = d - c, apart = a - c;
    const float ownSquared = own.LengthSquared(), both = Dot(own, other),
                otherSquared = other.LengthSquared();
    const float determinant = ownSquared * otherSquared - both * both;
    float along = 0;
    if (determinant > 1e-6f * ownSquared * otherSquared)
        along = Clamp01((both * Dot(other, apart) - otherSquared * Dot(own, apart)) / determinant);
    const Vec3 onOther = ClosestOnSegment(c, d, a + own * along);
    return {ClosestOnSegment(a, b, onOther), onOther};
}

inline Vec3 ClosestOnTriangle(Vec3 a, Vec3 b, Vec3 c, Vec3 point)
{
    const Vec3 ab = b - a, ac = c - a, normal = Cross(ab, ac), from = point - a;
    const float squared = normal.LengthSquared();
    const float toB = Dot(Cross(from, ac), normal) / squared, toC = Dot(Cross(ab, from), normal) / squared;
    if (toB >= 0 && toC >= 0 && toB + toC <= 1)
        return a + ab * toB + ac * toC;
    Vec3 best = ClosestOnSegment(a, b, point);
    for (const Vec3 other : {ClosestOnSegment(b, c, point), ClosestOnSegment(c, a, point)})
        if ((other - point).LengthSquared() < (best - point).LengthSquared())
            best = other;
    return best;
}

}
