#pragma once
#include "engine/rendering/Renderer.h"

namespace engine {

struct SkinVertex
{
    Vec3 position, normal;
};

/// Linear blend skinning on the processor.
class Skin
{
public:
    /// Every vertex in the world, as the bones and blend shapes stand now.
    static void Bend(const SkinnedMeshRenderer& renderer, std::vector<SkinVertex>& result);
};

}
