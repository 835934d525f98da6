/*
 * Checks how values become text, alone through ToText and inside patterns through Strings::Format.
 * The types in pantry stand for those of a game that bring their own text, and the tables pair
 * each value or pattern with the exact result. Bad patterns must throw and leave the target text
 * as it was.
 */
#include "engine/text/Format.h"
#include "engine/text/Strings.h"
#include <gtest/gtest.h>

using namespace engine;

namespace pantry {

// The three types here each give their text in another way: Cake by a member, Jam by a free
// function in its own namespace, and Spice by a specialisation of TextForm.
struct Cake
{
    std::string ToString() const { return "cake"; }
};
struct Jam
{
};
std::string ToText(const Jam&) { return "jam"; }
enum class Spice
{
    Pepper
};

} // namespace pantry

// Has to stand before the first use of TextForm for Spice, or the program would be ill-formed.
template<>
struct engine::TextForm<pantry::Spice>
{
    static std::string Of(pantry::Spice) { return "Pepper"; }
};

TEST(ToText, WritesNumbersAsPeopleDo)
{
    const std::pair<float, const char*> cases[] = {{3, "3"}, {0.5f, "0.5"}, {0.1f, "0.1"}, {100000, "100000"},
        {-2.25f, "-2.25"}, {1e-5f, "0.00001"}, {1.5e-6f, "1.5e-06"}, {1e14f, "100000000000000"},
        {1e20f, "1e+20"}, {-0.0f, "0"}, {16777216, "16777216"},
        {std::numeric_limits<float>::infinity(), "Infinity"}};
    for (auto [value, text] : cases)
        EXPECT_EQ(ToText(value), text);

    // Some 440 values across 60 powers of ten: the text must keep enough digits to give the same
    // float again.
    for (float value = 1.1e-30f; value < 1e30f; value *= 1.37f)
        EXPECT_EQ(Strings::ParseFloat(ToText(value)), value);
    EXPECT_EQ(ToText(0.1), "0.1");
    // The smallest value has no positive counterpart, so it can't be written by negating it first.
    EXPECT_EQ(ToText(std::numeric_limits<int64_t>::min()), "-9223372036854775808");
}

TEST(ToText, KnowsEveryKindOfValue)
{
    const pantry::Cake cake;
    const pantry::Cake* noCake = nullptr;
    // 20000001 would become 20000000 if it went through a float. The quaternion is half a turn
    // about y and shows as angles in degrees. A null pointer gives empty text but keeps its
    // separator in a list.
    const std::pair<std::string, const char*> cases[] = {
        {ToText(true), "True"},
        {ToText("word"), "word"},
        {ToText(Vec3{1, 2.5f, -3}), "(1, 2.5, -3)"},
        {ToText(Vec2Int{20000001, 0}), "(20000001, 0)"},
        {ToText(Quat{0, 1, 0, 0}), "(0, 180, 0)"},
        {ToText(Color{1, 0.5f, 0, 1}), "(1, 0.5, 0, 1)"},
        {ToText(Bounds{{1, 2, 3}, {4, 5, 6}}), "(1, 2, 3), (4, 5, 6)"},
        {ToText(std::vector{1, 2, 3}), "1, 2, 3"},
        {ToText(std::vector{true, false}), "True, False"},
        {ToText(std::vector{pantry::Jam(), pantry::Jam()}), "jam, jam"},
        {ToText(std::vector{&cake, noCake}), "cake, "},
        {ToText(std::optional(pantry::Spice::Pepper)), "Pepper"},
        {ToText(std::shared_ptr<pantry::Cake>()), ""},
    };
    for (auto& [text, expected] : cases)
        EXPECT_EQ(text, expected);
}

