/*
 * Builds a Bullet collision shape for each solid and ties it to a collision object. Make picks the
 * library's shape by kind, so that it sticks out by Solid::margin beyond the engine's own shape.
 * Place moves both sides together, so they agree about where the solid is.
 */
#include "engine/physics/Solid.h"
#include "engine/core/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/CollisionMesh.h"
#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btCapsuleShape.h>
#include <BulletCollision/CollisionShapes/btConvexHullShape.h>
#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btSphereShape.h>

namespace engine {

namespace {

std::unique_ptr<btCollisionShape> MakeMesh(const Shape& shape)
{
    auto& mesh = static_cast<const CollisionMesh*>(shape.mesh)->ForBullet();
    // Points to the unscaled shape and copies no triangles, so the collision mesh has to outlive
    // it.
    auto scaled = std::make_unique<btScaledBvhTriangleMeshShape>(&mesh, ToBullet(shape.size));
    scaled->setMargin(Solid::margin);
    return scaled;
}

std::unique_ptr<btCollisionShape> MakeHull(const Shape& shape)
{
    auto hull = std::make_unique<btConvexHullShape>();
    for (Vec3 corner : shape.hull->corners)
        hull->addPoint(ToBullet(Scale(corner, shape.size)), false);
    hull->recalcLocalAabb();
    hull->setMargin(Solid::margin);
    return hull;
}

std::unique_ptr<btCollisionShape> Make(const Shape& shape)
{
    const float grown = shape.radius + Solid::margin;
    switch (shape.kind) {
    case Shape::Kind::Box: {
        // btBoxShape counts its margin as part of the half extents, so it is added here; a hull
        // gets it on top of its corners.
        auto box = std::make_unique<btBoxShape>(
            ToBullet(shape.size + Vec3{Solid::margin, Solid::margin, Solid::margin}));
        box->setMargin(Solid::margin);
        return box;
    }
    case Shape::Kind::Sphere:
        return std::make_unique<btSphereShape>(grown);
    case Shape::Kind::Capsule:
        // The library wants the distance between the centres of the two caps: a reach of 0.5 gives
        // 1.
        return std::make_unique<btCapsuleShape>(grown, 2 * shape.reach);
    case Shape::Kind::Hull:
        return MakeHull(shape);
    case Shape::Kind::Mesh:
        return MakeMesh(shape);
    }
    return nullptr;
}

}

Solid::Solid(Collider& collider, Body* body, const Shape& shape)
    : shape(shape), collider(&collider), body(body), form(Make(shape)), layer(collider.object->Layer())
{
    // The object keeps bare pointers to the form and to this solid, so both must stay in place
    // while it is in use.
    object.setCollisionShape(form.get());
    object.setUserPointer(this);
    object.setCollisionFlags(body ? 0 : btCollisionObject::CF_STATIC_OBJECT);
    // Asleep until something wakes it: TouchFinder::Near passes over pairs in which neither is
    // active.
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
