/*
 * Rebuilds each frame a sorted list of the active game entities near a source object. Each entity
 * passes a cheap test on cached boxes, then the finder and detect area, then a
 * collider-by-collider measurement, and last a comparison with friend sensors. The surviving
 * entries are sorted so that the first is what NearestEntity returns, unless none is meant. The
 * event trigger watches that result after the frame and reports changes.
 */
#include "game/props/sensing/SenseGameEntity.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/DebugLines.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/props/sensing/SenseGameEntityDataCache.h"
#include "game/stories/play/CardNeeds.h"

namespace game {

namespace {

using Data = SenseGameEntityDataCache::SceneObjectData;
using ColliderData = SenseGameEntityDataCache::ColliderData;
using DistanceInfo = SenseGameEntity::DistanceInfo;

/// No two points of the boxes are nearer.
float SqrGap(const Bounds& a, const Bounds& b)
{
    float sum = 0;
    for (int axis = 0; axis < 3; ++axis) {
        // Centres 3 apart with extents 1 and 0.5 leave a gap of 1.5; overlap along an axis counts
        // as 0.
        const float gap =
            std::max(std::abs(a.center[axis] - b.center[axis]) - a.extents[axis] - b.extents[axis], 0.0f);
        sum += gap * gap;
    }
    return sum;
}

/// One side of a measurement: a collider, or the point that stands for an object without any.
struct Side
{
    const ColliderData* data;
    Vec3 center;