TEST(Format, FillsPlaces)
{
    const float big = 1e20f;
    const std::string name = "Quill";
    // Halves round away from zero, judged by the short decimal text: 1.005f lies just below 1.005
    // and still gives 1.01. What rounds to zero loses its minus sign, so -0.001 takes the "+0"
    // section. Digits fill a pattern from the right, which turns 12345 into 123-45. Widths count
    // characters, not bytes: two Chinese ones in a width of 4 get two spaces.
    const struct
    {
        std::string_view pattern;
        FormatArgument value;
        const char* text;
    } cases[] = {
        {"{0}", 2.5f, "2.5"},
        {"{0}", nullptr, ""},
        {"{0:f2}", FormatArgument(), ""},
        {"{0:f2}|{0:F}|{0:f0}|{0:0}", 2.5f, "2.50|2.50|3|3"},
        {"{0:f2}", 0.125f, "0.13"},
        {"{0:f2}", 1.005f, "1.01"},
        {"{0:f1}", 9.96f, "10.0"},
        {"{0:f2}|{0:0.0}|{0:+0;-0}|{0:f3}", -0.001f, "0.00|0.0|+0|-0.001"},
        {"{0:f1}|{0}", big, "100000000000000000000.0|1e+20"},
        {"{0:p1}|{0:P0}|{0:p}", 0.1234f, "12.3%|12%|12.34%"},
        {"{0:p0}|{0:p0}", 1, "100%|100%"},
        {"{0:n0}|{0:n1}|{0:d3}|{0:f1}", 1234567, "1,234,567|1,234,567.0|1234567|1234567.0"},
        {"{0:d3}|{0:000}|{0:00}|{0:d}", -7, "-007|-007|-07|-7"},
        {"{0:0.00}|{0:0.0#}|{0:#.##}|{0:0.00f}|{0:00.0m}", 0.5f, "0.50|0.5|.5|0.50f|00.5m"},
        {"{0:0.0#}|{0:0.#}|{0:#}", 3.14159f, "3.14|3.1|3"},
        {"{0:+0;-0}|{0:0;(0)}|{0:0;}", -3.6f, "-4|(4)|-4"},
        {"{0:+0;-0}|{0:+0;-0;none}", 0, "+0|none"},
        {"{0:+0;-0}", 12, "+12"},
        {"{0:00-00}", 12345, "123-45"},
        {"{0:f1}", Vec3{1, 2.25f, -0.01f}, "(1.0, 2.3, 0.0)"},
        {"{0:f0}", Bounds{{1, 2, 3}, {4, 5, 6}}, "(1, 2, 3), (4, 5, 6)"},
        {"{0:f2}|{0,7}|{0,-7}|{0,3}", name, "Quill|  Quill|Quill  |Quill"},
        {"{0,4}|{0, -4}|", "你好", "  你好|你好  |"},
        {"{0,8:f2}", 3.14159f, "    3.14"},
        {"{0:f2}", true, "True"},
        {"{0:f2}", pantry::Cake(), "cake"},
        {"{{0}} {{{0}}}", 5, "{0} {5}"},
    };
    for (auto& [pattern, value, text] : cases)
        EXPECT_EQ(Strings::Format(pattern, value), text) << pattern;

    // Places may repeat and come in any order, and an argument that no place uses is ignored.
    EXPECT_EQ(Strings::Format("{1} {0} {1}", 1, "two", "spare"), "two 1 two");
    const std::vector<FormatArgument> list = {1, "b"};
    EXPECT_EQ(Strings::Format("{0}{1}", list), "1b");
}

TEST(Format, RefusesBadPatternsAndLeavesTheTextAlone)
{
    // The last pattern is fine for whole numbers and fails only because the value is 1.5.
    for (std::string_view pattern : {"{1}", "{", "}", "{0", "{}", "{x}", "{-1}", "{0:f2", "{0,}", "{0:{0}}",
             "{0:q2}", "{0:f123}", "{0:abc}", "{0,99999999999}", "{0:d2}"})
    {
        std::string text = "old";
        // The good text before the bad place must not be left in the target either.
        EXPECT_THROW(Strings::FormatTo(text, "new " + std::string(pattern), 1.5f), FormatError) << pattern;
        EXPECT_EQ(text, "old") << pattern;
    }
}
