#pragma once
#include "engine/maths/Vector.h"
#include <string>
#include <string_view>

namespace engine {

/// Red, green, blue and opacity, 0 to 1 and brighter.
struct Color
{
    float r = 1, g = 1, b = 1, a = 1;

    static const Color White, Black, Clear, Gray, Red, Green, Blue, Yellow, Cyan, Magenta;

    constexpr float& operator[](int i) { return i == 0 ? r : i == 1 ? g : i == 2 ? b : a; }
    constexpr float operator[](int i) const { return i == 0 ? r : i == 1 ? g : i == 2 ? b : a; }
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

    friend constexpr Color operator+(Color a, Color b)
    {
        return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a};
    }
    friend constexpr Color operator-(Color a, Color b)
    {
        return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a};
    }
    friend constexpr Color operator*(Color a, Color b)
    {
        return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
    }
    friend constexpr Color operator*(Color c, float s) { return {c.r * s, c.g * s, c.b * s, c.a * s}; }
    friend constexpr Color operator*(float s, Color c) { return c * s; }
    /// Equal but for the noise of arithmetic.
    friend constexpr bool operator==(Color a, Color b)
    {
        const Color d = a - b;
        return d.r * d.r + d.g * d.g + d.b * d.b + d.a * d.a < 1e-10f;
    }
};

inline constexpr Color Color::White{1, 1, 1, 1}, Color::Black{0, 0, 0, 1}, Color::Clear{0, 0, 0, 0};
inline constexpr Color Color::Gray{0.5f, 0.5f, 0.5f, 1}, Color::Red{1, 0, 0, 1}, Color::Green{0, 1, 0, 1};
inline constexpr Color Color::Blue{0, 0, 1, 1}, Color::Yellow{1, 1, 0, 1}, Color::Cyan{0, 1, 1, 1};
inline constexpr Color Color::Magenta{1, 0, 1, 1};

constexpr Color LerpUnclamped(Color a, Color b, float t) { return a + (b - a) * t; }
constexpr Color Lerp(Color a, Color b, float t) { return LerpUnclamped(a, b, Clamp01(t)); }

/// Hue, saturation and value, each 0 to 1.
struct Hsv
{
    float h = 0, s = 0, v = 0;
};
Hsv ToHsv(Color color);
/// Opaque. Hue wraps round; value may pass 1 only for bright (HDR) colours.
Color FromHsv(Hsv hsv, bool allowBright = false);

/// A colour of 8 bits a channel, as pictures and vertices store it.
struct Color32
{
    std::uint8_t r = 255, g = 255, b = 255, a = 255;

    constexpr Color32() = default;
    constexpr Color32(std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a = 255)
        : r(r), g(g), b(b), a(a)
    {}
    Color32(Color color);
    constexpr operator Color() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }
    friend constexpr bool operator==(Color32, Color32) = default;
};

/// Reads #RGB, #RGBA, #RRGGBB, #RRGGBBAA and plain colour names in any case. False leaves the colour as it
/// was.
bool ParseWebColor(std::string_view text, Color& color);
/// Eight hex digits, RRGGBBAA, without "#".
std::string WebColor(Color color);

} // namespace engine
