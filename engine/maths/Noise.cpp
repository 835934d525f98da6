#include "engine/maths/Noise.h"
#include "engine/maths/Numbers.h"

namespace engine {

namespace {

/// A corner's gradient times the offset from it. There are eight gradients, all equally steep.
float Slope(std::uint32_t column, std::uint32_t row, float x, float y)
{
    std::uint32_t bits = column * 0x9e3779b1u ^ row * 0x85ebca6bu;
    bits = (bits ^ (bits >> 15)) * 0x2c1b3c6du;
    bits = (bits ^ (bits >> 12)) * 0x297a2d39u;
    const float a = bits & 0x80000000 ? x : -x, b = bits & 0x40000000 ? y : -y;
    if (bits & 0x20000000)
        return a + b;
    return (bits & 0x10000000 ? a : b) * std::numbers::sqrt2_v<float>;
}

float Ease(float t) { return t * t * t * (t * (t * 6 - 15) + 10); }

} // namespace

float PerlinNoise(double x, double y)
{
    // Far from zero a float has no fraction left, so it is taken from the double.
    const double left = Floor(x), below = Floor(y);
    const float u = static_cast<float>(x - left), v = static_cast<float>(y - below);
    const auto column = static_cast<std::uint32_t>(TruncateTo<std::int64_t>(left));
    const auto row = static_cast<std::uint32_t>(TruncateTo<std::int64_t>(below));
    const float across = Ease(u);
    const float low = LerpUnclamped(Slope(column, row, u, v), Slope(column + 1, row, u - 1, v), across);
    const float high =
        LerpUnclamped(Slope(column, row + 1, u, v - 1), Slope(column + 1, row + 1, u - 1, v - 1), across);
    return Clamp01(0.5f + 0.5f * LerpUnclamped(low, high, Ease(v)));
}

} // namespace engine
