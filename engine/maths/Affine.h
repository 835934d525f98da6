#pragma once
#include "engine/maths/Quat.h"

namespace engine {

/// A move, turn, scale and shear in one: where the three axes and the origin of a space lie in another.
struct Affine
{
    Vec3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1}, origin;

    static const Affine Identity;

    static constexpr Affine From(Vec3 position, Quat rotation = {}, Vec3 scale = Vec3::One)
    {
        const float xx = rotation.x * rotation.x, yy = rotation.y * rotation.y, zz = rotation.z * rotation.z;
        const float xy = rotation.x * rotation.y, yz = rotation.y * rotation.z, xz = rotation.x * rotation.z;
        const float wx = rotation.w * rotation.x, wy = rotation.w * rotation.y, wz = rotation.w * rotation.z;
        return {Vec3{1 - 2 * (yy + zz), 2 * (xy + wz), 2 * (xz - wy)} * scale.x,
            Vec3{2 * (xy - wz), 1 - 2 * (xx + zz), 2 * (yz + wx)} * scale.y,
            Vec3{2 * (xz + wy), 2 * (yz - wx), 1 - 2 * (xx + yy)} * scale.z, position};
    }

    /// A direction with its length, without the origin.
    constexpr Vec3 Vector(Vec3 v) const { return x * v.x + y * v.y + z * v.z; }
    constexpr Vec3 Point(Vec3 p) const { return Vector(p) + origin; }

    /// Where an axis has no size, the inverse gives 0 along it.
    Affine Inverse() const;

    /// Applies b first.
    friend constexpr Affine operator*(const Affine& a, const Affine& b)
    {
        return {a.Vector(b.x), a.Vector(b.y), a.Vector(b.z), a.Point(b.origin)};
    }
};

inline constexpr Affine Affine::Identity{};

} // namespace engine
