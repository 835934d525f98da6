/*
 * Gives vectors of two, three and four floats, and pairs of whole numbers, their arithmetic and
 * geometry. The compound operators inside the types do the sums, and templates held to the Vector
 * concept build the operators, blending, stepping and projection on them, once for all three float
 * types. Normalize, Angle and Project give zero where a length is too small to divide by. Equality
 * of float vectors has a tolerance, so it suits neither hashing nor exact lookups, while Vec2Int
 * compares exactly.
 */
#pragma once
#include "engine/maths/Numbers.h"

namespace engine {

struct Vec2
{
    // The zeros matter: Normalize, Project and IsFinite use V{} as the zero vector.
    float x = 0, y = 0;

    static const Vec2 Zero, One, Up, Down, Left, Right;

    // Any axis but 0 gives y; nothing checks the range.
    constexpr float& operator[](int axis) { return axis == 0 ? x : y; }
    constexpr float operator[](int axis) const { return axis == 0 ? x : y; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2& operator+=(Vec2 b) { return *this = {x + b.x, y + b.y}; }
    constexpr Vec2& operator-=(Vec2 b) { return *this = {x - b.x, y - b.y}; }
    constexpr Vec2& operator*=(float s) { return *this = {x * s, y * s}; }
    // The divisor is a copy, so v /= v.x divides both axes by the old x.
    constexpr Vec2& operator/=(float s) { return *this = {x / s, y / s}; }

    // Cheaper than Length when only comparing, but it overflows to infinity once an axis passes
    // about 1.8e19.
    constexpr float LengthSquared() const { return x * x + y * y; }
    float Length() const { return std::sqrt(LengthSquared()); }
    Vec2 Normalized() const;
};

struct Vec3
{
    float x = 0, y = 0, z = 0;

    static const Vec3 Zero, One, Up, Down, Left, Right, Forward, Back;

    // Any axis but 0 and 1 gives z.
    constexpr float& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : z; }
    constexpr float operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }
    constexpr Vec3 operator-() const { return {-x, -y, -z}; }
    constexpr Vec3& operator+=(Vec3 b) { return *this = {x + b.x, y + b.y, z + b.z}; }
    constexpr Vec3& operator-=(Vec3 b) { return *this = {x - b.x, y - b.y, z - b.z}; }
    constexpr Vec3& operator*=(float s) { return *this = {x * s, y * s, z * s}; }
    constexpr Vec3& operator/=(float s) { return *this = {x / s, y / s, z / s}; }

    constexpr Vec2 XY() const { return {x, y}; }
    constexpr float LengthSquared() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(LengthSquared()); }
    Vec3 Normalized() const;
};

struct Vec4
{
    float x = 0, y = 0, z = 0, w = 0;

    static const Vec4 Zero, One;

    // Any axis from 0 to 2 gives its own field, any other number w.
    constexpr float& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : axis == 2 ? z : w; }
    constexpr float operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : axis == 2 ? z : w; }
    constexpr Vec4 operator-() const { return {-x, -y, -z, -w}; }
    constexpr Vec4& operator+=(Vec4 b) { return *this = {x + b.x, y + b.y, z + b.z, w + b.w}; }
    constexpr Vec4& operator-=(Vec4 b) { return *this = {x - b.x, y - b.y, z - b.z, w - b.w}; }
    constexpr Vec4& operator*=(float s) { return *this = {x * s, y * s, z * s, w * s}; }
    constexpr Vec4& operator/=(float s) { return *this = {x / s, y / s, z / s, w / s}; }

    constexpr Vec3 XYZ() const { return {x, y, z}; }
    // W counts like the other axes, here and in Dot, so use XYZ first where only the spatial part
    // matters.
    constexpr float LengthSquared() const { return x * x + y * y + z * z + w * w; }
    float Length() const { return std::sqrt(LengthSquared()); }
    Vec4 Normalized() const;
};

/// A cell or a size in whole steps; compares exactly.
struct Vec2Int
{
    int x = 0, y = 0;

    static const Vec2Int Zero, One, Up, Down, Left, Right;

    constexpr int& operator[](int axis) { return axis == 0 ? x : y; }
    constexpr int operator[](int axis) const { return axis == 0 ? x : y; }
    constexpr Vec2Int operator-() const { return {-x, -y}; }
    constexpr Vec2Int& operator+=(Vec2Int b) { return *this = {x + b.x, y + b.y}; }
    constexpr Vec2Int& operator-=(Vec2Int b) { return *this = {x - b.x, y - b.y}; }
    friend constexpr Vec2Int operator+(Vec2Int a, Vec2Int b) { return a += b; }
    friend constexpr Vec2Int operator-(Vec2Int a, Vec2Int b) { return a -= b; }
    friend constexpr Vec2Int operator*(Vec2Int a, int s) { return {a.x * s, a.y * s}; }
    friend constexpr bool operator==(Vec2Int a, Vec2Int b) = default;
    // Explicit, so that a cell never turns into a position unnoticed. Beyond 16777216 a float
    // can't hold every whole number, and the result is rounded.
    explicit constexpr operator Vec2() const { return {static_cast<float>(x), static_cast<float>(y)}; }
};

