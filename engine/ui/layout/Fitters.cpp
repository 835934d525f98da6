/*
 * Sizes rectangles by their content or by a fixed ratio. Setters only mark the object; the size is
 * set in Arrange, one axis per call, when Layout works through its marks.
 */
#include "engine/ui/layout/Fitters.h"

namespace engine {

void SizeFitter::FitWidth(bool value)
{
    fitWidth = value;
    Layout::Mark(*transform);
}

void SizeFitter::FitHeight(bool value)
{
    fitHeight = value;
    Layout::Mark(*transform);
}

void SizeFitter::Arrange(int axis)
{
    if (axis == 0 ? fitWidth : fitHeight)
        Rectangle().SizeAlong(axis, Layout::LengthOf(*object, axis).preferred);
}

void AspectFitter::Rule(AspectRule value)
{
    rule = value;
    Layout::Mark(*transform);
}

void AspectFitter::Ratio(float value)
{
    if (ratio == value)
        return;
    ratio = value;
    Layout::Mark(*transform);
}

void AspectFitter::Arrange(int axis)
{
    // Turns away NaN as well. With a ratio of 2, a width of 100 gives a height of 50.
    if (!(ratio > 0))
        return;
    const Vec2 size = Rectangle().Size();
    if (axis == 0 && rule == AspectRule::WidthFollowsHeight)
        Rectangle().SizeAlong(0, size.y * ratio);
    if (axis == 1 && rule == AspectRule::HeightFollowsWidth)
        Rectangle().SizeAlong(1, size.x / ratio);
}

bool AspectFitter::HasChanged() const
{
    const Vec2 size = Rectangle().Size();
    return size.x != seenSize.x || size.y != seenSize.y;
}

// Runs after the layout, so that HasChanged reports only what altered the size since then.
void AspectFitter::Remember() { seenSize = Rectangle().Size(); }

}
