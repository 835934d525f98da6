#pragma once
#include "engine/ui/layout/LayoutPart.h"

namespace engine {

/// Tells the layout another size than the other parts of the object would, or to leave the object alone.
class LayoutElement : public LayoutPart
{
public:
    bool ignoreLayout = false;
    Vec2 minimum{-1, -1}, preferred{-1, -1}; ///< Below 0: as the other parts say.

    bool IgnoreLayout() const { return ignoreLayout; }
    void IgnoreLayout(bool value);
    Vec2 Minimum() const { return minimum; }
    void Minimum(Vec2 value);
    Vec2 Preferred() const { return preferred; }
    void Preferred(Vec2 value);

    LayoutLength LengthAlong(int axis) const override { return {minimum[axis], preferred[axis]}; }

    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(LayoutElement, LayoutPart, (ignoreLayout, minimum, preferred),
        ((void(bool))IgnoreLayout, (void(Vec2))Minimum, (void(Vec2))Preferred))
};

}
