#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class EngineObject;

/// Tells by which lines of the content an object or component came to be. It is kept only for developers who
/// ask for it from the start.
class Origins
{
public:
    static inline bool areKept = false;

    /// "content/props/small/apple/0_apple.yaml:3": the file that had the last word comes first, the templates
    /// behind it follow. Empty for what code made.
    static std::vector<std::string> Of(const EngineObject& thing);

    // For those who read files and copy objects.
    static void Note(const EngineObject& thing, std::string_view file, int line);
    static void Copy(const EngineObject& from, const EngineObject& to);
};

}
