/*
 * Keeps, by the key of an object or component, the file lines that shaped it, and turns them into
 * short places on demand. Note appends a line, Copy gives the target the source's list, and Of
 * reads a list backwards. While areKept is false nothing is recorded, so Of finds nothing.
 */
#include "engine/data/Origins.h"
#include "engine/data/Asset.h"
#include "engine/system/Reset.h"
#include <set>
#include <unordered_map>

namespace engine {

namespace {

struct Line
{
    // Points into the set below, whose elements never move, so a path is stored once however many
    // lines name it.
    const std::string* file;
    int number;
};
std::set<std::string, std::less<>> files;
std::unordered_map<uint32_t, std::vector<Line>> linesOf; ///< By the thing's key, the oldest first.
ResetAtStart reset{[] {
    Origins::areKept = false;
    linesOf.clear();
}};

}

void Origins::Note(const EngineObject& thing, std::string_view file, int line)
{
    if (areKept && line > 0)
        linesOf[thing.Key()].push_back({&*files.emplace(file).first, line});
}

void Origins::Copy(const EngineObject& from, const EngineObject& to)
{
    if (!areKept)
        return;
    // Replaces what the target had; lines noted after the copy go behind these and so come first
    // in Of.
    if (const auto known = linesOf.find(from.Key()); known != linesOf.end())
        linesOf[to.Key()] = std::vector(known->second);
}

std::vector<std::string> Origins::Of(const EngineObject& thing)
{
    std::vector<std::string> places;
    const auto known = linesOf.find(thing.Key());
    if (known == linesOf.end())
        return places;
    const std::string content = Assets::ContentFolder();
    // For a content folder "/game/content" this is "/game/", so paths begin with "content/".
    // Without a slash npos + 1 is 0 and paths stay whole.
    const std::string above = content.substr(0, content.rfind('/') + 1);
    for (size_t i = known->second.size(); i-- > 0;) {
        const auto& [file, number] = known->second[i];
        const std::string_view path =
            file->starts_with(above) ? std::string_view(*file).substr(above.size()) : *file;
        places.push_back(std::string(path) + ":" + std::to_string(number));
    }
    return places;
}

}
