/*
 * Builds rotations from angles, axes and directions, reads them back, and blends between them.
 * Quaternions hold the sine and cosine of half the angle, which is why halves and doubled results
 * recur. A quaternion and its negative are the same turn, so measuring and blending first settle
 * the sign to go the short way. Many results are normalised at the end, which also removes common
 * factors left in by the formulas.
 */
#include "engine/maths/Quat.h"

namespace engine {

Quat Quat::Euler(Vec3 degrees)
{
    const Vec3 half = degrees * (Radians / 2);
    const Quat pitch{std::sin(half.x), 0, 0, std::cos(half.x)};
    const Quat yaw{0, std::sin(half.y), 0, std::cos(half.y)};
    const Quat roll{0, 0, std::sin(half.z), std::cos(half.z)};
    // Roll is applied first, then pitch, then yaw; Eulers takes angles apart in this same order.
    return yaw * pitch * roll;
}

Quat Quat::AngleAxis(float degrees, Vec3 axis)
{
    const float half = degrees * (Radians / 2);
    const Vec3 unit = axis.Normalized();
    if (unit.LengthSquared() == 0)
        return {};
    const Vec3 v = unit * std::sin(half);
    return {v.x, v.y, v.z, std::cos(half)};
}

Quat Quat::FromAxes(Vec3 x, Vec3 y, Vec3 z)
{
    // Starts from the largest part, so that the others are never divided by next to nothing.
    const float trace = x.x + y.y + z.z;
    // Each branch yields the quaternion times four times its largest part, a factor that
    // normalising removes. The axes must be unit and perpendicular. A half turn about y has a
    // trace of −1, takes the y branch and gives {0, 4, 0, 0}, so {0, 1, 0, 0}.
    Quat q;
    if (trace > 0)
        q = {y.z - z.y, z.x - x.z, x.y - y.x, 1 + trace};
    else if (x.x >= y.y && x.x >= z.z)
        q = {1 + x.x - y.y - z.z, x.y + y.x, z.x + x.z, y.z - z.y};
    else if (y.y >= z.z)
        q = {x.y + y.x, 1 + y.y - x.x - z.z, y.z + z.y, z.x - x.z};
    else
        q = {z.x + x.z, y.z + z.y, 1 + z.z - x.x - y.y, x.y - y.x};
    return q.Normalized();
}

Quat Quat::Look(Vec3 forward, Vec3 up)
{
    const Vec3 z = forward.Normalized();
    if (z.LengthSquared() == 0)
        return {};
    const Vec3 side = Cross(up.Normalized(), z).Normalized();
    // Looking along up leaves the side undefined, so the direct turn from forward decides it.
    if (side.LengthSquared() == 0)
        return FromTo(Vec3::Forward, z);
    // The side is inexact where up nearly lies along forward; made anew it stands upright on both.
    const Vec3 y = Cross(z, side).Normalized();
    return FromAxes(Cross(y, z), y, z);
}

Quat Quat::FromTo(Vec3 from, Vec3 to)
{
    const Vec3 a = from.Normalized(), b = to.Normalized();
    if (a.LengthSquared() == 0 || b.LengthSquared() == 0)
        return {};
    // The cross product has length 2 · sin · cos of the half angle, so dividing by 2 · cosine
    // leaves the sine. At 90 degrees, 1 / 1.414 = 0.707. Opposite directions have no usable cross
    // product and take their axis from TurnAxis.
    const float cosine = (a + b).Length() / 2; // of half the angle
    const Vec3 v = cosine > 1e-4f ? Cross(a, b) / (2 * cosine) : TurnAxis(a, b);
    return Quat{v.x, v.y, v.z, cosine}.Normalized();
}

Vec3 Quat::Eulers() const
{
    const auto wrapped = [](float radians) {
        const float degrees = radians * Degrees;
        const float positive = degrees < 0 ? degrees + 360 : degrees;
        // A tiny negative angle plus 360 rounds to 360 itself, which must read as 0.
        return positive < 360 ? positive : 0;
    };
    // Rounding can pass 1 slightly, where asin gives not-a-number.
    const float sinPitch = Clamp(2 * (w * x - y * z), -1, 1);
    if (std::abs(sinPitch) > 0.99999f) // Straight up or down, yaw and roll are one.
        return {wrapped(std::asin(sinPitch)),
            wrapped(std::atan2(2 * (w * y - x * z), 1 - 2 * (y * y + z * z))), 0};
    return {wrapped(std::asin(sinPitch)), wrapped(std::atan2(2 * (x * z + w * y), 1 - 2 * (x * x + y * y))),
        wrapped(std::atan2(2 * (x * y + w * z), 1 - 2 * (x * x + z * z)))};
}

Quat::AxisTurn Quat::ToAngleAxis() const
{
    // Of the two signs, the one with w not negative keeps the angle within 180 degrees.
    const Vec3 v = w < 0 ? Vec3{-x, -y, -z} : Vec3{x, y, z};
    const float length = v.Length();
    if (length < 1e-7f)
        return {0, Vec3::Right};
    return {2 * std::atan2(length, std::abs(w)) * Degrees, v / length};
}

float Angle(Quat a, Quat b)
{
    const float dot = std::abs(Dot(a, b));
    // Turns below about 0.16 degrees count as none; this also keeps acos from a dot product
    // rounded above 1.
    return dot > 0.999999f ? 0 : 2 * std::acos(dot) * Degrees;
}

Quat SlerpUnclamped(Quat a, Quat b, float t)
{
    float dot = Dot(a, b);
    if (dot < 0) {
        b = -b;
        dot = -dot;
    }
    float aPart = 1 - t, bPart = t;
    // Nearer than this the sine approaches zero, so plain weights are used and normalising
    // corrects the length.
    if (dot < 0.9995f) {
        const float angle = std::acos(dot);
        const float scale = 1 / std::sin(angle);
        aPart = std::sin(angle * aPart) * scale;
        bPart = std::sin(angle * bPart) * scale;
    }
    return Quat{a.x * aPart + b.x * bPart, a.y * aPart + b.y * bPart, a.z * aPart + b.z * bPart,
        a.w * aPart + b.w * bPart}
        .Normalized();
}

Quat Lerp(Quat a, Quat b, float t)
{
    // Negates a's weight instead of b, which goes the short way just as well.
    const float bPart = Clamp01(t), aPart = Dot(a, b) < 0 ? bPart - 1 : 1 - bPart;
    return Quat{a.x * aPart + b.x * bPart, a.y * aPart + b.y * bPart, a.z * aPart + b.z * bPart,
        a.w * aPart + b.w * bPart}
        .Normalized();
}

Quat RotateToward(Quat current, Quat target, float maxDegrees)
{
    const float degrees = Angle(current, target);
    // A turn of 90 degrees with at most 30 allowed goes a third of the way. An angle of 0 returns
    // the target before the division, as long as maxDegrees isn't negative.
    return degrees <= maxDegrees ? target : SlerpUnclamped(current, target, maxDegrees / degrees);
}

} // namespace engine
