/*
 * Turns directions along the shortest arc. TurnAxis finds the axis, SlerpUnclamped turns about it
 * by a share of the whole angle, and RotateToward works out that share from a limit in degrees.
 * Vectors with almost no length have no direction, so they move in a straight line instead.
 */
#include "engine/maths/Vector.h"

namespace engine {

Vec3 TurnAxis(Vec3 from, Vec3 to)
{
    const Vec3 axis = Cross(from, to);
    // Nearly opposite directions leave too little of the axis to go by.
    if (Dot(from, to) > 0 || axis.LengthSquared() > 1e-8f)
        return axis.Normalized();
    // Any axis at a right angle will do. X gives none when from lies along X, and then Y does.
    const Vec3 across = Cross(from, Vec3::Right);
    return (across.LengthSquared() > 1e-6f ? across : Cross(from, Vec3::Up)).Normalized();
}

Vec3 SlerpUnclamped(Vec3 a, Vec3 b, float t)
{
    const float aLength = a.Length(), bLength = b.Length();
    if (aLength <= 1e-5f || bLength <= 1e-5f)
        return LerpUnclamped(a, b, t);
    const Vec3 from = a / aLength, to = b / bLength;
    const Vec3 axis = TurnAxis(from, to);
    // Near 0 and 180 degrees atan2 keeps the digits that acos would lose.
    const float turn = std::atan2(Cross(from, to).Length(), Dot(from, to)) * t;
    const Vec3 direction = from * std::cos(turn) + Cross(axis, from) * std::sin(turn);
    return direction * LerpUnclamped(aLength, bLength, t);
}

Vec3 RotateToward(Vec3 current, Vec3 target, float maxDegrees, float maxLengthStep)
{
    const float length = current.Length(), targetLength = target.Length();
    if (length <= 1e-5f || targetLength <= 1e-5f)
        return MoveToward(current, target, maxLengthStep);
    const Vec3 from = current / length, to = target / targetLength;
    const float degrees = std::atan2(Cross(from, to).Length(), Dot(from, to)) * Degrees;
    const Vec3 direction = degrees <= maxDegrees ? to : SlerpUnclamped(from, to, maxDegrees / degrees);
    return direction * MoveToward(length, targetLength, maxLengthStep);
}

} // namespace engine
