#pragma once
#include "game/entities/GameEntity.h"

namespace game {

/// Finds the prop that lies under its own point, as the main camera sees it.
class GameEntityScreenPointDetector : public Component
{
public:
    LayerMask layerMask{~0u};
    LayerMask bystanders{0};       ///< What it looks past, but refuses where nothing else is there.
    float sphereCastRadius = 0.1f; ///< 0 casts a ray.
    float nearbyRadius = 0; ///< Where only the room is hit, what lies so near the line is meant, best a prop.
    bool onlyPlaceables = false;
    GameEntityEvent onGameEntityChanged; ///< Also with none.
    bool logInfo = false;

    GameEntity* DetectedGameEntity() const { return detectedGameEntity; }
    void DetectedGameEntity(GameEntity* value);
    /// Whether something else lies there: a fixture, a toy of the room, a door or somebody.
    bool RefusesSomething() const { return refusesSomething; }
    Collider* HitEntityCollider() const { return hitEntityCollider; }
    void HitEntityCollider(Collider* value) { hitEntityCollider = value; }

    void SetPositionByScreenPoint(Vec2 screenPoint);
    void ClearResult() { DetectedGameEntity(nullptr); }
    void Detect();

    void OnEnable() override { Detect(); }
    void OnFrame() override { Detect(); }
    void OnDrawGuides(bool isPicked) override;

private:
    Hit FindThing(LayerMask mask) const;
    Hit Cast(LayerMask mask) const;
    Hit FindNearby(float length, LayerMask mask) const;
    GameEntity* Accepted(const Hit& hit) const;

    Ref<GameEntity> detectedGameEntity;
    Ref<Collider> hitEntityCollider;
    bool refusesSomething = false;

    DESCRIBE(GameEntityScreenPointDetector, Component,
        (layerMask, bystanders, sphereCastRadius, nearbyRadius, onlyPlaceables, onGameEntityChanged, logInfo),
        (SetPositionByScreenPoint, ClearResult, (void(GameEntity*))DetectedGameEntity,
            (void(Collider*))HitEntityCollider))
};

}
