/*
 * Casts from the main camera through its own position on the screen, on enabling and on each
 * frame, and publishes the prop it meets. Detect drives it all: FindThing casts and, if need be,
 * searches around the line, Accepted filters, and DetectedGameEntity raises the event on a change.
 */
#include "game/entities/sensing/GameEntityScreenPointDetector.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/DebugLines.h"

namespace game {

constexpr float reach = 100;

static Ray LineOfSight(const Camera& camera, const Transform& point)
{
    // The way through the screen gives the ray that passes through the point; its depth is
    // dropped, so things in front of and behind it are found alike.
    return camera.ScreenRay(camera.WorldToScreen(point.Position()).XY());
}

/// And not the house itself.
static bool IsThing(const Hit& hit)
{
    return hit.collider && (GameEntity::GetFrom(hit.collider) || hit.collider->Body());
}

void GameEntityScreenPointDetector::DetectedGameEntity(GameEntity* value)
{
    if (Same(detectedGameEntity, Ref(value)))
        return;
    // Stored before the event, so listeners that ask the detector already get the new prop.
    detectedGameEntity = value;
    onGameEntityChanged.Raise(value);
}

void GameEntityScreenPointDetector::SetPositionByScreenPoint(Vec2 screenPoint)
{
    constexpr float depth = 3;
    if (const Camera* camera = Camera::Main())
        transform->Position(camera->ScreenToWorld({screenPoint.x, screenPoint.y, depth}));
}

GameEntity* GameEntityScreenPointDetector::Accepted(const Hit& hit) const
{
    GameEntity* entity = GameEntity::GetFrom(hit.collider);
    return entity && (!onlyPlaceables || entity->IsPlaceable()) ? entity : nullptr;
}

void GameEntityScreenPointDetector::Detect()
{
    const Hit hit = FindThing(layerMask);
    DetectedGameEntity(Accepted(hit));
    // The bystanders cost a second cast, made just when neither a prop nor another thing was
    // found.
    refusesSomething =
        !detectedGameEntity && (IsThing(hit) || (bystanders.bits != 0 && IsThing(FindThing(bystanders))));
    hitEntityCollider = detectedGameEntity ? hit.collider : nullptr;
    if (logInfo)
        Log::Info(this, "DetectedGameEntity = {0}", detectedGameEntity);
}

void GameEntityScreenPointDetector::OnDrawGuides(bool isPicked)
{
    if (isPicked)
        DebugLines::FillSphere(transform->Position(), sphereCastRadius, Color::Green.WithAlpha(0.3f));
}

Hit GameEntityScreenPointDetector::FindThing(LayerMask mask) const
{
    const Hit hit = Cast(mask);
    if (hit && logInfo)
        Log::Info(this, "Hit {0}", hit.collider);
    // The search ends at the distance of the wall or floor that was hit, so that things behind it
    // don't count.
    return nearbyRadius > 0 && !IsThing(hit) ? FindNearby(hit ? hit.distance : reach, mask) : hit;
}

Hit GameEntityScreenPointDetector::Cast(LayerMask mask) const
{
    const Camera* camera = Camera::Main();
    if (!camera)
        return {};
    const Ray ray = LineOfSight(*camera, *transform);
    return sphereCastRadius > 0
        ? Physics::SphereCast(ray.origin, sphereCastRadius, ray.direction, reach, {.mask = mask})
        : Physics::Raycast(ray.origin, ray.direction, reach, {.mask = mask});
}

Hit GameEntityScreenPointDetector::FindNearby(float length, LayerMask mask) const
{
    const Camera* camera = Camera::Main();
    if (!camera)
        return {};
    const Ray ray = LineOfSight(*camera, *transform);
    Hit nearest;
    // The gap is the distance from the line, and what isn't accepted pays nearbyRadius on top.
    // With 0.2, a prop at 0.15 scores 0.15 and beats a door at 0.05, which scores 0.25. The limit
    // of 0.4 leaves room for that surcharge.
    float leastGap = 2 * nearbyRadius;
    for (const Hit& hit :
        Physics::SphereCastAll(ray.origin, nearbyRadius, ray.direction, length, {.mask = mask}))
        if (const float gap =
                Cross(hit.point - ray.origin, ray.direction).Length() + (Accepted(hit) ? 0 : nearbyRadius);
            gap < leastGap && IsThing(hit))
        {
            nearest = hit;
            leastGap = gap;
        }
    return nearest;
}

}