    Vec3 RoughlyNearest(Vec3 point) const { return data ? data->bounds.ClosestPoint(point) : center; }
    Vec3 Nearest(Vec3 point) const { return data ? data->collider->ClosestPoint(point) : center; }
};

template<class Visit>
void EachSide(const Data& object, bool onlyPickable, const Visit& visit)
{
    // An object without colliders is measured as one point. One whose colliders are all filtered
    // out isn't visited at all, so Measure keeps its maximum distance.
    if (object.colliderDatas.empty())
        visit(Side{nullptr, object.positionForDistanceCalc});
    for (const ColliderData& data : object.colliderDatas)
        if (data.collider && (data.pickable || !onlyPickable))
            visit(Side{&data, data.bounds.center});
}

// Not the true closest pair: each side's point is the one nearest to the other's middle.
DistanceInfo Measure(const Data& source, const Data& target, bool onlyPickable)
{
    DistanceInfo best;
    EachSide(source, false, [&](const Side& a) {
        // The pickable filter applies only when the source side has a collider of its own.
        EachSide(target, onlyPickable && a.data, [&](const Side& b) {
            // Compares points on the boxes first, to spare the collider queries for pairs that
            // look no nearer than the best so far.
            if ((a.RoughlyNearest(b.center) - b.RoughlyNearest(a.center)).LengthSquared() >= best.sqrDistance)
                return;
            const Vec3 onSelf = a.Nearest(b.center), onTarget = b.Nearest(a.center);
            if (const float sqrDistance = (onSelf - onTarget).LengthSquared(); sqrDistance < best.sqrDistance)
                best = {{}, b.data ? b.data->collider : nullptr, sqrDistance, onSelf, onTarget};
        });
    });
    return best;
}

}

bool SenseGameEntity::DistanceInfo::IsFixed() const
{
    const Rigidbody* body = closestCollider ? closestCollider->Body() : nullptr;
    return body && body->Kinematic();
}

void SenseGameEntityDetectArea::Radius(float value)
{
    // A local scale of 2 under a doubling parent gives radius 4; asking for 6 then sets the local
    // scale to 3. A radius of 0 can't be divided by, so it stays 0.
    if (Radius() != 0)
        transform->LocalScale(Vec3::One * (value * transform->LocalScale().x / Radius()));
}

void SenseGameEntityDetectArea::OnDrawGuides(bool isPicked)
{
    if (isPicked)
        DebugLines::Sphere(transform->Position(), Radius(), Color::Green);
}

bool SenseGameEntityDetectArea::Contains(const Bounds& bounds) const
{
    // One point of the box inside the sphere is enough; the box needn't fit whole.
    const Vec3 middle = transform->Position();
    return (bounds.ClosestPoint(middle) - middle).LengthSquared() < Radius() * Radius();
}

bool SenseGameEntity::IsGameEntityNearby(const GameEntity* gameEntity) const
{
    return gameEntity && std::ranges::any_of(nearbyDistanceInfos, [&](const auto& info) {
        return info.gameEntity.Get() == gameEntity;
    });
}

void SenseGameEntity::PreferedGameEntity(GameEntity* value) { preferedGameEntity = value; }
void SenseGameEntity::SoughtGameEntity(GameEntity* value) { soughtGameEntity = value; }

void SenseGameEntity::OnFrame()
{
    nearbyDistanceInfos.clear();
    const float reach = Reach();
    const Data& source = SenseGameEntityDataCache::GetCacheDataFor(*SourceSceneObject());
    for (const Ref<GameEntity>& entity : GameEntityStorage::ActiveAll()) {
        if (!entity || (onlyPlaceables && !entity->IsPlaceable()))
            continue;
        const float farthest = entity == soughtGameEntity ? Unlimited : std::max(reach, neededSenseDistance);
        const Data& target = SenseGameEntityDataCache::GetCacheDataFor(*entity->object);
        if (SqrGap(source.bounds, target.bounds) >= farthest * farthest || !Accepts(*entity))
            continue;
        DistanceInfo info = Measure(source, target, onlyPickableColliders);
        info.gameEntity = entity;
        // With a reach of 1 and a needed distance of 3, a prop at 2 stays only if it is sought, is
        // loose while looksAfar is set, or is needed for the card; at 3 it is dropped unless
        // sought.
        const bool isTooFar = info.Distance() >= farthest ||
            (info.Distance() >= reach && entity != soughtGameEntity && !(looksAfar && !info.IsFixed()) &&
                !IsNeededForCard(info));
        if (isTooFar || IsLeftToFriend(info))
            continue;
        nearbyDistanceInfos.push_back(info);
        if (logInfo)
            DebugLines::Line(info.closestPointOnSelf, info.closestPointOnTarget);
    }
    // False sorts before true, so the preferred entity leads even when others are nearer.
    std::ranges::sort(nearbyDistanceInfos, {}, [this](const DistanceInfo& info) {
        return std::pair(info.gameEntity != preferedGameEntity, info.sqrDistance);
    });
    FloatBehaviour::Set(syncMaxSenseDistance, reach);
}

bool SenseGameEntity::Accepts(GameEntity& gameEntity)
{
    return (!finderEnabled || finder.IsGameEntityValid(&gameEntity)) &&
        (!detectArea || detectArea->Contains(gameEntity.PhysicsInfo().GetCachedColliderBounds(true)));
}

bool SenseGameEntity::IsLeftToFriend(const DistanceInfo& info) const
{
    // A tie goes to the friend. Only the first friend with this entity as its nearest decides,
    // judged by the list that friend last built.
    for (const Ref<SenseGameEntity>& other : friendSensors)
        if (other && other != this && other->NearestEntity() == info.gameEntity)
            return other->NearestDistanceInfo()->sqrDistance <= info.sqrDistance;
    return false;
}

/// Toolbox: Tells scenes when another prop has become the nearest to a sensor, or none.
class SenseGameEntityEventTrigger : public Component
{
public:
    Ref<SenseGameEntity> senseGameEntity;
    GameEntityEvent onNearestEntityChanged;

    GameEntity* NearestEntity() const { return nearestEntity; }

    void OnAfterFrame() override
    {
        const Ref<GameEntity> nearest = senseGameEntity ? senseGameEntity->NearestEntity() : nullptr;
        // The new entity is stored before the event is raised, so listeners that read
        // NearestEntity already get it.
        if (!Same(std::exchange(nearestEntity, nearest), nearest))
            onNearestEntityChanged.Raise(nearest);
    }

private:
    Ref<GameEntity> nearestEntity;

    DESCRIBE(
        SenseGameEntityEventTrigger, Component, (senseGameEntity, onNearestEntityChanged), (NearestEntity))
};

}
