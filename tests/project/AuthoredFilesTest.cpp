// Stands before all other tests of the project, as those say little while a file is wrong.
#include "engine/data/Asset.h"
#include "engine/text/Strings.h"
#include "tests/support/TestGame.h"

using namespace engine;

TEST(AuthoredFiles, AreAllRight)
{
    const LogRecorder quiet;
    TestGame game;
    const std::vector<std::string> errors = Assets::Check();
    EXPECT_TRUE(errors.empty()) << Strings::Join(errors, "\n");
}

// A scene may begin with any of them.
TEST(AuthoredFiles, AreAllRightWhicheverIsReadFirst)
{
    LogRecorder log;
    TestGame game;
    if (!Assets::Check().empty())
        GTEST_SKIP() << "what is wrong in any order is told above, once";
    log.Clear();
    const std::string folder = Assets::ContentFolder();
    for (const std::string& path : Assets::Paths()) {
        if (!Assets::FileOf(path).ends_with(".yaml"))
            continue;
        Assets::ContentFolder(folder);
        Assets::Find(path, TypeOf<Asset>());
        for (const LogLine& line : log.Lines())
            EXPECT_NE(line.kind, LogKind::Error) << "with " << path << " first: " << line.message;
        log.Clear();
    }
}
