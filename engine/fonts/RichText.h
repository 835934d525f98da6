#pragma once
#include "engine/maths/Color.h"

namespace engine {

class FontFace;

/// How a stretch of text looks, by the tags around it.
struct TextStyle
{
    bool hasColor = false;
    Color color;
    float size = 0; ///< 0: that of the text.
    bool isBold = false;
    bool isItalic = false;
};

/// A code point of a text, without the tags, and where the text has it.
struct TextLetter
{
    char32_t code;
    int unit; ///< Its place in UTF-16 units.
    int unitsEnd;
    uint16_t style;

    // Known after shaping.
    uint8_t level = 0; ///< Odd: it belongs to writing from right to left.
    bool isBlank = false;
    float advance = 0; ///< Times the font size.
    int glyphs = 0;    ///< The first of its glyphs; they end where those of the next letter begin.
};

/// Takes a text apart into letters and the styles that its tags give them. What isn't a complete and known
/// tag is text. Style 0 is that of the text itself; each kind of line break becomes one '\n'.
void ReadRichText(
    std::string_view text, bool hasTags, std::vector<TextLetter>& letters, std::vector<TextStyle>& styles);

}
