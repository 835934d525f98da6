/*
 * Cuts a text at its line breaks into paragraphs and those into words, and has the font files turn
 * each word into glyphs. `Shape` reads the letters first, then takes each paragraph in turn: its
 * directions, if it may hold right-to-left letters, and after them its words, since the direction
 * decides where words are cut and how they are shaped. A letter notes only where its glyphs begin;
 * they end where those of the next letter begin, so glyphs must be added in text order and no
 * letter may be passed over.
 */
#include "engine/fonts/TextShaper.h"
#include "engine/text/Strings.h"
#include <fribidi.h>

namespace engine {

namespace {

constexpr int spacesPerTab = 4;
constexpr char32_t wordJoiner = 0x2060; ///< Keeps two Chinese characters on one line.

/// Chinese characters, kana and full-width signs: a line may end at each of them.
bool IsEastAsian(char32_t c)
{
    return c >= 0x2E80 &&
        ((c < 0xA4D0) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFE30 && c < 0xFE50) ||
            (c >= 0xFF00 && c < 0xFFF0) || (c >= 0x20000 && c < 0x40000));
}

/// Signs that belong to the letter before them.
bool IsAttached(char32_t c)
{
    return (c >= 0x300 && c < 0x370) || c == 0x3099 || c == 0x309A || (c >= 0xFE00 && c < 0xFE10) ||
        c == 0x200D || c == wordJoiner || (c >= 0xE0100 && c < 0xE01F0);
}

// Signs that may not begin a line. Small kana, the long-vowel mark and the ellipsis are among
// them, though they close nothing.
bool IsClosing(char32_t c)
{
    static constexpr std::u32string_view closing =
        U"!),.:;?]}%"
        U"\u00BB\u2019\u201D\u2026\u2030\u3001\u3002\u3005\u3009\u300B\u300D\u300F\u3011\u3015\u3017"
        U"\u3019\u301B\u301E\u301F\u3041\u3043\u3045\u3047\u3049\u3063\u3083\u3085\u3087\u30A1\u30A3\u30A5"
        U"\u30A7"
        U"\u30A9\u30C3\u30E3\u30E5\u30E7\u30FB\u30FC\uFF01\uFF05\uFF09\uFF0C\uFF0E\uFF1A\uFF1B\uFF1F\uFF3D"
        U"\uFF5D"
        U"\uFF60\uFF61\uFF63\uFF64\uFF65";
    return closing.find(c) != std::u32string_view::npos;
}

bool IsOpening(char32_t c)
{
    static constexpr std::u32string_view opening = U"([{"
                                                   U"\u00AB\u2018\u201C\u3008\u300A\u300C\u300E\u3010\u3014"
                                                   U"\u3016\u3018\u301A\u301D\uFF08\uFF3B\uFF5B\uFF5F"
                                                   U"\uFF62";
    return opening.find(c) != std::u32string_view::npos;
}

/// Letters that already have the shape that their place in a word gives them.
bool IsPresentationForm(char32_t c) { return (c >= 0xFB50 && c < 0xFE00) || (c >= 0xFE70 && c < 0xFEFD); }

// A quick test that lets in too much, such as the ellipsis 0x2026: `FindLevels` then settles the
// real direction. A paragraph in which nothing passes never gets there.
bool MayBeRightToLeft(char32_t c)
{
    return c >= 0x590 &&
        (c < 0x900 || (c >= 0x200F && c < 0x2070) || (c >= 0xFB1D && c < 0xFEFF) ||
            (c >= 0x10800 && c < 0x11000) || (c >= 0x1E800 && c < 0x1F000));
}

void FindLevels(std::span<TextLetter> letters)
{
    const auto length = FriBidiStrIndex(letters.size());
    std::vector<FriBidiChar> codes(length);
    std::vector<FriBidiCharType> types(length);
    std::vector<FriBidiBracketType> brackets(length);
    std::vector<FriBidiLevel> levels(length);
    for (int i = 0; i < length; ++i)
        codes[i] = letters[i].code;
    fribidi_get_bidi_types(codes.data(), length, types.data());
    // These stand in drawing order already. Counted as left to right, they are not turned round a
    // second time.
    for (int i = 0; i < length; ++i)
        if (IsPresentationForm(codes[i]))
            types[i] = FRIBIDI_TYPE_LTR;
    fribidi_get_bracket_types(codes.data(), length, types.data(), brackets.data());
    // Neutral: the first letter with a clear direction decides for the paragraph. The call below
    // returns 0 if it fails, and the letters then keep the level they had.
    FriBidiParType direction = FRIBIDI_PAR_ON;
    if (fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &direction, levels.data()))
        for (int i = 0; i < length; ++i)
            letters[i].level = uint8_t(levels[i]);
}

}

bool MayBreakBetween(char32_t before, char32_t after)
{
    // "a漢" may be broken, but not "漢。" or "(漢", and never "ab". A word joiner counts as attached,
    // which forbids a break before it; the last test forbids the one after it.
    return (IsEastAsian(before) || IsEastAsian(after)) && !IsClosing(after) && !IsOpening(before) &&
        !IsAttached(after) && before != wordJoiner;
}

