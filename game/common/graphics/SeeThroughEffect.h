#pragma once
#include "game/Game.h"

namespace game {

/// Lets the camera see an object through whatever hides it, by moving its renderers to a layer that is drawn
/// so. Many may ask for it, each under a name, and the strongest wish wins.
class SeeThroughEffect : public Component
{
public:
    enum class EffectType
    {
        None = 0,
        Shadow = 1,
        Transparent = 2
    };
    /// What one of them asks for.
    struct EffectLayer
    {
        std::string name = "default";
        EffectType effectType = EffectType::None;

        DESCRIBE(EffectLayer, void, (name, effectType))
    };
    std::vector<EffectLayer> effectLayers;

    static int ShadowSeeThroughLayer();
    static int TransparentSeeThroughLayer();

    EffectType CurrentEffect() const { return currentEffect; }
    void SetEffect(std::string_view name, EffectType effectType);
    void RemoveEffect(std::string_view name);
    void SetEffectToNone(std::string_view name) { SetEffect(name, EffectType::None); }
    void SetEffectToShadow(std::string_view name) { SetEffect(name, EffectType::Shadow); }
    void SetEffectToTransparent(std::string_view name) { SetEffect(name, EffectType::Transparent); }
    void SetEffectToNone() { SetEffectToNone("default"); }
    void SetEffectToShadow() { SetEffectToShadow("default"); }
    void SetEffectToTransparent() { SetEffectToTransparent("default"); }
    /// For who has added renderers below it.
    void ForceApplyCurrentEffect() { Apply(currentEffect); }

    void OnEnable() override;
    void OnDisable() override { Apply(EffectType::None); }

private:
    EffectType StrongestEffect() const;
    void UpdateCurrentEffect();
    void Apply(EffectType effect);

    EffectType currentEffect = EffectType::None;
    Ref<SeeThroughEffect> parentEffect; ///< Governs all below it while it has an effect.

    DESCRIBE(SeeThroughEffect, Component, (effectLayers),
        ((void())SetEffectToNone, (void())SetEffectToShadow, (void())SetEffectToTransparent,
            (void(std::string_view))SetEffectToNone, (void(std::string_view))SetEffectToShadow,
            (void(std::string_view))SetEffectToTransparent, RemoveEffect, ForceApplyCurrentEffect,
            CurrentEffect))
};
DESCRIBE_ENUM(SeeThroughEffect::EffectType, None, Shadow, Transparent)

}
