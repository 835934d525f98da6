/*
 * Checks dates, time spans and their text and binary forms, as well as the change between UTC and
 * local time. The fixture replaces the clock and the zone, so that the results don't depend on the
 * machine, and gives both back afterwards.
 */
#include "engine/text/DateTime.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

/// Gives every test a clock of its own in a zone two hours ahead.
class DateTimeTest : public testing::Test
{
protected:
    DateTimeTest()
    {
        // The clock reads the member at each call, so a test moves time on by changing now. It
        // holds a pointer to this fixture, so the destructor has to remove it.
        DateTime::SetClock([this] { return now; });
        DateTime::SetTimeZone(120);
    }
    ~DateTimeTest() override
    {
        DateTime::SetClock({});
        DateTime::SetTimeZone({});
    }

    DateTime now{2024, 2, 28, 23, 30};
};

} // namespace

TEST_F(DateTimeTest, KeepsItsBinaryForm)
{
    // The number counts steps of 100 nanoseconds since year 1, with the kind in the top two bits.
    // UTC adds 2^62 to 634925952000000000. Local time stores the UTC moment with the top bit set,
    // so 02:00 in this zone gives the same count less 2^63.
    const struct
    {
        DateTime date;
        const char* text;
    } cases[] = {
        {DateTime(2013, 1, 1, 0, 0, 0, 0, DateTimeKind::Utc), "5246611970427387904"},
        {DateTime(2013, 1, 1), "634925952000000000"},
        {DateTime(2013, 1, 1, 2, 0, 0, 0, DateTimeKind::Local), "-8588446084854775808"},
        {DateTime(9999, 12, 31, 23, 59, 59, 999), "3155378975999990000"},
    };
    for (auto& [date, text] : cases) {
        EXPECT_EQ(date.ToBinaryText(), text);
        const auto read = DateTime::FromBinaryText(text);
        ASSERT_TRUE(read) << text;
        EXPECT_EQ(*read, date) << text;
        EXPECT_EQ(read->Kind(), date.Kind()) << text;
    }
    // The fourth text is the first moment of the year 10000, one step too far, and the last
    // doesn't fit 64 bits.
    for (const char* text :
        {"", "yesterday", "634925952000000000 ", "3155378976000000000", "-1", "99999999999999999999"})
        EXPECT_FALSE(DateTime::FromBinaryText(text)) << text;
}

TEST_F(DateTimeTest, TellsItsParts)
{
    const DateTime date(2024, 2, 29, 20, 30, 5, 250);
    EXPECT_EQ(date.ToString(), "2024-02-29 20:30:05");
    EXPECT_EQ(date.Millisecond(), 250);
    EXPECT_EQ(date.Weekday(), DayOfWeek::Thursday);
    EXPECT_DOUBLE_EQ(DateTime(2024, 1, 1, 20, 30).TimeOfDay().Hours(), 20.5);
    // Parts beyond their range carry over: month 14 is February 2024, its day 30 is March 1, and
    // hour 24 makes it March 2.
    EXPECT_EQ(DateTime(2023, 14, 30, 24), DateTime(2024, 3, 2));
    EXPECT_EQ(DateTime().ToString(), "0001-01-01 00:00:00");
}

TEST_F(DateTimeTest, MeasuresTimeBetweenDates)
{
    // 2024 is a leap year, so February 29 counts as well: two days and twelve hours.
    const TimeSpan span = DateTime(2024, 3, 1, 12) - DateTime(2024, 2, 28);
    EXPECT_DOUBLE_EQ(span.Days(), 2.5);
    EXPECT_DOUBLE_EQ(span.Hours(), 60);
    EXPECT_DOUBLE_EQ((DateTime(2024, 1, 1) - DateTime(2024, 1, 1, 0, 0, 1, 500)).Seconds(), -1.5);
    EXPECT_EQ(DateTime(2024, 2, 28) + TimeSpan::FromDays(2.5), DateTime(2024, 3, 1, 12));
}

TEST_F(DateTimeTest, FollowsTheGivenClockAndZone)
{
    EXPECT_EQ(DateTime::UtcNow(), now);
    EXPECT_EQ(DateTime::Now(), DateTime(2024, 2, 29, 1, 30));
    EXPECT_EQ(DateTime::Now().ToUtc(), now);
    now = now + TimeSpan::FromSeconds(1);
    EXPECT_EQ(DateTime::UtcNow().Second(), 1);

    DateTime::SetClock({});
    EXPECT_GT(DateTime::UtcNow(), DateTime(2024, 1, 1));
}

TEST_F(DateTimeTest, KnowsSummerTimeOfTheSystem)
{
    const std::string before = getenv("TZ") ? getenv("TZ") : "";
    // The rule is spelled out, so no zone database is needed. CET is one hour ahead of UTC, since
    // the sign is reversed here, and summer time adds another from March to October.
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    DateTime::SetTimeZone({});
    for (int month : {1, 7}) {
        const DateTime noon(2024, month, 1, 12, 0, 0, 0, DateTimeKind::Utc);
        EXPECT_EQ(noon.ToLocal().Hour(), month == 1 ? 13 : 14);
        EXPECT_EQ(noon.ToLocal().ToUtc(), noon);
    }
    before.empty() ? unsetenv("TZ") : setenv("TZ", before.c_str(), 1);
    tzset();
}
