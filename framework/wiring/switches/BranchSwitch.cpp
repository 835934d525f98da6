/*
 * Chooses the first branch whose conditions are met, or else the default one, and gives it the
 * result Met and the others Fail. Conditions that change while the component is enabled lead to a
 * new choice, which ends early if the branch is the same as before. `OnDisable` forgets the choice
 * and the results, so the next choice updates the targets of every branch again.
 */
#include "framework/wiring/switches/BranchSwitch.h"

namespace framework {

void BranchSwitch::Branch::Result(Switch::SwitchResult value)
{
    // A cleared result is None, which differs from both Met and Fail, so the first result after
    // clearing gets through to the targets.
    if (switchResult == value)
        return;
    switchResult = value;
    UpdateControl(value == Switch::SwitchResult::Met);
}

void BranchSwitch::BranchSwitchTargets()
{
    const auto met = std::find_if(conditionBranches.begin(), conditionBranches.end(),
        [](const ConditionBranch& branch) { return branch.HasMetCondition(); });
    const bool isDefault = met == conditionBranches.end();
    Branch* chosen = isDefault ? &defaultBranch : &*met;
    if (activeBranch == chosen)
        return;
    // Set before any target is updated, because an update can lead back into this method, which
    // compares with this field.
    activeBranch = chosen;
    if (logInfo)
        Log::Info(this, "ActiveBranch set to {0}, index = {1}",
            isDefault ? "defaultBranch" : "ConditionBranch",
            isDefault ? -1 : met - conditionBranches.begin());

    auto update = [&](Branch& branch) {
        // A target may change a condition, and with it the active branch.
        const Branch* active = activeBranch ? activeBranch : chosen;
        // If a nested call has picked branch 1 while this pass had picked branch 0, branch 1 gets
        // Met again, which `Result` ignores, and not Fail. `chosen` steps in when the field was
        // cleared meanwhile, as `OnDisable` does.
        branch.Result(&branch == active ? Switch::SwitchResult::Met : Switch::SwitchResult::Fail);
    };
    for (ConditionBranch& branch : conditionBranches)
        update(branch);
    update(defaultBranch);
}

void BranchSwitch::OnCreate()
{
    if (Enabled() && initialSwitchOn == Switch::InitialSwitchTiming::Created)
        BranchSwitchTargets();
}

void BranchSwitch::OnEnable()
{
    // With the Start timing, enabling switches nothing until `OnStart` has made the first choice;
    // every later enabling chooses at once.
    if (initialSwitchOn == Switch::InitialSwitchTiming::Created || initialSwitchOnStartDone)
        BranchSwitchTargets();
    EachCondition([this](SwitchCondition& condition) {
        condition.ConditionChanged.Add(this, &BranchSwitch::OnConditionChanged);
    });
}

void BranchSwitch::OnStart()
{
    if (initialSwitchOn != Switch::InitialSwitchTiming::Start)
        return;
    BranchSwitchTargets();
    initialSwitchOnStartDone = true;
}

void BranchSwitch::OnDisable()
{
    EachCondition([this](SwitchCondition& condition) {
        condition.ConditionChanged.Remove(this, &BranchSwitch::OnConditionChanged);
    });
    activeBranch = nullptr;
    for (ConditionBranch& branch : conditionBranches)
        branch.ClearSwitchResult();
    defaultBranch.ClearSwitchResult();
}

template<class Visit>
void BranchSwitch::EachCondition(const Visit& visit)
{
    for (const ConditionBranch& branch : conditionBranches)
        for (const Ref<SwitchCondition>& condition : branch.conditions)
            if (condition)
                visit(*condition);
}

}
