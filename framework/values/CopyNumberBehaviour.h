/*
 * Pulls the source's bounds and value onto the target when enabled and again in every frame. It
 * goes one way only: what others write to the target in between lasts until the next copy, for the
 * parts that are switched on.
 */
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

    NumberBehaviour* Target() const { return target; }
    void Target(NumberBehaviour* value) { target = value; }
    NumberBehaviour* Source() const { return source; }
    void Source(NumberBehaviour* value) { source = value; }
    void Copy();

    void OnEnable() override { Copy(); }
    void OnFrame() override { Copy(); }
    // Proposes a number found from here as the target; the source is left to be chosen.
    void OnAuthored() override { target = Get<NumberBehaviour>(); }

private:
    DESCRIBE(CopyNumberBehaviour, Component, (target, source, copyValue, copyMax, copyMin),
        ((void(NumberBehaviour*))Target, (void(NumberBehaviour*))Source, Copy))
};

}
