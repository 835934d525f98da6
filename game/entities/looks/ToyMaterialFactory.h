#pragma once
#include "framework/wiring/SerializableDictionary.h"
#include "game/entities/looks/ToyMaterialSettings.h"

namespace game {

/// Makes the materials of toys: copies of a template for each kind, painted as a setting says.
class ToyMaterialFactory : public DataAsset
{
public:
    struct MaterialTemplateDict : SerializableDictionary<ToyMaterialSetting::MaterialType, Ref<Material>>
    {
        DESCRIBE(MaterialTemplateDict, SerializableDictionary, ())
    };

    MaterialTemplateDict materialTemplateDict;
    Ref<Material> defaultMaterial; ///< For kinds without a template.

    /// That of the scene's resources, or none.
    static ToyMaterialFactory* Instance();

    /// A new one, which belongs to the caller; none without a factory. No setting gives the default one.
    static Material* CreateMaterial(const ToyMaterialSetting* setting);
    static Material* CreateMaterial(const ToyMaterialSetting& setting) { return CreateMaterial(&setting); }
    Material* FindTemplateMaterial(const ToyMaterialSetting* setting) const;
    /// No texture takes the sticker off.
    static void SetupStickerTexture(Material* material, Texture* stickerTexture, float stickerTiling);

    DESCRIBE(ToyMaterialFactory, DataAsset, (materialTemplateDict, defaultMaterial))
};

/// What the toy shader does to the colours of a bleached material.
namespace BleachColorShaderUtilities {

inline bool IsBleachColorEnabled(const Material* material)
{
    return material && material->HasKeyword("_BLEACH");
}
/// Only the red counts.
inline Color ToBleachColor(Color color)
{
    const float grey = 0.3f + 0.7f * Clamp01(color.r);
    return {grey, grey, grey, color.a};
}

}

}
