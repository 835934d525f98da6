#pragma once
#include "engine/rendering/Renderer.h"
#include "engine/ui/graphics/UiImage.h"
#include "framework/Framework.h"

namespace framework {

/// Shows a texture on its object's raw image, or else on its renderer's material.
class TextureDisplayer : public Component
{
public:
    std::string materialTextureName; ///< Empty: the main texture.
    bool useSharedMaterial = false;

    engine::Texture* Texture() const;
    void Texture(engine::Texture* value) { Display(value); }
    virtual void Display(engine::Texture* texture);
    void DisplaySpriteTexture(Sprite* sprite);

private:
    void Choose() const;
    engine::Material* Material() const;

    mutable bool hasChosen = false;
    mutable Ref<RawImage> image;
    mutable Ref<Renderer> renderer;

    DESCRIBE(TextureDisplayer, Component, (materialTextureName, useSharedMaterial),
        ((void(engine::Texture*))Texture, Display, DisplaySpriteTexture))
};

}
