#pragma once
#include "engine/rendering/Renderer.h"

namespace engine {

class ParticleSystem;

/// Draws the particles of the system beside it, as pictures that face the camera or as meshes.
class ParticleRenderer : public Renderer
{
public:
    std::vector<Ref<Mesh>> meshes; ///< None: pictures.
    bool alongVelocity = false;    ///< Their length follows their way.

    engine::Bounds Bounds() const override;
    engine::Bounds LocalBounds() const override;
    void Show(DrawList& list) const override;

private:
    ParticleSystem* System() const;
    void ShowPictures(DrawList& list, const ParticleSystem& system) const;
    void ShowMeshes(DrawList& list, const ParticleSystem& system) const;
    mutable Ref<ParticleSystem> system;

    DESCRIBE(ParticleRenderer, Renderer, (meshes, alongVelocity))
};

}
