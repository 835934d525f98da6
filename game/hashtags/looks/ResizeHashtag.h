#pragma once
#include "framework/values/Ranges.h"
#include "game/hashtags/ComplexHashtag.h"

namespace game {

/// Makes a prop bigger or smaller.
class ResizeHashtag : public ComplexHashtag
{
public:
    enum class ResizeMethod
    {
        StackPoints = 0,  ///< By so many steps.
        ToTargetSize = 1, ///< Just enough for its radius to be in the range.
        Percentage = 2
    };

    ResizeMethod resizeMethod = ResizeMethod::StackPoints;
    int resizePoints = 1;
    ClampRangeFloat targetRadiusRange{{0.1f, 0.5f}};
    float percentage = 1; ///< 1 changes nothing.

    static int GetOrderOfResizeMethod(ResizeMethod method)
    {
        return method == ResizeMethod::StackPoints ? 1 : method == ResizeMethod::Percentage ? 2 : 0;
    }
    using Hashtag::CompareTo;
    int CompareTo(const ResizeHashtag* other) const
    {
        if (!other)
            return -1;
        return Clamp(
            GetOrderOfResizeMethod(resizeMethod) - GetOrderOfResizeMethod(other->resizeMethod), -1, 1);
    }

    DESCRIBE(ResizeHashtag, ComplexHashtag, (resizeMethod, resizePoints, targetRadiusRange, percentage))
};
DESCRIBE_ENUM(ResizeHashtag::ResizeMethod, StackPoints, ToTargetSize, Percentage)

}
