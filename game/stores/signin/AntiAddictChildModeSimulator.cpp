/*
 * Checks day and hour when enabled, raises success or failure, and then counts play time frame by
 * frame until the limit is reached.
 */
#include "game/stores/signin/AntiAddictChildModeSimulator.h"

namespace game {

static constexpr double secondsPerHour = 3600;

void AntiAddictChildModeSimulator::OnEnable()
{
    const DateTime now = DateTime::Now();
    const bool mayPlay = std::ranges::count(playableWeekDays, now.Weekday()) &&
        playableTimeHoursRange.Contains(static_cast<float>(now.TimeOfDay().Hours()));
    // Forcing the login skips only the check of day and hour; the limit on play time still runs.
    if (mayPlay || forceSuccessLogin)
        return onLoginSucceededAtValidTime.Raise();
    onLoginFailedAtInvalidTime.Raise();
    Enabled(false);
}

void AntiAddictChildModeSimulator::OnFrame()
{
    playedSeconds += Time::Delta();
    if (playedSeconds < maxPlayHours * secondsPerHour)
        return;
    onPlayTimeExceeded.Raise();
    // Disabled, so that the event is not raised again every frame.
    Enabled(false);
}

void AntiAddictChildModeSimulator::ChangePlayedHoursBy(float deltaHours)
{
    // Never below zero: after 1800 s, a change of -1 hour gives 0, not -1800.
    playedSeconds = std::max(0.0, playedSeconds + deltaHours * secondsPerHour);
}

void AntiAddictChildModeSimulator::ChangePlayedHoursBy(const AnyValue& deltaHoursObject)
{
    if (const float* hours = deltaHoursObject.If<float>())
        ChangePlayedHoursBy(*hours);
    else if (const int* wholeHours = deltaHoursObject.If<int>())
        ChangePlayedHoursBy(static_cast<float>(*wholeHours));
    else
        Log::Info(this, "Doesn't support {0} with type: {1}", "deltaHoursObject", deltaHoursObject);
}

}
