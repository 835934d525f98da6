#pragma once
#include "framework/wiring/TransitionManager.h"

namespace framework {

/// Toolbox: Shows and hides a group of managers together. It has arrived when all of them have.
class MultiTransitionsManager : public TransitionManager
{
public:
    enum class ChildTransitionsSource
    {
        Specify,
        Children,
        ActiveChildren,
        GetComponentsInChildren, ///< However deep.
        GetComponentsInChildrenIncludeInactive
    };

    /// Looked up once, at the first use.
    ChildTransitionsSource childrenSource = ChildTransitionsSource::Specify;
    std::vector<Ref<TransitionManager>> childTransitions;

    const std::vector<Ref<TransitionManager>>& ChildTransitions();

    /// It goes its own way until it is taken back.
    void IgnoreChildTransition(TransitionManager* child);
    void IgnoreChildTransitionAndAutoTransit(TransitionManager* child); ///< And hides it.
    void UnIgnoreChildTransition(TransitionManager* child);
    void UnIgnoreChildTransitionAndAutoTransit(TransitionManager* child); ///< And lets it follow.

protected:
    void DoTransitionIn(bool instant, StateTypes) override { TransitChildren(true, instant); }
    void DoTransitionOut(bool instant, StateTypes) override { TransitChildren(false, instant); }

private:
    void Gather();
    void Listen();
    void TransitChildren(bool isIn, bool instant);
    void OnChildCompleted(TransitionManager*, bool instant, StateTypes) { CompleteIfAllHave(instant); }
    void CompleteIfAllHave(bool instant);
    bool Counts(const Ref<TransitionManager>& child) const;

    std::vector<Ref<TransitionManager>> gathered;
    std::vector<Ref<TransitionManager>> ignored;
    bool hasGathered = false;
    bool isListening = false;
    bool isWaitingForChildren = false;

    DESCRIBE(MultiTransitionsManager, TransitionManager, (childrenSource, childTransitions),
        (IgnoreChildTransition, IgnoreChildTransitionAndAutoTransit, UnIgnoreChildTransition,
            UnIgnoreChildTransitionAndAutoTransit))
};
DESCRIBE_ENUM(MultiTransitionsManager::ChildTransitionsSource, Specify, Children, ActiveChildren,
    GetComponentsInChildren, GetComponentsInChildrenIncludeInactive)

/// Toolbox: A group whose members come and go one after another.
class ChildrenTransitionsManager : public MultiTransitionsManager
{
public:
    float childDelayInStep = 0, childDelayOutStep = 0;
    bool inverseStepForOut = false; ///< The last to come leaves first.

protected:
    void DoTransitionIn(bool instant, StateTypes previous) override;
    void DoTransitionOut(bool instant, StateTypes previous) override;

private:
    void SetDelays(bool isInverse);

    DESCRIBE(ChildrenTransitionsManager, MultiTransitionsManager,
        (childDelayInStep, childDelayOutStep, inverseStepForOut))
};

}
