/*
 * Builds a new material from a setting. The static CreateMaterial asks the shared factory for the
 * template of the setting's kind, copies it, and writes colours, textures, keywords and sticker
 * onto the copy, so the template stays as it is for the next toy. Where a setting has no texture,
 * the copy keeps what the template had.
 */
#include "game/entities/looks/ToyMaterialFactory.h"
#include "framework/wiring/Materials.h"
#include "game/flow/GameResources.h"

namespace game {

namespace {

void SetKeyword(Material& material, std::string_view keyword, bool isOn)
{
    isOn ? material.EnableKeyword(keyword) : material.DisableKeyword(keyword);
}

void SetTextures(Material& material, const ToyMaterialSetting& setting)
{
    if (setting.texture)
        material.MainTexture(setting.texture);
    if (setting.emissionTexture)
        SetEmissionTexture(&material, setting.emissionTexture);
    if (!setting.texture && !setting.emissionTexture)
        return;
    material.MainTextureScale(Vec2::One * setting.tiling);
    // The offset below centres the mesh's texture coordinates, which mapping by position does not
    // use.
    if (setting.triplanarMapTextures)
        return;
    // With a tiling of 3 the offset is -1, and the middle stays put: 0.5 * 3 - 1 = 0.5.
    material.MainTextureOffset(Vec2::One * ((1 - setting.tiling) / 2)); // Keeps the middle in the middle.
    material.EnableKeyword("_SEPERATE_BASE_TILING");
}

}

ToyMaterialFactory* ToyMaterialFactory::Instance()
{
    return GameResources::Shared(&GameResources::toyMaterialFactory);
}

Material* ToyMaterialFactory::FindTemplateMaterial(const ToyMaterialSetting* setting) const
{
    const Ref<Material> own = setting ? materialTemplateDict.Get(setting->materialType) : nullptr;
    return own ? own : defaultMaterial;
}

Material* ToyMaterialFactory::CreateMaterial(const ToyMaterialSetting* setting)
{
    const ToyMaterialFactory* factory = Instance();
    const Material* plain = factory ? factory->FindTemplateMaterial(setting) : nullptr;
    if (!plain)
        return nullptr;
    Material* material = Copy(plain);
    if (!setting)
        return material;
    material->Color(setting->color);
    SetEmissionColor(material, setting->emissionColor);
    SetTextures(*material, *setting);
    const bool isInWorld = setting->triplanarSpace == ToyMaterialSetting::TriplanarSpace::World;
    // Both keywords are written because the copy inherits the template's, and a leftover one would
    // leave both spaces on.
    SetKeyword(*material, "TRIPLANAR_SPACE_LOCAL", !isInWorld);
    SetKeyword(*material, "TRIPLANAR_SPACE_WORLD", isInWorld);
    if (setting->stickerTexture)
        SetupStickerTexture(material, setting->stickerTexture, setting->stickerTiling);
    return material;
}

void ToyMaterialFactory::SetupStickerTexture(Material* material, Texture* stickerTexture, float stickerTiling)
{
    if (!material)
        return;
    // A null texture switches the keyword off here and is then also written to the slot.
    SetKeyword(*material, "_STICKER_MAP_ENABLED", stickerTexture);
    material->Texture("_StickerMap", stickerTexture);
    // A tiling of 0 is taken as 1; other values pass unchanged.
    material->Float("_StickerTiling", stickerTiling == 0 ? 1 : stickerTiling);
}

}
