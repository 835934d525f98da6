/*
 * Keeps the picked colour in the slider and the mark themselves: PickedColor reads it from them or
 * moves them, and OnFrame compares it with the last one and tells of changes.
 */
#include "game/common/ui/HsbColorPicker.h"
#include "engine/ui/canvas/Canvas.h"

namespace game {

static void Show(const std::vector<Ref<ColorDisplayer>>& displayers, Color color)
{
    for (ColorDisplayer* displayer : displayers)
        if (displayer)
            displayer->Display(color);
}

Color HsbColorPicker::PickedColor() const
{
    const Vec2 half = HalfSize(), mark = sbMark ? sbMark->AnchoredPosition() : Vec2();
    // In a field 200 wide, a mark at x = 50 gives a saturation of 0.75.
    return FromHsv({Hue(), InverseLerp(-half.x, half.x, mark.x), InverseLerp(-half.y, half.y, mark.y)});
}

void HsbColorPicker::PickedColor(Color value)
{
    // Raises nothing itself; the next OnFrame notices the change.
    const Hsv hsv = ToHsv(value);
    const Vec2 half = HalfSize();
    if (hueSlider)
        hueSlider->Value(hsv.h);
    if (sbMark)
        sbMark->AnchoredPosition({Lerp(-half.x, half.x, hsv.s), Lerp(-half.y, half.y, hsv.v)});
}

void HsbColorPicker::OnFrame()
{
    const Color picked = PickedColor();
    Show(hueColorDisplayers, HueColor());
    Show(pickColorDisplayers, picked);
    if (std::exchange(prevPickedColor, picked) == picked)
        return;
    PickedColorChanged.Raise(this, picked);
    onColorChange.Raise(picked);
}

void HsbColorPicker::PlaceMarkAt(const Pointer& pointer)
{
    const Canvas* canvas = Canvas::Above(*object);
    // A point that can't be converted counts as the centre.
    const Vec2 point =
        ScreenPointToLocal(*object->BecomeRect(), pointer.position, canvas ? canvas->Camera() : nullptr)
            .value_or(Vec2());
    // Dragging beyond the field leaves the mark on its edge.
    if (sbMark)
        sbMark->AnchoredPosition(Max(-HalfSize(), Min(HalfSize(), point)));
}

}
