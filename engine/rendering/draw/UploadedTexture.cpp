/*
 * Turns engine textures into OpenGL names and remembers what is bound to each unit. Of uploads a
 * Texture2D when its version or the context has changed, looks up the target of a render texture,
 * and falls back to white where there is nothing to show. Uploads go through BindForWriting, which
 * takes over the main unit, so they replace what was bound there.
 */
#include "engine/rendering/draw/UploadedTexture.h"
#include "engine/rendering/Canvases.h"
#include "engine/rendering/draw/Context.h"
#include "engine/rendering/draw/Programs.h"
#include "engine/rendering/draw/RenderTarget.h"

namespace engine {

namespace {

std::array<GLuint, 16> bound;
int activeUnit = -1;

// Fills the texture that is bound at the moment. Rows are packed: 6 RGB pixels take 18 bytes,
// where the default alignment of 4 would step by 20.
void Upload(const Texture2D& texture)
{
    // Some drivers build their programs anew for each kind of texture, so there is only one.
    gl::PixelStorei(GL_UNPACK_ALIGNMENT, 1);
    for (int level = 0; level < texture.LevelCount(); ++level) {
        const Image& image = texture.Level(level);
        const GLenum format = image.channels == 4 ? GL_RGBA : GL_RGB;
        gl::TexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, image.width, image.height, 0, format, GL_UNSIGNED_BYTE,
            image.pixels.data());
    }
    // Otherwise OpenGL expects levels down to 1 by 1, and a mipmapped texture that lacks some
    // counts as incomplete.
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, texture.LevelCount() - 1);
}

}

UploadedTexture::~UploadedTexture()
{
    if (id && generation == Context::Generation()) {
        gl::DeleteTextures(1, &id);
        // The name may be given out again, and BindTo would then skip binding its new owner.
        InvalidateBindings();
    }
}

void UploadedTexture::InvalidateBindings()
{
    bound = {};
    activeUnit = -1;
}

void UploadedTexture::BindTo(int unit, GLuint id)
{
    if (bound[unit] == id)
        return;
    if (activeUnit != unit)
        gl::ActiveTexture(GL_TEXTURE0 + unit);
    activeUnit = unit;
    gl::BindTexture(GL_TEXTURE_2D, id);
    bound[unit] = id;
}

void UploadedTexture::BindForWriting(GLuint id)
{
    // BindTo returns early for a known texture without making its unit active, yet the calls that
    // follow write to the active unit. Forgetting both makes it do the two steps.
    bound[MainUnit] = 0;
    activeUnit = -1;
    BindTo(MainUnit, id);
}

GLuint UploadedTexture::Of(const Texture* texture)
{
    if (!texture)
        texture = Texture2D::White();
    if (texture->As<RenderTexture>()) {
        // To make its render target now would bind that in the middle of another's draw calls.
        const RenderTarget* picture = texture->uploaded ? texture->uploaded->picture.get() : nullptr;
        return picture && picture->IsThere() ? picture->ColorTexture() : Of(nullptr);
    }
    const auto* pixels = texture->As<Texture2D>();
    // Other kinds aren't uploaded here: the name that they already have is used, or else white.
    if (!pixels)
        return texture->uploaded ? texture->uploaded->id : Of(nullptr);

    std::shared_ptr<UploadedTexture>& uploaded = texture->uploaded;
    if (!uploaded || uploaded->generation != Context::Generation()) {
        uploaded = std::make_shared<UploadedTexture>();
        uploaded->generation = Context::Generation();
        gl::GenTextures(1, &uploaded->id);
    }
    if (uploaded->version == pixels->Version())
        return uploaded->id;
    uploaded->version = pixels->Version();
    BindForWriting(uploaded->id);
    Upload(*pixels);
    const GLint wrap = texture->wrap == TextureWrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, texture->isSharp ? GL_NEAREST : GL_LINEAR);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
        pixels->LevelCount() > 1 ? GL_LINEAR_MIPMAP_LINEAR
            : texture->isSharp   ? GL_NEAREST
                                 : GL_LINEAR);
    return uploaded->id;
}

}
