#pragma once
#include "engine/maths/Affine.h"
#include <optional>

namespace engine {

/// A line from a point onward.
struct Ray
{
    Vec3 origin, direction = Vec3::Forward;

    constexpr Vec3 Point(float distance) const { return origin + direction * distance; }
};

/// All points p with normal · p + distance = 0.
struct Plane
{
    Vec3 normal = Vec3::Up;
    float distance = 0;

    static constexpr Plane Through(Vec3 point, Vec3 normal) { return {normal, -Dot(normal, point)}; }

    /// How far a point lies in front of the plane; negative behind it.
    constexpr float Height(Vec3 point) const { return Dot(normal, point) + distance; }
    /// How far along the ray the plane is met, negative when behind its origin; none when nearly parallel.
    constexpr std::optional<float> Meet(const Ray& ray) const
    {
        const float approach = Dot(ray.direction, normal);
        if (approach < 1e-6f && approach > -1e-6f)
            return std::nullopt;
        return -Height(ray.origin) / approach;
    }
};

/// A box along the axes: its centre and half its size. A box of negative size contains nothing.
struct Bounds
{
    Vec3 center, extents;

    static constexpr Bounds FromMinMax(Vec3 min, Vec3 max) { return {(min + max) / 2, (max - min) / 2}; }
    static constexpr Bounds FromSize(Vec3 center, Vec3 size) { return {center, size / 2}; }

    constexpr Vec3 Size() const { return extents * 2; }
    constexpr Vec3 Min() const { return center - extents; }
    constexpr Vec3 Max() const { return center + extents; }
    /// Moves the lower faces while the upper ones stay.
    constexpr void Min(Vec3 value) { *this = FromMinMax(value, Max()); }
    constexpr void Max(Vec3 value) { *this = FromMinMax(Min(), value); }

    constexpr void Unite(Vec3 point)
    {
        *this = FromMinMax(engine::Min(Min(), point), engine::Max(Max(), point));
    }
    constexpr void Unite(const Bounds& b)
    {
        *this = FromMinMax(engine::Min(Min(), b.Min()), engine::Max(Max(), b.Max()));
    }
    /// Makes the whole size larger by an amount, half of it at each face.
    constexpr void Grow(Vec3 amount) { extents += amount / 2; }
    constexpr void Grow(float amount) { Grow(Vec3{amount, amount, amount}); }

    constexpr Vec3 ClosestPoint(Vec3 p) const { return engine::Max(Min(), engine::Min(Max(), p)); }
    constexpr float DistanceSquared(Vec3 p) const { return (ClosestPoint(p) - p).LengthSquared(); }

    /// Faces belong to the box.
    constexpr bool Contains(Vec3 p) const
    {
        const Vec3 min = Min(), max = Max();
        return p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y && p.z >= min.z && p.z <= max.z;
    }
    /// Touching faces are an overlap.
    constexpr bool Overlaps(const Bounds& b) const
    {
        const Vec3 min = Min(), max = Max(), otherMin = b.Min(), otherMax = b.Max();
        return min.x <= otherMax.x && max.x >= otherMin.x && min.y <= otherMax.y && max.y >= otherMin.y &&
            min.z <= otherMax.z && max.z >= otherMin.z;
    }

    /// The box around all eight corners in another space.
    Bounds Transformed(const Affine& to) const;

    friend constexpr bool operator==(const Bounds&, const Bounds&) = default;
};

/// Around box after box; none before the first.
constexpr void Unite(std::optional<Bounds>& all, const Bounds& box)
{
    if (all)
        all->Unite(box);
    else
        all = box;
}

} // namespace engine
