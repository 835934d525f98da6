/*
 * Turns presses, drags and direction moves into a number between two ends, and shows that number
 * by the anchors of the fill and the handle. Input and setters pass through Value, which limits
 * the number, then redraws and raises onValueChanged only on a real change. Follow works in the
 * track's own coordinates, corrected by the grip that OnPointerDown measures, so a drag depends on
 * the press before it.
 */
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/canvas/Canvas.h"

namespace engine {

float Slider::Allowed(float wanted) const
{
    // The ends may be given the other way round, say 10 and 0, so they are sorted: Clamp needs the
    // lower one first.
    const float inside = Clamp(wanted, std::min(minimum, maximum), std::max(minimum, maximum));
    return wholeNumbers ? Round(inside) : inside;
}

void Slider::Value(float newValue)
{
    if (!std::isfinite(newValue)) {
        Log::Warning(this, "a value that is not finite was refused");
        return;
    }
    newValue = Allowed(newValue);
    if (newValue == value)
        return;
    value = newValue;
    ShowValue();
    onValueChanged.Raise(value);
}

void Slider::Minimum(float newMinimum)
{
    minimum = newMinimum;
    Value(value);
    ShowValue();
}

void Slider::Maximum(float newMaximum)
{
    maximum = newMaximum;
    Value(value);
    // Value returns early if the number still fits, yet its place has moved: for 5 above a minimum
    // of 0, a maximum going from 10 to 20 moves it from 0.5 to 0.25.
    ShowValue();
}

void Slider::WholeNumbers(bool newValue)
{
    wholeNumbers = newValue;
    Value(value);
}

void Slider::OnEnable()
{
    Selectable::OnEnable();
    // Set directly, so enabling limits a stored value without raising onValueChanged.
    value = Allowed(value);
    ShowValue();
}

// Both rectangles are held by their anchors, so they keep their place when the slider is resized.
void Slider::ShowValue()
{
    const int axis = Axis();
    const float place = IsReversed() ? 1 - NormalizedValue() : NormalizedValue();
    if (fill) {
        Vec2 min = fill->AnchorMin(), max = fill->AnchorMax();
        min[axis] = IsReversed() ? place : 0;
        max[axis] = IsReversed() ? 1 : place;
        fill->AnchorMin(min);
        fill->AnchorMax(max);
    }
    if (handle) {
        Vec2 min = handle->AnchorMin(), max = handle->AnchorMax();
        min[axis] = max[axis] = place;
        handle->AnchorMin(min);
        handle->AnchorMax(max);
    }
}

void Slider::OnPointerDown(const Pointer& pointer)
{
    Selectable::OnPointerDown(pointer);
    if (!IsInteractable())
        return;
    const Canvas* canvas = Canvas::Above(*object);
    const Camera* viewer = canvas ? const_cast<Canvas*>(canvas)->Root().Viewer() : nullptr;
    grip = 0;
    if (handle && ContainsScreenPoint(*handle, pointer.position, viewer))
        grip = (*ScreenPointToLocal(*handle, pointer.position, viewer) - handle->Rect().Center())[Axis()];
    else
        Follow(pointer);
}

void Slider::OnDrag(const Pointer& pointer)
{
    if (IsInteractable())
        Follow(pointer);
}

void Slider::Follow(const Pointer& pointer)
{
    const Ref<RectTransform>& inner = handle ? handle : fill;
    const auto* track = inner && inner->Parent() && inner->Parent()->Type().Is(TypeOf<RectTransform>())
        ? static_cast<const RectTransform*>(inner->Parent())
        : &Rectangle();
    Canvas* canvas = Canvas::Above(*object);
    const std::optional<Vec2> point =
        ScreenPointToLocal(*track, pointer.position, canvas ? canvas->Root().Viewer() : nullptr);
    const Rect rect = track->Rect();
    const int axis = Axis();
    if (!point || rect.Size()[axis] <= 0)
        return;
    // On a track from -100 to 100, a point at 50 with a grip of 10 gives (50 - 10 + 100) / 200 =
    // 0.7.
    const float place = Clamp01(((*point)[axis] - grip - rect.Min()[axis]) / rect.Size()[axis]);
    NormalizedValue(IsReversed() ? 1 - place : place);
}

void Slider::OnMove(Vec2 direction)
{
    if (direction[Axis()] == 0 || !IsInteractable()) {
        Selectable::OnMove(direction);
        return;
    }
    // A tenth of the range, but 1 for whole numbers, as Round could swallow a smaller step.
    const float step = wholeNumbers ? 1 : (maximum - minimum) * 0.1f;
    Value(value + step * direction[Axis()] * (IsReversed() ? -1 : 1));
}

}
