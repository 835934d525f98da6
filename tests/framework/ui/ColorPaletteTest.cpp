/*
 * Checks that a palette colour reaches the text and the sprite beside its displayer, and that a
 * displayer can remove itself after use.
 */
#include "framework/values/ColorPalette.h"
#include "engine/rendering/SpriteRenderer.h"
#include "engine/ui/graphics/UiText.h"

using namespace framework;

TEST(ColorPalette, ColoursObjectsAndTexts)
{
    TestGame game(R"(
- name: Shown
  components: [UiText, SpriteRenderer, ColorPaletteColorDisplayer]
- name: Once
  components: [ColorPaletteColorSync: {destroyAfterDisplay: true}]
)");
    auto* red = Create<ColorPaletteColor>("red", [](ColorPaletteColor& made) { made.color = Color::Red; });
    EXPECT_EQ(red->FormatTextWithColorCode("Stop"), "<color=#FF0000FF>Stop</color>");

    auto* displayer = game.Get<ColorPaletteColorDisplayer>("Shown");
    displayer->SetPaletteColor(red);
    EXPECT_EQ(game.Get<UiText>("Shown")->Color(), Color::Red);
    EXPECT_EQ(game.Get<SpriteRenderer>("Shown")->Color(), Color::Red);
    // The text is painted white from outside. Neither giving the same red again nor giving the
    // displayer, which is no palette colour and so clears the choice, may change that.
    game.Get<UiText>("Shown")->Color(Color::White);
    displayer->SetPaletteColor(red);
    displayer->SetPaletteColor(displayer);
    EXPECT_EQ(displayer->PaletteColor(), nullptr);
    EXPECT_EQ(game.Get<UiText>("Shown")->Color(), Color::White);

    game.Frames();
    // The component goes after its first display, even though no colour was ever given to it.
    EXPECT_EQ(game.Get<ColorPaletteColorSync>("Once"), nullptr);
}
