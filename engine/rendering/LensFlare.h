#pragma once
#include "engine/rendering/Renderer.h"

namespace engine {

/// The glow round something bright, which adds its light to the picture: a sprite that always faces the
/// camera.
class LensFlare : public Renderer
{
public:
    Ref<class Sprite> sprite;
    engine::Color color;

    class Sprite* Sprite() const { return sprite; }
    void Sprite(class Sprite* value) { sprite = value; }
    engine::Color Color() const { return color; }
    void Color(engine::Color value) { color = value; }

    engine::Bounds LocalBounds() const override;
    void Show(DrawList& list) const override;

    DESCRIBE(LensFlare, Renderer, (sprite, color), ((void(class Sprite*))Sprite, (void(engine::Color))Color))
};

}
