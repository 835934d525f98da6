#include "framework/motion/shakes/ShakeSensor.h"
#include "framework/wiring/Transforms.h"

namespace framework {

void ShakeSensor::AddShaker(Shaker* shaker)
{
    if (!shaker)
        return;
    if (std::find(shakers.begin(), shakers.end(), shaker) != shakers.end())
        Log::Warning(this, "{0} is already in {1}'s shakers List. Cannot add it again.", *shaker, *this);
    else
        shakers.push_back(shaker);
}

void ShakeSensor::RemoveShaker(Shaker* shaker)
{
    std::erase_if(shakers, [shaker](const Ref<Shaker>& one) { return !one || one == shaker; });
}

void ShakeSensor::GetTargets()
{
    targets.clear();
    for (Component* component : object->Components())
        if (auto* source = component->As<ShakeSource>())
            targets.push_back(source);
}

void ShakeSensor::OnAuthored()
{
    if (channels.empty())
        GetTargets();
}

void ShakeSensor::OnFrame()
{
    ClearSensedShakeIntensity();
    if (autoGetTargets)
        GetTargets();
    for (const Ref<ShakeSource>& source : targets)
        if (source && source->IsPlaying())
            SenseShake(*source);
    if (targets.empty())
        for (const ShakeSource* source : ShakeSource::GlobalInstances())
            if (std::find(channels.begin(), channels.end(), source->channel) != channels.end())
                SenseShake(*source);
    for (size_t i = 0; i < shakers.size(); ++i)
        if (Shaker* shaker = shakers[i])
            shaker->Shake(shakeIntensity);
    if (logInfo)
        Log::Info(this, ">>> Total shake intensity = {0:f2}", shakeIntensity);
}

void ShakeSensor::SenseShake(const ShakeSource& source)
{
    const Vec3 felt = source.GetShakeIntensityAtPosition(*transform);
    shakeIntensity =
        intensityBlendMode == IntensityBlendMode::Max ? Max(shakeIntensity, felt) : shakeIntensity + felt;
    if (logInfo)
        Log::Info(&source, "<color={0}>Source {1} shake intensity = {2:f2}</color>",
            felt == Vec3::Zero ? "grey" : "green", source.Name(), felt);
}

void Shaker::Sensor(ShakeSensor* value)
{
    if (value == sensor)
        return;
    if (EnabledAndActive()) {
        if (sensor)
            sensor->RemoveShaker(this);
        if (value)
            value->AddShaker(this);
    }
    sensor = value;
}

void Shaker::OnEnable()
{
    if (sensor)
        sensor->AddShaker(this);
    else
        Log::Warning(this, "{0} Shaker.Sensor is null!", HierarchyName(transform));
}

void Shaker::OnDisable()
{
    if (sensor)
        sensor->RemoveShaker(this);
}

}
