#include "framework/wiring/switches/Switch.h"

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
    if (isOn)
        triggerEvent.Raise();
}

bool Switch::GetHasMetConditions(const SwitchConditions& conditions, LogicType logic)
{
    if (conditions.empty())
        return true;
    const bool isAnd = logic == LogicType::And;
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

const SwitchConditions& Switch::Conditions() const
{
    if (!getConditionsOnAwake)
        return conditions;
    if (!conditionsGetOnAwake)
        conditionsGetOnAwake = ConditionsOn(*object);
    return *conditionsGetOnAwake;
}

void Switch::SwitchTargetsOnCondition(bool hasMetCondition)
{
    const SwitchResult result = hasMetCondition ? SwitchResult::Met : SwitchResult::Fail;
    if (lastSwitchResult == result)
        return;
    lastSwitchResult = result;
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
    lastSwitchResult = SwitchResult::None;
}

void Switch::OnConditionChanged(SwitchCondition*)
{
    if (initialSwitchOn == InitialSwitchTiming::Created || initialSwitchOnStartDone)
        SwitchTargetsOnCondition();
}

}
