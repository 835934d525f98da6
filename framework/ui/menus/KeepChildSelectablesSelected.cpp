#include "framework/ui/menus/KeepChildSelectablesSelected.h"
#include "engine/ui/events/EventSystem.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/ui/menus/Selection.h"
#include "framework/ui/menus/TreeTransitionElement.h"

namespace framework {

/// Mouse and fingers point at what they want.
static bool PlaysBySelection()
{
    InputMethodDetector* detector = InputMethodDetector::Instance();
    return !detector || detector->CurrentInputMethodIsJoystick() ||
        detector->CurrentInputMethod() == InputMethod::Keyboard;
}

static Selectable* CurrentSelectable()
{
    const EventSystem* events = EventSystem::Current();
    const SceneObject* selected = events ? events->Selected() : nullptr;
    return selected && selected->ActiveInHierarchy() ? selected->Get<Selectable>().Get() : nullptr;
}

std::vector<Ref<TransitionManager>> KeepChildSelectablesSelected::TransitionsGetter::GetTransitions() const
{
    std::vector<Ref<TransitionManager>> transitions;
    for (const Ref<Transform>& root : roots)
        if (root)
            root->object->EachBelow<TreeTransitionElement>(
                [&](const TreeTransitionElement& element) { transitions.push_back(element.Transition()); },
                includeInactive);
    return transitions;
}

const std::vector<Ref<TransitionManager>>& KeepChildSelectablesSelected::ActiveTransitions()
{
    for (const TransitionsGetter& getter : std::exchange(activeTransitionsGetter, {}))
        for (const Ref<TransitionManager>& found : getter.GetTransitions())
            if (found &&
                std::find(activeTransitions.begin(), activeTransitions.end(), found) ==
                    activeTransitions.end())
                activeTransitions.push_back(found);
    return activeTransitions;
}

bool KeepChildSelectablesSelected::IsActive()
{
    if (!EnabledAndActive() || (activeByInputModule && !HasUiInput()))
        return false;
    const auto& transitions = ActiveTransitions();
    const bool isShown = transitions.empty() ||
        std::any_of(transitions.begin(), transitions.end(),
            [](const auto& transition) { return transition && transition->IsStateIn(); });
    return isShown && PlaysBySelection() && IsFirstKeeper();
}

bool KeepChildSelectablesSelected::IsFirstKeeper() const
{
    bool isYounger = false;
    for (const KeepChildSelectablesSelected* keeper : enabledKeepers) {
        if (keeper->priority > priority || (isYounger && keeper->priority == priority))
            return false;
        isYounger |= keeper == this;
    }
    return true;
}

void KeepChildSelectablesSelected::AddBonusRoot(RectTransform* root)
{
    if (root && std::find(bonusRoots.begin(), bonusRoots.end(), root) == bonusRoots.end())
        bonusRoots.push_back(root);
}

void KeepChildSelectablesSelected::RemoveBonusRoot(RectTransform* root)
{
    std::erase_if(bonusRoots, [root](const Ref<Transform>& known) { return root && known == root; });
}

void KeepChildSelectablesSelected::SetSelectedSceneObject(SceneObject* value)
{
    Select(value, muteSelectSoundForAutoSelectChild);
}

bool KeepChildSelectablesSelected::CanSelect(const Selectable* selectable) const
{
    return selectable && selectable->EnabledAndActive() && selectable->IsInteractable() &&
        (selectable->Navigation().mode != NavigationMode::None || selectable == defaultChildSelectable);
}

bool KeepChildSelectablesSelected::IsValidChild(const Transform* child) const
{
    return child->object->IsBelow(object) ||
        std::any_of(bonusRoots.begin(), bonusRoots.end(),
            [child](const auto& root) { return root && child->object->IsBelow(root->object); });
}

void KeepChildSelectablesSelected::OnEnable() { enabledKeepers.push_back(this); }

void KeepChildSelectablesSelected::OnFrame()
{
    const bool isActive = IsActive();
    if (Selectable* current = isActive ? CurrentSelectable() : nullptr) {
        if (CanSelect(current) && IsValidChild(current->transform))
            lastChildSelectable = current;
        else
            AutoSelect();
    }
    if (syncIsActive)
        syncIsActive->Value(IsActive());
}

void KeepChildSelectablesSelected::OnAfterFrame()
{
    if (IsActive() && !CurrentSelectable())
        AutoSelect();
}

void KeepChildSelectablesSelected::OnDisable()
{
    std::erase(enabledKeepers, this);
    BoolBehaviour::Set(syncIsActive, false);
}

void KeepChildSelectablesSelected::AutoSelect()
{
    Selectable* choice = nullptr;
    if (preferLastSelectedChild && CanSelect(lastChildSelectable))
        choice = lastChildSelectable;
    else if (CanSelect(defaultChildSelectable))
        choice = defaultChildSelectable;
    else
        choice = FirstBelow(object);
    for (size_t i = 0; !choice && i < bonusRoots.size(); ++i)
        if (bonusRoots[i])
            choice = FirstBelow(bonusRoots[i]->object);
    if (choice || selectNullIfNoValidChild)
        SetSelectedSceneObject(choice ? choice->object : nullptr);
}

Selectable* KeepChildSelectablesSelected::FirstBelow(const SceneObject* root) const
{
    Selectable* first = nullptr;
    root->EachBelow<Selectable>([&](Selectable& selectable) {
        if (!first && CanSelect(&selectable))
            first = &selectable;
    });
    return first;
}

}
