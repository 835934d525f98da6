#include "framework/ui/displays/NumberDisplayer.h"
#include "framework/wiring/TransitionManager.h"

namespace framework {

/// Toolbox: Shows whole numbers with leading zeros.
class DigitalDisplayer : public NumberTextDisplayer
{
public:
    enum class FloatToIntMethods
    {
        Floor,
        Ceil,
        Round
    };

    int digitsCount = 3;
    int maxValue = 0; ///< 0: no limit.
    FloatToIntMethods floatToIntMethod = FloatToIntMethods::Round;
    std::string stringFormat; ///< Empty: what the count of digits asks for.

    std::string FormatNumberValueToString(float shown) override
    {
        if (stringFormat.empty())
            stringFormat = digitsCount < 1 ? "{0}" : "{0:" + std::string(digitsCount, '0') + "}";
        if (maxValue != 0)
            shown = std::min(shown, static_cast<float>(maxValue));
        return Strings::Format(stringFormat, ToInt(shown));
    }

private:
    int ToInt(float shown) const
    {
        switch (floatToIntMethod) {
        case FloatToIntMethods::Floor:
            return FloorToInt(shown);
        case FloatToIntMethods::Ceil:
            return CeilToInt(shown);
        default:
            return RoundToInt(shown);
        }
    }

    DESCRIBE(DigitalDisplayer, NumberTextDisplayer, (digitsCount, maxValue, floatToIntMethod, stringFormat))
};
DESCRIBE_ENUM(DigitalDisplayer::FloatToIntMethods, Floor, Ceil, Round)

/// Toolbox: Shows a number with a fixed count of decimals.
class FloatNumberDisplayer : public NumberTextDisplayer
{
public:
    int floatPrecision = 1; ///< 0: as many as it has.

    std::string FormatNumberValueToString(float shown) override
    {
        return floatPrecision < 1 ? ToText(shown)
                                  : Strings::Format("{0:0." + std::string(floatPrecision, '0') + "}", shown);
    }

    DESCRIBE(FloatNumberDisplayer, NumberTextDisplayer, (floatPrecision))
};

/// Toolbox: Shows a number inside any text.
class StringFormatNumberDisplayer : public NumberTextDisplayer
{
public:
    std::string format = "Number = {0:0.0}";

    std::string FormatNumberValueToString(float shown) override { return Strings::Format(format, shown); }

    DESCRIBE(StringFormatNumberDisplayer, NumberTextDisplayer, (format))
};

/// Toolbox: Shows a number as so many copies of an object.
class ObjectInstancesNumberDisplayer : public NumberDisplayer
{
public:
    Ref<SceneObject> template_;
    Ref<Transform> root; ///< Its place in the world is the copies' place beside this object.

    void Display(float shown) override
    {
        const size_t count = std::max(0, TruncateToInt(shown));
        for (; instances.size() > count; instances.pop_back())
            Destroy(instances.back());
        while (instances.size() < count) {
            const Ref<SceneObject> instance = Instantiate(template_, root->Position(), root->Rotation());
            instance->SetParent(object, Keep::LocalValues);
            instances.push_back(instance);
        }
    }

private:
    std::vector<Ref<SceneObject>> instances;

    DESCRIBE(ObjectInstancesNumberDisplayer, NumberDisplayer, (template_, root))
};

/// Toolbox: Shows a number by so many things that have come, the others having gone.
class ObjectTransitionsNumberDisplayer : public NumberDisplayer
{
public:
    std::vector<Ref<TransitionManager>> transitions;

    void Display(float shown) override
    {
        const int count = RoundToInt(shown), most = static_cast<int>(transitions.size());
        for (int i = 0; i < most; ++i)
            transitions[i]->Transit(i < count);
        if (count < 0 || count > most)
            Log::Warning(this, "Display value {0} out of display range: {1}~{2}", shown, 0, most);
    }

    void OnAuthored() override
    {
        for (TransitionManager* found : GetAllBelow<TransitionManager>(true))
            transitions.push_back(found);
    }

    DESCRIBE(ObjectTransitionsNumberDisplayer, NumberDisplayer, (transitions))
};

}
