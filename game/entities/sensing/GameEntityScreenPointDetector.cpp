#include "game/entities/sensing/GameEntityScreenPointDetector.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/DebugLines.h"

namespace game {

void GameEntityScreenPointDetector::DetectedGameEntity(GameEntity* value)
{
    if (Same(detectedGameEntity, Ref(value)))
        return;
    detectedGameEntity = value;
    onGameEntityChanged.Raise(value);
}

void GameEntityScreenPointDetector::SetPositionByScreenPoint(Vec2 screenPoint)
{
    constexpr float depth = 3;
    if (const Camera* camera = Camera::Main())
        transform->Position(camera->ScreenToWorld({screenPoint.x, screenPoint.y, depth}));
}

void GameEntityScreenPointDetector::Detect()
{
    const Hit hit = Cast();
    if (hit && logInfo)
        Log::Info(this, "Hit {0}", hit.collider);
    GameEntity* entity = GameEntity::GetFrom(hit.collider);
    DetectedGameEntity(entity && (!onlyPlaceables || entity->IsPlaceable()) ? entity : nullptr);
    hitEntityCollider = detectedGameEntity ? hit.collider : nullptr;
    if (logInfo)
        Log::Info(this, "DetectedGameEntity = {0}", detectedGameEntity);
}

void GameEntityScreenPointDetector::OnDrawGuides(bool isPicked)
{
    if (isPicked)
        DebugLines::FillSphere(transform->Position(), sphereCastRadius, Color::Green.WithAlpha(0.3f));
}

Hit GameEntityScreenPointDetector::Cast() const
{
    constexpr float reach = 100;
    const Camera* camera = Camera::Main();
    if (!camera)
        return {};
    const Ray ray = camera->ScreenRay(camera->WorldToScreen(transform->Position()).XY());
    return sphereCastRadius > 0
        ? Physics::SphereCast(ray.origin, sphereCastRadius, ray.direction, reach, {.mask = layerMask})
        : Physics::Raycast(ray.origin, ray.direction, reach, {.mask = layerMask});
}

}
