#pragma once
#include "engine/maths/Bounds.h"
#include "engine/maths/Rect.h"
#include "engine/rendering/Camera.h"

namespace game::ScreenRects {

/// Where the player sees a box, in pixels; none for what is behind him.
inline std::optional<engine::Rect> Of(const engine::Bounds& box)
{
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera)
        return std::nullopt;
    engine::Vec2 low{engine::Unlimited, engine::Unlimited}, high = -low;
    for (int corner = 0; corner < 8; ++corner) {
        const engine::Vec3 side{
            corner & 1 ? 1.0f : -1.0f, corner & 2 ? 1.0f : -1.0f, corner & 4 ? 1.0f : -1.0f};
        const engine::Vec3 point = camera->WorldToScreen(box.center + Scale(box.extents, side));
        if (point.z <= 0)
            return std::nullopt;
        low = Min(low, point.XY());
        high = Max(high, point.XY());
    }
    return engine::Rect::FromMinMax(low, high);
}

/// If it is divided into so many, of one size, which are counted row by row.
inline engine::Vec2 MiddleOfCell(engine::Rect whole, int cell, int columns, int rows)
{
    const engine::Vec2 at{(static_cast<float>(cell % columns) + 0.5f) / static_cast<float>(columns),
        (static_cast<float>(cell / columns) + 0.5f) / static_cast<float>(rows)};
    return whole.Min() + Scale(at, whole.Size());
}

inline engine::Rect Around(engine::Vec2 middle, engine::Vec2 size)
{
    return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
}
/// By so much on each side.
inline engine::Rect Grown(engine::Rect box, float by)
{
    return {box.x - by, box.y - by, box.width + 2 * by, box.height + 2 * by};
}
/// The point of a box that is nearest to another.
inline engine::Vec2 Within(engine::Rect box, engine::Vec2 point)
{
    return Min(Max(point, box.Min()), box.Max());
}
/// How far apart they are.
inline float Gap(engine::Rect a, engine::Rect b)
{
    return Max(Max(a.Min() - b.Max(), b.Min() - a.Max()), engine::Vec2()).Length();
}

/// The least box around both.
inline engine::Rect United(engine::Rect a, engine::Rect b)
{
    return engine::Rect::FromMinMax(Min(a.Min(), b.Min()), Max(a.Max(), b.Max()));
}
/// What both have, if they overlap.
inline engine::Rect Shared(engine::Rect a, engine::Rect b)
{
    return engine::Rect::FromMinMax(Max(a.Min(), b.Min()), Min(a.Max(), b.Max()));
}

inline float Area(engine::Rect box) { return std::max(box.width, 0.0f) * std::max(box.height, 0.0f); }

inline float SharedArea(engine::Rect a, engine::Rect b) { return a.Overlaps(b) ? Area(Shared(a, b)) : 0; }

}
