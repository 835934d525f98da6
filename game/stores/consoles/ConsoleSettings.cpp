// Settings of the consoles that scenes read or ask for. Without a console they are fixed.
#include "framework/values/NumberBehaviour.h"
#include "game/Game.h"

namespace game {

/// Toolbox: A setting between 0 and 1 that the game can only read.
class ConsoleNumber : public NumberBehaviour
{
public:
    float ValueAsFloat() const override { return 1; }
    void ValueAsFloat(float) override {}

    DESCRIBE(ConsoleNumber, NumberBehaviour, ())
};

/// Toolbox: Which button confirms: 0 for the circle, 1 for the cross.
class PS4SystemParamNumber : public ConsoleNumber
{
public:
    enum class ParamType
    {
        EnterButtonAssign = 0
    };

    ParamType paramType = ParamType::EnterButtonAssign;
    bool overrideParam = false;
    float overrideParamValue = 0;

    using ConsoleNumber::ValueAsFloat;
    float ValueAsFloat() const override
    {
        return overrideParam ? overrideParamValue : ConsoleNumber::ValueAsFloat();
    }

    DESCRIBE(PS4SystemParamNumber, ConsoleNumber, (paramType, overrideParam, overrideParamValue))
};
DESCRIBE_ENUM(PS4SystemParamNumber::ParamType, EnterButtonAssign)

/// Toolbox: How much of the picture the television shows.
class PSSafeAreaRatioNumber : public ConsoleNumber
{
    DESCRIBE(PSSafeAreaRatioNumber, ConsoleNumber, ())
};

/// Toolbox: Asks a Nintendo Switch for its faster graphics clock.
class NsIncreaseGpuClock : public Component
{
public:
    bool revertGpuClockOnDisable = true;

    DESCRIBE(NsIncreaseGpuClock, Component, (revertGpuClockOnDisable))
};

}
