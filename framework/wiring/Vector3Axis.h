/*
 * Turns a designer's choice of axis and sign into a direction, or into one component of a vector
 * that is read or written by index. The numbers of the enum double as that index, so the static
 * helpers check the range before they touch the vector.
 */
#pragma once
#include "framework/Framework.h"

namespace framework {

/// One of the three axes, forwards or backwards, as designers choose it.
class Vector3Axis
{
public:
    enum class AxisTypes
    {
        X = 0,
        Y = 1,
        Z = 2
    };

    AxisTypes axis = AxisTypes::X;
    bool invert = false;

    Vector3Axis() = default;
    Vector3Axis(AxisTypes axis, bool invert = false) : axis(axis), invert(invert) {}

    Vec3 AxisVector() const
    {
        // Whatever is neither X nor Y ends up as Forward here, whereas GetAxisValue gives 0 for a
        // value outside the enum.
        const Vec3 vector = axis == AxisTypes::X ? Vec3::Right
            : axis == AxisTypes::Y               ? Vec3::Up
                                                 : Vec3::Forward;
        return invert ? -vector : vector;
    }
    /// The same as the transform sees it, in the world.
    Vec3 GetAxisVectorFrom(const Transform* transform) const
    {
        return transform ? transform->DirectionToWorld(AxisVector()) : AxisVector();
    }

    float GetAxisValue(Vec3 vector) const { return GetAxisValue(vector, axis, invert); }
    static float GetAxisValue(Vec3 vector, AxisTypes axis, bool invert)
    {
        // With Y and invert on, (1, 5, 2) gives -5.
        return !IsAxis(axis) ? 0 : invert ? -vector[int(axis)] : vector[int(axis)];
    }
    // Knows nothing of invert: a value that was read inverted must be negated before it is written
    // back. An axis out of range leaves the vector as it was.
    static void SetAxisValue(Vec3& vector, AxisTypes axis, float value)
    {
        if (IsAxis(axis))
            vector[int(axis)] = value;
    }

    DESCRIBE(Vector3Axis, void, (axis, invert))

private:
    static bool IsAxis(AxisTypes axis) { return axis >= AxisTypes::X && axis <= AxisTypes::Z; }
};
DESCRIBE_ENUM(Vector3Axis::AxisTypes, X, Y, Z)

}
