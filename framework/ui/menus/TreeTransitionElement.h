#pragma once
#include "framework/wiring/TransitionManager.h"

namespace framework {

/// A panel in a tree of menus. One panel of a tree is the current one: going to another one hides the branch
/// that was shown, going back leads to the parent.
class TreeTransitionElement : public Component
{
public:
    Event<TreeTransitionElement*> ActiveChanged;

    bool activeInChildren = false; ///< It stays visible behind its descendants.
    Ref<SceneObject> gotoSelected; ///< Selected once it is there.
    BoundEvent<> onGoto;
    Ref<TreeTransitionElement> parent; ///< None for the root.
    Ref<SceneObject> backSelected;     ///< Selected in the parent after going back.
    BoundEvent<> onBack;
    bool autoDisableGotoBackSelectedByInputMethod = true; ///< Mouse and fingers need no selection.
    bool muteSelectSoundForGotoBackSelected = true;
    bool active = false;

    void Goto();
    void Back();
    void SelectGotoSelected();

    /// None for an element without a parent.
    TreeTransitionElement* Root() const;
    TreeTransitionElement* Parent() const { return parent; }
    void Parent(TreeTransitionElement* value) { parent = value; }
    SceneObject* GotoSelected() const { return gotoSelected; }
    void GotoSelected(SceneObject* value) { gotoSelected = value; }
    SceneObject* BackSelected() const { return backSelected; }
    void BackSelected(SceneObject* value) { backSelected = value; }
    /// What will be selected once it is there.
    SceneObject* SelectedSceneObjectAfterIn() const { return selectedSceneObjectAfterIn; }
    void SelectedSceneObjectAfterIn(SceneObject* value) { selectedSceneObjectAfterIn = value; }
    /// The next one on the way to the current element; none for that one.
    TreeTransitionElement* ActiveChild() const { return activeChild; }
    void ActiveChild(TreeTransitionElement* value) { activeChild = value; }

    bool Active() const { return active; }
    void Active(bool value);
    Ref<TransitionManager> Transition() const { return Get<TransitionManager>(); }
    bool GotoBackSelectedDisabled() const;

    void OnEnable() override;

private:
    void DeactivateActiveDescendants();
    Routine SelectAfterIn();

    Ref<TreeTransitionElement> activeChild;
    Ref<SceneObject> selectedSceneObjectAfterIn;

    DESCRIBE(TreeTransitionElement, Component,
        (activeInChildren, gotoSelected, onGoto, parent, backSelected, onBack,
            autoDisableGotoBackSelectedByInputMethod, muteSelectSoundForGotoBackSelected, active),
        (Goto, Back, SelectGotoSelected, (void(TreeTransitionElement*))Parent,
            (void(SceneObject*))GotoSelected, (void(SceneObject*))BackSelected, (void(bool))Active, Root,
            (void(SceneObject*))SelectedSceneObjectAfterIn, (void(TreeTransitionElement*))ActiveChild,
            Transition, GotoBackSelectedDisabled))
};

}
