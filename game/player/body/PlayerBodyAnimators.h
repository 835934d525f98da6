/*
 * Holds one speed value and hands it to a list of animators when the setter changes it.
 */
#pragma once
#include "engine/animation/Animator.h"
#include "game/Game.h"

namespace game {

/// One speed for all animations of the body.
class PlayerBodyAnimators : public Component
{
public:
    float speedScale = 1;
    std::vector<Ref<Animator>> animators;

    float SpeedScale() const { return speedScale; }
    void SpeedScale(float value)
    {
        // The old value is compared with the new one, so setting the same speed again reaches no
        // animator, not even one added since.
        if (std::exchange(speedScale, value) != value)
            for (const Ref<Animator>& animator : animators)
                if (animator)
                    animator->Speed(value);
    }

private:
    DESCRIBE(PlayerBodyAnimators, Component, (speedScale, animators), ((void(float))SpeedScale))
};

}
