#pragma once
#include "engine/system/Screen.h"
#include "game/Game.h"
#include "game/common/ui/ScreenRects.h"

namespace game {

class GameEntity;

/// What the player sees of a label and of the thing that it names, in pixels.
struct LabelView
{
    static constexpr float holeFromEnd = 34; ///< In units of the canvas.

    const SceneObject* label = nullptr;
    GameEntity* thing = nullptr;
    Vec2 size;                     ///< Of the label.
    float unit = 1;                ///< Of its canvas.
    Vec2 target;                   ///< The middle of the thing, or of the way to it, maybe off the screen.
    Rect own;                      ///< What is seen of the thing, once it isn't beyond.
    std::vector<Rect> ownFaces;    ///< If they are most of it, as of the sun.
    float depth = 0;               ///< Of the thing, before the camera.
    bool isBeyond = false;         ///< The edge: the label waits there.
    bool wasBeyond = false;        ///< In the last frame.
    float arrow = 0;               ///< How large the one to the thing is, if it has one.
    std::optional<Rect> companion; ///< Another label that shows the same way out.

    /// Where the point is on the screen, or beyond its edge; it may also lie behind the player.
    static Vec2 SeenAt(Vec3 point)
    {
        const Camera& camera = *Camera::Main();
        const Vec3 local = camera.transform->PointToLocal(point);
        if (local.z > 0.1f)
            return camera.WorldToScreen(point).XY();
        const Rect screen = camera.PixelRect();
        return screen.Center() + local.XY().Normalized() * (screen.width * 10);
    }

    Rect At(Vec2 middle) const { return ScreenRects::Around(middle, size); }
    /// Where its middle may be.
    Rect Room() const
    {
        const Rect screen = Screen::SafeArea();
        const float margin = isBeyond ? arrow : 12 * unit;
        return ScreenRects::Around(screen.Center(), screen.Size() - size - Vec2::One * (2 * margin));
    }
    /// Where its thread begins: near one end, which is the left one if the side is 1, or the right one if
    /// that is -1.
    Vec2 HoleAt(Vec2 middle, float side) const
    {
        return middle - Vec2{side * (size.x / 2 - holeFromEnd * unit), 0};
    }
    float ToThing(Vec2 point) const { return Distance(point, ScreenRects::Within(own, point)); }

    /// On the side of the label where the thing is.
    Vec2 ArrowAt(Vec2 middle) const
    {
        constexpr float least = 1e-4f;
        const Vec2 way = (target - middle).Normalized();
        const float toEdge =
            std::min(size.x / std::max(std::abs(way.x), least), size.y / std::max(std::abs(way.y), least)) /
            2;
        return middle + way * (toEdge * 0.95f + arrow * 0.45f);
    }
    Rect WithArrow(Vec2 middle) const
    {
        const Rect sign = ScreenRects::Around(ArrowAt(middle), Vec2::One * (arrow * 0.8f));
        return arrow > 0 ? ScreenRects::United(At(middle), sign) : At(middle);
    }
};

}
