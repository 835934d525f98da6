/*
 * Checks that levels keep their progress in the save, that a storage knows which level follows
 * which, and that a ladder passes its rows on. Small subclasses supply what the abstract types
 * leave open. Levels come from Create or from YAML files that a test writes, and agents and
 * downloaders from the scene text given to TestGame. The values of a level live in the active save
 * document and not in the level, so clearing or restoring that document changes what the level
 * answers.
 */
#include "framework/saves/levels/Ladder.h"
#include "framework/saves/levels/LinearGameLevelInfoStorage.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

class TestLevel : public GameLevelInfoBase
{
public:
    int level = 0;

    int WorldNumber() const override { return 1; }
    int LevelNumber() const override { return level; }
    bool IsUnlocked() override { return true; }
    // Goes through Saver each time and keeps nothing here, so the answer follows the save.
    bool IsCompleted() override { return Saver().GetChildBool("completed")->Value(); }
    void IsCompleted(bool value) override { Saver().GetChildBool("completed")->Value(value); }

    // Describing the field lets the YAML files below set it, as in "level: 2".
    DESCRIBE(TestLevel, GameLevelInfoBase, (level))
};

class TestLevelAgent : public GameLevelInfoBaseAgent<TestLevel>
{
    DESCRIBE(TestLevelAgent, GameLevelInfoBaseAgent<TestLevel>, ())
};

class TestLevels : public LinearGameLevelInfoStorage<TestLevel>
{
    std::string InfosResourcesPath() const override { return "Levels"; }
};

class TestDownloader : public LadderDownloader
{
public:
    bool IsAvailable() const override { return true; }
    // Answers inside the call and puts rankEnd into the row, so the test can see that the ladder's
    // range reached the downloader.
    void Download() override { OnDownloadCompleted(true, {{"Ann", true, 10, ladder.rankEnd}}); }

    DESCRIBE(TestDownloader, LadderDownloader, ())
};

}

TEST(GameLevelInfo, FollowsTheSaveInUse)
{
    TestGame game("- {name: agent, components: [TestLevelAgent]}");
    TestLevel* level = Create<TestLevel>("attic");
    EXPECT_EQ(level->LastPlayDateTime(), DateTime(1985, 5, 9));
    auto* agent = game.Get<TestLevelAgent>("agent");
    // The agent has no level yet, and the call has to pass without harm.
    agent->SetIsCompleted(true);
    agent->Actor(level);
    agent->SetIsCompleted(true);
    agent->UpdateLastPlayDateTime();
    EXPECT_TRUE(level->IsCompleted());

    SaveData& save = *SaveFileStorage::Active().Data();
    const std::string text = save.Json();
    // The level's own document is "lv_" and its name; inside it the key joins the root, b for a
    // bool and the child's name.
    EXPECT_TRUE(save.GetJsonObject<SaveData>("lv_attic")->ints.Has("root_b_completed"));
    save.Clear();
    EXPECT_FALSE(level->IsCompleted());
    EXPECT_EQ(level->LastPlayDateTime().Year(), 1985);
    save.Json(text);
    EXPECT_TRUE(level->IsCompleted());
    // Equal only because the clock of the test gives the same time twice.
    EXPECT_EQ(level->LastPlayDateTime(), DateTime::Now());
    agent->DeleteSaveData();
    EXPECT_FALSE(level->IsCompleted());
    // Deleting empties the level's document but leaves it in the save.
    EXPECT_TRUE(save.HasJsonObject("lv_attic"));
}

TEST(LinearGameLevelInfoStorage, KnowsTheOrderOfLevels)
{
    TestGame game;
    // The content folder is shared by the whole process, so the old one is remembered and put back
    // at the end.
    const std::string content = Assets::ContentFolder(), mine = Files::Join(Files::DataFolder(), "content");
    // Names and numbers disagree on purpose. The order is a, b, d, by name, although b is level 1
    // and a is level 2.
    const char* const levels[][2] = {
        {"b", "level: 1"}, {"a", "level: 2"}, {"c", "active: false"}, {"d", "level: 3"}};
    for (auto [name, fields] : levels)
        Files::WriteText(Files::Join(mine, std::string("resources/Levels/") + name + ".yaml"),
            std::string("$type: TestLevel\n") + fields + "\n");
    Assets::ContentFolder(mine);
    TestLevels storage;
    // World 1, level 1 is b, found by its number; the one before it in the list is a.
    EXPECT_EQ(ToText(storage.GetPrevLevelInfo(storage.GetLevelInfo(1, 1))->Name()), "a");
    EXPECT_EQ(storage.GetPrevLevelInfo(storage.Infos().front()), nullptr);
    EXPECT_EQ(storage.GetNextLevelInfo(storage.FindLevelInfoBySceneName("b")), storage.FinalLevelInfo());
    EXPECT_EQ(storage.GetNextLevelInfo(storage.FinalLevelInfo()), nullptr);
    EXPECT_EQ(storage.FinalLevelInfo()->Name(), "d") << "c takes no part";
    EXPECT_FALSE(storage.AllLevelsCompleted());
    storage.CompleteAllLevels();
    EXPECT_TRUE(storage.AllLevelsCompleted());
    storage.DeleteAllSaveData();
    EXPECT_FALSE(storage.AllLevelsCompleted());
    Assets::ContentFolder(content);
}

TEST(LadderDownloader, ReportsTheRows)
{
    TestGame game("- {name: ladder, components: [TestDownloader]}");
    auto* downloader = game.Get<LadderDownloader>("ladder");
    std::string got;
    auto token = downloader->DownloadCompleted.Add([&](LadderDownloader*, bool, const auto& entries) {
        got = entries.front().userName + ToText(entries.front().rank);
    });
    downloader->Download();
    // The rank is rankEnd, which is 5 as the scene sets nothing else.
    EXPECT_EQ(got, "Ann5");
}
