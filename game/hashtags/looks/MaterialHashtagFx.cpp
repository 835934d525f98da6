/*
 * Adds a temporary material hashtag to the actor's container and recolours its material frame by
 * frame. PlayFx sets up the material, the hashtag and the DoPlayFx routine; StopFxInstantly takes
 * them down again, and the routine calls it at its own end. StopFx merely raises hasStopped, which
 * the routine reads to leave the gradient and fade out.
 */
#include "game/hashtags/looks/MaterialHashtagFx.h"
#include "framework/wiring/Materials.h"
#include "framework/wiring/TransformOf.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/HashtagContainer.h"

namespace game {

void MaterialHashtagFx::PlayFxTo(EngineObject* target)
{
    if (GameEntity* entity = GameEntity::GetFrom(TransformOf(target))) {
        Actor(entity);
        PlayFx();
    }
}

void MaterialHashtagFx::PlayFx()
{
    if (!Actor() || !fxMaterial || !object->ActiveInHierarchy())
        return;
    // This raises hasStopped, so the flag must be lowered after it and before the new routine
    // starts.
    StopFxInstantly();
    // The routine paints a copy, so fxMaterial keeps its own colour. StopFxInstantly destroys the
    // copy.
    Material* material = Copy(fxMaterial.Get());
    playingMaterialHashtag =
        MaterialHashtag::Create(material, MaterialHashtag::TargetType::All, 0, changeMethod);
    playedOn = Actor()->HashtagContainer();
    playedOn->AddHashtag(playingMaterialHashtag);
    hasStopped = false;
    RestartRoutine("DoPlayFx", DoPlayFx(material));
}

void MaterialHashtagFx::StopFxInstantly()
{
    hasStopped = true;
    // Cleared first, so that a second call finds null and returns early.
    MaterialHashtag* played = std::exchange(playingMaterialHashtag, nullptr);
    if (!played)
        return;
    // Not the actor, which may be another by now.
    if (playedOn)
        playedOn->RemoveHashtag(played);
    Destroy(played->material);
    Destroy(played);
    StopRoutine("DoPlayFx");
}

void MaterialHashtagFx::OnActorChanged(Ref<GameEntity> previous)
{
    AgentBehaviour::OnActorChanged(previous);
    StopFxInstantly();
}

Routine MaterialHashtagFx::DoPlayFx(Ref<Material> material)
{
    do {
        float multiplier = colorMultiplier;
        float elapsed = 0;
        do {
            multiplier = colorMultiplier *
                (elapsed < colorMultiplierFadeInTime ? elapsed / colorMultiplierFadeInTime : 1);
            SetColorFallbackToMain(material, materialColorName,
                fxGradient.Evaluate(InverseLerp(0, fxTime, elapsed)) * multiplier);
            co_await NextFrame();
            elapsed += Time::Delta();
        } while (elapsed < fxTime && !hasStopped && material);

        // Fades from the last multiplier reached, so a stop during the fade-in doesn't flare up:
        // from 0.5 with a fade-out of 2 seconds, 1 second leaves 0.25.
        for (float faded = 0; faded < colorMultiplierFadeOutTime && material; faded += Time::Delta()) {
            const float left = multiplier * (1 - faded / colorMultiplierFadeOutTime);
            SetColorFallbackToMain(material, materialColorName, fxGradient.Evaluate(1) * left);
            co_await NextFrame();
        }
    } while (loop && !hasStopped && material);
    StopFxInstantly();
}

}
