#pragma once
#include "framework/wiring/states/GoFsmController.h"

namespace framework {

/// Lets code speak of the states beside it by the values of an enumeration.
template<class T>
class EnumGoFsmController : public Component
{
public:
    using Requires = Classes<GoFsmController>;

    T invalidStateType{}; ///< While no state with a type is current.
    std::vector<Ref<GoFsmState>> states;
    std::vector<T> types; ///< Of each of the states. Several may have the same one.

    Ref<GoFsmController> GoFsm() const { return Get<GoFsmController>(); }
    GoFsmController::Machine& FiniteStateMachine() const { return GoFsm()->FiniteStateMachine(); }

    T CurrentStateType() const
    {
        const auto* current = dynamic_cast<const GoFsmState*>(FiniteStateMachine().CurrentState());
        const size_t index = std::find(states.begin(), states.end(), current) - states.begin();
        return current && index < std::min(states.size(), types.size()) ? types[index] : invalidStateType;
    }
    /// To the first state of that type, if there is one.
    void GotoState(T stateType)
    {
        const size_t index = std::find(types.begin(), types.end(), stateType) - types.begin();
        if (index < std::min(states.size(), types.size()))
            GoFsm()->GotoState(states[index]);
    }

    DESCRIBE(EnumGoFsmController, Component, (invalidStateType, states, types), (CurrentStateType, GotoState))
};

}
