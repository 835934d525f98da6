/*
 * Fills text patterns, and turns a format error into a logged warning and an empty text, so that a
 * faulty pattern doesn't stop the caller.
 */
#include "game/missions/Wording.h"

namespace game {

std::string FillPlaces(std::string_view pattern, std::span<const FormatArgument> arguments)
{
    try {
        return Strings::Format(pattern, arguments);
    } catch (const FormatError& error) {
        Log::Warning({}, "Text format error: {0}\nError: {1}", pattern, error.what());
        return {};
    }
}

std::string FillPlaces(std::string_view pattern, const std::vector<std::string>& texts)
{
    return FillPlaces(pattern, std::vector<FormatArgument>(texts.begin(), texts.end()));
}

}
