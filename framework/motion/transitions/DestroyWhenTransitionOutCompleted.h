/*
 * Destroys the object at once if it is already hidden on being enabled, and otherwise waits for
 * the transition's completion event. Without a transition manager beside it, it does nothing.
 */
#pragma once
#include "framework/wiring/TransitionManager.h"

namespace framework {

/// Destroys its object once that is hidden.
class DestroyWhenTransitionOutCompleted : public Component
{
public:
    void OnEnable() override
    {
        Ref<TransitionManager> transition = Get<TransitionManager>();
        if (!transition)
            return;
        if (transition->IsStateOut())
            Destroy(object);
        else if (!std::exchange(isListening, true))
            transition->TransitionOutCompleted.Add(this, &DestroyWhenTransitionOutCompleted::OnOutCompleted);
    }

private:
    void OnOutCompleted(TransitionManager*, bool, TransitionManager::StateTypes) { Destroy(object); }

    // Keeps repeated enabling from adding a second listener.
    bool isListening = false;

    DESCRIBE(DestroyWhenTransitionOutCompleted, Component, ())
};

}
