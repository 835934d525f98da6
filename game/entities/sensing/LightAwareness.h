#pragma once
#include "game/Game.h"

namespace engine {
class Light;
}

namespace game {

/// The lights that sensors notice: those with an `AddToLightsStorage`.
class LightsStorage
{
public:
    static const std::vector<Ref<Light>>& AllLights();
    static void Add(Light* light);
    static void Remove(const Light* light);
    /// Forgets those that are gone; it finds no new ones.
    static void FindAllLightsInScene();
};

/// What a sensor gets of one light.
struct LightAwarenessInfo
{
    Ref<Light> light;
    float awareness = 0; ///< 0 to 1, by distance.
    float awareIntensity = 0;
};

/// A sensor for how brightly a point is lit, by the distances of lights alone: nothing casts a shadow on it.
class LightAwareness : public Component
{
public:
    /// In shares of a light's range.
    struct LightAwarnessSetting
    {
        float fullNormalizedDistance = 0.05f;
        float emptyNormalizedDistance = 0.5f;

        DESCRIBE(LightAwarnessSetting, void, (fullNormalizedDistance, emptyNormalizedDistance))
    };

    LightAwarnessSetting defaultLightSetting{0.05f, 0.6f};
    float largestRange = Unlimited; ///< Lamps that reach farther count as smaller ones that reach so far.
    bool lightColorAffectIntensity = true;
    Vec3 sensorOffset;
    std::vector<std::string> ignoredLightTags;
    int updateInterval = 0; ///< Frames left out between two measurements.
    bool logInfo = false;

    void UpdateAwareness();
    Vec3 SensorPosition() const { return transform->PointToWorld(sensorOffset); }
    float TotalAwareIntensity() const { return totalAwareIntensity; }
    /// In the dark, where the light last came from.
    Vec3 AverageAwareLightPosition() const { return averageAwareLightPosition; }
    const std::vector<LightAwarenessInfo>& AwarenessInfos() const { return awarenessInfos; }

    void OnStart() override;
    void OnFrame() override;

private:
    float AwarenessOf(const Light& light, float range, Vec3 sensor) const;

    int updateIntervalCounter = 0;
    std::vector<LightAwarenessInfo> awarenessInfos;
    float totalAwareIntensity = 0;
    Vec3 averageAwareLightPosition;

    DESCRIBE(LightAwareness, Component,
        (defaultLightSetting, largestRange, lightColorAffectIntensity, sensorOffset, ignoredLightTags,
            updateInterval, logInfo),
        (UpdateAwareness, SensorPosition, TotalAwareIntensity, AverageAwareLightPosition))
};

}
