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

inline float Area(engine::Rect box) { return std::max(box.width, 0.0f) * std::max(box.height, 0.0f); }

inline float SharedArea(engine::Rect a, engine::Rect b)
{
    return a.Overlaps(b) ? Area(engine::Rect::FromMinMax(Max(a.Min(), b.Min()), Min(a.Max(), b.Max()))) : 0;
}

}
