/*
 * Passes the answer on, then sends the panel off by its transition.
 */
#include "game/common/ui/ConfirmPanel.h"
#include "framework/motion/transitions/TransitionWidget.h"

namespace game {

TransitionManager* ConfirmPanel::Transition() const
{
    TransitionManager* transition = Get<TransitionManager>();
    return transition ? transition : object->Add<WidgetTransitionManager>();
}

void ConfirmPanel::Confirm(bool yes)
{
    Confirmed.Raise(this, yes);
    // A listener may have destroyed the panel by now.
    if (IsAlive())
        Transition()->TransitionOut();
}

}
