/*
 * Brings text with Arabic letters into drawing order without losing its markup. MarkedText first
 * splits the text into letters, each knowing its innermost open tag; Shape then has FriBidi join
 * and reorder the letters of each paragraph, and Write puts the tags back around them. Tags and
 * format places are kept as views, so the input text must outlive the MarkedText.
 */
#include "engine/text/Arabic.h"
#include "engine/text/Strings.h"
#include <fribidi.h>

namespace engine {

namespace {

/// A rich-text tag that is open around some letters.
struct Style
{
    std::string_view opening;
    std::string closing;
    // Index of the tag around this one, or NoStyle. It is smaller than the tag's own index, which
    // IsWithin relies on.
    int outer;
};

/// A letter, or a format place, which moves as one number does.
struct Letter
{
    char32_t codePoint;
    int style;
    std::string_view place = {};
};

constexpr int NoStyle = -1;

/// "{0}", "{1,5}" or "{0:f1}" at the start of a text, else nothing.
std::string_view PlaceAt(std::string_view text)
{
    if (text.size() < 3 || text[0] != '{' || text[1] < '0' || text[1] > '9')
        return {};
    // Stopping at either brace refuses "{0{1}", where another place opens before the first has
    // closed.
    const size_t end = text.find_first_of("{}", 1);
    return end != text.npos && text[end] == '}' ? text.substr(0, end + 1) : std::string_view();
}

/// The name of the opening tag at the start of a text, with the tag's length.
std::pair<std::string_view, size_t> TagAt(std::string_view text)
{
    const size_t end = text.find('>');
    if (end == text.npos)
        return {};
    for (std::string_view name : {"b", "i", "size", "color"}) {
        // b and i must match whole, while size and color need a value: <b> and <size=20> are tags,
        // <bold> and <size> are plain letters.
        const bool hasValue = name.size() > 1;
        const std::string_view inside = text.substr(1, end - 1);
        if (hasValue ? inside.starts_with(name) && inside.substr(name.size()).starts_with('=')
                     : inside == name)
            return {name, end + 1};
    }
    return {};
}

/// A text whose letters have been freed from the markup between them, so that they can join and move.
class MarkedText
{
public:
    MarkedText(std::string_view text, bool keepDigits)
    {
        int style = NoStyle;
        while (!text.empty()) {
            // Just the innermost open tag can close here; a closing tag that doesn't fit it stays
            // in the text as letters.
            if (style != NoStyle && text.starts_with(styles[style].closing)) {
                text.remove_prefix(styles[style].closing.size());
                style = styles[style].outer;
            } else if (auto [name, length] = text[0] == '<' ? TagAt(text) : TagAt({}); length > 0) {
                styles.push_back({text.substr(0, length), "</" + std::string(name) + ">", style});
                style = int(styles.size()) - 1;
                text.remove_prefix(length);
            } else if (text.starts_with("{{")) {
                // Tested before PlaceAt could see the second brace, so "{{0}}" isn't taken for a
                // place.
                letters.insert(letters.end(), 2, {'{', style});
                text.remove_prefix(2);
            } else if (const std::string_view place = PlaceAt(text); !place.empty()) {
                // The 0 stands in for the whole place while the letters are ordered; Write puts
                // the place itself back.
                letters.push_back({'0', style, place});
                text.remove_prefix(place.size());
            } else {
                char32_t codePoint = Strings::TakeCodePoint(text);
                // The digit 7 becomes 0x660 + 7 = 0x667.
                if (!keepDigits && codePoint >= '0' && codePoint <= '9')
                    codePoint += ArabicZero - '0';
                letters.push_back({codePoint, style});
            }
        }
    }

    /// Every paragraph is ordered by itself.
    void Shape()
    {
        for (auto start = letters.begin(); start != letters.end();) {
            auto end =
                std::find_if(start, letters.end(), [](const Letter& l) { return l.codePoint == '\n'; });
            ShapeParagraph({start, end});
            // Steps over the line break, which belongs to no paragraph and so stays where it is.
            start = end == letters.end() ? end : end + 1;
        }
        // Has to wait until the shaping is done, because joiners and direction marks steer it and
        // the fill characters come out of it.
        std::erase_if(letters, [](const Letter& letter) { return IsInvisible(letter.codePoint); });
    }

