/*
 * Turns images into quads or fans of triangles and tells the layout how large they would like to
 * be. UiImage::Build picks the way by kind: sliced and tiled sprites go to BuildSliced, filled
 * ones to BuildFilled and from there perhaps to BuildRadial, and the rest become one quad. Setters
 * mark the vertices, and also the size where the preferred length depends on the value. RawImage
 * draws a single quad.
 */
#include "engine/ui/graphics/UiImage.h"

namespace engine {

void UiImage::Sprite(engine::Sprite* value)
{
    if (sprite.Get() == value)
        return;
    sprite = value;
    MarkVertices();
    MarkSize();
}

void UiImage::OverrideSprite(engine::Sprite* value)
{
    if (overrideSprite.Get() == value)
        return;
    overrideSprite = value;
    MarkVertices();
    MarkSize();
}

Sprite* UiImage::ShownSprite() const { return overrideSprite ? overrideSprite.Get() : sprite.Get(); }

Texture* UiImage::DrawnTexture() const
{
    const engine::Sprite* shown = ShownSprite();
    return shown ? shown->texture.Get() : nullptr;
}

// A sliced sprite can be as small as its borders.
LayoutLength UiImage::LengthAlong(int axis) const
{
    const engine::Sprite* shown = ShownSprite();
    if (!shown)
        return {0, 0};
    // Elements 0 and 2 of the border lie along x, 1 and 3 along y. Borders of 10 and 6 at a
    // borderScale of 2 ask for 32 units.
    if (kind == ImageKind::Sliced || kind == ImageKind::Tiled)
        return {0, (shown->border[axis] + shown->border[axis + 2]) * borderScale};
    return {0, shown->Size()[axis] * borderScale};
}

void UiImage::Build(std::vector<UiVertex>& vertices)
{
    const engine::Sprite* shown = ShownSprite();
    Rect place = Rectangle().Rect();
    const Rect uv = shown ? shown->Coordinates() : Rect{0, 0, 1, 1};
    if ((kind == ImageKind::Sliced || kind == ImageKind::Tiled) && shown) {
        BuildSliced(vertices, *shown);
        return;
    }
    if (keepAspect && shown && shown->Size().x > 0 && shown->Size().y > 0) {
        const Vec2 size = shown->Size(), centre = place.Center();
        // The smaller ratio lets the whole sprite fit: 50 by 50 in a rectangle of 200 by 100 gives
        // min(4, 2) / 2 = 1, so half is 50 by 50 and the quad 100 by 100.
        const Vec2 half = size * (std::min(place.width / size.x, place.height / size.y) / 2);
        place = Rect::FromMinMax(centre - half, centre + half);
    }
    if (kind == ImageKind::Filled)
        BuildFilled(vertices, place, uv);
    else
        AddQuad(vertices, place, uv, color);
}

namespace {

/// A stretch of an image along one axis, and the texture coordinates that it shows.
struct Slice
{
    float from, to, uvFrom, uvTo;
};

/// Between borders the tiles are fitted to a whole number, so that the pattern meets the corners; without
/// borders the last one is cut.
void AddTiles(std::vector<Slice>& slices, Slice middle, float tileLength, bool isFitted)
{
    // Bounds the number of quads. Beyond it the tiles grow, as the positions below divide by the
    // count.
    constexpr float mostTiles = 256;
    const float length = middle.to - middle.from;
    const float wanted = std::min(length / tileLength, mostTiles);
    // A length of 100 with tiles of 30 wants 3.33 of them. Fitted, that makes 3 tiles of 33.3;
    // otherwise 3 of 30 and a last one of 10 that shows a third of the pattern.
    const float count = isFitted ? std::max(std::round(wanted), 1.0f) : wanted;
    for (float tile = 0; tile < count; ++tile) {
        const float share = std::min(count - tile, 1.0f);
        slices.push_back({middle.from + length * tile / count, middle.from + length * (tile + share) / count,
            middle.uvFrom, Lerp(middle.uvFrom, middle.uvTo, share)});
    }
}

}

void UiImage::BuildSliced(std::vector<UiVertex>& vertices, const engine::Sprite& shown) const
{
    const Rect place = Rectangle().Rect(), uv = shown.Coordinates();
    const Vec2 pixels = shown.Size();
    // Shared by all calls to reuse its memory, so calls must not overlap; assign below drops what
    // the last image left.
    static std::array<std::vector<Slice>, 2> slices;
    for (int axis : {0, 1}) {
        const float begin = shown.border[axis], end = shown.border[axis + 2];
        const float length = place.Size()[axis], both = (begin + end) * borderScale;
        // Borders that don't fit shrink together.
        const float scale = borderScale * (both > length && both > 0 ? length / both : 1);
        const float start = place.Min()[axis], uvStart = uv.Min()[axis], uvEnd = uvStart + uv.Size()[axis];
        const float perPixel = pixels[axis] > 0 ? uv.Size()[axis] / pixels[axis] : 0;
        // Two borders of 30 in a length of 40 are scaled by 40 / 60 to 20 each, which leaves an
        // empty middle. The texture coordinates use the unscaled borders, so a shrunken border
        // still shows all its pixels.
        const Slice middle{start + begin * scale, start + length - end * scale, uvStart + begin * perPixel,
            uvEnd - end * perPixel};
        const float tileLength = (pixels[axis] - begin - end) * borderScale;

        slices[axis].assign(1, {start, middle.from, uvStart, middle.uvFrom});
        if (kind == ImageKind::Tiled && tileLength > 0)
            AddTiles(slices[axis], middle, tileLength, both > 0);
        else
            slices[axis].push_back(middle);
        slices[axis].push_back({middle.to, start + length, middle.uvTo, uvEnd});
    }
    for (const Slice& y : slices[1])
        for (const Slice& x : slices[0])
            if (x.to > x.from && y.to > y.from)
                AddQuad(vertices, Rect::FromMinMax({x.from, y.from}, {x.to, y.to}),
                    Rect::FromMinMax({x.uvFrom, y.uvFrom}, {x.uvTo, y.uvTo}), color);
}

void UiImage::BuildFilled(std::vector<UiVertex>& vertices, Rect place, Rect uv) const
{
    const float amount = Clamp01(fillAmount);
    if (amount <= 0)
        return;
    if (fillMethod == FillMethod::Radial && amount < 1) {
        BuildRadial(vertices, place, uv);
        return;
    }
    if (fillMethod == FillMethod::Horizontal) {
        // Rectangle and coordinates shrink by the same share, so the picture is cut and not
        // squeezed.
        place.width *= amount;
        uv.width *= amount;
    } else if (fillMethod == FillMethod::Vertical) {
        place.height *= amount;
        uv.height *= amount;
    }
    AddQuad(vertices, place, uv, color);
}

// A fan around the centre, with a corner at each edge's end so that it stays a rectangle.
void UiImage::BuildRadial(std::vector<UiVertex>& vertices, Rect place, Rect uv) const
{
    const float sweep = 360 * Clamp01(fillAmount), sign = fillClockwise ? 1.0f : -1.0f;
    auto corner = [&](float degrees) {
        const float angle = (fillStart + sign * degrees) * Radians;
        const Vec2 way{std::sin(angle), std::cos(angle)};
        // Dividing by twice the larger part carries the direction to the edge of a unit square: 45
        // degrees gives (0.5, 0.5) and with the shift the corner (1, 1), while 0 degrees ends at
        // (0.5, 1).
        const Vec2 unit = way / (2 * std::max(std::abs(way.x), std::abs(way.y))) + Vec2{0.5f, 0.5f};
        const Vec2 position = place.Min() + Scale(unit, place.Size());
        return UiVertex{{position.x, position.y, 0}, uv.Min() + Scale(unit, uv.Size()), color};
    };
    const Vec2 centre = place.Center();
    const UiVertex middle{{centre.x, centre.y, 0}, uv.Center(), color};
    // Corners lie at 45 degrees and every 90 on.
    float done = 0;
    while (done < sweep) {
        // Counted in the direction of the fill, so that the next corner lies ahead for either
        // sign. A start of 0 and an amount of 0.25 go from 0 to 45 and on to 90, which makes two
        // triangles.
        const float angle = sign * (fillStart + sign * done);
        float step = 90 - Repeat(angle - 45, 90);
        // Rounding can leave done just short of a corner; so small a step might not change it at
        // all, and the loop would not end.
        if (step < 1e-3f)
            step = 90;
        const float next = std::min(sweep, done + step);
        const UiVertex a = corner(done), b = corner(next);
        vertices.push_back(middle);
        vertices.push_back(a);
        vertices.push_back(b);
        done = next;
    }
}

void RawImage::Texture(engine::Texture* value)
{
    if (texture.Get() == value)
        return;
    texture = value;
    MarkVertices();
    MarkSize();
}

void RawImage::UvRect(Rect value)
{
    if (uvRect == value)
        return;
    uvRect = value;
    MarkVertices();
}

LayoutLength RawImage::LengthAlong(int axis) const { return {0, texture ? texture->Size()[axis] : 0}; }

void RawImage::Build(std::vector<UiVertex>& vertices)
{
    AddQuad(vertices, Rectangle().Rect(), uvRect, color);
}

}
