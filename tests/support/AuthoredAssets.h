/*
 * Collects assets of one class by asking for each YAML file's own path and for each entry under
 * its `$assets`. What isn't found as that class is left out.
 */
#pragma once
#include "engine/data/Asset.h"
#include "engine/system/Files.h"
#include <map>
#include <sstream>

/// What the files below a folder of the content list of a class under `$assets`, by path.
template<class T>
std::map<std::string, T*> AuthoredAssets(std::string_view folder = "")
{
    using namespace engine;
    std::map<std::string, T*> found;
    const auto add = [&found](const std::string& path) {
        if (EngineObject* asset = Assets::Find(path, TypeOf<T>()))
            found[path] = asset->As<T>();
    };
    for (const std::string& path : Assets::Paths()) {
        const std::string file = Assets::FileOf(path);
        if (!path.starts_with(folder) || !file.ends_with(".yaml"))
            continue;
        add(path);
        std::istringstream lines(Files::ReadText(Files::Join(Assets::ContentFolder(), file)).content);
        bool isInList = false;
        // A key in the first column opens or closes the list; comments there leave it as it is. An
        // entry is indented by exactly two spaces: "  red: ..." in props/duck gives
        // "props/duck#red".
        for (std::string line; std::getline(lines, line);)
            if (const size_t indent = line.find_first_not_of(' '); indent == 0 && line[0] != '#')
                isInList = line.starts_with("$assets:");
            else if (isInList && indent == 2)
                add(path + "#" + line.substr(2, line.find(':') - 2));
    }
    return found;
}
