/*
 * Splits a text into code points and gives each one an index into a list of styles. ReadRichText
 * walks through the text and offers whatever starts with '<' to Tags, which keeps a stack of open
 * tags and adds a style for each one it accepts. A refused tag changes nothing and is read as
 * letters.
 */
#include "engine/fonts/RichText.h"
#include "engine/text/Strings.h"

namespace engine {

namespace {

/// Follows the tags of a text.
class Tags
{
public:
    explicit Tags(std::vector<TextStyle>& styles) : styles(styles) {}

    uint16_t Style() const { return open.empty() ? 0 : open.back().style; }

    /// The length of the tag at the start of the text, once it has been obeyed; 0 if there is none.
    size_t Take(std::string_view text)
    {
        // The limit keeps a lone '<' from searching the whole rest of a long text.
        const size_t end = text.substr(0, longest).find('>');
        if (end == std::string_view::npos)
            return 0;
        const std::string_view tag = text.substr(1, end - 1);
        return (tag.starts_with('/') ? Close(tag.substr(1)) : Open(tag)) ? end + 1 : 0;
    }

private:
    static constexpr size_t longest = 64;
    static constexpr float largestSize = 1000;
    static constexpr size_t mostStyles = UINT16_MAX;

    struct OpenTag
    {
        // Points into the text that is being read, so that must outlive the stack.
        std::string_view name;
        uint16_t style;
    };

    bool Close(std::string_view name)
    {
        // Tags must close in reverse order: in "<b><i></b>" the last one stays text, as "i" is
        // innermost.
        if (open.empty() || open.back().name != name)
            return false;
        open.pop_back();
        return true;
    }

    bool Open(std::string_view tag)
    {
        const size_t equals = tag.find('=');
        const std::string_view name = tag.substr(0, equals);
        std::string_view value = equals == std::string_view::npos ? "" : tag.substr(equals + 1);
        if (value.size() > 1 && value.front() == '"' && value.back() == '"')
            value = value.substr(1, value.size() - 2);

        // Starting from the surrounding style lets nested tags add up. It has to be a copy, as the
        // list may move when it grows.
        TextStyle style = styles[Style()];
        if (tag == "b") {
            style.isBold = true;
        } else if (tag == "i") {
            style.isItalic = true;
        } else if (name == "color") {
            if (!ParseWebColor(value, style.color))
                return false;
            style.hasColor = true;
        } else if (name == "size") {
            const auto size = Strings::ParseInt(value);
            if (!size || *size <= 0)
                return false;
            style.size = std::min(float(*size), largestSize);
        } else {
            return false;
        }
        // Letters keep the index in 16 bits, so the highest one given out is 65534.
        if (styles.size() == mostStyles)
            return false;
        open.push_back({name, uint16_t(styles.size())});
        styles.push_back(style);
        return true;
    }

    std::vector<TextStyle>& styles;
    std::vector<OpenTag> open;
};

}

void ReadRichText(
    std::string_view text, bool hasTags, std::vector<TextLetter>& letters, std::vector<TextStyle>& styles)
{
    letters.clear();
    styles.assign(1, {});
    Tags tags(styles);
    int unit = 0;
    while (!text.empty()) {
        if (hasTags && text[0] == '<') {
            if (const size_t length = tags.Take(text)) {
                // Tags are plain ASCII, or no colour and no number would have been found.
                unit += int(length);
                text.remove_prefix(length);
                continue;
            }
        }
        const int start = unit;
        char32_t code = Strings::TakeCodePoint(text);
        // Code points above 0xFFFF are surrogate pairs in UTF-16. In "<b>Hi" the H stands at unit
        // 3, as tags are counted too.
        unit += code > 0xFFFF ? 2 : 1;
        if (code == '\r') {
            code = '\n';
            if (text.starts_with('\n')) {
                text.remove_prefix(1);
                ++unit;
            }
        }
        letters.push_back({code, start, unit, tags.Style()});
    }
}

}
