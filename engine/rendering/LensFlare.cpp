/*
 * Draws a sprite as a quad spanned by the camera's right and up axes, so it faces the view
 * wherever its object is turned. All flares share one additive material, made on first use, that
 * writes no depth.
 */
#include "engine/rendering/LensFlare.h"
#include "engine/rendering/draw/DrawList.h"

namespace engine {

static Material* Additive()
{
    static Ref<Material> material;
    if (!material) {
        material = Material::Make("Particle", "flare");
        material->blend = Blend::Additive;
        material->depthWrite = false;
    }
    return material;
}

Bounds LensFlare::LocalBounds() const
{
    // The quad turns with the camera, so the box is a cube as wide as the sprite's diagonal, or
    // empty without a sprite.
    return engine::Bounds::FromSize(
        {}, Vec3::One * (sprite ? sprite->Size().Length() / sprite->pixelsPerUnit : 0));
}

void LensFlare::Show(DrawList& list) const
{
    if (!sprite)
        return;
    const View& view = list.Seen();
    const Vec3 place = transform->Position(), scale = transform->WorldScale();
    const Vec2 size = sprite->Size() / sprite->pixelsPerUnit;
    const Vec3 right = view.right * (size.x * scale.x / 2), up = view.up * (size.y * scale.y / 2);
    // Nearer than what shines, which would cut it in half.
    const Vec3 toEye = view.isFlat ? -view.forward : (view.eye - place).Normalized();
    // Moved towards the eye by half its width: 1 unit for a quad 2 wide.
    const Affine facing{right, up, view.forward, place + toEye * right.Length()};
    const Vec2 low = sprite->Coordinates().Min(), high = sprite->Coordinates().Max();
    const UiVertex corners[] = {{{-1, -1, 0}, low, color}, {{-1, 1, 0}, {low.x, high.y}, color},
        {{1, 1, 0}, high, color}, {{1, -1, 0}, {high.x, low.y}, color}};
    constexpr uint32_t indices[] = {0, 1, 2, 0, 2, 3};
    list.Add(corners, indices, facing, Additive(), sprite->texture);
}

}
