/*
 * Two ways to let one command set others to work. The first starts a single command and, if told
 * to, stays at work until that one is finished. The second listens to the nearest command above
 * its object and starts or stops the commands on its own object in answer. Both go through
 * Execute, which passes over commands that are at work, disabled or inactive.
 */
#include "framework/wiring/commands/RoutineCommandBehavior.h"

namespace framework {

/// Executes a command that lies elsewhere. That one goes on when this one is stopped.
class ExecuteCmdCommand : public RoutineCommandBehavior
{
public:
    Ref<RoutineCommandBehavior> command;
    bool waitCommandComplete = true;

protected:
    Routine RoutineCommand() override
    {
        // A command that is already at work is not waited for: this one is then done at once, even
        // with waitCommandComplete on.
        if (!command || command->IsExecuting())
            co_return;
        command->Execute();
        // The reference is tested at each check, as the command may be destroyed during the wait,
        // which then ends.
        if (waitCommandComplete)
            co_await While([this] { return command && command->IsExecuting(); });
    }

    DESCRIBE(ExecuteCmdCommand, RoutineCommandBehavior, (command, waitCommandComplete))
};

/// Toolbox: Executes the commands of its object whenever the nearest command above starts or ends.
class ExeCommandsByParent : public Component
{
public:
    enum class ExeEventTypes
    {
        Start,
        End
    };

    ExeEventTypes exeEventType = ExeEventTypes::Start;
    bool stopOnParentEnded = false; ///< Of commands that began with the parent.
    bool logInfo = false;

    // The search begins at the parent object, so that a command on this very object is not taken
    // for the parent. Null for an object without a parent.
    RoutineCommandBehavior* ParentCommand() const
    {
        return object->Parent() ? object->Parent()->GetAbove<RoutineCommandBehavior>().Get() : nullptr;
    }

    void ExeCommands()
    {
        if (logInfo)
            LogCommands();
        // Nothing waits between them, so commands that take several frames run side by side.
        for (RoutineCommandBehavior* command : GetAll<RoutineCommandBehavior>())
            command->Execute();
    }
    void StopCommands()
    {
        for (RoutineCommandBehavior* command : GetAll<RoutineCommandBehavior>())
            command->Stop();
    }

    // It listens on while it is disabled.
    void OnEnable() override
    {
        RoutineCommandBehavior* parent = ParentCommand();
        if (!parent)
            return;
        // Enabling happens repeatedly while nothing unsubscribes on disable. Removing first keeps
        // it to one subscription, so that one start of the parent is not answered twice.
        parent->Started.Remove(this, &ExeCommandsByParent::OnParentStarted);
        parent->Started.Add(this, &ExeCommandsByParent::OnParentStarted);
        parent->Ended.Remove(this, &ExeCommandsByParent::OnParentEnded);
        parent->Ended.Add(this, &ExeCommandsByParent::OnParentEnded);
    }

private:
    void OnParentStarted(RoutineCommandBehavior*)
    {
        if (exeEventType == ExeEventTypes::Start)
            ExeCommands();
    }
    // Raised after each finished pass, so a parent that loops three times gets here three times. A
    // parent that is cut short raises only Stopped and does not get here.
    void OnParentEnded(RoutineCommandBehavior*)
    {
        if (exeEventType == ExeEventTypes::End)
            ExeCommands();
        else if (stopOnParentEnded)
            StopCommands();
    }
    void LogCommands() const
    {
        std::vector<std::string> names;
        for (const RoutineCommandBehavior* command : GetAll<RoutineCommandBehavior>())
            names.push_back(command->ToString());
        Log::Info(this, "Exe commands by parent on {0}: {1}", exeEventType, Strings::Join(names, ", "));
    }

    DESCRIBE(ExeCommandsByParent, Component, (exeEventType, stopOnParentEnded, logInfo),
        (ExeCommands, StopCommands))
};
DESCRIBE_ENUM(ExeCommandsByParent::ExeEventTypes, Start, End)

}
