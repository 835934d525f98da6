#include "engine/core/RectTransform.h"
#include "engine/ui/canvas/Canvas.h"
#include "game/Game.h"
#include "game/common/ui/ControlsOnScreen.h"

namespace game {

/// Moves a mark up or down off what is tagged "Control", by the shortest way that stays on the screen. It
/// follows the component that places the mark in each frame.
class KeepClearOfControls : public Component
{
public:
    using Requires = Classes<RectTransform>;

    Ref<RectTransform> area; ///< What has to stay clear.

    void OnAfterFrame() override
    {
        const Rect box = area ? ScreenRectOf(*area) : Rect();
        if (box.width > 0 && box.height > 0)
            transform->Position(
                transform->Position() + Vec3{0, ControlsOnScreen::WayOff(box).value_or(0), 0});
    }

    DESCRIBE(KeepClearOfControls, Component, (area))
};

}
