#pragma once
#include "engine/text/DateTime.h"
#include "framework/values/Ranges.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Lets a developer meet the limits that a minor would: one hour, on the evenings of the weekend.
class AntiAddictChildModeSimulator : public Component
{
public:
    static constexpr DayOfWeek playableWeekDays[] = {
        DayOfWeek::Friday, DayOfWeek::Saturday, DayOfWeek::Sunday};
    static constexpr ClampRangeFloat playableTimeHoursRange{{20, 21}};
    static constexpr float maxPlayHours = 1;

    bool forceSuccessLogin = false;
    BoundEvent<> onLoginSucceededAtValidTime, onLoginFailedAtInvalidTime, onPlayTimeExceeded;

    void ForceSuccessLogin(bool value) { forceSuccessLogin = value; }
    void ChangePlayedHoursBy(float deltaHours);
    /// A float or an int.
    void ChangePlayedHoursBy(const AnyValue& deltaHoursObject);

    void OnEnable() override;
    void OnFrame() override;

private:
    double playedSeconds = 0;

    DESCRIBE(AntiAddictChildModeSimulator, Component,
        (forceSuccessLogin, onLoginSucceededAtValidTime, onLoginFailedAtInvalidTime, onPlayTimeExceeded),
        (ForceSuccessLogin, (void(float))ChangePlayedHoursBy, (void(const AnyValue&))ChangePlayedHoursBy))
};

/// Toolbox: Marks that WeGame limits the play time itself.
class WeGameEnableAntiAddiction : public Component
{
    DESCRIBE(WeGameEnableAntiAddiction, Component, ())
};

}
