/*
 * Watches the scale of its actor while enabled and raises an event when it differs.
 */
#pragma once
#include "framework/wiring/agents/Agent.h"
#include "game/entities/GameEntity.h"

namespace game {

/// Tells when its prop has got another size.
class GameEntityScaleEventTrigger : public AgentBehaviour<GameEntity>
{
public:
    float updateInterval = 0; ///< Seconds between two looks; 0: every frame.
    BoundEvent<> onScaleChanged;

    float UpdateInterval() const { return updateInterval; }
    // Negative values become 0, which means every frame. A running routine uses the new value from
    // its next wait on.
    void UpdateInterval(float value) { updateInterval = std::max(value, 0.0f); }
    // Without a prop this is One, so gaining or losing a prop of another scale counts as a change.
    Vec3 MyEntityScale() const;

    void OnEnable() override;
    void OnDisable() override { StopRoutines(); }

private:
    Routine Watch();

    Vec3 lastScale = Vec3::One;

    DESCRIBE(GameEntityScaleEventTrigger, AgentBehaviour<GameEntity>, (updateInterval, onScaleChanged),
        ((void(float))UpdateInterval))
};

}
