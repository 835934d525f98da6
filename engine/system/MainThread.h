#pragma once
#include <functional>

namespace engine {

/// Brings calls from other threads to the main thread.
class MainThread
{
public:
    /// May be called anywhere; the call runs at the start of the next frame, in order of posting.
    static void Post(std::function<void()> call);

    /// Runs what was posted before; the frame loop calls it. An error in one call is logged, the rest run.
    static void RunPosted();

    static bool IsCurrent();
};

} // namespace engine
