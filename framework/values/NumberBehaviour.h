#pragma once
#include "framework/Framework.h"

namespace framework {

/// A number that others can watch: energies, points, counts, flags, settings. Whatever its kind, it reads and
/// writes as a float between two bounds, and tells its listeners at once by how much it changed.
class NumberBehaviour : public Component
{
public:
    Event<NumberBehaviour*, float> ValueAsFloatChanged;

    /// Most numbers go from 0 to 1, and keep to that whatever is written.
    virtual float MaxValueAsFloat() const { return 1; }
    virtual void MaxValueAsFloat(float) {}
    virtual float MinValueAsFloat() const { return 0; }
    virtual void MinValueAsFloat(float) {}
    virtual float ValueAsFloat() const = 0;
    virtual void ValueAsFloat(float value) = 0;

    /// How far the value is from the minimum to the maximum, 0 to 1.
    float Progress() const { return InverseLerp(MinValueAsFloat(), MaxValueAsFloat(), ValueAsFloat()); }
    void Progress(float value) { ValueAsFloat(LerpUnclamped(MinValueAsFloat(), MaxValueAsFloat(), value)); }
    bool ValueReachedMax() const { return ValueAsFloat() >= MaxValueAsFloat(); }
    bool ValueReachedMin() const { return ValueAsFloat() <= MinValueAsFloat(); }

    void SetValue(float value) { ValueAsFloat(value); }
    void SetValue(const Ref<NumberBehaviour>& other);
    void SetValueToMax() { ValueAsFloat(MaxValueAsFloat()); }
    void SetValueToMin() { ValueAsFloat(MinValueAsFloat()); }
    void Add(float amount) { ValueAsFloat(ValueAsFloat() + amount); }
    void Add(const Ref<NumberBehaviour>& other) { Add(other->ValueAsFloat()); }
    void Subtract(float amount) { ValueAsFloat(ValueAsFloat() - amount); }
    void Subtract(const Ref<NumberBehaviour>& other) { Subtract(other->ValueAsFloat()); }

    using Component::Get;
    static float Get(const NumberBehaviour* number, float fallback);
    static void Set(NumberBehaviour* number, float value);
    /// Writes a number that is made when it is first needed: on the owner, or on an object of its own.
    template<class Kind>
    static void Set(Ref<Kind>& slot, float value, SceneObject* owner)
    {
        if (!slot)
            slot = (owner ? owner : SceneObject::Make(TypeOf<Kind>().name))->template Add<Kind>();
        slot->SetValue(value);
    }

protected:
    void OnValueAsFloatChanged(float amount) { ValueAsFloatChanged.Raise(this, amount); }
    /// A value that is no number would stay for ever, as nothing compares with it.
    bool Accepts(float value) const;

private:
    DESCRIBE(NumberBehaviour, Component, (),
        ((void(float))MaxValueAsFloat, (void(float))MinValueAsFloat, (void(float))ValueAsFloat,
            (void(float))Progress, ValueReachedMax, ValueReachedMin, (void(float))SetValue,
            (void(const Ref<NumberBehaviour>&))SetValue, SetValueToMax, SetValueToMin, (void(float))Add,
            (void(const Ref<NumberBehaviour>&))Add, (void(float))Subtract,
            (void(const Ref<NumberBehaviour>&))Subtract))
};

}
