#pragma once
#include <functional>

namespace engine {

/// Slow work that no frame should wait for, such as writing a save: done on another thread, one job after
/// another. The program doesn't end before it is done. All calls belong on the main thread.
class BackgroundWork
{
public:
    /// `work` must touch no object of the game, and says whether it succeeded; one that throws has not.
    /// `done` hears that on the main thread, in the order in which the jobs were started.
    static void Start(std::function<bool()> work, std::function<void(bool success)> done);
    /// Tells of the jobs that are done; the frame loop calls it.
    static void Report();
    /// Waits for all jobs, and tells of them.
    static void Finish();
};

}
