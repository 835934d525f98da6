/*
 * Checks how the Strings functions treat text that is broken, cut short or written in several
 * alphabets. Texts are UTF-8 bytes; one test measures them in UTF-16 units, where a code point
 * above U+FFFF counts twice. The calls take values and return values, so the tests share no state
 * and need no order.
 */
#include "engine/text/Strings.h"
#include <gtest/gtest.h>

using namespace engine;

TEST(Strings, ReplacesWhatIsNotUtf8)
{
    // A cut-off but so far valid beginning becomes one U+FFFD as a whole, so E4 BD gives one. ED
    // A0 can't begin anything valid, so each of its bytes gets its own. The literal with FF is
    // split because "\xFFb" would read the b as another hex digit.
    const struct
    {
        std::string_view bytes, clean;
    } cases[] = {
        {"a\xFF"
         "b",
            "a\uFFFDb"},
        {"\xC0\xAF", "\uFFFD\uFFFD"},                     // a slash in too many bytes
        {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"},           // half a pair
        {"\xF4\x90\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD"}, // beyond the last code point
        {"\xE4\xBD"
         "x",
            "\uFFFDx"}, // cut short
        {"\xF0\x9F\x98", "\uFFFD"},
    };
    for (auto [bytes, clean] : cases) {
        EXPECT_FALSE(Strings::IsValid(bytes)) << clean;
        EXPECT_EQ(Strings::Sanitize(bytes), clean);
    }

    // Holds sequences of one to four bytes, the last code point and a real U+FFFD, which is valid
    // input and no sign of damage.
    const std::string good = "a\u00E9\u4F60\U0001F600\U0010FFFF\uFFFD";
    EXPECT_TRUE(Strings::IsValid(good));
    EXPECT_EQ(Strings::Encode(Strings::Decode(good)), good);
    EXPECT_EQ(Strings::CodePointCount(good), 6u);
}

TEST(Strings, CountsAndCutsInUtf16Units)
{
    const std::string text = "a\U0001F600\u4F60";
    EXPECT_EQ(Strings::Utf16Length(text), 4u);

    // Units 1 and 2 are the two halves of the emoji, and unit 4 is past the end; none of them is a
    // character by itself.
    const char32_t units[] = {'a', Strings::Unreadable, Strings::Unreadable, U'\u4F60', Strings::Unreadable};
    // A prefix of 2 units would split the emoji, so it stops after "a"; a length of 5 is more than
    // there is and gives the whole text.
    const std::string prefixes[] = {"", "a", "a", "a\U0001F600", text, text};
    for (size_t i = 0; i < std::size(units); ++i)
        EXPECT_EQ(Strings::Utf16Unit(text, i), units[i]) << i;
    for (size_t i = 0; i < std::size(prefixes); ++i)
        EXPECT_EQ(Strings::Utf16Prefix(text, i), prefixes[i]) << i;
}

TEST(Strings, IgnoresCaseInAllAlphabetsOfTheGame)
{
    // × has no lower case, though it stands among capitals that are 32 below their small letters;
    // adding 32 to it would give ÷.
    EXPECT_EQ(Strings::LowerCase("ÀÖ×ÞĄŁŹŻİŸ ΆΣΩ ЁЖЯ Ａ 你"), "àö×þąłźżiÿ άσω ёжя ａ 你");
    EXPECT_EQ(Strings::LowerCase("àąłž÷άώёжя"), "àąłž÷άώёжя");
    EXPECT_TRUE(Strings::ContainsIgnoringCase("Большой ДОМ", "дом"));
    EXPECT_FALSE(Strings::ContainsIgnoringCase("Большой ДОМ", "дым"));
    EXPECT_TRUE(Strings::EqualsIgnoringCase("iPad", "IPAD"));
}

TEST(Strings, SortsNamesByLettersBeforeCase)
{
    std::vector<std::string> names = {"b", "Öl", "a10", "B", "a", "", "你", "A", "ab", "Z", "a1"};
    std::sort(names.begin(), names.end(), [](auto& a, auto& b) { return Strings::CompareNames(a, b) < 0; });
    // Case decides only between equal letters: "A" comes before "a", yet "a10" before "B". Ö isn't
    // sorted as an O but follows Z.
    EXPECT_EQ(names, (std::vector<std::string>{"", "A", "a", "a1", "a10", "ab", "B", "b", "Z", "Öl", "你"}));
}

TEST(Strings, SplitsJoinsAndTrims)
{
    EXPECT_EQ(Strings::Split("a,,b,", ","), (std::vector<std::string>{"a", "", "b", ""}));
    EXPECT_EQ(Strings::Split("", ","), std::vector<std::string>{""});
    EXPECT_EQ(Strings::Replace("{0} and {0}", "{0}", "you"), "you and you");
    EXPECT_EQ(Strings::Trim("\u3000 \t two words\u00A0\r\n"), "two words");
    EXPECT_EQ(Strings::Trim(" \n "), "");
}

TEST(Strings, ReadsOnlyWholeNumbersWithAPoint)
{
    const struct
    {
        std::string_view text;
        // Empty means refused. Too small a number is still read, as 0, while 1e60 is too large for
        // a float and is refused.
        std::optional<float> number;
    } cases[] = {{"0.1", 0.1f}, {"-3", -3.0f}, {"1e3", 1000.0f}, {"1e-60", 0.0f},
        {"0.000000000000000000000000000000000000000000000000001", 0.0f}, {"", {}}, {"1,5", {}}, {"1.5 ", {}},
        {" 1", {}}, {"1.5f", {}}, {"nan", {}}, {"inf", {}}, {"1e60", {}}, {"-", {}}};
    for (auto [text, number] : cases)
        EXPECT_EQ(Strings::ParseFloat(text), number) << text;

    // The lowest int has no positive counterpart, so reading the digits first and negating
    // afterwards would overflow.
    EXPECT_EQ(Strings::ParseInt("-2147483648"), std::numeric_limits<int>::min());
    for (std::string_view text : {"2147483648", "1.0", "", "12a", " 1"})
        EXPECT_EQ(Strings::ParseInt(text), std::nullopt) << text;
    EXPECT_EQ(Strings::ParseInt<int64_t>("2147483648"), 2147483648);
}
