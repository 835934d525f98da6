/*
 * Switches panels in a tree by keeping two things in step: the active flag of a panel, which
 * drives its TransitionManager, and the activeChild links that lead down to the current panel.
 * Goto and Back store what to select, clear the selection and then change the flags. When an
 * active panel is enabled, OnEnable starts SelectAfterIn, which waits for the transition and then
 * selects the stored object. A switch condition follows its panels through ActiveChanged.
 */
#include "framework/ui/menus/TreeTransitionElement.h"
#include "engine/ui/events/EventSystem.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/ui/menus/Selection.h"
#include "framework/wiring/switches/SwitchConditionBases.h"

namespace framework {

TreeTransitionElement* TreeTransitionElement::Root() const
{
    TreeTransitionElement* root = parent;
    while (root && root->parent)
        root = root->parent;
    return root;
}

void TreeTransitionElement::Active(bool value)
{
    if (value == active)
        return;
    active = value;
    // Needs a TransitionManager on the same object. Listeners hear of the change after the
    // transition does, but during Goto the ancestors may not be updated yet.
    Transition()->IsStateIn(value);
    ActiveChanged.Raise(this);
}

bool TreeTransitionElement::GotoBackSelectedDisabled() const
{
    if (!autoDisableGotoBackSelectedByInputMethod)
        return false;
    const InputMethod method = InputMethodDetector::CurrentInput();
    return method == InputMethod::Mouse || method == InputMethod::Touch;
}

void TreeTransitionElement::Goto()
{
    if (active)
        return;
    DeactivateActiveDescendants();
    // Stored before Active(true), since enabling the panel starts the routine that reads it.
    selectedSceneObjectAfterIn = gotoSelected;
    Select(nullptr);
    Active(true);
    TreeTransitionElement* child = this;
    // Say root leads to A and A to A1, and the goal is B, another child of root. Root still points
    // to A, so A and A1 are hidden, and then root points to B.
    for (TreeTransitionElement* above = parent; above; above = above->parent) {
        above->Active(above->activeInChildren);
        if (above->activeChild && above->activeChild != child)
            above->DeactivateActiveDescendants();
        above->activeChild = child;
        child = above;
    }
    onGoto.Raise();
}

void TreeTransitionElement::Back()
{
    if (!parent) {
        Log::Warning(this, "{0} Back failed: No parent", object->Name());
        return;
    }
    if (!active)
        return;
    parent->selectedSceneObjectAfterIn = backSelected;
    Select(nullptr);
    Active(false);
    // The parent is now the current panel itself, so it must not lead further down.
    parent->activeChild = nullptr;
    parent->Active(true);
    onBack.Raise();
}

void TreeTransitionElement::SelectGotoSelected()
{
    if (!GotoBackSelectedDisabled())
        Select(gotoSelected);
}

void TreeTransitionElement::OnEnable()
{
    if (active)
        RestartRoutine("SelectAfterIn", SelectAfterIn());
    else if (const Ref<TransitionManager> transition = Transition(); transition && !transition->IsStateOut())
        transition->TransitionOut(true);
}

void TreeTransitionElement::DeactivateActiveDescendants()
{
    // The exchange empties a link as it is followed, so a hidden panel isn't taken for part of the
    // shown branch later.
    for (Ref<TreeTransitionElement> below = std::exchange(activeChild, nullptr); below;
         below = std::exchange(below->activeChild, nullptr))
        below->Active(false);
}

Routine TreeTransitionElement::SelectAfterIn()
{
    co_await While([this] { return !Transition()->IsStateIn(); });
    const EventSystem* events = EventSystem::Current();
    if (!selectedSceneObjectAfterIn || !events)
        co_return;
    const SceneObject* selected = events->Selected();
    // A selected object inside a hidden panel counts as none, while a visible one chosen during
    // the transition is kept.
    const bool isSelectionAlive = selected && selected->ActiveInHierarchy();
    if (!GotoBackSelectedDisabled() && !isSelectionAlive)
        Select(selectedSceneObjectAfterIn, muteSelectSoundForGotoBackSelected);
    // Used up even when mouse or touch kept it from being selected, so enabling the panel again
    // doesn't select it late.
    selectedSceneObjectAfterIn = nullptr;
}

/// Toolbox: Whether one of the panels is shown.
class SwitchConditionTreeTransitionElementActive
    : public SwitchConditionByValueList<Ref<TreeTransitionElement>>
{
public:
    void OnEnable() override
    {
        // OnDisable walks the same list, so activeValues has to stay unchanged in between for the
        // listeners to match.
        for (const auto& element : activeValues)
            if (element)
                element->ActiveChanged.Add(this, &SwitchConditionTreeTransitionElementActive::OnChanged);
    }
    void OnDisable() override
    {
        for (const auto& element : activeValues)
            if (element)
                element->ActiveChanged.Remove(this, &SwitchConditionTreeTransitionElementActive::OnChanged);
    }

protected:
    bool HasMetConditionForValueList(const std::vector<Ref<TreeTransitionElement>>& list) const override
    {
        return std::any_of(
            list.begin(), list.end(), [](const auto& element) { return element && element->Active(); });
    }
    std::string GetValueListOperationName(bool negateResult) const override
    {
        return negateResult ? "不为：" : "为: ";
    }
    std::string ValueTypeName() const override { return "激活的TreeTransitionElement"; }

private:
    void OnChanged(TreeTransitionElement*) { OnConditionChanged(); }

    DESCRIBE(SwitchConditionTreeTransitionElementActive,
        SwitchConditionByValueList<Ref<TreeTransitionElement>>, ())
};

}
