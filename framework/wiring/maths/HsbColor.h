#pragma once
#include "framework/Framework.h"

namespace framework {

/// A colour as people mix it: hue, saturation and brightness, each 0 to 1, and opacity.
struct HsbColor
{
    float h = 0, s = 0, b = 0, a = 1;

    constexpr HsbColor() = default;
    constexpr HsbColor(float h, float s, float b, float a = 1) : h(h), s(s), b(b), a(a) {}
    HsbColor(Color color);
    operator Color() const { return FromHsv({h, s, b}, true).WithAlpha(a); }

    /// Goes the short way round the colour wheel; black and grey take the hue of the other colour.
    static HsbColor Lerp(const HsbColor& from, const HsbColor& to, float t);
    static Color LerpColorByHsb(Color from, Color to, float t) { return Lerp(from, to, t); }

    std::string ToString() const;

    DESCRIBE(HsbColor, void, (h, s, b, a))
};

}
