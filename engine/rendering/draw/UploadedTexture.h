#pragma once
#include "engine/rendering/Texture.h"
#include "engine/rendering/draw/Gl.h"

namespace engine {

/// What the graphics card holds of a texture.
struct UploadedTexture
{
    ~UploadedTexture();
    GLuint id = 0;
    int generation = 0;
    uint32_t version = 0;
    std::shared_ptr<class RenderTarget> picture; ///< Of a render texture.

    /// Brings the pixels up to date and gives the name to bind. None is white.
    static GLuint Of(const Texture* texture);
    static void BindTo(int unit, GLuint id);
    /// So that what follows writes into it.
    static void BindForWriting(GLuint id);
    /// After the OpenGL context has changed.
    static void InvalidateBindings();
};

}
