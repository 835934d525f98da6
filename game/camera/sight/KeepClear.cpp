#include "engine/core/RectTransform.h"
#include "engine/ui/canvas/Canvas.h"
#include "game/camera/sight/ScreenSpace.h"

namespace game {

/// Moves a mark up or down off controls and tags, no farther than it must and never off the screen. It
/// follows the component that places the mark in each frame.
class KeepClear : public Component
{
public:
    using Requires = Classes<RectTransform>;

    Ref<RectTransform> area; ///< What has to stay clear.

    void OnAfterFrame() override
    {
        const Rect box = area ? ScreenRectOf(*area) : Rect();
        if (box.width > 0 && box.height > 0)
            transform->Position(transform->Position() +
                Vec3{0, ScreenSpace::WayOff(box, ScreenSpace::PlacesOfWords()).value_or(0), 0});
    }

    DESCRIBE(KeepClear, Component, (area))
};

}
