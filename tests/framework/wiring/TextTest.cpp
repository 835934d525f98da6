/*
 * Checks the names that EnumHelper gives to declared values and which parameter URLParams picks
 * out of a query.
 */
#include "framework/wiring/text/EnumHelper.h"
#include "framework/wiring/text/URLParams.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

enum class Weather
{
    Unknown = -1,
    Sun = 0,
    Rain = 2
};
DESCRIBE_ENUM(Weather, Unknown, Sun, Rain)

}

TEST(EnumHelper, NamesDeclaredValuesOnly)
{
    EXPECT_EQ(EnumHelper::EnumToString(Weather::Rain), "Rain");
    EXPECT_EQ(EnumHelper::EnumToString(Weather(1)), "");
    // Unknown is declared first and has the lowest value, yet it is listed last.
    EXPECT_EQ(EnumHelper::GetEnumValues<Weather>().back().name, "Unknown");
}

TEST(URLParams, ReadsTheLastOfAName)
{
    EXPECT_EQ(URLParams::GetURLParam("id", "a=1&id=42&b=2"), "42");
    // The name is also found at the end of ba, and the last find wins, so the answer is 2 and not
    // 1.
    EXPECT_EQ(URLParams::GetURLParam("a", "a=1&ba=2"), "2");
    EXPECT_EQ(URLParams::GetURLParam("c", "a=1&ba=2"), "");
    EXPECT_EQ(URLParams::GetURLParam("", "a=1"), "");
}
