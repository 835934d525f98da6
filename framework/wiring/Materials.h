// Values of materials by a name that designers may leave empty: that means the main texture or colour.
// A material that is none reads as the defaults, and writing to it does nothing.
#pragma once
#include "engine/rendering/Material.h"
#include "engine/rendering/Renderer.h"
#include "framework/Framework.h"

namespace framework {

/// The first material of a renderer: the one that it shares with others, or a copy of its own.
inline Material* MaterialOf(Renderer* renderer, bool isShared)
{
    return !renderer ? nullptr : isShared ? renderer->SharedMaterial() : renderer->OwnMaterial();
}

inline std::string_view OrMainTexture(std::string_view name)
{
    return name.empty() ? Shader::mainTexture : name;
}
inline std::string_view OrMainColor(std::string_view name) { return name.empty() ? Shader::mainColor : name; }

inline Texture* GetTextureFallbackToMain(const Material* material, std::string_view name)
{
    return material ? material->Texture(OrMainTexture(name)) : nullptr;
}
inline void SetTextureFallbackToMain(Material* material, std::string_view name, Texture* value)
{
    if (material)
        material->Texture(OrMainTexture(name), value);
}
inline Vec2 GetTextureOffsetFallbackToMain(const Material* material, std::string_view name)
{
    return material ? material->TextureOffset(OrMainTexture(name)) : Vec2();
}
inline void SetTextureOffsetFallbackToMain(Material* material, std::string_view name, Vec2 value)
{
    if (material)
        material->TextureOffset(OrMainTexture(name), value);
}
inline Vec2 GetTextureScaleFallbackToMain(const Material* material, std::string_view name)
{
    return material ? material->TextureScale(OrMainTexture(name)) : Vec2();
}
inline void SetTextureScaleFallbackToMain(Material* material, std::string_view name, Vec2 value)
{
    if (material)
        material->TextureScale(OrMainTexture(name), value);
}
inline Color GetColorFallbackToMain(const Material* material, std::string_view name)
{
    return material ? material->Color(OrMainColor(name)) : Color::White;
}
inline void SetColorFallbackToMain(Material* material, std::string_view name, Color value)
{
    if (material)
        material->Color(OrMainColor(name), value);
}

inline Color GetEmissionColor(const Material* material)
{
    return material ? material->Color("_EmissionColor") : Color::Clear;
}
inline void SetEmissionColor(Material* material, Color value)
{
    if (material)
        material->Color("_EmissionColor", value);
}
inline Texture* GetEmissionTexture(const Material* material)
{
    return material ? material->Texture("_EmissionMap") : nullptr;
}
inline void SetEmissionTexture(Material* material, Texture* value)
{
    if (material)
        material->Texture("_EmissionMap", value);
}

}
