// What must never cost a player his house: crashes, damaged files, full disks, other versions of the game.
#include "engine/maths/Random.h"
#include "engine/system/App.h"
#include "engine/system/BackgroundWork.h"
#include "engine/system/Files.h"
#include "engine/system/Preferences.h"
#include "framework/saves/Savable.h"
#include "framework/saves/SaveFile.h"
#include "framework/saves/engines/SimpleSaveEngines.h"
#include "tests/support/ProcessLimit.h"
#include "tests/support/TestGame.h"
#include <csignal>
#include <filesystem>
#include <fstream>
#include <future>
#include <sched.h>
#include <sys/mount.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace framework;

namespace {

struct SavedHouse
{
    std::vector<std::string> props;
    DESCRIBE(SavedHouse, void, (props))
};

struct SaveAttack : testing::Test
{
    // Comes first, because the members below take the active file and the data folder from the
    // running game.
    TestGame game;
    SaveFile& file = SaveFileStorage::Active();
    const std::string path = Files::Join(Files::DataFolder(), "Saves/default.dat");
    const std::string previous = Files::Join(Files::DataFolder(), "Saves/default.previous.dat");
    // What the last finished save reported. Nothing resets it before a new save.
    bool saved = false;
    EventToken token =
        file.SaveCompleted.Add([this](SaveFile*, bool success, const std::string&) { saved = success; });

    void Save(int coins)
    {
        // Changes the document in memory first, so the coins stay there even if the save fails.
        file.Data()->SetInt("coins", coins);
        file.Save();
    }
    int Load()
    {
        file.Load();
        // 0 stands for a new game as well as for a save that could not be read, so tests save
        // higher numbers.
        return file.Data()->GetInt("coins");
    }
    void BuildHouse(int props)
    {
        auto house = std::make_shared<SavedHouse>();
        for (int i = 0; i < props; ++i)
            house->props.push_back("lamp " + std::to_string(i));
        // Only in memory until the next save. The number of props sets the size of the file, which
        // the tests with small disks rely on.
        file.GetSaveDataAtSlot("story")->SetJsonObject("house", house);
    }
    size_t PropsInHouse()
    {
        const auto house = file.GetSaveDataAtSlot("story")->GetJsonObject<SavedHouse>("house");
        // A missing house counts as 0 props, so a lost one shows up as a wrong number.
        return house ? house->props.size() : 0;
    }

    static std::string Kept() { return Strings::Join(Files::List("Saves"), " "); }
    static int CoinsIn(const std::string& name)
    {
        return SaveData(Files::ReadText("Saves/" + name).content).GetInt("coins");
    }

    /// Without waiting for the disk, as it would if the file were there.
    static void Put(const std::string& path, const std::string& text)
    {
        Files::Delete(path);
        std::ofstream(path, std::ios::binary).write(text.data(), std::streamsize(text.size()));
    }
};

/// While this lives, the game can't read back what it writes.
struct WriteOnlyDisk
{
    WriteOnlyDisk()
    {
        // The user changes below, and the new one must still be able to create and rename files
        // here.
        for (const std::string& folder : {Files::DataFolder(), Files::Join(Files::DataFolder(), "Saves")})
            std::filesystem::permissions(folder, std::filesystem::perms::all);
        // New files get no permissions at all, so they can be written through the handle that
        // created them but not opened again.
        mask = umask(0777);
        // Permissions don't hold back root. Only the effective user changes, so the destructor can
        // change back.
        if (user == 0 && seteuid(1) != 0)
            ADD_FAILURE() << "root reads everything";
    }
    ~WriteOnlyDisk()
    {
        umask(mask);
        // Going on as the wrong user would make the results of all later tests worthless.
        if (seteuid(user) != 0)
            std::abort();
    }

