/*
 * Passes the begin and end of one state on to events that scenes can bind, while the component is
 * enabled. On enabling it subscribes, and raises `onBegin` itself if the state is current by then.
 * `OnEnable` and `OnBegan` share a frame number, which keeps one begin from being passed on twice.
 */
#include "framework/wiring/states/GoFsmState.h"

namespace framework {

/// Lets scenes bind the begin and the end of a state.
class GoFsmStateEventTrigger : public Component
{
public:
    Ref<GoFsmState> goFsmState;
    BoundEvent<> onBegin, onEnd;

    GoFsmState* State() const { return goFsmState; }
    /// Doesn't raise `onBegin` for a state that is current already.
    void State(GoFsmState* value)
    {
        if (value == State())
            return;
        // Must precede the assignment, because it unsubscribes from whichever state the field
        // holds.
        Unsubscribe();
        goFsmState = value;
        if (Enabled())
            Subscribe();
    }
    void SetStateByTransform(Transform* targetTransform)
    {
        if (targetTransform)
            State(targetTransform->Get<GoFsmState>());
    }

    void OnAuthored() override { goFsmState = Get<GoFsmState>(); }
    void OnEnable() override
    {
        timeFrameInvokedBeganByIsCurrentState = -1;
        // The `State` setter may have subscribed already; removing first avoids a second
        // subscription.
        Unsubscribe();
        Subscribe();
        if (goFsmState && goFsmState->IsCurrent()) {
            // Say the state begins in frame 120: activation leads here, 120 is stored and
            // `onBegin` raised. `Began` follows in the same frame, and `OnBegan` skips it.
            timeFrameInvokedBeganByIsCurrentState = Time::FrameCount();
            onBegin.Raise();
        }
    }
    void OnDisable() override { Unsubscribe(); }

private:
    void Subscribe()
    {
        if (!goFsmState)
            return;
        goFsmState->Began.Add(this, &GoFsmStateEventTrigger::OnBegan);
        goFsmState->Ended.Add(this, &GoFsmStateEventTrigger::OnEnded);
    }
    void Unsubscribe()
    {
        if (!goFsmState)
            return;
        goFsmState->Began.Remove(this, &GoFsmStateEventTrigger::OnBegan);
        goFsmState->Ended.Remove(this, &GoFsmStateEventTrigger::OnEnded);
    }
    // On the state's own object it wakes first, and hears afterwards that the state has begun.
    void OnBegan(GoFsmState*)
    {
        if (timeFrameInvokedBeganByIsCurrentState != Time::FrameCount())
            onBegin.Raise();
    }
    void OnEnded(GoFsmState*)
    {
        // Forgets the frame, so that a state which ends and begins again within one frame is
        // reported again.
        timeFrameInvokedBeganByIsCurrentState = -1;
        onEnd.Raise();
    }

    int timeFrameInvokedBeganByIsCurrentState = -1;

    DESCRIBE(GoFsmStateEventTrigger, Component, (goFsmState, onBegin, onEnd),
        ((void(GoFsmState*))State, SetStateByTransform))
};

}
