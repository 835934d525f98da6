/*
 * Counts dates in ticks from the start of year 1 and converts them to calendar parts, other time
 * zones and a packed 64-bit form. Calendar work goes through std::chrono, whose days start at
 * 1970, so DaysTo1970 shifts between the two. Now and UtcNow follow the clock given to SetClock,
 * and conversions follow the zone given to SetTimeZone; without these, the system's are used.
 */
#include "engine/text/DateTime.h"
#include "engine/text/Strings.h"
#include <chrono>
#include <ctime>

namespace engine {

namespace {

constexpr int64_t TicksPerSecond = TimeSpan::TicksPerSecond;
constexpr int64_t TicksPerDay = 86400 * TicksPerSecond;
constexpr int DaysTo1970 = 719162;
constexpr int64_t EndOfTime = 3652059 * TicksPerDay; // after the year 9999
constexpr int KindShift = 62;
constexpr uint64_t TickBits = (uint64_t(1) << KindShift) - 1;

std::function<DateTime()> clock;
std::optional<int> timeZone;

int64_t TicksAheadOfUtc(int64_t utcTicks)
{
    if (timeZone)
        return *timeZone * 60 * TicksPerSecond;
    const time_t seconds = (utcTicks - DaysTo1970 * TicksPerDay) / TicksPerSecond;
    tm local{};
    // A moment that the system can't convert counts as UTC.
    return localtime_r(&seconds, &local) ? local.tm_gmtoff * TicksPerSecond : 0;
}

std::chrono::year_month_day Date(int64_t ticks)
{
    return std::chrono::sys_days(std::chrono::days(ticks / TicksPerDay - DaysTo1970));
}

int64_t DayTicks(int year, int month, int day)
{
    using namespace std::chrono;
    // Month 14 of 2023 becomes February 2024. The day is added as a plain count afterwards, so 31
    // April becomes 1 May.
    const year_month first = std::chrono::year(year) / January + months(month - 1);
    return (sys_days(first / 1).time_since_epoch().count() + day - 1 + DaysTo1970) * TicksPerDay;
}

} // namespace

// Clamping keeps sums and differences within the years 1 to 9999 and the ticks within the 62 bits
// that ToBinary has for them.
DateTime::DateTime(int64_t ticks, DateTimeKind kind)
    : ticks(std::clamp<int64_t>(ticks, 0, EndOfTime - 1)), kind(kind)
{}

DateTime::DateTime(
    int year, int month, int day, int hour, int minute, int second, int millisecond, DateTimeKind kind)
    : DateTime(DayTicks(year, month, day) + ((hour * 60 + minute) * int64_t(60) + second) * TicksPerSecond +
              millisecond * (TicksPerSecond / 1000),
          kind)
{}

DateTime DateTime::UtcNow()
{
    // The replaced clock's ticks count as UTC, whatever kind it returns.
    if (clock)
        return DateTime(clock().ticks, DateTimeKind::Utc);
    using Ticks = std::chrono::duration<int64_t, std::ratio<1, TicksPerSecond>>;
    const auto since1970 = std::chrono::system_clock::now().time_since_epoch();
    return DateTime(
        DaysTo1970 * TicksPerDay + std::chrono::duration_cast<Ticks>(since1970).count(), DateTimeKind::Utc);
}

DateTime DateTime::Now() { return UtcNow().ToLocal(); }

std::optional<DateTime> DateTime::FromBinary(int64_t binary)
{
    const auto bits = static_cast<uint64_t>(binary);
    const auto ticks = int64_t(bits & TickBits);
    // The shift is unsigned, so it leaves a number from 0 to 3, and 3 is refused below.
    const auto kind = DateTimeKind(bits >> KindShift);
    if (ticks >= EndOfTime || kind > DateTimeKind::Local)
        return std::nullopt;
    // A local date was stored in UTC, so it returns as the same moment in the present zone,
    // perhaps at another hour of the day.
    return kind == DateTimeKind::Local ? DateTime(ticks, DateTimeKind::Utc).ToLocal() : DateTime(ticks, kind);
}

int64_t DateTime::ToBinary() const
{
    const int64_t kept = kind == DateTimeKind::Local ? ToUtc().ticks : ticks;
    return int64_t((uint64_t(kept) & TickBits) | uint64_t(kind) << KindShift);
}

std::optional<DateTime> DateTime::FromBinaryText(std::string_view text)
{
    const auto binary = Strings::ParseInt<int64_t>(text);
    return binary ? FromBinary(*binary) : std::nullopt;
}

std::string DateTime::ToBinaryText() const { return std::to_string(ToBinary()); }

int DateTime::Year() const { return int(Date(ticks).year()); }

int DateTime::Month() const { return int(unsigned(Date(ticks).month())); }

int DateTime::Day() const { return int(unsigned(Date(ticks).day())); }
DateTime DateTime::ToLocal() const
{
    return kind == DateTimeKind::Local ? *this
                                       : DateTime(ticks + TicksAheadOfUtc(ticks), DateTimeKind::Local);
}

DateTime DateTime::ToUtc() const
{
    if (kind == DateTimeKind::Utc)
        return *this;
    // The offset belongs to the moment in UTC, which a first guess finds but for the hour of a clock change.
    const int64_t guess = ticks - TicksAheadOfUtc(ticks);
    // Say a zone goes from 1 to 2 hours ahead at 01:00 UTC. For 01:30 local, the first offset is 2
    // hours and the guess 23:30 the day before; the offset there is 1 hour, which gives the right
    // 00:30.
    return DateTime(ticks - TicksAheadOfUtc(guess), DateTimeKind::Utc);
}

std::string DateTime::ToString() const
{
    // Clamped ticks keep the year within four digits, so the text has 19 characters.
    char text[40];
    snprintf(text, sizeof text, "%04d-%02d-%02d %02d:%02d:%02d", Year(), Month(), Day(), Hour(), Minute(),
        Second());
    return text;
}

void DateTime::SetClock(std::function<DateTime()> utcNow) { clock = std::move(utcNow); }

void DateTime::SetTimeZone(std::optional<int> minutesAheadOfUtc) { timeZone = minutesAheadOfUtc; }

} // namespace engine
