/*
 * Converts colours between float channels, hue with saturation and value, bytes, and web text.
 * Parsing brings names and hex digits to one 32-bit number with red in the highest byte, which
 * FromBits splits into a Color32 that then widens to a Color. Writing goes the other way through
 * Color32, so web text is clamped and rounded to bytes.
 */
#include "engine/maths/Color.h"
#include <algorithm>
#include <charconv>

namespace engine {

Hsv ToHsv(Color color)
{
    const float value = std::max({color.r, color.g, color.b});
    const float range = value - std::min({color.r, color.g, color.b});
    // Greys and black have no hue, and would divide by zero below.
    if (value <= 0 || range <= 0)
        return {0, 0, std::max(value, 0.0f)};
    // Counted in sixths of the circle: red 0, green 2, blue 4. Red with some blue falls below
    // zero, so {1, 0, 0.5} gives −0.5, which Repeat wraps to about 0.917.
    float hue;
    if (value == color.r)
        hue = (color.g - color.b) / range;
    else if (value == color.g)
        hue = 2 + (color.b - color.r) / range;
    else
        hue = 4 + (color.r - color.g) / range;
    return {Repeat(hue / 6, 1), range / value, value};
}

Color FromHsv(Hsv hsv, bool allowBright)
{
    const float hue = (hsv.h - Floor(hsv.h)) * 6;
    // A channel is full within one sixth of its own hue, falls over the next sixth and then rests
    // at v · (1 − s). At hue 0.5 of a sixth, red is full and green, asked at 4.5, is halfway.
    const auto channel = [&](float at) {
        const float away = std::abs(at - 3) - 1; // how far the hue has gone from this channel's own
        return hsv.v * (1 - hsv.s * (1 - Clamp01(away)));
    };
    const Color color{channel(hue), channel(Repeat(hue + 4, 6)), channel(Repeat(hue + 2, 6)), 1};
    return allowBright ? color : Color{Clamp01(color.r), Clamp01(color.g), Clamp01(color.b), 1};
}

Color32::Color32(Color color)
{
    // Clamping first keeps bright colours from wrapping round in the byte: 1.2 gives 255.
    const auto byte = [](float part) { return static_cast<std::uint8_t>(RoundToInt(Clamp01(part) * 255)); };
    *this = {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

namespace {

struct NamedColor
{
    std::string_view name;
    std::uint32_t rgb;
};

constexpr NamedColor namedColors[] = {{"aqua", 0x00ffff}, {"black", 0x000000}, {"blue", 0x0000ff},
    {"brown", 0xa52a2a}, {"cyan", 0x00ffff}, {"fuchsia", 0xff00ff}, {"gray", 0x808080}, {"green", 0x008000},
    {"grey", 0x808080}, {"lime", 0x00ff00}, {"magenta", 0xff00ff}, {"maroon", 0x800000}, {"navy", 0x000080},
    {"olive", 0x808000}, {"orange", 0xffa500}, {"purple", 0x800080}, {"red", 0xff0000}, {"silver", 0xc0c0c0},
    {"teal", 0x008080}, {"white", 0xffffff}, {"yellow", 0xffff00}};

constexpr Color32 FromBits(std::uint32_t rgba)
{
    const auto byte = [rgba](int shift) { return static_cast<std::uint8_t>(rgba >> shift); };
    return {byte(24), byte(16), byte(8), byte(0)};
}

// Only the text is folded, so the table must stay in lower case. Lengths are compared too, so a
// mere beginning of a name doesn't match.
bool SameName(std::string_view text, std::string_view lowerName)
{
    return std::equal(text.begin(), text.end(), lowerName.begin(), lowerName.end(),
        [](char a, char b) { return (a >= 'A' && a <= 'Z' ? a + ('a' - 'A') : a) == b; });
}

} // namespace

bool ParseWebColor(std::string_view text, Color& color)
{
    if (!text.starts_with('#')) {
        for (const NamedColor& named : namedColors) {
            if (SameName(text, named.name)) {
                color = FromBits(named.rgb << 8 | 0xff);
                return true;
            }
        }
        return false;
    }

    std::string digits(text.substr(1));
    // Short forms repeat each digit: "f80" becomes "ff8800", then "ff8800ff" with the full opacity
    // added below.
    if (digits.size() == 3 || digits.size() == 4) {
        std::string doubled;
        for (char digit : digits)
            doubled.append(2, digit);
        digits = doubled;
    }
    if (digits.size() == 6)
        digits += "ff";
    std::uint32_t rgba = 0;
    const char* end = digits.data() + digits.size();
    // Parsing stops at the first character that isn't a hex digit, so only an end reached in full
    // counts. Eight digits can't overflow 32 bits.
    if (digits.size() != 8 || std::from_chars(digits.data(), end, rgba, 16).ptr != end)
        return false;
    color = FromBits(rgba);
    return true;
}

std::string WebColor(Color color)
{
    const Color32 bytes = color;
    std::string text;
    for (std::uint8_t byte : {bytes.r, bytes.g, bytes.b, bytes.a}) {
        text += "0123456789ABCDEF"[byte >> 4];
        text += "0123456789ABCDEF"[byte & 15];
    }
    return text;
}

} // namespace engine
