/*
 * Runs the commands of the child objects in the order of the children, each after the one before
 * has finished; a variant first asks the conditions on its own object. The list is gathered anew
 * for each run and each stop. Stopping has to be handed on to the children, as each command runs
 * its own routine.
 */
#include "framework/wiring/commands/SequenceCommand.h"
#include "framework/wiring/switches/Switch.h"

namespace framework {

static bool IsOn(const Ref<RoutineCommandBehavior>& command)
{
    return command && command->object->Active() && command->Enabled();
}

std::vector<Ref<RoutineCommandBehavior>> SequenceCommand::GetCommandSequence() const
{
    std::vector<Ref<RoutineCommandBehavior>> sequence;
    for (int i = 0; i < object->ChildCount(); ++i)
        if (Ref<RoutineCommandBehavior> command = object->Child(i)->Get<RoutineCommandBehavior>())
            sequence.push_back(command);
    return sequence;
}

Routine SequenceCommand::RoutineCommand()
{
    // The list is fixed before the first command starts, but IsOn is asked just before each turn.
    // A child that an earlier command switches off is therefore left out.
    for (const Ref<RoutineCommandBehavior>& command : GetCommandSequence()) {
        if (!IsOn(command))
            continue;
        command->Execute();
        co_await While([&] { return command && command->IsExecuting(); });
        // An event of the child may have stopped this sequence; without the check the next child
        // would still be started.
        if (RoutineStopped())
            co_return;
    }
}

void SequenceCommand::OnStopped()
{
    for (const Ref<RoutineCommandBehavior>& command : GetCommandSequence())
        if (IsOn(command) && command->IsExecuting())
            command->Stop();
}

/// A sequence that is passed over unless the conditions on its object are met.
class SequenceCommandWithConditions : public SequenceCommand
{
public:
    Switch::LogicType logic = Switch::LogicType::And;

protected:
    Routine RoutineCommand() override
    {
        // Asked once per pass, so a later change does not interrupt the sequence. If the
        // conditions are not met, the work is done at once and Ended is raised all the same.
        if (Switch::GetHasMetConditions(Switch::ConditionsOn(*object), logic))
            co_await SequenceCommand::RoutineCommand();
    }

    DESCRIBE(SequenceCommandWithConditions, SequenceCommand, (logic))
};

}
