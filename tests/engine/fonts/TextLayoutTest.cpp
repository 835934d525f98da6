/*
 * Lays out short texts in a given rectangle and checks where lines start, how many characters are
 * visible, and which glyphs are drawn where and in what colour. Nearly everything goes through
 * Lay, which puts in the font and runs one Update. The expected numbers follow from the measures
 * noted at RoundFont, so another font would change them. Positions in a text count UTF-16 units,
 * tags included, while glyphs are counted by their vertices. Later tests cover writing from right
 * to left, Chinese line breaks and the glyph atlas that layouts share.
 */
#include "engine/fonts/TextLayout.h"
#include "engine/fonts/GlyphAtlas.h"
#include "engine/fonts/TextShaper.h"
#include "engine/text/Arabic.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

/// A font of the game, whose "0" is 0.578 of the font size wide and whose lines are 1.115 high.
Font* RoundFont()
{
    EngineObject* font = Assets::Find("fonts/QuillmoorRound-Bold", TypeOf<Font>());
    return font ? font->As<Font>() : nullptr;
}

// Takes the settings by value to put in the font, so the caller's own settings stay without one.
TextLayout Lay(TextSettings settings, Vec2 rectangle, float scale = 1)
{
    settings.font = RoundFont();
    TextLayout layout;
    layout.Update(settings, rectangle, scale);
    return layout;
}

// A glyph is two triangles of three vertices, and blanks and applied tags have none. The copy lets
// a temporary or const layout be passed.
size_t Glyphs(TextLayout layout) { return layout.Vertices().size() / 6; }

std::string Repeat(std::string_view text, int count)
{
    std::string all;
    while (count-- > 0)
        all += text;
    return all;
}

}

// At size 50 a "0" is 0.578 * 50 = 28.9 wide, so 600 holds 20 of them (578) but not 21 (606.9).
// The scale must not move a break by rounding.
TEST(TextLayout, BreaksAlikeAtEveryScale)
{
    struct
    {
        std::string text;
        // Takes in tags and line ends: "<b>0</b>\n<i>0" is 8 + 1 + 4 = 13, and its second line
        // starts at 9. A \r\n is one break but two characters.
        int visible;
        std::vector<int> starts;
    } cases[] = {
        {"", 0, {0}},
        {Repeat("0", 20), 20, {0}},
        {Repeat("0", 21), 21, {0, 20}},
        {Repeat("0", 20) + "   0", 24, {0, 23}},     // blanks hang over the edge
        {"0000 " + Repeat("0", 18), 23, {0, 5}},     // a word stays whole where it can
        {"0000 " + Repeat("0", 21), 26, {0, 5, 25}}, // and is cut where it can't
        {"0\n\n0\r0\r\n0", 9, {0, 2, 3, 5, 8}},
        {"\xF0\x9F\x98\x80\n0", 4, {0, 3}}, // beyond U+FFFF a letter is two units
        {"<b>0</b>\n<i>0", 13, {0, 9}},
    };
    for (const auto& [text, visible, starts] : cases)
        for (float scale : {0.5f, 1.0f, 2.0f}) {
            SCOPED_TRACE(text);
            const TextLayout layout = Lay({.text = text, .size = 50}, {600, 1200}, scale);
            EXPECT_EQ(layout.VisibleCharacters(), visible);
            EXPECT_EQ(layout.LineStarts(), starts);
        }
}

