#pragma once
#include <compare>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

/// A length of time between two dates.
struct TimeSpan
{
    static constexpr int64_t TicksPerSecond = 10'000'000;

    int64_t ticks = 0;

    static TimeSpan FromSeconds(double seconds) { return {int64_t(seconds * TicksPerSecond)}; }
    static TimeSpan FromHours(double hours) { return FromSeconds(hours * 3600); }
    static TimeSpan FromDays(double days) { return FromSeconds(days * 86400); }

    double Seconds() const { return double(ticks) / TicksPerSecond; }
    double Minutes() const { return Seconds() / 60; }
    double Hours() const { return Seconds() / 3600; }
    double Days() const { return Seconds() / 86400; }

    auto operator<=>(const TimeSpan&) const = default;
};

enum class DayOfWeek
{
    Sunday,
    Monday,
    Tuesday,
    Wednesday,
    Thursday,
    Friday,
    Saturday
};
enum class DateTimeKind
{
    Unspecified,
    Utc,
    Local
};

/// A date and time of day, counted in ticks of 100 nanoseconds since the start of year 1.
/// Comparing and subtracting look at the ticks only, so bring both sides to one kind first.
class DateTime
{
public:
    DateTime() = default;
    explicit DateTime(int64_t ticks, DateTimeKind kind = DateTimeKind::Unspecified);
    /// Parts beyond their range roll over into the next month, day or hour.
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int millisecond = 0,
        DateTimeKind kind = DateTimeKind::Unspecified);

    static DateTime Now();
    static DateTime UtcNow();

    /// The 64-bit form: ticks in bits 0 to 61, kind above; local dates are kept in UTC.
    static std::optional<DateTime> FromBinary(int64_t binary);
    int64_t ToBinary() const;
    /// The 64-bit form as decimal text, as saves keep it.
    static std::optional<DateTime> FromBinaryText(std::string_view text);
    std::string ToBinaryText() const;

    int64_t Ticks() const { return ticks; }
    DateTimeKind Kind() const { return kind; }
    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const { return int(ticks / TimeSpan::TicksPerSecond / 3600 % 24); }
    int Minute() const { return int(ticks / TimeSpan::TicksPerSecond / 60 % 60); }
    int Second() const { return int(ticks / TimeSpan::TicksPerSecond % 60); }
    int Millisecond() const { return int(ticks / (TimeSpan::TicksPerSecond / 1000) % 1000); }
    /// The first day of year 1 was a Monday.
    DayOfWeek Weekday() const { return DayOfWeek((ticks / TicksPerDay + 1) % 7); }
    TimeSpan TimeOfDay() const { return {ticks % TicksPerDay}; }

    /// An unspecified date counts as UTC for ToLocal and as local for ToUtc.
    DateTime ToLocal() const;
    DateTime ToUtc() const;

    /// "2013-01-31 09:05:00"
    std::string ToString() const;

    DateTime operator+(TimeSpan span) const { return DateTime(ticks + span.ticks, kind); }
    DateTime operator-(TimeSpan span) const { return DateTime(ticks - span.ticks, kind); }
    TimeSpan operator-(const DateTime& other) const { return {ticks - other.ticks}; }
    auto operator<=>(const DateTime& other) const { return ticks <=> other.ticks; }
    bool operator==(const DateTime& other) const { return ticks == other.ticks; }

    /// Replaces the system's clock, for runs that must repeat; an empty function brings it back.
    static void SetClock(std::function<DateTime()> utcNow);
    /// Replaces the system's time zone; none brings it back.
    static void SetTimeZone(std::optional<int> minutesAheadOfUtc);

private:
    static constexpr int64_t TicksPerDay = 86400 * TimeSpan::TicksPerSecond;

    int64_t ticks = 0;
    DateTimeKind kind = DateTimeKind::Unspecified;
};

} // namespace engine
