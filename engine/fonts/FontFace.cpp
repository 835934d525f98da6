/*
 * Opens font files with FreeType for their pixels and with HarfBuzz for shaping, and asks
 * fontconfig for installed ones. OfFamily and WithLetter both go through OpenMatch, which ends in
 * Open, so one table keyed by file and index holds the faces. They are not freed once opened, so
 * callers may keep the pointers. Lengths leave here as multiples of the font size.
 */
#include "engine/fonts/FontFace.h"
#include "engine/system/Log.h"
#include "engine/text/Strings.h"
#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb.h>

namespace engine {

namespace {

constexpr size_t mostWords = 20000; ///< Numbers that count up would fill the memory.

FT_Library Library()
{
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

using Faces = std::map<std::pair<std::string, int>, FontFace*>;
Faces& OpenFaces()
{
    static Faces* const faces = new Faces; // Never destroyed, as they stay open.
    return *faces;
}

// Bitmap and colour fonts can't be drawn at any size, and the shaper would not know how a variable one is
// set.
FontFace* OpenMatch(FcPattern* pattern)
{
    // A shared_ptr made from null with a deleter still runs the deleter, so fontconfig is shut
    // down at exit if it was used.
    static const std::shared_ptr<void> closing(nullptr, [](void*) { FcFini(); });
    FcPatternAddBool(pattern, FC_OUTLINE, FcTrue);
    FcPatternAddBool(pattern, FC_COLOR, FcFalse);
    FcPatternAddBool(pattern, FC_VARIABLE, FcFalse);
    FcConfigSubstitute(nullptr, pattern, FcMatchPattern);
    FcDefaultSubstitute(pattern);
    FcResult result;
    FcPattern* match = FcFontMatch(nullptr, pattern, &result);
    // The pattern is used up here, so callers must not touch it afterwards. The match has to live
    // longer: the file name points into it.
    FcPatternDestroy(pattern);
    FcChar8* file = nullptr;
    int index = 0;
    FontFace* face = nullptr;
    if (match && FcPatternGetString(match, FC_FILE, 0, &file) == FcResultMatch) {
        FcPatternGetInteger(match, FC_INDEX, 0, &index);
        face = FontFace::Open(reinterpret_cast<const char*>(file), index);
    }
    if (match)
        FcPatternDestroy(match);
    return face;
}

}

FontFace* FontFace::Open(const std::string& file, int index)
{
    // The entry is made before the attempt. A file that fails stays in the table as null, so it is
    // logged once and not opened again.
    auto [known, isNew] = OpenFaces().try_emplace({file, index});
    if (!isNew)
        return known->second;
    FT_Face face = nullptr;
    if (FT_New_Face(Library(), file.c_str(), index, &face) != 0 || !FT_IS_SCALABLE(face)) {
        Log::Error(LogContext(file), "This is no font that can be drawn");
        if (face)
            FT_Done_Face(face);
        return nullptr;
    }
    hb_blob_t* blob = hb_blob_create_from_file(file.c_str());
    hb_face_t* tables = hb_face_create(blob, unsigned(index));
    hb_font_t* font = hb_font_create(tables);
    // The HarfBuzz font holds its own reference to the face, and the face to the blob, so the
    // local ones can go.
    hb_face_destroy(tables);
    hb_blob_destroy(blob);
    // The table already counts this entry, so numbers begin at 1, and as nothing is removed they
    // stay unique.
    return known->second = new FontFace(face, font, int(OpenFaces().size()));
}

FontFace::FontFace(FT_Face face, hb_font_t* font, int number) : face(face), font(font), number(number)
{
    // HarfBuzz is set to answer in the file's units too: with 2048 units per em, an advance of
    // 1024 becomes 0.5.
    scale = 1.0f / float(face->units_per_EM);
    hb_font_set_scale(font, face->units_per_EM, face->units_per_EM);
    ascent = float(face->ascender) * scale;
    descent = -float(face->descender) * scale;
    lineHeight = std::max(float(face->height) * scale, ascent + descent);
}

FontFace* FontFace::OfFamily(const std::string& pattern)
{
    FcPattern* parsed = FcNameParse(reinterpret_cast<const FcChar8*>(pattern.c_str()));
    return parsed ? OpenMatch(parsed) : nullptr;
}

FontFace* FontFace::WithLetter(char32_t letter)
{
    // A search takes long, and the next letter is mostly in the same font.
    static std::vector<FontFace*> found;
    for (FontFace* face : found)
        if (face->Has(letter))
            return face;
    FcPattern* pattern = FcPatternCreate();
    FcCharSet* letters = FcCharSetCreate();
    FcCharSetAddChar(letters, letter);
    FcPatternAddCharSet(pattern, FC_CHARSET, letters);
    FcCharSetDestroy(letters);
    FontFace* face = OpenMatch(pattern);
    // Fontconfig gives the nearest match, which may still lack the letter.
    if (!face || !face->Has(letter))
        return nullptr;
    found.push_back(face);
    return face;
}

bool FontFace::Has(char32_t letter) const { return FT_Get_Char_Index(face, letter) != 0; }

const std::vector<ShapedGlyph>& FontFace::Shape(std::u32string_view word, bool isRightToLeft)
{
    Words& known = words[isRightToLeft];
    if (auto found = known.find(word); found != known.end())
        return found->second;
    // The whole table of this direction goes, and with it the glyphs that earlier calls returned
    // by reference. Callers must not hold on to them across calls.
    if (known.size() >= mostWords)
        known.clear();

    static hb_buffer_t* const buffer = hb_buffer_create();
    hb_buffer_reset(buffer);
    hb_buffer_add_utf32(
        buffer, reinterpret_cast<const uint32_t*>(word.data()), int(word.size()), 0, int(word.size()));
    hb_buffer_set_language(buffer, hb_language_from_string("en", -1)); // Not that of the machine.
    // This fills in what is still unset, such as the script. The language from above stays, and
    // the direction is then overwritten with the caller's.
    hb_buffer_guess_segment_properties(buffer);
    hb_buffer_set_direction(buffer, isRightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    // Without ligatures a letter is a glyph, which typewriters and letter effects count on.
    static const hb_feature_t features[] = {
        {HB_TAG('l', 'i', 'g', 'a'), 0, 0, unsigned(-1)}, {HB_TAG('c', 'l', 'i', 'g'), 0, 0, unsigned(-1)}};
    hb_shape(font, buffer, features, std::size(features));

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    std::vector<ShapedGlyph> glyphs(count);
    // Clusters are indices into the word, as it was added as code points in one piece.
    for (unsigned i = 0; i < count; ++i)
        glyphs[i] = {infos[i].codepoint, int(infos[i].cluster), float(places[i].x_advance) * scale,
            float(places[i].x_offset) * scale, float(places[i].y_offset) * scale};
    return known.emplace(word, std::move(glyphs)).first->second;
}

}
