#pragma once

namespace framework {

/// A state of owners of type T that is a class: one object of it serves them all, so it keeps nothing of any
/// of them.
template<class T>
class TypedFsmState
{
public:
    virtual ~TypedFsmState() = default;
    virtual void BeginStateOf(T& owner, TypedFsmState* previousState) = 0;
    virtual void EndStateOf(T& owner, TypedFsmState* newState) = 0;
    /// For the owner to call in every frame.
    virtual void ExecuteStateLogicOf(T& owner) = 0;
};

/// Something that is in one of those states.
template<class T>
class ITypedFsmClient
{
public:
    virtual ~ITypedFsmClient() = default;
    virtual TypedFsmState<T>* CurrentState() const = 0;
    virtual void CurrentState(TypedFsmState<T>* value) = 0;
};

/// Moves owners of type T between their states: `TypedFsm<Lamp>::GotoState<Lamp::Flickering>(*this)`.
template<class T>
class TypedFsm
{
public:
    /// Ends and begins also the state that the owner is in.
    template<class State>
    static void GotoState(T& owner)
    {
        static State next;
        TypedFsmState<T>* previous = owner.CurrentState();
        if (previous)
            previous->EndStateOf(owner, &next);
        owner.CurrentState(&next);
        next.BeginStateOf(owner, previous);
    }
};

}
