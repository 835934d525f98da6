#pragma once
#include "framework/values/NumberBehaviour.h"

namespace framework {

/// Keeps one number the same as another.
class CopyNumberBehaviour : public Component
{
public:
    Ref<NumberBehaviour> target;
    Ref<NumberBehaviour> source;
    bool copyValue = true;
    bool copyMax = true;
    bool copyMin = true;

    void Copy();

    void OnEnable() override { Copy(); }
    void OnFrame() override { Copy(); }
    void OnAuthored() override { target = Get<NumberBehaviour>(); }

private:
    DESCRIBE(CopyNumberBehaviour, Component, (target, source, copyValue, copyMax, copyMin), (Copy))
};

}
