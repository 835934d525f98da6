/*
 * Reads, writes, compares and cuts UTF-8 text without any locale. Nearly everything rests on Take,
 * which removes one code point from the front of a view and reports broken bytes; TakeCodePoint
 * turns such a report into U+FFFD, and the loops run until the view is empty. Append is the way
 * back to bytes, so text that is decoded and encoded again comes out valid. Case is folded by a
 * table, one code point to one code point, and numbers are read by std::from_chars.
 */
#include "engine/text/Strings.h"
#include <cmath>
#include <cstring>

namespace engine::Strings {

namespace {

/// Letters whose small forms lie at a fixed distance; with step 2 capital and small letters alternate.
struct Capitals
{
    char32_t first, last;
    int step, distance;
};

// Must stay sorted and without overlaps, since LowerCase stops at the first range that starts
// beyond its letter. Signs between the ranges, such as U+00D7 between U+00D6 and U+00D8, are left
// out because they have no small form.
constexpr Capitals AllCapitals[] = {{'A', 'Z', 1, 32},
    // Latin
    {0xC0, 0xD6, 1, 32}, {0xD8, 0xDE, 1, 32}, {0x100, 0x12E, 2, 1}, {0x130, 0x130, 1, 'i' - 0x130},
    {0x132, 0x136, 2, 1}, {0x139, 0x147, 2, 1}, {0x14A, 0x176, 2, 1}, {0x178, 0x178, 1, 0xFF - 0x178},
    {0x179, 0x17D, 2, 1}, {0x1CD, 0x1DB, 2, 1}, {0x1DE, 0x1EE, 2, 1}, {0x1F8, 0x21E, 2, 1},
    {0x222, 0x232, 2, 1},
    // Greek
    {0x386, 0x386, 1, 38}, {0x388, 0x38A, 1, 37}, {0x38C, 0x38C, 1, 64}, {0x38E, 0x38F, 1, 63},
    {0x391, 0x3A1, 1, 32}, {0x3A3, 0x3AB, 1, 32},
    // Cyrillic
    {0x400, 0x40F, 1, 80}, {0x410, 0x42F, 1, 32}, {0x460, 0x480, 2, 1}, {0x48A, 0x4BE, 2, 1},
    {0x4C0, 0x4C0, 1, 15}, {0x4C1, 0x4CD, 2, 1}, {0x4D0, 0x52E, 2, 1},
    // Armenian, Latin with more marks, full-width Latin
    {0x531, 0x556, 1, 48}, {0x1E00, 0x1E94, 2, 1}, {0x1E9E, 0x1E9E, 1, 0xDF - 0x1E9E}, {0x1EA0, 0x1EFE, 2, 1},
    {0xFF21, 0xFF3A, 1, 32}};

/// Takes one code point, or as many bytes as can only be the torn start of one.
std::optional<char32_t> Take(std::string_view& text)
{
    // The text mustn't be empty. At least this byte is removed even on failure, which is what lets
    // the callers' loops end.
    const auto lead = static_cast<unsigned char>(text.front());
    text.remove_prefix(1);
    if (lead < 0x80)
        return lead;
    // 0x80 to 0xBF only continue a letter, 0xC0 and 0xC1 could only start long forms, and above
    // 0xF4 lies nothing in Unicode.
    if (lead < 0xC2 || lead > 0xF4)
        return std::nullopt;

    const int followers = lead < 0xE0 ? 1 : lead < 0xF0 ? 2 : 3;
    // The mask keeps the payload of the lead byte: five, four or three bits. For E2 82 AC it
    // leaves 2, then 0x82, then 0x20AC.
    char32_t codePoint = lead & (0x3F >> followers);
    // Narrower limits for the second byte keep out long forms, half pairs and what lies beyond Unicode.
    unsigned char low = lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
    unsigned char high = lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
    for (int i = 0; i < followers; ++i) {
        if (text.empty())
            return std::nullopt;
        // A byte that doesn't fit stays in the text, as it may start the next letter: E2 82 41
        // gives one failure and then A.
        const auto byte = static_cast<unsigned char>(text.front());
        if (byte < low || byte > high)
            return std::nullopt;
        codePoint = codePoint << 6 | (byte & 0x3F);
        text.remove_prefix(1);
        // Only the second byte has narrower limits; later ones may be anything from 0x80 to 0xBF.
        low = 0x80;
        high = 0xBF;
    }
    return codePoint;
}

size_t Utf16Units(char32_t codePoint) { return codePoint > 0xFFFF ? 2 : 1; }

template<class Number>
std::optional<Number> ParseReal(std::string_view text)
{
    Number value{};
    const char* end = text.data() + text.size();
    auto [parsed, error] = std::from_chars(text.data(), end, value);
    // The number must fill the whole text, so trailing blanks or letters give none, and so does an
    // empty text.
    if (parsed != end || error == std::errc::invalid_argument)
        return std::nullopt;
    // from_chars reports too small and too large alike and leaves the value untouched, so the text
    // itself has to tell them apart: 1e-400 gives 0, 1e400 gives none.
    if (error == std::errc::result_out_of_range) {
        // Too small is as good as zero, too large isn't a number we can hold.
        const size_t exponent = text.find_first_of("eE");
        const bool isTiny = exponent == text.npos ? text.find_first_of("123456789") > text.find('.')
                                                  : text.substr(exponent + 1).starts_with('-');
        return isTiny ? std::optional<Number>(0) : std::nullopt;
    }
    // from_chars also accepts inf and nan, which are turned away here.
    return std::isfinite(value) ? std::optional(value) : std::nullopt;
}

} // namespace

// A real U+FFFD in the text and broken bytes look the same in the result; IsValid therefore asks
// Take directly.
char32_t TakeCodePoint(std::string_view& text) { return Take(text).value_or(Unreadable); }

void Append(std::string& text, char32_t codePoint)
{
    // Half pairs and values beyond Unicode have no UTF-8 form.
    if (codePoint > 0x10FFFF || (codePoint >= 0xD800 && codePoint < 0xE000))
        codePoint = Unreadable;
    if (codePoint < 0x80) {
        text += char(codePoint);
        return;
    }
    const int followers = codePoint < 0x800 ? 1 : codePoint < 0x10000 ? 2 : 3;
    // The shift makes the lead mark, 0xC0, 0xE0 or 0xF0 for one, two or three followers. U+20AC
    // has two, so it becomes E0 | 2 = E2, followed by 82 and AC.
    text += char((0xF00 >> (followers + 1) & 0xFF) | codePoint >> 6 * followers);
    for (int i = followers - 1; i >= 0; --i)
        text += char(0x80 | (codePoint >> 6 * i & 0x3F));
}

std::string Encode(char32_t codePoint) { return Encode(std::u32string_view(&codePoint, 1)); }

std::string Encode(std::u32string_view codePoints)
{
    std::string text;
    text.reserve(codePoints.size());
    for (char32_t codePoint : codePoints)
        Append(text, codePoint);
    return text;
}

std::u32string Decode(std::string_view text)
{
    std::u32string codePoints;
    // There are at most as many code points as bytes, so this room is enough.
    codePoints.reserve(text.size());
    while (!text.empty())
        codePoints += TakeCodePoint(text);
    return codePoints;
}

size_t CodePointCount(std::string_view text)
{
    size_t count = 0;
    for (; !text.empty(); ++count)
        TakeCodePoint(text);
    return count;
}

bool IsValid(std::string_view text)
{
    uint64_t letters;
    // The view may start at any address, hence memcpy for the look. Eight ASCII bytes are eight
    // whole letters, so skipping them can't split one.
    while (!text.empty()) {
        // Most text is plain ASCII, which shows for eight letters in one look.
        if (text.size() >= 8 && (std::memcpy(&letters, text.data(), 8), !(letters & 0x8080808080808080)))
            text.remove_prefix(8);
        else if (!Take(text))
            return false;
    }
    return true;
}

std::string Sanitize(std::string_view text)
{
    // Each torn sequence becomes one U+FFFD, not one for each of its bytes.
    return IsValid(text) ? std::string(text) : Encode(Decode(text));
}

size_t Utf16Length(std::string_view text)
{
    size_t units = 0;
    while (!text.empty())
        units += Utf16Units(TakeCodePoint(text));
    return units;
}

// Walks from the start each time, so reading a long text unit by unit gets slow. In a text of a,
// U+1F600 and b, index 1 and 2 are halves of the pair and index 3 is b.
char32_t Utf16Unit(std::string_view text, size_t index)
{
    while (!text.empty()) {
        const char32_t codePoint = TakeCodePoint(text);
        const size_t units = Utf16Units(codePoint);
        if (index < units)
            return units == 1 ? codePoint : Unreadable;
        index -= units;
    }
    return Unreadable;
}

std::string Utf16Prefix(std::string_view text, size_t units)
{
    std::string_view rest = text;
    while (!rest.empty()) {
        // The step is tried on a copy, so a code point that doesn't fit stays in `rest` and out of
        // the prefix. The result is cut from the original bytes, broken ones included.
        std::string_view after = rest;
        const size_t needed = Utf16Units(TakeCodePoint(after));
        if (needed > units)
            break;
        units -= needed;
        rest = after;
    }
    return std::string(text.substr(0, text.size() - rest.size()));
}

char32_t LowerCase(char32_t codePoint)
{
    for (const Capitals& capitals : AllCapitals) {
        if (codePoint < capitals.first)
            break;
        // A step of 2 leaves the small letters between the capitals alone: U+0100 becomes U+0101,
        // which itself stays. Negative distances work too, as the unsigned sum wraps around:
        // U+0178 becomes U+00FF.
        if (codePoint <= capitals.last)
            return (codePoint - capitals.first) % capitals.step == 0 ? codePoint + capitals.distance
                                                                     : codePoint;
    }
    return codePoint;
}

// The byte length can change, as U+1E9E takes three bytes and its small form two, so places in the
// result don't hold for the original.
std::string LowerCase(std::string_view text)
{
    std::string lower;
    lower.reserve(text.size());
    while (!text.empty())
        Append(lower, LowerCase(TakeCodePoint(text)));
    return lower;
}

// Broken bytes fold to U+FFFD, so two texts that differ only in such bytes can count as equal.
bool EqualsIgnoringCase(std::string_view a, std::string_view b) { return LowerCase(a) == LowerCase(b); }

bool ContainsIgnoringCase(std::string_view text, std::string_view part)
{
    // Finding bytes is enough, since in valid UTF-8 a match can't begin inside a letter. An empty
    // part is found in every text.
    return LowerCase(text).find(LowerCase(part)) != std::string::npos;
}

std::strong_ordering CompareNames(std::string_view a, std::string_view b)
{
    std::string_view restOfA = a, restOfB = b;
    while (!restOfA.empty() && !restOfB.empty()) {
        const auto order = LowerCase(TakeCodePoint(restOfA)) <=> LowerCase(TakeCodePoint(restOfB));
        if (order != 0)
            return order;
    }
    // At least one rest is empty here, so comparing byte sizes puts the shorter name first.
    if (!restOfA.empty() || !restOfB.empty())
        return restOfA.size() <=> restOfB.size();
    // Bytes of UTF-8 sort as their code points do.
    return a <=> b;
}

bool IsBlank(char32_t c)
{
    return c == ' ' || (c >= '\t' && c <= '\r') || c == 0x85 || c == 0xA0 || c == 0x1680 ||
        (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F ||
        c == 0x3000;
}

std::string Trim(std::string_view text)
{
    while (!text.empty()) {
        std::string_view rest = text;
        if (!IsBlank(TakeCodePoint(rest)))
            break;
        text = rest;
    }
    // Letters are taken only from the front, so the end is found by noting where the last
    // non-blank one stopped. It stays 0 when all was blank.
    size_t length = 0;
    for (std::string_view rest = text; !rest.empty();)
        if (!IsBlank(TakeCodePoint(rest)))
            length = text.size() - rest.size();
    return std::string(text.substr(0, length));
}

std::vector<std::string> Split(std::string_view text, std::string_view separator)
{
    std::vector<std::string> parts;
    size_t end;
    // An empty separator would be found at place 0 forever, so it leaves the text in one part.
    while (!separator.empty() && (end = text.find(separator)) != text.npos) {
        parts.emplace_back(text.substr(0, end));
        text.remove_prefix(end + separator.size());
    }
    parts.emplace_back(text);
    return parts;
}

std::string Join(const std::vector<std::string>& parts, std::string_view separator)
{
    std::string text;
    for (size_t i = 0; i < parts.size(); ++i) {
        if (i > 0)
            text += separator;
        text += parts[i];
    }
    return text;
}

std::string Replace(std::string_view text, std::string_view what, std::string_view with)
{
    // What was put in isn't searched again: replacing aa by b in aaa gives ba.
    return what.empty() ? std::string(text) : Join(Split(text, what), with);
}

// Read as a float from the start, so the range is that of float: 1e39 gives none here but is a
// number for ParseDouble.
std::optional<float> ParseFloat(std::string_view text) { return ParseReal<float>(text); }
std::optional<double> ParseDouble(std::string_view text) { return ParseReal<double>(text); }

} // namespace engine::Strings
