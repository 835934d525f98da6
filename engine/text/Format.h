#pragma once
#include "engine/text/ToText.h"
#include <array>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <variant>

namespace engine {

/// A pattern that can't be filled: a missing argument, a bad brace or an unknown number format.
class FormatError : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

/// One value for a place in a pattern: none, a number, a vector of numbers or a text.
/// Texts are only looked at, unless they are given away, so they must outlive a stored argument.
class FormatArgument
{
public:
    struct Numbers
    {
        std::array<double, 6> values{};
        int count = 0;
        bool areFloats = true;
    };
    using Value = std::variant<std::monostate, int64_t, uint64_t, float, double, Numbers, std::string_view,
        std::string>;

    FormatArgument() = default;
    FormatArgument(std::nullptr_t) {}
    FormatArgument(std::string&& text) : value(std::move(text)) {}
    FormatArgument(const Vec2& v) : value(Numbers{{v.x, v.y}, 2}) {}
    FormatArgument(const Vec3& v) : value(Numbers{{v.x, v.y, v.z}, 3}) {}
    FormatArgument(const Vec4& v) : value(Numbers{{v.x, v.y, v.z, v.w}, 4}) {}
    FormatArgument(const Vec2Int& v) : value(Numbers{{double(v.x), double(v.y)}, 2, false}) {}
    FormatArgument(const Quat& q) : FormatArgument(q.Eulers()) {}
    FormatArgument(const Color& c) : value(Numbers{{c.r, c.g, c.b, c.a}, 4}) {}
    FormatArgument(const Color32& c) : value(Numbers{{double(c.r), double(c.g), double(c.b), double(c.a)}, 4})
    {}
    FormatArgument(const Rect& r) : value(Numbers{{r.x, r.y, r.width, r.height}, 4}) {}
    FormatArgument(const Bounds& bounds);

    template<class T>
    FormatArgument(const T& given)
    {
        if constexpr (std::same_as<T, bool>)
            value = std::string_view(given ? "True" : "False");
        else if constexpr (Integer<T> && std::is_signed_v<T>)
            value = int64_t(given);
        else if constexpr (Integer<T>)
            value = uint64_t(given);
        else if constexpr (std::floating_point<T>)
            value = given;
        else if constexpr (!HasToString<T> && std::convertible_to<const T&, std::string_view>)
            SetText(given);
        else
            value = ToText(given);
    }
    template<class T>
    FormatArgument(const std::optional<T>& given)
    {
        if (given)
            *this = FormatArgument(*given);
    }

    const Value& Get() const { return value; }

private:
    void SetText(std::string_view text) { value = text; }
    void SetText(const char* text)
    {
        if (text)
            value = std::string_view(text);
    }

    Value value;
};

namespace Strings {

/// Fills the places of a pattern, {0}, {1,8} or {0:f2}, and adds the result to a text. Braces are doubled to
/// stand for themselves. On a FormatError the text is as it was. Nothing is allocated once the text has room.
void FormatTo(std::string& text, std::string_view pattern, std::span<const FormatArgument> arguments);

template<class... T>
void FormatTo(std::string& text, std::string_view pattern, const T&... arguments)
{
    using List = std::span<const FormatArgument>;
    if constexpr (sizeof...(T) == 1 && (std::convertible_to<const T&, List> && ...))
        FormatTo(text, pattern, List(arguments...));
    else
        FormatTo(text, pattern, List(std::array<FormatArgument, sizeof...(T)>{FormatArgument(arguments)...}));
}

template<class... T>
std::string Format(std::string_view pattern, const T&... arguments)
{
    std::string text;
    FormatTo(text, pattern, arguments...);
    return text;
}

} // namespace Strings
} // namespace engine
