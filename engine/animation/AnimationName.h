#pragma once
#include "engine/types/Value.h"

namespace engine {

/// The name of a parameter or state, looked up once: making one from a text costs a search, comparing two
/// costs nothing. Texts turn into names by themselves where an animator wants one.
class AnimationName
{
public:
    AnimationName(std::string_view text);
    AnimationName(const std::string& text) : AnimationName(std::string_view(text)) {}
    AnimationName(const char* text) : AnimationName(std::string_view(text)) {}

    const std::string& Text() const { return *text; }
    bool operator==(const AnimationName&) const = default;

private:
    const std::string* text;
};

template<>
struct StorableOf<AnimationName>
{
    using Type = std::string;
};

}
