/*
 * Checks file access and the preferences that are stored through it. Each test gets a fresh
 * temporary data folder in SetUp and drops it through ResetEverything, so names such as "save" can
 * be used again in the next test. The write tests bring about real failures, with a limit on file
 * size and with a killed child process, and then read the old content back. The preferences tests
 * call Unload to forget the values in memory, so that the next read has to come from the file.
 */
#include "engine/system/Files.h"
#include "engine/system/BackgroundWork.h"
#include "engine/system/Clock.h"

#include "engine/system/Log.h"
#include "engine/system/Preferences.h"
#include "engine/system/Reset.h"

#include <csignal>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace engine;

/// Every test starts with an empty data folder.
class FilesTest : public testing::Test
{
protected:
    void SetUp() override { Files::UseTemporaryDataFolder(); }
    void TearDown() override { ResetEverything(); }
};

using PreferencesTest = FilesTest;

TEST_F(FilesTest, RelativePathsLieInTheDataFolder)
{
    // The data folder is still empty, so the write has to create "saves" and "saves/old" on its
    // way.
    ASSERT_TRUE(Files::WriteText("saves/old/first.dat", "Grüße"));
    EXPECT_EQ(Files::ReadText(Files::DataFolder() + "/saves/old/first.dat").content, "Grüße");
    EXPECT_FALSE(Files::Exists(Files::InWorkingFolder("saves")));

    // The first three bytes are the UTF-8 byte order mark. Reading drops it, so that only "marked"
    // comes back.
    ASSERT_TRUE(Files::WriteText("saves/a.dat",
        "\xEF\xBB\xBF"
        "marked"));
    ASSERT_TRUE(Files::WriteText("saves/b.txt", ""));
    EXPECT_EQ(Files::ReadText("saves/a.dat").content, "marked");
    // The list goes down into subfolders and is sorted. Its names are relative to the listed
    // folder, and "old" itself isn't among them.
    EXPECT_EQ(Files::List("saves"), (std::vector<std::string>{"a.dat", "b.txt", "old/first.dat"}));
    EXPECT_EQ(Files::List("saves/", ".dat"), (std::vector<std::string>{"a.dat", "old/first.dat"}));
    EXPECT_TRUE(Files::List("nowhere").empty());
}

TEST_F(FilesTest, MissingIsToldFromUnreadable)
{
    Files::WriteText("folder/file", "text");
    EXPECT_TRUE(Files::ReadText("none").IsMissing());
    // "file" is no folder, so nothing can lie below it. The system has an error of its own for
    // that, which must count as missing too.
    EXPECT_TRUE(Files::ReadText("folder/file/below").IsMissing());
    EXPECT_TRUE(Files::Delete("none").IsMissing());

    FileContent<std::string> folder = Files::ReadText("folder");
    EXPECT_FALSE(folder);
    EXPECT_FALSE(folder.IsMissing());
    EXPECT_NE(folder.message, "");

    // Delete takes files only. The empty path would mean the data folder itself, so DeleteFolder
    // refuses it.
    EXPECT_FALSE(Files::Delete("folder"));
    EXPECT_FALSE(Files::DeleteFolder(""));
    EXPECT_TRUE(Files::DeleteFolder("folder"));
    EXPECT_FALSE(Files::Exists("folder"));
}

/// Files can't grow beyond this many bytes while it lives, as if the disk were full.
struct FullDisk
{
    rlimit former;

    explicit FullDisk(rlim_t size)
    {
        getrlimit(RLIMIT_FSIZE, &former);
        // Only the soft limit is lowered. A process without privileges couldn't raise the hard
        // limit again, and the destructor has to restore the former state.
        rlimit tight = {size, former.rlim_max};
        setrlimit(RLIMIT_FSIZE, &tight);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &former); }
};

TEST_F(FilesTest, FailedWriteKeepsTheOldFile)
{
    ASSERT_TRUE(Files::WriteText("save", "old"));
    // Growing past the limit raises SIGXFSZ, which ends the process by default. While it is
    // ignored, the write returns an error instead.
    auto former = std::signal(SIGXFSZ, SIG_IGN);
    // The temporary FullDisk lives until the end of the whole expression, so the limit of 1000
    // bytes holds during the write of 5000 and is gone before the next statement.
    FileResult written = (FullDisk(1000), Files::WriteText("save", std::string(5000, 'x')));
    std::signal(SIGXFSZ, former);

    EXPECT_EQ(written.state, FileResult::Failed);
    EXPECT_NE(written.message, "");
    EXPECT_EQ(Files::ReadText("save").content, "old");
    // Only "save" is left: the failed write leaves no half-written helper file in the list.
    EXPECT_EQ(Files::List("").size(), 1u);

    EXPECT_EQ(Files::WriteText("save/below", "x").state, FileResult::Failed);
    Files::CreateFolder("folder");
    EXPECT_FALSE(Files::WriteText("folder", "x"));
    EXPECT_TRUE(Files::IsFolder("folder"));
}

