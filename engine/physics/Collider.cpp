/*
 * Gives physics the shapes of colliders. Form applies sizes and scale but leaves out the
 * transform's place and rotation, which WorldShape adds. A changed size doesn't make a new shape
 * at once: it queues the collider with Poses, which it leaves again when it is disabled or
 * destroyed.
 */
#include "engine/physics/Collider.h"
#include "engine/meshes/MeshHolder.h"
#include "engine/physics/Rigidbody.h"
#include "engine/physics/collision/Pairs.h"
#include "engine/physics/dynamics/Poses.h"
#include "engine/physics/shapes/CollisionMesh.h"
#include "engine/physics/shapes/Solid.h"

namespace engine {

Collider::Collider() { transform->Watch(true); }

// Remove is also called on disabling and in OnDestroy, so it has to bear a collider that has
// already left.
Collider::~Collider() { Poses::Remove(*this); }

void Collider::OnEnable() { Poses::QueueUpdate(*this); }
void Collider::OnDisable() { Poses::Remove(*this); }

void Collider::OnDestroy()
{
    Poses::Remove(*this);
    Pairs::EraseIgnored(*this);
}

// A disabled collider needs no update now, since OnEnable queues it with whatever sizes it has by
// then.
void Collider::Reshape()
{
    if (EnabledAndActive())
        Poses::QueueUpdate(*this);
}

// Refuses NaN and infinity and keeps the old value, so they don't get into the shapes.
template<class Value>
void Collider::Measure(Value& field, Value value)
{
    if (!IsFinite(value)) {
        Log::Warning(object, "a place or size that is not finite was refused");
        return;
    }
    field = value;
    Reshape();
}

void Collider::IsTrigger(bool value)
{
    if (std::exchange(isTrigger, value) != value)
        Reshape();
}

// Starts at the collider's own object and goes up, so the nearest body wins. Bodies already marked
// as gone are passed over.
Rigidbody* Collider::FindBody() const
{
    for (const SceneObject* above = object; above; above = above->Parent())
        for (Component* component : above->Components())
            if (auto* body = component->As<Rigidbody>(); body && !body->State().isGone)
                return body;
    return nullptr;
}

Rigidbody* Collider::Body() const
{
    // The known body holds only while no change is waiting. A moved transform may mean another
    // parent, so then the tree is searched.
    if (known.isPlaced && !known.isChanged && Transform::Moved().empty())
        return known.body ? &known.body->owner : nullptr;
    return FindBody();
}

Shape Collider::WorldShape() const
{
    // The known shape is relative to its body if there is one, else it is in the world already.
    if (known.isPlaced) {
        Shape shape = known.shape;
        if (const engine::Body* body = known.body) {
            shape.position = body->position + body->rotation * shape.position;
            shape.rotation = body->rotation * shape.rotation;
        }
        return shape;
    }
    Shape shape = Form(transform->WorldScale());
    shape.position = transform->Position() + transform->Rotation() * shape.position;
    shape.rotation = transform->Rotation() * shape.rotation;
    if (const Rigidbody* body = FindBody()) {
        // A body's own pose can differ from its transform's. The shape is taken back into the
        // transform's space and put out again from the body's pose: with the transform at 5, the
        // body at 5.2 and no rotation, a shape at 6 lands at 6.2.
        const Quat back = body->transform->Rotation().Inverse();
        shape.position =
            body->Position() + body->Rotation() * (back * (shape.position - body->transform->Position()));
        shape.rotation = body->Rotation() * (back * shape.rotation);
    }
    return shape;
}

void BoxCollider::Centre(Vec3 value) { Measure(centre, value); }
void BoxCollider::Size(Vec3 value) { Measure(size, value); }

Shape BoxCollider::Form(Vec3 scale) const { return Shape::Box(Scale(centre, scale), Scale(size, scale)); }

void SphereCollider::Centre(Vec3 value) { Measure(centre, value); }
void SphereCollider::Radius(float value) { Measure(radius, value); }

static float Largest(float a, float b) { return std::max(std::abs(a), std::abs(b)); }

Shape SphereCollider::Form(Vec3 scale) const
{
    // A sphere can't be stretched, so the largest scale counts, without its sign: 0.5 at (1,-3,2)
    // gives 1.5.
    return Shape::Sphere(Scale(centre, scale), radius * Largest(Largest(scale.x, scale.y), scale.z));
}

void CapsuleCollider::Centre(Vec3 value) { Measure(centre, value); }
void CapsuleCollider::Radius(float value) { Measure(radius, value); }
void CapsuleCollider::Height(float value) { Measure(height, value); }

void CapsuleCollider::Direction(Axis value)
{
    direction = value;
    Reshape();
}

Shape CapsuleCollider::Form(Vec3 scale) const
{
    const int along = static_cast<int>(direction);
    // Picks the two axes across the capsule. Along Y, which is 1, they are 2 and 0, Z and X. The
    // larger scale wins, as the section must stay round.
    const float thickness = radius * Largest(scale[(along + 1) % 3], scale[(along + 2) % 3]);
    const Quat turn = direction == Axis::Y ? Quat()
        : direction == Axis::X             ? Quat::AngleAxis(90, Vec3::Forward)
                                           : Quat::AngleAxis(90, Vec3::Right);
    return Shape::Capsule(Scale(centre, scale), thickness, height * scale[along], turn);
}

// A mesh set here goes before the one that the object's holder shows.
Mesh* MeshCollider::SharedMesh() const
{
    if (mesh)
        return mesh;
    const MeshHolder* holder = Get<MeshHolder>();
    return holder ? holder->SharedMesh() : nullptr;
}

void MeshCollider::SharedMesh(Mesh* value)
{
    mesh = value;
    Reshape();
}

void MeshCollider::Convex(bool value)
{
    if (std::exchange(convex, value) != value)
        Reshape();
}

Shape MeshCollider::Form(Vec3 scale) const
{
    const Mesh* source = SharedMesh();
    made = source ? CollisionMesh::Of(*source) : nullptr;
    // Without triangles the collider still needs some shape, so it gets an empty hull.
    if (!made || made->TriangleCount() == 0) {
        static const HullData nothing;
        return Shape::Hull(nothing, {}, {}, scale);
    }
    const Rigidbody* body = FindBody();
    // Only a body that forces move needs a hull. Triggers and kinematic bodies may stay hollow.
    const bool mustBeConvex = body && !body->Kinematic() && !IsTrigger();
    // The flag is set only when the other conditions hold, so each collider warns once, at the
    // first shape that needs it.
    if (mustBeConvex && !convex && !std::exchange(hasWarned, true))
        Log::Warning(object, "a hollow mesh can't move freely: the hull around it is used");
    return convex || mustBeConvex ? Shape::Hull(made->Hull(), {}, {}, scale)
                                  : Shape::Mesh(*made, {}, {}, scale);
}

}
