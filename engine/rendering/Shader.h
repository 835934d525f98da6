#pragma once
#include "engine/data/Asset.h"

namespace engine {

/// How a surface takes light. Materials name one and give its properties their values.
class Shader : public Asset
{
public:
    /// Lit, Toy, Dither, Rim, Unlit, Particle, Sky, Mirror, Decal, Ui, UiRing. An unknown name gives Unlit,
    /// with an error.
    static Shader* Named(std::string_view name);

    bool HasProperty(std::string_view property) const;
    int RenderQueue() const;
    /// What "the colour" and "the texture" of a material are, for code that doesn't know its shader.
    static constexpr std::string_view mainColor = "_Color", mainTexture = "_MainTex";

    /// A number that every shader declaring the name reads in place of its material's.
    static void SetGlobal(std::string_view name, float value);

    // For the drawing code.
    const struct ShaderKind& Kind() const;
    static const float* Global(std::string_view name);
    static uint32_t GlobalsVersion();

private:
    mutable const ShaderKind* kind = nullptr;

    DESCRIBE(Shader, Asset, ())
};

}
