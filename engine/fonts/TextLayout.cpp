/*
 * Breaks a text into lines, aligns them in a rectangle and turns their glyphs into triangles. The
 * work is lazy: Update compares the new settings with the kept ones and drops flags, and the
 * getters then run the steps they need. Shape comes first, LayOut and Measure build on it, and
 * Draw builds on LayOut. Draw also repeats its own step after the glyph atlas was cleared, as the
 * texture places in its vertices are then void. Lengths are in the units of the rectangle, with y
 * up.
 */
#include "engine/fonts/TextLayout.h"
#include "engine/fonts/GlyphAtlas.h"
#include "engine/fonts/TextShaper.h"

namespace engine {

namespace {

/// Sums of lengths are never exact: a text fits into a rectangle made to its own measure.
float WithSlack(float length) { return length + 0.01f + length * 1e-5f; }

// Infinite and NaN values fail the test too and give the other value.
float Positive(float value, float otherwise) { return std::isfinite(value) && value > 0 ? value : otherwise; }

// These blanks have a width like others, but a line must not end at them.
bool IsUnbreakable(char32_t blank) { return blank == 0xA0 || blank == 0x202F || blank == 0x2007; }

struct TextLine
{
    int begin, end;  ///< Its letters, without blanks that hang over the edge.
    int start;       ///< In UTF-16 units.
    int unitsBefore; ///< How much of the text comes before it in reading order.
    float width;
    float size = 0; ///< Of its largest letter.
    float top = 0;  ///< From the top of the first line.
    bool hasRightToLeft;
};

/// How far a line reaches into its paragraph, whose letters are counted in reading order.
struct Reach
{
    int next;    ///< The first letter that is no part of it.
    int inkEnd;  ///< Where its trailing blanks begin.
    float width; ///< Up to there.
};

/// A text broken into lines at one font size.
struct TextLines
{
    std::vector<TextLine> lines;
    float width = 0;
    float height = 0;
};

}

struct TextLayout::Parts
{
    std::string text;
    TextSettings settings;
    Vec2 rectangle;
    float pixelsPerUnit = 1;

    ShapedText shaped;
    bool isShaped = false;
    bool hasSizeTags = false;
    FontFace* face = nullptr;

    bool isLaidOut = false;
    TextLines laidOut;
    int size = 0;
    int visibleLines = 0;
    std::vector<int> lineStarts;
    bool isMeasured = false;
    Vec2 preferred;

    bool hasVertices = false;
    uint32_t generation = 0;
    uint32_t version = 0;
    std::vector<TextVertex> vertices;
    std::vector<int> order;    ///< Of a line's letters from left to right.
    std::vector<float> places; ///< Of a line's letters.

    void Shape();
    void Measure();
    void LayOut();
    void Draw();

    float SizeOf(const TextLetter& letter, float fontSize) const
    {
        // Sizes from tags shrink and grow with best fit: a tag of 40 in a text of size 20 that is
        // laid out at 10 gives 40 * 10 / 20 = 20.
        const float own = hasSizeTags ? shaped.styles[letter.style].size : 0;
        return own > 0 ? own * fontSize / float(std::max(settings.size, 1)) : fontSize;
    }
    float Ascent() const { return face ? face->Ascent() : 1; }
    float BoxHeight() const { return face ? face->Ascent() + face->Descent() : 1; }
    float LineHeight() const { return (face ? face->LineHeight() : 1) * Positive(settings.lineSpacing, 0); }
    float WrapWidth() const
    {
        return settings.horizontalOverflow == HorizontalOverflow::Wrap ? WithSlack(rectangle.x) : INFINITY;
    }

