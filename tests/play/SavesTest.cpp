// Nothing that he has won is ever lost, whatever disk and machine do: the real scenes, from the title to a
// story and back.
#include "framework/saves/SaveFile.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "tests/pilots/StoryPilot.h"
#include "tests/support/ProcessLimit.h"
#include <filesystem>
#include <sys/stat.h>
#include <unistd.h>

using namespace game;

namespace {

using Phase = GameDirectorStateType;

/// A player's data folder, which outlives his games.
class Disk
{
public:
    // Without a save the folder exists but holds no file, as for a first game. With one, the same
    // text goes into both default.dat and default.previous.dat, so it makes no difference which of
    // the two the game reads.
    explicit Disk(const std::string& save = "")
    {
        std::filesystem::create_directories(path + "/Saves");
        for (const std::string& file : Files())
            if (!save.empty())
                engine::Files::WriteText(file, save);
    }
    ~Disk() { std::filesystem::remove_all(path); }

    // Several games in a row can start from the same disk. They must all have ended before it
    // goes, since its destructor removes the folder with all that is in it.
    StartUp Start() const
    {
        StartUp start = StartUp::Headless();
        start.dataFolder = path;
        return start;
    }
    std::string Save() const { return engine::Files::ReadText(Files().front()).content; }
    std::string Save(const std::string& copy) const
    {
        return engine::Files::ReadText(path + "/Saves/default." + copy + ".dat").content;
    }
    /// Files as large as that are refused, like one on a broken sector; nothing in them changes.
    void CanBeRead(bool value)
    {
        // Stretching a file to the refused size and cutting it back leaves its first bytes as they
        // were. The true size is remembered by inode number and not by name, so a file that is
        // renamed in between still finds its own.
        for (const auto& file : std::filesystem::directory_iterator(path + "/Saves")) {
            struct stat facts;
            stat(file.path().c_str(), &facts);
            if (!value)
                sizes[facts.st_ino] = facts.st_size;
            // On the way back only files of exactly the refused size are cut. One that the game
            // has written meanwhile has another size and stays as it is.
            if (!value || facts.st_size == refused)
                std::filesystem::resize_file(file, value ? sizes[facts.st_ino] : refused);
        }
    }

private:
    std::vector<std::string> Files() const
    {
        return {path + "/Saves/default.dat", path + "/Saves/default.previous.dat"};
    }

    // The process number keeps test programs that run side by side apart. Two disks in one process
    // would share the folder, so a test has to be done with one before it makes the next.
    const std::string path =
        std::filesystem::temp_directory_path() / Strings::Format("quillmoor-disk-{0}", getpid());
    // 1 << 30 is 1,073,741,824 bytes. It also serves as the mark by which CanBeRead() knows the
    // files it has stretched, so no real save may be of that size.
    static constexpr off_t refused = 1 << 30;
    std::map<ino_t, off_t> sizes;
};

Story& Tale(const std::string& name)
{
    return *Assets::Find("stories/" + name + "/story", TypeOf<Story>())->As<Story>();
}

// These are two of the values that Saves() sets, one in each story. Both must be there, so a save
// that came back only in part doesn't count.
bool HasProgress() { return Tale("morning").IsCompleted() && Tale("aunt").Points().Goal() == 7; }

/// The text of a save with that progress, and that without.
std::pair<std::string, std::string> Saves()
{
    // This game ends with the function, before the caller starts its own on a disk. The two texts
    // differ by what is set between the two calls of Save().
    const StoryPilot he("Home");
    SaveFile& file = SaveFileStorage::Active();
    file.Save();
    const std::string before = Files::ReadText("Saves/default.dat").content;
    Tale("morning").IsCompleted(true);
    Tale("morning").LooksCompleted(true);
    Tale("aunt").LooksUnlocked(true);
    Tale("aunt").MarkHasPlayedDeco();
    Tale("aunt").Points().Goal(7);
    auto times = std::make_shared<SaveFile::MetaData>();
    times->playTimeInSeconds = 3600;
    file.RootData()->SetJsonObject(SaveFile::MetaDataSaveKey, times);
    file.Save();
    return {before, Files::ReadText("Saves/default.dat").content};
}

// Starts a fresh game on the disk, so the answer comes from what was written and not from memory.
// The callers close the block of the game before it first.
bool HasProgressInTheNextGame(const Disk& disk)
{
    const StoryPilot he("Home", disk.Start());
    return HasProgress();
}

void ForceWin(StoryPilot& he)
{
    he.Wait(1);
    GameMissionController::MissionInScene()->ForceComplete();
}

// Runs the command of the button directly, so no menu need be open. The answer is taken before the
// last second passes; that second only lets the new scene run a little.
bool LeaveForHome(StoryPilot& he)
{
    he.Find("Leave for home")->Get<RoutineCommandBehavior>()->Execute();
    const bool isThere = he.Until(StoryPilot::InScene("Home"), 10);
    he.Wait(1);
    return isThere;
}

bool SaysThatItIsUnwritten()
{
    return TestGame::Find("Unwritten save")->Child("Safe area")->Child("Line")->Active();
}

}

