/*
 * Draws glyphs with FreeType on first request and packs them into one shared picture. Find looks a
 * glyph up and lets Put render it, reserve a slot on a shelf and copy the pixels with an empty
 * border. Changes widen a range of rows that TakeChange hands out and resets. Space is not given
 * back singly: Clear empties everything and raises the generation, which tells texts that their
 * places are void.
 */
#include "engine/fonts/GlyphAtlas.h"
#include "engine/fonts/FontFace.h"
#include "engine/frame/Frame.h"
#include "engine/system/Log.h"
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace engine {

namespace {

constexpr int enoughRoom = GlyphAtlas::Height / 8;
constexpr float boldness = 1 / 32.0f; ///< What bold adds to a stroke, times the font size.

struct LookHash
{
    size_t operator()(const GlyphAtlas::Look& look) const
    {
        // The fields get bits of their own before they are mixed: a size of 1024 with shift 1 and
        // bold gives 16384 + 4 + 2 = 16390.
        const uint64_t what = uint64_t(look.glyph) << 32 | uint64_t(look.face->Number()) << 20;
        const uint64_t how =
            uint64_t(look.size) << 4 | look.shift << 2 | look.isBold << 1 | int(look.isItalic);
        return (what ^ how * 0x9E3779B97F4A7C15) * 0xD6E8FEB86659FD93 >> 16;
    }
};

/// Glyphs of like height stand side by side on a shelf.
struct Shelf
{
    int top, height;
    int used = 0;
};

struct Atlas
{
    std::unique_ptr<uint8_t[], decltype(&std::free)> pixels{
        static_cast<uint8_t*>(std::calloc(GlyphAtlas::Width, GlyphAtlas::Height)), &std::free};
    std::unordered_map<GlyphAtlas::Look, GlyphAtlas::Place, LookHash> places;
    std::vector<Shelf> shelves;
    int bottom = 0; ///< Of the lowest shelf.
    bool isFull = false;
    uint32_t version = 1;
    uint32_t generation = 1;
    GlyphAtlas::Rows change;

    void Change(int begin, int end)
    {
        ++version;
        change = change.begin == change.end
            ? GlyphAtlas::Rows{begin, end}
            : GlyphAtlas::Rows{std::min(change.begin, begin), std::max(change.end, end)};
    }

    std::optional<Vec2Int> Reserve(int width, int height)
    {
        Shelf* best = nullptr;
        // A shelf may be higher than the glyph by a quarter and 2 rows: a height of 20 takes
        // shelves from 20 to 27, the lowest first. This keeps small glyphs from wasting high
        // shelves.
        for (Shelf& shelf : shelves)
            if (shelf.height >= height && shelf.height <= height + height / 4 + 2 &&
                shelf.used + width <= GlyphAtlas::Width && (!best || shelf.height < best->height))
                best = &shelf;
        if (!best) {
            if (bottom + height > GlyphAtlas::Height || width > GlyphAtlas::Width)
                return {};
            best = &shelves.emplace_back(Shelf{bottom, height});
            bottom += height;
        }
        best->used += width;
        return Vec2Int{best->used - width, best->top};
    }
};

Atlas& Current()
{
    static Atlas atlas;
    return atlas;
}

/// Draws a glyph into the slot of its face; false if it can't be drawn.
bool Render(const GlyphAtlas::Look& look)
{
    const FT_Face face = look.face->Pixels();
    // At 72 dots per inch a point is a pixel, so the size counts in 64ths of a pixel. It is set
    // anew each time, as all looks of a face share one FreeType face.
    if (FT_Set_Char_Size(face, look.size, look.size, 72, 72) != 0 ||
        FT_Load_Glyph(face, look.glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0 ||
        face->glyph->format != FT_GLYPH_FORMAT_OUTLINE)
        return false;
    FT_Outline& outline = face->glyph->outline;
    if (look.isBold) {
        const auto more = FT_Pos(float(look.size) * boldness);
        FT_Outline_Embolden(&outline, more);
        // Emboldening grows the outline to the right and up, so half of it is taken back to keep
        // the glyph centred. At 16 pixels it adds 1024 / 32 = 32, half a pixel.
        FT_Outline_Translate(&outline, -more / 2, -more / 2);
    }
    if (look.isItalic) {
        const FT_Matrix slant{0x10000, 0x3800, 0, 0x10000};
        FT_Outline_Transform(&outline, &slant);
    }
    FT_Outline_Translate(&outline, look.shift * 16, 0);
    return FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) == 0;
}

GlyphAtlas::Place Put(const GlyphAtlas::Look& look)
{
    if (!Render(look))
        return {};
    const FT_GlyphSlot slot = look.face->Pixels()->glyph;
    const FT_Bitmap& bitmap = slot->bitmap;
    const int width = int(bitmap.width) + 2;
    const int height = int(bitmap.rows) + 2;
    if (width == 2 || height == 2)
        return {};
    // The rectangle includes the border: 10 rows whose top is 8 above the base line reach from 8 +
    // 1 - 12 = -3 up to 9.
    GlyphAtlas::Place place{
        {float(slot->bitmap_left - 1), float(slot->bitmap_top + 1 - height), float(width), float(height)}, {},
        {}};
    Atlas& atlas = Current();
    const std::optional<Vec2Int> corner = atlas.Reserve(width, height);
    if (!corner) {
        atlas.isFull = true; // The glyph is missing from this frame; the next one has room again.
        return place;
    }
    // Row by row, as the pitch of the bitmap may differ from its width. The offset of 1 leaves the
    // border empty.
    for (int y = 0; y < height - 2; ++y)
        std::memcpy(&atlas.pixels[size_t(corner->y + 1 + y) * GlyphAtlas::Width + corner->x + 1],
            bitmap.buffer + ptrdiff_t(y) * bitmap.pitch, bitmap.width);
    atlas.Change(corner->y, corner->y + height);
    const Vec2 pixel{1.0f / GlyphAtlas::Width, 1.0f / GlyphAtlas::Height};
    place.uvMin = Scale(Vec2(*corner), pixel);
    place.uvMax = Scale(Vec2(*corner + Vec2Int{width, height}), pixel);
    return place;
}

const FrameWork makeRoom{Moment::Input, [] { GlyphAtlas::MakeRoom(); }};

}

const uint8_t* GlyphAtlas::Pixels() { return Current().pixels.get(); }
uint32_t GlyphAtlas::Version() { return Current().version; }
uint32_t GlyphAtlas::Generation() { return Current().generation; }
GlyphAtlas::Rows GlyphAtlas::TakeChange() { return std::exchange(Current().change, {}); }

const GlyphAtlas::Place& GlyphAtlas::Find(const Look& look)
{
    auto [place, isNew] = Current().places.try_emplace(look);
    // A glyph with nothing to see is remembered as well, so it isn't rendered again before the
    // next clearing.
    if (isNew)
        place->second = Put(look);
    return place->second;
}

void GlyphAtlas::MakeRoom()
{
    if (Current().isFull || Current().bottom > Height - enoughRoom)
        Clear();
}

void GlyphAtlas::Clear()
{
    Atlas& atlas = Current();
    // Rows below the lowest shelf were not written since the last clearing. The bottom is needed
    // here and for the change, so it is reset afterwards.
    std::memset(atlas.pixels.get(), 0, size_t(atlas.bottom) * Width);
    atlas.Change(0, atlas.bottom);
    atlas.places.clear();
    atlas.shelves.clear();
    atlas.bottom = 0;
    atlas.isFull = false;
    ++atlas.generation;
}

}
