#pragma once
#include "engine/ui/graphics/Graphic.h"

namespace engine {

/// Glides around the selected widget, for players who don't point at things. It belongs last on its canvas.
class SelectionFrame : public Component
{
public:
    using Requires = Classes<RectTransform>;

    float margin = 6; ///< Units around the widget.
    float glideSeconds = 0.06f;

    void OnStart() override;
    void OnAfterFrame() override;

private:
    /// The rectangle to go around, none while nothing is selected or a pointer is used.
    const RectTransform* Wanted() const;

    bool isShown = false;
    Vec2 placeSpeed, sizeSpeed;

    DESCRIBE(SelectionFrame, Component, (margin, glideSeconds))
};

}
