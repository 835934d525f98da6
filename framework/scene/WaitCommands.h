// Commands that code also deals with; the others that wait are in WaitCommands.cpp.
#pragma once
#include "framework/values/Ranges.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"

namespace framework {

/// Lasts until `StopHangOn` releases it.
class HangOnCommand : public RoutineCommandBehavior
{
public:
    void StopHangOn() { isHangOn = false; }

protected:
    void OnBeforeStarted() override { isHangOn = true; }
    Routine RoutineCommand() override;

private:
    bool isHangOn = false;

    DESCRIBE(HangOnCommand, RoutineCommandBehavior, (), (StopHangOn))
};

class WaitTimeCommand : public RoutineCommandBehavior
{
public:
    bool randomizeTime = false;
    float time = 1;
    RandomRangeFloat randomTimeRange{{1, 2}}; ///< With `randomizeTime` each pass draws its `time` from it.
    bool ignoreTimeScale = false;

    float Time() const { return time; }
    void Time(float value) { time = value; }

protected:
    Routine RoutineCommand() override;

    DESCRIBE(WaitTimeCommand, RoutineCommandBehavior, (randomizeTime, time, randomTimeRange, ignoreTimeScale),
        ((void(float))Time))
};

}
