/*
 * Turns a design into a live effect. The template comes from the design itself or, failing that,
 * from the dictionary by its id; it is copied through a spawner or directly, and the copy then
 * gets its visibility and colour. A null result means that there was no template or that the copy
 * carries no effect.
 */
#include "game/props/EmFxDesign.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/values/ColorPalette.h"
#include "game/props/EmFx.h"

namespace game {

Color EmFxDesign::OverrideColor::Color() const { return paletteColor ? paletteColor->color : color; }

void EmFxDesign::OverrideColor::OnBeforeSerialize()
{
    // Only a tint reads the palette, so the other methods don't keep a reference to it when they
    // are saved.
    if (method != OverrideMethod::Tint)
        paletteColor = nullptr;
}

EmFx* EmFxDesign::FxTemplate() const
{
    if (fxTemplate)
        return fxTemplate;
    const EnumIdEmFxDict* effects = EnumIdEmFxDict::Instance();
    return effects ? effects->Find(fxId).Get() : nullptr;
}

EmFx* EmFxDesign::Spawn(TemplateSpawner* spawner) const
{
    const Ref<EmFx> source = FxTemplate();
    if (!source)
        return nullptr;
    const SceneObject* made = spawner ? spawner->SpawnTemplate(source->object) : Instantiate(source->object);
    EmFx* effect = made ? made->Get<EmFx>().Get() : nullptr;
    if (!effect) {
        Log::Warning(
            spawner, "No {0} came of the spawner {1} and the template {2}.", "EmFx", Ref(spawner), source);
        return nullptr;
    }
    effect->SetParticleVisibility(particleVisibility);
    // With `None` the copy keeps the colour it came with.
    if (overrideColor.method == OverrideColor::OverrideMethod::InheritEntity)
        effect->InheritEntityColor(true);
    else if (overrideColor.method == OverrideColor::OverrideMethod::Tint)
        effect->SetColor(overrideColor.Color());
    return effect;
}

}
