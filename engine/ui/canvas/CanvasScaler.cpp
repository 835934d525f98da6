#include "engine/ui/canvas/CanvasScaler.h"
#include "engine/ui/canvas/Canvas.h"

namespace engine {

void CanvasScaler::Scaling(CanvasScaling value)
{
    scaling = value;
    Apply();
}

void CanvasScaler::Scale(float value)
{
    scale = value;
    Apply();
}

void CanvasScaler::ReferenceSize(Vec2 value)
{
    referenceSize = value;
    Apply();
}

void CanvasScaler::Match(float value)
{
    match = value;
    Apply();
}

// The mean is one of logarithms, so that half the width and twice the height cancel out.
float CanvasScaler::ScaleFor(Vec2 pixels) const
{
    float result = scale;
    if (scaling == CanvasScaling::ReferenceSize)
        result = std::exp2(LerpUnclamped(
            std::log2(pixels.x / referenceSize.x), std::log2(pixels.y / referenceSize.y), Clamp01(match)));
    return std::isfinite(result) && result > 0 ? result : 1;
}

void CanvasScaler::Apply()
{
    if (Canvas* canvas = Get<Canvas>())
        canvas->Place();
}

}
