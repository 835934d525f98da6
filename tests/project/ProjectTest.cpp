// What must hold for the whole project: its content and the order of its folders.
#include "engine/data/Asset.h"
#include "engine/text/Strings.h"
#include "tests/support/TestGame.h"

using namespace engine;

TEST(Project, EveryAuthoredFileIsRight)
{
    TestGame game;
    LogRecorder quiet;
    const std::vector<std::string> errors = Assets::Check();
    EXPECT_TRUE(errors.empty()) << Strings::Join(errors, "\n");
}

// The application knows the game, the game the framework, the framework the engine, and never the other way
// round.
TEST(Project, IncludesPointDownward)
{
    const std::vector<std::string> layers = {"engine", "framework", "game", "app"};
    int files = 0;
    for (size_t layer = 0; layer < layers.size(); ++layer) {
        const std::string folder = Files::InWorkingFolder(layers[layer]);
        for (const std::string& path : Files::List(folder)) {
            const std::string text = Files::ReadText(Files::Join(folder, path)).content;
            ++files;
            for (size_t above = layer + 1; above < layers.size(); ++above)
                EXPECT_EQ(text.find("#include \"" + layers[above] + "/"), std::string::npos)
                    << layers[layer] << "/" << path;
        }
    }
    EXPECT_GT(files, 100);
}
