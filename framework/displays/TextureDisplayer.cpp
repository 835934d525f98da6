/*
 * Reads and replaces the texture that an object shows, either on its RawImage or in a material of
 * its Renderer. Choose settles the target at the first access, and an image wins over a renderer.
 */
#include "framework/displays/TextureDisplayer.h"

namespace framework {

void TextureDisplayer::Choose() const
{
    if (hasChosen)
        return;
    // Set before the lookup, so an object with neither component isn't searched again.
    hasChosen = true;
    image = Get<RawImage>();
    if (!image)
        renderer = Get<Renderer>();
}

Material* TextureDisplayer::Material() const
{
    // Callers must run Choose first, as the renderer is unset until then.
    return !renderer ? nullptr : useSharedMaterial ? renderer->SharedMaterial() : renderer->OwnMaterial();
}

std::string_view TextureDisplayer::PropertyName() const
{
    return materialTextureName.empty() ? Shader::mainTexture : std::string_view(materialTextureName);
}

Texture* TextureDisplayer::Texture() const
{
    Choose();
    if (image)
        return image->Texture();
    const engine::Material* material = Material();
    return material ? material->Texture(PropertyName()) : nullptr;
}

void TextureDisplayer::Display(engine::Texture* texture)
{
    Choose();
    if (image)
        image->Texture(texture);
    else if (engine::Material* material = Material())
        material->Texture(PropertyName(), texture);
    else if (!renderer)
        Log::Warning(Strings::Format("Don't know how to display texture for {0}.", *object), this);
}

void TextureDisplayer::DisplaySpriteTexture(Sprite* sprite)
{
    Display(sprite ? sprite->texture.Get() : nullptr);
}

}
