#include "engine/animation/Animator.h"
#include "framework/values/Ranges.h"
#include "game/Game.h"

namespace game {

/// Sets an animator's trigger now and then, so that idle things don't move in step.
class AnimationRandomTriggerActive : public Component
{
public:
    Ref<Animator> myAnim; ///< None: the one above it.
    RandomRangeFloat activeIntervalRange;
    float animationLength = 0; ///< The interval begins when the animation is over.
    std::string activeTriggerName;

    void OnEnable() override { dueTime = Time::Now() + activeIntervalRange.RandomValue(); }
    void OnStart() override
    {
        if (!myAnim)
            myAnim = GetAbove<Animator>();
    }
    void OnFrame() override
    {
        if (Time::Now() <= dueTime)
            return;
        if (myAnim)
            myAnim->SetTrigger(activeTriggerName);
        dueTime = Time::Now() + animationLength + activeIntervalRange.RandomValue();
    }

private:
    float dueTime = 0;

    DESCRIBE(AnimationRandomTriggerActive, Component,
        (myAnim, activeIntervalRange, animationLength, activeTriggerName))
};

}
