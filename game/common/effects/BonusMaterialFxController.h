#pragma once
#include "engine/rendering/Renderer.h"
#include "framework/values/ColorPalette.h"
#include "framework/wiring/TransformOf.h"
#include "game/Game.h"

namespace game {

/// Lets objects glow or flash for a while by one more material on top of their own, whose colour runs through
/// a gradient.
class BonusMaterialFxController : public Component
{
public:
    Ref<Transform> fxTarget;
    bool includeInactive = false;
    Ref<Material> fxMaterial; ///< Each renderer gets a copy.
    float fxTime = 1;         ///< Seconds of one pass through the gradient.
    bool loop = false;
    std::string materialColorName; ///< Empty: the main colour.
    Gradient fxGradient;
    float colorMultiplier = 1;
    bool colorMultiplierIgnoreAlpha = true;
    float colorMultiplierFadeInTime = 0; ///< At the start of each pass.
    float colorMultiplierFadeOutTime = 0;
    bool ignoreTimeScale = false;

    Transform* FxTarget() const { return fxTarget; }
    void FxTarget(Transform* value) { fxTarget = value; }
    bool Loop() const { return loop; }
    void Loop(bool value) { loop = value; }
    float FxTime() const { return fxTime; }
    void FxTime(float value) { fxTime = value; }
    float ColorMultiplier() const { return colorMultiplier; }
    void ColorMultiplier(float value) { colorMultiplier = std::max(value, 0.0f); }
    bool IsPlaying() const { return !activeFxs.empty(); }

    /// An object, or anything on it.
    void SetFxTarget(EngineObject* target) { fxTarget = TransformOf(target); }
    void AddFxTo(EngineObject* target);
    void AddFxTo();
    /// They fade out.
    void StopFxs();
    void StopFxsInstantly();
    /// Until the next frame nothing of any glow is seen: only the player needs them, no photograph does.
    static void DimAll();

    void MutiplyColorGradientBy(Color color);
    void MutiplyColorGradientBy(ColorPaletteColor* color);
    void SetSingleColorGradient(Color color) { fxGradient = Gradient({{color, 0}}, {{color.a, 0}}); }
    void SetSingleColorGradient(ColorPaletteColor* color);

    void OnEnable() override { switchedOn.push_back(this); }
    void OnDisable() override
    {
        std::erase(switchedOn, this);
        StopFxsInstantly();
    }
    void OnDeactivated() override { StopFxsInstantly(); }

private:
    /// The effect on one renderer.
    struct FxInfo
    {
        Ref<Renderer> renderer;
        Ref<Material> fxMaterialInstance;
        bool hasStopped = false;

        bool IsValidToApplyFx() const;
        void RemoveMaterial() const;
    };

    void AddFx(Renderer& renderer);
    Routine Play(std::shared_ptr<FxInfo> fx);
    Routine FadeOut(std::shared_ptr<FxInfo> fx, float factor);
    void Paint(const FxInfo& fx, Color color) const;
    float DeltaTime() const { return ignoreTimeScale ? Time::UnscaledDelta() : Time::Delta(); }

    static inline std::vector<BonusMaterialFxController*> switchedOn;
    std::vector<std::shared_ptr<FxInfo>> activeFxs;

    DESCRIBE(BonusMaterialFxController, Component,
        (fxTarget, includeInactive, fxMaterial, fxTime, loop, materialColorName, fxGradient, colorMultiplier,
            colorMultiplierIgnoreAlpha, colorMultiplierFadeInTime, colorMultiplierFadeOutTime,
            ignoreTimeScale),
        ((void(Transform*))FxTarget, (void(bool))Loop, (void(float))FxTime, (void(float))ColorMultiplier,
            IsPlaying, SetFxTarget, (void(EngineObject*))AddFxTo, (void())AddFxTo, StopFxs, StopFxsInstantly,
            (void(Color))MutiplyColorGradientBy, (void(ColorPaletteColor*))MutiplyColorGradientBy,
            (void(Color))SetSingleColorGradient, (void(ColorPaletteColor*))SetSingleColorGradient))
};

}
