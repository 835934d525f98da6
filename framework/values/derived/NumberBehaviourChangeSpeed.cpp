/*
 * Checks on each frame whether the interval has passed, then divides the way the watched number
 * went by the seconds it took and writes that speed as its own value. Enabling takes the present
 * time and value as the base, so the first measurement covers only what happens afterwards.
 */
#include "framework/values/StoredNumbers.h"

namespace framework {

/// Toolbox: How fast another number changes, per second. Its range grows to all the speeds it has seen.
class NumberBehaviourChangeSpeed : public FloatBehaviour
{
public:
    Ref<NumberBehaviour> numberBehaviour;
    float speedUpdateInterval = 0.1f; ///< Seconds from one measurement to the next.
    bool logInfo = false;

    void OnEdited()
    {
        speedUpdateInterval = Clamp(speedUpdateInterval, 0.01f, 1);
        FloatBehaviour::OnEdited();
    }
    void OnEnable() override
    {
        lastUpdateTime = Time::Now();
        lastUpdateValue = Get(numberBehaviour, 0.0f);
        Value(0);
    }
    void OnFrame() override
    {
        const float seconds = Time::Now() - lastUpdateTime;
        // The test for 0 keeps the division below from running on no time at all.
        if (!numberBehaviour || seconds <= 0 || seconds < speedUpdateInterval)
            return;
        const float value = numberBehaviour->ValueAsFloat();
        const float way = value - std::exchange(lastUpdateValue, value);
        lastUpdateTime = Time::Now();
        const float speed = way / seconds;
        // The bounds must grow first, because Value clamps: in a range of 0 to 1, a speed of -12
        // would be stored as 0.
        MinValue(std::min(speed, minValue));
        MaxValue(std::max(speed, maxValue));
        Value(speed);
        if (logInfo)
            Log::Info({}, "{0}.speed = {1:0.00}, deltaTime = {2:0.00}, deltaValue = {3:0.00}",
                numberBehaviour->Name(), currentValue, seconds, way);
    }

private:
    float lastUpdateTime = 0;
    float lastUpdateValue = 0;

    DESCRIBE(NumberBehaviourChangeSpeed, FloatBehaviour, (numberBehaviour, speedUpdateInterval, logInfo),
        (OnEdited))
};

}