void ShapedText::Shape(std::string_view text, bool hasTags, Font& font)
{
    ReadRichText(text, hasTags, letters, styles);
    glyphs.clear();
    paragraphs.clear();
    const int count = int(letters.size());
    // Runs once more at `begin == count`, so an empty text has one empty paragraph and "a\n" has
    // two: letters 0 to 1 and 2 to 2.
    for (int begin = 0; begin <= count;) {
        TextParagraph paragraph{begin, begin};
        for (; paragraph.end < count && letters[paragraph.end].code != '\n'; ++paragraph.end) {
            const char32_t code = letters[paragraph.end].code;
            if (MayBeRightToLeft(code)) {
                paragraph.hasRightToLeft = true;
                paragraph.isReversed |= IsPresentationForm(code);
            }
        }
        if (paragraph.hasRightToLeft)
            FindLevels(std::span(letters).subspan(paragraph.begin, paragraph.end - paragraph.begin));
        ShapeParagraph(paragraph, font);
        paragraphs.push_back(paragraph);
        begin = paragraph.end + 1;
        // The break is in no paragraph, so it gets its place in the glyphs here. This also ends
        // the glyphs of the letter before it.
        if (paragraph.end < count)
            letters[paragraph.end].glyphs = int(glyphs.size());
    }
    const int end = letters.empty() ? 0 : letters.back().unitsEnd;
    letters.push_back({0, end, end, 0});
    letters.back().glyphs = int(glyphs.size());
}

// Words are cut so that each is one the shaper knows already: at blanks, at Chinese characters, and where the
// font or the direction changes.
void ShapedText::ShapeParagraph(const TextParagraph& paragraph, Font& font)
{
    for (int begin = paragraph.begin; begin < paragraph.end;) {
        TextLetter& first = letters[begin];
        FontFace* face = font.FaceFor(first.code);
        if (Strings::IsBlank(first.code) || first.code < ' ') {
            first.isBlank = true;
            first.glyphs = int(glyphs.size());
            // A blank leaves no glyphs behind, only its width. Without any font file that width
            // stays as it was.
            if (face = face ? face : font.Face(); face) {
                const std::u32string_view blank(first.code < ' ' ? U" " : &first.code, 1);
                for (const ShapedGlyph& glyph : face->Shape(blank, false))
                    first.advance += glyph.advance;
            }
            // Control characters were measured as a space: where that is 3 wide, a tab becomes 12
            // and a carriage return 0.
            if (first.code < ' ')
                first.advance *= first.code == '\t' ? spacesPerTab : 0;
            ++begin;
            continue;
        }
        int end = begin + 1;
        for (; end < paragraph.end; ++end) {
            const char32_t code = letters[end].code;
            // Comes before the other tests, so a sign stays with its letter even if its level or
            // font file differs.
            if (IsAttached(code))
                continue;
            // "ab漢字" becomes "ab", "漢" and "字". Font files are compared before the fallback below,
            // so neighbours for which `FaceFor` finds none stay one word.
            if (Strings::IsBlank(code) || code < ' ' || IsEastAsian(code) ||
                IsEastAsian(letters[end - 1].code) || letters[end].level != first.level ||
                font.FaceFor(code) != face)
                break;
        }
        ShapeWord(begin, end, face ? face : font.Face());
        begin = end;
    }
}

void ShapedText::ShapeWord(int begin, int end, FontFace* face)
{
    // Keeps its memory from word to word, so only one thread may shape at a time.
    static std::u32string word;
    word.clear();
    for (int i = begin; i < end; ++i)
        word += letters[i].code;
    const bool isRightToLeft = letters[begin].level % 2 == 1;
    const std::vector<ShapedGlyph> none;
    const std::vector<ShapedGlyph>& shaped = face ? face->Shape(word, isRightToLeft) : none;

    // Glyphs are kept in text order, but those of one letter from left to right.
    const int count = int(shaped.size());
    int letter = begin;
    // Glyphs come from left to right, so a right-to-left word is read from the back, one letter's
    // group at a time. If they belong to letters 2, 1, 1, 0, the order kept is glyph 3, then 1 and
    // 2, then 0.
    for (int done = 0; done < count;) {
        const int first = isRightToLeft ? count - 1 - done : done;
        int length = 1;
        while (done + length < count &&
            shaped[isRightToLeft ? first - length : first + length].letter == shaped[first].letter)
            ++length;
        // Letters merged into an earlier one's glyph get an empty range. If "fix" yields glyphs
        // for letters 0 and 2 and the list held 10, then f begins at 10, and i and x both at 11.
        for (; letter <= begin + shaped[first].letter; ++letter)
            letters[letter].glyphs = int(glyphs.size());
        for (int i = 0; i < length; ++i) {
            const ShapedGlyph& glyph = shaped[isRightToLeft ? first - length + 1 + i : first + i];
            glyphs.push_back({face, glyph});
            letters[letter - 1].advance += glyph.advance;
        }
        done += length;
    }
    for (; letter < end; ++letter)
        letters[letter].glyphs = int(glyphs.size());
}

}
