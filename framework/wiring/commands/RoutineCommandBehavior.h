#pragma once
#include "framework/wiring/commands/CommandBehavior.h"

namespace framework {

/// A command that may take many frames. A kind writes the work itself as `RoutineCommand`; this class starts
/// and stops it, repeats it and tells others about it.
class RoutineCommandBehavior : public CommandBehavior
{
public:
    bool loop = false;
    int loopTimes = -1; ///< How often a looped command does its work; below 0 without end.

    /// Work that is done raises `Stopped`, then `Ended`; work that is cut short only `Stopped`.
    Event<RoutineCommandBehavior*> Started, Ended, Stopped;

    /// Does nothing while it is at work, disabled or inactive.
    void Execute() override;
    void Stop();
    void StopAndExecute();

    bool IsExecuting() const { return isExecuting && IsRunning("ExecuteRoutine"); }
    void IsExecuting(bool value);
    /// When the current pass began, in unscaled time; -1 while idle.
    float StartTime() const { return IsExecuting() ? startTime : -1; }
    float TimeExecuted() const { return IsExecuting() ? Time::UnscaledNow() - startTime : 0; }
    int TotalExecuteTimes() const { return loop ? loopTimes : 1; }

    bool Loop() const { return loop; }
    void Loop(bool value) { loop = value; }
    int LoopTimes() const { return loopTimes; }
    void LoopTimes(int value) { loopTimes = value; }
    float LoopTimesAsFloat() const { return static_cast<float>(loopTimes); }
    void LoopTimesAsFloat(float value) { loopTimes = Truncate(value); }

    void OnDisable() override;

protected:
    virtual Routine RoutineCommand() = 0;
    /// Before `Started` is raised.
    virtual void OnBeforeStarted() {}
    /// At the end of every `Stop`, also while idle; not when the work is done.
    virtual void OnStopped() {}

private:
    Routine ExecuteRoutine();
    void LogRun(std::string_view what) const;

    bool isExecuting = false;
    float startTime = -1;

    DESCRIBE(RoutineCommandBehavior, CommandBehavior, (loop, loopTimes),
        (Stop, StopAndExecute, (void(bool))IsExecuting, StartTime, TimeExecuted, (void(bool))Loop,
            (void(int))LoopTimes, (void(float))LoopTimesAsFloat, TotalExecuteTimes))
};

/// A command whose work gives up when `IsTimeOut` says so.
class RoutineCommandBehaviorWithTimeLimit : public RoutineCommandBehavior
{
public:
    float timeLimit = 0; ///< Real seconds; 0 for none.

    float TimeLimit() const { return timeLimit; }
    void TimeLimit(float value) { timeLimit = std::max(value, 0.0f); }
    bool IsTimeOut() const { return timeLimit > 0 && TimeExecuted() > timeLimit; }

private:
    DESCRIBE(RoutineCommandBehaviorWithTimeLimit, RoutineCommandBehavior, (timeLimit),
        ((void(float))TimeLimit, IsTimeOut))
};

}
