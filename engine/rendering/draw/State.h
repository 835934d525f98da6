#pragma once
#include "engine/rendering/Material.h"
#include "engine/rendering/draw/Programs.h"

namespace engine {

/// A cache of the OpenGL state, so that only differences reach the driver.
class State
{
public:
    static void Use(const Program& program);
    static void Arrays(GLuint arrays);
    static void Blending(Blend blend);
    /// Decals come with their colours multiplied by their alpha. Additive ones are light, of which each
    /// surface throws back its own colour.
    static void BlendingOfDecal(Blend blend);
    static void Culling(Cull cull, bool isMirrored);
    static void Depth(DepthTest test, bool write);
    /// After others have set things by themselves.
    static void Invalidate();
};

}
