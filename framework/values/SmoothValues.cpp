/*
 * Takes one damping step for each kind of smooth value, updating the velocity that the base class
 * keeps between steps.
 */
#include "framework/values/SmoothValues.h"

namespace framework {

float SmoothFloat::SmoothDampTo(float current, float target, float smoothTime, float seconds)
{
    // From 350 to 10 this goes up by 20 degrees through 360, not down by 340.
    if (valueType == ValueType::AngleInDegrees)
        return SmoothDampAngle(current, target, velocity, smoothTime, seconds, maxSpeed);
    return SmoothDamp(current, target, velocity, smoothTime, seconds, maxSpeed);
}

Vec3 SmoothVector3::SmoothDampTo(Vec3 current, Vec3 target, float smoothTime, float seconds)
{
    return SmoothDamp(current, target, velocity, smoothTime, seconds, maxSpeed);
}

Vec3 SmoothRotation::SmoothDampTo(Vec3 current, Vec3 target, float smoothTime, float seconds)
{
    // The step is made between quaternions, so the angles that come back may be written
    // differently from those put in. The speed limit goes before the seconds here, unlike in the
    // calls above.
    return MathAddons::SmoothDampQuaternion(
        velocity, Quat::Euler(current), Quat::Euler(target), smoothTime, maxSpeed, seconds)
        .Eulers();
}

}
