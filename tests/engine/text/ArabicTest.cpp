#include "engine/text/Arabic.h"
#include <gtest/gtest.h>

using namespace engine;

// Letters are written as code points here, since editors reorder them.
TEST(ShapeArabic, JoinsAndOrdersLettersAroundMarkup)
{
    // seen, lam, alef, meem, "salaam": its lam and alef are one form
    const std::string salaam = "\u0633\u0644\u0627\u0645", drawnSalaam = "\uFEE1\uFEFC\uFEB3";
    // beh, yeh, teh, "bayt": no ligature
    const std::string bayt = "\u0628\u064A\u062A", drawnBayt = "\uFE96\uFEF4\uFE91";

    const std::pair<std::string, std::string> cases[] = {
        {"", ""},
        {salaam, drawnSalaam},
        {bayt + " " + salaam, drawnSalaam + " " + drawnBayt},
        {bayt + "!", "!" + drawnBayt},
        {bayt + "\n" + salaam, drawnBayt + "\n" + drawnSalaam},
        {bayt + " (12) OK", "OK (12) " + drawnBayt},
        {"OK (12)!", "OK (12)!"},
        {bayt + " {0:f1} {1}", "{1} {0:f1} " + drawnBayt},
        {bayt + " {0:00}:{1:00}", "{0:00}:{1:00} " + drawnBayt},
        {bayt + " {{0}}", "{{0}} " + drawnBayt},
        {"<color=#FF0000FF>" + bayt + "</color> " + salaam,
            drawnSalaam + " <color=#FF0000FF>" + drawnBayt + "</color>"},
        {"<b>" + bayt + " <i>" + salaam + "</i></b>", "<b><i>" + drawnSalaam + "</i> " + drawnBayt + "</b>"},
        // A tag inside a word doesn't part its letters.
        {"\u0628<b>\u064A</b>\u062A", "\uFE96<b>\uFEF4</b>\uFE91"},
        {"3 < " + bayt, drawnBayt + " > 3"},
    };
    for (auto& [text, drawn] : cases)
        EXPECT_EQ(ShapeArabic(text, true), drawn) << text;
}

TEST(ShapeArabic, TurnsDigitsArabicUnlessTheyAreKept)
{
    EXPECT_EQ(ShapeArabic("\u0628 12 {0:f1}", false), "{0:f1} \u0661\u0662 \uFE8F");
    EXPECT_EQ(ShapeArabic("\u0628 12 {0:f1}", true), "{0:f1} 12 \uFE8F");
}
