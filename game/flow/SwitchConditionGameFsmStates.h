#pragma once
#include "framework/wiring/states/Fsm.h"
#include "framework/wiring/switches/SwitchConditionBases.h"
#include "game/Game.h"

namespace game {

/// Met while one of the game's state machines is in one of some states. The machine may come a little later
/// than the condition.
template<class Owner, class StateId, class Value>
class SwitchConditionGameFsmStates : public SwitchConditionValueInList<Value>
{
public:
    bool logInfo = false;

    void OnEnable() override
    {
        this->OnConditionChanged();
        if (!Listen())
            this->RestartRoutine("WaitForFsm", WaitForFsm());
    }
    void OnDisable() override
    {
        this->StopRoutine("WaitForFsm");
        // Asking for the machine now could build it while its scene goes.
        if (listenedOwner)
            listened->StateChange.Remove(this, &SwitchConditionGameFsmStates::OnStateChange);
        listenedOwner = nullptr;
    }

protected:
    using Machine = framework::Fsm<Owner, StateId>;

    /// Who has the machine, or none.
    virtual Owner* FsmOwner() const = 0;
    Machine* Fsm() const
    {
        Owner* owner = FsmOwner();
        return owner ? &owner->FiniteStateMachine() : nullptr;
    }

private:
    bool Listen()
    {
        listened = Fsm();
        listenedOwner = FsmOwner();
        if (listened)
            listened->StateChange.Add(this, &SwitchConditionGameFsmStates::OnStateChange);
        return listened;
    }
    Routine WaitForFsm()
    {
        constexpr float timeOut = 3;
        const double start = Time::Now();
        while (Time::Now() - start <= timeOut) {
            if (Listen()) {
                this->OnConditionChanged();
                co_return;
            }
            co_await NextFrame();
        }
        if (logInfo)
            Log::Info(this, "FSM of {0} is still null after {1}s. Cannot response to state change.",
                this->ValueTypeName(), timeOut);
    }
    void OnStateChange(StateId, StateId) { this->OnConditionChanged(); }

    Machine* listened = nullptr;
    Ref<Owner> listenedOwner;

    DESCRIBE(SwitchConditionGameFsmStates, SwitchConditionValueInList<Value>, (logInfo))
};

}
