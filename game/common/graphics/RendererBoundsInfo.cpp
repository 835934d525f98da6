/*
 * Unites the world bounds of renderers that are gathered once, inactive ones too, so those added
 * later do not count and lost ones are skipped.
 */
#include "game/common/graphics/RendererBoundsInfo.h"

namespace game {

RendererBoundsInfo::RendererBoundsInfo(Transform* rootTransform) : rootTransform(rootTransform)
{
    if (rootTransform)
        rootTransform->object->EachBelow<MeshRenderer>(
            [this](MeshRenderer& renderer) { childRenderers.push_back(&renderer); }, true);
}

Bounds RendererBoundsInfo::GetBounds() const
{
    if (!rootTransform)
        return {};
    if (childRenderers.empty())
        return {rootTransform->Position(), {}};
    // Empty until the first enabled renderer, as starting from Bounds() would stretch the box to
    // the origin.
    std::optional<Bounds> total;
    for (const MeshRenderer* renderer : childRenderers)
        if (renderer && renderer->Enabled())
            Unite(total, renderer->Bounds());
    return total.value_or(Bounds());
}

}
