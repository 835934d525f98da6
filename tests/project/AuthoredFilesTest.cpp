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
