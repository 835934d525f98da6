/*
 * Fits a particle effect to the bounds of a prop or a player and sets its colour, material and
 * layer. The setters hand the bounds to the base class and clear the last scale, and OnAfterFrame
 * then does the fitting. The component below them spawns such an effect from a design and passes
 * its own target on to it, whether the target is set before or after the start.
 */
#include "game/props/EmFx.h"
#include "engine/rendering/Material.h"
#include "engine/rendering/particles/ParticleRenderer.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityScaler.h"
#include "game/hashtags/looks/LightHashtagFunc.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"

namespace game {

void EmFx::SetEntityBoundsSource(GameEntity* entity)
{
    // Stored first, because SetColorByMyEntity reads the colour from it.
    entityActor = entity;
    SetPhysicsBoundsSource(entity ? &entity->PhysicsInfo() : nullptr, entity);
    SetRenderBoundsSource(entity ? &entity->RendererBoundsInfo() : nullptr, entity);
    if (inheritEntityColor)
        SetColorByMyEntity();
    ClearLastActorScale();
}

void EmFx::SetPlayerBoundsSource(Player* player)
{
    playerActor = player;
    SetPhysicsBoundsSource(player && player->Body() ? player->Body()->object : nullptr);
    ClearLastActorScale();
}

void EmFx::ClearBoundsSources()
{
    BoundsFx::ClearBoundsSources();
    entityActor = nullptr;
    playerActor = nullptr;
}

void EmFx::SetColorByMyEntity()
{
    // Only the prop's first part gives the colour. Without that part or its material the effect
    // keeps the colour it has.
    const ObjectRenderPartsInfo::Part main =
        entityActor ? entityActor->RenderPartsInfo()->GetPartAt(0) : nullptr;
    if (main && main->SharedMaterial())
        SetColor(LightHashtagFunc::CalculateTotalColorOfMaterial(main->SharedMaterial()));
}

void EmFx::SetParticleVisibility(ParticleVisibility visibility)
{
    for (ParticleSystem* particles : ChildParticles()) {
        if (ParticleRenderer* renderer = particles->Get<ParticleRenderer>())
            renderer->SharedMaterial(GetParticleMaterialByVisibility(visibility));
        particles->object->Layer(GetLayerByVisibility(visibility));
    }
}

Material* EmFx::GetParticleMaterialByVisibility(ParticleVisibility visibility) const
{
    // TopUi gets the default material too and differs only by its layer, 5 instead of 0.
    return visibility == ParticleVisibility::Top ? topParticleMaterial : defaultParticleMaterial;
}

void EmFx::OnAfterFrame()
{
    if (syncMode == SyncMode::Full)
        return SyncFxs(false);
    const float scale = entityActor ? entityActor->Scaler().GetUniformScale() : 1;
    // Stores the new scale and compares the old one. After ClearLastActorScale that is -1 against,
    // say, 1, so it is fitted once; in the next frame 1 meets 1 and nothing is done. Without a
    // prop the scale is 1 throughout.
    if (std::exchange(lastActorScale, scale) != scale)
        SyncFxs(true);
    // Bounds with a diagonal below 0.00001 count as none, and the effect stays where it was.
    if (const Bounds bounds = GetTargetBounds(); bounds.Size().LengthSquared() >= 1e-10f)
        transform->Position(bounds.center);
}

/// Toolbox: Plays one design of an effect on a prop, the player or any other object.
class EmFxDesignFx : public Component, public IAgent<GameEntity>, public IAgent<Player>
{
public:
    // Shared by both agent roles: setting a prop replaces a player, and each getter looks for its
    // component on it anew.
    Ref<SceneObject> target;
    EmFxDesign fxDesign;

    Ref<GameEntity> Actor(Of<GameEntity>) const override
    {
        return target ? target->Get<GameEntity>() : nullptr;
    }
    void Actor(Ref<GameEntity> value) override { SetTargetByComponent(value); }
    Ref<Player> Actor(Of<Player>) const override { return target ? target->Get<Player>() : nullptr; }
    void Actor(Ref<Player> value) override { SetTargetByComponent(value); }
    void SetTargetByComponent(Component* component)
    {
        target = component ? component->object : nullptr;
        SetTargetToEmFx();
    }

    void Play()
    {
        // While an effect is held, a second call does nothing; Stop or OnDisable makes room for a
        // new one.
        if (emFx)
            return;
        emFx = fxDesign.Spawn();
        if (!emFx)
            return Log::Warning(this, "Failed to spawn EmFx");
        emFx->object->SetParent(object);
        // Needed here because a target that was set before Play had no effect to go to yet.
        SetTargetToEmFx();
    }
    void SetTargetToEmFx()
    {
        if (!emFx)
            return;
        // An object that is both player and prop is treated as a player. One that is neither gives
        // only its physics bounds.
        if (!target)
            emFx->ClearBoundsSources();
        else if (Player* player = target->Get<Player>())
            emFx->SetPlayerBoundsSource(player);
        else if (GameEntity* entity = target->Get<GameEntity>())
            emFx->SetEntityBoundsSource(entity);
        else
            emFx->SetPhysicsBoundsSource(target);
    }
    /// What is in the air lives on.
    void Stop()
    {
        if (EmFx* playing = std::exchange(emFx, nullptr))
            playing->StopAndDestroy();
    }

    void OnDisable() override
    {
        // Unlike Stop, this destroys the effect's object outright, with the particles still in the
        // air.
        if (EmFx* playing = std::exchange(emFx, nullptr))
            Destroy(playing->object);
    }

private:
    Ref<EmFx> emFx;

    DESCRIBE(EmFxDesignFx, Component, (target, fxDesign), (SetTargetByComponent, Play, SetTargetToEmFx, Stop))
};

}
