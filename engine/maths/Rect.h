#pragma once
#include "engine/maths/Vector.h"

namespace engine {

/// A flat rectangle from its lower left corner.
struct Rect
{
    float x = 0, y = 0, width = 0, height = 0;

    static constexpr Rect FromMinMax(Vec2 min, Vec2 max)
    {
        return {min.x, min.y, max.x - min.x, max.y - min.y};
    }

    constexpr Vec2 Min() const { return {x, y}; }
    constexpr Vec2 Max() const { return {x + width, y + height}; }
    constexpr Vec2 Size() const { return {width, height}; }
    constexpr Vec2 Center() const { return {x + width / 2, y + height / 2}; }

    /// The left and lower edges belong to the rectangle, the others to its neighbours.
    constexpr bool Contains(Vec2 p) const
    {
        return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height;
    }
    /// Touching edges are no overlap.
    constexpr bool Overlaps(Rect b) const
    {
        return b.x + b.width > x && b.x < x + width && b.y + b.height > y && b.y < y + height;
    }
    friend constexpr bool operator==(Rect, Rect) = default;
};

} // namespace engine
