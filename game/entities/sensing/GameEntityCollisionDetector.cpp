/*
 * Listens to the bodies of its actor through a CollisionEventsInvoker on each body's object, and
 * raises CollisionDetected for contacts that pass Judge. Enabling, disabling and a change of actor
 * all go through SetCollisionSourceEntity, which drops the old relays before it takes new ones.
 */
#include "game/entities/sensing/GameEntityCollisionDetector.h"
#include "engine/physics/Contact.h"
#include "game/common/physics/CollisionEventsInvoker.h"

namespace game {

GameEntityCollisionDetectorSettings* GameEntityCollisionDetector::Settings()
{
    if (!settings && !ownSettings)
        ownSettings = Create<GameEntityCollisionDetectorSettings>();
    return settings ? settings : ownSettings;
}

void GameEntityCollisionDetector::OnDestroy()
{
    // Assigned settings are left alone; just the set made by Settings() belongs to this detector.
    if (ownSettings)
        DestroyNow(ownSettings);
}

void GameEntityCollisionDetector::OnActorChanged(Ref<GameEntity> previous)
{
    AgentBehaviour::OnActorChanged(previous);
    // While disabled nothing is listened to; OnEnable takes up whatever actor is there by then.
    if (EnabledAndActive())
        SetCollisionSourceEntity(Actor());
}

void GameEntityCollisionDetector::SetCollisionSourceEntity(GameEntity* entity)
{
    // The bodies are gathered once per prop, here, until the source changes.
    if (Same(collisionSourceEntity, Ref(entity)))
        return;
    for (const Ref<CollisionEventsInvoker>& relay : std::exchange(collisionEventsInvokers, {}))
        if (relay)
            relay->CollisionEntered.Remove(this, &GameEntityCollisionDetector::Judge);
    collisionSourceEntity = entity;
    if (!entity)
        return;
    for (const Ref<Rigidbody>& body : entity->PhysicsInfo().Rigidbodies())
        if (body)
            collisionEventsInvokers.emplace_back(body->object->GetOrAdd<CollisionEventsInvoker>())
                ->CollisionEntered.Add(this, &GameEntityCollisionDetector::Judge);
}

void GameEntityCollisionDetector::Judge(const Contact& collision)
{
    // A speed equal to the minimum counts: with 0.3, 0.3 passes and 0.29 doesn't.
    const float speed = collision.relativeVelocity.Length();
    if (!collision.otherObject || !Settings()->collisionMask.Has(collision.otherObject->Layer()) ||
        speed < Settings()->minCollisionSpeed)
        return;
    if (logInfo)
        Log::Info(this,
            "Valid collision detected: collider = {0}, relative velocity = {1:f2} (mag = {2:f2}), "
            "impulse = {3:f2}",
            collision.other, collision.relativeVelocity, speed, collision.impulse.Length());
    CollisionDetected.Raise(collision);
}

}
