/*
 * Carries a palette colour to where it is seen: one component paints it on its own object, the
 * other raises it as an event whenever its actor changes. Both can destroy themselves after the
 * first time.
 */
#include "framework/values/ColorPalette.h"
#include "engine/rendering/SpriteRenderer.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/values/ColorDisplayer.h"

namespace framework {

std::string ColorPaletteColor::FormatTextWithColorCode(std::string_view text) const
{
    return Strings::Format("<color={0}>{1}</color>", ColorCode(), text);
}

void ColorPaletteColorDisplayer::PaletteColor(ColorPaletteColor* value)
{
    // Setting the same palette colour again paints nothing; Display does.
    if (value == paletteColor)
        return;
    paletteColor = value;
    Display();
}

void ColorPaletteColorDisplayer::Display()
{
    const auto show = [this](const auto& thing) {
        if (thing)
            thing->Color(*paletteColor);
        return bool(thing);
    };
    // A ColorDisplayer takes precedence; without one, all three others are tried, not just the
    // first found.
    if (paletteColor && !show(Get<ColorDisplayer>())) {
        show(Get<UiText>());
        show(Get<Graphic>());
        show(Get<SpriteRenderer>());
    }
    if (destroyAfterDisplay)
        Destroy(this);
}

void ColorPaletteColorSync::OnActorChanged(Ref<ColorPaletteColor> previous)
{
    AgentBehaviour::OnActorChanged(previous);
    Sync();
}

void ColorPaletteColorSync::Sync()
{
    const Ref<ColorPaletteColor> shown = Actor();
    // Without an actor, listeners get white.
    onColorChanged.Raise(shown ? shown->color : Color::White);
    if (destroyAfterDisplay)
        Destroy(this);
}

}
