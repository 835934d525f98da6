/*
 * Takes a body's centre and inertia from its shapes, per kilogram so that a new mass needs no new
 * weighing, and brings in mass, rotation and frozen axes when the inverse inertia is asked for.
 */
#include "engine/physics/dynamics/Body.h"
#include "engine/physics/Rigidbody.h"
#include "engine/physics/shapes/MassValues.h"
#include "engine/physics/shapes/Shape.h"

namespace engine {

void Body::Weigh(std::span<const Shape> shapes)
{
    const MassValues values = MassValues::Of(shapes);
    centre = values.centre;
    innerRadius = values.innerRadius;
    isBall = shapes.size() == 1 && shapes[0].kind == Shape::Kind::Sphere;
    inertia = values.inertia;
    inverseInertia = inertia.Inverse();
    hadMass = true;
}

Symmetric Body::InverseInertia() const
{
    Symmetric inverse = inverseInertia.Turned(rotation) * (1 / (owner.Mass() * owner.InertiaScale()));
    const Freeze frozen = owner.Freeze();
    // Clearing the row and the column of a frozen axis keeps every torque from turning the body
    // about it.
    if ((frozen & Freeze::RotationX) != Freeze::None)
        inverse.xx = inverse.xy = inverse.xz = 0;
    if ((frozen & Freeze::RotationY) != Freeze::None)
        inverse.yy = inverse.xy = inverse.yz = 0;
    if ((frozen & Freeze::RotationZ) != Freeze::None)
        inverse.zz = inverse.xz = inverse.yz = 0;
    return inverse;
}

}