TEST_F(FilesTest, ProgramKilledInTheMiddleOfAWriteKeepsTheOldFile)
{
    ASSERT_TRUE(Files::WriteText("save", "old"));
    pid_t child = fork();
    if (child == 0) {
        rlimit none = {0, 0};
        // The signal would otherwise make the dying child leave a core file.
        setrlimit(RLIMIT_CORE, &none);
        std::signal(SIGXFSZ, SIG_DFL);
        FullDisk disk(1000);
        // The 1000 x's just fill the limit, and the text after them goes beyond it, which kills
        // the child during the write.
        Files::WriteText("save", std::string(1000, 'x') + "the signal comes here");
        // Reached only if no signal came. It ends the child without running the remaining tests a
        // second time, and the parent then fails at WIFSIGNALED.
        _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status));
    EXPECT_EQ(Files::ReadText("save").content, "old");

    EXPECT_TRUE(Files::WriteText("save", "new"));
    EXPECT_EQ(Files::List(""), std::vector<std::string>{"save"});
}

TEST_F(FilesTest, WhatIsWrittenToALinkGoesWhereItLeads)
{
    // Where the machine has such a thing, it is another disk.
    const std::string memory = "/dev/shm/quillmoor_links_" + std::to_string(getpid());
    for (const std::string& folder : {Files::Join(Files::DataFolder(), "cloud"), memory}) {
        SCOPED_TRACE(folder);
        const std::string file = folder + "/save";
        // is_symlink looks at the link itself, so this turns false if a write puts an ordinary
        // file in the link's place.
        const auto leads = [](const std::string& link) {
            return std::filesystem::is_symlink(Files::Join(Files::DataFolder(), link));
        };
        // "far" leads to "near", which leads to the file, so two links have to be followed. The
        // target "near" is relative to the folder that holds the link.
        for (const auto& [link, target] :
            {std::pair<std::string, std::string>{"near", file}, {"far", "near"}})
            std::filesystem::create_symlink(target, Files::Join(Files::DataFolder(), link));

        // For a path without links, missing folders are created. Behind a link they are not, and
        // the read reports a failure rather than a missing file.
        EXPECT_FALSE(Files::WriteText("far", "1")) << "its folder is a disk that isn't there";
        EXPECT_FALSE(Files::Exists(folder));
        EXPECT_FALSE(Files::ReadText("far").IsMissing()) << "nobody knows";

        Files::CreateFolder(folder);
        EXPECT_TRUE(Files::ReadText("far").IsMissing());
        EXPECT_TRUE(Files::WriteText("far", "1"));
        EXPECT_EQ(Files::ReadText(file).content, "1");
        EXPECT_TRUE(Files::WriteText("new", "2"));
        // Renaming onto a link replaces the content at its end and keeps both links. A plain
        // rename can't cross from one file system to another, so this has to work without one
        // where the folders lie on different disks.
        EXPECT_TRUE(Files::Rename("new", "far"));
        EXPECT_EQ(Files::ReadText(file).content, "2");
        EXPECT_TRUE(leads("near") && leads("far"));
        EXPECT_EQ(Files::List(folder), std::vector<std::string>{"save"});
        EXPECT_FALSE(Files::Exists("new"));

        // The next round needs the same link names. remove_all deletes a link itself, not what it
        // leads to.
        for (const std::string& each :
            {folder, Files::Join(Files::DataFolder(), "near"), Files::Join(Files::DataFolder(), "far")})
            std::filesystem::remove_all(each);
    }
    // A link to itself never resolves, so reading has to fail instead of following it forever.
    std::filesystem::create_symlink("ring", Files::Join(Files::DataFolder(), "ring"));
    EXPECT_FALSE(Files::ReadText("ring"));
}

TEST_F(FilesTest, NamesAndPaths)
{
    // A slash is added only where none is, empty parts are skipped, and an absolute part discards
    // what comes before it.
    EXPECT_EQ(Files::Join("a", "b/", "c"), "a/b/c");
    EXPECT_EQ(Files::Join("a", "", "b"), "a/b");
    EXPECT_EQ(Files::Join("a", "/b"), "/b");
    EXPECT_EQ(Files::Join("", "b"), "b");

    for (const char* name : {"save 1", "..a", "Überraschung.png"})
        EXPECT_TRUE(Files::IsPlainName(name)) << name;
    for (const char* name : {"", ".", "..", "a/b", "..\\a", "/etc", "a\nb"})
        EXPECT_FALSE(Files::IsPlainName(name)) << name;

    // A run in a temporary folder stays out of the player's home.
    EXPECT_TRUE(Files::Special(SpecialFolder::Pictures).starts_with(Files::DataFolder()));
}