    void Break(float fontSize, float width, TextLines& result) const;
    int BreakLine(
        const TextParagraph& paragraph, int first, float fontSize, float width, TextLines& result) const;
    Reach FindBreak(const TextParagraph& paragraph, int first, float fontSize, float width) const;
    bool IsLeftAlone(const TextParagraph& paragraph, int first, float fontSize, float shortWord) const;
    bool Fits(int fontSize);
    void PlaceLetters(const TextLine& line);
    void DrawLine(const TextLine& line, Vec2 corner);
    void DrawGlyph(const TextGlyph& glyph, const TextStyle& style, float fontSize, Vec2 pen, Color32 color);
};

void TextLayout::Parts::Shape()
{
    if (std::exchange(isShaped, true))
        return;
    Font* font = settings.font ? settings.font.Get() : Font::Default();
    // This face gives just the heights of lines, since each glyph brings its own. If there is none
    // at all, a line counts as 1 times the font size.
    face = font->Face() ? font->Face() : Font::Default()->Face();
    shaped.Shape(text, settings.richText, *font);
    hasSizeTags = std::any_of(
        shaped.styles.begin(), shaped.styles.end(), [](const TextStyle& style) { return style.size > 0; });
}

/// Makes one line of a paragraph, from its letter `first` in reading order, and gives the first of the next
/// line.
int TextLayout::Parts::BreakLine(
    const TextParagraph& paragraph, int first, float fontSize, float width, TextLines& result) const
{
    const auto& letters = shaped.letters;
    const Reach reach = FindBreak(paragraph, first, fontSize, width);
    TextLine line{};
    line.width = reach.width;
    // A reversed paragraph stores its letters against the reading order. With letters 0 to 9, what
    // is read from 4 up to 7 are the letters 3 to 5: begin is 10 - 7 = 3 and end is 3 + 7 - 4 = 6.
    line.begin = paragraph.isReversed ? paragraph.end - reach.inkEnd : paragraph.begin + first;
    line.end = line.begin + reach.inkEnd - first;
    line.hasRightToLeft = paragraph.hasRightToLeft;
    // Taken from the end of the letter before, so that tags in front of a line's first letter
    // count to that line.
    const auto unitsUpTo = [&](int letter) { return letter == 0 ? 0 : letters[letter - 1].unitsEnd; };
    const int lowest = paragraph.isReversed ? paragraph.end - reach.next : line.begin;
    line.start = unitsUpTo(lowest);
    // In a reversed paragraph the letters read earlier are those at its end, so their units are
    // added to what comes before the paragraph.
    line.unitsBefore = !paragraph.isReversed
        ? line.start
        : unitsUpTo(paragraph.begin) + unitsUpTo(paragraph.end) - unitsUpTo(paragraph.end - first);
    // An empty paragraph has no letter of its own; the one that stands at its place gives the line
    // a height.
    line.size = reach.next == first ? SizeOf(letters[lowest], fontSize) : 0;
    // Without size tags the letters are all of one size, and the first one settles it.
    for (int i = lowest; i < lowest + reach.next - first && (hasSizeTags || line.size == 0); ++i)
        line.size = std::max(line.size, SizeOf(letters[i], fontSize));
    result.lines.push_back(line);
    return reach.next;
}

Reach TextLayout::Parts::FindBreak(
    const TextParagraph& paragraph, int first, float fontSize, float width) const
{
    Reach reach{first, first, 0};
    // Two places are remembered: the last one where the line may end, and the one before it, in
    // case the last would leave a poor final line.
    Reach lastBreak = reach, breakBefore = reach;
    const auto mark = [&](const Reach& place) {
        if (place.inkEnd > lastBreak.inkEnd) // Several blanks are one place.
            breakBefore = lastBreak;
        lastBreak = place;
    };
    float x = 0;
    for (; reach.next < paragraph.Count(); ++reach.next) {
        const TextLetter& letter = shaped.letters[paragraph.At(reach.next)];
        const float advance = letter.advance * SizeOf(letter, fontSize);
        if (letter.isBlank) {
            x += advance;
            // The next line begins after the blank, while this one ends with its ink. Blanks are
            // not held against the width, so they hang over the edge instead of starting a line.
            if (!IsUnbreakable(letter.code))
                mark({reach.next + 1, reach.inkEnd, reach.width});
            continue;
        }
        // The first letter is taken even if it is wider than the line. Without this a very narrow
        // rectangle would yield no progress and BreakLine would be called for ever.
        if (reach.next > first) {
            const TextLetter& before = shaped.letters[paragraph.At(reach.next - 1)];
            // What has a colour of its own is a name, and stays whole where the line has another place to
            // break.
            const bool isWithinName = before.style == letter.style && shaped.styles[letter.style].hasColor;
            if (!before.isBlank && !isWithinName && MayBreakBetween(before.code, letter.code))
                mark(reach);
            // Marks without an advance stay with the letter they belong to.
            if (x + advance > width && advance > 0) {
                // The line has no place to break, so the word is cut before this letter.
                if (lastBreak.next <= first)
                    return reach;
                // It may stay alone if the line before it would else be short.
                const float shortWord = breakBefore.width > width / 2 ? width * 0.1f : 0;
                // With a width of 200, a last word narrower than 20 takes the word before it along
                // to the last line, provided that the line above stays wider than 100.
                return breakBefore.next > first && IsLeftAlone(paragraph, lastBreak.next, fontSize, shortWord)
                    ? breakBefore
                    : lastBreak;
            }
        }
        x += advance;
        reach.inkEnd = reach.next + 1;
        reach.width = x;
    }
    // Blanks at the end of a paragraph count as far as there is room, since one who types wants to see them.
    if (!paragraph.hasRightToLeft)
        reach.width = std::max(reach.width, std::min(x, width));
    return reach;
}

/// Whether a paragraph ends with one short word or one Chinese character, which is mostly half a word: by
/// itself on the last line either looks like a mistake.
bool TextLayout::Parts::IsLeftAlone(
    const TextParagraph& paragraph, int first, float fontSize, float shortWord) const
{
    const auto letter = [&](int i) -> const TextLetter& { return shaped.letters[paragraph.At(i)]; };
    float width = 0;
    for (int i = first; i < paragraph.Count(); ++i) {
        // Another place to break means that more than one word follows.
        if (letter(i).isBlank || (i > first && MayBreakBetween(letter(i - 1).code, letter(i).code)))
            return false;
        width += letter(i).advance * SizeOf(letter(i), fontSize);
    }
    // A letter that may be parted from its own like is of a script that breaks between characters.
    // Nothing but blanks may have been left, hence the check of the count.
    return first < paragraph.Count() &&
        (MayBreakBetween(letter(first).code, letter(first).code) || width < shortWord);
}

void TextLayout::Parts::Break(float fontSize, float width, TextLines& result) const
{
    result.lines.clear();
    for (const TextParagraph& paragraph : shaped.paragraphs) {
        int next = 0;
        // An empty paragraph still makes one line.
        do
            next = BreakLine(paragraph, next, fontSize, width, result);
        while (next < paragraph.Count());
    }
    result.width = result.height = 0;
    float top = 0;
    for (TextLine& line : result.lines) {
        line.top = top;
        top += line.size * LineHeight();
        result.width = std::max(result.width, line.width);
        // The last line counts with its box, not its line height: two lines of size 20 with a line
        // height of 1.2 and a box of 1.1 give 24 + 22 = 46. The maximum matters when a small line
        // spacing lets an earlier line reach lower than a later one.
        result.height = std::max(result.height, line.top + line.size * BoxHeight());
    }
    if (text.empty())
        result.height = 0;
}

bool TextLayout::Parts::Fits(int fontSize)
{
    // The lines of the size tried last stay in laidOut, so LayOut has to break once more at the
    // size it settles on.
    Break(float(fontSize), WrapWidth(), laidOut);
    return laidOut.width <= WithSlack(rectangle.x) && laidOut.height <= WithSlack(rectangle.y);
}

void TextLayout::Parts::LayOut()
{
    if (std::exchange(isLaidOut, true))
        return;
    Shape();
    size = std::max(settings.size, 0);
    if (settings.bestFit) {
        constexpr int largestFit = 1 << 20;
        size = Clamp(settings.minSize, 1, largestFit);
        // Halves the range between a size that is taken to fit and one that is too large. From 10
        // to 40 it starts with 10 and 41 and tries 25 first. The smallest size is not tested: it
        // is used even if the text overflows.
        for (int tooLarge = Clamp(settings.maxSize, size, largestFit) + 1; size + 1 < tooLarge;) {
            const int middle = (size + tooLarge) / 2;
            (Fits(middle) ? size : tooLarge) = middle;
        }
    }
    Break(float(size), WrapWidth(), laidOut);

    visibleLines = int(laidOut.lines.size());
    // Going upwards ends with the topmost line that sticks out, and that one and those after it
    // are hidden. If even the first doesn't fit, nothing is shown.
    if (settings.verticalOverflow == VerticalOverflow::Truncate)
        for (int i = visibleLines - 1; i >= 0; --i)
            if (laidOut.lines[i].top + laidOut.lines[i].size * BoxHeight() > WithSlack(rectangle.y))
                visibleLines = i;
    lineStarts.clear();
    for (const TextLine& line : laidOut.lines)
        lineStarts.push_back(line.start);
}

// Best fit plays no part here: a size that follows the rectangle can't tell how large the rectangle should
// be.
void TextLayout::Parts::Measure()
{
    if (std::exchange(isMeasured, true))
        return;
    Shape();
    static TextLines measured;
    const auto fontSize = float(std::max(settings.size, 0));
    Break(fontSize, INFINITY, measured);
    preferred = {measured.width, measured.height};
    // The preferred width remains that of the unbroken text, while the height is the one it has
    // when wrapped to the present rectangle.
    if (measured.width > WrapWidth()) {
        Break(fontSize, WrapWidth(), measured);
        preferred.y = measured.height;
    }
}

void TextLayout::Parts::PlaceLetters(const TextLine& line)
{
    const auto& letters = shaped.letters;
    const int count = line.end - line.begin;
    order.resize(count);
    places.resize(count);
    int highest = 0;
    for (int i = 0; i < count; ++i) {
        order[i] = i;
        highest = std::max<int>(highest, letters[line.begin + i].level);
    }
    // From the highest level down, each run of letters at that level or above is turned round.
    // Levels 0 0 1 1 0 give the order 0 1 3 2 4; numbers inside right to left writing are turned
    // twice and so read forwards again.
    for (int level = highest; line.hasRightToLeft && level > 0; --level)
        for (int begin = 0; begin < count; ++begin) {
            int end = begin;
            while (end < count && letters[line.begin + order[end]].level >= level)
                ++end;
            std::reverse(order.begin() + begin, order.begin() + end);
            begin = end;
        }
    float x = 0;
    for (int i : order) {
        const TextLetter& letter = letters[line.begin + i];
        // Places are stored by letter and not by position on the line, as DrawLine goes through
        // the letters in their stored order.
        places[i] = x;
        x += letter.advance * SizeOf(letter, float(size));
    }
}

void TextLayout::Parts::DrawGlyph(
    const TextGlyph& glyph, const TextStyle& style, float fontSize, Vec2 pen, Color32 color)
{
    constexpr float largest = 256; // Above it one picture is stretched.
    constexpr float smallest = 1;
    constexpr float largestExact = 40; // Up to it a letter's place counts to a quarter of a pixel.
    const float pixelSize = fontSize * pixelsPerUnit;
    const float drawnSize = Clamp(pixelSize, smallest, largest);
    // At 512 pixels the glyph is drawn at 256 and stretched by 2.
    const float stretch = pixelSize / drawnSize;

    Vec2 point = (pen + Vec2{glyph.shape.x, glyph.shape.y} * fontSize) * pixelsPerUnit;
    GlyphAtlas::Look look{
        glyph.face, glyph.shape.glyph, int(std::lround(drawnSize * 64)), 0, style.isBold, style.isItalic};
    constexpr float farthestExact = 1e6f; // Far off any screen, and quarters of it still fit an int.
    if (stretch == 1 && std::abs(point.x) < farthestExact) {
        const int steps = pixelSize <= largestExact ? 4 : 1;
        // An x of 10.3 gives 41 quarters: shift 1 at pixel 10. Left of 0 it works as well: -0.3
        // gives -1, which is shift 3 at pixel -1. Large letters go to whole pixels, which saves
        // room in the atlas.
        const auto quarters = int(std::floor(point.x * float(steps) + 0.5f)) * 4 / steps;
        look.shift = quarters & 3;
        point = {float((quarters - look.shift) / 4), std::floor(point.y + 0.5f)};
    }
    const GlyphAtlas::Place& place = GlyphAtlas::Find(look);
    if (place.pixels.width == 0)
        return;
    const Vec2 min = (point + place.pixels.Min() * stretch) / pixelsPerUnit;
    const Vec2 max = (point + place.pixels.Max() * stretch) / pixelsPerUnit;
    // The picture's rows run downwards while y runs up, so the upper corners get the smaller uv.y.
    const TextVertex upperLeft{{min.x, max.y}, place.uvMin, color};
    const TextVertex upperRight{max, {place.uvMax.x, place.uvMin.y}, color};
    const TextVertex lowerRight{{max.x, min.y}, place.uvMax, color};
    const TextVertex lowerLeft{min, {place.uvMin.x, place.uvMax.y}, color};
    vertices.insert(vertices.end(), {upperLeft, upperRight, lowerRight, lowerRight, lowerLeft, upperLeft});
}

void TextLayout::Parts::DrawLine(const TextLine& line, Vec2 corner)
{
    PlaceLetters(line);
    // Letters of different sizes share the base line that the largest one sets.
    const float baseLine = corner.y - line.size * Ascent();
    int lastStyle = -1;
    Color32 color;
    for (int i = line.begin; i < line.end; ++i) {
        const TextLetter& letter = shaped.letters[i];
        const TextStyle& style = shaped.styles[letter.style];
        // No style has the number -1, so the first letter sets the colour.
        if (std::exchange(lastStyle, letter.style) != letter.style)
            color = style.hasColor ? style.color.WithAlpha(style.color.a * settings.color.a) : settings.color;
        const float fontSize = SizeOf(letter, float(size));
        Vec2 pen{corner.x + places[i - line.begin], baseLine};
        // The glyphs end where those of the next letter begin, so there has to be a letter behind
        // the last one drawn.
        for (int g = letter.glyphs; g < shaped.letters[i + 1].glyphs; ++g) {
            DrawGlyph(shaped.glyphs[g], style, fontSize, pen, color);
            pen.x += shaped.glyphs[g].shape.advance * fontSize;
        }
    }
}

void TextLayout::Parts::Draw()
{
    LayOut();
    if (std::exchange(hasVertices, true) && generation == GlyphAtlas::Generation())
        return;
    generation = GlyphAtlas::Generation();
    // Raised even when no vertices follow, so that a text that has become empty is noticed as a
    // change.
    ++version;
    vertices.clear();
    if (visibleLines == 0 || size == 0)
        return;
    // The height ends with the last visible line, so hidden lines don't shift the alignment.
    const TextLine& last = laidOut.lines[visibleLines - 1];
    const float height = last.top + last.size * BoxHeight();
    // Alignments count row by row, three to a row: 4 gives 0.5 and 0.5, the centre. In a rectangle
    // 100 high, a text 40 high then has its top at 100 - 60 * 0.5 = 70.
    const Vec2 side{float(int(settings.alignment) % 3) / 2, float(int(settings.alignment) / 3) / 2};
    const float top = rectangle.y - (rectangle.y - height) * side.y;
    for (int i = 0; i < visibleLines; ++i) {
        const TextLine& line = laidOut.lines[i];
        DrawLine(line, {(rectangle.x - line.width) * side.x, top - line.top});
    }
}

TextLayout::TextLayout() : parts(std::make_unique<Parts>()) {}
TextLayout::~TextLayout() = default;
// A layout that was moved from has no parts left: it may be destroyed or assigned to, but not
// asked or updated.
TextLayout::TextLayout(TextLayout&&) noexcept = default;
TextLayout& TextLayout::operator=(TextLayout&&) noexcept = default;

void TextLayout::Update(const TextSettings& settings, Vec2 rectangle, float pixelsPerUnit)
{
    Parts& p = *parts;
    const TextSettings& old = p.settings;
    // A NaN is unequal to itself, so without this each update would look like a change and discard
    // the layout.
    rectangle = {Positive(rectangle.x, 0), Positive(rectangle.y, 0)};
    pixelsPerUnit = Positive(pixelsPerUnit, 1);

    const bool isSameText =
        settings.text == p.text && Same(settings.font, old.font) && settings.richText == old.richText;
    const bool isSameShape = isSameText && rectangle.x == p.rectangle.x && rectangle.y == p.rectangle.y &&
        settings.size == old.size && settings.lineSpacing == old.lineSpacing &&
        settings.bestFit == old.bestFit && settings.minSize == old.minSize &&
        settings.maxSize == old.maxSize && settings.horizontalOverflow == old.horizontalOverflow &&
        settings.verticalOverflow == old.verticalOverflow;
    // Colours are compared as the vertices store them, so a difference too small for that costs
    // nothing.
    const bool isSameLook = isSameShape && pixelsPerUnit == p.pixelsPerUnit &&
        settings.alignment == old.alignment && Color32(settings.color) == Color32(old.color);
    if (isSameLook)
        return;
    if (!isSameText)
        p.text = settings.text;
    // Each flag survives if nothing it depends on has changed. A new colour, alignment or scale
    // costs new vertices, but no shaping or breaking.
    p.isShaped &= isSameText;
    p.isLaidOut &= isSameShape;
    p.isMeasured &= isSameShape;
    p.hasVertices = false;
    // Overwrites what `old` refers to, so the comparisons must be finished by now.
    p.settings = settings;
    p.settings.text = {};
    p.rectangle = rectangle;
    p.pixelsPerUnit = pixelsPerUnit;
}

int TextLayout::VisibleCharacters() const
{
    parts->LayOut();
    const auto& lines = parts->laidOut.lines;
    // The first hidden line knows how much is read before it. Otherwise the last letter tells the
    // length with tags, so even an empty text must have a letter here.
    return parts->visibleLines < int(lines.size()) ? lines[parts->visibleLines].unitsBefore
                                                   : parts->shaped.letters.back().unitsEnd;
}

const std::vector<int>& TextLayout::LineStarts() const
{
    parts->LayOut();
    return parts->lineStarts;
}

float TextLayout::PreferredWidth() const
{
    parts->Measure();
    return parts->preferred.x;
}

float TextLayout::PreferredHeight() const
{
    parts->Measure();
    return parts->preferred.y;
}

int TextLayout::FontSize() const
{
    // Best fit chooses the size during layout, so it isn't known earlier.
    parts->LayOut();
    return parts->size;
}

const std::vector<TextVertex>& TextLayout::Vertices()
{
    parts->Draw();
    return parts->vertices;
}

uint32_t TextLayout::Version()
{
    // Draws first, so the number belongs to the vertices as they are now, whichever of the two
    // getters is called first.
    parts->Draw();
    return parts->version;
}

}
