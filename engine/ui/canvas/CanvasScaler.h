#pragma once
#include "engine/core/RectTransform.h"

namespace engine {

enum class CanvasScaling
{
    PixelSize,    ///< A unit is always so many pixels.
    ReferenceSize ///< The canvas keeps about the size it was drawn for, whatever the screen has.
};
DESCRIBE_ENUM(CanvasScaling, PixelSize, ReferenceSize)

/// Says how large a canvas's units are on the screen.
class CanvasScaler : public Component
{
public:
    CanvasScaling scaling = CanvasScaling::ReferenceSize;
    float scale = 1; ///< Pixels per unit, with PixelSize.
    Vec2 referenceSize{1920, 1080};
    float match = 0; ///< From 0, the width decides, to 1, the height does.

    CanvasScaling Scaling() const { return scaling; }
    void Scaling(CanvasScaling value);
    float Scale() const { return scale; }
    void Scale(float value);
    Vec2 ReferenceSize() const { return referenceSize; }
    void ReferenceSize(Vec2 value);
    float Match() const { return match; }
    void Match(float value);

    /// Pixels per unit on a screen of that size.
    float ScaleFor(Vec2 pixels) const;

    void OnEnable() override { Apply(); }
    void OnDisable() override { Apply(); }

private:
    void Apply();

    DESCRIBE(CanvasScaler, Component, (scaling, scale, referenceSize, match),
        ((void(CanvasScaling))Scaling, (void(float))Scale, (void(Vec2))ReferenceSize, (void(float))Match))
};

}
