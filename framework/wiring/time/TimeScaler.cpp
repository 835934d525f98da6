/*
 * Keeps a list of shared numbers and multiplies them into the scale of time. Adding the first one
 * makes a hidden component, which in each of its frames drops numbers without a source, then
 * writes the scale and the physics step. A holder may change the value of its number at any time;
 * the next frame picks it up.
 */
#include "framework/wiring/time/TimeScaler.h"
#include "engine/system/App.h"
#include "engine/system/Reset.h"

namespace framework {

namespace {

constexpr float minFixedDeltaTime = 0.001f;

// Negative means not read yet.
float defaultFixedDeltaTime = -1;
std::vector<TimeScaler::Scale> scaleNumbers;

/// Writes the scale of time in every frame, for as long as the game runs.
class TimeScalerUpdater : public Component
{
public:
    void OnFrame() override
    {
        std::erase_if(
            scaleNumbers, [](const TimeScaler::Scale& number) { return number->source.Identity() == 0; });
        float scale = 1;
        for (const TimeScaler::Scale& number : scaleNumbers)
            scale *= number->value;
        // Must come before the step is written: the first call reads the engine's current step,
        // which would otherwise be a scaled one.
        const float defaultStep = TimeScaler::DefaultFixedDeltaTime();
        Time::Scale(scale);
        // With a default step of 0.02, scales of 0.5 and 0.5 give 0.005; a scale of 0 stops at the
        // minimum.
        Time::PhysicsStep(std::max(minFixedDeltaTime, scale * defaultStep));
    }
    void LogScales()
    {
        Log::Info({}, "{0} scale numbers", scaleNumbers.size());
        for (const TimeScaler::Scale& number : scaleNumbers)
            Log::Info(number->source, number->ToString());
    }

    DESCRIBE(TimeScalerUpdater, Component, (), (LogScales))
};
Ref<TimeScalerUpdater> updater;

ResetAtStart reset{[] {
    defaultFixedDeltaTime = -1;
    scaleNumbers.clear();
}};

}

float TimeScaler::DefaultFixedDeltaTime()
{
    if (defaultFixedDeltaTime < 0)
        defaultFixedDeltaTime = Time::PhysicsStep();
    return defaultFixedDeltaTime;
}

TimeScaler::Scale TimeScaler::AddScale(float value, EngineObject* source)
{
    auto number = std::make_shared<NumberWithSource>(NumberWithSource{value, source});
    AddScale(number);
    // Handed back even if the overload refused to count it.
    return number;
}

void TimeScaler::AddScale(const Scale& number)
{
    // Duplicates are told by pointer, so two numbers of equal value and source both count.
    if (!number || number->source.Identity() == 0 ||
        std::find(scaleNumbers.begin(), scaleNumbers.end(), number) != scaleNumbers.end())
        return;
    scaleNumbers.push_back(number);
    if (!updater && !App::IsQuitting()) {
        updater = SceneObject::Make("TimeScaler Updater")->Add<TimeScalerUpdater>();
        KeepAcrossLoads(updater->object);
    }
}

void TimeScaler::RemoveScale(const Scale& number)
{
    const auto found = std::find(scaleNumbers.begin(), scaleNumbers.end(), number);
    if (found != scaleNumbers.end())
        scaleNumbers.erase(found);
}

void TimeScaler::RemoveScaleFrom(const RefBase& source)
{
    std::erase_if(scaleNumbers, [&](const Scale& number) { return number->source.Identity() == source.id; });
}

}
