#pragma once
#include "engine/rendering/Renderer.h"

namespace engine {

/// Throws a picture along its Z on all solid things in its box: dirt, marks, a shadow. The material's shader
/// is Decal.
class DecalProjector : public Renderer
{
public:
    Vec3 size{1, 1, 1};
    Vec3 pivot{0, 0, 0.5f}; ///< The middle of the box.

    Vec3 Size() const { return size; }
    void Size(Vec3 value);
    Vec3 Pivot() const { return pivot; }
    void Pivot(Vec3 value);

    engine::Bounds LocalBounds() const override { return engine::Bounds::FromSize(pivot, size); }
    void Show(DrawList& list) const override;

    DESCRIBE(DecalProjector, Renderer, (size, pivot), ((void(Vec3))Size, (void(Vec3))Pivot))
};

}
