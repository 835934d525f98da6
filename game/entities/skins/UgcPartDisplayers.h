// What shows the parts of the skin that a `UgcSkinDisplayer` above hands down.
#pragma once
#include "framework/ui/displays/ContentDisplayer.h"
#include "framework/values/ColorDisplayer.h"
#include "game/entities/skins/UgcPartName.h"

namespace game {

using UgcSkinChildDisplayer = ContentDisplayerChildBehavior<UgcSkin>;

/// Shows a colour of the skin, and the authored look again when a skin lacks it.
class UgcSkinColorDisplayer : public NamesUgcPart<UgcSkinChildDisplayer>
{
public:
    std::vector<Ref<ColorDisplayer>> colorDisplayers;
    bool revertToDefaultColorOnNull = true;

    void UpdateDisplay(Ref<UgcSkin> skin) override;

private:
    struct DefaultLook
    {
        Ref<Material> material;
        std::optional<Color> ownColor; ///< Of a material that is painted itself, as the renderer owns it.
        Color graphicColor;
    };
    void StoreDefaults();
    static void Revert(ColorDisplayer& displayer, const DefaultLook& look);

    std::optional<std::vector<DefaultLook>> defaults; ///< One for each displayer.

    DESCRIBE(UgcSkinColorDisplayer, NamesUgcPart<UgcSkinChildDisplayer>,
        (colorDisplayers, revertToDefaultColorOnNull))
};

class UgcSkinTextureDisplayer : public NamesUgcPart<ContentTexturePropertyDisplayer<UgcSkin>>
{
public:
    Ref<Texture> defaultTexture;

    Texture* GetTextureToDisplay(Ref<UgcSkin> skin) override;

    DESCRIBE(UgcSkinTextureDisplayer, NamesUgcPart, (defaultTexture))
};

class UgcSkinTextDisplayer : public NamesUgcPart<ContentTextPropertyDisplayer<UgcSkin>>
{
public:
    LocalizedText defaultText;

    std::string GetTextToDisplay(Ref<UgcSkin> skin) override;

    DESCRIBE(UgcSkinTextDisplayer, NamesUgcPart, (defaultText))
};

/// Toolbox: Gives the audio source beside it a sound of the skin; others play it.
class UgcSkinAudioClipDisplayer : public UgcSkinChildDisplayer
{
public:
    Ref<IdentifierAsset> identifier;
    Ref<AudioClip> defaultClip;
    BoundEvent<> onLoadedClip, onDefaultClip;

    void UpdateDisplay(Ref<UgcSkin> skin) override;

    DESCRIBE(UgcSkinAudioClipDisplayer, UgcSkinChildDisplayer,
        (identifier, defaultClip, onLoadedClip, onDefaultClip))
};

/// Toolbox: Writes parts of the skin into the materials of its object's render parts. What the skin lacks
/// stays as it is.
class UgcSkinRenderPartDisplayer : public UgcSkinChildDisplayer
{
public:
    struct MaterialPropertySetting
    {
        Ref<IdentifierAsset> identifier;
        std::string materialPropertyName; ///< Empty: the main colour or texture.

        DESCRIBE(MaterialPropertySetting, void, (identifier, materialPropertyName))
    };
    std::vector<int> partIndexes{0};
    std::vector<MaterialPropertySetting> colorSettings, textureSettings, floatSettings;

    void UpdateDisplay(Ref<UgcSkin> skin) override;

private:
    void UpdateMaterial(Material& material, const UgcSkin* skin) const;

    DESCRIBE(UgcSkinRenderPartDisplayer, UgcSkinChildDisplayer,
        (partIndexes, colorSettings, textureSettings, floatSettings))
};

}
