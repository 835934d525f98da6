#include "engine/physics/shapes/Solid.h"
#include "engine/core/SceneObject.h"
#include "engine/physics/Collider.h"
#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btCapsuleShape.h>
#include <BulletCollision/CollisionShapes/btConvexHullShape.h>
#include <BulletCollision/CollisionShapes/btSphereShape.h>

namespace engine {

namespace {

std::unique_ptr<btCollisionShape> MakeHull(std::span<const Vec3> corners, Vec3 scale)
{
    auto hull = std::make_unique<btConvexHullShape>();
    for (Vec3 corner : corners)
        hull->addPoint(ToBullet(Scale(corner, scale)), false);
    hull->recalcLocalAabb();
    hull->setMargin(Solid::margin);
    return hull;
}

// The library only needs to know how far a mesh reaches.
std::unique_ptr<btCollisionShape> MakeMesh(const Shape& shape)
{
    const Bounds& bounds = shape.mesh->bounds;
    std::array<Vec3, 8> corners;
    for (int i = 0; i < 8; ++i)
        corners[i] = bounds.center +
            Scale(bounds.extents, {i & 1 ? 1.0f : -1.0f, i & 2 ? 1.0f : -1.0f, i & 4 ? 1.0f : -1.0f});
    return MakeHull(corners, shape.size);
}

std::unique_ptr<btCollisionShape> Make(const Shape& shape)
{
    const float grown = shape.radius + Solid::margin;
    switch (shape.kind) {
    case Shape::Kind::Box: {
        auto box = std::make_unique<btBoxShape>(
            ToBullet(shape.size + Vec3{Solid::margin, Solid::margin, Solid::margin}));
        box->setMargin(Solid::margin);
        return box;
    }
    case Shape::Kind::Sphere:
        return std::make_unique<btSphereShape>(grown);
    case Shape::Kind::Capsule:
        return std::make_unique<btCapsuleShape>(grown, 2 * shape.reach);
    case Shape::Kind::Hull:
        return MakeHull(shape.hull->corners, shape.size);
    case Shape::Kind::Mesh:
        return MakeMesh(shape);
    }
    return nullptr;
}

}

Solid::Solid(Collider& collider, Body* body, const Shape& shape)
    : shape(shape), collider(&collider), body(body), form(Make(shape)), layer(collider.object->Layer())
{
    object.setCollisionShape(form.get());
    object.setUserPointer(this);
    object.setCollisionFlags(body ? 0 : btCollisionObject::CF_STATIC_OBJECT);
    object.forceActivationState(ISLAND_SLEEPING);
}

Solid::~Solid() = default;

void Solid::Place(Vec3 position, Quat rotation)
{
    shape.position = position;
    shape.rotation = rotation;
    object.setWorldTransform(btTransform(ToBullet(rotation), ToBullet(position)));
}

}
