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

    float margin = 36; ///< In units of the canvas.

    void OnAfterFrame() override
    {
        RectTransform& rect = *Get<RectTransform>();
        const Rect box = ScreenRectOf(rect), safe = Screen::SafeArea();
        if (box.width <= 0 || rect.Size().x <= 0)
            return;
        const float pixelsPerUnit = box.width / rect.Size().x;
        const float unmoved = box.x - rect.AnchoredPosition().x * pixelsPerUnit;
        const float roomLeft = (unmoved - safe.x) / pixelsPerUnit - margin;
        const float roomRight = (safe.x + safe.width - unmoved - box.width) / pixelsPerUnit - margin;
        const float shift = std::round(roomLeft < 0 ? -roomLeft : std::min(roomRight, 0.0f));
        rect.AnchoredPosition({shift, rect.AnchoredPosition().y});
    }

    DESCRIBE(KeepWithinScreenWidth, Component, (margin))
};

}
