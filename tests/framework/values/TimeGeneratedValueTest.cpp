#include "framework/saves/TimeGeneratedValue.h"
#include "framework/saves/SaveFile.h"
#include "tests/support/TestGame.h"

using namespace framework;

// The start is kept in hours with the digits of a float, so it is a matter of half minutes.
TEST(TimeGeneratedValue, GrowsInRealTimeUntilHarvested)
{
    TestGame game;
    const DateTime begin(2024, 6, 1);
    auto pass = [&](double hours) { DateTime::SetClock([=] { return begin + TimeSpan::FromHours(hours); }); };
    pass(0);
    TimeGeneratedValue hearts(3600, "hearts");
    EXPECT_EQ(hearts.GeneratedValue(), 0);
    hearts.StartGenerating();
    pass(2.5);
    hearts.StartGenerating();
    EXPECT_NEAR(hearts.GeneratedValue(), 2.5f, 0.02f);
    EXPECT_NEAR(hearts.TimeSpanToNextIntegerValue().Minutes(), 30, 1);
    EXPECT_NEAR(hearts.ProgressToNextIntegerValue(), 0.5f, 0.02f);
    hearts.HarvestGeneratedValue(2);
    EXPECT_NEAR(hearts.GeneratedValue(), 0.5f, 0.02f);
    hearts.HarvestGeneratedValue(5);
    EXPECT_NEAR(hearts.GeneratedValue(), 0, 0.02f) << "no more than has grown";
    hearts.StopGenerating();
    EXPECT_FALSE(hearts.IsGenerating());
}
