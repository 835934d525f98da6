/*
 * Keeps the glyph atlas on the graphics card as a texture that reads as white, with the letters in
 * alpha. `FontTexture` hands out the texture object and `UpdateFontTexture` fills it: with the
 * whole atlas when there is no upload for the present context, and otherwise with just the rows
 * that changed. The atlas's version, noted at each upload, tells whether there is anything to do.
 */
#include "engine/fonts/GlyphAtlas.h"
#include "engine/rendering/Canvases.h"
#include "engine/rendering/draw/Context.h"
#include "engine/rendering/draw/UploadedTexture.h"

namespace engine {

namespace {

/// The letters as they lie in the glyph atlas.
class LetterTexture : public Texture
{
public:
    int Width() const override { return GlyphAtlas::Width; }
    int Height() const override { return GlyphAtlas::Height; }

    DESCRIBE(LetterTexture, Texture, ())
};

void Make(std::shared_ptr<UploadedTexture>& uploaded)
{
    uploaded = std::make_shared<UploadedTexture>();
    uploaded->generation = Context::Generation();
    gl::GenTextures(1, &uploaded->id);
    UploadedTexture::BindForWriting(uploaded->id);
    gl::TexImage2D(GL_TEXTURE_2D, 0, GL_R8, GlyphAtlas::Width, GlyphAtlas::Height, 0, GL_RED,
        GL_UNSIGNED_BYTE, GlyphAtlas::Pixels());
    // The atlas has one channel, so a pixel of 0.5 reads as (1, 1, 1, 0.5) and a shader can treat
    // letters like any picture with alpha.
    const GLint white[] = {GL_ONE, GL_ONE, GL_ONE, GL_RED};
    gl::TexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_RGBA, white);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
}

}

Texture* FontTexture()
{
    static Ref<LetterTexture> letters;
    if (!letters)
        letters = Create<LetterTexture>("letters");
    return letters;
}

void UpdateFontTexture()
{
    // Up to version 1 not even the texture is made.
    if (GlyphAtlas::Version() <= 1)
        return;
    std::shared_ptr<UploadedTexture>& uploaded = FontTexture()->uploaded;
    if (!uploaded || uploaded->generation != Context::Generation()) {
        Make(uploaded);
        // The whole atlas has just gone up, so the pending rows are taken and dropped; otherwise
        // they would be sent again with the next change.
        GlyphAtlas::TakeChange();
        uploaded->version = GlyphAtlas::Version();
    }
    if (uploaded->version == GlyphAtlas::Version())
        return;
    // Noted before the rows are looked at, so that a version without changed rows isn't examined
    // again on the next call.
    uploaded->version = GlyphAtlas::Version();
    const GlyphAtlas::Rows rows = GlyphAtlas::TakeChange();
    if (rows.begin >= rows.end)
        return;
    UploadedTexture::BindForWriting(uploaded->id);
    gl::PixelStorei(GL_UNPACK_ALIGNMENT, 1);
    // Whole rows are sent, a byte for each pixel: with rows 40 to 56, that is 16 rows read from 40
    // * Width bytes into the atlas.
    gl::TexSubImage2D(GL_TEXTURE_2D, 0, 0, rows.begin, GlyphAtlas::Width, rows.end - rows.begin, GL_RED,
        GL_UNSIGNED_BYTE, GlyphAtlas::Pixels() + size_t(rows.begin) * GlyphAtlas::Width);
}

}
