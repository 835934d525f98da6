// Model files are made with X to the left. Here, and nowhere else, they are mirrored so that X is to the
// right; what looks along +Z goes on doing so.
#pragma once
#include "engine/maths/Affine.h"
#include "engine/maths/Color.h"

namespace engine {

inline Vec3 Mirror(const float* v) { return {-v[0], v[1], v[2]}; }
inline Quat MirrorRotation(const float* q) { return Quat{q[0], -q[1], -q[2], q[3]}.Normalized(); }
inline Affine MirrorMatrix(const float* columns)
{
    return {-Mirror(columns), Mirror(columns + 4), Mirror(columns + 8), Mirror(columns + 12)};
}

/// Files count light, we store colours as they are seen.
inline Color SeenColor(const float* light, float alpha)
{
    auto seen = [](float c) {
        return c <= 0.0031308f ? c * 12.92f : 1.055f * std::pow(c, 1 / 2.4f) - 0.055f;
    };
    return {seen(light[0]), seen(light[1]), seen(light[2]), alpha};
}

}
