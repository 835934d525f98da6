/*
 * Keeps a list of named wishes, takes the strongest and moves the renderers below to the layer for
 * it. SetEffect and RemoveEffect touch the layers only if the strongest wish changes; while
 * disabled they merely store it, and OnEnable applies it. A parent that has an effect keeps this
 * one from moving anything.
 */
#include "game/common/graphics/SeeThroughEffect.h"
#include "engine/data/ProjectSettings.h"
#include "engine/rendering/Renderer.h"

namespace game {

int SeeThroughEffect::ShadowSeeThroughLayer() { return ProjectSettings::Current().Layer("Ignore Raycast"); }

int SeeThroughEffect::TransparentSeeThroughLayer() { return ProjectSettings::Current().Layer("Water"); }

void SeeThroughEffect::SetEffect(std::string_view name, EffectType effectType)
{
    auto layer = std::ranges::find(effectLayers, name, &EffectLayer::name);
    // A new entry starts with None, so asking for None under a new name moves nothing.
    if (layer == effectLayers.end())
        layer = effectLayers.insert(layer, {std::string(name)});
    if (std::exchange(layer->effectType, effectType) != effectType)
        UpdateCurrentEffect();
}

void SeeThroughEffect::RemoveEffect(std::string_view name)
{
    if (std::erase_if(effectLayers, [name](const EffectLayer& layer) { return layer.name == name; }))
        UpdateCurrentEffect();
}

void SeeThroughEffect::OnEnable()
{
    // The search begins at the parent, else it would find this component itself.
    parentEffect = object->Parent() ? object->Parent()->GetAbove<SeeThroughEffect>() : nullptr;
    currentEffect = StrongestEffect();
    Apply(currentEffect);
}

SeeThroughEffect::EffectType SeeThroughEffect::StrongestEffect() const
{
    // Relies on the order of the enum's values: wishes for Shadow, 1, and Transparent, 2, give
    // Transparent. An empty list gives None.
    EffectType strongest = EffectType::None;
    for (const EffectLayer& layer : effectLayers)
        strongest = std::max(strongest, layer.effectType);
    return strongest;
}

void SeeThroughEffect::UpdateCurrentEffect()
{
    const EffectType strongest = StrongestEffect();
    if (std::exchange(currentEffect, strongest) != strongest && Enabled())
        Apply(strongest);
}

void SeeThroughEffect::Apply(EffectType effect)
{
    if (parentEffect && parentEffect->currentEffect != EffectType::None)
        return;
    const int layer = effect == EffectType::Transparent ? TransparentSeeThroughLayer()
        : effect == EffectType::Shadow                  ? ShadowSeeThroughLayer()
                                                        : 0;
    const auto move = [layer](Renderer& renderer) { renderer.object->Layer(layer); };
    object->EachBelow<MeshRenderer>(move, true);
    object->EachBelow<SkinnedMeshRenderer>(move, true);
}

}
