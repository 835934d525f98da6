#pragma once
#include "engine/maths/Quat.h"

namespace engine {

/// A symmetric 3x3 matrix: an inertia tensor, an effective mass, or the inverse of either.
struct Symmetric
{
    float xx = 0, yy = 0, zz = 0, xy = 0, xz = 0, yz = 0;

    static constexpr Symmetric Diagonal(Vec3 v) { return {v.x, v.y, v.z, 0, 0, 0}; }
    /// The same as seen after a rotation.
    Symmetric Turned(Quat rotation) const
    {
        const Vec3 x = rotation * Vec3::Right, y = rotation * Vec3::Up, z = rotation * Vec3::Forward;
        const Vec3 a = x * xx + y * xy + z * xz, b = x * xy + y * yy + z * yz, c = x * xz + y * yz + z * zz;
        return {a.x * x.x + b.x * y.x + c.x * z.x, a.y * x.y + b.y * y.y + c.y * z.y,
            a.z * x.z + b.z * y.z + c.z * z.z, a.x * x.y + b.x * y.y + c.x * z.y,
            a.x * x.z + b.x * y.z + c.x * z.z, a.y * x.z + b.y * y.z + c.y * z.z};
    }
    static constexpr Symmetric Outer(Vec3 v)
    {
        return {v.x * v.x, v.y * v.y, v.z * v.z, v.x * v.y, v.x * v.z, v.y * v.z};
    }

    constexpr Vec3 operator*(Vec3 v) const
    {
        return {
            xx * v.x + xy * v.y + xz * v.z, xy * v.x + yy * v.y + yz * v.z, xz * v.x + yz * v.y + zz * v.z};
    }
    constexpr Symmetric operator*(float s) const { return {xx * s, yy * s, zz * s, xy * s, xz * s, yz * s}; }
    friend constexpr Symmetric operator+(const Symmetric& a, const Symmetric& b)
    {
        return {a.xx + b.xx, a.yy + b.yy, a.zz + b.zz, a.xy + b.xy, a.xz + b.xz, a.yz + b.yz};
    }
    /// Zero when there is none.
    constexpr Symmetric Inverse() const
    {
        const float a = yy * zz - yz * yz, b = xz * yz - xy * zz, c = xy * yz - xz * yy;
        const float determinant = xx * a + xy * b + xz * c;
        if (determinant == 0)
            return {};
        const float s = 1 / determinant;
        return {
            a * s, (xx * zz - xz * xz) * s, (xx * yy - xy * xy) * s, b * s, c * s, (xy * xz - xx * yz) * s};
    }
};

/// The rotation that an angular velocity gives in some seconds; exact for any speed.
inline Quat Turn(Vec3 angularVelocity, float seconds)
{
    const Vec3 half = angularVelocity * (seconds / 2);
    if (const float squared = half.LengthSquared(); squared < 0.01f) {
        // The Taylor series are as exact as a float here.
        const Vec3 axis = half * (1 - squared * (1 / 6.0f - squared * (1 / 120.0f)));
        return {axis.x, axis.y, axis.z, 1 - squared * (0.5f - squared * (1 / 24.0f))};
    }
    const float angle = angularVelocity.Length() * seconds;
    const Vec3 axis = angularVelocity * (std::sin(angle / 2) * seconds / angle);
    return {axis.x, axis.y, axis.z, std::cos(angle / 2)};
}

}
