#pragma once
#include "engine/rendering/draw/Gl.h"
#include "engine/rendering/draw/ShaderKind.h"

namespace engine {

/// A linked pair of shaders.
struct Program
{
    GLuint id = 0;
    GLint clip = -1, texel = -1, view = -1, reach = -1, tint = -1, rotation = -1;
    GLint viewRight = -1, viewUp = -1, viewAhead = -1;
};

/// The texture units, in every program.
enum TextureUnit
{
    MainUnit,
    EmissionUnit,
    BumpUnit,
    StickerUnit,
    SunShadowUnit,
    SunDepthUnit,
    LampShadowUnit,
    DepthUnit,
    CookieUnit,
    ReflectionUnit,
    ShownUnit,
};

/// Builds programs from the sources in content/shaders when they are first needed.
class Programs
{
public:
    /// What a surface needs of its program; each combination is a shader variant.
    enum Needs
    {
        Details = 1, ///< Emission and normal maps, stickers, triplanar mapping.
        Holes = 2,
        SeeThrough = 4,
        Reflections = 8, ///< Mirrors what a probe saw around it.
        Plain = 16       ///< Takes the ambient light only.
    };
    static const Program& OfSurface(ShaderId shader, int needs);
    static const Program& OfDepth(int needs);
    static const Program& OfSky();
    /// One for a full-screen pass. Both texts must be literals.
    static const Program& OfScreen(const char* file, const char* defines = "");

    static void Quality(int level);
    static void Release();

    static constexpr int mostLights = 64;
    static constexpr int instanceSize = 144;
    /// So many things at most in one call.
    static int MostInstances();
};

}
