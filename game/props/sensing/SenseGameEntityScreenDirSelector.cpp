#include "game/props/sensing/SenseGameEntityScreenDirSelector.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/DebugLines.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/entities/GameEntity.h"

namespace game {

float SenseGameEntityScreenDirSelector::DirAngleDistanceScaler::GetSqrDistanceScale(float angle) const
{
    return angle > dirAngleRange.max
        ? largerAngleSqrDistanceScale
        : sqrDistanceScaleByDirAngleProgress.Evaluate(dirAngleRange.InverseLerp(angle));
}

void SenseGameEntityScreenDirSelector::SelectedGameEntity(GameEntity* value) { selectedGameEntity = value; }

void SenseGameEntityScreenDirSelector::SelectGameEntity()
{
    selectedGameEntity = nullptr;
    const Camera* camera = Camera::Main();
    if (!senseGameEntity || !centerWaypoint || !camera || dirInput.Length() < minDirInputToSelectTarget)
        return;
    float best = Unlimited;
    for (const SenseGameEntity::DistanceInfo& info : senseGameEntity->NearbyDistanceInfos())
        if (const float score = info.gameEntity ? Score(info, *camera) : Unlimited; score < best) {
            best = score;
            selectedGameEntity = info.gameEntity;
        }
    if (logInfo)
        Log::Info(Strings::Format("Selected ({0}) from {1} infos.", selectedGameEntity,
                      senseGameEntity->NearbyDistanceInfos().size()),
            this);
}

float SenseGameEntityScreenDirSelector::Score(
    const SenseGameEntity::DistanceInfo& info, const Camera& camera) const
{
    const Vec3 centre = centerWaypoint->Position();
    Vec3 target = info.closestPointOnTarget;
    float maxAngle = 180;
    if (targetPositionType == TargetPositionType::BoundsCenter) {
        const Bounds bounds = info.gameEntity->PhysicsInfo().GetColliderBounds(true);
        target = bounds.center;
        const Bounds seen = BoundsUtility::WorldToLocal(bounds, camera.transform);
        const Vec3 point = camera.transform->PointToLocal(centre);
        if (seen.Contains(Vec3{point.x, point.y, seen.center.z})) {
            maxAngle = maxDirAngleIfCenterInsideTargetBounds;
            if (logInfo)
                Log::Info(Strings::Format("Center point is inside bounds of {0}. Set maxDirAngle to {1}",
                              info.gameEntity, maxAngle),
                    this);
        }
    }
    const Vec3 offset = camera.WorldToScreen(target) - camera.WorldToScreen(centre),
               way{offset.x, offset.y, 0};
    if (way == Vec3::Zero)
        return Unlimited;
    if (logInfo)
        DebugLines::Line(centre, target);
    const float bonus =
        info.gameEntity == senseGameEntity->PreferedGameEntity() ? preferedEntityDirAngleOffset : 0;
    const float angle = Clamp(Angle(way, Vec3{dirInput.x, dirInput.y, 0}) + bonus, 0, maxAngle);
    return info.sqrDistance * dirAngleDistanceScaler.GetSqrDistanceScale(angle);
}

}
