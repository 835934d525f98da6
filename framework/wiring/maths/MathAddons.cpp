/*
 * Turns rotations into angular velocities and back, averages and damps them, and reads or builds
 * yaw, pitch and roll. The functions hold no state, so the caller of the damping carries the
 * velocity from call to call.
 */
#include "framework/wiring/maths/MathAddons.h"

namespace framework::MathAddons {

Vec3 GetAngularVelocityFromTo(Quat from, Quat to, float seconds)
{
    const Quat::AxisTurn turn = (to * from.Inverse()).ToAngleAxis();
    return turn.axis * (turn.degrees * Radians / seconds);
}

Quat RotateByAngularVelocity(Quat current, Vec3 velocity, float seconds)
{
    return Quat::Euler(velocity * (seconds * Degrees)) * current;
}

Quat AverageQuaternions(std::span<const Quat> rotations)
{
    if (rotations.empty())
        return {};
    Quat sum{0, 0, 0, 0};
    for (Quat q : rotations) {
        // A quaternion and its negative are the same rotation, so each is flipped to the side of
        // the sum; otherwise near rotations could cancel out.
        if (Dot(sum, q) <= 0)
            q = -q;
        sum = {sum.x + q.x, sum.y + q.y, sum.z + q.z, sum.w + q.w};
    }
    return Dot(sum, sum) > 1e-8f ? sum.Normalized() : rotations.front();
}

Quat SmoothDampQuaternion(
    Vec3& velocity, Quat current, Quat target, float smoothTime, float maxSpeed, float seconds)
{
    Quat offset = QuaternionFromToRotation(target, current);
    const float angle = Angle(Quat{}, offset);
    const DampStep step(smoothTime, seconds);
    const float reach = step.smoothTime * maxSpeed;
    // Cutting the offset limits the speed: with a smoothTime of 0.5 and 90 degrees per second
    // reach is 45, so an offset of 90 is halved.
    if (angle > reach)
        offset = Slerp(Quat{}, offset, reach / angle);
    step.Apply(GetAngularVelocityFromTo({}, offset, 1), velocity);
    const Quat next = current * Quat::Euler(velocity * (seconds * Degrees));
    // A step that turns further than the whole way left ends at the target, at rest.
    if (Angle(current, next) <= angle)
        return next;
    velocity = {};
    return target;
}

float GetYawAngleFromRotation(Quat q)
{
    return std::atan2(2 * (q.w * q.y - q.z * q.x), 1 - 2 * (q.y * q.y + q.z * q.z)) * Degrees;
}

float GetPitchAngleFromRotation(Quat q)
{
    return std::atan2(2 * (q.w * q.x - q.z * q.y), 1 - 2 * (q.x * q.x + q.z * q.z)) * Degrees;
}

float GetRollAngleFromRotation(Quat q)
{
    // Rounding can push the sine past 1, where asin gives NaN.
    return std::asin(Clamp(2 * (q.x * q.y + q.w * q.z), -1, 1)) * Degrees;
}

Quat RotationFromYawPitchRoll(float yaw, float pitch, float roll)
{
    return Quat::AngleAxis(yaw, Vec3::Up) * Quat::AngleAxis(pitch, Vec3::Right) *
        Quat::AngleAxis(roll, Vec3::Forward);
}

}
