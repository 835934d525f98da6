/*
 * Listens to the contacts of its own object and of other rigidbodies, and raises onCollisionEnter
 * for those that pass a chain of tests. OnStart picks the bodies, puts a CollisionEventsInvoker on
 * each and subscribes OnContactEnter to it, so contacts from there and from its own object end in
 * the same method. That method measures the speed, then asks the two IsWanted overloads about the
 * object and the material.
 */
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "game/common/physics/CollisionEventsInvoker.h"
#include "game/entities/GameEntity.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

/// Toolbox: Tells scenes when a prop, or the bodies above it, hit something that meets all the conditions
/// that are on.
class CollisionEventTrigger : public Component
{
public:
    BoundEvent<> onCollisionEnter;
    float minRelativeVelocityToCheck = 0;
    bool checkByTag = false;
    std::string targetTag;
    bool checkByEntityMerchandise = false;
    Ref<Merchandise> targetMerchandise;
    bool checkByLayer = false;
    LayerMask validLayerMask;
    bool checkByExcludeMaterial = false;
    Ref<PhysicsMaterial> targetExcludePhysicalMaterial;
    bool checkByTargetMaterials = false;
    std::vector<Ref<PhysicsMaterial>> targetPhysicalMaterials;
    bool getRigidbodyFromEntity = true; ///< Else those on its object and above.
    bool logInfo = false;

    // For whoever wonders why it does nothing.
    Ref<GameEntity> CurrentCollisionEntity() const { return currentCollisionEntity; }
    const std::vector<Ref<CollisionEventsInvoker>>& RigidbodyCollisionInvokers() const
    {
        return rigidbodyCollisionInvokers;
    }
    int InvokedTimes() const { return invokedTimes; }
    float CurrentRelativeVelocity() const { return currentRelativeVelocity; }

    void OnStart() override
    {
        if (logInfo)
            Log::Info(this, "initialize start");
        // The bodies are gathered once, here, so a later change of getRigidbodyFromEntity or of
        // the entity's bodies is not followed. Its own object is left out, since its contacts
        // reach OnContactEnter directly and would otherwise count twice.
        for (Rigidbody* body : getRigidbodyFromEntity ? EntityBodies() : BodiesAbove())
            if (body && body->object != object) {
                rigidbodyCollisionInvokers.push_back(body->object->GetOrAdd<CollisionEventsInvoker>());
                rigidbodyCollisionInvokers.back()->CollisionEntered.Add(
                    this, &CollisionEventTrigger::OnContactEnter);
            }
    }
    void OnContactEnter(const Contact& contact) override
    {
        if (!contact.other)
            return;
        // Stored before the conditions are tested, so CurrentRelativeVelocity also shows contacts
        // that were refused.
        const float speed = currentRelativeVelocity = contact.relativeVelocity.Length();
        if (logInfo)
            Log::Info(this,
                "OnContactEnter\ngameObjName={0}\ncollision relativeVelocity={1}\ncollision "
                "layer={2}\ncollider's physical mateiral={3}",
                contact.other->Name(), speed, contact.other->object->Layer(), Ref(contact.other->Material()));
        // A speed equal to the minimum passes: with a minimum of 2, a contact at 1.9 stops here
        // and one at 2 goes on to the conditions.
        if (speed < minRelativeVelocityToCheck || !IsWanted(*contact.other->object) ||
            !IsWanted(contact.other->Material()))
            return;
        if (logInfo)
            Log::Info(this, "Valid Collision Enter");
        onCollisionEnter.Raise();
        ++invokedTimes;
    }

private:
    std::vector<Ref<Rigidbody>> EntityBodies() const
    {
        if (logInfo)
            Log::Info(this, "Get rigidbodys from entity");
        GameEntity* entity = GetAbove<GameEntity>();
        if (!entity)
            return {};
        if (logInfo)
            Log::Info(this, "entity found\n{0}rigid count={1}", entity->Name(),
                entity->PhysicsInfo().Rigidbodies().size());
        return entity->PhysicsInfo().Rigidbodies();
    }
    std::vector<Ref<Rigidbody>> BodiesAbove() const
    {
        std::vector<Ref<Rigidbody>> bodies;
        // Starts with its own object, whose body OnStart then skips.
        for (const SceneObject* above = object; above; above = above->Parent())
            bodies.push_back(above->Get<Rigidbody>());
        return bodies;
    }
    bool IsWanted(const SceneObject& other)
    {
        // With checkByTag on and no targetTag, everything is refused rather than accepted.
        if (checkByTag && (targetTag.empty() || !other.HasTag(targetTag)))
            return false;
        if (checkByLayer && !validLayerMask.Has(other.Layer()))
            return false;
        if (!checkByEntityMerchandise)
            return true;
        // Written only when the merchandise is checked and the tag and layer have passed, so the
        // getter may still show the entity of an earlier contact. It becomes null when the object
        // belongs to no entity.
        currentCollisionEntity = other.GetAbove<GameEntity>();
        // An unset targetMerchandise matches nothing, not even an entity that has none.
        return targetMerchandise && currentCollisionEntity &&
            currentCollisionEntity->Merchandise() == targetMerchandise;
    }
    bool IsWanted(const PhysicsMaterial* material) const
    {
        // Exclusion comes first, so a material named in both settings is refused.
        if (checkByExcludeMaterial && material == targetExcludePhysicalMaterial)
            return false;
        // With checkByTargetMaterials on, an empty list lets nothing through.
        return !checkByTargetMaterials ||
            std::ranges::count(targetPhysicalMaterials, material, &Ref<PhysicsMaterial>::Get) > 0;
    }

    Ref<GameEntity> currentCollisionEntity;
    std::vector<Ref<CollisionEventsInvoker>> rigidbodyCollisionInvokers;
    int invokedTimes = 0;
    float currentRelativeVelocity = 0;

    DESCRIBE(CollisionEventTrigger, Component,
        (onCollisionEnter, minRelativeVelocityToCheck, checkByTag, targetTag, checkByEntityMerchandise,
            targetMerchandise, checkByLayer, validLayerMask, checkByExcludeMaterial,
            targetExcludePhysicalMaterial, checkByTargetMaterials, targetPhysicalMaterials,
            getRigidbodyFromEntity, logInfo),
        (CurrentCollisionEntity, RigidbodyCollisionInvokers, InvokedTimes, CurrentRelativeVelocity))
};

}
