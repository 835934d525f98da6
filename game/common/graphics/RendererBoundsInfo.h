#pragma once
#include "engine/rendering/Renderer.h"
#include "game/Game.h"

namespace game {

/// Tells how big an object looks, by the mesh renderers that were on it and below it when this was made.
class RendererBoundsInfo
{
public:
    explicit RendererBoundsInfo(Transform* rootTransform);

    /// In the world, around those that are enabled. Without size where there is nothing to see: at the root
    /// if it never had a renderer, else at the origin.
    Bounds GetBounds() const;

private:
    Ref<Transform> rootTransform;
    std::vector<Ref<MeshRenderer>> childRenderers;
};

}
