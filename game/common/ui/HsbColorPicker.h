#pragma once
#include "engine/ui/widgets/Slider.h"
#include "framework/values/ColorDisplayer.h"
#include "framework/wiring/Events.h"
#include "game/Game.h"

namespace game {

/// Lets the player pick a colour: its hue by a slider, saturation and brightness by a mark in its own
/// rectangle.
class HsbColorPicker : public Component, public PointerDownHandler, public DragHandler
{
public:
    using Requires = Classes<RectTransform>;

    Ref<Slider> hueSlider;
    Ref<RectTransform> sbMark; ///< Anchored at the centre of the field.
    std::vector<Ref<ColorDisplayer>> hueColorDisplayers, pickColorDisplayers;
    ColorEvent onColorChange;

    /// In the frame after the change, and in the first one.
    Event<HsbColorPicker*, Color> PickedColorChanged;

    Color HueColor() const { return FromHsv({Hue(), 1, 1}); }
    Color PickedColor() const;
    void PickedColor(Color value);

    void OnPointerDown(const Pointer& pointer) override { PlaceMarkAt(pointer); }
    void OnDrag(const Pointer& pointer) override { PlaceMarkAt(pointer); }
    void OnFrame() override;

private:
    float Hue() const { return hueSlider ? hueSlider->Value() : 0; }
    Vec2 HalfSize() const { return object->BecomeRect()->SizeDelta() / 2; }
    void PlaceMarkAt(const Pointer& pointer);

    Color prevPickedColor = Color::Clear;

    DESCRIBE(HsbColorPicker, Component,
        (hueSlider, sbMark, hueColorDisplayers, pickColorDisplayers, onColorChange),
        ((void(Color))PickedColor, HueColor))
};

}