// At size 50 a line is 55.75 high, so 21 lines take 1170.75 of the 1200 and 22 would take 1226.5.
// At 48 all 22 take 1177.4, while at 49 they take 1202, just too much. The 42 visible characters
// are 21 zeros with their line ends.
TEST(TextLayout, CutsWhatIsTooLowAndFindsTheSizeThatFits)
{
    const std::string text = Repeat("0\n", 21) + "0"; // 22 lines; 21 fit at size 50, all at 48
    TextSettings settings{.text = text, .size = 50};
    EXPECT_EQ(Lay(settings, {600, 1200}).VisibleCharacters(), 42);
    EXPECT_EQ(Glyphs(Lay(settings, {600, 1200})), 21u);
    settings.verticalOverflow = VerticalOverflow::Overflow;
    EXPECT_EQ(Lay(settings, {600, 1200}).VisibleCharacters(), 43);

    settings.verticalOverflow = VerticalOverflow::Truncate;
    settings.bestFit = true;
    settings.maxSize = 50;
    for (float scale : {0.5f, 2.0f}) {
        const TextLayout fitted = Lay(settings, {600, 1200}, scale);
        EXPECT_EQ(fitted.FontSize(), 48);
        EXPECT_EQ(fitted.VisibleCharacters(), 43);
    }
    // The smallest size wins over fitting, although 22 lines at 49 are too high.
    settings.minSize = 49;
    EXPECT_EQ(Lay(settings, {600, 1200}).FontSize(), 49);
    settings.horizontalOverflow = HorizontalOverflow::Overflow; // A long line must lie inside all the same.
    settings.text = "0000000000";
    settings.minSize = 1;
    // Ten zeros are 5.78 times the size wide: 98.3 at 17, but 104 at 18. minSize had to go back to
    // 1 for the search to get below 49.
    EXPECT_EQ(Lay(settings, {100, 1200}).FontSize(), 17);
}

// The measured width is given back as the rectangle without any slack, so a rounding error would
// show as an extra line or a lost character.
TEST(TextLayout, FitsIntoItsOwnMeasure)
{
    for (const char* text : {"Sleepy man", "two words\nand a line", "trailing blank  "}) {
        TextSettings settings{.text = text, .size = 33};
        const TextLayout free = Lay(settings, {10000, 0});
        const TextLayout fitted = Lay(settings, {free.PreferredWidth(), free.PreferredHeight()});
        EXPECT_EQ(fitted.LineStarts().size(), free.LineStarts().size()) << text;
        EXPECT_EQ(fitted.VisibleCharacters(), int(strlen(text)));
    }
    // Both words together are wider than 300, so there are two lines of 111.5. The rectangle's
    // height of 0 doesn't lower the preferred height.
    EXPECT_NEAR(Lay({.text = "0000 0000", .size = 100}, {300, 0}).PreferredHeight(), 223, 0.1f);
}

TEST(TextLayout, ReadsTagsAndShowsWhatIsNone)
{
    // The count shows whether a tag was applied or printed. In "<b>a</i></b>" the stray </i> is
    // shown, which makes 1 + 4 = 5, and "<size=0>a" is shown whole as 9.
    const std::pair<const char*, size_t> cases[] = {
        {"ten letter", 9}, {"<b>a</b><i>b</i><size=20>c</size><color=#ff0000>d</color>", 4},
        {"<color=red>ab<b>c", 3}, // unclosed tags hold to the end
        {"<color=re", 9},         // what a typewriter has written so far
        {"ab</b>", 6}, {"<b>a</i></b>", 5}, {"<size=0>a", 9}, {"<color=nocolour>a", 17}, {"1 < 2 > 0", 5},
        {"bad \xC3( \xFF!", 7}, // each unreadable byte shows as one sign
        {"\xEE\x84\xA3", 1},    // a letter that no font has shows as a box
    };
    // The rectangle has no height, so without Overflow the line would be cut.
    for (auto [text, glyphs] : cases)
        EXPECT_EQ(
            Glyphs(Lay({.text = text, .verticalOverflow = VerticalOverflow::Overflow}, {9999, 0})), glyphs)
            << text;

    // Vertices 0, 6 and 12 begin the glyphs a, b and c. A tag replaces the colour, but its alpha
    // is multiplied by that of the settings: 0x80 of 255 times 0.5 gives 64. After the closing tag
    // c has the first colour again.
    TextLayout layout = Lay({.text = "a<color=#ff000080>b</color>c", .color = {0, 0, 1, 0.5f}}, {600, 100});
    EXPECT_EQ(layout.Vertices()[0].color, Color32(0, 0, 255, 128));
    EXPECT_EQ(layout.Vertices()[6].color, Color32(255, 0, 0, 64));
    EXPECT_EQ(layout.Vertices()[12].color, Color32(0, 0, 255, 128));
    EXPECT_EQ(Glyphs(Lay({.text = "<b>a", .richText = false}, {600, 100})), 4u);
}

