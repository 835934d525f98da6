#pragma once
#include "framework/wiring/switches/Switch.h"

namespace framework {

/// Keeps the things of one branch on and those of all others off: the first branch whose conditions are met,
/// or else the default one.
class BranchSwitch : public Component
{
public:
    struct Branch : Switch::ControlTargets
    {
        /// Updates the targets when the result is a new one.
        void Result(Switch::SwitchResult value);
        /// Leaves the targets as they are.
        void ClearSwitchResult() { switchResult = Switch::SwitchResult::None; }
        Switch::SwitchResult switchResult = Switch::SwitchResult::None;

        DESCRIBE(Branch, Switch::ControlTargets, ())
    };
    struct ConditionBranch : Branch
    {
        SwitchConditions conditions;
        Switch::LogicType logic = Switch::LogicType::And;

        bool HasMetCondition() const { return Switch::GetHasMetConditions(conditions, logic); }

        DESCRIBE(ConditionBranch, Branch, (conditions, logic))
    };

    Switch::InitialSwitchTiming initialSwitchOn = Switch::InitialSwitchTiming::Created;
    std::vector<ConditionBranch> conditionBranches{1};
    Branch defaultBranch;
    bool logInfo = false;

    void BranchSwitchTargets();
    /// None while disabled.
    const Branch* ActiveBranch() const { return activeBranch; }

    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

private:
    void OnConditionChanged(SwitchCondition*) { BranchSwitchTargets(); }
    template<class Visit>
    void EachCondition(const Visit& visit);

    Branch* activeBranch = nullptr;
    bool initialSwitchOnStartDone = false;

    DESCRIBE(BranchSwitch, Component, (initialSwitchOn, conditionBranches, defaultBranch, logInfo),
        (BranchSwitchTargets, ActiveBranch))
};

}
