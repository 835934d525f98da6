#pragma once
#include "engine/rendering/Texture.h"
#include "engine/rendering/draw/Gl.h"

namespace engine {

/// A framebuffer and its attachments: colour with depth and stencil, or depth alone.
class RenderTarget
{
public:
    RenderTarget() = default;
    ~RenderTarget();
    RenderTarget(const RenderTarget&) = delete;
    RenderTarget& operator=(const RenderTarget&) = delete;

    enum class Kind
    {
        ColorAndDepth,
        Color,
        Depth ///< A shadow map, compared when it is read.
    };
    /// Makes it anew if anything differs; more than one sample is multisampling (MSAA), and with a high
    /// dynamic range (HDR) colours keep what is above white.
    void Resize(int width, int height, Kind kind, int samples = 1, bool isHdr = false);
    void Release();

    /// Draws go here from now on.
    void Use();
    /// The same without its depth, which can then be read.
    void UseColorOnly();
    void UseForReading();
    /// With multisampling: resolves the samples into the textures.
    void Resolve(bool depthToo);
    /// From now on it has smooth edges also where it is shown smaller, down to a quarter.
    void MakeLevels();
    GLuint ColorTexture() const { return color; }
    GLuint DepthTexture() const { return depth; }
    int Width() const { return width; }
    int Height() const { return height; }
    bool IsHdr() const { return isHdr; }
    bool IsThere() const;

    /// What a render texture consists of.
    static RenderTarget& Of(RenderTexture& texture);

private:
    GLuint frame = 0, color = 0, depth = 0;
    GLuint colorFrame = 0; ///< Without depth.
    GLuint sampledFrame = 0, sampledColor = 0, sampledDepth = 0;
    int width = 0, height = 0, samples = 1, generation = 0;
    Kind kind = Kind::Color;
    bool isHdr = false;
};

}
