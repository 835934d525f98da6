/*
 * Carries the parts of a skin to whatever shows them: colour displayers, a texture or text
 * property, an audio source, or the materials of render parts. An update looks its part up by id
 * through FindUgcPart, so a missing skin is treated like a skin without that part. The colour,
 * texture, text and audio displayers then fall back to what was authored, while the render part
 * displayer leaves the material as it was. The colour displayer has to remember the authored look
 * itself, which it does before it paints for the first time.
 */
#include "game/entities/skins/UgcPartDisplayers.h"
#include "engine/audio/AudioSource.h"
#include "engine/ui/graphics/Graphic.h"
#include "framework/wiring/Materials.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"

namespace game {

void UgcSkinColorDisplayer::UpdateDisplay(Ref<UgcSkin> skin)
{
    // Must come before the first Display below, or the skin's colour would be remembered as the
    // authored one. An empty list also counts as stored, so this happens once.
    if (!defaults)
        StoreDefaults();
    const UgcColor* part = FindUgcPart<UgcColor>(skin, Identifier());
    // The list is public and may have grown since the defaults were stored. An entry beyond them
    // has no look to go back to and keeps its present one.
    for (size_t i = 0; i < colorDisplayers.size(); ++i) {
        if (!colorDisplayers[i])
            Log::Warning(object, "{0}.colorDisplayers[{1}] is null!", *this, i);
        else if (part && part->HasColor())
            colorDisplayers[i]->Display(part->Color());
        else if (revertToDefaultColorOnNull && i < defaults->size())
            Revert(*colorDisplayers[i], (*defaults)[i]);
    }
}

void UgcSkinColorDisplayer::StoreDefaults()
{
    defaults.emplace();
    // A null displayer gets an empty entry too, so that index i means the same displayer in both
    // lists.
    for (const ColorDisplayer* displayer : colorDisplayers) {
        DefaultLook& look = defaults->emplace_back();
        if (const Renderer* renderer = displayer ? displayer->Get<Renderer>() : nullptr) {
            // Where the renderer owns the material, the colour is painted into that very material.
            // Putting the pointer back would not undo this, so the colour is remembered as well.
            look.material = renderer->SharedMaterial();
            if (look.material && look.material->owner == renderer)
                look.ownColor = displayer->Color();
        }
        if (const Graphic* graphic = displayer ? displayer->Get<Graphic>() : nullptr)
            look.graphicColor = graphic->Color();
    }
}

void UgcSkinColorDisplayer::Revert(ColorDisplayer& displayer, const DefaultLook& look)
{
    Renderer* renderer = displayer.Get<Renderer>();
    // Needs a material both now and in the stored look; otherwise the graphic, if there is one,
    // gets its colour back.
    if (renderer && renderer->SharedMaterial() && look.material) {
        // The material goes back first, so that the colour is displayed on the restored one.
        renderer->SharedMaterial(look.material);
        if (look.ownColor)
            displayer.Display(*look.ownColor);
    } else if (Graphic* graphic = displayer.Get<Graphic>()) {
        graphic->Color(look.graphicColor);
    }
}

Texture* UgcSkinTextureDisplayer::GetTextureToDisplay(Ref<UgcSkin> skin)
{
    const UgcTexture* part = FindUgcPart<UgcTexture>(skin, Identifier());
    // A part that exists but holds no picture counts as missing.
    return part && part->Texture() ? part->Texture() : defaultTexture.Get();
}

std::string UgcSkinTextDisplayer::GetTextToDisplay(Ref<UgcSkin> skin)
{
    // Here a part with empty text still decides: its own default text, or an empty text, is shown.
    // This component's default serves only where the part is missing.
    const UgcText* part = FindUgcPart<UgcText>(skin, Identifier());
    return part ? part->Text() : defaultText.ToString();
}

void UgcSkinAudioClipDisplayer::UpdateDisplay(Ref<UgcSkin> skin)
{
    const UgcAudioClip* part = FindUgcPart<UgcAudioClip>(skin, identifier);
    // The event below follows from the clip and not from where it came: a skin whose clip is the
    // default one raises onDefaultClip, as does null when both are null.
    AudioClip* clip = part && part->Clip() ? part->Clip() : defaultClip.Get();
    if (AudioSource* source = Get<AudioSource>())
        source->Clip(clip);
    (clip == defaultClip ? onDefaultClip : onLoadedClip).Raise();
}

void UgcSkinRenderPartDisplayer::UpdateDisplay(Ref<UgcSkin> skin)
{
    const Ref<ObjectRenderPartsInfo> parts = Get<ObjectRenderPartsInfo>();
    if (!parts)
        return;
    for (const int index : partIndexes) {
        // A bad index costs a warning and the remaining parts are still updated.
        const ObjectRenderPartsInfo::Part part = parts->GetPartAt(index);
        if (!part)
            Log::Warning(object, "Failed to get RenderPart at index {0} from {1}!", index, parts);
        else if (Material* material = part->SharedMaterial())
            UpdateMaterial(*material, skin);
    }
}

void UgcSkinRenderPartDisplayer::UpdateMaterial(Material& material, const UgcSkin* skin) const
{
    for (const auto& [id, property] : colorSettings)
        if (const UgcColor* part = FindUgcPart<UgcColor>(skin, id); part && part->HasColor())
            SetColorFallbackToMain(&material, property, part->Color());
    for (const auto& [id, property] : textureSettings)
        if (const UgcTexture* part = FindUgcPart<UgcTexture>(skin, id); part && part->Texture())
            SetTextureFallbackToMain(&material, property, part->Texture());
    // A number is written whenever its part exists, even 0, whereas a clear colour or an empty
    // picture is skipped.
    for (const auto& [id, property] : floatSettings)
        if (const UgcFloat* part = FindUgcPart<UgcFloat>(skin, id))
            material.Float(property, part->Value());
}

}
