/*
 * Measures how much light reaches a sensor from the lights in a shared list. Components beside the
 * lights add and remove them as they are enabled and disabled. At intervals the sensor walks that
 * list, weighs each light by distance, and stores the single results, their sum and an average
 * position weighted by intensity.
 */
#include "game/entities/sensing/LightAwareness.h"
#include "engine/rendering/Light.h"
#include "engine/system/Reset.h"

namespace game {

namespace {

std::vector<Ref<Light>> allLights;
const ResetAtStart reset{[] { allLights.clear(); }};

}

const std::vector<Ref<Light>>& LightsStorage::AllLights() { return allLights; }

void LightsStorage::Add(Light* light)
{
    // Entries of destroyed lights are dropped here, so the list doesn't grow with dead ones as new
    // lights come in.
    FindAllLightsInScene();
    if (light && std::find(allLights.begin(), allLights.end(), light) == allLights.end())
        allLights.push_back(light);
}

void LightsStorage::Remove(const Light* light) { std::erase(allLights, light); }
void LightsStorage::FindAllLightsInScene() { std::erase(allLights, nullptr); }

/// Has sensors notice the light beside it.
class AddToLightsStorage : public Component
{
public:
    void OnEnable() override { LightsStorage::Add(Get<Light>()); }
    void OnDisable() override { LightsStorage::Remove(Get<Light>()); }

    DESCRIBE(AddToLightsStorage, Component, ())
};

void LightAwareness::OnStart()
{
    // So that many sensors don't all measure in the same frame.
    if (updateInterval > 0)
        updateIntervalCounter = Random::Range(0, updateInterval);
}

void LightAwareness::OnFrame()
{
    // The counter is tested before it is lowered: set to 2, it skips two frames and measures on
    // the third. With an interval of 0 it measures on each frame.
    if (updateIntervalCounter-- > 0)
        return;
    UpdateAwareness();
    updateIntervalCounter = updateInterval;
}

void LightAwareness::UpdateAwareness()
{
    const Vec3 sensor = SensorPosition();
    Vec3 weightedPositions;
    awarenessInfos.clear();
    totalAwareIntensity = 0;
    for (const Ref<Light>& light : LightsStorage::AllLights()) {
        const bool isActiveLight = light && light->EnabledAndActive() && light->Intensity() > 0;
        if (logInfo)
            Log::Info(light, "Light {0} isActiveLight = {1}", light, isActiveLight);
        const float range = light ? std::min(light->Range(), largestRange) : 0;
        const float awareness = isActiveLight ? AwarenessOf(*light, range, sensor) : 0;
        if (awareness <= 0)
            continue;
        const Color color = light->Color();
        const float brightness = lightColorAffectIntensity ? std::max({color.r, color.g, color.b}) : 1;
        // A lamp's intensity goes with the square of its range.
        const bool isLamp = light->Kind() != LightKind::Directional;
        // With a range of 20 and a largestRange of 10, size is 0.5 and the lamp keeps a quarter of
        // its intensity.
        const float size = isLamp && light->Range() > range ? range / light->Range() : 1;
        const float intensity = awareness * light->Intensity() * size * size * brightness;
        awarenessInfos.push_back({light, awareness, intensity});
        totalAwareIntensity += intensity;
        weightedPositions += light->transform->Position() * intensity;
    }
    // Without light the division would be by zero, so the last position stays.
    if (totalAwareIntensity > 0)
        averageAwareLightPosition = weightedPositions / totalAwareIntensity;
}

float LightAwareness::AwarenessOf(const Light& light, float range, Vec3 sensor) const
{
    if (std::ranges::find(ignoredLightTags, light.object->Tag()) != ignoredLightTags.end())
        return 0;
    const bool isSun = light.Kind() == LightKind::Directional;
    const float distance = isSun ? 0 : Distance(light.transform->Position(), sensor);
    // Leaving here also keeps a range of 0 from reaching the division below, as no distance is
    // less than 0.
    if (!isSun && distance >= range)
        return 0;
    const float share = isSun ? 0 : distance / range;
    const auto [full, empty] = defaultLightSetting;
    // With the defaults of 0.05 and 0.6, a lamp of range 10 counts fully up to 0.5 away, by half
    // at 3.25 and not at all from 6. A directional light has a share of 0 and so counts fully.
    return share <= full ? 1 : share >= empty ? 0 : InverseLerp(empty, full, share);
}

}
