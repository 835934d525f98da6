#include "engine/rendering/Camera.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/WayOffFace.h"

namespace game {

/// Lets the pictures that come off a thing fly beside and above faces, where they would fly past them. For
/// particles in the space of the world.
class PassesFaces : public Component
{
public:
    using Requires = Classes<ParticleSystem>;

    void OnAfterFrame() override
    {
        ParticleSystem& system = *Get<ParticleSystem>();
        const Camera* camera = Camera::Main();
        if (system.Particles().empty() || !camera)
            return;
        const Vec3 lens = camera->transform->Position();
        for (const MustSee::Kind kind : {MustSee::HisFace, MustSee::Face})
            for (const MustSee& face : MustSee::Of(kind))
                for (Particle& particle : system.Particles())
                    particle.position += WayOffFace(particle.position,
                        std::max(particle.startSize, system.SizeOf(particle)) / 2, face.box, lens);
    }

    DESCRIBE(PassesFaces, Component, ())
};

}
