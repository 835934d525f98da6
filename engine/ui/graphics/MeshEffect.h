#pragma once
#include "engine/ui/canvas/RectListener.h"
#include "engine/ui/graphics/Graphic.h"

namespace engine {

/// Bends, turns or hides the finished triangles of the graphic on its object. Several work in the order of
/// the components.
class MeshEffect : public Component, public RectListener
{
public:
    using Requires = Classes<RectTransform>;

    /// Three vertices make a triangle; a text has six for each letter, in the order of the text. Positions
    /// are in the space of the rectangle.
    virtual void Change(std::vector<UiVertex>& vertices) = 0;
    /// Has the triangles made again, without a new layout.
    void MarkVertices();

    void OnEnable() override { MarkVertices(); }
    void OnDisable() override { MarkVertices(); }
    void OnRectChanged() override {}

    DESCRIBE(MeshEffect, Component, (), (MarkVertices))
};

}
