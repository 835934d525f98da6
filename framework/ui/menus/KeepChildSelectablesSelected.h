#pragma once
#include "engine/ui/widgets/Selectable.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/TransitionManager.h"

namespace framework {

/// Sees to it that players with a gamepad or only keys always have something selected below it. Of several
/// keepers the one of highest priority works, and among equals the latest.
class KeepChildSelectablesSelected : public Component
{
public:
    /// Finds transitions that are not known beforehand.
    struct TransitionsGetter
    {
        enum class GetMethod
        {
            ChildTreeTransitionElements = 0
        };
        std::vector<Ref<Transform>> roots;
        GetMethod getMethod = GetMethod::ChildTreeTransitionElements;
        bool includeInactive = true;

        std::vector<Ref<TransitionManager>> GetTransitions() const;

        DESCRIBE(TransitionsGetter, void, (roots, getMethod, includeInactive), (GetTransitions))
    };

    int priority = 0;
    Ref<Selectable> defaultChildSelectable;
    bool preferLastSelectedChild = true;
    bool selectNullIfNoValidChild = true;
    bool muteSelectSoundForAutoSelectChild = true;
    std::vector<Ref<Transform>> bonusRoots; ///< What lies below them counts as if it were below this one.
    bool activeByInputModule = true;        ///< Only while devices reach the user interface.
    std::vector<Ref<TransitionManager>> activeTransitions;  ///< Only while one of them is in.
    std::vector<TransitionsGetter> activeTransitionsGetter; ///< For more of them, asked once.
    Ref<BoolBehaviour> syncIsActive;

    /// Whether it is this one that looks after the selection now.
    bool IsActive();
    const std::vector<Ref<TransitionManager>>& ActiveTransitions();
    void AddBonusRoot(RectTransform* root);
    void RemoveBonusRoot(RectTransform* root);
    void ClearBonusRoots() { bonusRoots.clear(); }
    void SetSelectedSceneObject(SceneObject* value);

    void OnEnable() override;
    void OnFrame() override;
    void OnAfterFrame() override;
    void OnDisable() override;

private:
    bool CanSelect(const Selectable* selectable) const;
    bool IsValidChild(const Transform* child) const;
    bool IsFirstKeeper() const;
    void AutoSelect();
    Selectable* FirstBelow(const SceneObject* root) const;

    Ref<Selectable> lastChildSelectable;
    static inline std::vector<KeepChildSelectablesSelected*> enabledKeepers; ///< Oldest first.

    DESCRIBE(KeepChildSelectablesSelected, Component,
        (priority, defaultChildSelectable, preferLastSelectedChild, selectNullIfNoValidChild,
            muteSelectSoundForAutoSelectChild, bonusRoots, activeByInputModule, activeTransitions,
            activeTransitionsGetter, syncIsActive),
        (IsActive, AddBonusRoot, RemoveBonusRoot, ClearBonusRoots, SetSelectedSceneObject))
};
DESCRIBE_ENUM(KeepChildSelectablesSelected::TransitionsGetter::GetMethod, ChildTreeTransitionElements)

}
