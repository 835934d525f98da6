/*
 * Draws a sprite as one flat quad around the object's origin, its pixels divided by the sprite's
 * pixels per unit; without a sprite the bounds are empty and nothing is drawn.
 */
#include "engine/rendering/SpriteRenderer.h"
#include "engine/rendering/draw/DrawList.h"

namespace engine {

Bounds SpriteRenderer::LocalBounds() const
{
    if (!sprite)
        return {};
    const Vec2 size = sprite->Size() / sprite->pixelsPerUnit;
    return engine::Bounds::FromSize({}, {size.x, size.y, 0});
}

void SpriteRenderer::Show(DrawList& list) const
{
    if (!sprite)
        return;
    const Vec3 half = LocalBounds().extents;
    const Vec2 low = sprite->Coordinates().Min(), high = sprite->Coordinates().Max();
    // Lower left, upper left, upper right, lower right, so the two triangles share the diagonal
    // from corner 0 to 2.
    const UiVertex corners[] = {{{-half.x, -half.y, 0}, low, color},
        {{-half.x, half.y, 0}, {low.x, high.y}, color}, {{half.x, half.y, 0}, high, color},
        {{half.x, -half.y, 0}, {high.x, low.y}, color}};
    constexpr uint32_t indices[] = {0, 1, 2, 0, 2, 3};
    list.Add(corners, indices, transform->ToWorld(), SharedMaterial(), sprite->texture);
}

}
