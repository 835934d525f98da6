/*
 * Completes each transition inside the very call that starts it; the switching itself is left to
 * the base class and its autoActivate.
 */
#pragma once
#include "framework/wiring/TransitionManager.h"

namespace framework {

/// Only switches its object on and off.
class SimpleTransitionManager : public TransitionManager
{
protected:
    void DoTransitionIn(bool instant, StateTypes) override { TransitionInComplete(instant); }
    void DoTransitionOut(bool instant, StateTypes) override { TransitionOutComplete(instant); }

    DESCRIBE(SimpleTransitionManager, TransitionManager, ())
};

}