    const uid_t user = geteuid();
    mode_t mask;
};

/// Saves higher and higher numbers until it is killed, and tells of each that is done.
[[noreturn]] void SaveUntilKilled(SaveFile& file, int pipe)
{
    // Goes on from the coins already in memory, so numbers keep rising from one child to the next.
    for (int coins = file.Data()->GetInt("coins") + 1;; ++coins) {
        file.Data()->SetInt("coins", coins);
        file.Save();
        // Sent only after Save has returned. Whoever reads n from the pipe may find n on the disk,
        // or n + 1 if the kill came between saving and telling.
        if (write(pipe, &coins, sizeof(coins)) < 0)
            _exit(1);
    }
}

// Breaks a text in one random way: cut short, zeroed, a piece lost, a piece doubled, noise, or a
// single flipped bit. The text must not be empty. The result can equal the input, for instance
// when noise hits the same bytes, so callers compare.
std::string Damage(std::string text)
{
    const int size = static_cast<int>(text.size());
    // The upper bound is left out, so the piece stays inside the text: with size 10 and at 7,
    // length is 1 to 3.
    const int at = Random::Range(0, size), length = Random::Range(1, size - at + 1);
    switch (Random::Range(0, 8)) {
    case 0:
        text.resize(at);
        break;
    case 1:
        std::fill_n(text.begin() + at, length, '\0');
        break;
    case 2:
        text.erase(at, length);
        break;
    case 3:
        text.insert(at, text.substr(Random::Range(0, size), length));
        break;
    case 4:
        for (int i = at; i < at + std::min(length, 64); ++i)
            text[i] = static_cast<char>(Random::Range(0, 256));
        break;
    // Three of the eight numbers come here, so flipped bits are the most frequent damage.
    default:
        text[at] = static_cast<char>(text[at] ^ 1 << Random::Range(0, 8));
    }
    return text;
}

}

TEST_F(SaveAttack, KillsInMidWriteNeverCostTheLastSave)
{
    Log::Enabled(false);
    BuildHouse(2000);
    Save(1);
    int torn = 0;
    for (int kill = 0; kill < 200; ++kill) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        // The child starts with a copy of the game as it is now, with the save of the round before
        // in memory.
        const pid_t child = fork();
        if (child == 0)
            SaveUntilKilled(file, ends[1]);
        // While the parent held this end open, reading below would wait forever instead of ending
        // with the child's death.
        close(ends[1]);
        int told = 0, done = Load();
        // Waits for one to three reported saves, so that the kill never comes before the child has
        // begun.
        for (int saves = Random::Range(0, 3); saves >= 0 && read(ends[0], &told, sizeof(told)) > 0; --saves)
            done = told;
        // Up to 1.5 milliseconds more, to let the kill fall anywhere within a save.
        usleep(Random::Range(0, 1500));
        ::kill(child, SIGKILL);
        // Once the child is surely gone, nothing more is written, and the rest of the pipe gives
        // the last save it reported.
        waitpid(child, nullptr, 0);
        while (read(ends[0], &told, sizeof(told)) > 0)
            done = told;
        close(ends[0]);

        // More than the save and the one before means that a half-written file was left. Counted
        // before Load and Save touch the folder.
        torn += Files::List("Saves").size() > 2;
        const int coins = Load();
        // One more than reported is right too: that save was done, but the child died before it
        // could say so.
        ASSERT_TRUE(coins == done || coins == done + 1) << coins << " after " << done;
        ASSERT_EQ(PropsInHouse(), 2000u);
    }
    Log::Enabled(true);
    EXPECT_GT(torn, 10) << "many kills should have come in the middle of writing";
    Save(1);
    EXPECT_EQ(Kept(), "default.dat default.previous.dat") << "half-written files are swept away";
}

