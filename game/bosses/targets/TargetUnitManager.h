#pragma once
#include "game/bosses/targets/TargetUnit.h"

namespace framework {
class IntBehaviour;
}

namespace game {

/// Makes targets of the things that it is handed, and counts those that the player has finished.
class TargetUnitManager : public Component
{
public:
    TransformEvent onTargetFinishedCountChanged, onTargetFinishedCountChangedWithoutMax, onNewTargetRegisted;
    BoundEvent<> onCurrentTargetsFinished, onTargetFinishedCountMax;
    Ref<SceneObject> targetTemplate; ///< The marker for things that have no unit of their own.
    Vec3 posOffset;
    bool setTargetScriptFollowFirstRigidbody = false;
    Ref<IntBehaviour> targetFinishedCount;
    bool maxFinishedCountBasedOnTargetCount = false;
    int maxFinishedCountOffset = -3;
    bool setNewTargetAsChildOfRoot = false;
    Ref<Transform> targetRoot;
    TargetUnit::FinishMethods targetFinishMethod = TargetUnit::FinishMethods::ByPick;
    TargetUnit::Actions targetEntityActionsOnStart, targetEntityActionsOnFinish;
    std::vector<Ref<TargetUnit>> targets; ///< Only those that were registered are counted.

    const std::vector<Ref<TargetUnit>>& Targets() const { return targets; }
    void SetTargetFinishByPick(bool value);
    void RegistNewTarget(Transform* target) { RegistNewTarget(target ? target->object : nullptr); }
    void RegistNewTarget(SceneObject* target);
    void SetMaxFinishedCountByTargetCount();
    void CheckTargetsFinished();
    /// Its place in the list stays.
    void DestroyTarget(TargetUnit* unit);
    void ClearAllTarget() { KeepFirst(0); }
    void ClearTargetsOnlyKeepFirst() { KeepFirst(1); }
    /// Those that are gone come last.
    void SortTargetsByHeight(bool highestAtFirst);

    void OnStart() override;

private:
    TargetUnit* Mark(SceneObject& target) const;
    void KeepFirst(size_t count);
    void HandleFinished(Transform* target);

    DESCRIBE(TargetUnitManager, Component,
        (onTargetFinishedCountChanged, onTargetFinishedCountChangedWithoutMax, onNewTargetRegisted,
            onCurrentTargetsFinished, onTargetFinishedCountMax, targetTemplate, posOffset,
            setTargetScriptFollowFirstRigidbody, targetFinishedCount, maxFinishedCountBasedOnTargetCount,
            maxFinishedCountOffset, setNewTargetAsChildOfRoot, targetRoot, targetFinishMethod,
            targetEntityActionsOnStart, targetEntityActionsOnFinish, targets),
        (SetTargetFinishByPick, (void(Transform*))RegistNewTarget, (void(SceneObject*))RegistNewTarget,
            SetMaxFinishedCountByTargetCount, CheckTargetsFinished, DestroyTarget, ClearAllTarget,
            ClearTargetsOnlyKeepFirst, SortTargetsByHeight))
};

}
