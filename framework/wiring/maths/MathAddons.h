// Angles, rotations and forces beyond the engine's maths.
#pragma once
#include "framework/Framework.h"

namespace framework::MathAddons {

inline constexpr float TwoPI = 2 * Pi;
inline constexpr float HalfPI = Pi / 2;

/// How far a value is from a to b, also beyond them. Between equal ends it lies endlessly far to one side.
constexpr float InverseLerpUnclamped(float a, float b, float value)
{
    return a != b ? (value - a) / (b - a) : value > a ? Unlimited : -Unlimited;
}

/// A point of the curve that is drawn toward the control point on its way.
constexpr Vec3 BezierQuadratic(Vec3 from, Vec3 to, Vec3 control, float t)
{
    return from * ((1 - t) * (1 - t)) + control * (2 * t * (1 - t)) + to * (t * t);
}

/// What a spring of strength k does to a body that lies dx beyond its rest, so that it comes back without
/// swinging.
template<class Value>
Value GetCriticalDampingAcceleration(float k, Value dx, Value velocity, float mass = 1)
{
    return (velocity * (-2 * std::sqrt(k)) - dx * k) * (1 / mass);
}
/// The same spring, swinging the more the higher the intensity, 0 to 1.
template<class Value>
Value GetUnderdampedAcceleration(float k, Value dx, Value velocity, float intensity)
{
    return velocity * (-2 * std::sqrt(k) * (1 - Clamp01(intensity))) - dx * k;
}
/// What air leaves of a velocity.
template<class Value>
Value DragVelocity(Value velocity, float drag, float seconds)
{
    return velocity * (1 / (1 + std::max(drag, 0.0f) * seconds));
}

/// The same angle from −half a circle to half a circle.
inline float FormatAngle(float angle, float circle)
{
    const float rest = std::fmod(angle, circle);
    return std::abs(rest) > circle / 2 ? rest - std::copysign(circle, rest) : rest;
}
inline float FormatAngleInDegree(float angle) { return FormatAngle(angle, 360); }
inline float FormatAngleInRadian(float angle) { return FormatAngle(angle, TwoPI); }
/// The short way between two angles in radians.
inline float DeltaRadian(float current, float target)
{
    return DeltaAngle(current * Degrees, target * Degrees) * Radians;
}

/// The turn between two rotations, as the first one sees it.
constexpr Quat QuaternionFromToRotation(Quat from, Quat to) { return from.Inverse() * to; }
/// How fast a body turns, in radians per second about the world's axes, that goes the short way in the given
/// time.
Vec3 GetAngularVelocityFromTo(Quat from, Quat to, float seconds);
Quat RotateByAngularVelocity(Quat current, Vec3 velocity, float seconds);
/// The rotation amid some that lie near each other.
Quat AverageQuaternions(std::span<const Quat> rotations);
/// Turns softly to a target, without overshoot, in about smoothTime. The caller keeps the angular velocity,
/// in radians per second about the body's own axes; the greatest speed is in degrees.
Quat SmoothDampQuaternion(Vec3& velocity, Quat current, Quat target, float smoothTime,
    float maxSpeed = Unlimited, float seconds = Time::Delta());

float GetYawAngleFromRotation(Quat rotation);
float GetPitchAngleFromRotation(Quat rotation);
float GetRollAngleFromRotation(Quat rotation);
Quat RotationFromYawPitchRoll(float yaw, float pitch, float roll);

}
