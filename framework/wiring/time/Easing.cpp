/*
 * Turns a time from 0 to 1 into a value between two ends. Ease asks Shape for a fraction and
 * blends the ends by it. Shape splits the number of the type into a family and a way; In holds the
 * way in for each family, and the other two ways are mirrored from it. Nothing is kept between
 * calls.
 */
#include "framework/wiring/time/Easing.h"

namespace framework {

namespace {

// The square of 2.75, so that the first arc reaches 1 just at t = 1 / 2.75.
constexpr float bounceScale = 7.5625f;

float BounceOut(float t)
{
    // A parabola whose lowest point, floor, lies at t = middle / 2.75. The last one ends at
    // 0.015625 + 0.984375 = 1.
    const auto hop = [t](float middle, float floor) {
        const float away = t - middle / 2.75f;
        return bounceScale * away * away + floor;
    };
    if (t < 1 / 2.75f)
        return hop(0, 0);
    if (t < 2 / 2.75f)
        return hop(1.5f, 0.75f);
    if (t < 2.5f / 2.75f)
        return hop(2.25f, 0.9375f);
    return hop(2.625f, 0.984375f);
}

float ElasticIn(float t)
{
    constexpr float period = 0.3f;
    // At 0 the formula would give about -0.0005, so both ends are returned as they are.
    if (t == 0 || t == 1)
        return t;
    return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * Pi / period);
}

/// In the order of `EaseType`, which has three ways of each: in, out and in-out.
enum class Family
{
    Quad,
    Cubic,
    Quart,
    Quint,
    Sine,
    Expo,
    Circ,
    Bounce,
    Back,
    Elastic
};

/// How each family leaves 0 to arrive at 1. The in-out form of `Back` pulls back further.
float In(Family family, float t, bool isHalf)
{
    switch (family) {
    case Family::Quad:
        return t * t;
    case Family::Cubic:
        return t * t * t;
    case Family::Quart:
        return t * t * t * t;
    case Family::Quint:
        return t * t * t * t * t;
    case Family::Sine:
        return 1 - std::cos(t * Pi / 2);
    case Family::Expo:
        return std::exp2(10 * (t - 1));
    case Family::Circ:
        return 1 - std::sqrt(1 - t * t);
    case Family::Bounce:
        return 1 - BounceOut(1 - t);
    case Family::Back: {
        const float pull = isHalf ? 1.70158f * 1.525f : 1.70158f;
        return t * t * ((pull + 1) * t - pull);
    }
    case Family::Elastic:
        return ElasticIn(t);
    }
    return t;
}

float Spring(float t)
{
    // Beyond 1 the power below would get a negative base and yield NaN.
    t = Clamp01(t);
    const float swing = std::sin(t * Pi * (0.2f + 2.5f * t * t * t)) * std::pow(1 - t, 2.2f);
    return (swing + t) * (1 + 1.2f * (1 - t));
}

/// The way out is the way in, walked backwards.
float Shape(EaseType type, float t)
{
    const int number = static_cast<int>(type);
    if (type == EaseType::spring)
        return Spring(t);
    if (type == EaseType::linear || number < 0 || number > static_cast<int>(EaseType::easeInOutElastic))
        return Clamp01(t);
    // For example easeOutBack is 27, its place 25: 25 / 3 = 8 is Back, and the remainder 1 is the
    // way out.
    const int place = type < EaseType::linear ? number : number - 2; // `linear` and `spring` stand between.
    const auto family = static_cast<Family>(place / 3);
    switch (place % 3) {
    case 0:
        return In(family, t, false);
    case 1:
        return 1 - In(family, 1 - t, false);
    default:
        // Each half runs the curve at double speed and half height: Quad gives 0.125 at 0.25 and
        // 0.875 at 0.75.
        return t < 0.5f ? In(family, 2 * t, true) / 2 : 1 - In(family, 2 - 2 * t, true) / 2;
    }
}

}

float Ease(EaseType type, float start, float end, float t)
{
    const float shape = Shape(type, t);
    // The sum may miss end by a rounding error, so a curve that arrives at 1 returns end itself.
    return shape == 1 ? end : start + (end - start) * shape;
}

}
