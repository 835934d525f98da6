/*
 * Turns condition strings into a field name, its numbers and the kind of comparison. This happens
 * on the first request, and the results are kept for later ones.
 */
#include "framework/scene/authoring/VisibleByMultiProperties.h"
#include "framework/Framework.h"

namespace framework {

static std::optional<VisibleByMultiProperties::PropertyVisibility> ParseVisibility(const std::string& text)
{
    const size_t equal = text.find("==");
    const bool isEqual = equal != text.npos && equal > 0;
    const size_t place = isEqual ? equal : text.find("!=");
    if (place == text.npos || place == 0)
        Log::Warning({}, "Failed to find operator (==, !=) in propertyVisibilityString: {0}", text);
    if (place == text.npos)
        return {};
    VisibleByMultiProperties::PropertyVisibility visibility{text.substr(0, place), {}, isEqual};
    // Both operators are two characters long. In "mode==1,2" the operator is at 4, so the name is
    // "mode" and the numbers are read from 6 on.
    for (const std::string& part : Strings::Split(text.substr(place + 2), ","))
        if (const auto value = Strings::ParseFloat(Strings::Trim(part)))
            visibility.values.push_back(*value);
        else
            Log::Warning({}, "{0} is no number in propertyVisibilityString: {1}", part, text);
    return visibility;
}

const std::vector<VisibleByMultiProperties::PropertyVisibility>&
VisibleByMultiProperties::PropertyVisibilities()
{
    if (parsed.size() == propertyVisibilityStrings.size())
        return parsed;
    // Emptied first, or a second parse would append to the old results. References returned
    // earlier see the new contents.
    parsed.clear();
    for (const std::string& text : propertyVisibilityStrings)
        if (auto visibility = ParseVisibility(text))
            parsed.push_back(std::move(*visibility));
    return parsed;
}

}
