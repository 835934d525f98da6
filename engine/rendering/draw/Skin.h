#pragma once
#include "engine/rendering/Renderer.h"
#include "engine/types/Event.h"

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

    /// Before its folds are lit, so that cloth can still give way to something.
    static inline Event<const SkinnedMeshRenderer*, std::vector<SkinVertex>*> Bent;
};

}
