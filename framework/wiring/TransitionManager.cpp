/*
 * Runs the states of showing and hiding. A request sets the state and raises the triggered event,
 * then starts at once or after a delay counted by a shared component; the start raises its own
 * event and hands over to the kind, which reports completion. Listeners may make new requests
 * inside these events, so the state is compared again after triggered and started before the work
 * goes on.
 */
#include "framework/wiring/TransitionManager.h"
#include "engine/system/Reset.h"
#include "framework/wiring/time/Tweener.h"

namespace framework {

namespace {

/// Counts the delays of all managers, also of those whose objects are inactive.
class TimeDelayRoutinePlayer : public Component
{
public:
    static TimeDelayRoutinePlayer& Current()
    {
        if (!current) {
            SceneObject* host = SceneObject::Make("Transition Delays");
            KeepAcrossLoads(host);
            current = host->Add<TimeDelayRoutinePlayer>();
        }
        return *current;
    }

private:
    static inline Ref<TimeDelayRoutinePlayer> current;
    static inline ResetAtStart reset{[] { current = nullptr; }};

    DESCRIBE(TimeDelayRoutinePlayer, Component, ())
};

}

void TransitionManager::TransitionIn(bool instant)
{
    // Hiding first gives an unknown state a definite beginning, so this in starts from Out.
    if (outWhenAwake && state == StateTypes::Unkown)
        TransitionOut(true);
    if (state == StateTypes::In) {
        TransitionInCompleted.Raise(this, instant, state);
        return;
    }
    if (state == StateTypes::TransitionIn) {
        if (instant)
            FinishNow();
        return;
    }
    StopDelay();
    // Must come before SetActive: OnEnable switches off an object whose state is still Out.
    Change(StateTypes::TransitionIn);
    const bool waits = !instant && delayIn > 0;
    if (!waits)
        SetActive(true);
    TransitionInTriggered.Raise(this, instant, prevState);
    if (state != StateTypes::TransitionIn)
        return; // A listener has changed his mind.
    if (waits)
        StartLater();
    else
        Start(instant);
}

void TransitionManager::TransitionOut(bool instant)
{
    if (!outWhenAwake && state == StateTypes::Unkown)
        TransitionIn(true);
    if (state == StateTypes::Out) {
        TransitionOutComplete(instant);
        return;
    }
    if (state == StateTypes::TransitionOut) {
        if (instant)
            FinishNow();
        return;
    }
    // A state still unknown is settled at once, whatever the caller asked.
    instant |= state == StateTypes::Unkown;
    StopDelay();
    Change(StateTypes::TransitionOut);
    TransitionOutTriggered.Raise(this, instant, prevState);
    if (state != StateTypes::TransitionOut)
        return;
    if (!instant && delayOut > 0)
        StartLater();
    else
        Start(instant);
}

void TransitionManager::TransitionInversely()
{
    // Unknown counts as the side it would begin on: with outWhenAwake set, it goes in.
    const bool isHidden = state == StateTypes::Out || state == StateTypes::TransitionOut ||
        (state == StateTypes::Unkown && outWhenAwake);
    Transit(isHidden);
}

Routine TransitionManager::TransitionInRoutine(bool instant)
{
    TransitionIn(instant);
    // A reversal doesn't end the wait; it lasts until In is reached.
    co_await While([this] { return state != StateTypes::In; });
}

Routine TransitionManager::TransitionOutRoutine(bool instant)
{
    TransitionOut(instant);
    co_await While([this] { return state != StateTypes::Out; });
}

void TransitionManager::IsStateIn(bool value)
{
    const bool isSo =
        value ? IsInOrTransitionIn() : state == StateTypes::Out || state == StateTypes::TransitionOut;
    if (!isSo)
        Transit(value);
}

void TransitionManager::OnCreate()
{
    if (outWhenAwake && state == StateTypes::Unkown)
        TransitionOut(true);
}

void TransitionManager::OnEnable()
{
    if (state == StateTypes::Out)
        SetActive(false);
}

void TransitionManager::OnDisable()
{
    // An out that ended normally is already Out here and stays so; only a transition cut short
    // becomes unknown.
    if (IsInTransition())
        Change(StateTypes::Unkown);
    StopDelay();
}

void TransitionManager::TransitionInComplete(bool instant)
{
    const StateTypes before = state;
    Change(StateTypes::In);
    TransitionInCompleted.Raise(this, instant, before);
}

void TransitionManager::TransitionOutComplete(bool instant)
{
    const StateTypes before = state;
    // Set before the object goes inactive, or OnDisable would take the out for one cut short.
    Change(StateTypes::Out);
    SetActive(false);
    TransitionOutCompleted.Raise(this, instant, before);
}

void TransitionManager::Change(StateTypes value)
{
    // A repeated value leaves prevState alone, so it stays the last different state.
    if (state != value)
        prevState = std::exchange(state, value);
}

// Who hears that it starts may turn it round or finish it.
void TransitionManager::Start(bool instant)
{
    const StateTypes direction = state;
    (direction == StateTypes::TransitionIn ? TransitionInStarted : TransitionOutStarted)
        .Raise(this, instant, prevState);
    if (state == direction)
        Do(instant);
}

void TransitionManager::Do(bool instant)
{
    state == StateTypes::TransitionIn ? DoTransitionIn(instant, prevState)
                                      : DoTransitionOut(instant, prevState);
}

void TransitionManager::StartLater()
{
    delay = TimeDelayRoutinePlayer::Current().StartRoutine("WaitAndStart", WaitAndStart());
}

Routine TransitionManager::WaitAndStart()
{
    const bool isIn = state == StateTypes::TransitionIn;
    for (double elapsed = 0; !HavePassed(elapsed, isIn ? delayIn : delayOut);
         elapsed += ignoreTimeScale ? Time::UnscaledDelta() : Time::Delta())
        co_await NextFrame();
    if (isIn)
        SetActive(true);
    // Activating can run code that asks for an out, which stops this routine.
    if (RoutineStopped())
        co_return;
    // Cleared before the start, so that a listener asking for an instant finish isn't taken to be
    // still waiting, which would raise the started event twice.
    delay = {};
    Start(false);
}

void TransitionManager::FinishNow()
{
    const StateTypes direction = state;
    if (direction == StateTypes::TransitionIn)
        SetActive(true);
    // Read before StopDelay clears the handle. A start still waiting has yet to raise its started
    // event and goes through Start; one under way goes straight to Do.
    const bool isWaiting = delay.IsRunning();
    StopDelay();
    if (state == direction)
        isWaiting ? Start(true) : Do(true);
}

void TransitionManager::StopDelay()
{
    delay.Stop();
    delay = {};
}

void TransitionManager::SetActive(bool value)
{
    if (autoActivate)
        object->Active(value);
}

}
