#include "game/props/sensing/SenseGameEntityScreenDirSelector.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/DebugLines.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/stories/play/CardNeeds.h"

namespace game {

float SenseGameEntityScreenDirSelector::DirAngleDistanceScaler::GetSqrDistanceScale(float angle) const
{
    return angle > dirAngleRange.max
        ? largerAngleSqrDistanceScale
        : sqrDistanceScaleByDirAngleProgress.Evaluate(dirAngleRange.InverseLerp(angle));
}

void SenseGameEntityScreenDirSelector::SelectedGameEntity(GameEntity* value) { selectedGameEntity = value; }

void SenseGameEntityScreenDirSelector::Refuse(GameEntity& thing)
{
    constexpr float memory = 8;
    std::erase_if(refused, [](const auto& entry) { return !entry.first || entry.second < Time::Now(); });
    refused.emplace_back(&thing, Time::Now() + memory);
}

bool SenseGameEntityScreenDirSelector::HasRefused(const GameEntity* thing) const
{
    return std::ranges::any_of(
        refused, [thing](const auto& entry) { return entry.first == thing && entry.second > Time::Now(); });
}

bool SenseGameEntityScreenDirSelector::MeansTheSame()
{
    constexpr float away = 100;
    if (!senseGameEntity || minTurnToSelectAnew <= 0)
        return false;
    const auto& near = senseGameEntity->NearbyDistanceInfos();
    const auto selected = std::ranges::find_if(
        near, [this](const auto& info) { return info.gameEntity && info.gameEntity == selectedGameEntity; });
    if (selected == near.end())
        return false;
    const float turn = Angle(dirInput, selectDir);
    if (turn >= minTurnToSelectAnew && Time::Now() - pushTime < selectAnewDelay * 1.5f)
        return false;
    if (turn < (selected->Distance() < distanceToKeep ? away : minTurnToSelectAnew))
        lastSelectDirTime = Time::Now();
    return Time::Now() - lastSelectDirTime < selectAnewDelay;
}

static bool LiesOn(GameEntity* thing, GameEntity* ground)
{
    constexpr float gap = 0.1f;
    const Bounds box = thing->GetCachedBoundsSafely(), below = ground->GetCachedBoundsSafely();
    const Vec3 middle = box.center;
    return std::abs(box.Min().y - below.Max().y) < gap && middle.x > below.Min().x &&
        middle.x < below.Max().x && middle.z > below.Min().z && middle.z < below.Max().z;
}

// Who steers at the stool below what the card is about doesn't mean the stool.
void SenseGameEntityScreenDirSelector::SelectGameEntity()
{
    if (!MeansTheSame())
        SelectAnew();
    if (!selectedGameEntity)
        return;
    for (const SenseGameEntity::DistanceInfo& info : senseGameEntity->NearbyDistanceInfos())
        if (info.gameEntity && IsNeededForCard(info) && LiesOn(info.gameEntity, selectedGameEntity))
            selectedGameEntity = info.gameEntity;
}

void SenseGameEntityScreenDirSelector::SelectAnew()
{
    selectedGameEntity = nullptr;
    selectDir = dirInput;
    lastSelectDirTime = Time::Now();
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

float SenseGameEntityScreenDirSelector::AngleTo(Vec3 target, Vec3 centre, const Camera& camera) const
{
    const bool usesKeys = HasFeature(InputMethodDetector::CurrentInput(), InputMethodFeature::UseKeyboard);
    const auto off = [tolerance = usesKeys ? keysDirAngle : 0](
                         float angle) { return std::max(angle - tolerance, 0.0f); };
    const float onScreen =
        off(Angle((camera.WorldToScreen(target) - camera.WorldToScreen(centre)).XY(), dirInput));
    return worldDirInput == Vec3::Zero
        ? onScreen
        : std::min(onScreen, off(Angle(target - centre, worldDirInput)) + worldDirAngleOffset);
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
                Log::Info(this, "Center point is inside bounds of {0}. Set maxDirAngle to {1}",
                    info.gameEntity, maxAngle);
        }
    }
    if ((camera.WorldToScreen(target) - camera.WorldToScreen(centre)).XY() == Vec2::Zero)
        return Unlimited;
    if (logInfo)
        DebugLines::Line(centre, target);
    float angle = AngleTo(target, centre, camera);
    if (otherCenterWaypoint)
        angle = std::min(
            angle, AngleTo(target, otherCenterWaypoint->Position(), camera) + otherCenterDirAngleOffset);
    if (info.gameEntity == senseGameEntity->PreferedGameEntity())
        angle += preferedEntityDirAngleOffset;
    const float weighed = IsNeededForCard(info)
        ? std::min(info.Distance(), neededEntityMaxDistance) - neededEntityDistanceBonus
        : info.Distance() + (info.IsFixed() ? fixedEntityDistanceOffset : 0);
    const float distance = std::max(weighed + distanceOffset, 0.01f);
    const bool isPicked = info.gameEntity->PlayerInteractions().HasPicked();
    return distance * distance * dirAngleDistanceScaler.GetSqrDistanceScale(Clamp(angle, 0, maxAngle)) *
        (isPicked ? pickedEntitySqrDistanceScale : 1) *
        (HasRefused(info.gameEntity) ? refusedEntitySqrDistanceScale : 1);
}

}
