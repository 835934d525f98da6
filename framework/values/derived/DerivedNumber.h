#pragma once
#include "framework/values/NumberBehaviour.h"

namespace framework {

/// A number that is worked out from others whenever one of them changes, and can't be written.
class DerivedNumber : public NumberBehaviour
{
public:
    float MaxValueAsFloat() const override { return Unlimited; }
    float MinValueAsFloat() const override { return -Unlimited; }
    float ValueAsFloat() const override { return result; }
    void ValueAsFloat(float) override {}

    void OnEnable() override
    {
        Follow(true);
        OnSourceChanged(nullptr, 0);
    }
    void OnDisable() override { Follow(false); }

protected:
    /// Calls `Listen` for each number that it is made of.
    virtual void Follow(bool on) = 0;
    /// Also without a source, when it is enabled.
    virtual void OnSourceChanged(NumberBehaviour* source, float amount) = 0;

    void Listen(NumberBehaviour* source, bool on)
    {
        if (!source)
            return;
        if (on)
            source->ValueAsFloatChanged.Add(this, &DerivedNumber::OnSourceChanged);
        else
            source->ValueAsFloatChanged.Remove(this, &DerivedNumber::OnSourceChanged);
    }

    float result = 0;

private:
    DESCRIBE(DerivedNumber, NumberBehaviour, ())
};

}
