/*
 * Supplies the shared settings by which props act out their hashtags, and works out from a prop's
 * size how strongly it moves. The animator component asks for the strength from time to time and
 * for the walk speed while walking.
 */
#include "game/entities/looks/GameEntityHashtagStatesAnimatorSettings.h"
#include "framework/wiring/Loaders.h"
#include "game/entities/GameEntityScaler.h"
#include "game/entities/looks/GameEntityHashtagStatesAnimator.h"

namespace game {

float GameEntityHashtagStatesAnimatorSettings::WalkAnimatorSettings::GetAnimationSpeedByState(
    WalkHashtagStateType walkState) const
{
    switch (walkState) {
    case WalkHashtagStateType::Stand:
        return standSpeed;
    case WalkHashtagStateType::Walk:
        return walkSpeed;
    case WalkHashtagStateType::Faint:
        return faintSpeed;
    default:
        return 1;
    }
}

GameEntityHashtagStatesAnimatorSettings* GameEntityHashtagStatesAnimatorSettings::Instance()
{
    // Made at the first call and kept, so all callers share one loader.
    static ObjectResourcesLoader<GameEntityHashtagStatesAnimatorSettings> loader{
        "game_entity_hashtag_animator_settings"};
    return loader.Object();
}

float GameEntityHashtagStatesAnimatorSettings::GetAnimationStrength(
    GameEntityHashtagStatesAnimator* hashtagStatesAnimator) const
{
    const Animator* animator = hashtagStatesAnimator ? hashtagStatesAnimator->MyAnimator() : nullptr;
    GameEntity* entity = animator && animator->Controller() ? hashtagStatesAnimator->MyEntity() : nullptr;
    if (!entity)
        return 1;
    // Under the default controller size counts against the radius it was made for: a radius of 5
    // gives 5 / 0.5 = 10 and so a strength of 0.2. Under other controllers the prop's own scale
    // counts.
    return animationStrengthByPropScale.Evaluate(animator->Controller() == defaultController
            ? entity->GetSizeRadius() / defaultControllerPropRadius
            : entity->Scaler().GetUniformScale());
}

}
