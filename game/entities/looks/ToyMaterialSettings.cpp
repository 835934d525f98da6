/*
 * Matches a list of settings to the render parts of a toy by index and has ToyMaterialFactory make
 * a material for each part. A part for which none can be made keeps the one it has. The renaming
 * works on the textures themselves, so it shows wherever they are used.
 */
#include "game/entities/looks/ToyMaterialSettings.h"
#include "engine/system/App.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/entities/looks/ToyMaterialFactory.h"

namespace game {

void ToyMaterialSetting::RenameTextures(const std::string& baseName) const
{
    // A list with one copy is enough, since the copy refers to the same textures.
    ToyMaterialSettings alone;
    alone.settings = {*this};
    alone.RenameTextures(baseName);
}

// A picture that serves several ends is called after the first one.
void ToyMaterialSettings::RenameTextures(const std::string& baseName) const
{
    if (!App::IsEditor())
        return;
    std::vector<Ref<Texture>> named;
    for (const auto& [field, ending] : {std::pair(&ToyMaterialSetting::texture, ""),
             {&ToyMaterialSetting::emissionTexture, "_e"}, {&ToyMaterialSetting::stickerTexture, "_sticker"}})
    {
        std::vector<Ref<Texture>> group;
        for (const ToyMaterialSetting& setting : settings)
            if (const Ref<Texture>& texture = setting.*field; texture && !std::ranges::count(named, texture))
            {
                named.push_back(texture);
                group.push_back(texture);
            }
        // With the base name "cat", two main textures become "cat_0" and "cat_1", and a single
        // emission texture "cat_e". The numbers count distinct textures, not settings.
        for (size_t i = 0; i < group.size(); ++i)
            group[i]->Name(baseName + (group.size() > 1 ? "_" + std::to_string(i) : "") + ending);
    }
}

void ToyMaterialSettings::ApplyTo(ObjectRenderPartsInfo* renderPartsInfo) const
{
    // An empty list leaves the toy as it is, whereas CreateMaterialAtIndex would answer it with
    // the default material.
    if (!renderPartsInfo || settings.empty())
        return;
    const auto& parts = renderPartsInfo->Parts();
    for (int i = 0; i < std::ssize(parts); ++i)
        if (Material* material = CreateMaterialAtIndex(i))
            parts[i]->SharedMaterial(material);
}

Material* ToyMaterialSettings::CreateMaterialAtIndex(int index) const
{
    const int last = static_cast<int>(settings.size()) - 1;
    // With two settings, index 5 gives the second and -1 the first.
    return ToyMaterialFactory::CreateMaterial(last < 0 ? nullptr : &settings[Clamp(index, 0, last)]);
}

}
