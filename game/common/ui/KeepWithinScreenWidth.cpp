#include "engine/core/RectTransform.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "game/Game.h"

namespace game {

/// Moves a bubble sideways, away from the middle of its parent, as far as it takes to keep it on the screen.
class KeepWithinScreenWidth : public Component
{
public:
    using Requires = Classes<RectTransform>;

    float margin = 36;       ///< In units of the canvas.
    Ref<RectTransform> tail; ///< Stays where it is, if it is below this.

    void OnAfterFrame() override
    {
        RectTransform& rect = *Get<RectTransform>();
        const Rect box = ScreenRectOf(rect), safe = Screen::SafeArea();
        if (box.width <= 0 || rect.Size().x <= 0)
            return;
        const float scale = rect.LocalScale().x; // It may still grow.
        const float pixelsPerUnit = box.width / (rect.Size().x * scale), width = box.width / scale;
        const float unmoved =
            box.x + rect.Pivot().x * (box.width - width) - rect.AnchoredPosition().x * pixelsPerUnit;
        const float roomLeft = (unmoved - safe.x) / pixelsPerUnit - margin;
        const float roomRight = (safe.Max().x - unmoved - width) / pixelsPerUnit - margin;
        const float shift = std::round(roomLeft < 0 ? -roomLeft : std::min(roomRight, 0.0f));
        rect.AnchoredPosition({shift, rect.AnchoredPosition().y});
        if (tail)
            tail->AnchoredPosition({-shift, tail->AnchoredPosition().y});
    }

    DESCRIBE(KeepWithinScreenWidth, Component, (margin, tail))
};

}
