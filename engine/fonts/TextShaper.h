#pragma once
#include "engine/fonts/Font.h"
#include "engine/fonts/FontFace.h"
#include "engine/fonts/RichText.h"

namespace engine {

/// A glyph of a text with the font file it is in.
struct TextGlyph
{
    FontFace* face;
    ShapedGlyph shape;
};

/// A stretch of text between two line breaks.
struct TextParagraph
{
    int begin, end; ///< Letters, without the break.
    /// It was put into drawing order before, as Arabic texts are: its first words are at its end.
    bool isReversed = false;
    bool hasRightToLeft = false;

    int Count() const { return end - begin; }
    /// The letter that comes there in reading order.
    int At(int place) const { return isReversed ? end - 1 - place : begin + place; }
};

/// A text as letters, their looks and their glyphs, whatever its size will be. All lists keep their memory.
struct ShapedText
{
    std::vector<TextStyle> styles;
    std::vector<TextLetter> letters; ///< One more than the text has, which ends the glyphs of the last one.
    std::vector<TextGlyph> glyphs;
    std::vector<TextParagraph> paragraphs;

    void Shape(std::string_view text, bool hasTags, Font& font);

private:
    void ShapeParagraph(const TextParagraph& paragraph, Font& font);
    void ShapeWord(int begin, int end, FontFace* face);
};

/// Whether a line may end between two letters, of which none is blank.
bool MayBreakBetween(char32_t before, char32_t after);

}
