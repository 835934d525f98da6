#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "framework/wiring/switches/Switch.h"

namespace framework {

/// Executes the first of several commands whose conditions are met, those on the command's own object; or
/// else the default. Stopping it leaves that command at work.
class BranchCommand : public RoutineCommandBehavior
{
public:
    struct Branch
    {
        Ref<RoutineCommandBehavior> command;
        Switch::LogicType logic = Switch::LogicType::And;

        SwitchConditions CommandConditions() const
        {
            return command ? Switch::ConditionsOn(*command->object) : SwitchConditions();
        }
        bool HasMet() const { return command && Switch::GetHasMetConditions(CommandConditions(), logic); }

        DESCRIBE(Branch, void, (command, logic), (HasMet))
    };

    std::vector<Branch> branches{1};
    Ref<RoutineCommandBehavior> defaultBranchCommand;

protected:
    Routine RoutineCommand() override
    {
        const auto met = std::find_if(
            branches.begin(), branches.end(), [](const Branch& branch) { return branch.HasMet(); });
        const Ref<RoutineCommandBehavior> command =
            met == branches.end() ? defaultBranchCommand : met->command;
        if (!command || !command->EnabledAndActive())
            co_return;
        command->Execute();
        co_await While([&] { return command && command->IsExecuting(); });
    }

    DESCRIBE(BranchCommand, RoutineCommandBehavior, (branches, defaultBranchCommand))
};

}
