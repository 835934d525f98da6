#include "framework/platforms/StoreSdk.h"
#include "framework/values/StoredNumbers.h"
#include "game/medals/MedalsAgent.h"
#include "tests/support/TestGame.h"
#include <filesystem>
#include <unistd.h>

using namespace game;

namespace {

const std::string achievements = "- {name: Achievements, components: [HaoYouAchievementManager]}\n";

struct CountingStore : StoreSdk
{
    std::string& heard;

    explicit CountingStore(std::string& heard) : heard(heard) {}
    void IncrementAchievement(const std::string& id, int steps, Listener) override
    {
        heard += Strings::Format("{0}+{1} ", id, steps);
    }
};

/// The game's own medals with their keeper, and a disk that outlasts the run.
class KeptMedals : public testing::Test
{
protected:
    ~KeptMedals() override
    {
        game.reset();
        std::filesystem::remove_all(folder);
        std::filesystem::remove_all(folder + "_cut");
    }

    void Start() { StartIn(folder); }
    /// With the disk as it is this moment, and no time for the game to put anything away.
    void CutThePowerAndStart()
    {
        game->Frames(10);
        std::filesystem::copy(folder, folder + "_cut", std::filesystem::copy_options::recursive);
        StartIn(folder + "_cut");
    }
    static Medal& Named(std::string_view name)
    {
        return **std::ranges::find(
            Scenes::Find<MedalsAgent>()->medals, name, [](Medal* medal) { return medal->Name(); });
    }

    std::optional<TestGame> game;
    SavableInt day{"day"};

private:
    void StartIn(const std::string& dataFolder)
    {
        StartUp startUp = StartUp::Headless();
        startUp.dataFolder = dataFolder;
        game.emplace(achievements + "- {template: medals/list, components: [MedalsKeeper]}", startUp);
        game->Frames();
    }

