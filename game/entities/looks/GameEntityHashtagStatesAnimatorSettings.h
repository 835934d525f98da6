#pragma once
#include "engine/animation/AnimationController.h"
#include "game/hashtags/HashtagStates.h"

namespace game {

class GameEntityHashtagStatesAnimator;

/// How strongly and how fast props act out their hashtags.
class GameEntityHashtagStatesAnimatorSettings : public DataAsset
{
public:
    struct WalkAnimatorSettings
    {
        float standSpeed = 1, walkSpeed = 1, faintSpeed = 1;

        float GetAnimationSpeedByState(WalkHashtagStateType walkState) const;

        DESCRIBE(WalkAnimatorSettings, void, (standSpeed, walkSpeed, faintSpeed))
    };

    float animationStrengthUpdateInterval = 0.2f;
    Ref<AnimationController> defaultController;
    float defaultControllerPropRadius = 0.5f;               ///< The size of prop for which that one was made.
    Curve animationStrengthByPropScale{{2, 1}, {10, 0.2f}}; ///< Large things move less.
    float popupAnimationSpeed = 3;
    WalkAnimatorSettings walk;

    /// None if the resources have none.
    static GameEntityHashtagStatesAnimatorSettings* Instance();

    float GetAnimationStrength(GameEntityHashtagStatesAnimator* hashtagStatesAnimator) const;

    DESCRIBE(GameEntityHashtagStatesAnimatorSettings, DataAsset,
        (animationStrengthUpdateInterval, defaultController, defaultControllerPropRadius,
            animationStrengthByPropScale, popupAnimationSpeed, walk))
};

}
