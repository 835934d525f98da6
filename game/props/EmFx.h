#pragma once
#include "framework/wiring/agents/Agent.h"
#include "game/common/effects/BoundsFx.h"
#include "game/props/EmFxDesign.h"

namespace engine {
class Material;
}

namespace game {

class GameEntity;
class Player;

/// Particles that wrap a prop or the player and show how it feels: stars, hearts, sweat, snores.
class EmFx : public BoundsFx, public IAgent<GameEntity>, public IAgent<Player>
{
public:
    enum class SyncMode
    {
        Full = 0,                  ///< Fitted in every frame.
        MinimalAndSelfPosition = 1 ///< Fitted when the prop's size changes, and kept at its centre: for rays.
    };
    using ParticleVisibility = EmFxParticleVisibility;

    SyncMode syncMode = SyncMode::Full;
    Ref<Material> defaultParticleMaterial, topParticleMaterial;
    bool inheritEntityColor = false; ///< Heeded when it gets a prop.

    Ref<GameEntity> Actor(Of<GameEntity>) const override { return entityActor; }
    void Actor(Ref<GameEntity> value) override { SetEntityBoundsSource(value); }
    Ref<Player> Actor(Of<Player>) const override { return playerActor; }
    void Actor(Ref<Player> value) override { SetPlayerBoundsSource(value); }
    void SetEntityBoundsSource(GameEntity* entity);
    void SetPlayerBoundsSource(Player* player);
    void ClearBoundsSources() override;
    /// Has it fitted anew after this frame.
    void ClearLastActorScale() { lastActorScale = -1; }

    bool InheritEntityColor() const { return inheritEntityColor; }
    void InheritEntityColor(bool value) { inheritEntityColor = value; }
    void SetColorByMyEntity();
    void SetParticleVisibility(ParticleVisibility visibility);
    Material* GetParticleMaterialByVisibility(ParticleVisibility visibility) const;
    static int GetLayerByVisibility(ParticleVisibility visibility)
    {
        return visibility == ParticleVisibility::TopUi ? 5 : 0;
    }

    void OnAfterFrame() override;

private:
    Ref<GameEntity> entityActor;
    Ref<Player> playerActor;
    float lastActorScale = -1;

    DESCRIBE(EmFx, BoundsFx, (syncMode, defaultParticleMaterial, topParticleMaterial, inheritEntityColor),
        (SetEntityBoundsSource, SetPlayerBoundsSource, ClearLastActorScale, (void(bool))InheritEntityColor,
            SetColorByMyEntity, SetParticleVisibility))
};
DESCRIBE_ENUM(EmFx::SyncMode, Full, MinimalAndSelfPosition)

}
