#pragma once
#include "engine/ui/graphics/Graphic.h"

namespace engine {

/// Glides around the selected widget. It belongs last on its canvas.
class SelectionFrame : public Component
{
public:
    using Requires = Classes<RectTransform>;

    float margin = 6; ///< Units around the widget.
    float glideSeconds = 0.06f;
    bool alsoForPointers = false; ///< Else only players who don't point at things see it.
    Ref<SceneObject> ornament;    ///< Is shown and hidden with it.

    void OnStart() override;
    void OnAfterFrame() override;

private:
    /// The rectangle to go around, none while it isn't to be seen.
    const RectTransform* Wanted() const;
    void Show(bool isVisible);

    bool isShown = false;
    Vec2 placeSpeed, sizeSpeed;

    DESCRIBE(SelectionFrame, Component, (margin, glideSeconds, alsoForPointers, ornament))
};

}
