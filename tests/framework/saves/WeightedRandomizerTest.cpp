/*
 * Checks weighted drawing twice: from one randomizer that lives through its test, and from a row
 * of short-lived ones that share only the choices kept in the save. The first test seeds the
 * generator and allows a margin, the second checks rules that hold for whatever is drawn.
 */
#include "framework/saves/random/WeightedRandomizer.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

using Words = std::vector<std::string>;

}

TEST(WeightedRandomizer, DrawsByWeight)
{
    Random::Seed(1);
    WeightedRandomizer<std::string> words(Words{"a", "b"});
    words.Add("c", 2);
    std::map<std::string, int> drawn;
    for (int i = 0; i < 4000; ++i)
        ++drawn[words.GetRandomElement()];
    // The weights are 1, 1 and 2, so of 4000 draws a quarter, 1000, should be a and half, 2000,
    // should be c.
    EXPECT_NEAR(drawn["a"], 1000, 100);
    EXPECT_NEAR(drawn["c"], 2000, 120);
    EXPECT_EQ(words.GetPossibilityOf("c"), 0.5f);
    EXPECT_EQ(words.GetPossibilityOf("z"), 0);
    EXPECT_EQ(words.MaxWeightElement(), "c");

    words.Add("a", 4);
    // Adding an element again adds to its weight, 1 + 4 = 5, and the count stays at 3.
    EXPECT_EQ(words.GetWeightOf("a"), 5);
    EXPECT_EQ(words.Count(), 3);
    words.SetWeightOf("a", 0);
    words.SetWeightOf("b", 0);
    words.Remove("c");
    EXPECT_EQ(words.GetRandomElement(), "a") << "the first, where nothing weighs anything";
    EXPECT_EQ(WeightedRandomizer<int>().GetRandomElement(), 0);
}

// Each draw is made by a new randomizer over the saved memory.
TEST(WeightedRandomizer, RemembersInTheSave)
{
    TestGame game;
    WeightedRandomizerMemorySettings settings;
    settings.memoryKey = "toys";
    settings.pastChoiceWeightScale = 0;
    Words drawn;
    for (int i = 0; i < 20; ++i) {
        drawn.push_back(WeightedRandomizer<std::string>(Words{"a", "b", "c"}, settings).GetRandomElement());
        SaveData& save = *SaveFileStorage::Active().Data();
        // Going through JSON and back leaves the next draw only what the written save holds.
        save.Json(save.Json());
        const Words past = save.GetJsonObject<WeightedRandomizerMemory>("wrnd-toys")->pastChoiceIdentifiers;
        EXPECT_LE(past.size(), 3u);
        EXPECT_EQ(past.back(), drawn.back());
    }
    EXPECT_EQ(std::set<std::string>(drawn.begin(), drawn.begin() + 3).size(), 3u) << "all had their turn";
    EXPECT_EQ(std::adjacent_find(drawn.begin(), drawn.end()), drawn.end()) << "none came twice in a row";
}
