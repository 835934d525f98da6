/*
 * Ties entering and leaving a state to the activity of its object, and adds two variants: one runs
 * a command while it is current and may then move on, the other hands showing and hiding to a
 * transition. The controller calls `Initialize` for its states at setup, and the machine then
 * calls `BeginState` and `EndState`. Activating the object can run `OnEnable` of components on it
 * in the middle of a state change, so the order of steps in these methods matters.
 */
#include "framework/wiring/states/GoFsmState.h"
#include "framework/wiring/SimpleTransitionManager.h"
#include "framework/wiring/commands/SequenceCommand.h"
#include "framework/wiring/states/GoFsmController.h"

namespace framework {

GoFsmController* GoFsmState::Owner() const
{
    // Searched for on demand and then kept. After the machine has removed the state and cleared
    // its owner, the next call searches above again.
    if (!owner)
        owner = GetAbove<GoFsmController>();
    return owner;
}

void GoFsmState::Owner(GoFsmController* value) { owner = value; }

bool GoFsmState::IsCurrent() const
{
    // Asking may set the controller's machine up, and so enter its default state.
    return Owner() && Owner()->FiniteStateMachine().CurrentStateId() == StateId();
}

void GoFsmState::Goto()
{
    if (Owner())
        Owner()->GotoState(this);
    else
        Log::Warning(this, "Owner is null, cannot Goto state: {0}", *this);
}

void GoFsmState::Initialize() { object->Active(false); }

void GoFsmState::BeginState(int)
{
    // Active first, so that listeners which subscribe in their `OnEnable` on this object still
    // hear `Began`.
    object->Active(true);
    OnBegan();
}

void GoFsmState::EndState(int)
{
    // The reverse of the beginning: listeners that unsubscribe when disabled must hear `Ended`
    // before the object goes inactive.
    OnEnded();
    object->Active(false);
}

/// What a new state works with: the nearest of its kind on its object or below, which gets one if there is
/// none.
template<class Added, class T>
static void FindOrAdd(Ref<T>& field, const Component& state)
{
    // A reference that is already set is kept. The search accepts any T, while `Added` is the
    // concrete class made when it finds none.
    if (!field)
        field = state.GetBelow<T>(true);
    if (!field)
        field = state.object->Add<Added>();
}

/// A state that does a piece of work, and then gives way to the next one.
class GoFsmCommandState : public GoFsmState
{
public:
    Ref<RoutineCommandBehavior> stateCommand;
    Ref<GoFsmState> autoNextState; ///< None: it stays.

    GoFsmState* AutoNextState() const { return autoNextState; }
    void AutoNextState(GoFsmState* value) { autoNextState = value; }

    void BeginState(int previousState) override
    {
        // Must come before the base call: that activates the object, `OnEnable` may start the
        // command there, and a command that ends at once would otherwise go unheard.
        if (stateCommand)
            stateCommand->Ended.Add(this, &GoFsmCommandState::OnCommandEnded);
        GoFsmState::BeginState(previousState);
    }
    void EndState(int newState) override
    {
        // Removed before the object is deactivated, so that an `Ended` raised by that doesn't
        // start another move.
        if (stateCommand)
            stateCommand->Ended.Remove(this, &GoFsmCommandState::OnCommandEnded);
        GoFsmState::EndState(newState);
    }

    void OnAuthored() override { FindOrAdd<SequenceCommand>(stateCommand, *this); }
    void OnEnable() override
    {
        // The machine sets its current state before it calls `BeginState`, so `IsCurrent` already
        // holds during activation. An object activated for another reason runs no command.
        if (IsCurrent() && stateCommand && !stateCommand->IsExecuting())
            stateCommand->Execute();
    }

private:
    void OnCommandEnded(RoutineCommandBehavior*)
    {
        if (autoNextState && Owner())
            Owner()->GotoState(autoNextState);
    }

    DESCRIBE(GoFsmCommandState, GoFsmState, (stateCommand, autoNextState), ((void(GoFsmState*))AutoNextState))
};

/// Toolbox: A state that comes and goes by a transition, which may take longer than the change of state.
class GoFsmTransitionState : public GoFsmState
{
public:
    Ref<TransitionManager> stateTransition;

    void OnAuthored() override { FindOrAdd<SimpleTransitionManager>(stateTransition, *this); }

    void Initialize() override
    {
        if (stateTransition)
            stateTransition->TransitionOut(true);
        else
            GoFsmState::Initialize();
    }
    void BeginState(int previousState) override
    {
        if (!stateTransition)
            return GoFsmState::BeginState(previousState);
        stateTransition->TransitionIn();
        OnBegan();
    }
    void EndState(int newState) override
    {
        if (!stateTransition)
            return GoFsmState::EndState(newState);
        OnEnded();
        // `Ended` has been raised by now, so its listeners hear of the end when the transition out
        // starts, not when it is done.
        stateTransition->TransitionOut();
    }

    DESCRIBE(GoFsmTransitionState, GoFsmState, (stateTransition))
};

}
