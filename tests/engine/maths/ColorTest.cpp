/*
 * Checks the conversion between Color and Hsv and the reading and writing of web colours. Known
 * pairs pin down the edge cases, and seeded random colours go to Hsv and back.
 */
#include "engine/maths/Color.h"
#include "engine/maths/Random.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

TEST(Color, goesThroughHsvAndBack)
{
    // Hue counts in whole turns and wraps both ways: -2/3 is the same as 1/3, green. A value of 4
    // is cut to 1 unless the second argument allows brighter colours.
    struct
    {
        Hsv hsv;
        Color color;
    } cases[] = {
        {{0, 1, 1}, Color::Red},
        {{1, 1, 1}, Color::Red},
        {{1 / 6.0f, 1, 1}, Color::Yellow},
        {{-2 / 3.0f, 1, 1}, Color::Green},
        {{5 / 3.0f, 1, 0.5f}, {0, 0, 0.5f, 1}},
        {{0.3f, 0, 0.5f}, Color::Gray},
        {{0, 0.5f, 4}, {1, 1, 1, 1}},
    };
    for (const auto& [hsv, color] : cases)
        EXPECT_TRUE(FromHsv(hsv) == color) << hsv.h;
    EXPECT_TRUE(FromHsv({0, 0.5f, 4}, true) == (Color{4, 2, 2, 1}));

    RandomGenerator random(4);
    for (int i = 0; i < 200; ++i) {
        // Red reaches up to 2, so the way back needs the true.
        const Color color{random.Value() * 2, random.Value(), random.Value(), 1};
        const Color back = FromHsv(ToHsv(color), true);
        for (int channel = 0; channel < 4; ++channel)
            EXPECT_NEAR(back[channel], color[channel], 1e-5f);
    }
}

TEST(Color, readsAndWritesWebColors)
{
    // Short forms double each digit, and a missing opacity becomes FF.
    struct
    {
        const char* text;
        const char* written;
    } cases[] = {{"#f80", "FF8800FF"}, {"#F808", "FF880088"}, {"#d8543f", "D8543FFF"},
        {"#D8543f01", "D8543F01"}, {"Orange", "FFA500FF"}, {"green", "008000FF"}, {"lime", "00FF00FF"},
        {"grey", "808080FF"}};
    for (const auto& [text, written] : cases) {
        Color color;
        EXPECT_TRUE(ParseWebColor(text, color)) << text;
        EXPECT_EQ(WebColor(color), written);
    }
    for (const char* text :
        {"", "#", "#12", "#12345", "#1234567", "#123456789", "#12g", "#-12345", "ff8800", "ora"})
    {
        Color color = Color::Cyan;
        EXPECT_FALSE(ParseWebColor(text, color)) << text;
        EXPECT_TRUE(color == Color::Cyan) << text;
    }
    // Channels are held to 0 and 1, not-a-number counts as 0, and 0.5 * 255 rounds up to 128, or
    // 80.
    EXPECT_EQ(WebColor({-1, 7, std::nanf(""), 0.5f}), "00FF0080");
}

} // namespace
