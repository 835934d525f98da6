#pragma once
#include "framework/Framework.h"

namespace framework {

/// Takes its object out of its parent, so that it outlives it.
class DetachFromParent : public Component
{
public:
    Ref<Transform> detachFrom; ///< It becomes its child, or at a depth its sibling and so on.
    int detachDepth = 0;       ///< How many levels up. A large one leads out of all parents.
    bool detachOnEnable = true;
    bool destroyAfterDetach = false; ///< Only this component.

    void Detach();
    /// The ancestor one level further up than the depth; none beyond the last.
    static Transform* GetParentAfterDetach(const Transform* target, int detachDepth);
    static void Detach(const Ref<Transform>& target, int detachDepth);

    void OnEnable() override;

private:
    DESCRIBE(DetachFromParent, Component, (detachFrom, detachDepth, detachOnEnable, destroyAfterDetach),
        ((void())Detach))
};

}
