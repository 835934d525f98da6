/*
 * Drives a group of transition managers as one. A transition of the group is passed on to its
 * children, and their completion events lead back to a check that completes the group once each
 * child that counts has arrived. The children are either the list given or gathered from the
 * hierarchy at first use, and listening to them is set up once, before the first of them is
 * started. Ignored children are neither driven nor waited for. A derived group gives its children
 * stepped delays before it hands over to the same path.
 */
#include "framework/motion/transitions/MultiTransitionsManager.h"

namespace framework {

// Returns a reference to one of the two member lists, so the caller must not change that list
// while going through it.
const std::vector<Ref<TransitionManager>>& MultiTransitionsManager::ChildTransitions()
{
    if (childrenSource == ChildTransitionsSource::Specify)
        return childTransitions;
    if (!std::exchange(hasGathered, true))
        Gather();
    return gathered;
}

void MultiTransitionsManager::Gather()
{
    // Relies on the order of the enum: the two deep sources must stay last.
    const bool isDeep = childrenSource >= ChildTransitionsSource::GetComponentsInChildren;
    if (isDeep) {
        const bool inactiveToo =
            childrenSource == ChildTransitionsSource::GetComponentsInChildrenIncludeInactive;
        for (TransitionManager* child : GetAllBelow<TransitionManager>(inactiveToo))
            if (child != this)
                gathered.push_back(child);
        return;
    }
    // Looks one level down only. Inactive children are taken for Children but not for
    // ActiveChildren, and a child without a manager adds nothing.
    for (const SceneObject* child : object->Children())
        if (child->Active() || childrenSource == ChildTransitionsSource::Children)
            if (Ref<TransitionManager> transition = child->Get<TransitionManager>())
                gathered.push_back(transition);
}

void MultiTransitionsManager::Listen()
{
    if (std::exchange(isListening, true))
        return;
    // A group that holds itself, directly or through others, would wait for itself.
    const auto leadsBack = [this](TransitionManager* child) {
        // Searches breadth first from the child through nested groups. The list grows during the
        // loop, hence the index, and the search for duplicates makes it end on cycles. If A holds
        // B and B holds A, A starts with B, reaches itself and leaves B out.
        std::vector<TransitionManager*> reached{child};
        for (size_t i = 0; i < reached.size(); ++i)
            if (const auto* group = reached[i] ? reached[i]->As<MultiTransitionsManager>() : nullptr)
                for (TransitionManager* next : group->childrenSource == ChildTransitionsSource::Specify
                        ? group->childTransitions
                        : group->gathered)
                    if (std::ranges::find(reached, next) == reached.end())
                        reached.push_back(next);
        return std::ranges::find(reached, this) != reached.end();
    };
    // Goes through a copy, because the loop erases from the lists that ChildTransitions returns.
    for (const Ref<TransitionManager>& child : std::vector(ChildTransitions())) {
        if (!child)
            continue;
        if (leadsBack(child)) {
            Log::Error(this, "{0} leads back to its own group and is left out.", child);
            std::erase(childTransitions, child);
            std::erase(gathered, child);
            continue;
        }
        child->TransitionInCompleted.Add(this, &MultiTransitionsManager::OnChildCompleted);
        child->TransitionOutCompleted.Add(this, &MultiTransitionsManager::OnChildCompleted);
    }
}

void MultiTransitionsManager::TransitChildren(bool isIn, bool instant)
{
    Listen();
    // Children may complete while the loop below is still starting others. With the flag down,
    // their events can't complete the group too early.
    isWaitingForChildren = false;
    const auto& children = ChildTransitions();
    for (size_t i = 0; i < children.size(); ++i) {
        if (!children[i])
            Log::Warning(this, "{0}.childTransition[{1}] is NULL!", this, i);
        else if (Counts(children[i]))
            children[i]->Transit(isIn, instant);
    }
    // A child may have left again by now, and an instant group doesn't wait for it.
    isWaitingForChildren =
        !instant || State() != (isIn ? StateTypes::TransitionIn : StateTypes::TransitionOut);
    // Events during the loop were ignored, so the check is made once by hand. It also completes a
    // group in which no child counts. An instant group still in its transition completes without
    // asking the children.
    if (isWaitingForChildren)
        CompleteIfAllHave(instant);
    else
        isIn ? TransitionInComplete(true) : TransitionOutComplete(true);
}

void MultiTransitionsManager::CompleteIfAllHave(bool instant)
{
    if (!isWaitingForChildren || !IsInTransition())
        return;
    const bool isIn = State() == StateTypes::TransitionIn;
    for (const Ref<TransitionManager>& child : ChildTransitions())
        if (Counts(child) && !(isIn ? child->IsStateIn() : child->IsStateOut()))
            return;
    // Lowered before completing, so that a child event raised from within the completion returns
    // at the first test.
    isWaitingForChildren = false;
    isIn ? TransitionInComplete(instant) : TransitionOutComplete(instant);
}

bool MultiTransitionsManager::Counts(const Ref<TransitionManager>& child) const
{
    return child && std::find(ignored.begin(), ignored.end(), child) == ignored.end();
}

void MultiTransitionsManager::IgnoreChildTransition(TransitionManager* child)
{
    if (!child || !Counts(child))
        return;
    ignored.push_back(child);
    // The ignored child may have been the last one the group was waiting for.
    CompleteIfAllHave(false);
}

void MultiTransitionsManager::IgnoreChildTransitionAndAutoTransit(TransitionManager* child)
{
    IgnoreChildTransition(child);
    // A child that is fully in leaves with its animation. From any other state it is sent out
    // instantly.
    if (child)
        child->TransitionOut(!child->IsStateIn());
}

void MultiTransitionsManager::UnIgnoreChildTransition(TransitionManager* child)
{
    // Clears out references that have become empty along the way.
    std::erase_if(ignored, [child](const Ref<TransitionManager>& one) { return !one || one == child; });
}

void MultiTransitionsManager::UnIgnoreChildTransitionAndAutoTransit(TransitionManager* child)
{
    UnIgnoreChildTransition(child);
    // The child joins with animation if the group is coming in or is out. If the group is in or
    // going out, the child is put there instantly.
    if (child)
        child->Transit(
            IsInOrTransitionIn(), State() != StateTypes::TransitionIn && State() != StateTypes::Out);
}

void ChildrenTransitionsManager::DoTransitionIn(bool instant, StateTypes previous)
{
    // The delays have to be set before the base class starts the children.
    SetDelays(false);
    MultiTransitionsManager::DoTransitionIn(instant, previous);
}

void ChildrenTransitionsManager::DoTransitionOut(bool instant, StateTypes previous)
{
    SetDelays(inverseStepForOut);
    MultiTransitionsManager::DoTransitionOut(instant, previous);
}

void ChildrenTransitionsManager::SetDelays(bool isInverse)
{
    const auto& children = ChildTransitions();
    for (size_t i = 0; i < children.size(); ++i) {
        // With three children and a step of 0.1 the delays are 0, 0.1 and 0.2, or 0.2, 0.1 and 0
        // when inverse. An empty entry is skipped below but still takes up its place.
        const auto place = static_cast<float>(isInverse ? children.size() - 1 - i : i);
        if (!children[i] || children[i] == this)
            continue;
        children[i]->DelayIn(childDelayInStep * place);
        children[i]->DelayOut(childDelayOutStep * place);
    }
}

}
