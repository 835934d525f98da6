/*
 * Puts a solid's shape into a pose and grows the bounds around it on each side by the contact
 * margins of two solids plus the slack.
 */
#include "engine/physics/shapes/Solid.h"
#include "engine/core/SceneObject.h"
#include "engine/physics/Collider.h"

namespace engine {

Solid::Solid(Collider& collider, Body* body, const Shape& shape)
    : shape(shape), collider(&collider), body(body), layer(collider.object->Layer())
{}

void Solid::Place(Vec3 position, Quat rotation, float newSlack)
{
    shape.position = position;
    shape.rotation = rotation;
    slack = newSlack;
    bounds = shape.Bounds();
    bounds.extents += Vec3::One * (2 * margin + slack); // The margin reaches farther at corners.
}

}
