#include "framework/saves/SavablesRoot.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

struct Points
{
    int won = 0;
    DESCRIBE(Points, void, (won))
};

}

TEST(Savable, StoresOnlyWhatDiffersFromTheDefault)
{
    TestGame game;
    SaveData& data = *SaveFileStorage::Active().Data();
    SavableInt coins("coins", 3);
    std::string trace;
    auto token = coins.ValueChanged.Add([&](Savable<int>*, int old) { trace += ToText(old) + " "; });
    EXPECT_EQ(coins.Value(), 3);
    coins.Value(5);
    EXPECT_EQ(data.ints.Get("coins"), 5);
    coins.UpdateMax(4);
    coins.Value(3);
    EXPECT_FALSE(data.ints.Has("coins"));
    coins.Delete();
    EXPECT_EQ(trace, "3 5 3 ");

    SavableBool flag("flag", false, SaveLocation::Preferences);
    flag.Value(true);
    EXPECT_EQ(Preferences::GetInt("flag"), 1);
    SavableDateTime date("date");
    EXPECT_EQ(date.DateTime(), DateTime(1985, 5, 9));
    date.DateTime(DateTime::Now());
    EXPECT_EQ(date.DateTime(), DateTime::Now());

    SaveFileStorage::Active().ActiveSlotName("second");
    coins.Value(9);
    SaveFileStorage::Active().ActiveSlotName("");
    EXPECT_EQ(coins.Value(), 3) << "each slot has its own";
}

TEST(Savable, RootHandsOutTheSameValues)
{
    TestGame game;
    auto level = std::make_shared<SaveData>();
    SavablesRoot root("root", level);
    auto stars = root.GetChildInt("stars", 1);
    EXPECT_EQ(root.GetChildInt("stars", 9), stars);
    stars->Value(2);
    EXPECT_EQ(level->ints.Get("root_i_stars"), 2);
    root.GetChildJsonObject<Points>("points")->ValueNotNull()->won = 4;
    EXPECT_EQ(level->GetJsonObject<Points>("root_j_points")->won, 4);
    root.Data(std::make_shared<SaveData>());
    EXPECT_EQ(root.GetChildInt("stars")->Value(), 0);
    EXPECT_EQ(stars->Value(), 2) << "it keeps to its document";
}

TEST(Savable, RecordsOfThePreferencesAreKeptInTime)
{
    TestGame game;
    SavableJsonObject<Points> points("points", SaveLocation::Preferences);
    points.ValueNotNull()->won = 8;
    EXPECT_FALSE(Preferences::Has("points"));
    FrameLoop::Pause(true);
    EXPECT_EQ(Preferences::GetString("points"), R"({"won":8})");
}
