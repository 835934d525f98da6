/*
 * Passes the events of a command on to events that scenes can bind. It subscribes once, when it is
 * created, so a target that is assigned later is not listened to.
 */
#include "framework/wiring/Transforms.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"

namespace framework {

/// Lets scenes bind what happens to a command.
class RoutineCommandBehaviorEventTrigger : public Component
{
public:
    Ref<RoutineCommandBehavior> target;
    // Raised for each pass: a command that loops twice gives started, stopped, ended, started,
    // stopped, ended.
    BoundEvent<> started;
    BoundEvent<> ended;
    BoundEvent<> stopped; ///< Also when the work is done, before `ended`.

    void OnAuthored() override { target = Get<RoutineCommandBehavior>(); }

    void OnCreate() override
    {
        if (!target) {
            Log::Warning(this, "Target of {0} is null! Path = {1}", ToString(), HierarchyName(transform));
            return;
        }
        target->Started.Add(this, &RoutineCommandBehaviorEventTrigger::OnStarted);
        target->Ended.Add(this, &RoutineCommandBehaviorEventTrigger::OnEnded);
        target->Stopped.Add(this, &RoutineCommandBehaviorEventTrigger::OnStopped);
        // A command that began before this component was created has raised its event already;
        // without this the bindings would miss that start.
        if (target->IsExecuting())
            started.Raise();
    }

private:
    void OnStarted(RoutineCommandBehavior*) { started.Raise(); }
    void OnEnded(RoutineCommandBehavior*) { ended.Raise(); }
    void OnStopped(RoutineCommandBehavior*) { stopped.Raise(); }

    DESCRIBE(RoutineCommandBehaviorEventTrigger, Component, (target, started, ended, stopped))
};

}