    const std::string folder = testing::TempDir() + "medals_" + ToText(getpid());
};

TEST(Medal, TellsOfItsProgressThenOfItsWinThenReportsToTheStore)
{
    struct Case
    {
        bool progressive, isIncremental, isReported;
        int most, from, by;
        const char* heard;
    };
    for (const Case& each : std::initializer_list<Case>{
             {true, true, true, 10, 3, 2, "0.3>5 m+2 "},
             {true, true, true, 10, 9, 1, "0.9>10 won m+10 "},
             {true, true, true, 10, 5, -3, "0.5>2 "},
             {true, true, true, 10, 2, -3, "0.2>0 "},
             {true, true, true, 10, 10, 1, ""},
             {true, true, true, 10, 3, INT_MAX, "0.3>10 won m+10 "},
             {true, false, true, 10, 3, 2, "0.3>5 "},
             {true, false, true, 10, 3, 9, "0.3>10 won m+1 "},
             {false, true, true, 10, 0, 5, "0>1 won m+1 "},
             {true, true, false, 10, 9, 1, "0.9>10 won "},
         })
    {
        std::string heard;
        TestGame game(achievements);
        StoreSdk::Instance(std::make_shared<CountingStore>(heard));
        const Ref<Medal> medal = Create<Medal>("m", [&](Medal& made) {
            made.progressive = each.progressive;
            made.isIncremental = each.isIncremental;
            made.reportProgressEnabled = each.isReported;
            made.maxProgressPoints = each.most;
        });
        medal->ProgressPoints(each.from);
        heard.clear();
        const EventToken progress = medal->ProgressChanged.Add(
            [&](Medal*, float old) { heard += Strings::Format("{0}>{1} ", old, medal->ProgressPoints()); });
        const EventToken won = medal->Unlocked.Add([&](Medal*) { heard += "won "; });
        medal->ChangeProgressPointsBy(each.by);
        EXPECT_EQ(heard, each.heard) << each.from << " by " << each.by;
    }
}

TEST(Medal, CountsEachThingOnceAndForgetsThemWithTheirPoints)
{
    TestGame game(achievements);
    const Ref<Medal> medal = Create<Medal>("m", [](Medal& made) { made.maxProgressPoints = 5; });
    SaveData& save = *SaveFileStorage::Active().Data();
    medal->ProgressPoints(1);
    for (const char* id : {"apple", "", "can", "apple"})
        medal->AddProgressPointByUniqueId(id);
    EXPECT_EQ(save.GetInt("medal_m_p"), 3);
    EXPECT_TRUE(save.HasJsonObject("medal_m_p_uid"));

    medal->ClearProgressPointsByUniqueIds();
    EXPECT_EQ(medal->ProgressPoints(), 1);
    medal->AddProgressPointByUniqueId("apple");
    EXPECT_EQ(medal->ProgressPoints(), 2);
    medal->Clear();
    EXPECT_EQ(save.Json().find("medal_"), std::string::npos) << save.Json();
}

TEST(Medal, ATesterShowsAndChangesOneAndGetsAlongWithoutAny)
{
    TestGame game(achievements + R"(
- name: Tester
  id: tester
  components:
  - IntBehaviour
  - MedalTester: {actor: medals/all/restless, syncProgressPoints: $tester/IntBehaviour}
  - MedalTester
  - BehaviourEventTrigger:
      onStart:
      - {target: $tester/MedalTester, call: ChangeProgressPointsBy, value: 4}
      - {target: $tester/MedalTester/1, call: Clear})");
    LogRecorder log;
    game.Frames(2);
    EXPECT_EQ(game.Get<IntBehaviour>("Tester")->Value(), 4);
    EXPECT_EQ(game.Get<IntBehaviour>("Tester")->MaxValue(), 6);
    EXPECT_EQ(log.Count(LogKind::Error), 0);
}

TEST_F(KeptMedals, AWinGoesToTheDiskAtOnceWithoutTheHalfDoneDay)
{
    LogRecorder log;
    Start();
    day.Value(1);
    SaveFileStorage::Active().Save();
    day.Value(2);
    Named("sticky_fingers").AddProgressPointByUniqueId("apple");
    Named("one_trip").IsUnlocked(true);
    Named("removals").IsUnlocked(true);
    EXPECT_EQ(day.Value(), 2) << "the running game keeps its day";

    CutThePowerAndStart();
    EXPECT_EQ(day.Value(), 1);
    EXPECT_TRUE(Named("one_trip").IsUnlocked() && Named("removals").IsUnlocked());
    Named("sticky_fingers").AddProgressPointByUniqueId("apple");
    EXPECT_EQ(Named("sticky_fingers").ProgressPoints(), 1);
    for (const LogLine& line : log.Lines()) // Neither a broken seal nor the missing store.
        EXPECT_TRUE(line.kind == LogKind::Info && line.message.find("fail") == std::string::npos)
            << line.message;
}

TEST_F(KeptMedals, ProgressOutlastsQuittingEvenBeforeTheFirstSave)
{
    Start();
    day.Value(1);
    Named("money_for_nothing").ChangeProgressPointsBy(7);
    Start();
    EXPECT_EQ(Named("money_for_nothing").ProgressPoints(), 7);
    EXPECT_EQ(day.Value(), 0);
}

TEST_F(KeptMedals, ProgressOutlastsTheWayHomeAndStaysInItsSlot)
{
    Start();
    SaveFile& file = SaveFileStorage::Active();
    file.ActiveSlotName("second");
    day.Value(1);
    file.Save();
    day.Value(2);
    const Ref<Medal> coins = &Named("money_for_nothing");
    coins->ChangeProgressPointsBy(7);
    Scenes::Load(TestGame::Write(
        "way", "- {name: Load, components: [SaveEngineLoadCommand: {executeOnAwake: true}]}"));
    game->Frames(10);
    EXPECT_EQ(day.Value(), 1);
    EXPECT_EQ(coins->ProgressPoints(), 7);
    file.ActiveSlotName("");
    EXPECT_EQ(coins->ProgressPoints(), 0);
}

TEST_F(KeptMedals, AnErasedSaveGetsNoMedalsBack)
{
    Start();
    Named("one_trip").IsUnlocked(true);
    Named("sticky_fingers").AddProgressPointByUniqueId("apple");
    SaveFileStorage::Active().ClearAndSave();
    Start();
    EXPECT_EQ(SaveFileStorage::Active().Data()->Json().find("medal_"), std::string::npos);
}

}
