/*
 * Builds a state machine from scene objects on first use and moves it by state, by index or by
 * offset. `FiniteStateMachine` calls `Initialize` when there is no machine yet, which gathers the
 * states, deactivates them, registers them and enters the default one. The list `states` sets the
 * order for moves by index while the machine finds states by id, so both must hold the same
 * states.
 */
#include "framework/wiring/states/GoFsmController.h"

namespace framework {

void GoFsmController::GotoState(GoFsmState* state)
{
    if (logInfo)
        Log::Info(state, "{0} {1}", "GotoState", Ref(state));
    if (state)
        FiniteStateMachine().GotoState(state->StateId());
    else
        Log::Warning(this, "state is null!");
}

void GoFsmController::GotoStateAt(int stateIndex)
{
    if (stateIndex >= 0 && stateIndex < StatesCount())
        return GotoState(states[stateIndex]);
    std::vector<std::string> names;
    for (const Ref<GoFsmState>& state : states)
        names.push_back(ToText(state));
    Log::Warning(this, "{0} ({1}) out of range! States List: {2}", "stateIndex", stateIndex,
        Strings::Join(names, ", "));
}

void GoFsmController::GotoStateByIndexOffset(int stateIndexOffset)
{
    const int current = GetCurrentStateIndex();
    // The clamp keeps the move inside the list. With three states and the last one current, an
    // offset of 1 gives 3, which becomes 2, and the machine ignores a move to the state it is in.
    if (current < 0)
        Log::Warning(this, "Failed to find current state. Cannot GotoStateByIndexOffset.");
    else
        GotoState(states[Clamp(current + stateIndexOffset, 0, StatesCount() - 1)]);
}

int GoFsmController::GetCurrentStateIndex()
{
    const int current = FiniteStateMachine().CurrentStateId();
    for (int i = 0; i < StatesCount(); ++i)
        if (states[i] && states[i]->StateId() == current)
            return i;
    return -1;
}

void GoFsmController::RemoveState(GoFsmState* state)
{
    if (logInfo)
        Log::Info(state, "{0} {1}", "RemoveState", Ref(state));
    if (!state)
        return;
    FiniteStateMachine().RemoveState(state);
    // Moves by index read this list, so it must lose the state too. If that state is still
    // current, its index is -1 from now on and moves by offset only warn.
    std::erase_if(states, [state](const Ref<GoFsmState>& other) { return other == state; });
}

GoFsmController::Machine& GoFsmController::FiniteStateMachine()
{
    if (!finiteStateMachine)
        Initialize();
    return *finiteStateMachine;
}

const std::vector<Ref<GoFsmState>>& GoFsmController::States()
{
    FiniteStateMachine();
    return states;
}

GoFsmState* GoFsmController::DefaultState()
{
    FiniteStateMachine();
    return defaultState;
}

void GoFsmController::Initialize()
{
    // Stored before any state is entered, so that a handler which asks for the machine during the
    // first `GotoState` gets this one and doesn't start a second setup.
    finiteStateMachine = std::make_unique<Machine>(this);
    if (getStatesInChildren) {
        const std::vector<GoFsmState*> found = GetAllBelow<GoFsmState>(true);
        states.assign(found.begin(), found.end());
    }
    // A default state from outside the children must be registered as well, or the machine would
    // find no state with its id below.
    if (defaultState && std::find(states.begin(), states.end(), defaultState) == states.end())
        states.push_back(defaultState);
    std::erase_if(states, [](const Ref<GoFsmState>& state) { return !state; });
    if (states.empty())
        return;

    // All go inactive before one is entered, so the default state is the one left active.
    for (size_t i = 0; i < states.size(); ++i)
        states[i]->Initialize();
    finiteStateMachine->AddStates(states);
    if (!defaultState)
        defaultState = states.front();
    if (logInfo)
        Log::Info(defaultState, "Goto default state {0} after {1} is initialized.", defaultState,
            "finiteStateMachine");
    finiteStateMachine->GotoState(defaultState->StateId());
}

void GoFsmController::OnEnable()
{
    // On first use `DefaultState` has entered that state already, and this move then changes
    // nothing.
    if (gotoDefaultStateOnEnable)
        GotoState(DefaultState());
}

void GoFsmController::OnDisable()
{
    // Looks at the pointer instead of calling `FiniteStateMachine`, so that disabling doesn't set
    // up a machine nobody has used.
    if (gotoDefaultStateOnDisable && finiteStateMachine)
        GotoState(defaultState);
}

}
