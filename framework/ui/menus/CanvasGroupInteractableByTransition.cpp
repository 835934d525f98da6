#include "engine/ui/canvas/CanvasGroup.h"
#include "framework/wiring/TransitionManager.h"

namespace framework {

/// A panel that can only be used while it is wholly there.
class CanvasGroupInteractableByTransition : public Component
{
public:
    bool setInteractable = true;
    bool setBlockRaycasts = false;

    void OnEnable() override
    {
        UpdateGroup();
        if (const Ref<TransitionManager> transition = Get<TransitionManager>()) {
            transition->TransitionInCompleted.Add(this, &CanvasGroupInteractableByTransition::OnChanged);
            transition->TransitionOutStarted.Add(this, &CanvasGroupInteractableByTransition::OnChanged);
        }
    }
    void OnDisable() override
    {
        if (const Ref<TransitionManager> transition = Get<TransitionManager>()) {
            transition->TransitionInCompleted.Remove(this, &CanvasGroupInteractableByTransition::OnChanged);
            transition->TransitionOutStarted.Remove(this, &CanvasGroupInteractableByTransition::OnChanged);
        }
    }

private:
    void OnChanged(TransitionManager*, bool, TransitionManager::StateTypes) { UpdateGroup(); }
    void UpdateGroup()
    {
        const Ref<CanvasGroup> group = Get<CanvasGroup>();
        if (!group)
            return;
        const Ref<TransitionManager> transition = Get<TransitionManager>();
        const bool isThere = !transition || transition->IsStateIn();
        if (setInteractable)
            group->Interactable(isThere);
        if (setBlockRaycasts)
            group->BlocksRaycasts(isThere);
    }

    DESCRIBE(CanvasGroupInteractableByTransition, Component, (setInteractable, setBlockRaycasts))
};

}
