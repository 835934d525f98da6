#pragma once
#include "engine/system/Device.h"
#include "engine/system/Screen.h"
#include "engine/text/DateTime.h"

#include <cstdint>
#include <optional>
#include <string>

namespace engine {

/// All that a run depends on besides its input: the same record and the same input give the same run.
struct StartUp
{
    /// Without a window, all clocks follow `frameDelta`.
    bool headless = false;
    double frameDelta = 1.0 / 60;

    /// UTC at program start, and the local time zone in minutes ahead of UTC. Empty: the machine's own.
    std::optional<DateTime> wallClock;
    std::optional<int> timeZone;

    /// Empty: from the clock.
    std::optional<std::uint64_t> seed;

    /// Empty: the player's own, or a new temporary one in a headless run.
    std::string dataFolder;

    std::optional<ScreenFacts> screen;
    std::optional<DeviceFacts> device;

    /// A headless run that repeats itself: 1 January 2024 in UTC, seed 1, an English desktop.
    static StartUp Headless();

    /// Resets every process-wide value, then makes this run's world. Objects and scenes must be gone.
    void Begin() const;

    /// The record of the current run.
    static const StartUp& Current();
};

} // namespace engine