TEST(Saves, AreThereAgainOnceAReadErrorHasPassed)
{
    const std::string save = Saves().second;
    // Each pass names the moment at which the disk can be read again. In the first he does nothing
    // more, and only the next game is asked.
    for (const std::string passes : {"untouched", "at the title", "at the shelf", "in the story"}) {
        SCOPED_TRACE(passes);
        Disk disk(save);
        disk.CanBeRead(false);
        {
            StoryPilot he("Home", disk.Start());
            // Without this the test would prove nothing: the save has to be out of reach at first.
            ASSERT_FALSE(HasProgress());
            he.Wait(3);
            if (passes == "at the shelf") {
                he.Tap(PadButton::South);
                he.Wait(2);
            } else if (passes == "in the story") {
                ASSERT_TRUE(he.TapUntil(PadButton::South, StoryPilot::In(Phase::GameStart), 20));
            }
            disk.CanBeRead(true);
            // The game has run for seconds without any progress of its own. Had it written that
            // down, the old save would be gone, so the file must still be the same to the letter.
            EXPECT_EQ(disk.Save(), save) << "he has done nothing yet";
            if (passes == "at the title") {
                he.Tap(PadButton::South);
                he.Wait(0.5f);
                EXPECT_TRUE(HasProgress()) << "the shelf shows it";
            }
            if (passes == "in the story") {
                EXPECT_TRUE(he.TapUntil(PadButton::South, HasProgress, 30));
            } else if (passes != "untouched") {
                EXPECT_TRUE(he.Enter());
                EXPECT_TRUE(HasProgress());
            }
        }
        EXPECT_TRUE(HasProgressInTheNextGame(disk));
    }
}

TEST(Saves, ThatCouldNotBeReadForAWholeGameComeBackAtTheNextStart)
{
    Disk disk(Saves().second);
    disk.CanBeRead(false);
    {
        StoryPilot he("Home", disk.Start());
        ASSERT_TRUE(he.Enter() && he.Begin("alarm"));
        ASSERT_TRUE(he.Win([&] { ForceWin(he); }));
        he.Wait(1);
        ASSERT_FALSE(HasProgress());
    }
    disk.CanBeRead(true);
    // The second start shows that the first, which found the old save again, also left it in order
    // for the one after.
    for (int start = 0; start < 2; ++start)
        EXPECT_TRUE(HasProgressInTheNextGame(disk));
    EXPECT_NE(disk.Save("other-1").find("alarm"), std::string::npos) << "the game between is kept";
}

TEST(Saves, StayInMemoryWhenTheyCannotBeReadOnTheWayIntoAStoryOrOut)
{
    Disk disk(Saves().second);
    {
        StoryPilot he("Home", disk.Start());
        he.Wait(1);
        disk.CanBeRead(false);
        ASSERT_TRUE(he.Enter());
        EXPECT_TRUE(HasProgress());
        // Files written on the way into the story have their ordinary size. Mending first gives
        // the others their true size back; breaking at once again would remember the refused size
        // as the true one.
        disk.CanBeRead(true);
        disk.CanBeRead(false);
        ASSERT_TRUE(LeaveForHome(he));
        EXPECT_TRUE(HasProgress());
        disk.CanBeRead(true);
    }
    EXPECT_TRUE(HasProgressInTheNextGame(disk));
}

