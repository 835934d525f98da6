// What must hold for the whole project: the order of its folders and the names of its classes.
#include "engine/system/Files.h"
#include <gtest/gtest.h>
#include <sstream>

using namespace engine;

namespace {

/// Calls `visit(path, text)` for each file of code below a folder.
void EachSource(const std::string& folder, const auto& visit)
{
    for (const std::string& path : Files::List(Files::InWorkingFolder(folder)))
        visit(folder + "/" + path, Files::ReadText(Files::InWorkingFolder(folder + "/" + path)).content);
}

/// The class, struct or enumeration that a line defines outside of any other, or nothing.
std::string DefinedIn(const std::string& line)
{
    for (std::string_view keyword : {"class ", "struct ", "enum class "})
        if (line.starts_with(keyword) && !line.ends_with(';') && line.find('(') == std::string::npos) {
            const size_t end = line.find_first_of(" <", keyword.size());
            const bool isSpecialisation = end != std::string::npos && line[end] == '<';
            const std::string name = line.substr(keyword.size(), end - keyword.size());
            return isSpecialisation || name.starts_with('[') ? "" : name;
        }
    return {};
}

}

// The application knows the game, the game the framework, the framework the engine, and never the other way
// round. The same holds among the folders of the framework.
TEST(Project, IncludesPointDownward)
{
    const std::vector<std::string> order = {"engine", "framework/wiring", "framework/values",
        "framework/saves", "framework/languages", "framework/motion", "framework/input", "framework/ui",
        "framework/scene", "framework/platforms", "framework/debug", "game", "app"};
    int files = 0;
    for (size_t place = 0; place < order.size(); ++place)
        EachSource(order[place], [&](const std::string& path, const std::string& text) {
            ++files;
            for (size_t above = place + 1; above < order.size(); ++above)
                EXPECT_EQ(text.find("#include \"" + order[above] + "/"), std::string::npos)
                    << path << " includes " << order[above];
        });
    EXPECT_GT(files, 100);
}

// The linker takes two classes of one name for the same, without a word, and scenes know a class only by its
// name.
TEST(Project, NoTwoClassesHaveOneName)
{
    std::map<std::string, std::string> places;
    for (const std::string layer : {"engine", "framework", "game"})
        EachSource(layer, [&](const std::string& path, const std::string& text) {
            std::istringstream lines(text);
            bool isPrivate = false;
            int number = 0;
            for (std::string line, before; std::getline(lines, line); before = line) {
                ++number;
                isPrivate =
                    line == "namespace {" || (isPrivate && !(line.starts_with('}') && before.empty()));
                const std::string name = DefinedIn(line);
                const bool isDescribed = text.find("DESCRIBE(" + name + ",") != std::string::npos;
                if (name.empty() || (isPrivate && !isDescribed))
                    continue;
                const std::string place = path + ":" + std::to_string(number);
                const auto [first, isNew] = places.emplace(isDescribed ? name : layer + "::" + name, place);
                EXPECT_TRUE(isNew) << name << " is defined in " << first->second << " and in " << place;
            }
        });
    EXPECT_GT(places.size(), 500u);
}

// A block of code that begins with the path of a file is a passage of it, so it compiles and does what the
// page says.
TEST(Project, GuidesQuoteRealCode)
{
    int quotes = 0;
    EachSource("docs", [&](const std::string& page, const std::string& text) {
        const std::string opening = "```cpp\n// ";
        for (size_t at = text.find(opening); at != text.npos; at = text.find(opening, at + 1)) {
            const size_t path = at + opening.size(), code = text.find('\n', path) + 1;
            const std::string file = text.substr(path, code - path - 1);
            const std::string quote = text.substr(code, text.find("```", code) - code);
            EXPECT_NE(Files::ReadText(Files::InWorkingFolder(file)).content.find(quote), text.npos)
                << page << " quotes " << file << " otherwise than it is";
            ++quotes;
        }
    });
    EXPECT_GT(quotes, 0);
}
