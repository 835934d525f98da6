/*
 * Turns a StartUp record into the state of a run. Begin resets the registered values, applies the
 * record's folder, time, seed, screen and device, and keeps the record for Current.
 */
#include "engine/system/StartUp.h"

#include "engine/maths/Random.h"
#include "engine/system/Clock.h"
#include "engine/system/Files.h"
#include "engine/system/Reset.h"

namespace engine {

static StartUp current;

static ResetAtStart reset{[] {
    current = {};
    DateTime::SetClock({});
    DateTime::SetTimeZone({});
}};

StartUp StartUp::Headless()
{
    StartUp start;
    start.headless = true;
    start.wallClock = DateTime(2024, 1, 1, 0, 0, 0, 0, DateTimeKind::Utc);
    start.timeZone = 0;
    start.seed = 1;
    start.screen = ScreenFacts();
    start.device = DeviceFacts();
    return start;
}

void StartUp::Begin() const
{
    // The record may be the current one, which the reset empties.
    StartUp start = *this;
    // Must come before the settings below, as it would undo them.
    ResetEverything();

    if (!start.dataFolder.empty())
        Files::DataFolder(start.dataFolder);
    else if (start.headless)
        Files::UseTemporaryDataFolder();

    // Set before ToUtc, which uses the zone for a date that isn't in UTC.
    DateTime::SetTimeZone(start.timeZone);
    if (start.headless || start.wallClock) {
        // The reset has removed any earlier clock, so UtcNow reads the system's here.
        DateTime first = start.wallClock ? start.wallClock->ToUtc() : DateTime::UtcNow();
        DateTime::SetClock([first] { return first + TimeSpan::FromSeconds(Time::ExactRealTime()); });
    }

    if (start.seed)
        Random::Seed(*start.seed);
    else
        Random::SeedFromClock();
    if (start.screen)
        Screen::Facts(*start.screen);
    if (start.device)
        Device::Facts(*start.device);
    current = std::move(start);
}

const StartUp& StartUp::Current() { return current; }

} // namespace engine
