#include "framework/ui/displays/TextureDisplayer.h"
#include "framework/wiring/Materials.h"

namespace framework {

void TextureDisplayer::Choose() const
{
    if (hasChosen)
        return;
    hasChosen = true;
    image = Get<RawImage>();
    if (!image)
        renderer = Get<Renderer>();
}

Material* TextureDisplayer::Material() const { return MaterialOf(renderer, useSharedMaterial); }

Texture* TextureDisplayer::Texture() const
{
    Choose();
    return image ? image->Texture() : GetTextureFallbackToMain(Material(), materialTextureName);
}

void TextureDisplayer::Display(engine::Texture* texture)
{
    Choose();
    if (image)
        image->Texture(texture);
    else if (renderer)
        SetTextureFallbackToMain(Material(), materialTextureName, texture);
    else
        Log::Warning(this, "Don't know how to display texture for {0}.", *object);
}

void TextureDisplayer::DisplaySpriteTexture(Sprite* sprite)
{
    Display(sprite ? sprite->texture.Get() : nullptr);
}

}
