/*
 * Climbs from a transform to one of its ancestors and makes that the object's new parent, where
 * null stands for the scene root.
 */
#include "framework/scene/lifecycle/DetachFromParent.h"

namespace framework {

Transform* DetachFromParent::GetParentAfterDetach(const Transform* target, int detachDepth)
{
    Transform* parent = target->Parent();
    // Depth 0 gives the parent and 1 the grandparent; climbing past the top ends with null.
    for (int i = 0; parent && i < detachDepth; ++i)
        parent = parent->Parent();
    return parent;
}

void DetachFromParent::Detach(const Ref<Transform>& target, int detachDepth)
{
    if (detachDepth == 0)
        Log::Warning(target,
            "{0} try to detach by depth {1}! It'll do nothing. If you'd like to detach to "
            "the scene root, set detachDepth to a large value.",
            target, detachDepth);
    target->object->SetParent(GetParentAfterDetach(target, detachDepth));
}

void DetachFromParent::Detach()
{
    // Beside a named transform the count starts one level lower: depth 1 asks for depth 0, which
    // is the parent of detachFrom.
    if (!detachFrom)
        Detach(transform, detachDepth);
    else
        object->SetParent(
            detachDepth <= 0 ? detachFrom.Get() : GetParentAfterDetach(detachFrom, detachDepth - 1));
    if (destroyAfterDetach)
        Destroy(this);
}

void DetachFromParent::OnEnable()
{
    if (detachOnEnable)
        Detach();
}

}