TEST_F(PreferencesTest, OneKeyHoldsOneTypedValue)
{
    Preferences::SetInt("volume", 3);
    EXPECT_EQ(Preferences::GetInt("volume"), 3);
    // A value of another type isn't converted: the caller gets the fallback 0.5, not 3.
    EXPECT_EQ(Preferences::GetFloat("volume", 0.5f), 0.5f);

    Preferences::SetString("volume", "loud");
    EXPECT_EQ(Preferences::GetInt("volume", 7), 7);
    EXPECT_TRUE(Preferences::Has("volume"));
    Preferences::Delete("volume");
    EXPECT_FALSE(Preferences::Has("volume"));
}

TEST_F(PreferencesTest, AreWrittenAMomentAfterTheLastChange)
{
    // Plays the given seconds in frames of half a second, so run(2) makes four. Finish follows
    // each flush so that the checks don't depend on how fast another thread writes.
    const auto run = [](int seconds) {
        for (int i = 0; i < seconds * 2; ++i) {
            Time::BeginFrame(0.5);
            Preferences::FlushWhenQuiet();
            BackgroundWork::Finish();
        }
    };
    Preferences::SetInt("volume", 3);
    run(2);
    Preferences::Unload(); // as a crash does
    EXPECT_EQ(Preferences::GetInt("volume"), 3);
    // With the file gone, a second quiet spell shows whether anything is written without a change.
    EXPECT_TRUE(Files::Delete("preferences.json"));
    run(2);
    EXPECT_FALSE(Files::Exists("preferences.json")) << "nothing has changed";
}

TEST_F(PreferencesTest, ValuesKeepTypeAndBitsInTheFile)
{
    const std::string text = "{\"a\": \"b\\n\"} \xE4\xBD\xA0";
    // Written as a difference because 2147483648 doesn't fit an int, so its negation wouldn't be
    // an int constant.
    Preferences::SetInt("int", -2147483647 - 1);
    // A whole number is the hard case: in the file it must still differ from an int, so that
    // GetInt gives its fallback below.
    Preferences::SetFloat("whole", 3);
    Preferences::SetFloat("part", 0.1f);
    Preferences::SetString("text", text);
    ASSERT_TRUE(Preferences::Flush());
    Preferences::SetInt("late", 1);

    Preferences::Unload();
    EXPECT_EQ(Preferences::GetInt("int"), -2147483647 - 1);
    EXPECT_EQ(Preferences::GetFloat("whole"), 3);
    EXPECT_EQ(Preferences::GetInt("whole", -1), -1);
    EXPECT_EQ(Preferences::GetFloat("part"), 0.1f);
    EXPECT_EQ(Preferences::GetString("text"), text);
    EXPECT_FALSE(Preferences::Has("late"));
}

TEST_F(PreferencesTest, DamagedFileIsSetAside)
{
    // An object that breaks off, valid JSON that is no object, and an empty file.
    for (const char* damage : {"{\"int\": 1", "[1]", ""}) {
        LogRecorder recorder;
        std::size_t files = Files::List("").size();
        Files::WriteText("preferences.json", damage);
        Preferences::Unload();
        EXPECT_FALSE(Preferences::Has("int"));
        EXPECT_EQ(recorder.Count(LogKind::Warning), 1);

        Preferences::SetInt("int", 2);
        EXPECT_TRUE(Preferences::Flush());
        EXPECT_GT(Files::List("").size(), files);
        Files::Delete("preferences.json");
    }
    EXPECT_EQ(Files::ReadText("damaged_preferences_1.json").content, "{\"int\": 1");
    EXPECT_EQ(Files::ReadText("damaged_preferences_2.json").content, "[1]");
}

TEST_F(FilesTest, ATemporaryFolderIsFoundWhateverTheEnvironmentSays)
{
    const char* given = std::getenv("TMPDIR");
    // The text is copied because setenv may invalidate the pointer that getenv returned.
    const std::string before = given ? given : "";
    setenv("TMPDIR", "/nonexistent", 1);
    Files::UseTemporaryDataFolder();
    given ? setenv("TMPDIR", before.c_str(), 1) : unsetenv("TMPDIR");
    EXPECT_TRUE(Files::WriteText("save", "text"));
}
