#pragma once
#include "engine/maths/Rect.h"
#include <cstdint>

namespace engine {

class FontFace;

/// The pixels of all glyphs that texts show now, in one picture of 8 bits coverage a pixel.
///
/// The renderer keeps a texture of it: each time before it draws texts it uploads the rows that have changed.
/// The picture never changes its size. When it is full it is cleared at the start of a frame, and every text
/// puts its glyphs in again as it is drawn.
class GlyphAtlas
{
public:
    static constexpr int Width = 4096;
    static constexpr int Height = 4096;

    /// Row after row; the first one is at uv.y = 0.
    static const uint8_t* Pixels();
    /// Grows with every change of the pixels.
    static uint32_t Version();

    /// Rows from `begin` up to `end`; none if both are equal.
    struct Rows
    {
        int begin = 0;
        int end = 0;
    };
    /// What has changed since the last call.
    static Rows TakeChange();

    // For texts.

    struct Look
    {
        FontFace* face;
        uint32_t glyph;
        int size;      ///< In 64ths of a pixel.
        int shift = 0; ///< To the right, in quarters of a pixel.
        bool isBold = false;
        bool isItalic = false;
        bool operator==(const Look&) const = default;
    };
    /// Where a glyph lies, with an empty pixel all around it.
    struct Place
    {
        Rect pixels; ///< From its point on the base line, y up. No size: there is nothing to see.
        Vec2 uvMin;  ///< Of the upper left corner.
        Vec2 uvMax;
    };
    static const Place& Find(const Look& look);
    /// Grows when the picture was cleared: places from before are void.
    static uint32_t Generation();
    /// Clears the picture if it is nearly full; done at the start of each frame.
    static void MakeRoom();
    static void Clear();
};

}
