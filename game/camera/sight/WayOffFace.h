#pragma once
#include "engine/maths/Bounds.h"

namespace game {

/// By which a disc, such as a heart that flies about, no longer lies over a face; none if it doesn't. One
/// behind the face counts too: a particle is drawn whole where its middle is seen, be that right beside an
/// ear.
inline engine::Vec3 WayOffFace(engine::Vec3 disc, float radius, const engine::Bounds& face, engine::Vec3 lens)
{
    using engine::Vec3;
    const Vec3 ahead = (face.center - lens).Normalized();
    const float far = Distance(face.center, lens), depth = Dot(disc - lens, ahead);
    if (depth <= 0)
        return {};
    const Vec3 aside = disc - lens - ahead * depth;
    const float clear = std::max(face.extents.x, face.extents.y) * depth / far + radius;
    if (aside.Length() >= clear)
        return {};
    const Vec3 out = aside.Normalized(); // None right before its middle.
    return (out == Vec3::Zero ? Vec3::Up : out) * (clear - aside.Length());
}

}
