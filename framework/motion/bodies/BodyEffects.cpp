// Small parts around rigid bodies.
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "framework/Framework.h"

namespace framework {

/// Toolbox: Throws the pieces of something apart.
class PhysicalExploder : public Component
{
public:
    Ref<Transform> explosionWaypoint; ///< Its own place, if there is none.
    Vec3 offset;                      ///< From there.
    float explosionRadius = 10;
    std::vector<Ref<Rigidbody>> allDebris; ///< All bodies below it, if none are named.
    bool enableDebrisGravity = true;
    bool enableColliders = true; ///< The pieces touch nothing until the delay is over.
    float enableCollidersDelay = 0;
    float explosionForce = 10;
    Vec3 randomForce, randomTorque; ///< At most so much along each axis.
    PushMode forceMode = PushMode::Impulse;
    bool explodeOnAwake = false;

    Vec3 ExplosionPosition() const
    {
        // The offset is in the waypoint's own space, so it turns along with it.
        return (explosionWaypoint ? explosionWaypoint.Get() : transform)->PointToWorld(offset);
    }
    void GetDebrisInChildren()
    {
        const std::vector<Rigidbody*> found = GetAllBelow<Rigidbody>(true);
        allDebris.assign(found.begin(), found.end());
    }
    void Explode()
    {
        // Throw appends the colliders of each piece, so without this a second explosion would list
        // them twice.
        allDebrisColliders.clear();
        for (const Ref<Rigidbody>& piece : allDebris)
            if (piece)
                Throw(*piece);
        // Without the flag the colliders keep whatever state they have; they are switched neither
        // off nor on.
        if (!enableColliders)
            return;
        SwitchColliders(false);
        // The method is given as text, so whoever renames EnableDebrisColliders must change it
        // here too. With a delay of 0 the colliders are on again before this call ends.
        if (enableCollidersDelay > 0)
            CallLater("EnableDebrisColliders", enableCollidersDelay);
        else
            EnableDebrisColliders();
    }
    void EnableDebrisColliders() { SwitchColliders(true); }

    void OnAuthored() override { GetDebrisInChildren(); }
    void OnEnable() override
    {
        // Every enabling sets it off, not just the first.
        if (explodeOnAwake)
            Explode();
    }

private:
    void Throw(Rigidbody& piece)
    {
        // Gravity is only ever turned on here. Without the flag a piece keeps its own setting.
        if (enableDebrisGravity)
            piece.UseGravity(true);
        // Must come before the pushes, because forces don't move a kinematic body.
        piece.Kinematic(false);
        piece.AddExplosion(explosionForce, ExplosionPosition(), explosionRadius, forceMode);
        if (!(randomForce == Vec3::Zero))
            piece.AddForce(RandomWithin(randomForce), forceMode);
        if (!(randomTorque == Vec3::Zero))
            piece.AddTorque(RandomWithin(randomTorque), forceMode);
        for (Collider* collider : piece.GetAllBelow<Collider>(true))
            allDebrisColliders.push_back(collider);
    }
    // Draws each axis on its own: a bound of (2, 0, 4) gives x from -2 to 2, y of 0 and z from -4
    // to 4. The bound is a copy, so the field it came from stays as it is.
    static Vec3 RandomWithin(Vec3 bound)
    {
        for (int axis = 0; axis < 3; ++axis)
            bound[axis] *= Random::Range(-1.0f, 1.0f);
        return bound;
    }
    void SwitchColliders(bool value)
    {
        // A collider may have gone while the delay ran, so each one is checked.
        for (const Ref<Collider>& collider : allDebrisColliders)
            if (collider)
                collider->Enabled(value);
    }

    std::vector<Ref<Collider>> allDebrisColliders;

    DESCRIBE(PhysicalExploder, Component,
        (explosionWaypoint, offset, explosionRadius, allDebris, enableDebrisGravity, enableColliders,
            enableCollidersDelay, explosionForce, randomForce, randomTorque, forceMode, explodeOnAwake),
        (Explode, EnableDebrisColliders, GetDebrisInChildren, ExplosionPosition))
};

/// Toolbox: Says once where the weight of the body beside it lies.
class ResetCenterOfMass : public Component
{
public:
    Vec3 centerOfMass;

    void OnStart() override
    {
        if (const Ref<Rigidbody> body = Get<Rigidbody>())
            body->CentreOfMass(centerOfMass);
        // Removes this component and not its object, whether or not a body was found.
        Destroy(this);
    }

    DESCRIBE(ResetCenterOfMass, Component, (centerOfMass))
};

/// Toolbox: Lets two groups of colliders pass through each other while it is enabled.
class IgnoreCollision : public Component
{
public:
    std::vector<Ref<Collider>> colliders; ///< Those beside it, if none are named.
    std::vector<Ref<Collider>> otherColliders;

    // Goes through every pair: 2 colliders and 3 others make 6. If either list is empty nothing
    // happens. Both lists should be the same at disabling as at enabling, or pairs that have left
    // them go on ignoring each other.
    void CollisionIgnored(bool value)
    {
        for (const Ref<Collider>& one : colliders)
            for (const Ref<Collider>& other : otherColliders)
                if (one && other)
                    Physics::IgnorePair(one, other, value);
    }

    void OnAuthored() override
    {
        // Colliders that were named are kept. The other group isn't filled here and has to be
        // named.
        if (!colliders.empty())
            return;
        const std::vector<Collider*> found = GetAll<Collider>();
        colliders.assign(found.begin(), found.end());
    }
    void OnEnable() override { CollisionIgnored(true); }
    void OnDisable() override { CollisionIgnored(false); }

private:
    DESCRIBE(IgnoreCollision, Component, (colliders, otherColliders), (CollisionIgnored))
};

}
