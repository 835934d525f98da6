/*
 * Fills the places of a text pattern and writes single values as text, both through the same
 * visitor. FormatTo hands the pattern to a PatternFiller, which copies plain letters, reads each
 * place and lets an Appender write the argument behind what the text already holds. The ToText
 * overloads go a shorter way: they wrap their value in a FormatArgument and visit it without a
 * format. When filling throws, FormatTo cuts the text back to its old length before passing the
 * exception on.
 */
#include "engine/text/Format.h"
#include "engine/text/Decimal.h"
#include "engine/text/Strings.h"

namespace engine {

namespace {

struct Appender
{
    std::string& text;
    std::string_view format;

    void operator()(std::monostate) const {}
    void operator()(std::string_view value) const { text += value; }
    template<class Number>
    requires std::is_arithmetic_v<Number>
    void operator()(Number value) const { Decimal(value).AppendTo(text, format); }
    // Floats are stored here as doubles and must be narrowed again before printing, or 0.1f would
    // show as 0.10000000149011612.
    void operator()(const FormatArgument::Numbers& numbers) const
    {
        // A box is two vectors.
        const int group = numbers.count == 6 ? 3 : numbers.count;
        // With six numbers the group is 3, so i = 3 closes one bracket and opens the next: (1, 2,
        // 3), (4, 5, 6). With fewer, i stays below the group and only commas are added.
        for (int i = 0; i < numbers.count; ++i) {
            text += i == 0 ? "(" : i % group == 0 ? "), (" : ", ";
            if (numbers.areFloats)
                (*this)(static_cast<float>(numbers.values[i]));
            else
                (*this)(numbers.values[i]);
        }
        text += ')';
    }
};

/// Reads a pattern from left to right and fills its places.
class PatternFiller
{
public:
    PatternFiller(std::string& text, std::string_view pattern, std::span<const FormatArgument> arguments)
        : text(text), pattern(pattern), rest(pattern), arguments(arguments)
    {}

    void Fill()
    {
        while (!rest.empty()) {
            const size_t brace = std::min(rest.find_first_of("{}"), rest.size());
            text += rest.substr(0, brace);
            rest.remove_prefix(brace);
            if (rest.empty())
                return;
            // Doubling is tested before places, so {{0}} gives the letters {0} and reads no
            // argument.
            if (rest.size() > 1 && rest[1] == rest[0]) {
                text += rest[0];
                rest.remove_prefix(2);
            } else if (rest[0] == '{') {
                rest.remove_prefix(1);
                FillPlace();
            } else {
                Fail("a brace that closes nothing");
            }
        }
    }

private:
    void FillPlace()
    {
        const size_t index = TakeNumber();
        int width = 0;
        bool isLeft = false;
        if (Take(',')) {
            SkipBlanks();
            // The minus is taken here because TakeNumber reads an unsigned number and would refuse
            // it.
            isLeft = Take('-');
            width = int(TakeNumber());
        }
        std::string_view format;
        if (Take(':')) {
            // A format runs to the next brace of either kind, so it can't hold braces itself.
            format = rest.substr(0, rest.find_first_of("{}"));
            rest.remove_prefix(format.size());
        }
        if (!Take('}'))
            Fail("a place that isn't closed");
        if (index >= arguments.size())
            Fail("a place without an argument");

        const size_t start = text.size();
        std::visit(Appender{text, format}, arguments[index].Get());
        if (width == 0)
            return;
        // The width counts code points, not bytes: a precomposed é followed by 1 is three bytes
        // but two code points, so {0,5} adds three blanks. A value that is too wide is kept whole.
        const int missing = width - int(Strings::CodePointCount(std::string_view(text).substr(start)));
        if (missing > 0)
            text.insert(isLeft ? text.size() : start, missing, ' ');
    }

    bool Take(char c)
    {
        if (!rest.starts_with(c))
            return false;
        rest.remove_prefix(1);
        return true;
    }

    void SkipBlanks()
    {
        while (Take(' ')) {
        }
    }

    size_t TakeNumber()
    {
        // The bound keeps the later cast of a width to int exact and limits the padding; 10001
        // fails just as missing digits do.
        constexpr size_t Largest = 10'000;
        size_t number = 0;
        auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), number);
        if (error != std::errc() || number > Largest)
            Fail("a place without a proper number");
        rest.remove_prefix(end - rest.data());
        SkipBlanks();
        return number;
    }

    [[noreturn]] void Fail(const char* reason) const
    {
        throw FormatError("\"" + std::string(pattern) + "\" has " + reason);
    }

    std::string& text;
    std::string_view pattern, rest;
    std::span<const FormatArgument> arguments;
};

std::string TextOf(const FormatArgument& argument)
{
    std::string text;
    std::visit(Appender{text, {}}, argument.Get());
    return text;
}

} // namespace

FormatArgument::FormatArgument(const Bounds& bounds)
    : value(Numbers{{bounds.center.x, bounds.center.y, bounds.center.z, bounds.extents.x, bounds.extents.y,
                        bounds.extents.z},
          6})
{}

// None of these types may reach the FormatArgument constructor branch that calls ToText, or the
// two would call each other without end.
std::string ToText(float value) { return TextOf(value); }
std::string ToText(double value) { return TextOf(value); }
std::string ToText(const Vec2& value) { return TextOf(value); }
std::string ToText(const Vec3& value) { return TextOf(value); }
std::string ToText(const Vec4& value) { return TextOf(value); }
std::string ToText(const Vec2Int& value) { return TextOf(value); }
std::string ToText(const Quat& value) { return TextOf(value); }
std::string ToText(const Color& value) { return TextOf(value); }
std::string ToText(const Color32& value) { return TextOf(value); }
std::string ToText(const Rect& value) { return TextOf(value); }
std::string ToText(const Bounds& value) { return TextOf(value); }

void Strings::FormatTo(std::string& text, std::string_view pattern, std::span<const FormatArgument> arguments)
{
    // The pattern and the arguments mustn't look into `text` itself, since growing it can move its
    // letters.
    const size_t start = text.size();
    try {
        PatternFiller(text, pattern, arguments).Fill();
    } catch (...) {
        text.resize(start);
        throw;
    }
}

} // namespace engine
