/*
 * Compares whether a command is at work with the state that is wanted, and reports a possible
 * change whenever the command starts, stops or ends. Nothing is stored: each question goes to the
 * command itself. It listens only while it is enabled.
 */
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "framework/wiring/switches/SwitchCondition.h"

namespace framework {

/// Toolbox: Whether a command is at work, or idle with `isExecuting` off.
class SwitchConditionCommandIsExecuting : public SwitchCondition
{
public:
    Ref<RoutineCommandBehavior> command;
    bool isExecuting = true;

    // Without a command this is false even when isExecuting is off; a missing command does not
    // count as idle.
    bool HasMetCondition() const override { return command && command->IsExecuting() == isExecuting; }
    std::string ConditionDescription() const override
    {
        return command ? "Command " + command->Name() + " " + (isExecuting ? "正在执行" : "未执行")
                       : "未指定Command，永远为false";
    }

    void OnEnable() override
    {
        // The command may have started or ended while this was disabled and not listening, so the
        // state is announced anew.
        OnConditionChanged();
        if (command)
            for (Event<RoutineCommandBehavior*>* event :
                {&command->Ended, &command->Started, &command->Stopped})
                event->Add(this, &SwitchConditionCommandIsExecuting::OnCommandChanged);
    }
    // Takes back all three subscriptions, so that enabling again does not add a second set.
    void OnDisable() override
    {
        if (command)
            for (Event<RoutineCommandBehavior*>* event :
                {&command->Ended, &command->Started, &command->Stopped})
                event->Remove(this, &SwitchConditionCommandIsExecuting::OnCommandChanged);
    }

private:
    void OnCommandChanged(RoutineCommandBehavior*) { OnConditionChanged(); }

    DESCRIBE(SwitchConditionCommandIsExecuting, SwitchCondition, (command, isExecuting))
};

}