// The constants are defined down here because a type is not complete inside its own braces; inline
// lets many sources include them.
inline constexpr Vec2 Vec2::Zero{}, Vec2::One{1, 1};
inline constexpr Vec2 Vec2::Up{0, 1}, Vec2::Down{0, -1}, Vec2::Left{-1, 0}, Vec2::Right{1, 0};
inline constexpr Vec3 Vec3::Zero{}, Vec3::One{1, 1, 1};
inline constexpr Vec3 Vec3::Up{0, 1, 0}, Vec3::Down{0, -1, 0}, Vec3::Left{-1, 0, 0}, Vec3::Right{1, 0, 0};
inline constexpr Vec3 Vec3::Forward{0, 0, 1}, Vec3::Back{0, 0, -1};
inline constexpr Vec4 Vec4::Zero{}, Vec4::One{1, 1, 1, 1};
inline constexpr Vec2Int Vec2Int::Zero{}, Vec2Int::One{1, 1};
inline constexpr Vec2Int Vec2Int::Up{0, 1}, Vec2Int::Down{0, -1}, Vec2Int::Left{-1, 0}, Vec2Int::Right{1, 0};

// Leaves out Vec2Int, which has its own operators, so the tolerant comparison below can't apply to
// cells.
template<class V>
concept Vector = std::same_as<V, Vec2> || std::same_as<V, Vec3> || std::same_as<V, Vec4>;

constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr float Dot(Vec4 a, Vec4 b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
// At right angles to both, and as long as the two lengths times the sine between them, so zero for
// parallel vectors. The order decides the sign: Right with Up gives Forward, Up with Right gives
// Back.
constexpr Vec3 Cross(Vec3 a, Vec3 b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

/// Axis by axis.
constexpr Vec2 Scale(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
constexpr Vec3 Scale(Vec3 a, Vec3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
constexpr Vec4 Scale(Vec4 a, Vec4 b) { return {a.x * b.x, a.y * b.y, a.z * b.z, a.w * b.w}; }

template<Vector V>
constexpr V operator+(V a, V b)
{
    // The operand is already a copy, so the caller's vector stays as it was.
    return a += b;
}
template<Vector V>
constexpr V operator-(V a, V b)
{
    return a -= b;
}
template<Vector V>
constexpr V operator*(V a, float s)
{
    return a *= s;
}
template<Vector V>
constexpr V operator*(float s, V a)
{
    return a *= s;
}
template<Vector V>
constexpr V operator/(V a, float s)
{
    return a /= s;
}

/// Equal but for the noise of arithmetic.
template<Vector V>
constexpr bool operator==(V a, V b)
{
    // Closer than 0.00001 counts as equal, whatever the size of the numbers. Around 1000
    // neighbouring floats lie further apart than that, so there it is an exact comparison.
    // Not-a-number equals nothing, itself included.
    return (a - b).LengthSquared() < 1e-10f;
}

/// Zero where there is hardly any length, so a direction is never made of noise.
template<Vector V>
V Normalize(V v)
{
    const float length = v.Length();
    // A length that is not a number fails this test too and gives zero. For example {3, 4} has
    // length 5 and becomes {0.6, 0.8}.
    return length > 1e-5f ? v / length : V{};
}
inline Vec2 Vec2::Normalized() const { return Normalize(*this); }
inline Vec3 Vec3::Normalized() const { return Normalize(*this); }
inline Vec4 Vec4::Normalized() const { return Normalize(*this); }

template<Vector V>
float Distance(V a, V b)
{
    return (a - b).Length();
}
template<Vector V>
constexpr V LerpUnclamped(V a, V b, float t)
{
    // Below 0 or above 1, t goes on past the ends. At exactly 1 rounding may miss b by a little.
    return a + (b - a) * t;
}
template<Vector V>
constexpr V Lerp(V a, V b, float t)
{
    return LerpUnclamped(a, b, Clamp01(t));
}
template<Vector V>
V MoveToward(V current, V target, float maxStep)
{
    const V way = target - current;
    const float length = way.Length();
    // Gives the target itself rather than a sum, so that it is reached exactly. With 10 to go and
    // a step of 3, it covers 0.3 of the way. The test for 0 keeps a negative step, which moves
    // away, from dividing by nothing.
    return length == 0 || length <= maxStep ? target : current + way * (maxStep / length);
}
template<Vector V>
V ClampLength(V v, float maxLength)
{
    const float squared = v.LengthSquared();
    // Comparing squares saves the root for vectors that are too long. The limit must not be
    // negative, as its square would hide the sign and the result point backwards.
    return squared > maxLength * maxLength ? v * (maxLength / std::sqrt(squared)) : v;
}

/// The smaller and the larger of each axis.
constexpr Vec2 Min(Vec2 a, Vec2 b) { return {b.x < a.x ? b.x : a.x, b.y < a.y ? b.y : a.y}; }
constexpr Vec2 Max(Vec2 a, Vec2 b) { return {b.x > a.x ? b.x : a.x, b.y > a.y ? b.y : a.y}; }
constexpr Vec3 Min(Vec3 a, Vec3 b)
{
    return {b.x < a.x ? b.x : a.x, b.y < a.y ? b.y : a.y, b.z < a.z ? b.z : a.z};
}
constexpr Vec3 Max(Vec3 a, Vec3 b)
{
    return {b.x > a.x ? b.x : a.x, b.y > a.y ? b.y : a.y, b.z > a.z ? b.z : a.z};
}

inline bool IsFinite(float value) { return std::isfinite(value); }
/// No infinity and no not-a-number in any axis.
template<Vector V>
bool IsFinite(V v)
{
    // Finite numbers times 0 add up to 0, while infinity or not-a-number times 0 gives
    // not-a-number. Unlike a squared length, this can't overflow for large finite axes.
    return std::isfinite(Dot(v, V{}));
}

/// Degrees between two directions, 0 to 180.
template<Vector V>
float Angle(V a, V b)
{
    const float lengths = std::sqrt(a.LengthSquared() * b.LengthSquared());
    // Rounding can bring the cosine of parallel vectors just past 1, where acos gives
    // not-a-number, hence the clamp.
    return lengths < 1e-15f ? 0.0f : std::acos(Clamp(Dot(a, b) / lengths, -1, 1)) * Degrees;
}
/// Negative when the turn from a to b goes against the axis.
inline float SignedAngle(Vec3 a, Vec3 b, Vec3 axis) { return Angle(a, b) * Sign(Dot(axis, Cross(a, b))); }
// Positive counter-clockwise with Y up: from Right to Up is 90, from Up to Right -90.
inline float SignedAngle(Vec2 a, Vec2 b) { return Angle(a, b) * Sign(a.x * b.y - a.y * b.x); }

/// The part of v that lies along a direction of any length.
template<Vector V>
constexpr V Project(V v, V onto)
{
    const float squared = onto.LengthSquared();
    // Dividing by the squared length makes up for the length of onto, which appears twice. {3, 4}
    // onto {2, 0} gives 6 / 4 = 1.5 times {2, 0}, which is {3, 0}.
    return squared < std::numeric_limits<float>::min() ? V{} : onto * (Dot(v, onto) / squared);
}
/// What is left of v on a plane; all of it when the plane has no normal.
template<Vector V>
constexpr V ProjectOnPlane(V v, V normal)
{
    return v - Project(v, normal);
}
template<Vector V>
constexpr V Reflect(V v, V normal)
{
    // The normal must have length 1, or the result is too long or too short. {1, -1} off Up has a
    // dot of -1 and becomes {1, 1}.
    return v - normal * (2 * Dot(v, normal));
}

/// The axis of the shortest turn from one unit direction to another, also where they are opposite.
Vec3 TurnAxis(Vec3 from, Vec3 to);
/// Turns a direction while its length blends too. Never zero between opposite directions.
Vec3 SlerpUnclamped(Vec3 a, Vec3 b, float t);
inline Vec3 Slerp(Vec3 a, Vec3 b, float t) { return SlerpUnclamped(a, b, Clamp01(t)); }
/// Turns a direction by at most maxDegrees and changes its length by at most maxLengthStep.
Vec3 RotateToward(Vec3 current, Vec3 target, float maxDegrees, float maxLengthStep = 0);

/// See SmoothDamp for numbers; the speed limit holds for the length.
template<Vector V>
V SmoothDamp(V current, V target, V& velocity, float smoothTime, float seconds, float maxSpeed = Unlimited)
{
    // No time has passed, so velocity stays untouched as well.
    if (seconds <= 0)
        return current;
    const DampStep step(smoothTime, seconds);
    // Limits the length rather than each axis, so that the speed limit doesn't bend the way to the
    // target.
    const V change = ClampLength(current - target, maxSpeed * step.smoothTime);
    const V result = current - change + step.Apply(change, velocity);
    // Positive only when the result lies beyond the target as seen from current. From 0 to 10 a
    // result of 11 gives 10 * 1, and the target is returned instead.
    if (Dot(target - current, result - target) <= 0)
        return result;
    // Speed left over would carry the next call past the target again.
    velocity = {};
    return target;
}

} // namespace engine
