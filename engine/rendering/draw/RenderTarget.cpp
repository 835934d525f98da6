/*
 * Allocates framebuffers with their textures and renderbuffers, and binds them for drawing,
 * reading or resolving. Resize has to come first and decides which framebuffers exist: frame holds
 * the textures, colorFrame the same colour without depth, and sampledFrame the multisampled
 * renderbuffers. With multisampling, draws land in sampledFrame and reach the textures only
 * through Resolve. The objects belong to the context generation in which they were made and count
 * as absent in another.
 */
#include "engine/rendering/draw/RenderTarget.h"
#include "engine/rendering/draw/Context.h"
#include "engine/rendering/draw/Programs.h"
#include "engine/rendering/draw/UploadedTexture.h"

namespace engine {

namespace {

// The texture stays bound, so that callers can set more on it, such as the compare mode of a
// shadow map; its pixels are undefined until something is drawn.
GLuint MakeTexture(GLint format, GLenum part, GLenum type, int width, int height, GLint filter)
{
    GLuint id = 0;
    gl::GenTextures(1, &id);
    UploadedTexture::BindForWriting(id);
    gl::TexImage2D(GL_TEXTURE_2D, 0, format, width, height, 0, part, type, nullptr);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
    return id;
}

// Attaches to whichever framebuffer is bound, so the caller has to bind its own first.
GLuint MakeSampled(GLenum format, int samples, int width, int height, GLenum attachment)
{
    GLuint id = 0;
    gl::GenRenderbuffers(1, &id);
    gl::BindRenderbuffer(GL_RENDERBUFFER, id);
    gl::RenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
    gl::FramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, id);
    return id;
}

}

RenderTarget::~RenderTarget() { Release(); }

bool RenderTarget::IsThere() const { return frame && generation == Context::Generation(); }

void RenderTarget::Release()
{
    if (IsThere()) {
        for (GLuint* texture : {&color, &depth})
            if (*texture)
                gl::DeleteTextures(1, texture);
        for (GLuint* buffer : {&sampledColor, &sampledDepth})
            if (*buffer)
                gl::DeleteRenderbuffers(1, buffer);
        for (GLuint* one : {&frame, &colorFrame, &sampledFrame})
            if (*one)
                gl::DeleteFramebuffers(1, one);
        // OpenGL may hand out a deleted name again, and the cache would then take the new texture
        // for one already bound.
        UploadedTexture::InvalidateBindings();
    }
    // Names from a lost context are only forgotten, as in the new one they may belong to other
    // objects.
    frame = colorFrame = color = depth = sampledFrame = sampledColor = sampledDepth = 0;
}

void RenderTarget::Resize(int newWidth, int newHeight, Kind newKind, int newSamples, bool newIsHdr)
{
    if (IsThere() && width == newWidth && height == newHeight && kind == newKind && samples == newSamples &&
        isHdr == newIsHdr)
        return;
    Release();
    generation = Context::Generation();
    width = newWidth, height = newHeight, kind = newKind, samples = newSamples;
    isHdr = newIsHdr;
    const GLint format = isHdr ? GL_RGBA16F : GL_RGBA8;

    if (samples > 1) {
        gl::GenFramebuffers(1, &sampledFrame);
        gl::BindFramebuffer(GL_FRAMEBUFFER, sampledFrame);
        sampledColor = MakeSampled(format, samples, width, height, GL_COLOR_ATTACHMENT0);
        sampledDepth = MakeSampled(GL_DEPTH24_STENCIL8, samples, width, height, GL_DEPTH_STENCIL_ATTACHMENT);
    }
    gl::GenFramebuffers(1, &frame);
    gl::BindFramebuffer(GL_FRAMEBUFFER, frame);
    if (kind == Kind::Depth) {
        depth =
            MakeTexture(GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT, width, height, GL_LINEAR);
        gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        gl::FramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depth, 0);
        // There is no colour attachment that could be written.
        gl::DrawBuffer(GL_NONE);
        return;
    }
    color = MakeTexture(format, GL_RGBA, GL_UNSIGNED_BYTE, width, height, GL_LINEAR);
    gl::FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, color, 0);
    if (kind == Kind::ColorAndDepth) {
        depth = MakeTexture(
            GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL, GL_UNSIGNED_INT_24_8, width, height, GL_NEAREST);
        gl::FramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_TEXTURE_2D, depth, 0);
        // Reading a depth texture while it is attached to the framebuffer being drawn to is
        // undefined, so this one shares the colour and leaves the depth out.
        gl::GenFramebuffers(1, &colorFrame);
        gl::BindFramebuffer(GL_FRAMEBUFFER, colorFrame);
        gl::FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, color, 0);
    }
}

void RenderTarget::Use()
{
    gl::BindFramebuffer(GL_FRAMEBUFFER, samples > 1 ? sampledFrame : frame);
    gl::Viewport(0, 0, width, height);
}

void RenderTarget::UseColorOnly()
{
    // The multisampled depth is a renderbuffer of its own, so the depth texture can be read here
    // too. Without samples this needs the kind ColorAndDepth.
    gl::BindFramebuffer(GL_FRAMEBUFFER, samples > 1 ? sampledFrame : colorFrame);
    gl::Viewport(0, 0, width, height);
}

void RenderTarget::UseForReading() { gl::BindFramebuffer(GL_READ_FRAMEBUFFER, frame); }

void RenderTarget::Resolve(bool depthToo)
{
    if (samples < 2)
        return;
    gl::BindFramebuffer(GL_READ_FRAMEBUFFER, sampledFrame);
    gl::BindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
    // OpenGL copies depth only with GL_NEAREST and between equal formats, so the renderbuffer and
    // the texture both use GL_DEPTH24_STENCIL8.
    gl::BlitFramebuffer(0, 0, width, height, 0, 0, width, height,
        GL_COLOR_BUFFER_BIT | (depthToo ? GL_DEPTH_BUFFER_BIT : 0), GL_NEAREST);
    gl::BindFramebuffer(GL_FRAMEBUFFER, sampledFrame);
}

void RenderTarget::MakeLevels()
{
    UploadedTexture::BindForWriting(color);
    // 1920 by 1080 gets levels of 960 by 540 and 480 by 270. They are taken from the picture as it
    // is now, so new drawing needs new levels.
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 2);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    gl::GenerateMipmap(GL_TEXTURE_2D);
}

RenderTarget& RenderTarget::Of(RenderTexture& texture)
{
    if (!texture.uploaded)
        texture.uploaded = std::make_shared<UploadedTexture>();
    std::shared_ptr<RenderTarget>& picture = texture.uploaded->picture;
    if (!picture)
        picture = std::make_shared<RenderTarget>();
    if (!texture.IsCreated())
        texture.Create();
    if (!picture->IsThere()) {
        picture->Resize(texture.Width(), texture.Height(), Kind::ColorAndDepth);
        picture->Use();
        // A scissor left on would limit the clear to its box. Until someone draws, the texture
        // shows opaque black.
        gl::Disable(GL_SCISSOR_TEST);
        gl::ClearColor(0, 0, 0, 1);
        gl::Clear(GL_COLOR_BUFFER_BIT);
    }
    return *picture;
}

}
