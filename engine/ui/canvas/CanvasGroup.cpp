/*
 * Setters that pass a group's changes on, either to the root canvas's tree or through a version
 * counter that tells users of AllowsUse to ask again.
 */
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/canvas/CanvasTree.h"

namespace engine {

void CanvasGroup::Alpha(float value)
{
    if (alpha == value)
        return;
    alpha = value;
    // Objects stay the same, so only the values inherited from groups are worked out anew.
    if (Canvas* canvas = Canvas::Above(*object))
        canvas->Root().Tree().MarkGroups();
}

void CanvasGroup::Interactable(bool value)
{
    if (interactable == value)
        return;
    // Doesn't touch the tree, which uses neither this flag for drawing nor for hits.
    interactable = value;
    ++useVersion;
}

void CanvasGroup::BlocksRaycasts(bool value)
{
    if (blocksRaycasts == value)
        return;
    blocksRaycasts = value;
    if (Canvas* canvas = Canvas::Above(*object))
        canvas->Root().Tree().MarkGroups();
}

bool CanvasGroup::AllowsUse(const SceneObject& object)
{
    for (const SceneObject* above = &object; above; above = above->Parent())
        for (Component* component : above->Components())
            if (component->Enabled() && component->Type().Is(TypeOf<CanvasGroup>()) &&
                !static_cast<CanvasGroup*>(component)->interactable)
                return false;
    return true;
}

void CanvasGroup::Changed()
{
    ++useVersion;
    // Nodes point only to enabled groups, so the list itself must be collected again.
    Canvas::MarkTree(*object);
}

}