TEST_F(SaveAttack, DamageNeverCostsTheGoodCopy)
{
    Log::Enabled(false);
    BuildHouse(20);
    Save(1234567);
    const std::string good = Files::ReadText(path).content;
    for (int i = 0; i < 2000; ++i) {
        const std::string damaged = Damage(good);
        // Nothing was damaged, so there is nothing to notice or to keep.
        if (damaged == good)
            continue;
        Put(path, damaged);
        Put(previous, good);
        ASSERT_EQ(Load(), 1234567) << damaged;
        ASSERT_EQ(PropsInHouse(), 20u) << damaged;
        // Load puts the good copy back in place of the damaged file. After an empty file it is
        // looked for where it was, in the save before.
        ASSERT_EQ(Files::ReadText(damaged.empty() ? previous : path).content, good);
        ASSERT_EQ(Files::ReadText("Saves/default.damaged-1.dat").content, damaged);

        // With no good copy left, the game takes what it can read and goes on.
        if (i % 100 != 0) {
            // Frees the number, so the next round finds its damaged file under the same name
            // again.
            Files::Delete("Saves/default.damaged-1.dat");
            continue;
        }
        Put(path, damaged);
        Put(previous, Damage(damaged));
        // Both files are broken, so no result is expected here. Reading everything must just not
        // crash.
        Load();
        PropsInHouse();
        file.RootMetaData().ToString();
        for (const std::string& kept : Files::List("Saves", ".dat"))
            Files::Delete("Saves/" + kept);
    }
    Log::Enabled(true);
    Save(5);
    EXPECT_EQ(Load(), 5);
}

