#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct FT_FaceRec_;
struct hb_font_t;

namespace engine {

/// A glyph of a shaped word. Lengths are times the font size, y up.
struct ShapedGlyph
{
    uint32_t glyph;
    int letter; ///< The first letter of the word that it stands for.
    float advance;
    float x, y; ///< Its place beside the pen.
};

/// A font file that is open. It stays open to the end of the program, as the next run needs it again.
class FontFace
{
public:
    /// None, after a line in the log, if the file is no font. `index` is its place in a collection.
    static FontFace* Open(const std::string& file, int index = 0);
    /// The installed font that fits a fontconfig pattern such as "Noto Sans:bold" best.
    static FontFace* OfFamily(const std::string& pattern);
    /// Any installed font with that letter, or none.
    static FontFace* WithLetter(char32_t letter);

    // Times the font size.
    float Ascent() const { return ascent; }
    float Descent() const { return descent; } ///< Below the base line, so above 0.
    float LineHeight() const { return lineHeight; }

    bool Has(char32_t letter) const;
    /// The glyphs of a word from left to right. Words are remembered, as most of them are seen again and
    /// again.
    const std::vector<ShapedGlyph>& Shape(std::u32string_view word, bool isRightToLeft);

    FT_FaceRec_* Pixels() const { return face; }
    int Number() const { return number; }

private:
    FontFace(FT_FaceRec_* face, hb_font_t* font, int number);

    FT_FaceRec_* face;
    hb_font_t* font;
    int number;
    float ascent, descent, lineHeight;
    float scale; ///< From the file's units to 1.

    struct Hash
    {
        using is_transparent = void;
        size_t operator()(std::u32string_view text) const { return std::hash<std::u32string_view>()(text); }
    };
    using Words = std::unordered_map<std::u32string, std::vector<ShapedGlyph>, Hash, std::equal_to<>>;
    Words words[2]; ///< From left to right, and from right to left.
};

}
