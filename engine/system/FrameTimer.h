#pragma once
#include <chrono>

namespace engine {

/// Tells the frame loop how much time has passed, and keeps it from running faster than `App` wishes.
class FrameTimer
{
public:
    /// Real seconds since the last call, or the fixed length of a headless run's frames. Waits for the target
    /// frame rate unless the screen's refresh rules.
    double Next();

private:
    using Clock = std::chrono::steady_clock;
    Clock::time_point last = Clock::now();
};

} // namespace engine
