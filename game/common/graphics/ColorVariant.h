#pragma once
#include "game/Game.h"

namespace game {

/// Toolbox: Turns any colour into a related one: a darker shade for an outline, a paler one for a ground.
class ColorVariant : public DataAsset
{
public:
    virtual Color GetVariant(Color color) const = 0;
    static Color GetVariant(Color color, const ColorVariant* variant)
    {
        return variant ? variant->GetVariant(color) : color;
    }

    DESCRIBE(ColorVariant, DataAsset, ())
};

/// Toolbox: Multiplies by another colour or adds it; the opacity stays.
class ColorBlendVariant : public ColorVariant
{
public:
    enum class BlendMode
    {
        Multiply = 0,
        Additive = 1
    };
    BlendMode blendMode = BlendMode::Multiply;
    Color blendColor;

    Color GetVariant(Color color) const override
    {
        return (blendMode == BlendMode::Multiply ? color * blendColor : color + blendColor)
            .WithAlpha(color.a);
    }

    DESCRIBE(ColorBlendVariant, ColorVariant, (blendMode, blendColor))
};
DESCRIBE_ENUM(ColorBlendVariant::BlendMode, Multiply, Additive)

/// Toolbox: Scales and shifts hue, saturation and brightness; the result is opaque.
class ColorHsvVariant : public ColorVariant
{
public:
    struct ChannelVariant
    {
        float multiplier = 1;
        float offset = 0;

        float Of(float channel) const { return channel * multiplier + offset; }

        DESCRIBE(ChannelVariant, void, (multiplier, offset))
    };
    ChannelVariant hueVariant, saturationVariant, brightnessVariant;

    Color GetVariant(Color color) const override
    {
        const auto [h, s, v] = ToHsv(color);
        return FromHsv({hueVariant.Of(h), saturationVariant.Of(s), brightnessVariant.Of(v)}, true);
    }

    DESCRIBE(ColorHsvVariant, ColorVariant, (hueVariant, saturationVariant, brightnessVariant))
};

}
