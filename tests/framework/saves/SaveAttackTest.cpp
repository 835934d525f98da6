// What must never cost a player his house: crashes, damaged files, full disks, other versions of the game.
#include "engine/maths/Random.h"
#include "engine/system/App.h"
#include "engine/system/Files.h"
#include "framework/saves/SaveFile.h"
#include "tests/support/TestGame.h"
#include <csignal>
#include <fstream>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace framework;

namespace {

struct House
{
    std::vector<std::string> props;
    DESCRIBE(House, void, (props))
};

struct SaveAttack : testing::Test
{
    TestGame game;
    SaveFile& file = SaveFileStorage::Active();
    const std::string path = Files::Join(Files::DataFolder(), "Saves/default.dat");
    const std::string previous = Files::Join(Files::DataFolder(), "Saves/default.previous.dat");
    bool saved = false;
    EventToken token =
        file.SaveCompleted.Add([this](SaveFile*, bool success, const std::string&) { saved = success; });

    void Save(int coins)
    {
        file.Data()->SetInt("coins", coins);
        file.Save();
    }
    int Load()
    {
        file.Load();
        return file.Data()->GetInt("coins");
    }
    void BuildHouse(int props)
    {
        auto house = std::make_shared<House>();
        for (int i = 0; i < props; ++i)
            house->props.push_back("lamp " + std::to_string(i));
        file.GetSaveDataAtSlot("story")->SetJsonObject("house", house);
    }
    size_t PropsInHouse()
    {
        const auto house = file.GetSaveDataAtSlot("story")->GetJsonObject<House>("house");
        return house ? house->props.size() : 0;
    }

    /// Without waiting for the disk, as it would if the file were there.
    static void Put(const std::string& path, const std::string& text)
    {
        Files::Delete(path);
        std::ofstream(path, std::ios::binary).write(text.data(), std::streamsize(text.size()));
    }
};

/// Saves higher and higher numbers until it is killed, and tells of each that is done.
[[noreturn]] void SaveUntilKilled(SaveFile& file, int pipe)
{
    for (int coins = file.Data()->GetInt("coins") + 1;; ++coins) {
        file.Data()->SetInt("coins", coins);
        file.Save();
        if (write(pipe, &coins, sizeof(coins)) < 0)
            _exit(1);
    }
}

std::string Damage(std::string text)
{
    const int size = static_cast<int>(text.size());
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
        const pid_t child = fork();
        if (child == 0)
            SaveUntilKilled(file, ends[1]);
        close(ends[1]);
        int told = 0, done = Load();
        for (int saves = Random::Range(0, 3); saves >= 0 && read(ends[0], &told, sizeof(told)) > 0; --saves)
            done = told;
        usleep(Random::Range(0, 1500));
        ::kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        while (read(ends[0], &told, sizeof(told)) > 0)
            done = told;
        close(ends[0]);

        torn += !Files::Exists(path) || Files::Exists(path + ".new");
        const int coins = Load();
        ASSERT_TRUE(coins == done || coins == done + 1) << coins << " after " << done;
        ASSERT_EQ(PropsInHouse(), 2000u);
    }
    Log::Enabled(true);
    EXPECT_GT(torn, 20) << "most kills should have come in the middle of writing";
}

TEST_F(SaveAttack, DamageNeverCostsTheGoodCopy)
{
    Log::Enabled(false);
    BuildHouse(20);
    Save(1234567);
    const std::string good = Files::ReadText(path).content;
    for (int i = 0; i < 10'000; ++i) {
        const std::string damaged = Damage(good);
        if (damaged == good)
            continue;
        Put(path, damaged);
        Put(previous, good);
        ASSERT_EQ(Load(), 1234567) << damaged;
        ASSERT_EQ(PropsInHouse(), 20u) << damaged;
        ASSERT_EQ(Files::ReadText(path).content, good);
        ASSERT_EQ(Files::ReadText(Files::Join(Files::DataFolder(), "Saves/default.damaged-1.dat")).content,
            damaged);

        // With no good copy left, the game takes what it can read and goes on.
        if (i % 100 != 0) {
            Files::Delete("Saves/default.damaged-1.dat");
            continue;
        }
        Put(path, damaged);
        Put(previous, Damage(damaged));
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

TEST_F(SaveAttack, FullDisksLeaveTheLastSave)
{
    Save(1);
    BuildHouse(20'000);
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit small{4096, before.rlim_max};
    signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &small);
    Save(2);
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_FALSE(saved);
    EXPECT_EQ(file.Data()->GetInt("coins"), 2) << "the game goes on";
    file.Save();
    EXPECT_TRUE(saved);
    EXPECT_EQ(Load(), 2);
    Files::Delete(path);
    EXPECT_EQ(Load(), 1) << "the save before";
}

TEST_F(SaveAttack, UnreadableFilesAndOtherVersionsAreKept)
{
    Save(1);
    Save(2);
    Files::Delete(path);
    Files::CreateFolder(path);
    EXPECT_EQ(Load(), 1);
    EXPECT_TRUE(Files::IsFolder("Saves/default.damaged-1.dat"));

    App::Identify(App::Company(), App::Product(), "9.1");
    Save(3);
    const std::string newer = Files::ReadText(path).content;
    App::Identify(App::Company(), App::Product(), "/../../0.2");
    EXPECT_EQ(Load(), 3);
    EXPECT_EQ(Files::ReadText("Saves/default.version-9.1.dat").content, newer);
    file.Save();
    App::Identify(App::Company(), App::Product(), "0.1");
    EXPECT_EQ(Load(), 3);
    EXPECT_TRUE(Files::Exists("Saves/default.copy.dat")) << "saves name no folders";

    file.Delete();
    EXPECT_EQ(Load(), 0) << "a deleted game doesn't come back";
}
