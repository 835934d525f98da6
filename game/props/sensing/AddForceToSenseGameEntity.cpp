/*
 * Each physics step pushes the bodies behind the sensor's nearby entries and notes who was reached
 * in two lists. The effects component reads those lists on its own physics steps and shows a hit
 * at random intervals while they hold something. The lists last until the next step or until the
 * pusher is disabled, so readers see the latest push.
 */
#include "game/props/sensing/AddForceToSenseGameEntity.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/DebugLines.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/wiring/Lists.h"

namespace game {

void AddForceToSenseGameEntity::OnPhysicsStep()
{
    ForgetTargets();
    // By place and by copy, as who is told of a push may switch the sensor off.
    for (size_t i = 0; senseGameEntity && i < senseGameEntity->NearbyDistanceInfos().size(); ++i) {
        const SenseGameEntity::DistanceInfo info = senseGameEntity->NearbyDistanceInfos()[i];
        Rigidbody* body = info.closestCollider ? info.closestCollider->Body() : nullptr;
        if (!body)
            continue;
        const Vec3 force = ForceOn(info);
        // Kinematic bodies get no force, yet they are still listed and their trigger is still
        // told.
        if (!body->Kinematic())
            body->AddForceAt(force, info.closestPointOnTarget, forceMode);
        // Both lists grow together, so one index means the same target in each.
        forceTargetDistanceInfos.push_back(info);
        forceTargetEntities.push_back(info.gameEntity);
        if (logInfo) {
            Log::Info(body, "Add force {0:f2} to {1}", force.Length(), *body);
            DebugLines::Line(forceCenterWaypoint ? forceCenterWaypoint->Position() : info.closestPointOnSelf,
                info.closestPointOnTarget, Color::Red);
        }
        if (AddForceToSenseGameEntityEventTrigger* trigger =
                body->Get<AddForceToSenseGameEntityEventTrigger>())
            trigger->OnForceAdded();
    }
}

Vec3 AddForceToSenseGameEntity::ForceOn(const SenseGameEntity::DistanceInfo& info) const
{
    const Vec3 direction = forceCenterWaypoint
        ? (info.closestPointOnTarget - forceCenterWaypoint->Position()).Normalized()
        : info.DirToTarget();
    const float scale = forceDistanceScaler.Value();
    // The far end of the range comes first, so nearness rises as distance falls: with both scalers
    // at 1 and the default ranges, distance 0.3 gives nearness 0.5 and force 3.
    const float nearness =
        InverseLerp(forceDistanceRange.max * scale, forceDistanceRange.min * scale, info.Distance());
    return direction * forceRange.Lerp(nearness) * forceScaler.Value();
}

void AddForceToSenseGameEntity::ForgetTargets()
{
    forceTargetDistanceInfos.clear();
    forceTargetEntities.clear();
}

TemplateSpawner* AddForceToSenseGameEntityHitFxs::FxSpawner() const { return Get<TemplateSpawner>(); }

void AddForceToSenseGameEntityHitFxs::OnPhysicsStep()
{
    if (!forceAdder || forceAdder->ForceTargetEntities().empty()) {
        // Makes the next push show its hit at once, whatever interval was drawn.
        lastFxTime = -Unlimited;
        return;
    }
    if (Time::Now() - lastFxTime < currentInterval)
        return;
    SpawnFx();
    lastFxTime = Time::Now();
    currentInterval = interval.RandomValue();
    // Raised even when no spawner was found, as SpawnFx then just returns.
    HitEntityFxSpawned.Raise(this, forceAdder->ForceTargetEntities());
}

void AddForceToSenseGameEntityHitFxs::SpawnFx()
{
    if (!FxSpawner())
        return;
    if (spawnAtHitPoint)
        transform->Position(GetRandomElement(forceAdder->ForceTargetDistanceInfos()).closestPointOnTarget);
    else
        transform->LocalPosition(defaultSpawnLocalPosition);
    FxSpawner()->Spawn();
}

}
