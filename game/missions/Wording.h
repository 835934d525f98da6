// Filling and tinting the texts that missions and stories show.
#pragma once
#include "framework/languages/LocalizedText.h"
#include "framework/values/ColorPalette.h"
#include "game/Game.h"

namespace game {

/// A pattern that can't be filled gives an empty text and a warning.
std::string FillPlaces(std::string_view pattern, std::span<const FormatArgument> arguments);
std::string FillPlaces(std::string_view pattern, const std::vector<std::string>& texts);

template<class... T>
std::string Filled(const LocalizedText& pattern, const T&... arguments)
{
    return FillPlaces(
        pattern.ToString(), std::array<FormatArgument, sizeof...(T)>{FormatArgument(arguments)...});
}

/// A hash of what a text is made from. Whoever shows the text in every frame makes it anew only when this
/// has changed.
template<class... T>
size_t Digest(const T&... ingredients)
{
    constexpr size_t fnvPrime = 1099511628211u;
    size_t digest = 1;
    ((digest = (digest ^ std::hash<T>()(ingredients)) * fnvPrime), ...);
    return digest;
}

/// An empty text, and any without a colour, stays as it is.
inline std::string Tinted(const std::string& text, const ColorPaletteColor* color)
{
    return color && !text.empty() ? color->FormatTextWithColorCode(text) : text;
}

}
