#pragma once
#include "framework/Framework.h"

namespace framework {

/// Shows and hides its object. It keeps the state, the delays and whether the object is active; how the
/// object comes and goes is up to the kinds.
class TransitionManager : public Component
{
public:
    enum class StateTypes
    {
        Unkown, ///< Not yet set either way, or cut off by being disabled.
        In,
        TransitionIn,
        Out,
        TransitionOut
    };

    bool outWhenAwake = true; ///< What is still unknown begins hidden; else it begins shown.
    bool autoActivate = true; ///< What is hidden is inactive.
    float delayIn = 0;
    float delayOut = 0;
    bool ignoreTimeScale = false; ///< Delays run on while the game is paused.

    /// They carry the manager, whether it goes at once, and the state before.
    Event<TransitionManager*, bool, StateTypes> TransitionInTriggered, TransitionInStarted,
        TransitionInCompleted, TransitionOutTriggered, TransitionOutStarted, TransitionOutCompleted;

    /// Asked for during an out, it reverses it; during an in only `instant` matters, which finishes it.
    void TransitionIn(bool instant);
    void TransitionIn() { TransitionIn(false); }
    void TransitionOut(bool instant);
    void TransitionOut() { TransitionOut(false); }
    void Transit(bool isIn, bool instant = false) { isIn ? TransitionIn(instant) : TransitionOut(instant); }
    void TransitionInversely();
    /// To await: they end once the state is reached.
    Routine TransitionInRoutine(bool instant = false);
    Routine TransitionOutRoutine(bool instant = false);

    StateTypes State() const { return state; }
    bool IsStateIn() const { return state == StateTypes::In; }
    /// Unlike `TransitionIn` and `TransitionOut`, does nothing when it is so already or about to be.
    void IsStateIn(bool value);
    bool IsStateOut() const { return state == StateTypes::Out; }
    void IsStateOut(bool value) { IsStateIn(!value); }
    bool IsInTransition() const
    {
        return state == StateTypes::TransitionIn || state == StateTypes::TransitionOut;
    }
    bool IsOutOrUnkown() const { return state == StateTypes::Out || state == StateTypes::Unkown; }
    bool IsInOrTransitionIn() const { return state == StateTypes::In || state == StateTypes::TransitionIn; }

    float DelayIn() const { return delayIn; }
    void DelayIn(float value) { delayIn = value; }
    float DelayOut() const { return delayOut; }
    void DelayOut(float value) { delayOut = value; }

    // Kinds that override these call them too.
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    /// Makes the object come or go, and calls `TransitionInComplete` or `TransitionOutComplete` at the end:
    /// inside the call when it is to be instant.
    virtual void DoTransitionIn(bool instant, StateTypes previous) = 0;
    virtual void DoTransitionOut(bool instant, StateTypes previous) = 0;
    void TransitionInComplete(bool instant);
    void TransitionOutComplete(bool instant);

private:
    void Change(StateTypes value);
    void Start(bool instant);
    void Do(bool instant);
    void StartLater();
    Routine WaitAndStart();
    void FinishNow();
    void StopDelay();
    void SetActive(bool value);

    StateTypes state = StateTypes::Unkown;
    StateTypes prevState = StateTypes::Unkown;
    RoutineHandle delay; ///< Running while the start of a transition is still to come.

    DESCRIBE(TransitionManager, Component, (outWhenAwake, autoActivate, delayIn, delayOut, ignoreTimeScale),
        ((void())TransitionIn, (void(bool))TransitionIn, (void())TransitionOut, (void(bool))TransitionOut,
            TransitionInversely, (void(bool))IsStateIn, (void(bool))IsStateOut, (void(float))DelayIn,
            (void(float))DelayOut, State, IsInTransition, IsOutOrUnkown, IsInOrTransitionIn))
};
DESCRIBE_ENUM(TransitionManager::StateTypes, Unkown, In, TransitionIn, Out, TransitionOut)

}