TEST(TextLayout, AlignsToNineAnchors)
{
    for (int anchor = 0; anchor < 9; ++anchor) {
        TextLayout layout = Lay({.text = "HH\nH", .size = 20, .alignment = TextAnchor(anchor)}, {400, 300});
        Vec2 min{999, 999}, max;
        for (const TextVertex& vertex : layout.Vertices()) {
            min = Min(min, vertex.position);
            max = Max(max, vertex.position);
        }
        const Vec2 center = (min + max) / 2;
        // The middle of the drawn text must fall into the matching third of the rectangle. y
        // points upwards while anchors count rows from the top, hence the 2 - below. A middle of
        // (200, 150) gives column 1 and row 1, which is anchor 4.
        EXPECT_EQ(int(center.x / 400 * 3), anchor % 3);
        EXPECT_EQ(2 - int(center.y / 300 * 3), anchor / 3);
    }
}

TEST(TextLayout, RunsFromRightToLeftWhereTheWritingDoes)
{
    // Typed letters are put in order here: the first one stands at the right.
    TextLayout typed = Lay({.text = "\u05D0\u05D1\u05D2 12"}, {600, 100});
    const auto& vertices = typed.Vertices();
    ASSERT_EQ(vertices.size(), 5u * 6);
    // Glyphs stay in the order of the text: three letters, then 1 and 2, with none for the blank.
    // The letters run leftwards and the number stands to their left, but its digits still run
    // rightwards.
    EXPECT_GT(vertices[0].position.x, vertices[6].position.x);
    EXPECT_GT(vertices[12].position.x, vertices[24].position.x);
    EXPECT_LT(vertices[18].position.x, vertices[24].position.x);

    // Localized texts come in drawing order, with their first word at the end.
    const std::string arranged =
        ShapeArabic("\u0628\u064A\u062A \u0628\u0627\u0628 \u0628\u0646\u062A", false);
    TextLayout whole = Lay({.text = arranged, .size = 30}, {600, 200});
    // This text is arranged already, so it must not be turned round a second time: its first glyph
    // is the leftmost.
    EXPECT_EQ(whole.LineStarts(), std::vector<int>{0});
    EXPECT_LT(whole.Vertices().front().position.x, whole.Vertices().back().position.x);
    // Too narrow for three words. As the first word stands at the end, the upper line takes the
    // last 8 of the 11 characters, from 3 on, and the lower one starts at 0. A height of 40 holds
    // one line of 33.5, so 8 characters remain visible.
    const float width = whole.PreferredWidth() * 0.8f;
    const TextLayout wrapped = Lay({.text = arranged, .size = 30}, {width, 200});
    EXPECT_EQ(wrapped.LineStarts(), (std::vector<int>{3, 0}));
    EXPECT_EQ(wrapped.VisibleCharacters(), 11);
    EXPECT_EQ(Lay({.text = arranged, .size = 30}, {width, 40}).VisibleCharacters(), 8);
}

// A stop keeps to the letter before it and an opening bracket to the one after it. Twelve letters
// fit on a line here, so of 13 the last would stand alone, and the break moves from 12 to 11. With
// 14, two are left over and the break stays at 12.
TEST(TextLayout, WrapsChineseBetweenLettersButNotBeforeAStop)
{
    EXPECT_TRUE(MayBreakBetween(U'\u4ED6', U'\u7684'));
    EXPECT_TRUE(MayBreakBetween(U'\u3002', U'\u4ED6'));
    EXPECT_FALSE(MayBreakBetween(U'\u4ED6', U'\u3002'));
    EXPECT_FALSE(MayBreakBetween(U'\u300C', U'\u4ED6'));
    // Nor within a word that a joiner holds together.
    EXPECT_FALSE(MayBreakBetween(U'\u4ED6', U'\u2060'));
    EXPECT_FALSE(MayBreakBetween(U'\u2060', U'\u7684'));
    EXPECT_FALSE(MayBreakBetween(U'a', U'b'));
    // A name in a colour stays whole.
    const std::string ten = Repeat("\u4ED6", 10);
    // A break after twelve letters would split the name, so the line ends after ten. The second
    // line starts at the opening tag, not at the letter behind it.
    EXPECT_EQ(Lay({.text = ten + "<color=#FF0000>\u4ED6\u4ED6\u4ED6\u4ED6</color>", .size = 50}, {600, 1200})
                  .LineStarts(),
        (std::vector<int>{0, 10}));
    // None is left alone on the last line, with its stop or without.
    for (const auto& [text, start] : {std::pair{Repeat("\u4ED6", 13), 11},
             {Repeat("\u4ED6", 13) + "\u3002", 11}, {Repeat("\u4ED6", 14), 12}})
        EXPECT_EQ(Lay({.text = text, .size = 50}, {600, 1200}).LineStarts(), (std::vector<int>{0, start}));
}

