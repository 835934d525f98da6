/*
 * Moves a content rectangle within a view by drag, wheel, glide or a position from 0 to 1. Drag,
 * wheel and glide all pass through MoveBy, which stops at the ends; a set position and Arrange
 * shift the content themselves. A drag builds up velocity, which OnAfterFrame spends once the drag
 * is over.
 */
#include "engine/ui/widgets/ScrollView.h"
#include "engine/system/Clock.h"
#include "engine/ui/canvas/Canvas.h"

namespace engine {

RectTransform* ScrollView::Viewport() const
{
    return viewport ? viewport.Get() : static_cast<RectTransform*>(transform);
}

// Content 500 long in a view of 200 gives a hidden of 300; if it starts 100 before the view,
// before is 100. Moving the content by d lowers before by d, which the callers rely on.
ScrollView::Range ScrollView::Along(int axis) const
{
    const RectTransform& view = *Viewport();
    const Bounds inside = content->BoundsIn(view);
    const Rect seen = view.Rect();
    return {inside.Size()[axis] - seen.Size()[axis], seen.Min()[axis] - inside.Min()[axis]};
}

float ScrollView::NormalizedAlong(int axis) const
{
    if (!content)
        return 0;
    const Range range = Along(axis);
    return range.hidden > 0 ? Clamp01(range.before / range.hidden) : axis == 1 ? 1.0f : 0.0f;
}

void ScrollView::NormalizedAlong(int axis, float value)
{
    if (!content || !std::isfinite(value))
        return;
    const Range range = Along(axis);
    if (range.hidden <= 0)
        return;
    Vec2 position = content->AnchoredPosition();
    // Brings before to value * hidden: with hidden 300, before 100 and value 1 the content shifts
    // by -200.
    position[axis] += range.before - Clamp01(value) * range.hidden;
    content->AnchoredPosition(position);
}

void ScrollView::NormalizedPosition(Vec2 value)
{
    NormalizedAlong(0, value.x);
    NormalizedAlong(1, value.y);
}

bool ScrollView::HasChanged() const { return content && !(Room() == arrangedRoom); }

// What fits into the view is held by its pivot.
void ScrollView::Arrange(int axis)
{
    if (!content)
        return;
    // Noted even for an axis that does not scroll, or HasChanged would keep reporting a change.
    arrangedRoom[axis] = Room()[axis];
    if (!Scrolls(axis))
        return;
    const Range range = Along(axis);
    // With hidden -100 and a pivot of 0.5, before becomes -50, which centres the content.
    const float before =
        range.hidden > 0 ? Clamp(range.before, 0, range.hidden) : range.hidden * content->Pivot()[axis];
    Vec2 position = content->AnchoredPosition();
    position[axis] += range.before - before;
    content->AnchoredPosition(position);
}

void ScrollView::MoveBy(Vec2 way)
{
    if (!content)
        return;
    for (int axis : {0, 1}) {
        // With hidden 300 and before 100 the way is held between -200 and 100.
        const Range range = Along(axis);
        // What fits into the view stays where it is.
        way[axis] = Scrolls(axis) && range.hidden > 0
            ? Clamp(way[axis], range.before - range.hidden, range.before)
            : 0;
        if (way[axis] == 0)
            velocity[axis] = 0;
    }
    if (way.x != 0 || way.y != 0)
        content->AnchoredPosition(content->AnchoredPosition() + way);
}

void ScrollView::OnAfterFrame()
{
    const float seconds = Time::UnscaledDelta();
    if (isDragged || (velocity.x == 0 && velocity.y == 0) || seconds <= 0)
        return;
    // The power makes the loss independent of the frame rate: 0.135 leaves 135 of 1000 units a
    // second after one second.
    velocity *= slowDown > 0 ? std::pow(slowDown, seconds) : 0;
    if (velocity.Length() < 1)
        velocity = {};
    MoveBy(velocity * seconds);
}

void ScrollView::OnDisable()
{
    LayoutRule::OnDisable();
    velocity = {};
    isDragged = false;
}

Vec2 ScrollView::PlaceOf(const Pointer& pointer) const
{
    Canvas* canvas = Canvas::Above(*object);
    return ScreenPointToLocal(*Viewport(), pointer.position, canvas ? canvas->Root().Viewer() : nullptr)
        .value_or(heldAt);
}

void ScrollView::OnBeginDrag(const Pointer& pointer)
{
    if (!content)
        return;
    isDragged = true;
    velocity = {};
    heldAt = PlaceOf(pointer);
    contentAtStart = content->AnchoredPosition();
}

void ScrollView::OnDrag(const Pointer& pointer)
{
    if (!content || !isDragged)
        return;
    const Vec2 before = content->AnchoredPosition();
    // Measured from the start of the drag, so content pulled against an end follows again only
    // when the pointer has come back as far.
    MoveBy(contentAtStart + PlaceOf(pointer) - heldAt - before);
    // Uses the distance really covered after clamping. At 0.02 seconds a frame the newest speed
    // counts for a fifth.
    if (const float seconds = Time::UnscaledDelta(); seconds > 0)
        velocity = Lerp(velocity, (content->AnchoredPosition() - before) / seconds, seconds * 10);
}

void ScrollView::OnEndDrag(const Pointer&) { isDragged = false; }

void ScrollView::OnScroll(const Pointer& pointer)
{
    velocity = {};
    // A plain wheel also moves what only goes sideways.
    const float sideways = vertical ? -pointer.wheel.x : pointer.wheel.y - pointer.wheel.x;
    MoveBy(Vec2{sideways, -pointer.wheel.y} * sensitivity);
}

}
