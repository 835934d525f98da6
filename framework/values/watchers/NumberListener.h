#pragma once
#include "framework/values/NumberBehaviour.h"

namespace framework {

/// Base of what answers to the changes of one number while it is enabled, or since it was given that number.
template<class Base = Component>
class NumberListener : public Base
{
public:
    Ref<NumberBehaviour> numberBehaviour;

    NumberBehaviour* Number() const { return numberBehaviour; }
    void Number(NumberBehaviour* value)
    {
        if (value == numberBehaviour)
            return;
        Leave();
        numberBehaviour = value;
        OnNewNumber();
        Listen();
    }
    void SetNumberBehaviourByTransform(Transform* place)
    {
        Number(place ? place->Get<NumberBehaviour>() : nullptr);
    }

    void OnEnable() override
    {
        OnBegin();
        Listen();
    }
    void OnDisable() override { Leave(); }
    void OnAuthored() override { numberBehaviour = this->template GetAbove<NumberBehaviour>(); }

protected:
    virtual void HandleValueChanged(NumberBehaviour* number, float amount) = 0;
    /// When it is enabled, before it listens.
    virtual void OnBegin() {}
    virtual void OnNewNumber()
    {
        if (numberBehaviour)
            HandleValueChanged(numberBehaviour, 0);
    }

    /// Beside it, below it, and then above it.
    void FindNumber()
    {
        numberBehaviour = this->template GetBelow<NumberBehaviour>();
        if (!numberBehaviour)
            numberBehaviour = this->template GetAbove<NumberBehaviour>();
    }

private:
    void Listen()
    {
        Leave();
        if (numberBehaviour)
            numberBehaviour->ValueAsFloatChanged.Add(this, &NumberListener::HandleValueChanged);
    }
    void Leave()
    {
        if (numberBehaviour)
            numberBehaviour->ValueAsFloatChanged.Remove(this, &NumberListener::HandleValueChanged);
    }

    DESCRIBE(NumberListener, Base, (numberBehaviour),
        ((void(NumberBehaviour*))Number, SetNumberBehaviourByTransform))
};

}
