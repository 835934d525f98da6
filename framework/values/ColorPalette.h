#pragma once
#include "framework/wiring/Events.h"
#include "framework/wiring/agents/Agent.h"

namespace framework {

/// A colour with a name, so that texts and pictures share one set of them.
class ColorPaletteColor : public DataAsset
{
public:
    Color color;

    operator Color() const { return color; }
    /// "#D8543FFF"
    std::string ColorCode() const { return "#" + WebColor(color); }
    std::string FormatTextWithColorCode(std::string_view text) const;

    DESCRIBE(ColorPaletteColor, DataAsset, (color), (ColorCode))
};

/// Gives its object a colour of the palette.
class ColorPaletteColorDisplayer : public Component
{
public:
    Ref<ColorPaletteColor> paletteColor;
    bool destroyAfterDisplay = false;

    ColorPaletteColor* PaletteColor() const { return paletteColor; }
    void PaletteColor(ColorPaletteColor* value);
    /// None for anything but a colour of the palette.
    void SetPaletteColor(EngineObject* value)
    {
        PaletteColor(value ? value->As<ColorPaletteColor>() : nullptr);
    }

    void OnEnable() override { Display(); }

private:
    void Display();

    DESCRIBE(ColorPaletteColorDisplayer, Component, (paletteColor, destroyAfterDisplay),
        ((void(ColorPaletteColor*))PaletteColor, SetPaletteColor))
};

/// Toolbox: Tells scenes of a colour of the palette; white without one.
class ColorPaletteColorSync : public AgentBehaviour<ColorPaletteColor>
{
public:
    bool destroyAfterDisplay = false;
    ColorEvent onColorChanged;

    void OnEnable() override { Sync(); }

protected:
    void OnActorChanged(Ref<ColorPaletteColor> previous) override;

private:
    void Sync();

    DESCRIBE(ColorPaletteColorSync, AgentBehaviour<ColorPaletteColor>, (destroyAfterDisplay, onColorChanged))
};

}
