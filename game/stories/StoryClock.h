#pragma once
#include "game/Game.h"

namespace game {

class Story;

/// Tells a story's time points as hours of the day.
class StoryClock
{
public:
    explicit StoryClock(Story* story);

    float StartHour() const;
    float DurationHours() const;
    float EndHour() const { return std::fmod(StartHour() + DurationHours(), 24.0f); }

    float Progress() const;
    float CurrentHour() const { return std::fmod(StartHour() + ElapsedHours(), 24.0f); }
    float ElapsedHours() const { return Progress() * DurationHours(); }
    float HoursLeft() const { return std::max(DurationHours() - ElapsedHours(), 0.0f); }

    float TimePointsToProgress(float timePoints) const;
    /// Goes on beyond 24.
    float TimePointsToHourTime(float timePoints) const
    {
        return StartHour() + TimePointsToProgress(timePoints) * DurationHours();
    }
    /// "07:05"
    std::string TimePointsToTimeString(float timePoints) const;
    /// What a digital clock shows at that time.
    static int WholeHour(float hour) { return WholeMinutes(hour) / 60 % 24; }
    static int WholeMinute(float hour) { return WholeMinutes(hour) % 60; }
    /// How far round the dial the hour hand is.
    static float HourToClockPanelProgress(float hour) { return Clamp01(std::fmod(hour, 12.0f) / 12); }

private:
    /// Rounding errors must not make 21:59 of ten o'clock.
    static int WholeMinutes(float hour) { return FloorToInt(hour * 60.0 + 0.001); }

    Ref<Story> story;
};

}
