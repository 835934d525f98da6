#pragma once
#include "framework/values/NumberStack.h"
#include "framework/values/StoredNumbers.h"
#include "game/Game.h"
#include "game/missions/objectives/GameEntityFinder.h"

namespace engine {
class Collider;
}

namespace game {

class GameEntity;

/// A sphere as large as its own scale, outside of which a sensor doesn't look.
class SenseGameEntityDetectArea : public Component
{
public:
    float Radius() const { return transform->WorldScale().x; }
    void Radius(float value);
    bool Contains(const Bounds& bounds) const;

    void OnDrawGuides(bool isPicked) override;

private:
    DESCRIBE(SenseGameEntityDetectArea, Component, (), ((void(float))Radius))
};

/// Knows which props are near something, measured from collider to collider.
class SenseGameEntity : public Component
{
public:
    /// How near one prop is.
    struct DistanceInfo
    {
        Ref<GameEntity> gameEntity;
        Ref<Collider> closestCollider; ///< The prop's; none if it has none.
        float sqrDistance = std::numeric_limits<float>::max();
        Vec3 closestPointOnSelf, closestPointOnTarget;

        float Distance() const { return std::sqrt(sqrDistance); }
        Vec3 DirToTarget() const { return (closestPointOnTarget - closestPointOnSelf).Normalized(); }
        bool IsFixed() const; ///< As furniture is, which a grab tears loose.
    };

    Ref<SceneObject> sourceSceneObject; ///< Whose colliders count; none: its own.
    Ref<SenseGameEntityDetectArea> detectArea;
    float maxSenseDistance = 1;
    NumberScaler maxSenseDistanceScaler;
    /// What the card needs is sensed from so far, if that is farther; any loose thing, while he is steered.
    float neededSenseDistance = 0;
    bool onlyPlaceables = true;
    bool onlyPickableColliders = false;
    bool finderEnabled = false;
    GameEntityFinder finder;
    /// They keep their nearest prop, if they are as near to it.
    std::vector<Ref<SenseGameEntity>> friendSensors;
    Ref<FloatBehaviour> syncMaxSenseDistance;
    bool logInfo = false;

    /// The preferred one first, then the nearest; as of this frame. What was destroyed since reads as none.
    const std::vector<DistanceInfo>& NearbyDistanceInfos() const { return nearbyDistanceInfos; }
    const DistanceInfo* NearestDistanceInfo() const
    {
        return isNoneMeant || nearbyDistanceInfos.empty() ? nullptr : &nearbyDistanceInfos[0];
    }
    GameEntity* NearestEntity() const
    {
        return NearestDistanceInfo() ? NearestDistanceInfo()->gameEntity.Get() : nullptr;
    }
    bool IsGameEntityNearby(const GameEntity* gameEntity) const;
    float Reach() const { return maxSenseDistance * maxSenseDistanceScaler.Value(); }
    GameEntity* PreferedGameEntity() const { return preferedGameEntity; }
    void PreferedGameEntity(GameEntity* value);
    /// It is sensed however far it is.
    void SoughtGameEntity(GameEntity* value);
    /// Who steers at a loose thing may mean one that lies beyond his reach.
    void LooksAfar(bool value) { looksAfar = value; }
    /// Whatever lies there, none counts as the nearest.
    void IsNoneMeant(bool value) { isNoneMeant = value; }
    SceneObject* SourceSceneObject() const { return sourceSceneObject ? sourceSceneObject.Get() : object; }
    void SourceSceneObject(SceneObject* value) { sourceSceneObject = value; }

    void OnFrame() override;
    void OnDisable() override { nearbyDistanceInfos.clear(); }

private:
    bool Accepts(GameEntity& gameEntity);
    bool IsLeftToFriend(const DistanceInfo& info) const;

    std::vector<DistanceInfo> nearbyDistanceInfos;
    Ref<GameEntity> preferedGameEntity, soughtGameEntity;
    bool isNoneMeant = false, looksAfar = false;

    DESCRIBE(SenseGameEntity, Component,
        (sourceSceneObject, detectArea, maxSenseDistance, maxSenseDistanceScaler, neededSenseDistance,
            onlyPlaceables, onlyPickableColliders, finderEnabled, finder, friendSensors, syncMaxSenseDistance,
            logInfo),
        ((void(SceneObject*))SourceSceneObject, NearestEntity, (void(GameEntity*))PreferedGameEntity))
};

}
