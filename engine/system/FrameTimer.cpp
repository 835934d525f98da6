/*
 * Measures the time between frames and sleeps to hold the target frame rate. Headless runs neither
 * sleep nor touch the clock.
 */
#include "engine/system/FrameTimer.h"

#include "engine/system/App.h"
#include "engine/system/StartUp.h"

#include <thread>

namespace engine {

double FrameTimer::Next()
{
    if (StartUp::Current().headless)
        return StartUp::Current().frameDelta;
    if (App::TargetFrameRate() > 0 && App::VerticalSyncCount() <= 0)
        std::this_thread::sleep_until(
            last + std::chrono::nanoseconds(1'000'000'000 / App::TargetFrameRate()));
    Clock::time_point now = Clock::now();
    double seconds = std::chrono::duration<double>(now - last).count();
    // Taken after the sleep, so a late frame isn't made up for by shorter ones.
    last = now;
    return seconds;
}

} // namespace engine
