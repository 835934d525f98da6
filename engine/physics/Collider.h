#pragma once
#include "engine/core/Transform.h"
#include "engine/maths/Bounds.h"
#include "engine/physics/PhysicsMaterial.h"
#include "engine/physics/shapes/Shape.h"

namespace engine {

class Mesh;
class Rigidbody;
struct Body;
struct Solid;

/// A solid part of a body, or of the level when there is no body on its object or above. A trigger isn't
/// solid but tells who is inside.
class Collider : public Component
{
public:
    static constexpr bool isBehaviour = false;

    Collider();
    ~Collider() override;

    bool IsTrigger() const { return isTrigger; }
    void IsTrigger(bool value);
    PhysicsMaterial* Material() const { return material; }
    void Material(PhysicsMaterial* value) { material = value; }

    /// The nearest body on its object or above; none for level geometry.
    Rigidbody* Body() const;

    /// The box along the world's axes around it. Also on inactive colliders and in templates, as below.
    struct Bounds Bounds() const;
    /// The point itself when inside; for a hollow mesh the closest point of its bounds.
    Vec3 ClosestPoint(Vec3 point) const;
    /// Where it is and how large, with all scale in it.
    Shape WorldShape() const;

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

    /// For physics itself: what it knows of the collider.
    struct Known
    {
        engine::Body* body = nullptr;
        Shape shape; ///< In the body's own axes, or in the world's without one.
        std::unique_ptr<Solid> solid;
        int treePlace = -1;
        bool isPlaced = false;  ///< Active, and all of the above holds.
        bool isChanged = false; ///< Waits to be looked at.
        bool isInIgnoredPair = false;
    };
    mutable Known known;

protected:
    /// Its own form in the axes of its object.
    virtual Shape Form(Vec3 scale) const = 0;
    /// The form is another from now on.
    void Reshape();
    /// Takes a new place or size.
    template<class Value>
    void Measure(Value& field, Value value);
    Rigidbody* FindBody() const;

private:
    friend class Poses;

    bool isTrigger = false;
    Ref<PhysicsMaterial> material;

    DESCRIBE(
        Collider, Component, (isTrigger, material), ((void(bool))IsTrigger, (void(PhysicsMaterial*))Material))
};

/// A box along the axes of its object.
class BoxCollider : public Collider
{
public:
    Vec3 Centre() const { return centre; }
    void Centre(Vec3 value);
    Vec3 Size() const { return size; }
    void Size(Vec3 value);

private:
    Shape Form(Vec3 scale) const override;

    Vec3 centre, size{1, 1, 1};

    DESCRIBE(BoxCollider, Collider, (centre, size), ((void(Vec3))Centre, (void(Vec3))Size))
};

/// A ball; an uneven scale doesn't dent it, the largest side counts.
class SphereCollider : public Collider
{
public:
    Vec3 Centre() const { return centre; }
    void Centre(Vec3 value);
    float Radius() const { return radius; }
    void Radius(float value);

private:
    Shape Form(Vec3 scale) const override;

    Vec3 centre;
    float radius = 0.5f;

    DESCRIBE(SphereCollider, Collider, (centre, radius), ((void(Vec3))Centre, (void(float))Radius))
};

/// A rod with round ends.
class CapsuleCollider : public Collider
{
public:
    enum class Axis
    {
        X,
        Y,
        Z
    };

    Vec3 Centre() const { return centre; }
    void Centre(Vec3 value);
    float Radius() const { return radius; }
    void Radius(float value);
    /// From end to end, the round parts included.
    float Height() const { return height; }
    void Height(float value);
    Axis Direction() const { return direction; }
    void Direction(Axis value);

private:
    Shape Form(Vec3 scale) const override;

    Vec3 centre;
    float radius = 0.5f, height = 2;
    Axis direction = Axis::Y;

    DESCRIBE(CapsuleCollider, Collider, (centre, radius, height, direction),
        ((void(Vec3))Centre, (void(float))Radius, (void(float))Height))
};
DESCRIBE_ENUM(CapsuleCollider::Axis, X, Y, Z)

/// Takes its form from a mesh: hollow for level geometry and kinematic bodies, or the convex hull around it.
class MeshCollider : public Collider
{
public:
    /// That of the object's mesh holder unless another one is set.
    Mesh* SharedMesh() const;
    void SharedMesh(Mesh* value);
    bool Convex() const { return convex; }
    void Convex(bool value);

private:
    Shape Form(Vec3 scale) const override;

    Ref<Mesh> mesh;
    bool convex = false;
    mutable std::shared_ptr<const class CollisionMesh> made;
    mutable bool hasWarned = false;

    DESCRIBE(MeshCollider, Collider, (mesh, convex), ((void(Mesh*))SharedMesh, (void(bool))Convex))
};

}
