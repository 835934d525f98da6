// What each shader is and which properties it declares. For the drawing code and materials.
#pragma once
#include "engine/maths/Color.h"
#include "engine/rendering/Material.h"

namespace engine {

enum class ShaderId
{
    Lit,
    Toy,
    Dither,
    Rim,
    Unlit,
    Particle,
    Sky,
    Mirror,
    Decal,
    Ui,
    UiRing
};

struct ShaderKind
{
    std::string_view name;
    ShaderId id;
    int queue;
    Blend blend; ///< Unless the material wants another.
    bool IsLit() const { return id <= ShaderId::Dither; }
    bool Is2D() const { return id >= ShaderId::Ui; }
};

/// A property of materials, with the shaders that declare it and the value that it has where nobody sets it.
struct ShaderProperty
{
    std::string_view name;
    enum Type
    {
        Float,
        Color,
        Texture
    } type;
    uint32_t shaders; ///< A bit for each.
    Vec4 value;

    /// None for a name that no shader knows.
    static const ShaderProperty* Find(std::string_view name);
    bool IsIn(ShaderId id) const { return shaders >> static_cast<int>(id) & 1; }
};

/// A material as shaders take it.
struct MaterialValues
{
    // For each drawn thing.
    Vec4 color, emission; ///< Linear where the shader lights; emission.w: how small highlights are.
    Vec4 surface;         ///< Shininess, metallic, cutoff, opacity.
    Vec4 tiling{1, 1, 0, 0};
    Vec4 extra; ///< Sticker tiling, share of a ring, exposure, rotation.
    uint32_t flags = 0;

    // What things must have in common to be drawn in one call.
    ShaderId shader = ShaderId::Unlit;
    Ref<Texture> main, emissionMap, bump, sticker, reflection;
    Blend blend = Blend::Opaque;
    Cull cull = Cull::Back;
    DepthTest depthTest = DepthTest::LessEqual;
    bool depthWrite = true;
    uint64_t kin = 0; ///< Equal for materials that can share a call.

    int queue = 2000;
    /// Particles that what they touch doesn't cut: each is seen as far as its middle is, or fades toward it.
    bool IsWhole() const { return shader == ShaderId::Particle && (surface.x > 0 || surface.y > 0); }
    bool IsTransparent() const { return queue > 2500 || shader == ShaderId::Decal; }

    enum Flag
    {
        Sticker = 1,
        ByPosition = 2, ///< Triplanar mapping.
        InWorld = 4,
        Bleach = 8, ///< Of its picture and its mesh only the brightness counts.
        Dye = 16,   ///< The picture's alpha says where the colour takes.
    };
};

}
