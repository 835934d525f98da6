#pragma once
#include "framework/wiring/SerializableDictionary.h"
#include "framework/wiring/states/GoFsmController.h"

namespace framework {

/// Lets code speak of the states beside it by the values of an enumeration.
template<class T>
class EnumGoFsmController : public Component
{
public:
    using Requires = Classes<GoFsmController>;
    using TypeByStateDict = SerializableDictionary<Ref<GoFsmState>, T>;

    T invalidStateType{};            ///< While no state with a type is current.
    TypeByStateDict typeByStateDict; ///< Several states may have the same type.
    /// A shorter way to write that dictionary in scenes.
    std::vector<Ref<GoFsmState>> states;
    std::vector<T> types;

    /// No class derives from the dictionary, so nobody else would describe it.
    EnumGoFsmController() { BuildType<TypeByStateDict>(); }

    Ref<GoFsmController> GoFsm() const { return Get<GoFsmController>(); }
    GoFsmController::Machine& FiniteStateMachine() const { return GoFsm()->FiniteStateMachine(); }

    T CurrentStateType() const
    {
        auto* current = dynamic_cast<GoFsmState*>(FiniteStateMachine().CurrentState());
        if (const T* type = typeByStateDict.Find(current))
            return *type;
        const size_t index = std::find(states.begin(), states.end(), current) - states.begin();
        return current && index < std::min(states.size(), types.size()) ? types[index] : invalidStateType;
    }
    /// To the first state of that type, if there is one.
    void GotoState(T stateType)
    {
        const size_t index = std::find(types.begin(), types.end(), stateType) - types.begin();
        if (Ref<GoFsmState> state; typeByStateDict.TryGetKey(stateType, state))
            GoFsm()->GotoState(state);
        else if (index < std::min(states.size(), types.size()))
            GoFsm()->GotoState(states[index]);
    }

    DESCRIBE(EnumGoFsmController, Component, (invalidStateType, typeByStateDict, states, types),
        (CurrentStateType, GotoState, GoFsm))
};

}