TEST_F(SaveAttack, FullDisksLeaveTheLastSaveAndTheOneBefore)
{
    Save(1);
    Save(2);
    // Large enough to break the limit of 4096 bytes below.
    BuildHouse(20'000);
    {
        const ProcessLimit room(RLIMIT_FSIZE, 4096);
        Save(3);
        // Tried twice, because a save that moved the files before writing would lose the older one
        // only the second time.
        Save(3);
    }
    EXPECT_FALSE(saved);
    EXPECT_EQ(Kept(), "default.dat default.previous.dat");
    EXPECT_EQ(CoinsIn("default.dat"), 2);
    EXPECT_EQ(CoinsIn("default.previous.dat"), 1);
    EXPECT_EQ(file.Data()->GetInt("coins"), 3) << "the game goes on";
    // The limit is gone, and the progress that could not be written is still in memory.
    file.Save();
    EXPECT_TRUE(saved);
    EXPECT_EQ(Load(), 3);
}

TEST_F(SaveAttack, ADiskThatFillsUpKeepsWhatWasReportedAsSaved)
{
    constexpr int noDisk = 77;
    Log::Enabled(false);
    Files::CreateFolder("Saves");
    // The small disk is mounted in a child, so that the mount disappears with it and the test's
    // own process never sees it.
    const pid_t child = fork();
    if (child == 0) {
        const std::string folder = Files::Join(Files::DataFolder(), "Saves");
        // First its own view of the mounts, then no sharing of changes with the rest of the
        // system, then 64 kB of memory as the disk. In another order the mount could show outside.
        if (unshare(CLONE_NEWNS) || mount(nullptr, "/", nullptr, MS_REC | MS_PRIVATE, nullptr) ||
            mount("none", folder.c_str(), "tmpfs", 0, "size=64k"))
            _exit(noDisk);
        int done = 0, failures = 0;
        for (int coins = 1; coins < 60; ++coins) {
            // The house grows by 100 props each round, until a new save no longer fits beside the
            // old ones.
            BuildHouse(coins * 100);
            Save(coins);
            saved ? done = coins : ++failures;
            // Whatever failed, loading gives the last save that was reported as done, and from the
            // second save on the one before must be readable too.
            if (Load() != done || (done > 1 && CoinsIn("default.previous.dat") == 0))
                _exit(1);
        }
        // The run proves something only if several saves worked and several failed. Code 2 means
        // that the disk did not fill as planned, code 1 that a save was lost.
        _exit(done > 2 && failures > 2 ? 0 : 2);
    }
    int status = 0;
    waitpid(child, &status, 0);
    Log::Enabled(true);
    if (WIFEXITED(status) && WEXITSTATUS(status) == noDisk)
        GTEST_SKIP() << "this user may not mount a small disk";
    EXPECT_EQ(status, 0);
}

TEST_F(SaveAttack, TwoGamesSaveSideBySide)
{
    BuildHouse(500);
    Save(1);
    // Below 1000, so that the thousands of a number tell which game saved it: 1000 to 1074 or 2000
    // to 2074.
    constexpr int saves = 75;
    auto play = [&](int first) {
        int faults = 0;
        for (int coins = first; coins < first + saves; ++coins) {
            Save(coins);
            // The other game may have saved since, but nothing brings back an older save of this one.
            const int found = Load();
            // After saving 1042, finding 1042 or 2017 is right. Finding 1041 would be an older
            // save of this game, and anything below 1000 the one from before both.
            faults += !saved || PropsInHouse() != 500 ||
                (found != coins && (found < 1000 || found / 1000 == first / 1000));
        }
        return faults;
    };
    const pid_t other = fork();
    // Leaves with the number of faults as its exit code, without running the rest of the tests a
    // second time.
    if (other == 0)
        _exit(play(2000));
    EXPECT_EQ(play(1000), 0);
    int status = 0;
    waitpid(other, &status, 0);
    EXPECT_EQ(status, 0);
    // Either game may have come last, with 1074 or 2074; both leave 74.
    EXPECT_EQ(Load() % 1000, saves - 1);
    EXPECT_EQ(Kept(), "default.dat default.previous.dat");
}

TEST_F(SaveAttack, ASaveThatIsALinkStaysOneWhateverBefallsItsFile)
{
    // Where the machine has such a thing, it is another disk.
    const std::string memory = "/dev/shm/quillmoor_cloud_" + ToText(getpid());
    for (const std::string& cloud : {Files::Join(Files::DataFolder(), "cloud"), memory}) {
        SCOPED_TRACE(cloud);
        const std::string synced = cloud + "/osbert.save", away = cloud + "_away";
        Files::CreateFolder(cloud);
        Files::CreateFolder("Saves");
        // The target doesn't exist yet, so the first load finds a new game and the first save has
        // to create the file at the far end.
        std::filesystem::create_symlink(synced, path);
        const auto coins = [&] {
            // Checked each time, because replacing the file by renaming over path would turn the
            // link into an ordinary file.
            EXPECT_TRUE(std::filesystem::is_symlink(path));
            return SaveData(Files::ReadText(synced).content).GetInt("coins");
        };
        EXPECT_EQ(Load(), 0);
        for (int done : {1, 2, 3}) {
            Save(done);
            EXPECT_EQ(coins(), done);
        }
        EXPECT_EQ(Kept(), "default.dat default.previous.dat");

        // The file behind the link is damaged, so the save before, 2, is played and the damaged
        // text is kept.
        Put(synced, "{half a save");
        EXPECT_EQ(Load(), 2);
        EXPECT_EQ(Files::ReadText("Saves/default.damaged-1.dat").content, "{half a save");
        Save(4);
        // Two saves, so that 4 is the save before when the disk goes away.
        Save(5);
        EXPECT_EQ(coins(), 5);

        // The disk is unplugged: the save before is played, and nothing is lost once it is back.
        std::filesystem::rename(cloud, away);
        EXPECT_EQ(Load(), 4);
        Save(6);
        EXPECT_FALSE(saved);
        EXPECT_EQ(file.Data()->GetInt("coins"), 6);
        // A missing folder behind the link must not be made anew; the real one has to be able to
        // return to its place.
        EXPECT_FALSE(Files::Exists(cloud));
        std::filesystem::rename(away, cloud);
        EXPECT_EQ(coins(), 5);
        file.Save();
        EXPECT_EQ(coins(), 6);
        EXPECT_EQ(Load(), 6);

        // Has to remove the save at the far end as well, or the next load would find 6.
        file.Delete();
        EXPECT_EQ(Load(), 0);
        // Cleared for the second turn, and because the folder in memory would outlive the test.
        std::filesystem::remove_all(cloud);
        Files::DeleteFolder("Saves");
    }
}

TEST_F(SaveAttack, PlainDocumentsAreGoodSavesAndMissingOnesNewGames)
{
    Save(1);
    Save(2);
    SaveData plain;
    plain.SetInt("coins", 30);
    // A text that contains a checksum of its own. It belongs to the parcel and must not be taken
    // for that of the file, which would then count as damaged.
    plain.jsonStrings.Set("parcel", R"({"checksum":"0123456789abcdef0123"})");
    Put(path, plain.Json());
    EXPECT_EQ(Load(), 30);
    EXPECT_EQ(Kept(), "default.dat default.previous.dat");

    Files::Delete(path);
    // A file that is gone means a new game. The save before is there, but it steps in only for one
    // that is damaged or unreadable.
    EXPECT_EQ(Load(), 0);
}

TEST_F(SaveAttack, APassingReadErrorCostsNothing)
{
    Save(1);
    Save(2);
    auto loadWithoutFiles = [&] {
        // No file can be opened while this lives, though all of them are there and whole.
        const ProcessLimit files(RLIMIT_NOFILE, 0);
        return Load();
    };
    EXPECT_EQ(loadWithoutFiles(), 0);
    EXPECT_EQ(Load(), 2);
    EXPECT_EQ(Kept(), "default.dat default.previous.dat");

    // The game that is begun without it never replaces it.
    loadWithoutFiles();
    // The load failed, so this game doesn't know what it would overwrite. Instead of writing 100,
    // the save brings back the real one, and memory holds 2 again.
    Save(100);
    EXPECT_EQ(file.Data()->GetInt("coins"), 2);
    EXPECT_EQ(CoinsIn("default.dat"), 2);
    // The game now stands on the real save, so this one is written as usual.
    Save(3);
    EXPECT_EQ(Load(), 3);
    EXPECT_EQ(Kept(), "default.dat default.previous.dat");
}

TEST_F(SaveAttack, ReloadingForgetsOnlyWhatWasNotSaved)
{
    const auto reload = [this] {
        // Never saved, so this 50 must be gone after each reload.
        file.Data()->SetInt("coins", 50);
        file.Reload();
        return file.Data()->GetInt("coins");
    };
    Save(1);
    Save(2);
    EXPECT_EQ(reload(), 2);
    {
        const ProcessLimit files(RLIMIT_NOFILE, 0);
        // With nothing to read, the last saved state still comes back, not the 50.
        EXPECT_EQ(reload(), 2) << "it can't be read";
    }
    {
        const ProcessLimit room(RLIMIT_FSIZE, 64);
        Save(3);
        EXPECT_TRUE(file.IsUnwritten());
        // The save of 3 failed and is newer than the file, so the reload returns to it and not to
        // the 2 on the disk.
        EXPECT_EQ(reload(), 3) << "it could not be written";
        // The frame tries the write again, still under the limit, and the file must stay whole.
        game.Frames();
        EXPECT_EQ(CoinsIn("default.dat"), 2);
    }
    EXPECT_EQ(reload(), 3);
    // The next try comes with a frame, now that there is room.
    game.Frames();
    EXPECT_FALSE(file.IsUnwritten());
    EXPECT_EQ(CoinsIn("default.dat"), 3) << "it was tried again";
    Put(path, "");
    EXPECT_EQ(reload(), 3) << "it is damaged, and so is no better than what is in memory";
}

TEST_F(SaveAttack, AnotherGamesProgressOutlivesTheSavesOfThisOne)
{
    SavableInt stars("stars");
    Save(1);
    // Two states of the file are kept as text: this one without stars, and a later one with stars
    // and a second slot. Swapping them plays the other game that saves in between.
    const std::string before = Files::ReadText(path).content;
    stars.Value(5);
    Save(1);
    file.GetSaveDataAtSlot("other")->SetInt("coins", 7);
    Save(1);
    const std::string others = Files::ReadText(path).content;

    Put(path, before);
    EXPECT_EQ(Load(), 1);
    // This game has loaded the older state and doesn't know of the stars. Its saves must bring in
    // its own coins and leave the 5 stars in the file.
    Put(path, others);
    for (int coins : {2, 3}) {
        Save(coins);
        EXPECT_EQ(CoinsIn("default.dat"), coins);
        EXPECT_EQ(SaveData(Files::ReadText(path).content).GetInt("stars"), 5);
    }
    file.Data()->SetInt("coins", 4);
    file.SaveInBackground();
    App::IsPlaying(false); // As while the next scene is read.
    BackgroundWork::Finish();
    App::IsPlaying(true);
    // The save in the background merges in the same way, and waiting for it works even while the
    // game is not playing.
    EXPECT_EQ(Load(), 4);
    EXPECT_EQ(file.GetSaveDataAtSlot("other")->GetInt("coins"), 7);
    // Something deleted here must stay deleted. Merging may not take the stars back out of the
    // file.
    stars.Delete();
    Save(4);
    Load();
    EXPECT_EQ(stars.Value(), 0);
}

TEST_F(SaveAttack, HugeFilesGiveWayToTheSaveBefore)
{
    Save(1);
    Save(2);
    // 100 GiB by size, but a sparse file that takes hardly any room. Reading it whole would use up
    // the memory.
    std::filesystem::resize_file(path, 100ull << 30);
    EXPECT_EQ(Load(), 1);
    Save(3);
    EXPECT_TRUE(saved);
    // The huge file is put aside under its own name and doesn't push out the last good save.
    EXPECT_EQ(CoinsIn("default.previous.dat"), 1);
    EXPECT_EQ(Kept(), "default.dat default.previous.dat default.unread-1.dat");
}

TEST_F(SaveAttack, ADiskThatNeverReadsBackIsNotFilledWithCopies)
{
    Save(1);
    {
        const WriteOnlyDisk disk;
        // No save can be read back to check it, yet each is reported as done. Keeping an unread
        // copy every time would leave one more file per save.
        for (int coins = 2; coins < 7; ++coins) {
            Save(coins);
            EXPECT_TRUE(saved);
        }
    }
    EXPECT_EQ(Kept(), "default.dat default.previous.dat");
    // The files were made without any permissions, so they have to be opened up before they can be
    // read.
    for (const std::string& each : {path, previous})
        std::filesystem::permissions(each, std::filesystem::perms::owner_all);
    EXPECT_EQ(CoinsIn("default.dat"), 6);
    EXPECT_EQ(CoinsIn("default.previous.dat"), 5);
}

TEST_F(SaveAttack, PreferencesOutliveAReadErrorAndAreNotWrittenBackStale)
{
    Preferences::SetInt("volume", 5);
    Preferences::SetString("house", R"({"props":["old"]})");
    Preferences::Flush();
    // Drops what is in memory, so the next access has to read the file, and fails while no file
    // can be opened.
    Preferences::Unload();
    {
        const ProcessLimit files(RLIMIT_NOFILE, 0);
        Preferences::SetInt("language", 2);
    }
    Preferences::Flush();
    Preferences::Unload();
    // 5 from the file and 2 from the change made during the error. Losing either would give
    // another sum.
    EXPECT_EQ(Preferences::GetInt("volume") + Preferences::GetInt("language"), 7);

    SavableJsonObject<SavedHouse> house("house", SaveLocation::Preferences);
    // Makes the object read its record, so it holds "old" when the text changes underneath it.
    EXPECT_TRUE(house.HasBeenSaved());
    Preferences::SetString("house", R"({"props":["new"]})");
    // Writes the records back to the preferences. The one held here is unchanged and older than
    // the text, so it must give way to it.
    PreferencesJsonObjectSaver::SetJsonObjectsToPreferences();
    EXPECT_EQ(house.Value()->props.at(0), "new");
}

TEST_F(SaveAttack, ASaveAmongPreferencesThatCouldNotBeReadIsKept)
{
    auto* engine = Create<PreferencesSaveEngine>();
    engine->Save(&file, "a full house");
    // Forces the load below to go to the file, which it can't open.
    Preferences::Unload();
    {
        const ProcessLimit files(RLIMIT_NOFILE, 0);
        engine->Load(&file);
    }
    engine->Save(&file, "an empty house");
    // The engine never saw the old save, so the whole preferences file is kept under another name
    // before the new one replaces it.
    EXPECT_NE(Files::ReadText("unread_preferences_1.json").content.find("a full house"), std::string::npos);
}

TEST_F(SaveAttack, SavesInTheBackgroundKeepTheirOrderAndTellTheTruth)
{
    std::string told;
    const EventToken listens = file.SaveCompleted.Add(
        [&](SaveFile*, bool success, const std::string&) { told += success ? "+" : "-"; });
    const auto autosave = [&](int coins) {
        file.Data()->SetInt("coins", coins);
        file.SaveInBackground();
    };
    std::promise<void> diskIsFree;
    // Occupies the background until the promise is kept, so the three saves pile up behind it in a
    // known order.
    BackgroundWork::Start([&] { return diskIsFree.get_future().wait(), true; }, [](bool) {});
    for (int coins : {1, 2, 3})
        autosave(coins);
    // Made after the saves were asked for. Each has to write the coins of its own moment, so 99
    // may not appear in any.
    file.Data()->SetInt("coins", 99);
    BackgroundWork::Report();
    EXPECT_EQ(told + Kept(), "");
    diskIsFree.set_value();
    // Loading waits for the saves under way and finds the last, 3. The one before is 2, so none
    // was skipped or overtaken.
    EXPECT_EQ(Load(), 3);
    EXPECT_EQ(CoinsIn("default.previous.dat"), 2);
    EXPECT_EQ(told, "+++");

    autosave(4);
    // The direct save has to come after the one in the background, or 4 would replace 5.
    Save(5);
    EXPECT_EQ(Load(), 5);
    autosave(6);
    // The save of 6 may still be under way and must not bring the file back after the delete.
    file.Delete();
    game.Frames();
    EXPECT_EQ(Kept(), "");

    BuildHouse(20'000);
    const ProcessLimit room(RLIMIT_FSIZE, 4096);
    Log::Enabled(false);
    autosave(7);
    game.Frames();
    Log::Enabled(true);
    // Six saves worked, 1 to 6, each reported once, and the one that hit the limit is reported as
    // failed.
    EXPECT_EQ(told, "++++++-");
}

TEST_F(SaveAttack, QuittingWaitsForASaveInTheBackground)
{
    BackgroundWork::Start([] { return usleep(50'000) == 0; }, [](bool) {}); // A slow disk.
    file.Data()->SetInt("coins", 8);
    file.SaveInBackground();
    // The game's save is queued behind the slow one, so quitting has to wait for both.
    FrameLoop::Quit();
    EXPECT_TRUE(saved);
    EXPECT_EQ(CoinsIn("default.dat"), 8);
}

TEST_F(SaveAttack, UnreadableFilesAndOtherVersionsAreKept)
{
    Save(1);
    Save(2);
    Files::Delete(path);
    // A folder in the file's place can't be read as a save, and it can't be replaced by simply
    // writing over it.
    Files::CreateFolder(path);
    EXPECT_EQ(Load(), 1);
    Save(2);
    EXPECT_TRUE(Files::IsFolder("Saves/default.unread-1.dat"));

    App::Identify(App::Company(), App::Product(), "9.1");
    Save(3);
    const std::string newer = Files::ReadText(path).content;
    // A version from a save is used in a file name, and this one would lead out of the folder. The
    // 9.1 save is loaded here, so its text is kept under that version first.
    App::Identify(App::Company(), App::Product(), "/../../0.2");
    EXPECT_EQ(Load(), 3);
    EXPECT_EQ(Files::ReadText("Saves/default.version-9.1.dat").content, newer);
    file.Save();
    App::Identify(App::Company(), App::Product(), "0.1");
    // The file now carries the odd version, so its copy gets a plain name instead.
    EXPECT_EQ(Load(), 3);
    EXPECT_TRUE(Files::Exists("Saves/default.copy.dat")) << "saves name no folders";

    // The copies of other versions still lie in the folder, and none of them may be loaded as the
    // save.
    file.Delete();
    EXPECT_EQ(Load(), 0) << "a deleted game doesn't come back";
}
