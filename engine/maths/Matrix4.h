#pragma once
#include "engine/maths/Bounds.h"
#include <array>

namespace engine {

/// A column-major matrix, as shaders read it. Unlike an `Affine` it can hold a perspective projection.
struct Matrix4
{
    std::array<Vec4, 4> columns{};

    constexpr Vec4 Apply(Vec3 p) const
    {
        return columns[0] * p.x + columns[1] * p.y + columns[2] * p.z + columns[3];
    }
    constexpr Vec4 Row(int i) const { return {columns[0][i], columns[1][i], columns[2][i], columns[3][i]}; }

    /// Applies b first.
    friend constexpr Matrix4 operator*(const Matrix4& a, const Affine& b)
    {
        auto turned = [&](Vec3 v) { return a.columns[0] * v.x + a.columns[1] * v.y + a.columns[2] * v.z; };
        return {{turned(b.x), turned(b.y), turned(b.z), a.Apply(b.origin)}};
    }
};

/// Puts everything where it is seen in a mirror that lies in the plane.
constexpr Affine MirrorAt(const Plane& plane)
{
    const Vec3 n = plane.normal;
    return {Vec3::Right - n * (2 * n.x), Vec3::Up - n * (2 * n.y), Vec3::Forward - n * (2 * n.z),
        n * (-2 * plane.distance)};
}

}
