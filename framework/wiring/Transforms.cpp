/*
 * Searches the object tree by name and sets single edges of rectangles. The downward searches are
 * recursive and depth first, in child order, and the path search chains them.
 */
#include "framework/wiring/Transforms.h"

namespace framework {

Transform* FindParent(TransformRef t, std::string_view name)
{
    for (Transform* parent = t->Parent(); parent; parent = parent->Parent())
        if (parent->Name() == name)
            return parent;
    return nullptr;
}

Transform* FindChildDeep(TransformRef t, std::string_view name)
{
    if (t->Name() == name)
        return t;
    const SceneObject& object = *t->object;
    // A match deep below the first child wins over the second child itself.
    for (int i = 0; i < object.ChildCount(); ++i)
        if (Transform* found = FindChildDeep(object.Child(i)->transform, name))
            return found;
    return nullptr;
}

static void AddChildrenDeep(const SceneObject& object, std::string_view name, std::vector<Transform*>& found)
{
    for (int i = 0; i < object.ChildCount(); ++i) {
        const SceneObject& child = *object.Child(i);
        // A match doesn't end the descent, so one inside another is found too, the outer first.
        if (child.Name() == name)
            found.push_back(child.transform);
        AddChildrenDeep(child, name, found);
    }
}

std::vector<Transform*> FindChildrenDeep(TransformRef t, std::string_view name)
{
    std::vector<Transform*> found;
    AddChildrenDeep(*t->object, name, found);
    return found;
}

// Takes the first match at each step and never goes back: if the first Hall has no Door, the
// result is none even when a second Hall has one. No names give the start itself.
Transform* FindChildByPath(Transform* start, std::span<const std::string> names)
{
    for (const std::string& name : names)
        if (start)
            start = FindChildDeep(start, name);
    return start;
}

std::string HierarchyName(TransformRef t)
{
    const Transform* parent = t->Parent();
    return parent ? HierarchyName(t->Parent()) + "/" + t->Name() : t->Name();
}

void SetLeft(RectTransform* rect, float value)
{
    if (rect)
        rect->OffsetMin({value, rect->OffsetMin().y});
}

void SetBottom(RectTransform* rect, float value)
{
    if (rect)
        rect->OffsetMin({rect->OffsetMin().x, value});
}

void SetRight(RectTransform* rect, float value)
{
    // The sign turns here: an inset of 10 is stored as -10.
    if (rect)
        rect->OffsetMax({-value, rect->OffsetMax().y});
}

void SetTop(RectTransform* rect, float value)
{
    if (rect)
        rect->OffsetMax({rect->OffsetMax().x, -value});
}

}
