#pragma once
#include "engine/maths/Vector.h"

namespace engine {

/// A rotation. Axes are left-handed: X right, Y up, Z forward; positive pitch looks down.
struct Quat
{
    float x = 0, y = 0, z = 0, w = 1;

    struct AxisTurn
    {
        float degrees;
        Vec3 axis;
    };

    static const Quat Identity;

    /// Degrees about Z first, then X, then Y.
    static Quat Euler(Vec3 degrees);
    static Quat Euler(float x, float y, float z) { return Euler({x, y, z}); }
    static Quat AngleAxis(float degrees, Vec3 axis);
    /// Z along forward and Y as near to up as that allows.
    static Quat Look(Vec3 forward, Vec3 up = Vec3::Up);
    /// The shortest turn that brings one direction to another.
    static Quat FromTo(Vec3 from, Vec3 to);
    /// From the three unit axes that the rotation gives.
    static Quat FromAxes(Vec3 x, Vec3 y, Vec3 z);

    /// Back to degrees, each from 0 up to 360.
    Vec3 Eulers() const;
    /// The short way: 0 to 180 degrees; about X where nothing turns.
    AxisTurn ToAngleAxis() const;

    constexpr Quat Inverse() const { return {-x, -y, -z, w}; }
    Quat Normalized() const;
    constexpr Quat operator-() const { return {-x, -y, -z, -w}; }

    /// Applies b first.
    friend constexpr Quat operator*(Quat a, Quat b)
    {
        return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
    }
    friend constexpr Vec3 operator*(Quat q, Vec3 v)
    {
        const Vec3 axis{q.x, q.y, q.z};
        const Vec3 turn = Cross(axis, v) * 2;
        return v + turn * q.w + Cross(axis, turn);
    }
    constexpr Quat& operator*=(Quat b) { return *this = *this * b; }
};

inline constexpr Quat Quat::Identity{};

constexpr float Dot(Quat a, Quat b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
/// The same rotation but for the noise of arithmetic.
constexpr bool operator==(Quat a, Quat b)
{
    const float dot = Dot(a, b);
    return dot > 0.999999f || dot < -0.999999f;
}

inline Quat Quat::Normalized() const
{
    const float length = std::sqrt(Dot(*this, *this));
    return length > 1e-5f ? Quat{x / length, y / length, z / length, w / length} : Quat{};
}

/// Degrees between two rotations, 0 to 180; 0 where they are equal.
float Angle(Quat a, Quat b);

// All of these go the short way.
Quat SlerpUnclamped(Quat a, Quat b, float t);
inline Quat Slerp(Quat a, Quat b, float t) { return SlerpUnclamped(a, b, Clamp01(t)); }
/// Cheaper than Slerp and nearly the same for small turns.
Quat Lerp(Quat a, Quat b, float t);
Quat RotateToward(Quat current, Quat target, float maxDegrees);

} // namespace engine
