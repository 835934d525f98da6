#pragma once
#include "framework/values/NumberBehaviour.h"
#include "framework/wiring/agents/Agent.h"

namespace framework {

/// A number that is read from something else in every frame, and whenever somebody asks for it. Written
/// values are for those that pass them on. One whose source tells of its changes calls `ReadSource` then, and
/// says `using Component::OnFrame;` so as to cost nothing.
class NumberBehaviourSyncBase : public NumberBehaviour
{
public:
    /// What the source says now; a disabled number keeps to what it read last. If that is a change, listeners
    /// hear of it before the reader does.
    float ValueAsFloat() const override
    {
        if (Enabled())
            CatchUp();
        return lastSyncValue;
    }
    void ValueAsFloat(float value) override
    {
        OnValueSet(value);
        ReadSource();
    }

    /// Listeners hear of it then whether it has changed or not.
    void OnEnable() override { Take(SyncValue()); }
    void OnFrame() override { ReadSource(); }

protected:
    virtual float SyncValue() const = 0;
    virtual void OnValueSet(float) {}

    void ReadSource()
    {
        const float value = SyncValue();
        if (value != lastSyncValue && !(std::isnan(value) && std::isnan(lastSyncValue)))
            Take(value);
    }

private:
    /// Const as the getter is: to a reader, the number was the source's all along.
    void CatchUp() const { const_cast<NumberBehaviourSyncBase*>(this)->ReadSource(); }
    void Take(float value)
    {
        const float before = std::exchange(lastSyncValue, value);
        OnValueAsFloatChanged(value - before);
    }

    float lastSyncValue = 0;

    DESCRIBE(NumberBehaviourSyncBase, NumberBehaviour, ())
};

/// A number that is read from an actor.
template<class T>
using AgentNumberSyncBase = AgentBehaviour<T, NumberBehaviourSyncBase>;

}
