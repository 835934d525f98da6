/*
 * Applies up to four effects to a part of a picture: blur by depth, bloom, bending and tones, in
 * this order and each only if the look asks for it. Draw counts them beforehand and copies the
 * part. Each effect then reads one copy and draws into the other, except for the last, which draws
 * into the picture itself. The glow for bloom is worked out in between, in smaller targets of its
 * own.
 */
#include "engine/rendering/draw/PostEffects.h"
#include "engine/rendering/PostVolume.h"
#include "engine/rendering/draw/Drawing.h"
#include "engine/rendering/draw/RenderTargetPool.h"
#include "engine/rendering/draw/State.h"
#include "engine/rendering/draw/UploadedTexture.h"

namespace engine {

namespace {

// Works on a copy, so that each effect reads what the one before it made. The last one draws into the
// picture.
struct Chain
{
    RenderTarget& picture;
    // What left holds is how many calls of Apply are still to come. It has to start at their exact
    // number, or the result stays in a copy. These fields must stay above from and to, whose first
    // values need them.
    int x, y, width, height, left;
    RenderTarget* from = &Copy(0);
    RenderTarget* to = &Copy(1);

    RenderTarget& Copy(int number) const
    {
        return RenderTargetPool::Of(width, height, number, RenderTarget::Kind::Color, picture.IsHdr());
    }

    void Begin(bool withDepth)
    {
        picture.Resolve(withDepth);
        from->Use();
        picture.UseForReading();
        gl::BlitFramebuffer(
            x, y, x + width, y + height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }

    void Apply(const Program& program, Vec4 reach, Vec4 view = {})
    {
        const Vec4 part{float(x), float(y), float(width), float(height)};
        // With two effects, the first reads copy 0 and draws into copy 1; the second brings left
        // to 0 and reads copy 1 while drawing into the picture.
        if (--left > 0) {
            to->Use();
        } else {
            picture.UseColorOnly();
            gl::Viewport(x, y, width, height);
        }
        State::Use(program);
        gl::Uniform4fv(program.clip, 1, &part.x);
        gl::Uniform4fv(program.view, 1, &view.x);
        gl::Uniform4fv(program.reach, 1, &reach.x);
        UploadedTexture::BindTo(MainUnit, from->ColorTexture());
        Drawing::CoverScreen(program);
        std::swap(from, to);
    }
};

// Bloom is wide and soft, so a quarter of the size is enough for it.
const RenderTarget& FindGlow(const RenderTarget& picture)
{
    const int width = (picture.Width() + 3) / 4, height = (picture.Height() + 3) / 4;
    // Numbers 2 and 3, since 0 and 1 are the chain's copies, one of which is read here.
    RenderTarget& glow = RenderTargetPool::Of(width, height, 2);
    RenderTarget& half = RenderTargetPool::Of(width, height, 3);
    const float step = 0.012f;
    // Scaled so that both ways reach equally far in pixels: at 480 by 270, 0.00675 across and
    // 0.012 up are both 3.24 pixels.
    const Vec4 across{step * float(height) / float(width), 0, 0, 0}, up{0, step, 0, 0};

    glow.Use();
    UploadedTexture::BindTo(MainUnit, picture.ColorTexture());
    Drawing::CoverScreen(Programs::OfScreen("bloom.glsl", "#define FIND\n"));
    const Program& blur = Programs::OfScreen("bloom.glsl", "#define BLUR\n");
    State::Use(blur);
    // Goes across into half, then up and back into glow, so that the result ends in the target
    // that is returned.
    for (auto [from, to, way] : {std::tuple{&glow, &half, across}, {&half, &glow, up}}) {
        to->Use();
        gl::Uniform4fv(blur.reach, 1, &way.x);
        UploadedTexture::BindTo(MainUnit, from->ColorTexture());
        Drawing::CoverScreen(blur);
    }
    return glow;
}

}

void PostEffects::Draw(RenderTarget& picture, const View& view, int x, int y, int width, int height)
{
    const PostLook look = PostVolume::Look();
    const bool isBlurred = look.blur > 0, glows = look.bloom > 0, isBent = look.bend != Vec2{},
               isToned = look.neutral > 0 || look.filmic > 0;
    const int count = isBlurred + glows + isBent + isToned;
    if (!count)
        return;

    gl::Disable(GL_SCISSOR_TEST);
    State::Invalidate();
    State::Blending(Blend::Opaque);
    State::Depth(DepthTest::Always, false);
    Chain chain{picture, x, y, width, height, count};
    chain.Begin(isBlurred);
    if (isBlurred) {
        UploadedTexture::BindTo(DepthUnit, picture.DepthTexture());
        const float radius = look.blur * 0.008f;
        const float length = std::max(look.blurEnd - look.blurStart, 0.001f);
        chain.Apply(look.isBlurFine ? Programs::OfScreen("focus.glsl", "#define TAPS 48\n")
                                    : Programs::OfScreen("focus.glsl", "#define TAPS 24\n"),
            {radius * float(height) / float(width), radius, view.isFlat ? 1.0f : 0.0f, 0},
            {view.nearPlane, view.farPlane, look.blurStart, 1 / length});
    }
    if (glows) {
        const RenderTarget& glow = FindGlow(*chain.from);
        UploadedTexture::BindTo(EmissionUnit, glow.ColorTexture());
        chain.Apply(Programs::OfScreen("bloom.glsl"), {look.bloom, 0, 0, 0});
    }
    if (isBent)
        chain.Apply(
            Programs::OfScreen("lens.glsl"), {Clamp(look.bend.x, -1, 1), Clamp(look.bend.y, -1, 1), 0, 0});
    if (isToned)
        chain.Apply(Programs::OfScreen("tones.glsl"), {look.neutral, look.filmic, 0, 0});
    State::Invalidate();
}

}
