/*
 * Puts a scale of its own into TimeScaler for some real seconds and takes it out again, by one
 * shared object that is made on first use.
 */
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "framework/wiring/time/TimeScaler.h"

namespace framework {

/// Toolbox: Slows time down for a while, or stops it.
class ScaleTimeCommand : public RoutineCommandBehavior
{
public:
    float timeScale = 0;
    float duration = 1; ///< In real seconds.

    float TimeScale() const { return timeScale; }
    void TimeScale(float value) { timeScale = std::max(value, 0.0f); }
    const TimeScaler::Scale& TimeScaleWithSource()
    {
        if (!timeScaleWithSource)
            timeScaleWithSource = std::make_shared<TimeScaler::NumberWithSource>(1.0f, this);
        return timeScaleWithSource;
    }
    void ScaleTime() { TimeScaleWithSource()->value = timeScale; }
    void RestoreTimeScale() { TimeScaler::RemoveScale(TimeScaleWithSource()); }

protected:
    Routine RoutineCommand() override
    {
        ScaleTime();
        TimeScaler::AddScale(TimeScaleWithSource());
        // Counts unscaled time, since at a scale of 0 the scaled time would stand still and the
        // loop would not end.
        for (double passed = 0; passed < duration; passed += Time::UnscaledDelta()) {
            ScaleTime(); // The scale may have been changed meanwhile.
            co_await NextFrame();
        }
        RestoreTimeScale();
    }
    // A routine that is cut short doesn't reach its last line, so the scale is taken out here.
    void OnStopped() override { RestoreTimeScale(); }

private:
    TimeScaler::Scale timeScaleWithSource;

    DESCRIBE(ScaleTimeCommand, RoutineCommandBehavior, (timeScale, duration),
        ((void(float))TimeScale, ScaleTime, RestoreTimeScale))
};

}
