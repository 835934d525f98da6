/*
 * Drives an animator through showing and hiding, and tells the base class when either is done.
 * Starting a transition sets the flag or plays a state; from then on OnFrame polls the animator
 * until the state has run to its end and reports completion. While at rest, OnFrame instead holds
 * the animator at the end of the state that fits.
 */
#include "engine/animation/Animator.h"
#include "framework/wiring/TransitionManager.h"

namespace framework {

/// Toolbox: Comes and goes by the animator's states "In" and "Out", between which its flag "IsIn" decides.
class AnimatorTransitionManager : public TransitionManager
{
public:
    using Requires = Classes<Animator>;

    void OnCreate() override
    {
        TransitionManager::OnCreate();
        if (!outWhenAwake)
            TransitionIn(true);
    }
    // An animator that was switched off begins anew.
    void OnEnable() override
    {
        KeepAtEnd();
        TransitionManager::OnEnable();
    }
    void OnFrame() override { IsInTransition() ? CompleteAtEnd() : KeepAtEnd(); }

protected:
    void DoTransitionIn(bool instant, StateTypes previous) override
    {
        Animator& animator = *MyAnimator();
        animator.Bool(isInFlag, true);
        if (instant) {
            // Layer 0 at normalized time 1, the last moment of the state, so nothing is seen
            // moving.
            animator.Play(inState, 0, 1);
            TransitionInComplete(true);
            return;
        }
        // Only a fully hidden object starts the state from its beginning. If it was still on its
        // way out, the flag alone turns the animator round, without a jump.
        if (previous == StateTypes::Out)
            animator.Play(inState, 0, 0);
        CompleteAtEnd();
    }
    void DoTransitionOut(bool instant, StateTypes) override
    {
        Animator& animator = *MyAnimator();
        const bool isPlaying = animator.EnabledAndActive();
        if (isPlaying)
            animator.Bool(isInFlag, false);
        if (!instant) {
            CompleteAtEnd();
            return;
        }
        if (isPlaying)
            animator.Play(outState, 0, 1);
        // Completion is reported even if the animator is not running, so listeners that wait for
        // the end still hear of it.
        TransitionOutComplete(true);
    }

private:
    static inline const AnimationName inState = "Base.In", outState = "Base.Out", isInFlag = "IsIn";

    Ref<Animator> MyAnimator() const { return Get<Animator>(); }
    bool IsAtEnd(AnimationName state) const
    {
        const Animator& animator = *MyAnimator();
        // Normalized time 1 is one full pass of the state. During a blend between states the end
        // does not count yet.
        return !animator.IsInTransition(0) && animator.IsInState(state, 0) && animator.NormalizedTime(0) >= 1;
    }
    void CompleteAtEnd()
    {
        if (State() == StateTypes::TransitionIn && IsAtEnd(inState))
            TransitionInComplete(false);
        else if (State() == StateTypes::TransitionOut && IsAtEnd(outState))
            TransitionOutComplete(false);
    }
    void KeepAtEnd()
    {
        const AnimationName& state = IsStateIn() ? inState : outState;
        if ((IsStateIn() || IsStateOut()) && !IsAtEnd(state))
            MyAnimator()->Play(state, 0, 1);
    }

    DESCRIBE(AnimatorTransitionManager, TransitionManager, ())
};

}
