// Small components by which scenes hear of the game's time and set it.
#include "framework/wiring/Events.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Tells how fast the game's time runs, and on which side of a threshold.
class TimeScaleEventTrigger : public Component
{
public:
    float targetTimeScale = 0.3f; ///< Counts as below.
    BoundEvent<> onAbove, onBelow;
    FloatEvent onChange;

    void OnEnable() override { Tell(true); }
    void OnFrame() override
    {
        if (Time::Scale() != lastFrameTimeScale)
            Tell((Time::Scale() > targetTimeScale) != (lastFrameTimeScale > targetTimeScale));
    }

private:
    void Tell(bool sideToo)
    {
        const float scale = lastFrameTimeScale = Time::Scale();
        onChange.Raise(scale);
        if (sideToo)
            (scale > targetTimeScale ? onAbove : onBelow).Raise();
    }

    float lastFrameTimeScale = 1;

    DESCRIBE(TimeScaleEventTrigger, Component, (targetTimeScale, onAbove, onBelow, onChange))
};

/// Toolbox: Lets scenes set the length of a physics step.
class TimeAgent : public Component
{
public:
    void SetFixedDeltaTime(float value)
    {
        if (value > 0)
            Time::PhysicsStep(value);
        else
            Log::Warning(this, "Invalid value {0} for {1}!", value, "SetFixedDeltaTime");
    }

    DESCRIBE(TimeAgent, Component, (), (SetFixedDeltaTime))
};

}
