#pragma once
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/Game.h"
#include "game/common/ui/ScreenRects.h"

namespace game {

/// What would be seen from a place, as by a pinhole camera. Its picture runs from 0 to 1 both ways, from the
/// lower left.
struct Eye
{
    Vec3 position;
    Quat look;
    Vec2 slope; ///< Half of what it sees at a distance of 1.

    Eye(Vec3 position, Quat look, float fieldOfView, float aspect)
        : position(position), look(look), slope(Vec2{aspect, 1} * std::tan(fieldOfView / 2 * Radians))
    {}

    /// To a depth of 1.
    Vec3 WayTo(Vec2 spot) const
    {
        const Vec2 aside = Scale(spot * 2 - Vec2::One, slope);
        return look * Vec3{aside.x, aside.y, 1};
    }
    /// None for what is behind it.
    std::optional<Vec2> SpotAlong(Vec3 way) const
    {
        const Vec3 at = look.Inverse() * way;
        if (at.z <= 0.1f)
            return std::nullopt;
        return (Vec2{at.x / slope.x, at.y / slope.y} / at.z + Vec2::One) / 2;
    }
    bool Shows(Vec3 way, Rect part) const
    {
        const std::optional<Vec2> spot = SpotAlong(way);
        return spot && part.Contains(*spot);
    }
    /// Nothing, far outside, if some of the box is behind it.
    Rect AreaOf(const Bounds& box) const
    {
        Vec2 low{Unlimited, Unlimited}, high = -low;
        for (const Vec3 corner : BoundsUtility::GetCornerPoints(box)) {
            const std::optional<Vec2> spot = SpotAlong(corner - position);
            if (!spot)
                return {9, 9, 0, 0};
            low = Min(low, *spot), high = Max(high, *spot);
        }
        return Rect::FromMinMax(low, high);
    }
    /// Of the ways all over a part of its picture, which share passes a test.
    float ShareOf(Rect part, const auto& test) const
    {
        constexpr int columns = 9, rows = 7;
        int met = 0;
        for (int i = 0; i < columns * rows; ++i)
            met += test(WayTo(ScreenRects::MiddleOfCell(part, i, columns, rows)));
        return static_cast<float>(met) / (columns * rows);
    }
};

}
