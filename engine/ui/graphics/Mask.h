#pragma once
#include "engine/core/RectTransform.h"

namespace engine {

/// Shows what is below it only inside its own rectangle; pointers meet nothing outside of it either.
class Mask : public Component
{
public:
    using Requires = Classes<RectTransform>;

    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(Mask, Component, ())
};

}
