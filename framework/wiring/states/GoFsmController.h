#pragma once
#include "framework/wiring/states/GoFsmState.h"

namespace framework {

/// A state machine made in a scene: each child object with a `GoFsmState` is a state, and only the current
/// one is active.
class GoFsmController : public Component
{
public:
    using Machine = Fsm<GoFsmController, int>;

    bool getStatesInChildren = true; ///< Takes all states on its object and below, instead of the list.
    std::vector<Ref<GoFsmState>> states;
    Ref<GoFsmState> defaultState; ///< None: the first one.
    bool gotoDefaultStateOnEnable = true;
    bool gotoDefaultStateOnDisable = true;
    bool logInfo = false;

    void GotoState(GoFsmState* state);
    void GotoStateAt(int stateIndex);
    /// Stops at the first and at the last state.
    void GotoStateByIndexOffset(int stateIndexOffset);
    void GotoNextState() { GotoStateByIndexOffset(1); }
    void GotoPreviousState() { GotoStateByIndexOffset(-1); }
    int GetCurrentStateIndex(); ///< Or -1.
    /// The current state stays current, and active.
    void RemoveState(GoFsmState* state);

    // Whoever asks first sets the machine up, in its default state.
    Machine& FiniteStateMachine();
    const std::vector<Ref<GoFsmState>>& States();
    int StatesCount() { return static_cast<int>(States().size()); }
    GoFsmState* DefaultState();

    void OnAuthored() override { defaultState = Get<GoFsmState>(); }
    void OnEnable() override;
    void OnDisable() override;

private:
    void Initialize();

    std::unique_ptr<Machine> finiteStateMachine;

    DESCRIBE(GoFsmController, Component,
        (getStatesInChildren, states, defaultState, gotoDefaultStateOnEnable, gotoDefaultStateOnDisable,
            logInfo),
        (GotoState, GotoStateAt, GotoStateByIndexOffset, GotoNextState, GotoPreviousState, RemoveState))
};

}
