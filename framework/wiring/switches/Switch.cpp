/*
 * Turns the answers of a set of conditions into the state of two groups of targets, one for met
 * and one for failed. Enabling listens to the conditions; any announcement leads through
 * `OnConditionChanged` to a fresh evaluation of the whole set, and `SwitchTargetsOnCondition`
 * applies the answer if it differs from `lastSwitchResult`. That field is shared by all the paths
 * and keeps targets from being set twice for the same answer. Disabling clears it, so the next
 * enabling applies the targets again.
 */
#include "framework/wiring/switches/Switch.h"
#include "engine/system/App.h"

namespace framework {

void Switch::ControlTargets::UpdateControl(bool isOn) const
{
    for (const Ref<SceneObject>& target : sceneObjects)
        if (target)
            target->Active(isOn);
    for (const Ref<Component>& target : behaviours)
        if (target)
            target->Enabled(isOn);
    for (const Ref<TransitionManager>& target : transitions)
        if (target)
            target->IsStateIn(isOn);
    // Raised last, so that whoever is called finds the targets above already switched.
    if (isOn)
        triggerEvent.Raise();
}

std::string Switch::ControlTargets::Description() const
{
    std::string text;
    // Adds one line for a kind of thing, and none if no name is left. The `nameOf` functions
    // return an empty text for an empty reference, which drops it here.
    const auto describe = [&text](const char* label, const auto& things, const auto& nameOf) {
        std::vector<std::string> names;
        for (const auto& thing : things)
            if (std::string name = nameOf(thing); !name.empty())
                names.push_back(std::move(name));
        if (!names.empty())
            text += " - " + (label + Strings::Join(names, ", ")) + "\n";
    };
    const auto name = [](const auto& thing) { return thing ? thing->Name() : std::string(); };
    describe("激活场景物体: ", sceneObjects, name);
    describe("启用组件: ", behaviours, [](const Ref<Component>& component) {
        return component ? component->Name() + "." + component->Type().name : std::string();
    });
    describe("Transition In: ", transitions, name);
    describe("Event触发执行: ", triggerEvent.calls, [](const BoundCall& call) {
        return call.target ? call.target->Name() + "." + std::string(call.operation->name) : std::string();
    });
    return text;
}

bool Switch::GetHasMetConditions(const SwitchConditions& conditions, LogicType logic)
{
    if (conditions.empty())
        return true;
    const bool isAnd = logic == LogicType::And;
    // Starts from the answer that holds until a condition contradicts it: true for And, false for
    // Or. For And, one false differs from true and turns the result false; for Or, one true turns
    // it true. Empty references have no say, so a list of nothing else is met under And and not
    // under Or.
    bool result = isAnd;
    for (const Ref<SwitchCondition>& condition : conditions)
        if (condition && condition->HasMetCondition() != isAnd)
            result = !isAnd;
    return result;
}

SwitchConditions Switch::ConditionsOn(const SceneObject& object)
{
    const std::vector<SwitchCondition*> found = object.GetAll<SwitchCondition>();
    return {found.begin(), found.end()};
}

bool Switch::HasMetCondition() const
{
    // A forced result answers without asking the conditions, and outside an editor it has no
    // effect.
    if (App::IsEditor() && editorForceResult != SwitchResult::None)
        return editorForceResult == SwitchResult::Met;
    return GetHasMetConditions(Conditions(), logic);
}

const SwitchConditions& Switch::Conditions() const
{
    if (!getConditionsOnAwake)
        return conditions;
    // While playing, the list is gathered once and kept, so `OnDisable` goes through the
    // conditions that `OnEnable` listened to, and one added later goes unnoticed. Outside play it
    // is gathered on each call, which also replaces what an earlier returned reference shows.
    if (!conditionsGetOnAwake || !App::IsPlaying())
        conditionsGetOnAwake = ConditionsOn(*object);
    return *conditionsGetOnAwake;
}

void Switch::SwitchTargetsOnCondition(bool hasMetCondition)
{
    const SwitchResult result = hasMetCondition ? SwitchResult::Met : SwitchResult::Fail;
    if (lastSwitchResult == result)
        return;
    // Stored before a target is touched, because a target may change a condition and lead back
    // into this method. A nested call with the same answer then ends at the check above instead of
    // recursing.
    lastSwitchResult = result;
    // If a target turns the answer from Met to Fail, the nested call stores Fail and applies both
    // groups, so the outer call must leave the second group alone. None means that a target
    // disabled this switch meanwhile; the second group is then still applied.
    onWhenMetCondition.UpdateControl(hasMetCondition);
    // Where a target changed a condition, the new result has been applied whole.
    if (lastSwitchResult == result || lastSwitchResult == SwitchResult::None)
        onWhenFailCondition.UpdateControl(!hasMetCondition);
}

void Switch::OnCreate()
{
    if (Enabled() && initialSwitchOn == InitialSwitchTiming::Created)
        SwitchTargetsOnCondition();
}

void Switch::OnEnable()
{
    // Where `OnCreate` has already applied the same answer, this changes nothing. With Start
    // timing it waits for `OnStart` the first time, and switches at once on later enablings.
    OnConditionChanged();
    for (const Ref<SwitchCondition>& condition : Conditions())
        if (condition)
            condition->ConditionChanged.Add(this, &Switch::OnConditionChanged);
}

void Switch::OnStart()
{
    if (initialSwitchOn != InitialSwitchTiming::Start)
        return;
    SwitchTargetsOnCondition();
    initialSwitchOnStartDone = true;
}

void Switch::OnDisable()
{
    for (const Ref<SwitchCondition>& condition : Conditions())
        if (condition)
            condition->ConditionChanged.Remove(this, &Switch::OnConditionChanged);
    // Forgets the answer but leaves the targets as they are.
    lastSwitchResult = SwitchResult::None;
}

void Switch::OnConditionChanged(SwitchCondition*)
{
    // With Start timing, announcements before the first switching in `OnStart` are ignored.
    if (initialSwitchOn == InitialSwitchTiming::Created || initialSwitchOnStartDone)
        SwitchTargetsOnCondition();
}

}
