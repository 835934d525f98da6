#pragma once
#include "framework/values/NumberBehaviour.h"
#include "framework/wiring/agents/Agent.h"

namespace framework {

/// A number that is read from something else in every frame, and whenever somebody asks for it. Written
/// values are for those that pass them on. One whose source tells of its changes calls `CheckValueChange`
/// then, and says `using Component::OnFrame;` so as to cost nothing.
class NumberBehaviourSyncBase : public NumberBehaviour
{
public:
    using NumberBehaviour::MaxValueAsFloat, NumberBehaviour::MinValueAsFloat;
    void MaxValueAsFloat(float) override {}
    void MinValueAsFloat(float) override {}
    /// So reading it may raise the event of a change. A disabled one keeps to what it read last.
    float ValueAsFloat() const override
    {
        if (Enabled())
            const_cast<NumberBehaviourSyncBase*>(this)->CheckValueChange(false);
        return lastSyncValue;
    }
    void ValueAsFloat(float value) override
    {
        OnValueSet(value);
        CheckValueChange(false);
    }

    void OnEnable() override { CheckValueChange(true); }
    void OnFrame() override { CheckValueChange(false); }

protected:
    virtual float SyncValue() const = 0;
    virtual void OnValueSet(float) {}

    float LastSyncValue() const { return lastSyncValue; }
    void CheckValueChange(bool forceInvokeEvent)
    {
        const float value = SyncValue();
        if (value == lastSyncValue && !forceInvokeEvent)
            return;
        const float amount = value - std::exchange(lastSyncValue, value);
        OnValueAsFloatChanged(amount);
    }

private:
    float lastSyncValue = 0;

    DESCRIBE(NumberBehaviourSyncBase, NumberBehaviour, ())
};

/// A number that is read from an actor.
template<class T>
using AgentNumberSyncBase = AgentBehaviour<T, NumberBehaviourSyncBase>;

}
