// What ties animators to the rest of a scene.
#include "engine/animation/Animator.h"
#include "framework/values/Ranges.h"

namespace framework {

/// Toolbox: Tells scenes when an animator's transition of some name begins and ends.
class AnimatorTransitionEventTrigger : public Component
{
public:
    Ref<Animator> animator;
    int layerIndex = 0;
    std::string transitionUserName = "Transition";
    BoundEvent<> onStart, onStop;
    float finishMinNormalizedTime = 0.8f; ///< It has finished if it was last seen so far.
    BoundEvent<> onFinish;
    bool logInfo = false;

    bool InTargetTransition() const { return inTargetTransition; }

    void OnFrame() override
    {
        if (!animator || transitionUserName.empty())
            return;
        const bool isIn = animator->IsInTransition(layerIndex) &&
            animator->TransitionName(layerIndex) == transitionUserName;
        if (isIn)
            lastTransitionNormalizedTime = animator->TransitionProgress(layerIndex);
        if (std::exchange(inTargetTransition, isIn) != isIn)
            isIn ? Started() : Stopped();
    }

private:
    void Started()
    {
        onStart.Raise();
        if (logInfo)
            Log::Info(this, "Transition {0} start at n-time: {1}", transitionUserName,
                lastTransitionNormalizedTime);
    }
    void Stopped()
    {
        const bool hasFinished = lastTransitionNormalizedTime >= finishMinNormalizedTime;
        onStop.Raise();
        if (hasFinished)
            onFinish.Raise();
        if (logInfo)
            Log::Info(this, "Transition {0} stop at n-time: {1}, finish = {2}", transitionUserName,
                lastTransitionNormalizedTime, hasFinished);
    }

    bool inTargetTransition = false;
    float lastTransitionNormalizedTime = 0;

    DESCRIBE(AnimatorTransitionEventTrigger, Component,
        (animator, layerIndex, transitionUserName, onStart, onStop, finishMinNormalizedTime, onFinish,
            logInfo),
        (InTargetTransition))
};

/// Lets scenes set a parameter of an animator.
class SetAnimatorProperty : public Component
{
public:
    Ref<Animator> targetAnimator; ///< The nearest one above it, if none is named.
    std::string propertyName = "Progress";

    void SetFloat(float value)
    {
        if (targetAnimator)
            targetAnimator->Float(propertyName, value);
    }
    void SetInteger(int value)
    {
        if (targetAnimator)
            targetAnimator->Int(propertyName, value);
    }
    void SetIngeter(float value) { SetInteger(TruncateToInt(value)); }
    void SetBool(bool value)
    {
        if (targetAnimator)
            targetAnimator->Bool(propertyName, value);
    }
    void SetBool(float value) { SetBool(value > 0); }

    void OnAuthored() override
    {
        if (!targetAnimator)
            targetAnimator = GetAbove<Animator>();
    }

private:
    DESCRIBE(SetAnimatorProperty, Component, (targetAnimator, propertyName),
        (SetFloat, SetInteger, SetIngeter, (void(bool))SetBool, (void(float))SetBool))
};

/// Toolbox: Sets a trigger some time after its state was entered: a yawn, a look at the watch.
class SmbDelaySetTrigger : public StateBehaviour
{
public:
    RandomRangeFloat delayTimeRange{{3, 5}};
    std::string triggerName;

    void OnStateEnter(Animator&, int) override
    {
        delayTime = delayTimeRange.RandomValue();
        enterTime = Time::Now();
        triggered = false;
    }
    void OnStateUpdate(Animator& animator, int) override
    {
        if (triggered || Time::Now() - enterTime < delayTime)
            return;
        triggered = true;
        animator.SetTrigger(triggerName);
    }

private:
    float delayTime = 3;
    float enterTime = 0;
    bool triggered = false;

    DESCRIBE(SmbDelaySetTrigger, StateBehaviour, (delayTimeRange, triggerName))
};

/// Toolbox: Draws a number whenever its state is entered, so that the animator goes on in different ways.
class SmbRandomIntOnStateEnter : public StateBehaviour
{
public:
    int min = 0, max = 3; ///< The maximum is never drawn.
    std::string intName = "IdleType";

    void OnStateEnter(Animator& animator, int) override { animator.Int(intName, Random::Range(min, max)); }

private:
    DESCRIBE(SmbRandomIntOnStateEnter, StateBehaviour, (min, max, intName))
};

}
