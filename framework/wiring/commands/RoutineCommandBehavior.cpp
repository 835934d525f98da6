#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "framework/wiring/Transforms.h"

namespace framework {

void RoutineCommandBehavior::Execute()
{
    if (IsExecuting() || !EnabledAndActive())
        return;
    IsExecuting(false); // Its object may have gone off before anybody could tell it.
    StartRoutine("ExecuteRoutine", ExecuteRoutine());
}

void RoutineCommandBehavior::Stop()
{
    StopRoutine("ExecuteRoutine");
    StopRoutine("RoutineCommand");
    IsExecuting(false);
    OnStopped();
}

void RoutineCommandBehavior::StopAndExecute()
{
    if (IsExecuting())
        Stop();
    Execute();
}

void RoutineCommandBehavior::IsExecuting(bool value)
{
    if (isExecuting == value)
        return;
    isExecuting = value;
    if (value)
        OnBeforeStarted();
    (value ? Started : Stopped).Raise(this);
}

void RoutineCommandBehavior::OnDisable()
{
    if (!isExecuting)
        return;
    LogRun("stopped, as it was disabled");
    Stop();
}

// Whoever hears an event may stop or restart the command, which ends this run.
Routine RoutineCommandBehavior::ExecuteRoutine()
{
    for (int pass = 0; EnabledAndActive() && (TotalExecuteTimes() < 0 || pass < TotalExecuteTimes()); ++pass)
    {
        IsExecuting(true);
        if (RoutineStopped())
            co_return;
        startTime = Time::UnscaledNow();
        const int frame = Time::FrameCount();
        LogRun("started");
        // Others that wake along with it must be ready first.
        if (!EnableDone())
            co_await FrameEnd();
        if (EnabledAndActive())
            co_await StartRoutine("RoutineCommand", RoutineCommand());
        if (RoutineStopped())
            co_return;
        // Work without a wait, repeated for ever, would never leave this frame.
        if (TotalExecuteTimes() < 0 && Time::FrameCount() == frame)
            co_await NextFrame();

        IsExecuting(false);
        Ended.Raise(this);
        LogRun("ended");
        if (isExecuting || RoutineStopped())
            co_return;
    }
}

void RoutineCommandBehavior::LogRun(std::string_view what) const
{
    if (LogInfo())
        Log::Info(this, "<color=yellow>{0} execute {1}.</color>", HierarchyName(transform), what);
}

}
