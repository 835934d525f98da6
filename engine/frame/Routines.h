#pragma once
#include "engine/core/Component.h"

namespace engine {

/// A started routine: the chain of coroutines it consists of now, and what it waits for.
struct RoutineRun
{
    uint32_t number = 0; ///< 0: ended.
    uint32_t handles = 0;
    RefBase host;
    std::string_view name;
    Routine root;
    Routine::Handle top;

    Wait::Until until = Wait::Until::Other;
    double due = 0;
    uint32_t begun = 0; ///< The round of resuming, or the frame, in which the wait began.
    bool (*test)(void*) = nullptr;
    void* condition = nullptr;

    bool isStepping = false;
    bool isStopped = false;
    bool hasEnded = false;
    bool endedWell = false;
    RoutineRun* nextOfHost = nullptr;
    std::vector<RoutineHandle> waiting; ///< Who awaits this one.
};

/// Starts, resumes and ends all routines and delayed calls.
class Routines
{
public:
    static RoutineHandle Start(Component& host, std::string_view name, Routine routine);
    static void Stop(Component& host, std::string_view name);
    static void StopAll(Component& host);
    static bool IsRunning(const Component& host, std::string_view name);

    /// The clocks that waits count on grow with each frame.
    static void BeginFrame();
    /// Those whose frame, time or condition has come, in the order in which they were started.
    static void ResumeInFrame();
    static void ResumeAfterPhysicsStep() { ResumeWaitingFor(Wait::Until::PhysicsStep); }
    static void ResumeAtFrameEnd() { ResumeWaitingFor(Wait::Until::FrameEnd); }
    /// Goes on with a routine that waits for something only the caller knows.
    static void Resume(const RoutineHandle& routine);
    static RoutineHandle HandleOf(Routine::Handle part);

    static void CallLater(Component& component, std::string_view operation, float seconds, bool repeats);
    static void CancelCalls(Component& component, std::string_view operation = {});
    static void DestroyLater(EngineObject& thing, float seconds);
    static void CarryOutCalls();

private:
    friend class RoutineHandle;
    friend struct Routine::Inline;
    static void ResumeWaitingFor(Wait::Until until);
    static void Step(RoutineRun& run);
    static void Stop(RoutineRun& run);
    static void Finish(RoutineRun& run, bool endedWell);
    static void Recycle(RoutineRun& run);
};

}
