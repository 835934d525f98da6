/*
 * Converts colours to hue, saturation and brightness and blends them there.
 */
#include "framework/wiring/maths/HsbColor.h"

namespace framework {

HsbColor::HsbColor(Color color) : a(color.a)
{
    const Hsv hsv = ToHsv(color);
    h = hsv.h;
    s = hsv.s;
    b = hsv.v;
}

HsbColor HsbColor::Lerp(const HsbColor& from, const HsbColor& to, float t)
{
    HsbColor result(from.h, from.s, engine::Lerp(from.b, to.b, t), engine::Lerp(from.a, to.a, t));
    // Black has no hue or saturation of its own, so the other colour lends both; if only the
    // target is black, those of the start stay.
    if (from.b == 0) {
        result.h = to.h;
        result.s = to.s;
    } else if (to.b != 0) {
        result.s = engine::Lerp(from.s, to.s, t);
        // Grey likewise borrows the hue. Otherwise it goes the shorter way round: halfway from 0.9
        // to 0.1 is 0, not 0.5.
        if (from.s == 0)
            result.h = to.h;
        else if (to.s != 0)
            result.h = Repeat(LerpAngle(from.h * 360, to.h * 360, t), 360) / 360;
    }
    return result;
}

std::string HsbColor::ToString() const
{
    return Strings::Format("HsbColor (h {0}, s {1}, b {2}, a {3})", h, s, b, a);
}

}
