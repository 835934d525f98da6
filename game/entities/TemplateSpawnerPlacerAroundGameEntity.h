#pragma once
#include "framework/motion/spawning/TemplateSpawnerCompanion.h"
#include "framework/values/Ranges.h"
#include "framework/wiring/agents/Agent.h"
#include "game/entities/GameEntity.h"

namespace game {

/// Stands each copy that a spawner makes somewhere on the surface of a prop.
class TemplateSpawnerPlacerAroundGameEntity : public AgentBehaviour<GameEntity, TemplateSpawnerCompanion>
{
public:
    ClampRangeFloat randomBoundsPointPitchRange{{-90, 90}}; ///< Degrees; below 0 is the upper half.
    float checkSphereRadius = 0;                            ///< The room that a copy needs; 0: none.
    float checkSphereOffsetAlongNormal = 0.2f;
    int maxCheckSphereTimes = 10;
    LayerMask checkSphereLayerMask{~0u};
    float offsetAlongNormal = 0;
    bool constraintToMyEntity = true; ///< The copy moves with the prop.
    bool logInfo = false;

    float OffsetAlongNormal() const { return offsetAlongNormal; }
    void OffsetAlongNormal(float value) { offsetAlongNormal = value; }
    void PlaceRandomly(Transform* target);

    void OnDrawGuides(bool isPicked) override;

private:
    struct Spot
    {
        Vec3 point, normal;
        Transform* follow;
    };

    void OnSpawned(TemplateSpawner* spawner, SceneObject* instance) override;
    Spot FindSpot(GameEntity& entity) const;
    std::optional<Spot> RandomSpot(GameEntity& entity, const Bounds& bounds) const;

    DESCRIBE(TemplateSpawnerPlacerAroundGameEntity, AgentBehaviour,
        (randomBoundsPointPitchRange, checkSphereRadius, checkSphereOffsetAlongNormal, maxCheckSphereTimes,
            checkSphereLayerMask, offsetAlongNormal, constraintToMyEntity, logInfo),
        ((void(float))OffsetAlongNormal, PlaceRandomly))
};

}
