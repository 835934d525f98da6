/*
 * Drives a transition manager in, out, or in and out again after a pause, and can stay at work
 * until each movement is finished. The manager is asked for once per pass, and without one the
 * work is done at once.
 */
#include "framework/wiring/commands/TransitionCommandBase.h"

namespace framework {

Routine TransitionCommandBase::RoutineCommand()
{
    using Types = TransitionTypes;
    using States = TransitionManager::StateTypes;

    const Ref<TransitionManager> transition = Transition();
    if (!transition)
        co_return;
    if (transitionType == Types::InInstantly || transitionType == Types::OutInstantly) {
        transition->Transit(transitionType == Types::InInstantly, true);
        co_return;
    }
    // InAndOut passes through this half and the one for out; In and Out through one of them each.
    if (transitionType != Types::Out) {
        transition->TransitionIn();
        co_await While([&] {
            return waitTransitionComplete && transition && transition->State() == States::TransitionIn;
        });
    }
    // The pause counts from the end of the movement in, or from its beginning if
    // waitTransitionComplete is off.
    if (transitionType == Types::InAndOut)
        co_await (ignoreTimeScale ? RealSeconds(inAndOutWaitTime) : Seconds(inAndOutWaitTime));
    // The manager may have been destroyed during the waits, so it is tested again.
    if (transitionType != Types::In && transition) {
        transition->TransitionOut();
        co_await While([&] {
            return waitTransitionComplete && transition && transition->State() == States::TransitionOut;
        });
    }
}

class TransitionCommand : public TransitionCommandBase
{
public:
    Ref<TransitionManager> transition;

    void OnAuthored() override { transition = Get<TransitionManager>(); }

private:
    TransitionManager* Transition() const override { return transition; }

    DESCRIBE(TransitionCommand, TransitionCommandBase, (transition))
};

}
