#pragma once
#include "framework/languages/TextDisplayer.h"
#include "framework/wiring/GetOrAdd.h"

namespace framework {

/// Shows a number in some way.
class NumberDisplayer : public Component
{
public:
    float value = 0;

    float Value() const { return value; }
    void Value(float newValue);
    int ValueAsInt() const { return TruncateToInt(value); }
    void ValueAsInt(int newValue) { Value(static_cast<float>(newValue)); }

    virtual void Display(float shown) = 0;

    DESCRIBE(NumberDisplayer, Component, (value), ((void(float))Value, (void(int))ValueAsInt, Display))
};

/// Base of those that show a number as a text.
class NumberTextDisplayer : public NumberDisplayer
{
public:
    Ref<class TextDisplayer> textDisplayer; ///< None: the one on its object, which gets one if need be.

    class TextDisplayer& TextDisplayer() { return GetOrAdd<GenericTextDisplayer>(textDisplayer, *this); }
    float NumberValue() const { return Value(); }
    void NumberValue(float number) { Value(number); }
    /// Counts from the current value to the new one in so many seconds; without any it does nothing.
    void TweenValueTo(float targetValue, float time);

    void Display(float shown) override { TextDisplayer().Text(FormatNumberValueToString(shown)); }
    virtual std::string FormatNumberValueToString(float shown) = 0;

private:
    Routine Tween(float target, float time);

    DESCRIBE(NumberTextDisplayer, NumberDisplayer, (textDisplayer), ((void(float))NumberValue))
};

/// Shows seconds as minutes, seconds and thousandths.
class TimeDisplayer : public NumberTextDisplayer
{
public:
    std::string timeFormat = "[m]'[s]\"[ms]";

    std::string FormatNumberValueToString(float shown) override;

    DESCRIBE(TimeDisplayer, NumberTextDisplayer, (timeFormat))
};

/// Shows a number as so many copies of its spawner's template.
class TemplateSpawnsNumberDisplayer : public NumberDisplayer
{
public:
    const std::vector<Ref<SceneObject>>& Instances() const { return instances; }

    void Display(float shown) override;

private:
    std::vector<Ref<SceneObject>> instances;

    DESCRIBE(TemplateSpawnsNumberDisplayer, NumberDisplayer, ())
};

}
