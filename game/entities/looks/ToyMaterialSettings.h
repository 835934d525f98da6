#pragma once
#include "engine/rendering/Material.h"
#include "game/Game.h"

namespace framework {
class ObjectRenderPartsInfo;
}

namespace game {

/// What one part of a toy is made of and painted with.
class ToyMaterialSetting
{
public:
    enum class MaterialType
    {
        Polymer = 0,
        PolymerShiny = 1,
        PolymerMatte = 2,
        Denim = 10,
        Cotton = 20,
        MetalFlakes = 30,
        MetalFlakesShiny = 31
    };
    enum class TriplanarSpace
    {
        Local = 0,
        World = 1
    };

    MaterialType materialType = MaterialType::Polymer;
    Color color = Color::White;
    Ref<Texture> texture;
    Color emissionColor = Color::Clear;
    Ref<Texture> emissionTexture;
    float tiling = 1;
    bool triplanarMapTextures = false; ///< By position rather than by the mesh's texture coordinates.
    Ref<Texture> stickerTexture;
    float stickerTiling = 1;
    TriplanarSpace triplanarSpace = TriplanarSpace::Local;

    /// For editors: its pictures are called after one name.
    void RenameTextures(const std::string& baseName) const;

    DESCRIBE(ToyMaterialSetting, void,
        (materialType, color, texture, emissionColor, emissionTexture, tiling, triplanarMapTextures,
            stickerTexture, stickerTiling, triplanarSpace))
};
DESCRIBE_ENUM(ToyMaterialSetting::MaterialType, Polymer, PolymerShiny, PolymerMatte, Denim, Cotton,
    MetalFlakes, MetalFlakesShiny)
DESCRIBE_ENUM(ToyMaterialSetting::TriplanarSpace, Local, World)

/// The look of a whole toy: a setting for each render part, the last one also for all further parts.
class ToyMaterialSettings
{
public:
    std::vector<ToyMaterialSetting> settings;

    /// Each part gets a new material of its own.
    void ApplyTo(ObjectRenderPartsInfo* renderPartsInfo) const;
    /// A new one, which belongs to the caller; none without a factory.
    Material* CreateMaterialAtIndex(int index) const;
    /// For editors: the pictures of all parts are called after one name, numbered where there are several.
    void RenameTextures(const std::string& baseName) const;

    DESCRIBE(ToyMaterialSettings, void, (settings))
};

}