    /// Tags come back around their letters, wherever these have gone.
    std::string Write() const
    {
        std::string text;
        int style = NoStyle;
        for (const Letter& letter : letters) {
            ChangeStyle(text, style, letter.style);
            style = letter.style;
            if (letter.place.empty())
                Strings::Append(text, letter.codePoint);
            else
                text += letter.place;
        }
        // Closes what is still open, including tags that the input left unclosed.
        ChangeStyle(text, style, NoStyle);
        return text;
    }

private:
    static constexpr char32_t ArabicZero = 0x660;

    /// Marks that have done their work: joiners, directions and what a ligature has swallowed.
    static bool IsInvisible(char32_t c)
    {
        return c == FRIBIDI_CHAR_FILL || c == 0x61C || (c >= 0x200C && c <= 0x200F) ||
            (c >= 0x202A && c <= 0x202E) || (c >= 0x2066 && c <= 0x2069);
    }

    void ShapeParagraph(std::span<Letter> paragraph)
    {
        const auto length = FriBidiStrIndex(paragraph.size());
        std::vector<FriBidiChar> codePoints(length);
        std::vector<FriBidiCharType> types(length);
        std::vector<FriBidiBracketType> brackets(length);
        std::vector<FriBidiLevel> levels(length);
        std::vector<FriBidiArabicProp> joins(length);
        std::vector<FriBidiStrIndex> places(length);
        for (int i = 0; i < length; ++i) {
            codePoints[i] = paragraph[i].codePoint;
            // Starts as the identity and is reordered together with the letters, so that places[i]
            // ends up as the old index of the letter now at i.
            places[i] = i;
        }

        fribidi_get_bidi_types(codePoints.data(), length, types.data());
        const auto isArabic = [](FriBidiCharType type) {
            return type == FRIBIDI_TYPE_AL || type == FRIBIDI_TYPE_RTL;
        };
        // Arabic digits have a type of their own, so a paragraph with numbers but no right-to-left
        // letter keeps its order. An empty paragraph ends here too.
        if (std::none_of(types.begin(), types.end(), isArabic))
            return;
        fribidi_get_bracket_types(codePoints.data(), length, types.data(), brackets.data());
        FriBidiParType direction = FRIBIDI_PAR_RTL;
        if (!fribidi_get_par_embedding_levels_ex(
                types.data(), brackets.data(), length, &direction, levels.data()))
            return;
        fribidi_get_joining_types(codePoints.data(), length, joins.data());
        // Joining needs the levels, and shaping needs what joining leaves in `joins`. Both come
        // before the reordering, while neighbours in reading order still stand side by side.
        fribidi_join_arabic(types.data(), length, levels.data(), joins.data());
        constexpr FriBidiFlags Flags = FRIBIDI_FLAGS_DEFAULT | FRIBIDI_FLAGS_ARABIC;
        fribidi_shape(Flags, levels.data(), length, joins.data(), codePoints.data());
        // So far only copies have changed, so giving up leaves the paragraph as it was.
        if (!fribidi_reorder_line(
                Flags, types.data(), length, 0, direction, levels.data(), codePoints.data(), places.data()))
            return;

        // Letters overwrite one another below, so they are read from a copy. Style and place move
        // with the letter, while the code point comes from the shaped text.
        const std::vector<Letter> written(paragraph.begin(), paragraph.end());
        for (int i = 0; i < length; ++i) {
            paragraph[i] = written[places[i]];
            paragraph[i].codePoint = codePoints[i];
        }
    }

    // Indexes shrink on the way outwards, so the walk ends at `outer` or passes it. With <i> as 1
    // inside <b> as 0, style 1 is within 0 but 0 isn't within 1; every style is within NoStyle.
    bool IsWithin(int style, int outer) const
    {
        while (style > outer)
            style = styles[style].outer;
        return style == outer;
    }

    void ChangeStyle(std::string& text, int from, int to) const
    {
        // Closes tags from the inside out until one is left that also holds `to`. Going from
        // <b><i> to a letter in the same <b> writes just </i>.
        for (; !IsWithin(to, from); from = styles[from].outer)
            text += styles[from].closing;
        OpenStyles(text, from, to);
    }

    void OpenStyles(std::string& text, int from, int to) const
    {
        if (to == from)
            return;
        // Recursion writes the outer tags first. `to` must lie within `from`, as the loop in
        // ChangeStyle ensures, or the walk would pass NoStyle and index the list with -1.
        OpenStyles(text, from, styles[to].outer);
        text += styles[to].opening;
    }

    std::vector<Style> styles;
    std::vector<Letter> letters;
};

} // namespace

std::string ShapeArabic(std::string_view text, bool keepDigits)
{
    MarkedText marked(text, keepDigits);
    marked.Shape();
    return marked.Write();
}

} // namespace engine