TEST(Saves, ThatAFullDiskRefusesAreKeptInMemoryAndTriedAgain)
{
    for (const bool isFullUntilHeQuits : {false, true}) {
        const Disk disk;
        {
            StoryPilot he("Home", disk.Start());
            ASSERT_TRUE(he.Enter());
            ASSERT_TRUE(he.Begin("alarm"));
            EXPECT_FALSE(SaysThatItIsUnwritten());
            // No file may grow beyond 64 bytes from here on, which is less than a save needs. It
            // is optional so that the limit can be lifted in the middle of the game.
            std::optional<ProcessLimit> full(std::in_place, RLIMIT_FSIZE, 64);
            ASSERT_TRUE(he.Win([&] { ForceWin(he); }));
            he.Wait(1);
            EXPECT_TRUE(SaysThatItIsUnwritten());

            ASSERT_TRUE(he.Shop());
            ASSERT_TRUE(he.Begin("breakfast"));
            ASSERT_TRUE(LeaveForHome(he));
            EXPECT_EQ(Tale("morning").Points().Time(), 1) << "only the day that was half done is forgotten";
            EXPECT_TRUE(SaysThatItIsUnwritten());
            full.reset();
            if (!isFullUntilHeQuits) {
                // He presses nothing in this time, so the game has to try again by itself. In the
                // other pass there is no such wait, and the save must get to the disk as he quits.
                he.Wait(11);
                EXPECT_FALSE(SaysThatItIsUnwritten());
                EXPECT_NE(disk.Save().find("alarm"), std::string::npos);
                EXPECT_TRUE(Files::Exists("Photos/morning_alarm_hs_0_photo.jpg"));
            }
        }
        const StoryPilot he("Home", disk.Start());
        EXPECT_EQ(Tale("morning").Points().Time(), 1);
    }
}

TEST(Saves, OfAnotherGameOutliveOneThatHasPlayedNothing)
{
    const auto [before, after] = Saves();
    for (const std::string idle : {"at the title", "at the shelf", "in a story"}) {
        SCOPED_TRACE(idle);
        Disk disk(before);
        {
            StoryPilot he("Home", disk.Start());
            he.Wait(1);
            if (idle == "at the shelf")
                he.Tap(PadButton::South);
            if (idle == "in a story") {
                ASSERT_TRUE(he.Enter());
            }
            he.Wait(2);
            // Another game on the same folder saves while this one runs. This one still holds the
            // older state in memory and must not write it over the newer.
            Files::WriteText("Saves/default.dat", after);
            if (idle == "in a story") {
                ASSERT_TRUE(he.Begin("alarm"));
                ASSERT_TRUE(he.Win([&] { ForceWin(he); }));
                he.Wait(1);
            } else {
                ASSERT_TRUE(he.Enter());
                EXPECT_TRUE(HasProgress());
            }
        }
        const StoryPilot he("Home", disk.Start());
        EXPECT_EQ(Tale("aunt").Points().Goal(), 7);
        // Saves are joined story by story. In a story he has just won a day of the morning, so his
        // own unfinished morning stands, while the aunt's goal of 7 comes from the other game.
        EXPECT_EQ(Tale("morning").IsCompleted(), idle != "in a story") << "he has played that one later";
    }
}

TEST(Saves, WithNumbersAtTheLimitsCanStillBePlayed)
{
    for (const int number : {std::numeric_limits<int>::max(), std::numeric_limits<int>::min()}) {
        StoryPilot he("Home");
        he.Wait(1);
        for (const char* name :
            {"completed_days", "goal", "energy", "prop", "creativity", "dream_coin", "prop_id_counter"})
            Tale("morning").Saver().GetChildInt(name)->Value(number);
        SaveFileStorage::Active().Save();
        ASSERT_TRUE(he.Enter());
        StoryPilot::Points().Prop(0); // Or he would shop for ever.
        ASSERT_TRUE(he.TapUntil(PadButton::South, StoryPilot::In(Phase::DoMission), 60)) << number;
        // With the largest number of completed days the win leads to the ending; with the
        // smallest, far below zero, the story goes on to the shop.
        EXPECT_TRUE(he.Win([&] { ForceWin(he); }, number > 0 ? Phase::Ending : Phase::Deco)) << number;
    }
}
