#pragma once
#include <charconv>
#include <compare>
#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// What the game does with UTF-8 text, the same on every machine and in every language.
/// Starts, ends and finding of exact text are already in the standard strings.
namespace engine::Strings {

/// Stands for bytes that aren't UTF-8.
constexpr char32_t Unreadable = 0xFFFD;

/// Takes the first code point off a text that isn't empty.
char32_t TakeCodePoint(std::string_view& text);
void Append(std::string& text, char32_t codePoint);
std::string Encode(char32_t codePoint);
std::string Encode(std::u32string_view codePoints);
std::u32string Decode(std::string_view text);
size_t CodePointCount(std::string_view text);
bool IsValid(std::string_view text);
/// The text with U+FFFD in place of what isn't UTF-8.
std::string Sanitize(std::string_view text);

/// Lengths and places in UTF-16 units, as authored texts count them: letters beyond U+FFFF are two.
size_t Utf16Length(std::string_view text);
/// One unit; half a pair, or a place outside the text, reads as U+FFFD.
char32_t Utf16Unit(std::string_view text, size_t index);
/// The first units of a text; a pair that would be cut in half is left out.
std::string Utf16Prefix(std::string_view text, size_t units);

char32_t LowerCase(char32_t codePoint);
std::string LowerCase(std::string_view text);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);
bool ContainsIgnoringCase(std::string_view text, std::string_view part);
/// Order for lists of names: by letters without case, then by code point.
std::strong_ordering CompareNames(std::string_view a, std::string_view b);

bool IsBlank(char32_t codePoint);
std::string Trim(std::string_view text);
/// Empty parts are kept, so an empty text has one part.
std::vector<std::string> Split(std::string_view text, std::string_view separator);
std::string Join(const std::vector<std::string>& parts, std::string_view separator);
std::string Replace(std::string_view text, std::string_view what, std::string_view with);

/// The whole text as a finite number with a point as decimal mark, else none.
std::optional<float> ParseFloat(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);

/// The whole text as a decimal integer that fits, else none.
template<std::integral T = int>
std::optional<T> ParseInt(std::string_view text)
{
    T value{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size())
        return std::nullopt;
    return value;
}

} // namespace engine::Strings