TEST(TextLayout, LeavesNoShortWordAloneOnTheLastLine)
{
    const auto lastLine = [](const std::string& text) {
        // One less than the whole text needs, which forces a second line. at(1) throws if there is
        // none, and the start can serve as a byte index because these texts are ASCII.
        const float width = Lay({.text = text, .size = 30}, {9999, 100}).PreferredWidth() - 1;
        return text.substr(Lay({.text = text, .size = 30}, {width, 100}).LineStarts().at(1));
    };
    // Breaking as late as possible would leave "in" alone, so "gives" is taken down with it.
    // "surrenders" is long enough to stand by itself.
    EXPECT_EQ(lastLine("Hit the slug with what he holds until it gives in"), "gives in");
    EXPECT_EQ(lastLine("Hit the slug with what he holds until it surrenders"), "surrenders");
    EXPECT_EQ(lastLine("Unquestionably incomprehensible it"), "it") << "the first line would be short";
}

TEST(TextLayout, IsDrawnAnewOnlyWhenSomethingChanges)
{
    TextSettings settings{.text = "Zzz", .size = 20};
    TextLayout layout = Lay(settings, {600, 100});
    // Lay filled in the font on its own copy. Without this line the next Update would get
    // different settings and the version could change.
    settings.font = RoundFont();
    const uint32_t version = layout.Version();
    const uint32_t pixels = GlyphAtlas::Version();
    layout.Update(settings, {600, 100}, 1);
    EXPECT_EQ(layout.Version(), version);
    EXPECT_EQ(GlyphAtlas::Version(), pixels);
    settings.text = "zzZ";
    layout.Update(settings, {600, 100}, 1);
    EXPECT_NE(layout.Version(), version);

    // After the atlas was cleared the glyphs are put in again.
    const uint32_t drawn = layout.Version();
    GlyphAtlas::Clear();
    // No Update comes between: the layout has to notice by itself that the atlas was cleared.
    EXPECT_NE(layout.Version(), drawn);
    // Vertices 0 and 2 are opposite corners of the first glyph. They are fetched after the
    // clearing, as the glyph may lie elsewhere in the atlas now. Counting pixels above half
    // coverage proves that the glyph itself was drawn again, not just its place assigned.
    const TextVertex& corner = layout.Vertices()[0];
    const TextVertex& opposite = layout.Vertices()[2];
    int covered = 0;
    for (int y = int(corner.uv.y * GlyphAtlas::Height); y < int(opposite.uv.y * GlyphAtlas::Height); ++y)
        for (int x = int(corner.uv.x * GlyphAtlas::Width); x < int(opposite.uv.x * GlyphAtlas::Width); ++x)
            covered += GlyphAtlas::Pixels()[y * GlyphAtlas::Width + x] > 128;
    EXPECT_GT(covered, 10);
}

TEST(TextLayout, HugeMeasuresDoNotOverflow)
{
    // The width is close to the largest float, about 3.4e38, so doubling it on the way to the
    // middle would give infinity. Beside 1.5e38 the glyph's own width is lost in rounding.
    TextLayout far = Lay({.text = "0", .alignment = TextAnchor::MiddleCenter}, {3e38f, 100});
    ASSERT_EQ(far.Vertices().size(), 6u);
    EXPECT_FLOAT_EQ(far.Vertices()[0].position.x, 1.5e38f);
    const auto fitted = [](int maxSize) {
        return Lay({.text = "0", .bestFit = true, .maxSize = maxSize}, {600, 100}).FontSize();
    };
    // The height of 100 allows a size of about 89, far below both limits, so the results must
    // agree. A search that adds its bounds before halving them would overflow at the largest int.
    EXPECT_EQ(fitted(std::numeric_limits<int>::max()), fitted(1000));
}
