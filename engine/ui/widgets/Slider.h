#pragma once
#include "engine/ui/widgets/Selectable.h"

namespace engine {

enum class SliderDirection
{
    LeftToRight,
    RightToLeft,
    BottomToTop,
    TopToBottom
};
DESCRIBE_ENUM(SliderDirection, LeftToRight, RightToLeft, BottomToTop, TopToBottom)

/// A number that the player drags between two ends.
class Slider : public Selectable, public DragHandler, public DragAtOnce
{
public:
    Ref<RectTransform> fill;   ///< Stretched from the beginning to the value.
    Ref<RectTransform> handle; ///< Sits at the value.
    SliderDirection direction = SliderDirection::LeftToRight;
    float minimum = 0, maximum = 1;
    bool wholeNumbers = false;
    float value = 0;
    /// Whenever the value becomes another one, whoever changes it.
    BoundEvent<float> onValueChanged;

    float Value() const { return value; }
    void Value(float newValue);
    /// From 0 at the one end to 1 at the other.
    float NormalizedValue() const { return InverseLerp(minimum, maximum, value); }
    void NormalizedValue(float newValue) { Value(LerpUnclamped(minimum, maximum, newValue)); }
    float Minimum() const { return minimum; }
    void Minimum(float newMinimum);
    float Maximum() const { return maximum; }
    void Maximum(float newMaximum);
    bool WholeNumbers() const { return wholeNumbers; }
    void WholeNumbers(bool newValue);

    void OnEnable() override;
    void OnPointerDown(const Pointer& pointer) override;
    void OnDrag(const Pointer& pointer) override;
    void OnMove(Vec2 direction) override;

private:
    float Allowed(float wanted) const;
    int Axis() const { return direction >= SliderDirection::BottomToTop; }
    bool IsReversed() const
    {
        return direction == SliderDirection::RightToLeft || direction == SliderDirection::TopToBottom;
    }
    void Follow(const Pointer& pointer);
    void ShowValue();

    float grip = 0; ///< From the middle of the handle to where it is held.

    DESCRIBE(Slider, Selectable,
        (fill, handle, direction, minimum, maximum, wholeNumbers, value, onValueChanged),
        ((void(float))Value, (void(float))NormalizedValue, (void(float))Minimum, (void(float))Maximum,
            (void(bool))WholeNumbers))
};

}
