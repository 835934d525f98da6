/*
 * Picks the entity whose squared distance, multiplied by a penalty for its angle off the input
 * direction, is smallest. SelectGameEntity walks the sensor's nearby infos and asks Score about
 * those with an entity; Score measures the angle on the screen and lets the scaler turn it into
 * the penalty. The selection is rebuilt from nothing on each call.
 */
#include "game/props/sensing/SenseGameEntityScreenDirSelector.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/DebugLines.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/entities/GameEntity.h"

namespace game {

float SenseGameEntityScreenDirSelector::DirAngleDistanceScaler::GetSqrDistanceScale(float angle) const
{
    // With the default range 15 to 90 and curve 1 to 25, an angle of 90 gives 25, like five times
    // the distance, and 91 gives 999999.
    return angle > dirAngleRange.max
        ? largerAngleSqrDistanceScale
        : sqrDistanceScaleByDirAngleProgress.Evaluate(dirAngleRange.InverseLerp(angle));
}

void SenseGameEntityScreenDirSelector::SelectedGameEntity(GameEntity* value) { selectedGameEntity = value; }

void SenseGameEntityScreenDirSelector::SelectGameEntity()
{
    // Cleared before the checks, so weak input leaves nothing selected.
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
        Log::Info(this, "Selected ({0}) from {1} infos.", selectedGameEntity,
            senseGameEntity->NearbyDistanceInfos().size());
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
        // The depth is taken from the bounds themselves, so only the camera's x and y decide.
        if (seen.Contains(Vec3{point.x, point.y, seen.center.z})) {
            maxAngle = maxDirAngleIfCenterInsideTargetBounds;
            if (logInfo)
                Log::Info(this, "Center point is inside bounds of {0}. Set maxDirAngle to {1}",
                    info.gameEntity, maxAngle);
        }
    }
    const Vec2 way = (camera.WorldToScreen(target) - camera.WorldToScreen(centre)).XY();
    if (way == Vec2::Zero)
        return Unlimited;
    if (logInfo)
        DebugLines::Line(centre, target);
    float angle = Angle(way, dirInput);
    if (info.gameEntity == senseGameEntity->PreferedGameEntity())
        angle += preferedEntityDirAngleOffset;
    // An angle of 3 with an offset of -5 becomes 0; 150 with a cap of 90 becomes 90, which is
    // still on the curve by default.
    return info.sqrDistance * dirAngleDistanceScaler.GetSqrDistanceScale(Clamp(angle, 0, maxAngle));
}

}
