#pragma once
#include "engine/rendering/Light.h"
#include "framework/saves/SavableAssets.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/hashtags/HashtagFunction.h"

namespace engine {
class ParentConstraint;
}

namespace game {

/// How far and how brightly things of a size and colour shine.
class LightHashtagSettings : public DataAsset
{
public:
    struct Shadow
    {
        float lightIntensityToEnable = 1;
        float lightRangeToEnable = 3;
        float lightRangeForHighRes = 5;
        float lightRangeForMediumRes = 3;
        float lightRangeForSoftShadow = 1;
        float shadowStrength = 0.6f;

        DESCRIBE(Shadow, void,
            (lightIntensityToEnable, lightRangeToEnable, lightRangeForHighRes, lightRangeForMediumRes,
                lightRangeForSoftShadow, shadowStrength))
    };

    Color defaultLightColor; ///< Of a part without a material.
    float rendererRadiusToLightRange = 4;
    float minLightRange = 0.5f;
    float minLightColorLightness = 0.4f; ///< Darker things shine as if they were this light.
    float lightnessToLightIntensity = 0.4f;
    float billboardSizeFactorThreshold = 0.05f; ///< What is thinner for its width is a screen.
    float billboardMeshSinkAmount = 0.01f;      ///< How far behind a screen its light is; 0 for no screens.
    Ref<Texture> billboardLightCookie;
    Shadow shadow;

    DESCRIBE(LightHashtagSettings, DataAsset,
        (defaultLightColor, rendererRadiusToLightRange, minLightRange, minLightColorLightness,
            lightnessToLightIntensity, billboardSizeFactorThreshold, billboardMeshSinkAmount,
            billboardLightCookie, shadow))
};

/// Makes a prop a lamp: the part that looks most like one glows, and a light of its colour goes with it.
class LightHashtagFunc : public HashtagFuncForSingle
{
public:
    Ref<LightHashtagSettings> settings;
    Ref<SavableIntAsset> masterLightUseSkyLight; ///< Above 0 the sky shines instead of a room's main lamp.

    LightHashtagSettings* Settings();
    Light* MyLight() const { return Get<Light>(); }
    ParentConstraint* MyParentConstraint() const;

    /// Dims light and glow, 0 to 1.
    float Brightness() const { return brightness; }
    void Brightness(float value);
    bool IsMasterLight() const { return isMasterLight; }
    void IsMasterLight(bool value);
    /// How much it lights when it isn't dimmed, for comparing lamps.
    float MaxLuminance() const { return maxLuminance; }
    bool MasterLightUseSkyLight() const { return SavableIntAsset::Get(masterLightUseSkyLight) > 0; }
    Color LightColor() const;
    void LightColor(Color value);

    /// At the end of the frame, when the paint is dry.
    void StartUpdateLight();
    void UpdateByBrightness();

    /// The colour that a material shows, its textures and its glow included.
    static Color CalculateTotalColorOfMaterial(const Material* material);
    static Color GetTextureAverageColor(const Texture2D* texture);

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnFunctionInfoChanged() override { StartUpdateLight(); }
    void HandleHashtagChangedCompleted(bool infoHasChanged) override;
    void HandleMasterLightIsDirectionalChanged(Savable<int>*, int) { UpdateByBrightness(); }

    Routine UpdateLightLater();
    void UpdateLight();
    void RemoveGlow();
    std::shared_ptr<RenderPart> GetLightRenderPart() const;
    void FollowPart();
    Vec3 SinkBehindBillboard();
    void SetUpLight(Light& light);
    void AddGlow();
    void SaveMaxBrightnessProperties();

    std::shared_ptr<RenderPart> lightRenderPart;
    Ref<Material> lightRenderPartDefaultMaterial, lightRenderPartEmissiveMaterial;
    float brightness = 1;
    float maxLightIntensity = 1;
    float maxLightRange = 3;
    Color maxEmissionColor;
    float maxLuminance = 0;
    bool isMasterLight = false;
    bool isOutOfDate = false;

    DESCRIBE(LightHashtagFunc, HashtagFuncForSingle, (settings, masterLightUseSkyLight),
        ((void(float))Brightness, (void(bool))IsMasterLight, (void(Color))LightColor, MaxLuminance,
            StartUpdateLight))
};

}
