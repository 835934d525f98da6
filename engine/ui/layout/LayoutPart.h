#pragma once
#include "engine/core/RectTransform.h"

namespace engine {

/// How long something must and would like to be along an axis; below 0 it doesn't care.
struct LayoutLength
{
    float minimum = -1, preferred = -1;
};

/// Base of the components that have a say in how large their rectangle should be.
class LayoutPart : public Component
{
public:
    using Requires = Classes<RectTransform>;
    static constexpr bool isLayoutElement = true;

    RectTransform& Rectangle() const { return static_cast<RectTransform&>(*transform); }

    /// Along x (0) or y (1). Layout asks for all lengths along x first, sets them, and then goes on with y,
    /// so a height may depend on the width.
    virtual LayoutLength LengthAlong(int axis) const;

    DESCRIBE(LayoutPart, Component, ())
};

}
