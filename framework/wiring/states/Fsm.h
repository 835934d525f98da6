#pragma once
#include "engine/types/RingGuard.h"
#include "framework/Framework.h"

namespace framework {

/// A state of an `Fsm` whose owner is a T and whose states go by ids of type U.
template<class T, class U>
class IFsmState
{
public:
    virtual ~IFsmState() = default;
    virtual U StateId() const = 0;
    virtual T* Owner() const = 0;
    virtual void Owner(T* value) = 0;
    /// Told which state was left: the default id when there was none.
    virtual void BeginState(U previousState) = 0;
    virtual void EndState(U newState) = 0;
};

/// A state machine in code. Its owner makes it, adds states to it, and begins with the first `GotoState`.
template<class T, class U>
class Fsm
{
public:
    using State = IFsmState<T, U>;

    explicit Fsm(T* owner) : owner(owner) {}

    /// Told the new state, then the old one. It and `StateBegin` come before the new state's own
    /// `BeginState`.
    Event<U, U> StateChange;
    Event<U> StateBegin, StateEnd;

    void AddState(State* state)
    {
        state->Owner(owner);
        states.insert_or_assign(state->StateId(), Held(state));
    }
    template<class List>
    void AddStates(const List& list)
    {
        for (const auto& state : list)
            AddState(state);
    }
    /// The current state stays current.
    void RemoveState(State* state)
    {
        if (states.erase(state->StateId()) == 0)
            return;
        std::erase_if(stackedStates, [state](const Held& other) { return other.Get() == state; });
        state->Owner(nullptr);
    }
    State* GetState(U stateId) const
    {
        auto found = states.find(stateId);
        return found == states.end() ? nullptr : found->second.Get();
    }

    /// Does nothing when it is in that state already.
    void GotoState(U newStateId) { GotoState(newStateId, false); }
    /// Ends and begins also the state that it is in.
    void ForceGotoState(U newStateId) { GotoState(newStateId, true); }

    /// Goes to a state and remembers it, so that `PopState` comes back to it from any other.
    void PushState(U newStateId)
    {
        GotoState(newStateId);
        if (State* state = CurrentState())
            stackedStates.push_back(Held(state));
    }
    State* PopState() { return DoPopState(false); }
    State* ForcePopState() { return DoPopState(true); }
    State* DoPopState(bool forceStateTransition)
    {
        if (stackedStates.empty()) {
            Log::Warning("No state to pop!");
            return nullptr;
        }
        State* state = stackedStates.back().Get();
        stackedStates.pop_back();
        if (state)
            Enter(*state, forceStateTransition);
        return state;
    }

    bool IsInState(U stateId) const
    {
        const State* state = GetState(stateId);
        return state && state == CurrentState();
    }
    U CurrentStateId() const
    {
        const State* state = CurrentState();
        return state ? state->StateId() : U();
    }
    State* CurrentState() const { return currentState.Get(); }

private:
    /// A state that is an engine thing may be destroyed; any other lives as long as its owner sees to it.
    class Held
    {
    public:
        Held() = default;
        explicit Held(State* state) : state(state), thing(ObjectBehind(state)), isThing(thing) {}
        State* Get() const { return isThing && !thing ? nullptr : state; }

    private:
        State* state = nullptr;
        Ref<EngineObject> thing;
        bool isThing = false;
    };

    void GotoState(U newStateId, bool isForced)
    {
        if (State* state = GetState(newStateId))
            Enter(*state, isForced);
        else
            Log::Error({}, "Fail to go to state[{0}] because no state with this ID added.", newStateId);
    }

    // A handler may go on to another state. Then the last steps are for the state that is current by then.
    void Enter(State& next, bool isForced)
    {
        if (&next == CurrentState() && !isForced)
            return;
        const RingGuard ring(ObjectBehind(&next));
        if (ring.IsCut())
            return;
        const U newId = next.StateId(), previousId = CurrentStateId();
        StateEnd.Raise(previousId);
        if (State* state = CurrentState())
            state->EndState(newId);
        currentState = Held(&next);
        StateBegin.Raise(newId);
        StateChange.Raise(newId, previousId);
        if (State* state = CurrentState())
            state->BeginState(previousId);
    }

    T* owner;
    std::unordered_map<U, Held> states;
    std::vector<Held> stackedStates;
    Held currentState;
};

/// A state that is a plain object.
template<class T, class U>
class SimpleFsmState : public IFsmState<T, U>
{
public:
    T* Owner() const override { return owner; }
    void Owner(T* value) override { owner = value; }

private:
    T* owner = nullptr;
};

/// A state that is a component, enabled while it is the current one.
template<class T, class U>
class SimpleFsmStateBehavior : public Component, public IFsmState<T, U>
{
public:
    T* Owner() const override { return owner; }
    void Owner(T* value) override { owner = value; }
    void BeginState(U) override { Enabled(true); }
    void EndState(U) override { Enabled(false); }
    void OnAuthored() override { Enabled(false); }

private:
    Ref<T> owner;

    DESCRIBE(SimpleFsmStateBehavior, Component, ())
};

}
