/*
 * Swaps the materials of render parts for dithering copies while the opacity is below 1, and puts
 * the own ones back at 1 or above. DitherOpacity drives the swap and writes the opacity into the
 * copies, while OnFrame keeps the other properties of the copies up to date. Copies belong to the
 * override that made them and are destroyed when it returns to its own materials.
 */
#include "game/common/effects/DitherTransitionWidget.h"

namespace game {

void DitherTransitionWidget::DitherMaterialSettings::CopyProperties(
    const Material& source, Material& copy) const
{
    // A name that either material lacks is skipped, so the lists may name properties that only
    // some shaders have.
    const auto bothHave = [&](const std::string& name) {
        return source.HasProperty(name) && copy.HasProperty(name);
    };
    for (const std::string& name : syncColorNames)
        if (bothHave(name))
            copy.Color(name, source.Color(name));
    for (const std::string& name : syncFloatNames)
        if (bothHave(name))
            copy.Float(name, source.Float(name));
    for (const std::string& name : syncTextureNames)
        if (bothHave(name))
            copy.Texture(name, source.Texture(name));
}

void DitherTransitionWidget::DitherRenderPartOverride::UseDitherMaterials(
    const DitherMaterialSettings& settings)
{
    // A second call must not get further: it would back up the copies as if they were the part's
    // own materials.
    if (std::exchange(useDitherMaterials, true))
        return;
    backupSharedMaterials = renderPart->SharedMaterials();
    RenderPart::Materials copies;
    for (Material* source : backupSharedMaterials) {
        if (!source || !settings.materialTemplate)
            continue;
        Material* copy = Copy(settings.materialTemplate.Get(), source->Name() + "_dither");
        settings.CopyProperties(*source, *copy);
        materialOverrides.push_back({source, copy});
        copies.push_back(copy);
    }
    renderPart->SharedMaterials(copies);
}

void DitherTransitionWidget::DitherRenderPartOverride::UseOwnMaterials()
{
    if (!std::exchange(useDitherMaterials, false))
        return;
    // The part gets its own materials back before the copies are destroyed, so it does not refer
    // to dead ones in between.
    renderPart->SharedMaterials(std::exchange(backupSharedMaterials, {}));
    for (const DitherMaterialOverride& one : std::exchange(materialOverrides, {}))
        DestroyNow(one.ditherMaterial);
}

void DitherTransitionWidget::RenderPartsInfo(ObjectRenderPartsInfo* value)
{
    if (value == renderPartsInfo)
        return;
    renderPartsInfo = value;
    RebuildOverrides();
}

void DitherTransitionWidget::DitherOpacity(float value)
{
    if (std::exchange(ditherOpacity, value) == value)
        return;
    for (DitherRenderPartOverride& part : ditherRenderPartOverrides) {
        if (value < 1)
            part.UseDitherMaterials(ditherMaterialSettings);
        else
            part.UseOwnMaterials();
        // After a return to the own materials this list is empty, so nothing is written. At 0.4
        // each copy gets 0.4.
        for (const DitherMaterialOverride& one : part.materialOverrides)
            one.ditherMaterial->Float(ditherMaterialSettings.opacityPropertyName, value);
    }
}

void DitherTransitionWidget::OnStart()
{
    // Its manager may have hidden it already.
    const float opacity = ditherOpacity;
    // Rebuilding sets the opacity back to 1, hence the value saved above. With 0 saved, the next
    // call sees a change from 1 to 0 and puts the copies on the new parts.
    RebuildOverrides();
    DitherOpacity(opacity);
}

void DitherTransitionWidget::OnFrame()
{
    // No copies are in use from 1 upward. Below that, the sources may be animated, and the copies
    // have to follow.
    if (ditherOpacity >= 1)
        return;
    for (const DitherRenderPartOverride& part : ditherRenderPartOverrides)
        for (const auto& [source, copy] : part.materialOverrides)
            if (source && copy)
                ditherMaterialSettings.CopyProperties(*source, *copy);
}

void DitherTransitionWidget::OnDisable()
{
    for (DitherRenderPartOverride& part : ditherRenderPartOverrides)
        part.UseOwnMaterials();
}

void DitherTransitionWidget::RebuildOverrides()
{
    ClearOverrides();
    if (renderPartsInfo)
        for (const ObjectRenderPartsInfo::Part& part : renderPartsInfo->Parts())
            ditherRenderPartOverrides.push_back({part});
}

void DitherTransitionWidget::ClearOverrides()
{
    // Must run before the list is cleared, as the overrides hold the only record here of the
    // backed-up materials and of the copies to destroy.
    for (DitherRenderPartOverride& part : ditherRenderPartOverrides)
        part.UseOwnMaterials();
    ditherRenderPartOverrides.clear();
    ditherOpacity = 1;
}

}
