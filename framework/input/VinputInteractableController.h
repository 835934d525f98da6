#pragma once
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/widgets/Selectable.h"
#include "framework/Framework.h"

namespace framework {

/// Lets buttons and axes work only while something of the user interface could be used too.
class VinputInteractableController
{
public:
    Ref<Selectable> controllerSelectable;
    bool controlByParentCanvasGroup = false; ///< The nearest group above has a say too.

    void Initialize(const SceneObject* owner)
    {
        if (controlByParentCanvasGroup && owner)
            parentCanvasGroup = owner->GetAbove<CanvasGroup>();
    }
    bool IsInteractable() const
    {
        if (controllerSelectable && !controllerSelectable->Interactable())
            return false;
        return !controlByParentCanvasGroup || !parentCanvasGroup || parentCanvasGroup->Interactable();
    }

    DESCRIBE(VinputInteractableController, void, (controllerSelectable, controlByParentCanvasGroup),
        (IsInteractable))

private:
    Ref<CanvasGroup> parentCanvasGroup;
};

}
